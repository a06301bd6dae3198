/*
 * Sets the options of the code check and the moment check. A table leads from the chosen type to a
 * question, and an answer runs MIRT+DEF with the name of the setting. Some questions offer a fixed
 * word, others first look up the setting that holds and offer that.
 */
#include "codecheck/checkoptions.h"
#include "model/settings/momentoptions.h"
#include "model/settings/settings.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/questions.h"

#include <algorithm>

namespace quav {

namespace {

// `offered` is a copy that also receives the answer. When the question is broken off no action
// runs and the setting stays.
void define_word(TextIn setting, TextIn prompt, const std::vector<Word>& words, Word offered) {
    if (choose(offered, prompt, words))
        run_action("MIRT+DEF", {{"DEFOPT", setting}, {"DEFGET", "DEFINE"}, {"CVAOPT", offered}});
}

// Offers the same word each time without looking at the setting, unlike change_word.
void define_checked_states(TextIn setting) {
    define_word(setting, "Enter CODE CHECK option", words_of(limit_state_choices), "SLS-AND-ULS-CHECK");
}

/// Offers the word that holds.
/// @param otherwise  offered when the setting is not there
void change_word(TextIn setting, TextIn prompt, const std::vector<Word>& words, TextIn otherwise) {
    const Word present = text_setting(setting);
    // A setting that is missing or holds a word outside the list gives way to `otherwise`.
    // TENSION-FIELD offers OFF while nothing is stored, and ON once ON is.
    const bool known = std::find(words.begin(), words.end(), present) != words.end();
    define_word(setting, prompt, words, known ? TextIn(present) : otherwise);
}

/// Offers the number that holds.
void change_number(TextIn setting, TextIn prompt) {
    float number = real_setting(setting);
    // 0 counts as not set, so it is not offered and the user has to type a number.
    if (ask(number, prompt, number != 0))
        run_action("MIRT+DEF", {{"DEFOPT", setting}, {"DEFGET", "DEFINE"}, {"COEFF", number}});
}

const Branch<void()> types[] = {
    {"PLT-CAPACITY-MODEL", [] { define_checked_states("CODE-CHECK-OPT-PLT"); }},
    {"USP-CAPACITY-MODEL", [] { define_checked_states("CODE-CHECK-OPT-USP"); }},
    {"OSP-CAPACITY-MODEL", [] { define_checked_states("CODE-CHECK-OPT-OSP"); }},
    {"HKV-ALPHA-COEFF",
     [] {
         change_word("CODE-CHECK-OPT-ALPHA", "Redistribution of stresses on plates",
                     {"NO-STRESS-REDISTRIBUTION", "STRESS-REDISTRIBUTION"}, "STRESS-REDISTRIBUTION");
     }},
    {"HKV-GIRDER-METHOD",
     [] {
         change_word("CODE-CHECK-OPT-METHOD", "Method for girder calculation", {"METHOD-1", "METHOD-2"}, "METHOD-1");
     }},
    {"TENSION-FIELD",
     [] {
         change_word("CODE-CHECK-OPT-TENSION", "Use tension field if allowed", {"ON", "OFF"}, "OFF");
     }},
    {"MATERIAL-COEFF", [] { change_number("CODE-CHECK-OPT-MATERIAL", "Material coefficient: "); }},
    {"END", [] {}}};

} // namespace

void DEFCCO() {
    // Set anew at each call, so the girder method is offered first whatever was chosen before.
    Word type = "HKV-GIRDER-METHOD";
    follow_branch(type, "Enter CODE CHECK type", types);
}

void DEFMOM() {
    // Static, so the moments chosen last are offered at the next call.
    static Word last = all_moments;
    if (!choose(last, "Enter MOMENT CHECK option", words_of(moment_options))) return;
    run_action(
        "MIRT+DEF",
        {{"DEFOPT", "MOMENT-CHECK-OPTION"}, {"DEFGET", "DEFINE"}, {"CVAMOM", last}, {"IVAMOM", 0}, {"RVAMOM", 0.0F}});
}

} // namespace quav
