/*
 * Changes data of stored capacity models by a chain of QUAV+CHNG+BCM actions. The user picks
 * models and a heading; the letter of the heading leads either to a new material or section name,
 * or to a parameter whose present value is read, offered and sent back. Options that begin with G
 * read and those with P write, and answers are taken from the store right after the run that gave
 * them. What was picked stays in `last` and is offered at the next call.
 */
#include "command/alternatives.h"
#include "model/modelvalues.h"
#include "services/output/messages.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/questions.h"

#include <array>
#include <vector>

namespace quav {

namespace {

// `heading` and `parameter` are positions in the lists that the action answers, counted from 1.
struct Defaults {
    Word models;
    int heading = 1;
    int parameter = 1;
    Text<8> material;
    Text<8> girder_section;
    Text<8> stiffener_section;
};
Defaults last;

/// Data of the models that the user chose: the action lists it, tells its values and takes new ones.
struct Model {
    Text<16> name;
    Text<30> heading;
    Text<30> parameter;

    // Takes the values as a copy and adds the four keys that go with every option. Fields not
    // chosen yet are sent blank: a new material goes out with an empty PNAM.
    void run(TextIn option, std::vector<Argument> values = {}) const {
        values.push_back({"CHGOPT", option});
        values.push_back({"BCMNAM", name});
        values.push_back({"PHEAD", heading});
        values.push_back({"PNAM", parameter});
        run_action("QUAV+CHNG+BCM", values);
    }
    /// Asks for the present value. True when they have different ones: then none is offered, since an empty line would
    /// give all of them that of the first, and every answer is a change.
    bool differ(TextIn option) const {
        run(option);
        int answer = 0;
        take_answer("DIFFER", answer);
        return answer != 0;
    }
    /// False when the user was told that there are no such models.
    bool list(TextIn option) const {
        run(option);
        int status = -1;
        take_answer("ISTAT", status);
        return status == 0;
    }
};

/// Reads a name and offers the one given last.
bool ask_name(Text<8>& name, Text<8>& last_name, TextIn prompt) {
    name = last_name;
    if (!ask(name, prompt, true)) return false;
    // Kept only after an answer, so a question that is broken off leaves the earlier offer as it
    // was.
    last_name = name;
    return true;
}

// The caller lets only M, G and S through, so whatever is neither M nor G is a stiffener here.
void change_member(const Model& model, char kind) {
    Text<8> name;
    const bool given = kind == 'M'   ? ask_material(name, "Give name of new material")
                       : kind == 'G' ? ask_name(name, last.girder_section, "Give name of new Girder section")
                                     : ask_name(name, last.stiffener_section, "Give name of new Stiffener section");
    if (given) model.run(kind == 'M' ? "PMAT" : kind == 'G' ? "PGSCT" : "PSSCT", {{"NAME", name}});
}

void tell_no_change() {
    tell(1, "No change in parameter value, command ignored");
}

/// Reads a word that the parameter can have in place of the present one.
bool ask_word(Text<30>& word, const ModelValue& parameter, TextIn prompt, bool offered) {
    std::vector<Text<30>> words;
    int usual = 0;
    for (const CodedWord& each : parameter.words) {
        words.push_back(each.typed);
        // The size after the push is the number of this word counted from 1, which leaves 0 free
        // to mean that no word is the usual one.
        if (each.usual) usual = static_cast<int>(words.size());
    }
    const int present = word.blank() ? 0 : MATALT(word, words, static_cast<int>(words.size()));
    // 0 offers nothing. Otherwise the present word goes first and the usual one fills in when the
    // present is blank or not in the list: with the second word as usual one and no match, 2 is
    // offered.
    int choice = !offered ? 0 : present > 0 ? present : usual;
    if (!choose(choice, prompt, words)) return false;
    // The full word of the list is stored, whatever was typed: "con" becomes CONTINOUS. The
    // callers compare this spelling with the word they read.
    word = words[static_cast<std::size_t>(choice - 1)];
    return true;
}

// Reads all three values but asks for the one that `type` names; the other two return as they were
// read. Typing 4 over 3.2 for a real sends 4.0 with the old integer and word.
void change_value(const Model& model, char type, TextIn prompt) {
    float real = 0;
    int integer = 0;
    Text<30> word;
    // The run inside differ also brings the values themselves, so they can be taken below without
    // another action.
    const bool differ = model.differ("GPVALS");
    take_answer("RVALUE", real);
    take_answer("IVALUE", integer);
    take_answer("CVALUE", word);
    // Copies from before the question, needed to tell whether the answer changed anything.
    const float old_real = real;
    const int old_integer = integer;
    const Text<30> old_word = word;
    if (type == 'C' && !ask_word(word, *model_value(model.parameter), prompt, !differ)) return;
    if (type == 'I' && !ask(integer, prompt, !differ)) return;
    if (type == 'R' && !ask(real, prompt, !differ)) return;
    if (!differ && real == old_real && integer == old_integer && word == old_word) return tell_no_change();
    model.run("PPVALS", {{"RVALUE", real}, {"IVALUE", integer}, {"CVALUE", word}});
}

// Works like change_value, but the chosen word decides how many factors follow. Leaving any
// question returns before PACM, so a half-answered set is not sent.
void change_moment_correction(const Model& model, TextIn prompt) {
    Text<30> word;
    std::array<float, 3> factors{};
    int count = 0;
    const bool differ = model.differ("GACM");
    take_answer("CVALUE", word);
    take_answer("IVALUE", count);
    if (count > 0) take_answers("RVECTOR", factors);
    const Text<30> old_word = word;
    const std::array<float, 3> old_factors = factors;
    const int old_count = count;

    if (!ask_word(word, *model_value(model.parameter), prompt, !differ)) return;
    const std::vector<const ModelValue*> asked = factors_with(word);
    // Stored factors are offered only if all models share them and there are enough for the new
    // word. With none stored and three needed, the usual ones are offered, such as -0.025, 0.1 and
    // -0.025.
    const bool offer_usual = differ || count < static_cast<int>(asked.size());
    // A word without factors leaves the count as it was read.
    if (!asked.empty()) count = static_cast<int>(asked.size());
    for (std::size_t i = 0; i < asked.size(); ++i) {
        if (offer_usual) factors[i] = asked[i]->offered;
        if (!ask(factors[i], asked[i]->text)) return;
    }
    // For a word without factors the word alone decides; otherwise a new count or a single new
    // factor makes it a change.
    if (!differ && word == old_word && (asked.empty() || (count == old_count && factors == old_factors)))
        return tell_no_change();
    // Sends the first `count` factors of the three: SCALED with .5 and 1 gives IVALUE 2 and two
    // reals.
    model.run("PACM", {{"CVALUE", word},
                       {"IVALUE", count},
                       {"RVECTOR", std::span<const float>(factors).first(static_cast<std::size_t>(count))}});
}

} // namespace

// Shares its remembered name with the material heading of change_model, so a name given in one is
// offered in the other.
bool ask_material(Text<8>& name, TextIn prompt) {
    return ask_name(name, last.material, prompt);
}

void change_model() {
    Model model;
    // The headings are asked for only once models were chosen, since the action needs their name.
    if (!choose_or_name(last.models, model.name, "Capacity Model; (Wildcard) name or alternative: ",
                        {"CURRENT", "ALL-GIRDERS", "ALL-STIFFENERS", "ALL-PLATES", "ALL"}, "BCM.NAME") ||
        !model.list("GHEADS"))
        return;
    std::vector<Text<30>> headings(10);
    std::vector<Text<1>> kinds(10);
    // Cut down to the number of answers, so that choose offers no blank lines and an empty list
    // ends the dialogue.
    headings.resize(static_cast<std::size_t>(take_answers("HEADS", headings)));
    take_answers("HTYPS", kinds);
    if (headings.empty() || !choose(last.heading, "Select type of data to change", headings)) return;
    const char kind = kinds[static_cast<std::size_t>(last.heading - 1)].at(1);
    if (kind == 'M' || kind == 'G' || kind == 'S') return change_member(model, kind);

    // Must be set before GPNAMS runs: the action gets it as PHEAD and answers the parameters of
    // that heading.
    model.heading = headings[static_cast<std::size_t>(last.heading - 1)];
    if (!model.list("GPNAMS")) return;
    std::vector<Text<30>> names(20);
    std::vector<Text<1>> types(20);
    std::vector<Text<72>> texts(20);
    names.resize(static_cast<std::size_t>(take_answers("PNAMS", names)));
    take_answers("PTYPS", types);
    take_answers("PTXTS", texts);
    if (names.empty() || !choose(last.parameter, "Select parameter to change", names)) return;
    const auto chosen = static_cast<std::size_t>(last.parameter - 1);
    model.parameter = names[chosen];
    const TextIn prompt = texts[chosen].sub(1, 60);
    // Told by its name, not by its letter, because the letter can be the same as that of a heading
    // with plain parameters.
    if (model.heading == "MOMENT-CORRECTION") {
        change_moment_correction(model, prompt);
    } else {
        change_value(model, types[chosen].at(1), prompt);
    }
}

} // namespace quav
