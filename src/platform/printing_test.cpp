/*
 * Checks the PDF strings for telling pieces and runs print_pages against a shell script that takes
 * the place of `lp`. The script records its arguments and the file it was given in the test's
 * temporary folder, where print_pages also puts its own files.
 */
#include "platform/printing.h"
#include "platform/testing.h"

#include <gtest/gtest.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>

using namespace quav;
using quav::testing::content;
using quav::testing::write_file;

namespace {

/// A stand-in for the system's printing command.
void install_lp(int status) {
    // The empty loop leaves the last argument in `file`, which is the PDF; the script then ends
    // with the status that the test wants to see handled.
    write_file("lp", "#!/bin/sh\necho \"$*\" > words\nfor file; do :; done\ncat \"$file\" > printed\nexit " +
                         std::to_string(status) + "\n");
    std::filesystem::permissions("lp", std::filesystem::perms::owner_all);
    // The working directory comes first, so that the script is found before the system's `lp`; the
    // other folders supply `cat`.
    const std::string path = std::filesystem::current_path().string() + ":/usr/bin:/bin";
    setenv("PATH", path.c_str(), 1);
}

} // namespace

TEST(Printing, LeavesThePagesInAFileWhenTheyCannotBePrinted) {
    const quav::testing::TemporaryFolder folder;
    const std::string path = std::getenv("PATH");
    const std::string pdf = pdf_of_text("A line (with brackets)\nand another\n");
    install_lp(0);
    EXPECT_TRUE(print_pages("A job", pdf).printed);
    EXPECT_EQ(content("words"), "-s -t A job -o media=A4 ./QUAVERTON-print-1.pdf\n");
    EXPECT_EQ(content("printed"), pdf);
    EXPECT_FALSE(std::filesystem::exists("QUAVERTON-print-1.pdf"));
    install_lp(1);
    const auto before = std::signal(SIGCHLD, SIG_IGN); // some programs start others so
    // The first failure leaves its file behind, so the second job has to take the next number.
    for (const char* file : {"QUAVERTON-print-1.pdf", "QUAVERTON-print-2.pdf"}) {
        const Printout printout = print_pages("A job", pdf);
        EXPECT_FALSE(printout.printed);
        EXPECT_EQ(printout.file, file);
        EXPECT_EQ(content(file), pdf);
    }
    std::signal(SIGCHLD, before);
    setenv("PATH", path.c_str(), 1);
}

TEST(Printing, PutsTextsAndPicturesOnPaper) {
    const std::string long_text = pdf_of_text(std::string(300, '\n'));
    // Empty lines keep the font at size 10 with 67 lines to a page: four full pages take 268, the
    // fifth the other 32.
    EXPECT_NE(long_text.find("/Count 5"), std::string::npos);
    EXPECT_NE(pdf_of_text("a(b)\\").find("(a\\(b\\)\\\\) Tj"), std::string::npos);

    Image picture({300, 2}, {255, 255, 255});
    picture.row(1)[0] = {1, 2, 3};
    const std::string pdf = pdf_of_picture(picture);
    // 900 white bytes in runs of 128, then the three of the first pixel, then white again.
    std::string expected;
    // Seven runs of 128 (257 - 128 = 0x81) cover 896 bytes; the remaining 4 give 0xFD, and 0x02
    // announces three bytes as they are.
    for (int i = 0; i < 7; ++i) expected += "\x81\xFF";
    expected += "\xFD\xFF\x02\x01\x02\x03";
    EXPECT_NE(pdf.find(expected), std::string::npos);
    EXPECT_NE(pdf.find("[0 0 841.89 595.28]"), std::string::npos); // lies on its side
}
