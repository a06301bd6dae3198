/*
 * Checks the message module through the files it writes. The fixture sends messages to unit 21 and
 * reports of wrong calls to unit 22, so that a test can tell them apart: issued and reported read
 * those files, while buffer drains lines that were not issued. The module's state is shared by the
 * whole process, so the constructor sets it up anew with 5 columns for stars and highest severity
 * 2, and the destructor moves it off the closed units.
 */
#include "services/output/messages.h"

#include "platform/testing.h"
#include "services/output/fatal.h"
#include "services/output/logqueue.h"
#include "services/output/status.h"
#include "services/system/units.h"

#include <gtest/gtest.h>

using namespace quav;

namespace {

/// Messages go to one file, reports of wrong calls to another.
class Messages : public ::testing::Test {
protected:
    Messages() {
        connect_unit(21, "messages", UnitAccess::create, UnitForm::text);
        connect_unit(22, "output", UnitAccess::create, UnitForm::text);
        WLKUNI(1, 5, 22);
        MESSAG(21, 5, 2);
    }
    ~Messages() override {
        WLKUNI(1, 5, 6);
        close_unit(21);
        close_unit(22);
        MESSAG(6, 5, 2);
    }
    static std::string written(int unit, const char* file) {
        flush_unit(unit);
        return quav::testing::content(file);
    }
    std::string issued() { return written(21, "messages"); }
    std::string reported() { return written(22, "output"); }

    /// The buffer's lines, each between bars; the buffer is empty afterwards.
    static std::string buffer() {
        std::string lines = "|";
        Text<80> line;
        int length = 0;
        for (MSGGET(line, length); length >= 0; MSGGET(line, length)) lines += line.str() + "|";
        return lines;
    }

private:
    // A member is built before the constructor's body and destroyed after the destructor's, so the
    // folder exists as long as the units are open.
    quav::testing::TemporaryFolder folder_;
};

} // namespace

TEST_F(Messages, ShowTheirSeverityAndReachLogAndFile) {
    // The log may hold lines of earlier tests, so only its growth is checked.
    const std::size_t logged = log_entries().size();
    MSGPUT("Number of plates");
    MSGAIN(1, -12);
    MSGPUT("Second line");
    MSGUSE(7); // cut to the highest severity
    MSGPUT("Note");
    // Switched on after the first message, so only "Note" is logged; the plain message never is.
    MSGLOG(1, -1);
    MSGUSE(-1);
    MSGPUT("Plain");
    MSGUSE(severity_plain);
    MSGUSE(1); // nothing is buffered
    EXPECT_EQ(issued(), "    ** Number of plates -12\n"
                        "       Second line\n"
                        "       Note\n"
                        "       Plain\n");
    ASSERT_EQ(log_entries().size(), logged + 1);
    // Two percent signs and a blank come from the log, the other six blanks from the empty field
    // of stars.
    EXPECT_EQ(log_entries().back().text, "%%       Note");

    WRMLIN("one\ntwo\n\nfour\n");
    EXPECT_TRUE(issued().ends_with("       Plain\n one\n two\n \n four\n"));
}

TEST_F(Messages, CanBeSuppressedBySeverity) {
    MSGLVL("OFF", 1);
    for (const int severity : {0, 1, 2}) {
        MSGPUT("Severity");
        MSGAIN(1, severity);
        MSGUSE(severity);
    }
    MSGLVL("ON", 1);
    MSGPUT("On again");
    MSGUSE(1);
    EXPECT_EQ(issued(), "    ** Severity 2\n     * On again\n");
    EXPECT_EQ(reported(), "");
    // Both severities are on again, so this call has nothing to undo and is reported.
    MSGLVL("ON", 1);
    EXPECT_TRUE(reported().find("      ILLEGAL \"ON: CALL. LEVEL=        1\n") != std::string::npos);
}

TEST_F(Messages, LongTextsGoOnInFurtherLines) {
    const std::string a(78, 'a');
    MSGPUT(a + "bb");
    EXPECT_EQ(buffer(), "|" + a + "bb|");
    // 80 characters still fit on one line; with 81 the first line keeps 78 and its mark.
    MSGPUT(a + "bbb");
    EXPECT_EQ(buffer(), "|" + a + " &|& bbb|");
    MSGPUT(a + std::string(76, 'b') + std::string(46, 'c'));
    EXPECT_EQ(buffer(), "|" + a + " &|& " + std::string(76, 'b') + " &|& " + std::string(46, 'c') + "|");
}

TEST_F(Messages, AppendedTextsWrapAtABlank) {
    const std::string line(60, 'x');
    // The limit is 78 - 5 = 73 columns. Behind 60 characters and a blank 12 are free: ten digits
    // fit, thirty letters move as a whole, and the two words part at their blank.
    struct {
        std::string start, appended;
        int blanks;
        std::string lines;
    } const cases[] = {
        {line, "0123456789", 1, "|" + line + " 0123456789|"},
        {line, std::string(30, 'y'), 1, "|" + line + "|" + std::string(30, 'y') + "|"},
        {line, "word another-long-word", 1, "|" + line + " word|another-long-word|"},
        {std::string(75, 'x'), "a b", 1, "|" + std::string(75, 'x') + "|a b|"},
        {"ABC", "D", -3, "|ABCD|"},
        {"ABC", "", 5, "|ABC|"},
    };
    for (const auto& c : cases) {
        MSGPUT(c.start);
        MSGAPP(c.blanks, c.appended);
        EXPECT_EQ(buffer(), c.lines);
    }
    MSGAPP(2, "first");
    MSGARE(1, 12.5F, "Pretty", 0);
    EXPECT_EQ(buffer(), "|  first 12.5|");
}

TEST_F(Messages, FieldsTakeTheNextValue) {
    const auto filled = [](TextIn line, auto put) {
        MSGPUT(line);
        put();
        return buffer();
    };
    EXPECT_EQ(filled("N = $$$ mm", [] { MSGFIN(12); }), "|N =  12 mm|");
    EXPECT_EQ(filled("N = $$$", [] { MSGFIN(-100); }), "|N = ***|");
    EXPECT_EQ(filled("N = $$$ mm", [] { MSGFTX("AB"); }), "|N = AB  mm|");
    EXPECT_EQ(filled("N = $$$", [] { MSGFTX("ABCD"); }), "|N = ***|");
    // The field is 6 wide with 2 decimals, so 2.50 stands behind two blanks.
    EXPECT_EQ(filled("X = $$$.$$", [] { MSGFRE(2.5F); }), "|X =   2.50|");
    EXPECT_EQ(filled("X = $$$$$$E$$$", [] { MSGFDB(12.5); }), "|X =  1.250E+01|");
    EXPECT_EQ(filled("X = $$$$$$$G$$", [] { MSGFDB(125.4); }), "|X =   0.13E+03|");
    EXPECT_EQ(filled("N = $$$", [] { MSGFRE(1.0F); }), "|N = ***|");
    EXPECT_EQ(reported(), "");

    // Fields are filled in the order of the lines; a value without a field is added.
    MSGPUT("A $$");
    MSGPUT("B $$");
    MSGFIN(1);
    MSGFIN(2);
    EXPECT_EQ(reported(), "");
    // Both fields are used up, so the search is reported and 3 is appended to the last line.
    MSGFIN(3);
    EXPECT_EQ(buffer(), "|A  1|B  2 3|");
    EXPECT_TRUE(reported().find("$$ FIELD NOT FOUND") != std::string::npos);

    // What looks like a field in a user's file name does not stop the run.
    MSGPUT("FILE $.$E");
    // The "E" right after the second run rules the field out, and the value goes behind the text.
    MSGFIN(4);
    EXPECT_EQ(buffer(), "|FILE $.$E 4|");
}

TEST_F(Messages, TooManyLinesStartAfresh) {
    // The 25th line finds 24 in the buffer, which is reported with its contents and emptied first.
    for (int i = 1; i <= 25; ++i) MSGPUT("Line " + std::to_string(i));
    EXPECT_EQ(buffer(), "|Line 25|");
    const std::string report = reported();
    EXPECT_TRUE(report.starts_with("***** ILLEGAL USE OF \"MESSAG\" MODULE *****\n"
                                   "      SUBROUTINE: MSGPUT\n"
                                   "      CLEARING BUFFER: TOO MANY LINES IN BUFFER:       24\n"
                                   "      CONTENTS OF MESSAGE BUFFER:\n"
                                   "      Line 1\n"));
    EXPECT_TRUE(report.ends_with("      Line 24\n \n"));
}

TEST_F(Messages, PendingStatusDecidesWhetherTheLinesAreShown) {
    MSGTST("S", 1);
    MsgSetStatus("DATABUF", "BfGetInt", 17, status_error);
    EXPECT_TRUE(MSGSER());
    MsgReportStatus(-1); // drops the lines
    EXPECT_FALSE(MSGSER());
    MsgSetStatus("DATABUF", "BfGetInt", 17, status_error);
    MSGSRP(3);
    MSGTRC("", "QVINIT", "opened");
    MSGSRP(1);
    // The status set after this call adds no line to the file, though its module, code and kind
    // can still be read.
    MSGTST("S", 0);
    MsgSetStatus("DATABUF", "", -1, status_warning);
    Text<40> module;
    // Holds a text at first, to show that an empty routine name replaces it.
    Text<40> routine = "before";
    MSGSNM(module, routine);
    EXPECT_EQ(module.str() + "/" + routine.str(), "DATABUF/");
    EXPECT_EQ(MsgStatusCode(), -1);
    EXPECT_EQ(MsgStatusKind(), status_warning);
    MSGSRP(1);
    EXPECT_EQ(issued(), "    ** ERROR (status 17) set by BfGetInt in DATABUF\n"
                        "       TRACE: opened set by QVINIT\n");
}
