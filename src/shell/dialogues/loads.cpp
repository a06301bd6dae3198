#include "capacity/loads/loads.h"

#include "command/journal.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/questions.h"

#include <array>

namespace quav {

namespace {

constexpr std::size_t most_components = 20;

struct Defaults {
    int models = 1;
    Text<8> assembly;
    Text<8> resultcase;
};
Defaults last;

void create_automatically() {
    static const Text<40> words[] = {"ASSEMBLY", "ALL"};
    enum { of_assembly = 1, all };
    int choice = all;
    if (!choose(choice, "Enter ASSEMBLY, or ALL", words)) return;
    if (choice == all) return run_action("QUAV+CREA+CML", {{"METHOD", "ALL"}});
    if (ask(last.assembly, "Enter name of Capacity Model Assembly"))
        run_action("QUAV+CREA+CML", {{"METHOD", "SINGLE"}, {"CMANAM", last.assembly}});
}

/// The load components of a kind of capacity model, with a value for each part of the load.
struct Components {
    std::array<Text<8>, most_components> names;
    std::array<float, most_components> static_values{};
    std::array<float, most_components> real_values{};
    std::array<float, most_components> imaginary_values{};
};

void type_loads(TextIn mode) {
    static const Text<16> words[] = {"CURRENT", "ALL"};
    Text<16> model;
    if (!choose_or_name(last.models, model, "Capacity Model; (WILDCARD) name  or alternative: ", words, "BCM.NAME"))
        return;
    if (!ask(last.resultcase, "Enter Resultcase name")) return;

    const Argument of_model{"BCMNAM", model};
    const Argument of_case{"RESNAM", last.resultcase};
    run_action("QUAV+READ+CML", {{"RMODE", mode}, of_model, of_case});
    int kind = 0;
    if (!take_answer("CMLCPX", kind)) return; // the action has said why
    Components load;
    const int count = take_answers("CMLCMP", load.names);
    take_answers("CMLSVA", load.static_values);
    take_answers("CMLRVA", load.real_values);
    take_answers("CMLIVA", load.imaginary_values);
    EDTCML(mode, kind, count, load.names, load.static_values, load.real_values, load.imaginary_values);
    if (TRMNAT()) return;

    const auto n = static_cast<std::size_t>(count);
    run_action("QUAV+WRITE+CML", {{"WMODE", mode},
                                  of_model,
                                  of_case,
                                  {"CMLCPX", kind},
                                  {"CMLCMP", std::span<const Text<8>>(load.names).first(n)},
                                  {"CMLSVA", std::span<const float>(load.static_values).first(n)},
                                  {"CMLRVA", std::span<const float>(load.real_values).first(n)},
                                  {"CMLIVA", std::span<const float>(load.imaginary_values).first(n)}});
}

} // namespace

void ASKCML(TextIn mode) {
    static const Text<40> methods[] = {"MANUAL", "AUTOMATIC"};
    enum { manual = 1, automatic };
    int method = automatic;
    if (!choose(method, "MANUAL or AUTOMATIC definition of CM load", methods)) return;
    if (method == automatic) {
        create_automatically();
    } else {
        type_loads(mode);
    }
}

} // namespace quav
