#include "command/alternatives.h"
#include "command/input.h"
#include "command/journal.h"
#include "command/values.h"
#include "femodel/resultsfile.h"
#include "services/store/parameters.h"
#include "shell/actions.h"
#include "shell/dialogues/dialogues.h"

#include <algorithm>
#include <vector>

namespace quav {

namespace {

enum Picture { mesh = 1, capacity_models, loads, check_results, off };
const Text<40> pictures[] = {"MESH", "CAPACITY-MODELS", "LOAD-ON-CAPACITY-MODEL", "CODE-CHECK-RESULT", "OFF"};
const Text<40> components[] = {"NORMAL", "SHEAR"};
const Text<40> labels[] = {"ELEMENT-NUMBER", "ELEMENT-TYPE", "NODE-NUMBER"};
const Text<40> on_off[] = {"ON", "OFF"};
constexpr int max_parameters = 250;

struct Defaults {
    int picture = mesh;
    int component = 1;
    int parameter = 1;
    float phase_angle = 0;
    Text<16> model;
    Text<8> resultcase;
};
Defaults last;

void put(TextIn key, TextIn value) {
    int ignored = 0;
    XSPTXT(key, value, ignored);
}

/// Reads a name and offers the last one; false when the command was ended.
bool ask_name(TextOut name, TextIn prompt) {
    int length = 0;
    if (name.blank()) NXTNDF();
    NXTTXT(name, length, name, prompt);
    return !TRMNAT();
}

void display_loads() {
    if (!ask_name(last.model, "Enter Basic Capacity Model name")) return;
    if (!ask_name(last.resultcase, "Enter Resultcase name")) return;
    NXTALT(last.component, last.component, "Display NORMAL or SHEAR load", components, 2);
    if (TRMNAT()) return;
    TBRSET();
    put("RMODE", "READ");
    put("BCMNAM", last.model);
    put("RESNAM", last.resultcase);
    APMAIN("QUAV+READ+CML");
    int complex_load = 0;
    int status = 0;
    XSGINT("CMLCPX", complex_load, status);
    if (status != 0) return;
    if (complex_load != 0) {
        NXTREA(last.phase_angle, last.phase_angle, "The load is complex, enter phase angle");
        if (TRMNAT()) return;
    }
    APMAIN("QUAV+DISP+ON");
    TBRSET();
    put("BCMNAM", last.model);
    put("RESNAM", last.resultcase);
    XSPINT("CMLCMP", last.component, status);
    XSPREA("CMLANG", last.phase_angle, status);
    APMAIN("QUAV+DISP+CML");
}

void display_check_results() {
    if (!ask_name(last.resultcase, "Enter Resultcase name  or ALL")) return;
    TBRSET();
    put("DEFOPT", "SORTING");
    put("DEFGET", "GET");
    APMAIN("MIRT+DEF");
    std::vector<Text<10>> parameters(max_parameters);
    int count = 0;
    int status = 0;
    XSGTVC("PARNAM", parameters, max_parameters, count, status);
    if (status != 0 || count < 1) return;
    last.parameter = std::min(last.parameter, count);
    NXTALT(last.parameter, last.parameter, "Select Code Check parameter", parameters, count);
    if (TRMNAT()) return;
    APMAIN("QUAV+DISP+ON");
    TBRSET();
    put("RESNAM", last.resultcase);
    put("PARNAM", parameters[static_cast<std::size_t>(last.parameter - 1)]);
    APMAIN("QUAV+DISP+CCR");
}

} // namespace

void MCDISP() {
    bool results_file = false;
    VALVQN("INQUIRE", results_file);
    while (true) {
        NXTALT(last.picture, last.picture, "Display", pictures, 5);
        if (TRMNAT()) return;
        if (last.picture != mesh || results_file) break;
        NOVQN();
        NEWTRY(1);
    }
    switch (last.picture) {
    case mesh:
        APMAIN("QUAV+DISP+ON");
        APMAIN("QUAV+HIDD+OFF");
        APMAIN("QUAV+DISP+MESH");
        break;
    case capacity_models:
        APMAIN("QUAV+DISP+ON");
        APMAIN("QUAV+HIDD+OFF");
        TBRSET();
        put("BCMNAM", "ALL");
        APMAIN("QUAV+DISP+CMA");
        break;
    case loads:
        display_loads();
        break;
    case check_results:
        display_check_results();
        break;
    case off:
        APMAIN("QUAV+DISP+OFF");
        break;
    }
}

void MCLABL() {
    int label = 1;
    int state = 1;
    NXTALT(label, 1, "Label ", labels, 3);
    if (TRMNAT()) return;
    NXTALT(state, 1, "ON or OFF", on_off, 2);
    if (TRMNAT()) return;
    TBRSET();
    put("LBLTYP", labels[label - 1]);
    put("LBLFLG", on_off[state - 1]);
    APMAIN("QUAV+LABL");
}

} // namespace quav
