/*
 * Types prepared answers into a Session and compares what the asking routines return with the
 * value, journal and screen text expected. Small lambdas do the asking, so that a case is one line
 * of input and one result. The Session has to be there before a routine asks, as the answers come
 * from it. A refused line is followed by a good one in the same input, which shows that the
 * question is put again.
 */
#include "command/testing.h"

#include <gtest/gtest.h>

using namespace quav;
using quav::testing::Session;
using quav::testing::shows;

TEST(Values, RealsAreShownShort) {
    const std::pair<float, const char*> cases[] = {
        {0.5F, "0.5"}, {1, "1.0"}, {0, "0.0"}, {250.25F, "250.25"}, {-0.05F, "-0.5E-01"}, {12345678, "0.1234568E+08"},
    };
    for (const auto& [value, text] : cases) {
        Text<24> shown;
        REASHW(shown, value);
        EXPECT_EQ(shown.str(), text);
    }
}

TEST(Values, IntegersAndRealsAreChecked) {
    const auto integer = [](const char* typed) {
        Session session(typed);
        // Neither the default nor a typed answer, so -7 in the result means that the value was
        // left alone.
        int value = -7;
        NXTINT(value, 5, "Count");
        TRMNAT();
        return std::to_string(value) + session.journal();
    };
    EXPECT_EQ(integer("\n"), "5 5\n");
    EXPECT_EQ(integer("7.0\n"), "7 7.0\n");
    EXPECT_EQ(integer("-999999\n"), "-999999 -999999\n");
    EXPECT_EQ(integer("7.5\nabc\n8\n"), "8 8\n");
    // Three lines are passed over here and 7 is still taken, while the three wrong ones of the
    // next case end the question with -7 and an empty journal. So not all three count as wrong
    // answers.
    EXPECT_EQ(integer("1000000\n1e99\n?\n7 7\n"), "7 7\n");
    EXPECT_EQ(integer("a\nb\nc\n7\n"), "-7");

    const auto real = [](const char* typed) {
        Session session(typed);
        float value = 0;
        NXTREA(value, 0.1F, "Yield stress");
        TRMNAT();
        return session.journal();
    };
    EXPECT_EQ(real("1e3\n"), " 1000.0\n");
    EXPECT_EQ(real(".5\n"), " 0.5\n");
    EXPECT_EQ(real("\n"), " 0.1\n");
    EXPECT_EQ(real("1e99\n5\n"), " 5.0\n");
    EXPECT_EQ(real("123456.78\n"), " 123456.781\n"); // seven digits would give another value back
}

TEST(Values, TextsKeepWhatWasMeant) {
    const auto text = [](const char* typed, const char* option) {
        Session session(typed);
        Text<20> value = "QUAVERTON";
        int n = -1;
        TXTCAS(option);
        NXTTXT(value, n, value, "Name");
        return value.str() + ":" + std::to_string(n);
    };
    EXPECT_EQ(text("\n", "UPPER"), "QUAVERTON:9");
    // Quotes with nothing between them are an answer, not a request for the default: the text
    // becomes empty and its length is given as 1.
    EXPECT_EQ(text("''\n", "UPPER"), ":1");
    EXPECT_EQ(text("'My model'\n", "input"), "My model:8");
    EXPECT_EQ(text("'My model'\n", "UPPER"), "MY MODEL:8");
    EXPECT_EQ(text("?\n'A''B'\n", "UPPER"), "A'B:3");
}

TEST(Values, ATextThatItsFieldCutsIsTold) {
    static const Text<20> words[] = {"ALL"};
    for (const char* typed : {"l250x90\n", "l250x90x12\n"}) {
        // The size includes the line end: 8 for the short name, 11 for the long one. The field
        // holds 8 characters.
        const bool cut = std::string_view(typed).size() > 9;
        for (const bool beside_words : {false, true}) {
            Session session(typed);
            Text<8> name;
            int n = 0;
            if (beside_words) {
                int chosen = 0;
                ALTTXT();
                NXTALT(chosen, 1, "Name", words, 1);
                ALTGTT(name, n);
            } else {
                NXTTXT(name, n, name, "Name");
            }
            EXPECT_EQ(name.str(), cut ? "L250X90X" : "L250X90");
            EXPECT_EQ(shows(session.screen(), "     * L250X90X12 is taken as L250X90X\n"), cut);
        }
    }
}
