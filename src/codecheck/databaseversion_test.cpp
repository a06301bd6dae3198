/*
 * Writes the layout of a database as text, boils it down to one number and compares that with the
 * number on record. The version is compared in the same pair, so a changed layout or a changed
 * version alone makes the test fail.
 */
#include "codecheck/testing.h"
#include "database/catalogue.h"
#include "database/pool.h"
#include "model/modelload.h"
#include "model/modelvalues.h"
#include "model/newdatabase.h"

#include <cstdint>
#include <gtest/gtest.h>
#include <sstream>
#include <utility>

using namespace quav;

namespace {

/// What a database keeps as it was made: its tables, and what stands where in their lists.
std::string layout_of_database() {
    std::ostringstream layout;
    for (int i = 1; i <= directory().control().max_fields; ++i) {
        const FieldDescriptor& field = directory().field(i);
        // Fields of kind 0 are left out and do not affect the number.
        if (field.kind != 0)
            layout << field.table << ' ' << field.kind << ' ' << field.offset << ' ' << field.array_length << ' '
                   << field.text_length << '\n';
    }
    // Order counts as much as spelling: two names that change places give another text.
    for (const LoadComponentRow& row : load_components) layout << row.name << '\n';
    for (const ModelArray& array : model_arrays())
        for (const ModelType type : model_types)
            for (const ModelValue& value : array.values(type)) layout << value.name << '\n';
    for (const CodeCheck& check : code_checks())
        for (const ResultText& result : check.results()) layout << check.name << ' ' << result.name << '\n';
    return layout.str();
}

// Unsigned arithmetic wraps at 32 bits by definition, and the cast gives the same number whether
// char is signed or not.
std::uint32_t number_of(const std::string& text) {
    std::uint32_t number = 2166136261U; // FNV-1a
    for (const char c : text) number = (number ^ static_cast<unsigned char>(c)) * 16777619U;
    return number;
}

TEST(DatabaseVersion, RisesWithWhatDatabasesKeep) {
    const quav::testing::CheckDatabase database;
    EXPECT_EQ(std::pair(model_database_version, number_of(layout_of_database())), std::pair(7, 991330030U))
        << "Users' databases have other tables or lists, and would be read wrongly. Raise model_database_version "
           "(model/newdatabase.h), then write both numbers here.";
}

} // namespace
