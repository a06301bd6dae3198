/*
 * Tests resultcases through the parameter store and a database made for each test. One test
 * follows creation, change and rereading, with the refusals in between. The other fills small
 * databases until they are full and checks that what did not fit has left no partial record; it
 * covers materials and sections as well.
 */
#include "command/testing.h"
#include "model/materials.h"
#include "model/resultcases.h"
#include "model/sections/sections.h"
#include "model/testing.h"

#include <functional>
#include <gtest/gtest.h>

namespace quav {
namespace {

// Begins with TBRSET, so a caller puts the type and the parts of a combination after this call,
// not before it.
void describe(TextIn name, TextIn text, TextIn limit_state) {
    int status = 0;
    TBRSET();
    XSPTXT("NAMRES", name, status);
    XSPTXT("TXTRES", text, status);
    XSPTXT("LIMRES", limit_state, status);
}

/// What the dialogue learns of a resultcase: text, limit state and status.
std::string read(TextIn name) {
    int status = 0;
    int found = 0;
    Text<72> text;
    Text<8> limit_state;
    TBRSET();
    XSPTXT("NAMRES", name, status);
    CRERES("READ");
    XSGTXT("TXTRES", text, status);
    XSGTXT("LIMRES", limit_state, status);
    XSGINT("RESERR", found, status);
    // "Hand load//0" thus means a blank limit state and a resultcase that was found, "//-2" one
    // that is missing.
    return text.str() + "/" + limit_state.str() + "/" + std::to_string(found);
}

TEST(Resultcases, OfEachTypeAreCreatedChangedAndFoundAgain) {
    testing::ModelDatabase database;
    int status = 0;
    const auto create = [&](TextIn name, TextIn type) {
        describe(name, "Load of " + name.str(), "E-ULS");
        XSPTXT("CPXRES", type, status);
        // No parts: CRERES then stores a count of 0 and puts no lists.
        XSPINT("NBCRES", 0, status);
        CRERES("CREATE");
    };
    create("LC1", "STATIC");
    create("WAVE", "COMPLEX");
    EXPECT_TRUE(testing::shows(database.messages(), "New user-defined resultcase created : WAVE"));
    // The name alone decides, so another type does not make this a new resultcase.
    create("WAVE", "STATIC");
    EXPECT_TRUE(testing::shows(database.messages(), "Resultcase already exist, cannot create."));
    // The type is refused before MANRES is called, which is why reading ODD below gives -2.
    create("ODD", "TWISTED");
    EXPECT_TRUE(testing::shows(database.messages(), "Loadcase was not created."));

    describe("COMB", "Both", "NONE");
    XSPTXT("CPXRES", "SCAN", status);
    XSPINT("NBCRES", 3, status);
    int stored = 0;
    // LATER is the name of no resultcase here: the parts are stored as names, without a lookup.
    XSPTVC("BRNAMS", std::array<Text<8>, 3>{"LC1", "WAVE", "LATER"}, 3, stored, status);
    XSPRVC("BRFACT", std::array{1.F, 1.3F, .7F}, 3, stored, status);
    XSPRVC("BRPHAS", std::array{0.F, 45.F, 90.F}, 3, stored, status);
    CRERES("CREATE");

    // The blank limit state replaces E-ULS, since a change writes both texts whatever they hold.
    describe("LC1", "Hand load", " ");
    CRERES("CHANGE");

    database.reopen();
    EXPECT_EQ(read("LC1"), "Hand load//0");
    EXPECT_EQ(read("WAVE"), "Load of WAVE/E-ULS/0");
    EXPECT_EQ(read("ODD"), "//-2");

    // CRERES does not return type, count or parts, so these are read straight from the table.
    const int combination = NamedField("RES.NAME").find("COMB");
    EXPECT_EQ(NamedField("RES.CPLX").integer(combination), 2);
    EXPECT_EQ(NamedField("RES.CNB").integer(combination), 3);
    EXPECT_EQ(NamedField("RES.TAG").integer(combination), 1) << "a new resultcase is selected";
    EXPECT_EQ(NamedField("RES.IRES").integer(combination), -1);
    EXPECT_EQ(NamedField("RES.CNM").texts<8>(combination)[2].str(), "LATER");
    EXPECT_EQ(NamedField("RES.CFC").reals(combination), (std::vector<float>{1, 1.3F, .7F}));
    EXPECT_EQ(NamedField("RES.CPH").reals(combination), (std::vector<float>{0, 45, 90}));
}

TEST(Resultcases, MaterialsAndSectionsWithoutRoomForAllTheirValuesAreNotKept) {
    // Long lists, so that a combination can run out of room in the middle of its parts; still
    // below the limit on basic cases.
    constexpr int parts = 300;
    const auto create_combination = [](TextIn name) {
        int status = 0;
        int stored = 0;
        describe(name, "Many", "NONE");
        XSPTXT("CPXRES", "STATIC", status);
        XSPINT("NBCRES", parts, status);
        XSPTVC("BRNAMS", std::vector<Text<8>>(parts, "LC1"), parts, stored, status);
        XSPRVC("BRFACT", std::vector<float>(parts, 1), parts, stored, status);
        XSPRVC("BRPHAS", std::vector<float>(parts), parts, stored, status);
        CRERES("CREATE");
    };
    const auto create_material = [](TextIn name) {
        int status = 0;
        MANMAT("CREATE", name, "PPLIMEL", 30, 4, std::array{2.1E11F, .3F, 3.55E8F, 2E8F}, status);
    };
    const auto create_section = [](TextIn name) {
        int status = 0;
        MANSEC("CREATE", name, "GBARM", 30, 7, std::array{.2F, .02F, .02F, 1.F, 1.F, 0.F, 0.F}, status);
    };
    const struct {
        std::function<void(TextIn)> create;
        // The list whose length shows whether a record is complete; for a combination it is the
        // phases, which CRERES puts last.
        const char *key, *last_list;
        std::size_t values;
    } kinds[] = {{create_combination, "RES.NAME", "RES.CPH", parts},
                 {create_material, "MAT.NAME", "MAT.PAR", 4},
                 {create_section, "SEC.NAME", "SEC.PAR2", 7}};
    for (const auto& kind : kinds) {
        // Five sizes, 4096 apart, so that the room ends at different points of a creation.
        for (int room = 28672; room <= 45056; room += 4096) {
            SCOPED_TRACE(kind.key + std::to_string(room));
            testing::ModelDatabase database({}, room);
            std::string told;
            int n = 0;
            // `n` is raised once more after the creation that failed: if N5 finds the database
            // full, the loop ends with n = 6, N5 is the one not kept, and five records, N0 to N4,
            // remain. The limit of 999 ends the loop if the database never fills up.
            for (; !testing::count(told, "The database is full") && n < 999; ++n) {
                int status = 0;
                DSSAVE(status);
                kind.create("N" + std::to_string(n));
                told = database.messages();
            }
            EXPECT_TRUE(testing::shows(told, "N" + std::to_string(n - 1) + " is not kept."));
            NamedField key(kind.key), list(kind.last_list);
            const std::vector<int> kept = key.records();
            EXPECT_EQ(kept.size(), static_cast<std::size_t>(n - 1));
            // A record that was kept must have its whole list; a shorter one would be the remains
            // of a failed creation.
            for (const int record : kept) ASSERT_EQ(list.reals(record).size(), kind.values);
        }
    }
}

} // namespace
} // namespace quav
