#include "services/store/parameters.h"

#include "services/output/logqueue.h"
#include "services/output/messages.h"
#include "services/output/status.h"
#include "services/store/buffers.h"

#include <array>
#include <gtest/gtest.h>

using namespace quav;

namespace {

class ParameterStore : public ::testing::Test {
protected:
    void SetUp() override {
        MESSAG(0, 5, 2);
        MSGLOG(1, -1);
        TBRSET();
        shown();
    }
    void TearDown() override {
        MSGLOG(0, 0);
        MESSAG(6, 5, 2);
    }
    /// The message lines issued since the last call, each behind a "|".
    std::string shown() {
        std::string lines;
        for (; seen_ < log_entries().size(); ++seen_) {
            const std::string& line = log_entries()[seen_].text;
            const std::size_t first = line.find_first_not_of("% *");
            if (first != std::string::npos) lines += "|" + TextIn(line).sub(static_cast<int>(first) + 1, 999).str();
        }
        return lines;
    }
    int status = 99;

private:
    std::size_t seen_ = 0;
};

std::vector<std::string> names(TextIn key) {
    std::array<Text<8>, 9> texts;
    int count = 0;
    int status = 0;
    XSGTVC(key, texts, 0, count, status);
    std::vector<std::string> result;
    for (int i = 0; i < count; ++i) result.push_back(texts[static_cast<std::size_t>(i)].str());
    return result;
}

} // namespace

TEST_F(ParameterStore, CarriesEveryTypeFromPutToGet) {
    XSPINT("INT", -7, status);
    EXPECT_EQ(status, store_ok);
    XSPREA("REA", 2.5F, status);
    XSPTXT("TXT", "S355 steel  ", status);
    int stored = 0;
    XSPIVC("IVC", std::array{1, 2, 3}, 3, stored, status);
    EXPECT_EQ(stored, 3);
    XSPRVC("RVC", std::array{1.5F, 2.5F}, 2, stored, status);

    int integer = 0;
    float real = 0;
    Text<12> text;
    std::array<int, 5> integers{};
    std::array<float, 5> reals{};
    int fetched = 0;
    XSGINT("INT ", integer, status);
    EXPECT_EQ(integer, -7);
    XSGREA("REA", real, status);
    EXPECT_EQ(real, 2.5F);
    XSGTXW("TXT", text, status);
    EXPECT_EQ(text.view(), "S355 steel  ");
    XSGIVC("IVC", integers, 0, fetched, status);
    EXPECT_EQ(fetched, 3);
    EXPECT_EQ(integers[2], 3);
    XSGIVC("INT", integers, 5, fetched, status); // one value is a vector of one
    EXPECT_EQ(fetched, 1);
    EXPECT_EQ(integers[0], -7);
    XSGRVC("RVC", reals, 5, fetched, status);
    EXPECT_EQ(fetched, 2);
    EXPECT_EQ(status, store_ok);

    XSGINT("Int", integer, status); // keys are exact in case
    EXPECT_EQ(status, store_no_key);
    TBRSET();
    XSGTXT("TXT", text, status);
    EXPECT_EQ(status, store_no_key);
    EXPECT_TRUE(text.blank());
    XSGRVC("RVC", reals, 5, fetched, status);
    EXPECT_EQ(status, store_no_key);
    EXPECT_EQ(fetched, 0);
    EXPECT_EQ(shown(), "");
}

TEST_F(ParameterStore, TellsWhatWasCutOrMixedUp) {
    int stored = 0;
    int fetched = 0;
    Text<4> text;
    std::array<Text<4>, 3> texts;
    std::array<int, 3> integers{};

    XSPINT("K", 1, status);
    XSGTXT("K", text, status);
    EXPECT_EQ(status, store_other_type);
    EXPECT_EQ(shown(), "|Key: K contains INT data, not TXT data");
    XSPTXT("K", "WORD", status);
    EXPECT_EQ(status, store_other_type);
    EXPECT_EQ(shown(), "|Key: K contains INT data, not TXT data");
    XSGRVC("K", {}, 1, fetched, status);
    EXPECT_EQ(shown(), "|Key: K contains INT data, not RVC or REA data");

    XSPTXT("T", "LONG NAMES", status);
    XSGTXT("T", text, status);
    EXPECT_EQ(status, store_text_cut);
    EXPECT_EQ(text.view(), "LONG");
    EXPECT_EQ(shown(), "|T: \"LONG NAMES\" truncated to 4 characters");

    XSPIVC("V", std::array{1, 2, 3, 4, 5}, 5, stored, status);
    const std::string cut =
        "|ERROR from XSGIVC:|INT vector with key V truncated from 5 values (stored) to 3 values|(fetched).";
    XSGIVC("V", integers, 3, fetched, status);
    EXPECT_EQ(status, store_vector_cut);
    EXPECT_EQ(fetched, 3);
    EXPECT_EQ(integers[2], 3);
    EXPECT_EQ(shown(), cut);
    XSGIVC("V", integers, 0, fetched, status); // all of them, but the array holds three
    EXPECT_EQ(status, store_vector_cut);
    EXPECT_EQ(shown(), cut);

    XSPTVC("TV", std::array<Text<8>, 2>{"GIRDER", "STF"}, 2, stored, status);
    XSGTVC("TV", texts, 3, fetched, status);
    EXPECT_EQ(status, store_texts_cut);
    EXPECT_EQ(texts[0].view(), "GIRD");
    EXPECT_EQ(texts[1].view(), "STF ");
    EXPECT_EQ(shown(), "|TV: 1 entries truncated to 4 characters");
    EXPECT_FALSE(MSGSER());
}

TEST_F(ParameterStore, UndefinedMarksLastUntilTheNextPut) {
    EXPECT_FALSE(TbIsDefined("K"));
    XSPINT("K", 1, status);
    EXPECT_TRUE(TbIsDefined("K"));
    TBUNDF("K", status);
    EXPECT_TRUE(TbIsDefined("K"));
    int value = 5;
    XSGINT("K", value, status);
    EXPECT_EQ(status, store_no_key);
    EXPECT_EQ(value, 0);
    XSPTXT("K", "now a text", status); // the old type went with the value
    EXPECT_EQ(status, store_ok);
    XSGINT("TbUndefined_K", value, status);
    EXPECT_EQ(status, store_no_key);
    TBUNDF("K", status);
    TBDEFK("K");
    EXPECT_FALSE(TbIsDefined("K"));
}

TEST_F(ParameterStore, ApplicationFlagsStandInOneListOfAPair) {
    using Names = std::vector<std::string>;
    int stored = 0;
    XSPTVC("SetAppFlag", std::array<Text<4>, 2>{"A", "B"}, 2, stored, status);
    EXPECT_EQ(status, store_ok);
    EXPECT_EQ(names("SetAppFlag"), (Names{"A", "B"}));
    XSSAFL("a", status);
    XSSAFL("   ", status);
    EXPECT_EQ(names("SetAppFlag"), (Names{"A", "B"}));
    XSCAFL("A", status);
    EXPECT_EQ(names("ClrAppFlag"), (Names{"A"}));
    EXPECT_EQ(names("SetAppFlag"), (Names{"B"}));
    XSCAFL("b", status);
    EXPECT_EQ(names("SetAppFlag"), Names{});
    XSSAFL("B", status);
    EXPECT_EQ(names("SetAppFlag"), (Names{"B"}));
    XSSAST("A", status);
    EXPECT_EQ(names("SetAppState"), (Names{"A"}));
    EXPECT_EQ(names("ClrAppFlag"), (Names{"A"}));
    EXPECT_EQ(shown(), "");
}

TEST_F(ParameterStore, LeavesAMessageThatIsBeingBuilt) {
    MSGPUT("Model:");
    XSPTXT("NAME", "DECK", status);
    MSGAPP(1, stored_text<8>("NAME"));
    MSGAIN(1, stored_integer("NONE"));
    std::array<int, 2> values{};
    int count = 0;
    XSGIVC("NONE", values, 0, count, status);
    EXPECT_EQ(status, store_no_key);
    MSGUSE(0);
    EXPECT_EQ(shown(), "|Model: DECK 0");
}

TEST_F(ParameterStore, LivesInABufferOfItsOwn) {
    BfSelectBuffer("notes");
    BFPINT("Key", 1);
    BfSelectBuffer("NOTES");
    int value = 0;
    BFGINT("KEY", value); // case does not matter here
    EXPECT_EQ(value, 1);
    BFPIVC("Key2", 0, {});
    int count = 9;
    BFGNVL("Key2", count);
    EXPECT_EQ(count, 0);
    BFPIVC("Key2", 2, std::array{5, 6});
    std::array<int, 4> values{};
    BFGIVC("Key2", 0, 2, count, values);
    EXPECT_EQ(count, 1);
    EXPECT_EQ(values[0], 6);
    BFGIVC("Key2", 0, 3, count, values);
    EXPECT_EQ(count, 0);
    BFPIVC("Key2", 0, {}); // emptied, but it keeps its type
    EXPECT_EQ(BfKeyTypeName("Key2"), "IVC");
    EXPECT_FALSE(BfKeyTypeName("Key3"));
    EXPECT_FALSE(MSGSER());
    BFPINT("Key2", 1);
    int code = 0;
    int kind = 0;
    MSGSGT(code, kind);
    EXPECT_EQ(code, buffer_other_type);
    BFGIVC("Key2", 0, 0, count, values);
    MSGSGT(code, kind);
    EXPECT_EQ(code, buffer_bad_position);
    MSGSRP(-1);

    XSGINT("Key", value, status);
    EXPECT_EQ(status, store_no_key);
    TBRSET();
    BfSelectBuffer("notes");
    BFGINT("Key", value);
    EXPECT_EQ(value, 1);
}
