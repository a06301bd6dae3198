/*
 * Brings the beam cross sections of the results file into the database. QVCSEC first collects the
 * sections of the superelements with read_sections, which takes the general properties and then
 * adds type and dimensions from the specific kinds. It then looks up each section by superelement
 * and geometry number and writes it only if it is new or describes finds a difference. References
 * that the file lacks are made negative, so that a later import can still find them.
 * section_on_file reads the stored values back by the same reference.
 */
#include "femodel/import/import.h"

#include "database/names.h"
#include "femodel/import/records.h"
#include "femodel/resultsfile.h"
#include "model/materials.h"
#include "model/notes.h"
#include "model/sections/beamrecords.h"
#include "model/tables/records.h"
#include "resultfile/records/layouts.h"
#include "services/output/messages.h"

#include <array>
#include <cmath>
#include <map>
#include <set>
#include <string>
#include <string_view>

namespace quav {
namespace {

SectionFields fields;

constexpr int general_values = 15;
constexpr const char* damaged = "DAMAGED"; ///< in place of the type of a section that is left out

struct Section {
    int superelement;
    int geometry;
    // This type stands until a record of a specific kind is found, and read_sections takes it as
    // the sign that none has been yet.
    std::string type = "GBEAMG";
    std::vector<float> general;
    std::vector<float> specific;
};

/// The values of a record from one on; at most `most`, or all with 0.
std::vector<float> values_from(const ResultRecord& record, int first, int most = 0) {
    std::vector<float> values;
    // Places count from 1. With `first` 3, `most` 15 and a record of 10 places this gives 8
    // values, so a caller that needs a fixed length has to resize.
    for (int k = first; k <= record.size() && (most == 0 || k < first + most); ++k)
        values.push_back(static_cast<float>(*record.real(k)));
    return values;
}

/// Whether a record of a section's own kind has all its dimensions; what follows them may be missing.
bool has_dimensions(TextIn kind, const std::vector<float>& values) {
    std::array<BeamField, most_section_fields> kinds{};
    std::array<int, most_section_fields> defaults{};
    int count = 0;
    int status = 0;
    SECFLD(kind, most_section_fields, kinds, defaults, count, status);
    // Only fields that are dimensions have to be there and finite; values of other kinds may be
    // missing at their positions.
    for (std::size_t i = 0; i < kinds.size(); ++i)
        if (kinds[i] == BeamField::dimension && (i >= values.size() || !std::isfinite(values[i]))) return false;
    return true;
}

// Appends the sections of the selected superelement to those of earlier ones; false when a group
// cannot be read. `places` starts empty in each call, because a geometry number identifies a
// section only together with its superelement.
bool read_sections(int superelement, std::vector<Section>& sections) {
    std::map<int, std::size_t> places; // of the sections by their geometry numbers; the first record of each counts
    const bool general_read = for_each_record("GBEAMG", [&](const ResultRecord& record) {
        const auto geometry = record.integer(GBEAMG::geometry);
        if (!geometry) return false;
        // A repeated geometry number is answered with true, so that it is ignored without being
        // counted as damaged.
        if (!places.emplace(*geometry, sections.size()).second) return true;
        Section section{.superelement = superelement, .geometry = *geometry, .general = {}, .specific = {}};
        section.general = values_from(record, GBEAMG::properties, general_values);
        // Missing values at the end become 0, which gives describes lists of equal length to
        // compare.
        section.general.resize(general_values);
        sections.push_back(section);
        return true;
    });
    if (!general_read) return false;
    for (const std::string_view kind : {"GIORH", "GUSYI", "GCHAN", "GBOX", "GBARM", "GTONP", "GLSEC", "GDOBO"}) {
        const bool specific_read = for_each_record(kind, [&](const ResultRecord& record) {
            const auto geometry = record.integer(SectionKind::geometry);
            if (!geometry) return false;
            const auto place = places.find(*geometry);
            // Dimensions without general properties are ignored. The first specific record decides
            // the type; later ones no longer find GBEAMG here, even if the first was damaged.
            if (place == places.end() || sections[place->second].type != "GBEAMG") return true;
            sections[place->second].type = kind;
            sections[place->second].specific = values_from(record, SectionKind::dimensions);
            if (has_dimensions(kind, sections[place->second].specific)) return true;
            // The section is only marked, because erasing it now would shift the positions that
            // `places` holds.
            sections[place->second].type = damaged;
            return false;
        });
        if (!specific_read) return false;
    }
    std::erase_if(sections, [](const Section& section) { return section.type == damaged; });
    return true;
}

// Whether the record already has this type and these values, compared exactly. The stored general
// values are filled up with zeros to 15 first, as in read_sections.
bool describes(const Section& section, int record) {
    std::vector<float> general = fields.general.reals(record);
    general.resize(general_values);
    return fields.type.text<8>(record) == section.type && general == section.general &&
           fields.specific.reals(record) == section.specific;
}

/// Makes a section with the next free name; -1 when the database has no room.
int new_section(int& counter) {
    // The counter goes on from call to call, so names that were tried are not tried again. The
    // names run SEC-1, SEC-2 and so on; from 12345 the result is "SEC12345", as only three
    // characters of the beginning fit.
    for (;;) {
        int record = -1;
        int status = 0;
        DEFOCR("SEC.NAME", name_ending_in("SEC-", std::to_string(++counter)), record, status);
        if (status == 0) return record;
        if (status < 0) return -1;
    }
}

/// No element finds a section any more that the file does not have.
void give_up_others(const std::set<std::array<int, 2>>& on_file) {
    for (const int record : fields.reference.records()) {
        const std::vector<int> held = fields.reference.integers(record);
        if (held.size() != 2 || held[0] < 0 || held[1] < 1) continue; // the user's own, or made of shells
        const std::array reference = {held[0], held[1]};
        // {2, 5} becomes {2, -5}. The test above passes over such a reference at the next import,
        // which would otherwise turn its sign back.
        if (!on_file.contains(reference)) fields.reference.put(record, absent(reference));
    }
}

} // namespace

// The general values followed by those of the specific kind; empty when no record has this
// reference, which includes sections that were given up.
std::vector<float> section_on_file(int superelement, int geometry) {
    int status = 0;
    const int record = DEFNDR("SEC.REF", 2, std::array{superelement, geometry}, " ", status);
    if (record == -1) return {};
    std::vector<float> values = fields.general.reals(record);
    const std::vector<float> specific = fields.specific.reals(record);
    values.insert(values.end(), specific.begin(), specific.end());
    return values;
}

// The status is 0, or -1 when a group cannot be read or no record can be made. All sections are
// read before the first one is stored, so a read error leaves the table as it was. Superelements
// that cannot be selected are passed over.
void QVCSEC(std::span<const int> superelements, int& status) {
    std::vector<Section> sections;
    for (const int superelement : superelements) {
        SELSUP(superelement, status);
        if (status != 0) continue;
        if (read_sections(superelement, sections)) continue;
        status = -1;
        return;
    }
    int counter = 0;
    int transferred = 0;
    std::vector<std::string> changed;
    std::set<std::array<int, 2>> on_file;
    for (const Section& section : sections) {
        const std::array reference = {section.superelement, section.geometry};
        int record = DEFNDR("SEC.REF", 2, reference, " ", status);
        if (record == -1) {
            // The section may have been given up earlier. Its reference is turned back before the
            // values are compared, so one that returns unchanged is found again without being
            // reported as changed.
            record = DEFNDR("SEC.REF", 2, absent(reference), " ", status);
            if (record != -1) fields.reference.put(record, reference);
        }
        // This has to come before unchanged sections are skipped, or give_up_others would take
        // them for absent.
        on_file.insert(reference);
        if (record != -1 && describes(section, record)) continue;
        if (record != -1) {
            changed.push_back(fields.name.text<8>(record).str());
        } else {
            record = new_section(counter);
            if (record == -1) {
                status = -1;
                return;
            }
            ++transferred;
            fields.reference.put(record, reference);
        }
        fields.type.put(record, section.type);
        fields.general.put(record, section.general);
        // Empty values are written only over older ones, as when a section had dimensions before
        // and is now a plain GBEAMG.
        if (!section.specific.empty() || !fields.specific.reals(record).empty())
            fields.specific.put(record, section.specific);
    }
    give_up_others(on_file);
    if (!changed.empty()) {
        put_counts("Changed $$$$ beam cross section(s) to those of the results file:",
                   {static_cast<int>(changed.size())});
        for (const std::string& line : lines_of_names(changed)) MSGPUT(line);
        MSGUSE(0);
        tell_models_keep("section");
    }
    // Nothing is told when the file has sections but none of them is new.
    if (transferred > 0 || sections.empty()) tell_transferred(transferred, "beam cross section");
    status = 0;
}

} // namespace quav
