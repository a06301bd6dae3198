#include "codecheck/checkoptions.h"
#include "model/settings/momentoptions.h"
#include "model/settings/settings.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/questions.h"

#include <array>

namespace quav {

namespace {

const Text<24> redistributions[] = {"NO-STRESS-REDISTRIBUTION", "STRESS-REDISTRIBUTION"};
const Text<24> girder_methods[] = {"METHOD-1", "METHOD-2"};
const Text<24> on_off[] = {"ON", "OFF"};

template <typename Choice, std::size_t N>
std::array<Text<24>, N> words_of(const Choice (&choices)[N]) {
    std::array<Text<24>, N> words;
    for (std::size_t i = 0; i < N; ++i) words[i] = choices[i].word;
    return words;
}

/// Position of the word that a setting holds.
int present_choice(TextIn setting, TextsIn words, int otherwise) {
    Text<24> word;
    int status = 0;
    MASCHR(Access::fetch, setting, word, status);
    for (std::size_t i = 0; status == 0 && i < words.size(); ++i)
        if (word == words[i]) return static_cast<int>(i) + 1;
    return otherwise;
}

void define_word(TextIn setting, TextIn prompt, TextsIn words, int offered) {
    if (choose(offered, prompt, words))
        run_action(
            "MIRT+DEF",
            {{"DEFOPT", setting}, {"DEFGET", "DEFINE"}, {"CVAOPT", words[static_cast<std::size_t>(offered - 1)]}});
}

void define_checked_states(TextIn setting) {
    define_word(setting, "Enter CODE CHECK option", words_of(limit_state_choices), 1);
}

/// Offers the word that holds.
/// @param otherwise  offered when the setting is not there
void change_word(TextIn setting, TextIn prompt, TextsIn words, int otherwise) {
    define_word(setting, prompt, words, present_choice(setting, words, otherwise));
}

/// Offers the number that holds.
void change_number(TextIn setting, TextIn prompt) {
    float number = real_setting(setting);
    if (ask(number, prompt, number != 0))
        run_action("MIRT+DEF", {{"DEFOPT", setting}, {"DEFGET", "DEFINE"}, {"COEFF", number}});
}

constexpr int girder_method = 5;
const Branch<void()> types[] = {
    {"PLT-CAPACITY-MODEL", [] { define_checked_states("CODE-CHECK-OPT-PLT"); }},
    {"USP-CAPACITY-MODEL", [] { define_checked_states("CODE-CHECK-OPT-USP"); }},
    {"OSP-CAPACITY-MODEL", [] { define_checked_states("CODE-CHECK-OPT-OSP"); }},
    {"HKV-ALPHA-COEFF",
     [] { change_word("CODE-CHECK-OPT-ALPHA", "Redistribution of stresses on plates", redistributions, 2); }},
    {"HKV-GIRDER-METHOD",
     [] { change_word("CODE-CHECK-OPT-METHOD", "Method for girder calculation", girder_methods, 1); }},
    {"TENSION-FIELD", [] { change_word("CODE-CHECK-OPT-TENSION", "Use tension field if allowed", on_off, 2); }},
    {"MATERIAL-COEFF", [] { change_number("CODE-CHECK-OPT-MATERIAL", "Material coefficient: "); }},
    {"END", [] {}}};

} // namespace

void DEFCCO() {
    int type = girder_method;
    follow_branch(type, "Enter CODE CHECK type", types);
}

void DEFMOM() {
    static int last = 1;
    const auto words = words_of(moment_options);
    if (!choose(last, "Enter MOMENT CHECK option", words)) return;
    run_action("MIRT+DEF", {{"DEFOPT", "MOMENT-CHECK-OPTION"},
                            {"DEFGET", "DEFINE"},
                            {"CVAMOM", words[static_cast<std::size_t>(last - 1)]},
                            {"IVAMOM", 0},
                            {"RVAMOM", 0.0F}});
}

} // namespace quav
