/*
 * Moves the cross-sections of members, and the lines of result points that cross their plating,
 * webs and flanges, between memory and the tables LIN, SRS and VRS. Each store makes a record,
 * fills its fields and answers the number under which a later read finds it. A section names its
 * lines by these numbers, so the lines have to be stored first. The field handles below are shared
 * by all functions, and deletion goes down from sections to lines to result points, so that
 * whatever a kept record names stays.
 */
#include "capacity/transfer/sections.h"

#include "database/names.h"
#include "model/tables/fields.h"

#include <string>

namespace quav {
namespace {

// LIN.NPT is written with each line, but read_line does not consult it: the lengths of the two
// lists decide there.
struct {
    NamedField name{"LIN.NAME"};
    NamedField count{"LIN.NPT"};
    NamedField begin{"LIN.BEG"};
    NamedField end{"LIN.END"};
    NamedField thickness{"LIN.TCK"};
    NamedField parameters{"LIN.PAR"};
    NamedField points{"LIN.PNT"};
} line_fields;

struct {
    NamedField start{"SRS.STR"};
    NamedField stop{"SRS.STP"};
    NamedField centroid{"SRS.GZ0"};
    NamedField eccentricity{"SRS.ECC"};
    NamedField lines{"SRS.LIN"};
    NamedField beam{"SRS.PNT"};
} simple_fields;

struct {
    NamedField start{"VRS.STR"};
    NamedField stop{"VRS.STP"};
    NamedField centroid{"VRS.GZ0"};
    NamedField areas{"VRS.ARE"};
    NamedField count{"VRS.NLI"};
    NamedField lines{"VRS.LIN"};
    NamedField beam{"VRS.PNT"};
} refined_fields;

// The field only tells the table. The status decides, not the number that DENREC leaves, so
// callers can give up on -1 before they write a field.
int new_record(NamedField& field) {
    int record = -1;
    int status = 0;
    DENREC(field.table(), record, status);
    return status == 0 ? record : -1;
}

/// Deletes the records of a table that are not kept.
/// @param look  sees each that is
template <typename Look>
void delete_others(NamedField& field, const std::unordered_set<int>& kept, Look look) {
    // One pass cleans this table and, through `look`, gathers what the next table has to keep.
    for (const int record : field.records()) {
        if (kept.contains(record))
            look(record);
        else
            DEDREC(field.table(), record);
    }
}

} // namespace

MeshPoint SectionLine::at(float parameter) const {
    MeshPoint p{};
    // Linear and not clamped: 0.5 gives the middle, 1.5 a point beyond the end by half the length.
    for (std::size_t i = 0; i < 3; ++i) p[i] = begin[i] + parameter * (end[i] - begin[i]);
    return p;
}

int store(const SectionLine& line) {
    const int record = new_record(line_fields.name);
    if (record == -1) return record;
    std::vector<float> parameters;
    std::vector<int> points;
    // Entry i of one list belongs to entry i of the other; read_line joins them to places again.
    for (const SectionLine::Place& place : line.places) {
        parameters.push_back(place.parameter);
        points.push_back(place.point);
    }
    // The new record is counted already, so the first line in an empty table becomes L1.
    line_fields.name.put(record, Text<8>("L" + std::to_string(records_in("LIN"))));
    line_fields.count.put(record, static_cast<int>(points.size()));
    line_fields.begin.put(record, line.begin);
    line_fields.end.put(record, line.end);
    line_fields.thickness.put(record, line.thickness);
    line_fields.parameters.put(record, parameters);
    line_fields.points.put(record, points);
    return record;
}

int store(const SimpleSection& section) {
    const int record = new_record(simple_fields.start);
    if (record == -1) return record;
    simple_fields.start.put(record, section.start);
    simple_fields.stop.put(record, section.stop);
    simple_fields.centroid.put(record, section.centroid);
    simple_fields.eccentricity.put(record, section.eccentricity);
    simple_fields.lines.put(record, section.lines);
    simple_fields.beam.put(record, section.beam);
    return record;
}

int store(const RefinedSection& section) {
    const int record = new_record(refined_fields.start);
    if (record == -1) return record;
    refined_fields.start.put(record, section.start);
    refined_fields.stop.put(record, section.stop);
    refined_fields.centroid.put(record, section.centroid);
    // The order area, plate, web, flange is the one in which read_refined_section unpacks them;
    // change both together.
    refined_fields.areas.put(record, std::array{section.area, section.plate, section.web, section.flange});
    refined_fields.count.put(record, static_cast<int>(section.lines.size()));
    refined_fields.lines.put(record, section.lines);
    refined_fields.beam.put(record, section.beam);
    return record;
}

std::optional<SectionLine> read_line(int record) {
    // The -1 of a missing line ends here, too, so callers can pass a section's entries on
    // unchecked.
    if (record < 1) return std::nullopt;
    SectionLine line{line_fields.begin.first_reals<3>(record),
                     line_fields.end.first_reals<3>(record),
                     line_fields.thickness.real(record),
                     {}};
    const std::vector<float> parameters = line_fields.parameters.reals(record);
    const std::vector<int> points = line_fields.points.integers(record);
    // Stops at the shorter list, so a place never lacks its parameter or its point.
    for (std::size_t i = 0; i < points.size() && i < parameters.size(); ++i)
        line.places.push_back({parameters[i], points[i]});
    return line;
}

std::optional<SimpleSection> read_simple_section(int record) {
    if (record < 1) return std::nullopt;
    SimpleSection section{simple_fields.start.first_reals<3>(record),
                          simple_fields.stop.first_reals<3>(record),
                          simple_fields.centroid.real(record),
                          simple_fields.eccentricity.real(record),
                          {-1, -1},
                          simple_fields.beam.integer(record)};
    const std::vector<int> lines = simple_fields.lines.integers(record);
    // A list shorter than two leaves -1 in the rest, and a longer one cannot run over the array.
    std::copy_n(lines.begin(), std::min(lines.size(), section.lines.size()), section.lines.begin());
    return section;
}

std::optional<RefinedSection> read_refined_section(int record) {
    if (record < 1) return std::nullopt;
    const auto [area, plate, web, flange] = refined_fields.areas.first_reals<4>(record);
    return RefinedSection{refined_fields.start.first_reals<3>(record),
                          refined_fields.stop.first_reals<3>(record),
                          refined_fields.centroid.real(record),
                          area,
                          plate,
                          web,
                          flange,
                          refined_fields.lines.integers(record),
                          refined_fields.beam.integer(record)};
}

void delete_other_sections(std::unordered_set<int> kept) {
    std::unordered_set<int> lines;
    std::unordered_set<int> points;
    const auto keep_parts = [&](NamedField& lines_field, NamedField& beam, int section) {
        for (const int line : lines_field.integers(section)) lines.insert(line);
        points.insert(beam.integer(section));
    };
    // Sections go first, as the kept ones tell the lines to keep, and those lines tell the points.
    // In another order the sets would still be empty and needed records would go.
    delete_others(simple_fields.start, kept,
                  [&](int record) { keep_parts(simple_fields.lines, simple_fields.beam, record); });
    delete_others(refined_fields.start, kept,
                  [&](int record) { keep_parts(refined_fields.lines, refined_fields.beam, record); });
    delete_others(line_fields.name, lines, [&](int record) {
        for (const int point : line_fields.points.integers(record)) points.insert(point);
    });
    NamedField point_field("PNT.RFAC");
    // Points name nothing further, so there is nothing to gather from those that stay.
    delete_others(point_field, points, [](int) {});
}

} // namespace quav
