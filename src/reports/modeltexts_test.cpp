/*
 * Tests the names, values and texts that reports show for capacity models and their loads. The
 * first test stores a record in a test database and compares the groups of each type with it; the
 * other two need no record and compare fixed names and values with the expected text. Lists of
 * names are joined into one string, so a single comparison covers content, order and blanks.
 */
#include "reports/modeltexts.h"

#include "model/modelload.h"

#include "database/records.h"
#include "model/testing.h"

#include <gtest/gtest.h>

#include <array>

namespace quav {
namespace {

using Names = std::array<Text<9>, most_model_values>;
using Values = std::array<float, most_model_values>;

// The bar after each name makes a blank one visible, and a count of 0 gives an empty string.
std::string joined(const Names& names, int count) {
    std::string all;
    for (int i = 0; i < count; ++i) all += names[static_cast<std::size_t>(i)].str() + "|";
    return all;
}

TEST(ModelTexts, NameTheValuesOfAModelInItsGroups) {
    testing::ModelDatabase database;
    int record = 0;
    int status = 0;
    // Makes the record that the fields below are put in; without it the rest of the test has
    // nothing to read, hence the assertion.
    DSRECV(NamedField("BCM.NAME").table(), 0, {}, {}, record, status);
    ASSERT_EQ(status, 0);
    // Girder and stiffener begin with different numbers, 1200 and 250, so a group read from the
    // wrong field is noticed.
    const std::vector<float> girder{1200, 12, 300, 20, 0, 0, 2.1e5F, 355};
    const std::vector<float> stiffener{250, 11, 90, 16, 0, 0, 2.1e5F, 355};
    NamedField("BCM.GIR").put(record, girder);
    NamedField("BCM.STF").put(record, stiffener);

    // The groups stand in the order of BCMGNM's lists: main, material, plating, stiffener, girder.
    // An empty string is a group that the type does not have.
    const struct {
        const char* type;
        const char* groups[5];
    } cases[] = {
        {"PLT", {"lx|ly|t|", "fy|fp|E|ny|", "", "", ""}},
        {"STF", {"hws|tws|bfs|tfs|afs|efs|pls|pfy|", "fy|fp|E|ny|", "lx|ly1|ly2|t1|t2|", "", ""}},
        {"GIR",
         {"hwg|twg|bfg|tfg|afg|efg|pls|pfy|", "fy|fp|E|ny|", "Ly|lx1|lx2|t1|t2|lya|",
          "hws|tws|bfs|tfs|afs|efs|pls|pfy|", ""}},
        {"USP", {"Lx|Ly|lya|t|", "fy|fp|E|ny|", "", "hws|tws|bfs|tfs|", ""}},
        {"OSP", {"Lx|Ly|lxa|lya|t|", "fy|fp|E|ny|", "", "hws|tws|bfs|tfs|", "hwg|twg|bfg|tfg|"}},
    };
    for (const auto& c : cases) {
        std::array<Names, 5> names;
        std::array<int, 5> counts{};
        BCMGNM(1, c.type, counts, names[0], names[1], names[2], names[3], names[4]);
        for (std::size_t i = 0; i < 5; ++i) EXPECT_EQ(joined(names[i], counts[i]), c.groups[i]) << c.type << i;

        // The first value of a group is that of its first name.
        std::array<Values, 5> values{};
        BCMGVL(c.type, record, values[0], values[1], values[2], values[3], values[4], status);
        // The same section can stand in different groups: hws comes first in the main group of STF
        // but in the stiffener group of GIR. The expected value therefore goes by the first name,
        // not by the group. Only BCM.GIR and BCM.STF were filled, so the other groups must show 0.
        for (std::size_t i = 0; i < 5; ++i)
            if (counts[i] > 0 && names[i][0] == "hwg")
                EXPECT_EQ(values[i][0], 1200) << c.type;
            else if (counts[i] > 0 && names[i][0] == "hws")
                EXPECT_EQ(values[i][0], 250) << c.type;
            else
                EXPECT_EQ(values[i][0], 0) << c.type;
    }

    Names plate, member, girder_names, moment;
    std::array<int, 4> counts{};
    BCMPNM(2, "GIR", counts, plate, member, girder_names, moment);
    // A girder has no plate or stiffener parameters, but seven of its own and two for the
    // correction moment.
    EXPECT_EQ(counts, (std::array<int, 4>{0, 0, 7, 2}));
    EXPECT_EQ(joined(girder_names, 2), "    Lty =|     kg =|");
    EXPECT_EQ(joined(moment, 2), "  COMBI =|  SHAPE =|");
}

TEST(ModelTexts, ShowCodesAsWords) {
    // Covers coded words with fractions and with codes outside the list, whole numbers, fixed and
    // exponent notation, and a value that is not a number.
    const struct {
        const char* name;
        float value;
        const char* text;
    } cases[] = {
        {"SEND", 0, " Continous"},
        {"SEND", 1, " Sniped"},
        {"SEND", 2, " Unknown"},
        {"SHAPE", 2.6F, " None"},
        {"SHAPE", 4.5F, " Userspec"},
        {"SHAPE", -1, " Unknown"},
        {"SHAPE", 6, " Unknown"},
        {"COMBINATION", 2, " Unscaled"},
        {"COMBI", 1, " Scaled"},
        {"PTYP", 2.9F, " 3"},
        {"STYP", 0, " 0"},
        {"Ly", 1.5F, "     1.500"},
        {"Ltx", -12, "   -12.000"},
        {"wp", 1e6F, " 1.000E+06"},
        {"SHAPE", std::nanf(""), " Unknown"},
    };
    for (const auto& c : cases) {
        const std::array<Text<11>, 1> name{Text<11>(c.name)};
        std::array<Text<10>, 1> text;
        BCMOTX(1, name, std::array{c.value}, text);
        EXPECT_EQ(text[0].str(), c.text) << c.name << " " << c.value;
    }
}

TEST(ModelTexts, NameTheLoadsOfAType) {
    // Both lists are kept from one call to the next, which lets the unknown type below show that
    // nothing is overwritten.
    std::array<Text<9>, load_component_count> names;
    std::array<Text<72>, load_component_count> texts;
    const auto all = [&] {
        std::string list;
        for (const auto& name : names) list += name.str() + "|";
        return list;
    };
    int count = 0;
    CMLTXT(2, "PLT", count, names, texts);
    EXPECT_EQ(count, 8);
    // Eight names and seven blanks: the blank after plat is the place of Mbend, which PLT does not
    // have.
    EXPECT_EQ(all(), "    fx1 =|    fx2 =|    fy1 =|    fy2 =|    fxy =|   plat =||   pdfl =|   pbst =|||||||");
    CMLTXT(1, "USP", count, names, texts);
    EXPECT_EQ(count, 1);
    EXPECT_EQ(all(), "fx1|||||||||||||||");
    // The mode must not be 3 here, since that mode accepts each component without looking at the
    // type.
    CMLTXT(1, "???", count, names, texts);
    EXPECT_EQ(count, 1) << "an unknown type changes nothing";
    CMLTXT(3, "", count, names, texts);
    EXPECT_EQ(count, 15);
    EXPECT_EQ(all(), "fx1|fx2|fy1|fy2|fxy|plat|Maxbend|pdfl|pbst|Mbend1|Mbmid|Mbend2|CMend1|CMmid|CMend2|");
    // Index 8 is pbst, the ninth component.
    EXPECT_EQ(texts[8].str(), "Plate bending stress due to lateral load");
}

} // namespace
} // namespace quav
