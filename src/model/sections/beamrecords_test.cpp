/*
 * Checks the two lookups on a few kinds: the contents and order of the lists, the defaults, and
 * the statuses for an unknown kind and for lists that are too short.
 */
#include "model/sections/beamrecords.h"

#include <array>
#include <gtest/gtest.h>

namespace quav {
namespace {

TEST(BeamRecords, DescribesTheFieldsOfASectionKind) {
    Text<20> short_name;
    Text<60> text;
    std::array<Text<10>, 20> names;
    std::array<Text<60>, 20> texts;
    int count = 0;
    // No path gives 1, so the check for 0 shows that the call has set the status.
    int status = 1;
    // The blanks behind the kind must not matter.
    SECDSC("GIORH   ", 20, short_name, text, names, texts, count, status);
    EXPECT_EQ(status, 0);
    EXPECT_EQ(count, 11);
    EXPECT_EQ(short_name.str(), "I");
    EXPECT_EQ(names[2].str(), "BT");
    EXPECT_EQ(texts[2].str(), "Width of top flange");
    EXPECT_EQ(names[10].str(), "NLOBZ");

    // Clears the names of the first call, so that a blank first name afterwards proves that
    // nothing was written.
    names = {};
    SECDSC("GPIPE", 6, short_name, text, names, texts, count, status);
    EXPECT_EQ(status, -2) << "seven fields do not fit into six";
    EXPECT_EQ(count, 7);
    EXPECT_EQ(text.str(), "Pipe section");
    EXPECT_TRUE(names[0].blank());

    SECDSC("GNONE", 20, short_name, text, names, texts, count, status);
    EXPECT_EQ(status, -1);
}

TEST(BeamRecords, TellsWhatToAskForAndTheDefaults) {
    using enum BeamField;
    std::array<BeamField, 13> kinds{};
    std::array<int, 13> defaults{};
    int count = 0;
    int status = 1;
    SECFLD("GUSYI", 13, kinds, defaults, count, status);
    EXPECT_EQ(status, 0);
    EXPECT_EQ(count, 13);
    EXPECT_EQ(kinds, (std::array{dimension, dimension, dimension, dimension, dimension, dimension, dimension, dimension,
                                 shear_factor, shear_factor, integration, integration, integration}));
    // Positions count from 1: the sixth field, BB, takes its default from the third, BT.
    EXPECT_EQ(defaults, (std::array{0, 0, 0, 0, 0, 3, 4, 5, 0, 0, 0, 0, 0}));
    // One less than the 13 fields, the nearest case that must fail.
    SECFLD("GUSYI", 12, kinds, defaults, count, status);
    EXPECT_EQ(status, -2);
}

} // namespace
} // namespace quav
