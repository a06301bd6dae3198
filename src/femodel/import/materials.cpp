#include "femodel/import/import.h"

#include "database/names.h"
#include "femodel/import/records.h"
#include "femodel/resultsfile.h"
#include "model/materials.h"
#include "model/notes.h"
#include "model/tables/records.h"
#include "resultfile/records/layouts.h"
#include "services/output/messages.h"
#include "services/text/numbers.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <set>
#include <string>

// MAT.PAR of a material from the results file: E, ny, fy, fp, what the file has behind them, and in its place 6 the
// yield strength as the file gave it. The user may have typed another fy and fp since; they stay as long as the file
// keeps its own.

namespace quav {
namespace {

MaterialFields fields;

enum Parameter : std::size_t { E, ny, fy, fp, behind_limits, fy_of_file, least_parameters };

/// That of a material whose strength the file does not give.
float strength_of(float modulus) {
    return modulus / 617.647F;
}

struct Material {
    std::array<int, 2> reference; ///< superelement and number
    std::string name;             ///< blank: the file gives none that can be used
    std::string long_name;        ///< on the file: one that cannot be used
    std::vector<float> parameters;
    bool has_strength = true; ///< on the file; else it is worked out from E
};

/// Whether a material was named by its number only.
bool is_generated(TextIn name) {
    const std::string_view text = name.trimmed();
    return text.starts_with("MAT") && text.find_first_not_of("-0123456789", 3) == std::string_view::npos;
}

/// Reads the name that the file gives the material, in capitals.
void read_name(Material& material) {
    Text<32> name;
    int names;
    int lines;
    int status;
    GTXT73("TDMATER", std::array{material.reference[1]}, 1, name, names, 0, {}, lines, status);
    if (!has_record(status) || names != 1) return;
    if (name.trimmed().size() > 8) {
        material.long_name = name.str();
        return;
    }
    TXTCNV(name, "UPPER");
    material.name = name.str();
}

void tell_long_name(const Material& material) {
    put_counts("Material $$$$$$$ has name greater than 8 characters.", {material.reference[1]});
    MSGUSE(1);
    MSGPUT("Name is $$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$.");
    MSGFTX(material.long_name);
    MSGUSE(1);
    MSGPUT("Material internal number will be used.");
    MSGPUT("  ");
    MSGUSE(1);
}

bool read_materials(int superelement, std::vector<Material>& materials) {
    return for_each_record("MISOSEL", [&](const ResultRecord& record) {
        const auto number = record.integer(MISOSEL::material);
        if (!number) return false;
        Material material{.reference = {superelement, *number}, .name = {}, .long_name = {}, .parameters = {}};
        std::vector<float>& values = material.parameters;
        for (int k = MISOSEL::E; k < record.size(); ++k) values.push_back(static_cast<float>(*record.real(k)));
        values.resize(std::max<std::size_t>(values.size(), least_parameters));
        const auto has_yield = record.size() < MISOSEL::has_yield ? 0 : record.integer(MISOSEL::has_yield);
        if (!has_yield || record.size() < MISOSEL::ny) return false;
        const double yield = has_yield == 1 ? record.real(MISOSEL::yield).value_or(NAN) : strength_of(values[E]);
        values[fy] = static_cast<float>(yield);
        values[fp] = 0.6F * values[fy];
        values[fy_of_file] = values[fy];
        material.has_strength = has_yield == 1;
        if (!std::all_of(values.begin(), values.end(), [](float value) { return std::isfinite(value); })) return false;
        read_name(material);
        materials.push_back(material);
        return true;
    });
}

/// The materials that stood in the database before, each to be found once again.
class FormerMaterials {
public:
    FormerMaterials() {
        for (const int record : fields.name.records()) {
            const std::vector<int> reference = fields.reference.integers(record);
            if (reference.size() != 2) continue;
            if (reference[1] == 0) continue; // the user's own
            by_name_.emplace(fields.name.text<8>(record).str(), record);
            (reference[1] < 0 ? given_up_ : by_reference_).emplace(std::array{reference[0], reference[1]}, record);
        }
    }

    /// A material is known by its name. One that had to be given a name is known by its number.
    int take(const Material& material) {
        const auto named = by_name_.find(material.name);
        if (named != by_name_.end() && taken_.insert(named->second).second) return named->second;
        auto numbered = by_reference_.find(material.reference);
        if (numbered == by_reference_.end()) {
            numbered = given_up_.find(absent(material.reference));
            if (numbered == given_up_.end()) return -1;
        }
        const bool keeps_name = material.name.empty() || is_generated(fields.name.text<8>(numbered->second));
        return keeps_name && taken_.insert(numbered->second).second ? numbered->second : -1;
    }

    /// No element finds a material any more that the file does not have.
    void give_up() const {
        for (const auto& [reference, record] : by_reference_)
            if (!taken_.contains(record)) fields.reference.put(record, absent(reference));
    }

private:
    std::map<std::string, int> by_name_;
    std::map<std::array<int, 2>, int> by_reference_;
    std::map<std::array<int, 2>, int> given_up_; ///< by a negative number
    std::set<int> taken_;
};

/// A new record under the material's name, else under the next generated one; -1 when the database has no room.
int new_material(const std::string& name, int& counter) {
    int record = -1;
    int status = 1;
    if (!name.empty()) DEFOCR("MAT.NAME", name, record, status);
    while (status > 0) DEFOCR("MAT.NAME", name_ending_in("MAT-", std::to_string(++counter)), record, status);
    return status == 0 ? record : -1;
}

/// Stores what the file tells of a material; false when the database has that already.
bool store(int record, const Material& material) {
    const std::vector<float> former = fields.parameters.reals(record);
    std::vector<float> values = material.parameters;
    if (former.size() >= least_parameters && former[fy_of_file] == values[fy_of_file]) {
        values[fy] = former[fy];
        values[fp] = former[fp];
    }
    if (former == values) return false;
    fields.parameters.put(record, values);
    return true;
}

void describe_parameters(int record) {
    std::array<Text<20>, 30> names;
    names.fill("<UNDEFINED>");
    names[E] = "Young's modulus,  E";
    names[ny] = "Poisson's ratio,  ny";
    names[fy] = "Yield strength,   fy";
    names[fp] = "Pr. limit stress  fp";
    fields.parameter_names.put(record, names);
}

} // namespace

std::vector<float> material_on_file(int superelement, int number) {
    int status = 0;
    const int record = DEFNDR("MAT.REF", 2, std::array{superelement, number}, " ", status);
    if (record == -1) return {};
    std::vector<float> values = fields.parameters.reals(record);
    values.resize(least_parameters);
    return {values[E], values[ny], values[fy_of_file]};
}

void QVCMAT(std::span<const int> superelements, int& status) {
    std::vector<Material> materials;
    for (const int superelement : superelements) {
        SELSUP(superelement, status);
        if (status != 0) continue;
        if (read_materials(superelement, materials)) continue;
        status = -1;
        return;
    }
    FormerMaterials former;
    std::set<std::array<int, 2>> references;
    int counter = 0;
    int transferred = 0;
    bool changed = false;
    std::vector<std::string> without_strength;
    for (const Material& material : materials) {
        if (!references.insert(material.reference).second) continue;
        int record = former.take(material);
        const bool is_new = record == -1;
        if (is_new) {
            if (!material.long_name.empty()) tell_long_name(material);
            record = new_material(material.name, counter);
            if (record == -1) {
                status = -1;
                return;
            }
            ++transferred;
            fields.type.put(record, "PPLIMEL");
            describe_parameters(record);
        }
        const std::vector reference(material.reference.begin(), material.reference.end());
        if (fields.reference.integers(record) != reference) fields.reference.put(record, reference);
        if (!store(record, material)) continue;
        const Text<8> name = fields.name.text<8>(record);
        if (!material.has_strength && fields.parameters.reals(record)[fy] == material.parameters[fy])
            without_strength.push_back(name.str());
        if (is_new) continue;
        MSGPUT("Material $$$$$$$$ has changed on the results file and is read again.");
        MSGFTX(name);
        MSGUSE(1);
        changed = true;
    }
    if (changed) tell_models_keep("material");
    former.give_up();
    tell_transferred(transferred, "material");
    warn(note_about("These materials have no yield strength on the results file:", lines_of_names(without_strength),
                    {"They count with E / 617.647, for steel 340 N/mm2.", "CHANGE MATERIAL gives them another."}));
    status = 0;
}

} // namespace quav
