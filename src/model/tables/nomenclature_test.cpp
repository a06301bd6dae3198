/*
 * Compares the lists that BCMNOM gives for each model type with fixed counts, titles and orders of
 * names, and goes through its status values. The helper list() makes one call and hands back all
 * outputs together.
 */
#include "model/tables/nomenclature.h"

#include <array>
#include <gtest/gtest.h>
#include <string>

namespace quav {
namespace {

struct List {
    // BCMNOM sets neither output to -9, so this value shows that it was left alone.
    int count = -9;
    int status = -9;
    // The longest list, that of GIR, fills all 41 entries.
    std::array<Text<8>, 41> names;
    std::array<Text<72>, 41> texts;
    std::array<Text<1>, 41> kinds;
};

List list(TextIn type, TextIn field, int capacity = 41) {
    List l;
    BCMNOM(type, field, capacity, l.count, l.names, l.texts, l.kinds, l.status);
    return l;
}

TEST(ModelNomenclature, ListsAllParametersOfAType) {
    // The counts include the title entry of each group.
    const std::pair<const char*, int> counts[] = {{"PLT", 15}, {"STF", 33}, {"GIR", 41}, {"USP", 15}, {"OSP", 21}};
    for (const auto& [type, count] : counts) {
        const List l = list(type, "ALL");
        EXPECT_EQ(l.count, count) << type;
        EXPECT_EQ(l.status, 0) << type;
    }
    const List panel = list("OSP", "ALL");
    std::string titles;
    for (int i = 0; i < panel.count; ++i)
        if (panel.names[i] == "------") titles += panel.kinds[i].str() + panel.texts[i].str() + " ";
    // Each title has its kind in front: "M" and "Material" give "MMaterial".
    EXPECT_EQ(titles, "MMaterial HPlate geometry SStiffener section GGirder section ");
}

TEST(ModelNomenclature, GivesAFieldsValuesInTheirPlaces) {
    // So databases keep them.
    const char* const orders[][3] = {
        {"PLT", "BCM.PDA", "PTYP PSTF PDEF wa wp "},
        {"STF", "BCM.SDA", "Ly Ltx ks0 ms0 ksp msp SEND STYP SSTF "},
        {"GIR", "BCM.GDA", "Lty kg mg GTYP GSTF Lx SEND "},
        {"GIR", "BCM.PAN", "Ly lx1 lx2 t1 t2 lya "},
        {"OSP", "BCM.PAN", "Lx Ly lxa lya t "},
    };
    for (const auto& [type, field, order] : orders) {
        const List l = list(type, field);
        std::string names;
        // Entry 0 is the title, so i is also the value's place in the array, counted from 1.
        for (int i = 1; i < l.count; ++i) names += l.names[i].str() + " ";
        EXPECT_EQ(names, order) << type;
    }
    const List data = list("STF", "BCM.SDA");
    // The title and nine values.
    ASSERT_EQ(data.count, 10);
    EXPECT_EQ(data.names[0].str(), "------");
    EXPECT_EQ(data.names[3].str(), "ks0");
    // SEND is a coded word, STYP and SSTF are integers.
    EXPECT_EQ(data.kinds[7].str() + data.kinds[8].str() + data.kinds[9].str(), "CII");

    // A plate has no stiffener dimensions: a known field without values gives status 1, not an
    // error.
    const List none = list("PLT", "BCM.STF");
    EXPECT_EQ(none.count, 0);
    EXPECT_EQ(none.status, 1);
    EXPECT_EQ(list("PLT", "BCM.G").status, -2) << "BCM.GIR or BCM.GDA";
    EXPECT_EQ(list("XYZ", "ALL").status, -1);
    const List cut = list("STF", "ALL", 10);
    EXPECT_EQ(cut.status, -3);
    EXPECT_EQ(cut.count, 6) << "the material and the title of what did not fit";
}

} // namespace
} // namespace quav
