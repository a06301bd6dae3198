/*
 * Asks for the girders, stiffeners, plates and materials of an assembly and sends the answers on
 * as PH3 actions. Each kind starts with the choice of a method; AUTOMATIC and NONE need no further
 * questions, the others ask member by member. The functions work together through `plate_fields`:
 * ASKP3G gives it one entry for each girder field, ASKP3S fills in the numbers of plate fields,
 * and ASKP3P and ASKP3M count their questions by them. They must therefore run in this order. A
 * step that fails ends the function with false.
 */
#include "capacity/assemblies/fields.h"
#include "command/alternatives.h"
#include "command/journal.h"
#include "model/materials.h"
#include "model/tables/fields.h"
#include "shell/dialogues/assembly.h"
#include "shell/dialogues/questions.h"

#include <functional>
#include <string>

namespace quav {

namespace {

// The method offered for each kind. The answers are written straight into it and outlast the
// command, so the next assembly is offered the same methods, even if this one is broken off.
struct Defaults {
    Word girders = "AUTOMATIC";
    Word stiffeners = "AUTOMATIC";
    Word plates = "AUTOMATIC";
    Word materials = "AUTOMATIC";
};
Defaults last;

/// Carries out a step; false when it cannot be done.
bool define(const NewAssembly& assembly, TextIn property, TextIn method, std::vector<Argument> values = {}) {
    values.push_back({"CMANAM", assembly.name});
    values.push_back({"CMAPRP", property});
    values.push_back({"METHOD", method});
    run_action("QUAV+CREA+CMA+PH3", values);
    int status = 0;
    // Finding an IASTAT at all means failure; its value is not used.
    return !take_answer("IASTAT", status);
}

/// A number in a prompt, right-aligned.
std::string number(std::size_t value, std::size_t width) {
    const std::string digits = std::to_string(value);
    // The smaller of the two sizes is subtracted because the difference is unsigned and would wrap
    // around for a long number. With width 3, 7 becomes "  7" and 1000 stays "1000".
    return std::string(width - std::min(width, digits.size()), ' ') + digits;
}

// AUTOMATIC is accepted only when there is a results file; otherwise the question is repeated. The
// other methods do without one.
bool ask_method(Word& method, TextIn prompt, const std::vector<Word>& words) {
    if (!ask_until([&] { return choose(method, prompt, words); },
                   [&] { return method != "AUTOMATIC" || results_file_there(); }))
        return false;
    LOGCOM();
    return true;
}

/// Reads how many members divide a field.
bool ask_count(std::size_t& count, TextIn prompt) {
    constexpr int most = 1000;
    int answer = 0;
    if (!ask_until([&] { return ask_new(answer, prompt); },
                   [&] { return (answer >= 0 && answer <= most) || refuse("The number must be from 0 to 1000."); }))
        return false;
    // Made unsigned only after the range was checked, as -1 would turn into a huge count. 0 is a
    // valid answer and leaves the field undivided.
    count = static_cast<std::size_t>(answer);
    return true;
}

/// Appends the widths of so many fields, in any proportion, or as many equal ones.
bool ask_spacings(std::size_t count, std::vector<float>& spacings, TextIn first_prompt,
                  const std::function<std::string(std::size_t)>& prompt) {
    const auto is_spacing = [](float value) {
        return check_early([&] { return value > 0; }, "A spacing must be above 0.");
    };
    Word word;
    const auto ask_first = [&] {
        word = "EVEN";
        // Lets a number be given in place of the word. It belongs to the question and is repeated
        // with it; ALTGTR then fetches the number.
        ALTREA();
        return choose(word, first_prompt, {"EVEN"});
    };
    if (!ask_until(ask_first, [&] { return word == "EVEN" || is_spacing(ALTGTR()); })) return false;
    if (word == "EVEN") {
        // The widths are shares of 1: one stiffener makes two fields, so 0.5 is appended twice.
        // The count is never 0 here, because the callers pass the number of members plus one.
        spacings.insert(spacings.end(), count, 1.0F / static_cast<float>(count));
        return true;
    }
    float spacing = ALTGTR();
    spacings.push_back(spacing);
    for (std::size_t i = 2; i <= count; ++i) {
        // The variable still holds the width before, which is offered as the answer: "1 2," for
        // three fields gives 1, 2 and 2.
        if (!ask_until(spacing, prompt(i), is_spacing)) return false;
        spacings.push_back(spacing);
    }
    return true;
}

/// Reads the section of the next member until it can have one of that name; `section` is that of the member before.
bool ask_section(const NewAssembly& assembly, bool girder, Text<8>& section, TextIn prompt) {
    Text<8> name;
    const auto ask_name = [&] {
        // Each attempt starts from the section of the member before, so a refused name is neither
        // offered again nor handed back to the caller.
        name = section;
        return ask(name, prompt);
    };
    const auto is_possible = [&] {
        // Not 0 at the start, so that a section is accepted only if the read has reported 0 for
        // it.
        int status = -1;
        run_action("MIRT+READ+SECT", {{"NAMSEC", name}});
        take_answer("SECERR", status);
        // The order matters: whether the section fits is looked up only after it was read without
        // error, and only while `person_answers` holds.
        return status == 0 && (!person_answers() || fits_next_member(assembly.name, girder, name));
    };
    if (!ask_until(ask_name, is_possible)) return false;
    section = name;
    return true;
}

// Members count from 1, so the first call comes at member 10, and a list of nine causes none here.
void log_every_tenth(std::size_t member) {
    if (member % 10 == 0) LOGCOM();
}

} // namespace

bool ASKP3G(NewAssembly& assembly) {
    if (!ask_method(last.girders, "Select girder definition method ", {"AUTOMATIC", "MANUAL", "NONE"})) return false;
    const TextIn method = last.girders;
    if (method != "MANUAL") {
        if (!define(assembly, "GIRDERS", method)) return false;
        int fields = 1;
        take_answer("P3NGS", fields);
        // There is always at least one girder field, the undivided assembly. ASKP3S and ASKP3M
        // rely on that: one reads the first entry, the other subtracts 1 from the size. The zeros
        // stand until the stiffeners are known.
        assembly.plate_fields.assign(static_cast<std::size_t>(std::max(fields, 1)), 0);
        return define(assembly, "GIRDSEC", method);
    }

    std::size_t girders = 0;
    if (!ask_count(girders, "Number of girders ")) return false;
    // Two girders leave three fields, so there is always one entry more than girders.
    assembly.plate_fields.assign(girders + 1, 0);
    std::vector<float> spacings;
    if (!ask_spacings(girders + 1, spacings, "Girder spacing  1 > Length (or EVEN for all spacings)",
                      [](std::size_t i) { return "Girder spacing " + number(i, 2) + " > Length "; }))
        return false;
    // The spacings are sent before the sections are asked for, because `fits_next_member` is given
    // only the name of the assembly and depends on what is stored under it.
    if (!define(assembly, "GIRDERS", method,
                {{"P3NGS", static_cast<int>(girders + 1)}, {"P3GSP", std::span<const float>(spacings)}}))
        return false;
    Text<8> section;
    for (std::size_t j = 1; j <= girders; ++j) {
        if (!ask_section(assembly, true, section, "Girder " + number(j, 3) + ": Enter cross section name "))
            return false;
        log_every_tenth(j);
        // The step carries no number of its girder. Only the order of the steps tells which one
        // the section is for, so none may be skipped or sent twice.
        if (!define(assembly, "GIRDSEC", method, {{"P3GSC", section}})) return false;
    }
    return true;
}

bool ASKP3S(NewAssembly& assembly) {
    if (!ask_method(last.stiffeners, "Select stiffener definition method ",
                    {"AUTOMATIC", "CONSTANT", "MANUAL", "NONE"}))
        return false;
    const TextIn method = last.stiffeners;
    std::vector<int>& plate_fields = assembly.plate_fields;
    if (method == "AUTOMATIC" || method == "NONE") {
        if (!define(assembly, "STIFFENERS", method)) return false;
        // No numbers were typed for these methods, so the plate fields of each girder field are
        // taken from the answer of the step. The later questions are counted by them.
        take_answers("P3NSS", plate_fields);
        return define(assembly, "STFSEC", method);
    }

    const bool constant = method == "CONSTANT";
    // CONSTANT asks about the first girder field only and uses its answers for all; MANUAL asks
    // about each.
    const std::size_t asked = constant ? 1 : plate_fields.size();
    std::vector<float> spacings;
    for (std::size_t i = 1; i <= asked; ++i) {
        LOGCOM();
        const std::string field = "Girder spacing " + number(i, 2) + " > ";
        std::size_t stiffeners = 0;
        if (!ask_count(stiffeners, field + "Number of stiffeners ")) return false;
        if (!ask_spacings(stiffeners + 1, spacings, field + "Stiffener spacing  1, Length (or EVEN)",
                          [&field](std::size_t j) { return field + "Stiffener spacing " + number(j, 2) + ", Length"; }))
            return false;
        plate_fields[i - 1] = static_cast<int>(stiffeners + 1);
    }
    if (constant) {
        // A copy is needed, because a vector must not be given a range of its own elements to
        // insert. Two widths of 0.4 in three girder fields become six values.
        const std::vector<float> first = spacings;
        for (std::size_t i = 1; i < plate_fields.size(); ++i) {
            plate_fields[i] = plate_fields[0];
            spacings.insert(spacings.end(), first.begin(), first.end());
        }
    }
    // CONSTANT is sent as MANUAL too, since the widths are written out for every girder field by
    // now. Only the section steps below carry CONSTANT, and they are sent for the first field
    // alone.
    if (!define(assembly, "STIFFENERS", "MANUAL",
                {{"P3NGS", static_cast<int>(plate_fields.size())},
                 {"P3NSS", std::span<const int>(plate_fields)},
                 {"P3LSP", static_cast<int>(spacings.size())},
                 {"P3SSP", std::span<const float>(spacings)}}))
        return false;

    Text<8> section;
    for (std::size_t i = 1; i <= asked; ++i) {
        // Ends one before the number of plate fields, as there is one stiffener less: two plate
        // fields ask for stiffener 1 only.
        for (std::size_t j = 1; j < static_cast<std::size_t>(plate_fields[i - 1]); ++j) {
            const std::string stiffener = "GIR spacing " + number(i, 3) + ", Stiffener " + number(j, 3);
            if (!ask_section(assembly, false, section, stiffener + ": Enter cross section name ")) return false;
            log_every_tenth(j);
            if (!define(assembly, "STFSEC", method, {{"P3SSC", section}})) return false;
        }
        LOGCOM();
    }
    return true;
}

bool ASKP3P(NewAssembly& assembly) {
    if (!ask_method(last.plates, "Select plate thickness definition method", {"AUTOMATIC", "MANUAL"})) return false;
    const TextIn method = last.plates;
    if (method == "AUTOMATIC") return define(assembly, "PLATES", method);
    std::vector<float> thicknesses;
    const auto is_thickness = [&](float value) {
        const auto is_thinner_than_wide = [&] {
            const int record = NamedField("CMA.NAME").find(assembly.name);
            // The number of thicknesses accepted so far is the index of the plate now asked for,
            // counted through all girder fields. With two plates in each, the first plate of the
            // second field has index 2. The widths come from the stored assembly, because with
            // AUTOMATIC stiffeners none were typed.
            return value < NamedField("CMA.STF.SSP").reals(record).at(thicknesses.size());
        };
        return check_early([&] { return value > 0; }, "Plate thicknesses must be above 0.") &&
               check_early(is_thinner_than_wide, "Plates must be thinner than wide. All lengths have the same unit.");
    };
    for (std::size_t i = 1; i <= assembly.plate_fields.size(); ++i) {
        LOGCOM();
        for (std::size_t j = 1; j <= static_cast<std::size_t>(assembly.plate_fields[i - 1]); ++j) {
            const std::string prompt =
                "GIR spacing " + number(i, 2) + ", PLT " + number(j, 2) + " > Plate thickness           (   t)";
            float thickness = thicknesses.empty() ? 0 : thicknesses.back();
            // The first plate has no thickness before it to repeat, so nothing is offered; each
            // later one is offered the last accepted value.
            if (!ask_until(thickness, prompt, is_thickness, !thicknesses.empty())) return false;
            thicknesses.push_back(thickness);
        }
    }
    return define(assembly, "PLATES", method,
                  {{"P3NPL", static_cast<int>(thicknesses.size())}, {"P3PTH", std::span<const float>(thicknesses)}});
}

bool ASKP3M(NewAssembly& assembly) {
    if (!ask_method(last.materials, "Select material definition method ", {"AUTOMATIC", "MANUAL"})) return false;
    const TextIn method = last.materials;
    if (method == "AUTOMATIC") return define(assembly, "MATERIALS", method);

    Text<8> material;
    const auto exists = [&material] {
        return check_early([&] { return material_values(material).has_value(); },
                           "Material " + material.str() + " does not exist.");
    };
    /// Asks for the materials of a group of members; `kind` is 1 for girders, 2 stiffeners, 3 plates.
    const auto ask_materials = [&](int kind, std::size_t members, const std::string& group) {
        for (std::size_t j = 1; j <= members; ++j) {
            const std::string prompt = group + number(j, 3) + (kind == 1 ? ", " : "") + ": Enter material name ";
            const Text<8> before = material;
            const auto ask_name = [&] {
                // Puts back the material of the member before, so that a name that does not exist
                // is not offered at the next attempt.
                material = before;
                return ask(material, prompt);
            };
            if (!ask_until(ask_name, exists)) return false;
            log_every_tenth(j);
            // Only the kind is sent, not the number of the member, so the steps have to follow the
            // order of the members.
            if (!define(assembly, "MATERIALS", method, {{"P3MAT", material}, {"P3MOPT", kind}})) return false;
        }
        LOGCOM();
        return true;
    };
    const std::size_t fields = assembly.plate_fields.size();
    if (!ask_materials(1, fields - 1, "GIRDER ")) return false;
    // All stiffeners come before the first plate. With three girder fields of two plate fields
    // each, 3 stiffeners are asked for and then 6 plates.
    for (const int kind : {2, 3}) {
        // A material is offered on from one girder field to the next, but not from one kind to
        // another.
        material = " ";
        for (std::size_t i = 1; i <= fields; ++i) {
            const std::string group = "GIR spacing " + number(i, 3) + (kind == 2 ? ", Stiffener " : ", Plate ");
            const auto plates = static_cast<std::size_t>(assembly.plate_fields[i - 1]);
            if (!ask_materials(kind, kind == 2 ? plates - 1 : plates, group)) return false;
        }
    }
    return true;
}

} // namespace quav
