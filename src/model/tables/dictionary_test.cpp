#include "model/tables/dictionary.h"
#include "model/testing.h"

#include <gtest/gtest.h>
#include <map>

namespace quav {
namespace {

TEST(ParameterDictionary, DescribesEveryCheck) {
    testing::ModelDatabase database;
    const std::map<std::string, std::size_t> reals = {{"HKVPLT", 19}, {"HKVSTF", 60}, {"HKVGIR", 56}, {"NPDPLT", 23},
                                                      {"NPDSTF", 50}, {"NPDGIR", 41}, {"APIPLT", 35}, {"APISTF", 63},
                                                      {"APIGIR", 55}, {"APIUSP", 7},  {"APIOSP", 40}};
    for (const auto& [check, count] : reals) {
        SCOPED_TRACE(check);
        const std::vector<CheckParameter> parameters = check_parameters(check);
        ASSERT_EQ(parameters.size(), count + 3);
        for (std::size_t i = 0; i < parameters.size(); ++i) {
            EXPECT_EQ(parameters[i].real, i < count);
            EXPECT_EQ(parameters[i].index, static_cast<int>(i < count ? i + 1 : i + 1 - count));
        }
        EXPECT_EQ(parameters[0].name.str(), "UCmax");
        EXPECT_EQ(parameters[0].text.str(), "Maximum of all Unity Criterion factors");
        EXPECT_EQ(parameters[count].name.str(), "CCstat");
        EXPECT_EQ(parameters[count + 2].text.str(), "Local Buckling status");
    }
    // A member check of HKV has no limit state; the place stays empty.
    EXPECT_TRUE(check_parameters("HKVSTF")[61].name.blank());
    EXPECT_TRUE(check_parameters("HKVNONE").empty());
}

TEST(ParameterDictionary, DamagedCountsAndPlacesNeverLeadOutOfARecord) {
    testing::ModelDatabase database;
    const int record = NamedField("CCT.NAME").find("APIUSP");
    NamedField("CCT.NPA").put(record, 2000000000);
    NamedField("CCT.PAR.IDX").put(record, std::array{1000000, -5, 3, 4, 5, 6, 7, 1, 2, 3});
    const std::vector<CheckParameter> parameters = check_parameters("APIUSP");
    ASSERT_EQ(parameters.size(), 10U);
    const std::vector<float> result = {1, 2, 3, 4, 5, 6, 7};
    EXPECT_FALSE(real_value(parameters[0], result));
    EXPECT_FALSE(real_value(parameters[1], result));
    EXPECT_EQ(real_value(parameters[2], result), 3);
    EXPECT_FALSE(real_value(parameters[8], result)) << "a text";
    NamedField("CCT.NPA").put(record, -1);
    EXPECT_TRUE(check_parameters("APIUSP").empty());
}

} // namespace
} // namespace quav
