/*
 * Checks the settings against a real model database: the defaults, storing and fetching, and what
 * is told when something is missing. Each test makes its own database and so starts from the
 * values that QVCMAS writes; a change to a default shows up here. Some tests reopen the database
 * to see what is kept and what RSTTAG resets.
 */
#include "command/testing.h"
#include "model/settings/settings.h"
#include "model/testing.h"

#include <array>
#include <gtest/gtest.h>

namespace quav {
namespace {

std::string current_code() {
    Text<14> code;
    int status = 0;
    CURCOD(Access::fetch, code, status);
    return code.str();
}

TEST(Settings, ANewDatabaseHasTheDefaults) {
    testing::ModelDatabase database;
    database.reopen();
    int status = -9;
    EXPECT_EQ(current_code(), "HKV");

    float value = 0;
    LDSFAC(Access::fetch, value);
    EXPECT_EQ(value, 1);
    MASREA(Access::fetch, "CODE-CHECK-OPT-MATERIAL", value, status);
    EXPECT_EQ(value, 1.15F);
    EXPECT_EQ(status, 0);

    Text<24> text;
    int integer = -9;
    MASOPS(Access::fetch, "MOMENT-CHECK-OPTION", text, integer, value, status);
    EXPECT_EQ(text.str(), "ALL-MOMENTS");
    // A caller's text may be shorter than the setting: of "ALL-RESULTS" the first 8 characters
    // arrive.
    Text<8> cut;
    MASOPL(Access::fetch, "WORST-RES", cut, integer, value, status);
    EXPECT_EQ(cut.str(), "ALL-RESU");
    EXPECT_EQ(integer, 0);

    // The blanks after "NPD" must not become part of the key, or the factors would not be found.
    const struct {
        const char *code, *limit_state;
        std::vector<float> factors;
    } limits[] = {{"API", "NORMAL", {1.67F, 2}}, {"API", "STORM", {1.25F, 1.5F}}, {"HKV", "E-ULS", {0.8F}},
                  {"HKV", "F-ULS", {0.6F}},      {"NPD   ", "ULS", {1.15F}},      {"NPD", "FLS", {1}}};
    for (const auto& limit : limits) {
        // Four places are more than any of these limit states fills; `count` tells how many to
        // keep.
        std::vector<float> factors(4);
        int count = 0;
        LIMFAC(Access::fetch, limit.code, limit.limit_state, count, factors, status);
        factors.resize(static_cast<std::size_t>(count));
        EXPECT_EQ(factors, limit.factors) << limit.code << limit.limit_state;
    }
}

TEST(Settings, PhaseAnglesAreReadInSlices) {
    testing::ModelDatabase database;
    std::array<float, 40> angles{};
    int done = 0;
    int status = 0;
    PHSSTP(ListAccess::fetch, 1, 36, angles, done, status);
    EXPECT_EQ(std::pair(done, status), std::pair(36, 0));
    EXPECT_EQ(angles[35], 350);
    // Seven angles are left from position 30, and the first is 10 * (30 - 1) = 290.
    PHSSTP(ListAccess::fetch, 30, 10, angles, done, status);
    EXPECT_EQ(std::pair(done, status), std::pair(7, 2));
    EXPECT_EQ(angles[0], 290);
    PHSSTP(ListAccess::fetch, 37, 1, angles, done, status);
    EXPECT_EQ(std::pair(done, status), std::pair(0, 1));

    // Replacing drops the 36 defaults and leaves 2 angles, and appending makes 3. Asking for 40
    // then gives these 3.
    PHSSTP(ListAccess::replace, 1, 2, {0.F, 45.F}, done, status);
    PHSSTP(ListAccess::append, 1, 1, {90.F}, done, status);
    PHSSTP(ListAccess::fetch, 1, 40, angles, done, status);
    EXPECT_EQ(done, 3);
    EXPECT_EQ(angles[2], 90);
}

TEST(Settings, AreStoredAndTellWhatIsMissing) {
    testing::ModelDatabase database;
    int status = 0;
    int integer = 5;
    float real = 5;
    // Preset, to show that a failed MASOPS leaves the outputs alone.
    Text<24> text = "before";
    MASOPS(Access::fetch, "NO-SUCH-SETTING", text, integer, real, status);
    EXPECT_EQ(status, -1);
    EXPECT_EQ(text.str(), "before");
    MASOPS(Access::store, "MOMENT-CHECK-OPTION", "ONLY-MIDSPAN", 3, 2.5F, status);
    MASOPS(Access::fetch, "MOMENT-CHECK-OPTION", text, integer, real, status);
    EXPECT_EQ(text.str() + std::to_string(integer), "ONLY-MIDSPAN3");
    EXPECT_EQ(real, 2.5F);
    int count = 0;
    // API has no limit state ULS. The empty array is not touched, because the missing record ends
    // the call first.
    LIMFAC(Access::fetch, "API", "ULS", count, {}, status);
    EXPECT_EQ(status, -1);
    // LOAD-DISP-FACT is stored, but MASREA serves the material factor alone and refuses other
    // names.
    MASREA(Access::fetch, "LOAD-DISP-FACT", real, status);
    EXPECT_EQ(status, -1);
}

TEST(Settings, TheMaterialFactorAndTheMethodShareARecordButNoValue) {
    testing::ModelDatabase database;
    int status = 0;
    // Preset, to show that MASCHR blanks the text when it finds nothing.
    Text<24> method = "?";
    MASCHR(Access::fetch, "CODE-CHECK-OPT-METHOD", method, status);
    EXPECT_EQ(status, -1) << "never chosen, though the record is there";
    EXPECT_TRUE(method.blank());
    // Both values go into one record, one after the other; fetching both afterwards shows that
    // neither store wiped out the other.
    MASCHR(Access::store, "CODE-CHECK-OPT-METHOD", "METHOD-2", status);
    MASREA(Access::store, "CODE-CHECK-OPT-MATERIAL", 1.3F, status);
    MASCHR(Access::fetch, "CODE-CHECK-OPT-METHOD", method, status);
    EXPECT_EQ(method.str(), "METHOD-2");
    float factor = 0;
    MASREA(Access::fetch, "CODE-CHECK-OPT-MATERIAL", factor, status);
    EXPECT_EQ(factor, 1.3F);
}

TEST(Settings, AChangeOfTheDesignCodeIsTold) {
    testing::ModelDatabase database;
    int status = 0;
    // HKV is the default, so this store changes nothing and must stay silent.
    CURCOD(Access::store, "HKV", status);
    EXPECT_EQ(database.messages(), "");
    CURCOD(Access::store, "HKV-wo-UCSHR05", status);
    const std::string told = database.messages();
    EXPECT_TRUE(testing::shows(told, "   From : HKV"));
    EXPECT_TRUE(testing::shows(told, "   To   : HKV-wo-UCSHR05"));
    database.reopen();
    EXPECT_EQ(current_code(), "HKV-wo-UCSHR05");
}

TEST(Settings, LabelsAndScopeDoNotOutliveARun) {
    testing::ModelDatabase database;
    NamedField integer("MAS.INTEGER");
    NamedField name("MAS.NAME");
    NamedField tag("ELE.TAG");
    integer.put(name.find("LBL-ELE-NOS"), 1);
    // The edge label serves as the counterpart: it keeps its 5 while the label of element numbers
    // goes back to 0.
    integer.put(name.find("LBL-ELE-EDG"), 5);
    int element = 0;
    int status = 0;
    // RSTTAG clears tags only when there are elements, so one has to be made.
    DENREC(tag.table(), element, status);
    tag.put(element, 1);
    database.reopen();
    EXPECT_EQ(integer.integer(name.find("LBL-ELE-NOS")), 0);
    EXPECT_EQ(integer.integer(name.find("LBL-ELE-EDG")), 5);
    EXPECT_EQ(tag.integer(element), 0);
}

} // namespace
} // namespace quav
