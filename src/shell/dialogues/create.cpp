/*
 * Creates materials and sections from typed answers, and leads to the dialogues for assemblies,
 * loads and resultcases. Material and section each ask for a new name first and gather their
 * numbers in a local array. One MIRT+CREA action at the end hands over the whole set, so leaving
 * at any question creates nothing.
 */
#include "command/journal.h"
#include "model/sections/beamrecords.h"
#include "services/output/fatal.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"

#include <array>

namespace quav {

namespace {

// `word` is what the user types; `kind` is what the description routines and the action are given.
constexpr struct {
    const char* word;
    const char* kind;
} section_types[] = {{"GENERAL", "GBEAMG"}, {"BAR", "GBARM"}, {"BOX", "GBOX"}, {"I", "GIORH"}, {"L", "GLSEC"}};

struct Steel {
    float E = 2.1E11F;
    float ny = 0.3F;
    // Not a real default: ask_steel replaces it by a value derived from E before it is offered.
    float fy = 0;
};

/// Reads a steel. Young's modulus and Poisson's ratio are asked for again together: 2,1E11 with a decimal comma gives
/// the values 2 and 1E11.
bool ask_steel(Steel& steel) {
    const Steel offered = steel;
    const auto ask_both = [&] {
        // Each round starts from the values offered at first, so that 2 and 1E11 from a misread
        // 2,1E11 do not come back as offers.
        steel = offered;
        return ask(steel.E, "Young's modulus                    ( E) ") &&
               ask(steel.ny, "Poisson's ratio                    (ny) ");
    };
    const auto possible = [&] {
        // A ratio of 0 and one of 0.5 are both accepted. In the decimal comma case E = 2 passes,
        // and it is the ratio of 1E11 that gives the mistake away.
        return (steel.E > 0 && steel.ny >= 0 && steel.ny <= 0.5F) ||
               refuse("No material has such values. A decimal has a point, never a comma.");
    };
    if (!ask_until(ask_both, possible, 2)) return false;
    // Follows the unit of E: 2.1E11 offers 3.4E8, and 210000 offers 340.
    steel.fy = static_cast<float>(steel.E * (34.0 / 21000)); // mild steel
    return ask_until(steel.fy, "Yield strength                     (fy) ",
                     [](float value) { return value > 0 || refuse("The yield strength must be above 0."); });
}

void create_material() {
    Text<8> name;
    Word type = "LIMITED-ELASTIC";
    if (!ask_new_name(name, "Enter material name ") || !choose(type, "Material type", {"LIMITED-ELASTIC"})) return;
    Steel steel;
    if (!ask_steel(steel)) return;
    // Offered as 0.6 of the yield strength just given: 3.55E8 leads to 2.13E8.
    auto fp = static_cast<float>(steel.fy * 0.6);
    if (!ask(fp, "Proportionality limit stress [API] (fp) ")) return;
    // The order E, ny, fy, fp is that of PARMAT, and NMPAR must stay equal to the number of
    // entries.
    const std::array<float, 4> values = {steel.E, steel.ny, steel.fy, fp};
    run_action("MIRT+CREA+MAT",
               {{"NAMMAT", name}, {"TYPMAT", "PPLIMEL"}, {"NMPAR", 4}, {"PARMAT", std::span<const float>(values)}});
}

/// Reads the dimensions of a section, or its properties when it has no shape; `count` is the number of its fields.
bool ask_section(TextIn kind, std::span<float, most_section_fields> values, int& count) {
    constexpr int capacity = most_section_fields;
    Text<16> short_name;
    Text<72> text;
    std::array<Text<10>, most_section_fields> names;
    std::array<Text<60>, most_section_fields> prompts;
    std::array<BeamField, most_section_fields> fields{};
    std::array<int, most_section_fields> sources{}; ///< number of the field whose value is offered
    int status = 0;
    SECDSC(kind, capacity, short_name, text, names, prompts, count, status);
    // Runs only if the description was found, since it sets `count` and `status` again.
    if (status == 0) SECFLD(kind, capacity, fields, sources, count, status);
    if (status != 0) MSGSYS("CRESCT");

    // GBEAMG has no shape, so its properties are typed; the other kinds ask for dimensions alone.
    const BeamField asked = kind == "GBEAMG" ? BeamField::general : BeamField::dimension;
    for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) {
        // Fields that are not asked for still go to the action: shear factors as 1, the rest as 0.
        // An L section asks for 4 dimensions but sends 9 fields.
        values[i] = fields[i] == BeamField::shear_factor ? 1.0F : 0.0F;
        if (fields[i] != asked) continue;
        const int source = sources[i];
        // `source` counts from 1, and 0 means no offer. The source has to stand earlier in the
        // list, because its value must have been read by now: a bar given as .2 and .01 offers
        // 0.01 for its third field.
        if (source > 0) values[i] = values[static_cast<std::size_t>(source - 1)];
        if (!ask(values[i], prompts[i], source > 0)) return false;
    }
    return true;
}

void create_section() {
    Text<8> name;
    if (!ask_new_name(name, "Enter section name ")) return;
    LOGCOM();
    static Word last = "I";
    // Null when the user leaves the question.
    const auto* type = choose_row(last, "Section type", section_types);
    if (type == nullptr) return;
    std::array<float, most_section_fields> values{};
    int count = 0;
    if (!ask_section(type->kind, values, count)) return;
    run_action("MIRT+CREA+SECT", {{"NAMSEC", name},
                                  {"TYPSEC", type->kind},
                                  {"NSPAR", count},
                                  {"PARSEC", std::span<const float>(values).first(static_cast<std::size_t>(count))}});
}

const Branch<void()> kinds[] = {{"ASSEMBLY-OF-CAPACITY-MODELS", create_assembly},
                                {"LOAD-ON-CAPACITY-MODEL", [] { ASKCML("CREATE"); }},
                                {"MATERIAL", create_material},
                                {"RESULTCASE", create_resultcase},
                                {"SECTION", create_section}};

} // namespace

// Asks until NAMCHK answers 0 for the name or the user leaves, so a false result means that there
// is no name to use.
bool ask_new_name(TextOut name, TextIn prompt) {
    return ask_until([&] { return ask_new(name, prompt); },
                     [&] {
                         int status = 0;
                         NAMCHK(name, status);
                         return status == 0;
                     });
}

void MCCREA() {
    // Static, so the kind chosen last is offered at the next call.
    static Word last = "ASSEMBLY-OF-CAPACITY-MODELS";
    follow_branch(last, "Create", kinds);
}

} // namespace quav
