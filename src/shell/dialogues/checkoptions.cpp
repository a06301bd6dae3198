#include "model/settings/momentoptions.h"
#include "model/settings/settings.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/questions.h"

namespace quav {

namespace {

const Text<24> checked_states[] = {"SLS-AND-ULS-CHECK", "SLS-CHECK-ONLY", "ULS-CHECK-ONLY"};
const Text<24> redistributions[] = {"NO-STRESS-REDISTRIBUTION", "STRESS-REDISTRIBUTION"};
const Text<24> girder_methods[] = {"METHOD-1", "METHOD-2"};
const Text<24> on_off[] = {"ON", "OFF"};

/// Options of the code check and the settings that keep them.
struct CheckOption {
    const char* setting;
    const char* prompt;
    TextsIn words;
    bool offers_present; ///< else the first word
    int otherwise;       ///< offered when the setting is not there
};
const CheckOption check_options[] = {
    {"CODE-CHECK-OPT-PLT", "Enter CODE CHECK option", checked_states, false, 1},
    {"CODE-CHECK-OPT-USP", "Enter CODE CHECK option", checked_states, false, 1},
    {"CODE-CHECK-OPT-OSP", "Enter CODE CHECK option", checked_states, false, 1},
    {"CODE-CHECK-OPT-ALPHA", "Redistribution of stresses on plates", redistributions, true, 2},
    {"CODE-CHECK-OPT-METHOD", "Method for girder calculation", girder_methods, true, 1},
    {"CODE-CHECK-OPT-TENSION", "Use tension field if allowed", on_off, true, 2},
};
const Text<24> types[] = {"PLT-CAPACITY-MODEL", "USP-CAPACITY-MODEL", "OSP-CAPACITY-MODEL", "HKV-ALPHA-COEFF",
                          "HKV-GIRDER-METHOD",  "TENSION-FIELD",      "MATERIAL-COEFF",     "END"};
enum { girder_method = 5, material_coefficient = 7, end = 8 };

/// Position of the word that a setting holds.
int present_choice(const CheckOption& option) {
    Text<24> word;
    int status = 0;
    MASCHR(Access::fetch, option.setting, word, status);
    for (std::size_t i = 0; status == 0 && i < option.words.size(); ++i) {
        if (word == option.words[i]) return static_cast<int>(i) + 1;
    }
    return option.otherwise;
}

void define_material_coefficient() {
    constexpr const char* setting = "CODE-CHECK-OPT-MATERIAL";
    float coefficient = 0;
    int status = 0;
    MASREA(Access::fetch, setting, coefficient, status);
    if (ask_check_factor(coefficient, "Material coefficient: ", status == 0))
        run_action("MIRT+DEF", {{"DEFOPT", setting}, {"DEFGET", "DEFINE"}, {"COEFF", coefficient}});
}

} // namespace

void DEFCCO() {
    int type = girder_method;
    if (!choose(type, "Enter CODE CHECK type", types) || type == end) return;
    if (type == material_coefficient) return define_material_coefficient();
    const CheckOption& option = check_options[type - 1];
    int choice = option.offers_present ? present_choice(option) : option.otherwise;
    if (!choose(choice, option.prompt, option.words)) return;
    run_action("MIRT+DEF", {{"DEFOPT", option.setting},
                            {"DEFGET", "DEFINE"},
                            {"CVAOPT", option.words[static_cast<std::size_t>(choice - 1)]}});
}

void DEFMOM() {
    static int last = 1;
    std::vector<Text<24>> words;
    for (const auto& each : moment_options) words.emplace_back(each.word);
    if (!choose(last, "Enter MOMENT CHECK option", words)) return;
    run_action("MIRT+DEF", {{"DEFOPT", "MOMENT-CHECK-OPTION"},
                            {"DEFGET", "DEFINE"},
                            {"CVAMOM", words[static_cast<std::size_t>(last - 1)]},
                            {"IVAMOM", 0},
                            {"RVAMOM", 0.0F}});
}

} // namespace quav
