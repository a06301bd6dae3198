/*
 * Reads a check's parameter list back from a model database that was made with the sample check
 * below. One test looks at the list itself and at the search by name; the other spoils the stored
 * count and indices and expects missing values in return, never a read outside the record.
 */
#include "model/tables/dictionary.h"
#include "model/testing.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

// The parameter "fu" has an empty text, so the test also shows that such an entry keeps its place
// in the list.
const CheckResults panel{"APIUSP",
                         {{"UCmax", "Maximum of all Unity Criterion factors"}, {"sigx", "Normal stress"}, {"fu", ""}},
                         {"Limstat", "Safety Criterion"}};

TEST(ParameterDictionary, SaysWhereEachValueOfACheckStands) {
    testing::ModelDatabase database(std::span(&panel, 1));
    std::string found;
    for (const CheckParameter& p : check_parameters("APIUSP"))
        found += p.name.str() + (p.real ? " real " : " text ") + std::to_string(p.index) + " " + p.text.str() + "\n";
    EXPECT_EQ(found, "UCmax real 1 Maximum of all Unity Criterion factors\n"
                     "sigx real 2 Normal stress\n"
                     "fu real 3 \n"
                     "CCstat text 1 Code Check status\n"
                     "Limstat text 2 Safety Criterion\n"
                     "LBstat text 3 Local Buckling status\n");
    EXPECT_TRUE(check_parameters("HKVNONE").empty());

    const std::vector<CheckParameter> alike = {
        {.name = "Ie", .text = ""}, {.name = "ie", .text = ""}, {.name = "UCmax", .text = ""}};
    // "IE" fits both of the first two only without regard to capitals and gets the earlier one, 1.
    // "UC" is just the beginning of "UCmax" and gives 0.
    for (const auto& [name, position] : {std::pair("Ie", 1), {"ie", 2}, {"IE", 1}, {"UCMAX", 3}, {"UC", 0}})
        EXPECT_EQ(position_of(name, alike), position) << name;
}

TEST(ParameterDictionary, DamagedCountsAndPlacesNeverLeadOutOfARecord) {
    testing::ModelDatabase database(std::span(&panel, 1));
    const int record = NamedField("CCT.NAME").find("APIUSP");
    NamedField("CCT.NPA").put(record, 2000000000);
    // A result with three reals has the places 1 to 3: 1000000 lies behind them, -5 before them,
    // and 3 is the last that is allowed.
    NamedField("CCT.PAR.IDX").put(record, std::array{1000000, -5, 3, 1, 2, 3});
    const std::vector<CheckParameter> parameters = check_parameters("APIUSP");
    ASSERT_EQ(parameters.size(), 6U);
    const std::vector<float> result = {1, 2, 3};
    EXPECT_FALSE(real_value(parameters[0], result));
    EXPECT_FALSE(real_value(parameters[1], result));
    EXPECT_EQ(real_value(parameters[2], result), 3);
    EXPECT_FALSE(real_value(parameters[3], result)) << "a text";
    NamedField("CCT.NPA").put(record, -1);
    EXPECT_TRUE(check_parameters("APIUSP").empty());
}

} // namespace
} // namespace quav
