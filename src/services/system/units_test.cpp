/*
 * Tests the unit table and the block files against real files, pipes, pseudo-terminals and devices
 * of the system. Most tests work in a temporary folder and compare the bytes in the file with what
 * the calls reported. Failures are provoked through `/dev/full` and a limit on file size, which
 * give real errors from the system. The tests that replace standard input run in a child process,
 * so the other tests keep theirs.
 */
#include "services/system/units.h"

#include "platform/testing.h"
#include "services/system/blockfile.h"

#include <gtest/gtest.h>

#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

using namespace quav;
using quav::testing::content;
using quav::testing::TemporaryFolder;
using quav::testing::write_file;

namespace {

std::vector<std::byte> bytes_of(std::string_view text) {
    const auto* first = reinterpret_cast<const std::byte*>(text.data());
    return {first, first + text.size()};
}

// Any failure gives "(none)", not only the end of the file.
std::string next_line(int unit) {
    std::string line;
    return read_line(unit, line) == 0 ? line : "(none)";
}

/// Standard input becomes a terminal; what is written to the result is typed there.
int open_terminal() {
    const int keyboard = posix_openpt(O_RDWR | O_NOCTTY);
    grantpt(keyboard);
    unlockpt(keyboard);
    // Descriptor 0 itself is replaced, so both `isatty` and the stream `stdin` see the terminal.
    // This cannot be undone here; call it only inside `EXPECT_EXIT`.
    dup2(open(ptsname(keyboard), O_RDWR | O_NOCTTY), STDIN_FILENO);
    return keyboard;
}

} // namespace

TEST(Units, LinesAreWrittenReadAndReplacedFromTheirPlace) {
    const TemporaryFolder folder;
    ASSERT_EQ(connect_unit(21, "log", UnitAccess::create, UnitForm::text), 0);
    EXPECT_TRUE(unit_is_open(21));
    EXPECT_TRUE(file_is_open("./LOG"));
    EXPECT_EQ(write_line(21, "one"), 0);
    EXPECT_EQ(write_text(21, " # "), 0);
    EXPECT_EQ(write_line(21, "two  "), 0);
    EXPECT_EQ(write_line(21, "three"), 0);
    EXPECT_EQ(content("log"), "one\n # two  \nthree\n"); // there at once, not only after closing

    // Reading straight after writing finds the end, since the position is behind "three". It also
    // sets the flag that the next step back clears.
    EXPECT_EQ(next_line(21), "(none)");
    EXPECT_EQ(backspace_unit(21), 0); // back before the end, as a program does that goes on behind the last line
    EXPECT_EQ(write_line(21, "four"), 0);
    // The two steps pass "four" and "three", so "three" is read next and the position is then
    // before "four".
    EXPECT_EQ(backspace_unit(21), 0);
    EXPECT_EQ(backspace_unit(21), 0);
    EXPECT_EQ(next_line(21), "three");
    // The first write after a read cuts the file at its position, which removes "four".
    EXPECT_EQ(write_line(21, "4"), 0); // what stood behind is gone
    EXPECT_EQ(rewind_unit(21), 0);
    // At the start a step back succeeds and changes nothing, so "one" is still the next line.
    EXPECT_EQ(backspace_unit(21), 0);
    EXPECT_EQ(next_line(21), "one");
    EXPECT_EQ(close_unit(21), 0);
    EXPECT_FALSE(unit_is_open(21));
    EXPECT_EQ(content("log"), "one\n # two  \nthree\n4\n");
    EXPECT_EQ(write_line(21, "closed"), io_not_open);
}

TEST(Units, ReadsLinesOfOtherSystems) {
    const TemporaryFolder folder;
    write_file("in", "\xEF\xBB\xBF" // a mark of programs on Windows
                     "CREATE\r\nGj\xC3\xB8vik\na\rb\n\nlast");
    ASSERT_EQ(connect_unit(22, "IN", UnitAccess::read_only, UnitForm::text), 0);
    // A carriage return is dropped only before a line feed, so "a\rb" stays whole. The second
    // "(none)" shows that the end can be read repeatedly.
    for (const char* line : {"CREATE", "Gj\xF8vik", "a\rb", "", "last", "(none)", "(none)"})
        EXPECT_EQ(next_line(22), line);
    EXPECT_EQ(write_line(22, "x"), io_read_only);
    EXPECT_EQ(close_unit(22), io_read_only); // the failed write is remembered
    // The refused write left the file as it was: 3 bytes of mark, 8 for each of the first two
    // lines, 4 for "a\rb", 1 for the empty line and 4 for "last".
    EXPECT_EQ(content("in").size(), 28U);
}

TEST(Units, RecordsAreFramedByTheirLength) {
    const TemporaryFolder folder;
    ASSERT_EQ(connect_unit(23, "records", UnitAccess::create, UnitForm::records), 0);
    EXPECT_EQ(write_record(23, bytes_of("abcde")), 0);
    EXPECT_EQ(write_record(23, {}), 0);
    EXPECT_EQ(write_record(23, bytes_of(std::string(100000, 'x'))), 0);
    EXPECT_EQ(write_line(23, "text"), io_wrong_access);
    EXPECT_EQ(rewind_unit(23), 0);
    // The first record takes 4 + 5 + 4 bytes and the empty one 4 + 4, together 21. The rewind
    // before has flushed them, so they can be compared while the unit is open. The expected bytes
    // are those of a little-endian machine.
    EXPECT_EQ(content("records").substr(0, 21), std::string("\5\0\0\0abcde\5\0\0\0\0\0\0\0\0\0\0\0", 21));

    std::vector<std::byte> record;
    // The last size is larger than one piece of 65536 bytes, so the reading loop has to run twice.
    for (const std::size_t size : {5U, 0U, 100000U}) {
        ASSERT_EQ(read_record(23, record), 0);
        EXPECT_EQ(record.size(), size);
    }
    EXPECT_EQ(read_record(23, record), io_end_of_file);
    // The first step takes back the end that was read, the other three pass one record each.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(backspace_unit(23), 0);
    EXPECT_EQ(read_record(23, record), 0);
    EXPECT_EQ(record, bytes_of("abcde"));
    EXPECT_EQ(close_unit(23), 0);

    // Lengths that the file does not have, and two that differ.
    for (const std::string& damaged : {std::string("\377\377\377\177abc", 7), std::string("\377\377\377\377abc", 7),
                                       std::string("\2\0\0\0ab\3\0\0\0", 10), std::string("\2\0", 2)}) {
        // In turn: a length of 2147483647 with 3 bytes behind it, a length of -1, a frame that
        // says 2 in front and 3 behind, and a file that ends within the first length.
        write_file("damaged", damaged);
        ASSERT_EQ(connect_unit(23, "damaged", UnitAccess::old, UnitForm::records), 0);
        EXPECT_EQ(read_record(23, record), io_bad_structure);
        EXPECT_TRUE(record.empty());
    }
    close_unit(23);
}

TEST(Units, FullDiskAndOtherFailuresAreReportedAndRemembered) {
    ASSERT_EQ(connect_unit(24, "/dev/full", UnitAccess::create, UnitForm::text), 0);
    // `/dev/full` refuses data only when the buffer is handed over. Text is flushed with each
    // line, so the failure comes at once; the record below stays buffered and fails at closing.
    EXPECT_EQ(write_line(24, "lost"), io_disk_full);
    EXPECT_EQ(write_failure(24), io_disk_full);
    EXPECT_EQ(close_unit(24), io_disk_full);
    ASSERT_EQ(connect_unit(24, "/dev/full", UnitAccess::old, UnitForm::records), 0);
    EXPECT_EQ(write_record(24, bytes_of("lost")), 0); // still in the buffer
    EXPECT_EQ(close_unit(24), io_disk_full);
    // Both steps must flush first and return the failure, which would be lost if the seek did the
    // flushing.
    for (const auto step : {backspace_unit, rewind_unit}) {
        connect_unit(24, "/dev/full", UnitAccess::old, UnitForm::records);
        write_record(24, bytes_of("lost"));
        EXPECT_EQ(step(24), io_disk_full);
        EXPECT_EQ(close_unit(24), io_disk_full);
    }
    connect_unit(24, "/dev/full", UnitAccess::old, UnitForm::text);
    write_line(24, "lost");
    ::testing::internal::CaptureStderr(); // nobody asks about the first file when the unit gets another
    EXPECT_EQ(connect_unit(24, "/dev/null", UnitAccess::old, UnitForm::text), 0);
    EXPECT_NE(::testing::internal::GetCapturedStderr().find("Not completely written: /dev/full"), std::string::npos);
    // The new connection starts without the failure of the old one.
    EXPECT_EQ(close_unit(24), 0);

    const TemporaryFolder folder;
    write_file("there", "old");
    std::filesystem::create_directory("directory");
    const auto open = [](const std::string& name, UnitAccess access) {
        return connect_unit(24, name, access, UnitForm::text);
    };
    EXPECT_EQ(open("there", UnitAccess::create), io_exists);
    EXPECT_EQ(open("missing", UnitAccess::old), io_not_found);
    EXPECT_EQ(open("missing", UnitAccess::append), io_not_found);
    EXPECT_EQ(open("no/folder", UnitAccess::create), io_not_found);
    // Errors without a status of their own are 1000 plus `errno`. Usual file systems allow names
    // of 255 bytes, so 256 is one too many.
    EXPECT_EQ(open(std::string(256, 'n'), UnitAccess::create), 1000 + ENAMETOOLONG);
    EXPECT_EQ(open("directory", UnitAccess::read_only), 1000 + EISDIR);
    EXPECT_EQ(open("", UnitAccess::unknown), io_bad_name);
    // None of the refused attempts may leave an entry in the table.
    EXPECT_FALSE(unit_is_open(24));
    EXPECT_EQ(content("there"), "old");
}

TEST(Units, ALineThatHasNoRoomLeavesNoPart) {
    const TemporaryFolder folder;
    for (const UnitAccess access : {UnitAccess::create, UnitAccess::append}) {
        ASSERT_EQ(connect_unit(24, "lines", access, UnitForm::text), 0);
        write_line(24, "first");
        rlimit usual{};
        getrlimit(RLIMIT_FSIZE, &usual);
        // In the first pass the file has 6 bytes, so the limit is 16. "a" and its line end bring
        // it to 8, and the long line finds room for only 8 of its bytes, a part that must be cut
        // off again. Only the soft limit is lowered, so it can be raised afterwards.
        const rlimit small{std::filesystem::file_size("lines") + 10, usual.rlim_max};
        // By default this signal ends the process; ignored, it lets the write fail with an error
        // instead.
        const auto former = std::signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &small);
        write_text(24, "a");
        rewind_unit(24); // ends that line
        // Reading to the end makes the next write start a new series, which has to find the end of
        // the text afresh.
        while (next_line(24) != "(none)") {
        }
        EXPECT_NE(write_line(24, "DELETE A12, which is longer than the room"), 0);
        setrlimit(RLIMIT_FSIZE, &usual);
        std::signal(SIGXFSZ, former);
        EXPECT_EQ(write_line(24, "last"), 0);
        // The later success of "last" does not wipe out the failure that was remembered.
        EXPECT_NE(close_unit(24), 0);
    }
    EXPECT_EQ(content("lines"), "first\na\nlast\nfirst\na\nlast\n");
}

TEST(Units, APipeIsWrittenToItsReader) {
    const TemporaryFolder folder;
    ASSERT_EQ(mkfifo("printer", 0600), 0);
    // The reader comes first and does not wait for a writer; opening a pipe for writing alone
    // would otherwise block until someone reads.
    const int reader = open("printer", O_RDONLY | O_NONBLOCK);
    ASSERT_EQ(connect_unit(25, "printer", UnitAccess::create, UnitForm::text), 0);
    EXPECT_EQ(write_line(25, "page"), 0);
    EXPECT_EQ(close_unit(25), 0);
    char received[9] = {};
    EXPECT_EQ(read(reader, received, 8), 5);
    EXPECT_STREQ(received, "page\n");
    close(reader);
}

TEST(Units, AppendingAndScratchFiles) {
    const TemporaryFolder folder;
    write_file("journal", "first\n");
    ASSERT_EQ(connect_unit(25, "journal", UnitAccess::append, UnitForm::text), 0);
    EXPECT_EQ(write_line(25, "second"), 0);
    EXPECT_EQ(close_unit(25), 0);
    EXPECT_EQ(content("journal"), "first\nsecond\n");

    // Scratch files now go to the current folder, where the count of entries below would reveal
    // one that has a name.
    setenv("TMPDIR", folder.path().c_str(), 1);
    ASSERT_EQ(connect_unit(25, "", UnitAccess::scratch, UnitForm::text), 0);
    EXPECT_EQ(write_line(25, "note"), 0);
    EXPECT_EQ(rewind_unit(25), 0);
    EXPECT_EQ(next_line(25), "note");
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator("."), {}), 1); // only the journal has a name
    close_unit(25);
    unsetenv("TMPDIR");
}

TEST(Units, OutputUnitAlsoShowsOnTheTerminal) {
    const TemporaryFolder folder;
    ::testing::internal::CaptureStdout();
    write_line(6, "before");
    ASSERT_EQ(connect_unit(6, "log", UnitAccess::create, UnitForm::text), 0);
    // Once connected, unit 6 writes to the file alone until `show_unit` adds standard output.
    write_line(6, "hidden");
    show_unit(6, true);
    write_text(6, " # ");
    write_line(6, "Gj\xF8vik");
    show_line("printed");
    show_unit(6, false);
    EXPECT_EQ(close_unit(6), 0);
    // With the entry gone, unit 6 is standard output again, so this line is missing from the file.
    write_line(6, "after");
    EXPECT_EQ(::testing::internal::GetCapturedStdout(), "before\n # Gj\xC3\xB8vik\nprinted\nafter\n");
    EXPECT_EQ(content("log"), "hidden\n # Gj\xC3\xB8vik\n");
}

TEST(Units, TheLogGoesOnBehindATypedAnswer) {
    const TemporaryFolder folder;
    const auto ask = [] {
        const int keyboard = open_terminal();
        connect_unit(6, "log", UnitAccess::create, UnitForm::text);
        show_unit(6, true);
        write_text(6, " Plate?");
        // The answer is typed before `next_line` reads it, and it is read before `write_line`
        // starts. Reading ends the open prompt in the log, so " Read P1" begins a new line there.
        // `std::exit` runs the table's destructor, which closes the log.
        std::exit(write(keyboard, "P1\n", 3) == 3 && write_line(6, " Read " + next_line(5)) == 0 ? 0 : 1);
    };
    EXPECT_EXIT(ask(), ::testing::ExitedWithCode(0), "");
    EXPECT_EQ(content("log"), " Plate?\n Read P1\n");
}

TEST(Units, ALineThatTheTerminalCutIsNone) {
    const auto type = [] {
        const int keyboard = open_terminal();
        // 4094 characters are the longest line accepted. Of 4096 the terminal passes on 4095, one
        // more than allowed, which gives the overflow. The short line at the end shows that
        // reading goes on properly afterwards.
        for (const std::size_t length : {4094U, 4096U, 2U}) {
            const std::string typed = std::string(length, '7') + "\n";
            std::string line;
            if (write(keyboard, typed.data(), typed.size()) != std::ssize(typed)) std::exit(1);
            // The exit codes tell the steps apart: 1 for typing, 2 for the status, 3 for the
            // length.
            if (read_line(5, line) != (length == 4096 ? io_record_overflow : 0)) std::exit(2);
            if (length != 4096 && line.size() != length) std::exit(3);
        }
        std::exit(0);
    };
    EXPECT_EXIT(type(), ::testing::ExitedWithCode(0), "");
}

TEST(BlockFiles, KeepBytesAtTheirOffsetsForOneWriter) {
    const TemporaryFolder folder;
    const std::vector<std::byte> page = bytes_of("0123456789abcdef");
    std::vector<std::byte> read(16);
    BlockFile file;
    ASSERT_EQ(file.open("base", BlockFile::Mode::create), 0);
    constexpr std::int64_t far = 5'000'000'000; // beyond what 32 bits reach
    EXPECT_EQ(file.write(far, page), 0);
    EXPECT_EQ(file.read(far, read), 0);
    EXPECT_EQ(read, page);
    // From one byte further on only 15 of the 16 bytes exist, and a partial read counts as the end
    // of the file.
    EXPECT_EQ(file.read(far + 1, read), io_end_of_file);
    EXPECT_EQ(file.sync(), 0);
    std::int64_t size = 0;
    EXPECT_EQ(file.size(size), 0);
    EXPECT_EQ(size, far + 16);
    EXPECT_EQ(file.resize(8), 0);

    BlockFile other;
    // While one writer has the file, a second opening fails even for reading only, and `create`
    // reports that the file exists.
    EXPECT_EQ(other.open("base", BlockFile::Mode::open), io_read_only);
    EXPECT_EQ(other.open("base", BlockFile::Mode::read_only), io_read_only);
    EXPECT_EQ(other.open("base", BlockFile::Mode::create), io_exists);
    EXPECT_EQ(file.close(), 0);
    EXPECT_EQ(other.open("BASE", BlockFile::Mode::read_only), 0);
    EXPECT_EQ(other.write(0, page), io_read_only);
    EXPECT_EQ(other.close(), 0);
    EXPECT_NE(other.write(0, page), 0);

    ASSERT_EQ(file.open("base", BlockFile::Mode::open), 0);
    EXPECT_EQ(file.remove(), 0);
    EXPECT_FALSE(std::filesystem::exists("base"));
    ASSERT_EQ(file.open("/dev/full", BlockFile::Mode::open), 0);
    // Unlike a record on a unit, a block's failure comes from the write itself, without waiting
    // for closing.
    EXPECT_EQ(file.write(0, page), io_disk_full);

    ASSERT_EQ(mkfifo("pipe", 0666), 0);
    std::filesystem::create_directory("folder");
    // Neither a pipe nor a folder has offsets to read and write at, so both must be refused.
    // Opening the pipe must not wait for a partner either, or the test would hang.
    for (const char* name : {"pipe", "folder"})
        for (const auto mode : {BlockFile::Mode::read_only, BlockFile::Mode::open})
            EXPECT_NE(file.open(name, mode), 0) << name;
}
