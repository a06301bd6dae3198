/*
 * Builds a fresh model database and asks its directory about a sample of fields and tables by
 * name. Names go through number_of, and for a field the number leads to a descriptor whose kind,
 * lengths and key block must match the expected row. Then the table numbers must rise in a fixed
 * order, so a listed table that changes places fails here.
 */
#include "model/testing.h"

#include "database/catalogue.h"
#include "database/pool.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

// A name without a field part, such as "BCM", leaves field at -1 and gives the table's number;
// "BCM.NAME" gives the field's.
int number_of(const char* name) {
    int table = 0, field = 0, dynamic_kind = 0, status = 0;
    DENMID(name, table, field, dynamic_kind, status);
    EXPECT_EQ(status, 0) << name;
    return field == -1 ? table : field;
}

TEST(ModelTables, HaveTheFieldsThatReadersExpect) {
    testing::ModelDatabase database;
    const struct {
        const char* name;
        int kind, length, characters, block;
    } cases[] = {
        {"BCM.NAME", kind::text_key, JNONE, 16, 100},
        {"BCM.GIR", kind::real_array, 8, JNONE, JNONE},
        {"CML.REF", kind::text_key, JNONE, 24, 10240},
        {"CCA.RCK", kind::integer_two_way_key, 2, JNONE, 1000},
        {"CCN.CHR", kind::text_list, JNONE, 8, JNONE},
        {"CCT.PAR.KEY", kind::integer_array, 3, JNONE, JNONE},
        {"MAT.PAR.NAM", kind::text_array, 30, 20, JNONE},
        {"GRP.ELE", kind::integer_list, JNONE, JNONE, JNONE},
        {"SUP.HIE", kind::integer_key, JNONE, JNONE, 1000},
        {"RES.CNM", kind::integer_array, 6, JNONE, JNONE}, // a dynamic field's descriptor
        {"SET.NAME", kind::text_key, JNONE, 8, 1000},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const FieldDescriptor& field = directory().field(number_of(c.name));
        EXPECT_EQ(field.kind, c.kind);
        EXPECT_EQ(field.array_length, c.length);
        EXPECT_EQ(field.text_length, c.characters);
        EXPECT_EQ(field.key_block, c.block);
    }

    // The tables follow each other in the file as they always did.
    int previous = 0;
    for (const char* name : {"BCM", "CCA", "CCH", "CCN", "CCT", "CMA", "CML", "ELE", "GRP", "LAT", "LIN",
                             "LTR", "MAS", "MAT", "NOD", "PNT", "RES", "SEC", "SUP", "SRS", "VRS", "SET"}) {
        // Strictly greater: gaps are allowed, but two tables may not share a number, and the first
        // must be at least 1.
        EXPECT_GT(number_of(name), previous) << name;
        previous = number_of(name);
    }
}

} // namespace
} // namespace quav
