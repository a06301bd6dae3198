/*
 * Prints the listing of capacity model assemblies. For each record, PRTCMA has spacings_by_field
 * cut the flat list of stiffener spacings into girder fields, prints a general table from them,
 * and then one table for each field that has spacings. The number of fields carries through
 * everything: it sets the rows of the general table and, less one, the number of girders. Once the
 * report has ended, no further table is begun.
 */
#include "reports/listings.h"

#include "model/assemblylists.h"
#include "reports/corners.h"
#include "reports/printer/report.h"

#include <algorithm>
#include <string>
#include <vector>

namespace quav {
namespace {

// Shared by the functions below, which read a record's values through it by the record's number.
AssemblyFields fields;

// print_general names these fields by their place, counted from 1: texts go to 1, 2, 4 and 6,
// values to 3, 5 and 7.
const TableForm general_form{.routine = "CMATBL",
                             .name = "CMATBL",
                             .headers = {"Capacity Model Assembly"},
                             .fields = {{"Text", "General text", "A", 20},
                                        {"Text1", "Text 1", "A", 7},
                                        {"Value1", "Value 1", "E"},
                                        {"Text2", "Text 2", "A", 7},
                                        {"Value2", "Value 2", "E"},
                                        {"Text3", "Text 3", "A", 7},
                                        {"Value3", "Value 3", "E"}},
                             .repeat_heads = false};

// spacing_form and PRTCMA must cut the spacings by the same number, or the blocks would not match
// their names: 250 spacings make blocks of 100, 100 and 50.
constexpr std::size_t most_in_block = 100;

TableForm spacing_form(std::size_t girder_field, std::size_t count) {
    TableForm form{.routine = "CMATBL",
                   .name = "CMATBL",
                   .mode = 1,
                   .headers = general_form.headers,
                   .fields = {{"Dummy", "Dummy field", "A", 6, 0, 1}},
                   .repeat_heads = false};
    for (std::size_t i = 0; i < count; ++i) {
        // Only the first block has a heading. The names count on across blocks, so the second
        // block of field 2 begins with s2.101.
        if (i % most_in_block == 0) form.blocks.push_back({i == 0 ? "Stiffener spacings:" : "", "E"});
        form.blocks.back().names.push_back("s" + std::to_string(girder_field) + "." + std::to_string(i + 1));
    }
    return form;
}

/// The spacings of stiffeners in each girder field.
std::vector<std::vector<float>> spacings_by_field(int record, std::size_t field_count) {
    const std::vector<int> counts = fields.plate_counts(record);
    const std::vector<float> all = fields.stiffener_spacings.reals(record);
    // There is an entry for each field, also when the record has fewer counts; those left over
    // stay empty, and PRTCMA prints no table for them.
    std::vector<std::vector<float>> spacings(field_count);
    auto next = all.begin();
    for (std::size_t i = 0; i < std::min(field_count, counts.size()); ++i) {
        // A count below 0 or beyond what is left is cut to fit: counts 3 and 2 with four spacings
        // give 3 and 1.
        const auto end = next + std::clamp<std::ptrdiff_t>(counts[i], 0, all.end() - next);
        spacings[i].assign(next, end);
        next = end;
    }
    return spacings;
}

std::string field_label(std::size_t number) {
    std::string label = "Girder Spacing " + std::to_string(number);
    // Puts the colon in column 20, the width of the first field, in line with the other labels:
    // "Girder Spacing 1" has 16 characters and gets 3 blanks.
    label.resize(19, ' ');
    return label + ":";
}

void print_general(Report& report, int record, const std::vector<std::vector<float>>& stiffener_spacings) {
    const std::string title = "Capacity Model Assembly: " + fields.name.text<8>(record).str();
    report.open(general_form);
    report.keep(static_cast<int>(stiffener_spacings.size()) + 13);
    report.line();
    report.line(title);
    report.line(std::string(title.size(), '-'));
    report.line();

    const std::vector<float> corners = fields.corners.reals(record);
    report.put(1, "Corner coordinates :");
    // Three numbers make a corner; an incomplete one at the end is left out by the division.
    for (std::size_t corner = 1; corner <= corners.size() / 3; ++corner) {
        put_corner(report, 2, "   ", corner, corners);
        report.row();
    }
    report.line();

    const std::vector<float> dimensions = fields.lengths.reals(record);
    report.put(1, "CMA dimensions     :");
    for (std::size_t i = 0; i < dimensions.size(); ++i) {
        // The first dimension goes to fields 2 and 3, the second to 4 and 5.
        const int field = 2 + 2 * static_cast<int>(i);
        report.put(field, i == 0 ? "   LX =" : "   LY =");
        report.put(field + 1, dimensions[i]);
    }
    report.row();
    report.line();

    report.put(1, "Number of girders  :");
    report.put(4, " Ngir =");
    // Girders stand between fields, so 3 fields mean 2 girders. PRTCMA passes at least one field,
    // which keeps the subtraction from wrapping around.
    report.put_text(5, std::to_string(stiffener_spacings.size() - 1));
    report.row();
    const std::vector<float> girder_spacings = fields.girder_spacings.reals(record);
    for (std::size_t i = 0; i < stiffener_spacings.size(); ++i) {
        report.put(1, field_label(i + 1));
        // A field without a stored spacing still gets its row, with the value left blank.
        if (i < girder_spacings.size()) report.put(3, girder_spacings[i]);
        // As with girders, 5 spacings mean 4 stiffeners; the test for 0 keeps the unsigned count -
        // 1 from wrapping around.
        if (const std::size_t count = stiffener_spacings[i].size(); count > 0) {
            report.put(4, " Nstf =");
            report.put_text(5, std::to_string(count - 1));
        }
        report.row();
    }
    report.line();
    report.line();
}

} // namespace

// Returns false when the report ended early. Records that are not yet divided into fields are
// passed over and do not count as a failure.
bool PRTCMA(std::span<const int> records) {
    Report report;
    for (const int record : records) {
        const int field_count = fields.girder_field_count.integer(record);
        if (field_count < 1) continue; // the user has not yet said how it is divided
        const auto spacings = spacings_by_field(record, static_cast<std::size_t>(field_count));
        print_general(report, record, spacings);
        for (std::size_t i = 0; i < spacings.size() && !report.ended(); ++i) {
            if (spacings[i].empty()) continue;
            report.open(spacing_form(i + 1, spacings[i].size()));
            report.keep_with_blocks(2);
            report.line(field_label(i + 1));
            report.line();
            // Blocks are numbered from 1 in the order in which spacing_form made them; each takes
            // up to 100 values from the front of what is left.
            int block = 0;
            for (std::span<const float> rest = spacings[i]; !rest.empty();) {
                const std::size_t n = std::min(rest.size(), most_in_block);
                report.block(++block, rest.first(n));
                rest = rest.subspan(n);
            }
        }
        if (report.ended()) break;
    }
    return !report.ended();
}

} // namespace quav
