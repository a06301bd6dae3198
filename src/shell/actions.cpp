/*
 * Runs the program's actions by name. APMAIN looks the name up in a fixed table and calls the
 * routine of that row, with the windows swapped before and after when the action draws. A routine
 * set beforehand can take all names instead, and then the table is not used. The name list given
 * to the lookup is made from the table, so a position found in one is valid in the other.
 */
#include "shell/actions.h"

#include "capacity/assemblies/changes.h"
#include "capacity/assemblies/creation.h"
#include "capacity/assemblies/deletions.h"
#include "capacity/loads/loads.h"
#include "capacity/transfer/outdated.h"
#include "codecheck/options.h"
#include "codecheck/run.h"
#include "command/alternatives.h"
#include "display/devices.h"
#include "display/meshpicture.h"
#include "display/picking.h"
#include "display/pictures.h"
#include "display/planes.h"
#include "display/plotfiles.h"
#include "display/polygons.h"
#include "display/scope.h"
#include "display/view.h"
#include "display/window.h"
#include "femodel/elements.h"
#include "femodel/resultsfile.h"
#include "model/materials.h"
#include "model/resultcases.h"
#include "model/sections/sections.h"
#include "model/selections.h"
#include "reports/print.h"
#include "resultfile/records/opening.h"
#include "services/output/messages.h"
#include "shell/initialisation.h"

#include <string>
#include <vector>

namespace quav {

namespace {

// `run` is a plain function pointer, so a lambda in the table may not capture anything; fixed
// arguments such as a mode word are written into its body.
struct Action {
    const char* name;
    void (*run)();
    bool draws = false; ///< the picture window shows the graph meanwhile
};
// Lets a table row say `draws` instead of a bare true; rows without it keep the member's default,
// false.
constexpr bool draws = true;

// Compares the count of openings before and after UTVQNF, so the note on outdated loads comes only
// if the count changed during the call. Without a change there is no warning.
void take_results_file(TextIn mode) {
    const int openings = results_file_openings();
    UTVQNF(mode);
    if (results_file_openings() != openings) warn(note_of_outdated_loads());
}

// The order of rows is free, as names() follows it, but a row's name must fit in 40 characters or
// it is cut in that list.
constexpr Action table[] = {
    {"MIRT+OPEN+VQN", [] { take_results_file("OPEN"); }},
    {"MIRT+PICK+NDC", PCKPNT, draws},
    {"QUAV+INIT", QVINIT},
    {"QUAV+PICK+NOD", PCKNOD, draws},
    {"QUAV+DISP+MESH", [] { DSPMAI(Picture::mesh); }, draws},
    {"QUAV+VIEW+ZOOM", VIEZOM, draws},
    {"QUAV+VIEW+ROTA", VIEROT, draws},
    {"QUAV+EXIT",
     [] {
         CLSPLO();
         close_results_file(1);
         DBCLOS();
     }},
    {"QUAV+SCOPE+MODF", TAGSET, draws},
    {"QUAV+SCOPE+CONF", TAGSHO, draws},
    {"MIRT+SET+DIS", SETDSP},
    {"QUAV+DISP+OFF", [] { DSPFLG(0); }},
    {"QUAV+DISP+ON", [] { DSPFLG(1); }},
    {"QUAV+SCOPE+SAVE", SAVSCP},
    {"QUAV+DISP+CMA", [] { DSPMAI(Picture::capacity_models); }, draws},
    {"QUAV+DEL+CCR", [] { UTDELE("CCR"); }},
    {"QUAV+NOD+EXT+INT", NODINT},
    {"QUAV+CALC+NOD+PLAN", PLN3ND},
    {"QUAV+HIDD+OFF", [] { HIDFLG(0); }},
    {"QUAV+HIDD+ON", [] { HIDFLG(1); }},
    {"QUAV+PLOT", plot_last_picture, draws},
    {"QUAV+CREA+CMA+PH1", [] { CRECMA("PHASE1"); }},
    {"QUAV+CREA+CMA+PH2", [] { CRECMA("PHASE2"); }},
    {"QUAV+CREA+CMA+PH3", [] { CRECMA("PHASE3"); }},
    {"QUAV+DISP+CURR", [] { DSPMAI(Picture::none); }, draws},
    {"QUAV+CREA+CML", [] { CRECML("CREATE"); }},
    {"QUAV+PRNT+SCOPE", [] { UTPRNT("SCOPE"); }},
    {"QUAV+PRNT+RESUL", [] { UTPRNT("RESUL"); }},
    {"QUAV+PRNT+SUPER", [] { UTPRNT("SUPER"); }},
    {"QUAV+DISP+CML", [] { DSPMAI(Picture::load); }, draws},
    {"MIRT+DEF", UTDFNE},
    {"MIRT+SET+PLO", [] { SETPLO("PLOT"); }},
    {"QUAV+PRNT+SECT", [] { UTPRNT("SECT"); }},
    {"MIRT+CREA+SECT", [] { UTSECT("CREATE"); }},
    {"QUAV+SLCT", SLCMAI},
    {"QUAV+LABL", LBLSET, draws},
    {"QUAV+READ+CML", [] { CRECML("READ"); }},
    {"QUAV+WRITE+CML", [] { CRECML("WRITE"); }},
    {"QUAV+READ+RES", [] { CRERES("READ"); }},
    {"QUAV+CREA+RES", [] { CRERES("CREATE"); }},
    {"QUAV+DEL+CMA", [] { UTDELE("CMA"); }},
    {"MIRT+CREA+MAT", [] { CREMTR("CREATE"); }},
    {"QUAV+PRNT+MAT", [] { UTPRNT("MAT"); }},
    {"MIRT+SET+PRT", [] { SETPLO("PRINT"); }},
    {"QUAV+PRNT+CM", [] { UTPRNT("CM"); }},
    {"QUAV+RUN+CODECHECK", RUNCCK},
    {"QUAV+PRNT+CML", [] { UTPRNT("CML"); }},
    {"QUAV+PRNT+CCR", [] { UTPRNT("CCR"); }},
    {"QUAV+CHNG+BCM", CHGBCM},
    {"QUAV+PRNT+SLCT", [] { UTPRNT("SLCT"); }},
    {"QUAV+CHNG+RES", [] { CRERES("CHANGE"); }},
    {"QUAV+GET+CODE", GETCOD},
    {"QUAV+DISP+CCR", [] { DSPMAI(Picture::check_results); }, draws},
    {"MIRT+CHNG+VQN", [] { take_results_file("CHANGE"); }},
    {"QUAV+PRNT+NOM", [] { UTPRNT("NOMEN"); }},
    {"QUAV+PRNT+CMA", [] { UTPRNT("CMA"); }},
    {"QUAV+PRNT+DEF", [] { UTPRNT("DEFIN"); }},
    {"MIRT+READ+SECT", [] { UTSECT("READ"); }},
    {"QUAV+CHNG+MAT", CHGMTR},
};

// Empty at first, which means that APMAIN uses the table.
std::function<void(TextIn)> stand_in;

// Entry i is the name of table[i]; APMAIN relies on this to turn a position into a row. The list
// is built at the first call and kept, which is enough because the table is constant.
const std::vector<Text<40>>& names() {
    static const std::vector<Text<40>> list = [] {
        std::vector<Text<40>> texts;
        for (const Action& action : table) texts.emplace_back(action.name);
        return texts;
    }();
    return list;
}

} // namespace

// Replaces any earlier routine; handing over an empty function brings the table back into use.
void stand_in_for_actions(std::function<void(TextIn name)> routine) {
    stand_in = std::move(routine);
}

void APMAIN(TextIn name) {
    // Comes before the lookup, so the routine also gets names that the table does not have, and no
    // windows are swapped around it.
    if (stand_in) return stand_in(name);
    const int chosen = MATALT(name, names(), static_cast<int>(names().size()));
    // The result has three cases: negative is reported as a programming error, 0 as a feature not
    // implemented, and a positive one is a position counted from 1. The first two must return
    // before the table is indexed.
    if (chosen < 0) {
        // The name is padded or cut to 40 characters and not trimmed, so the message shows blanks
        // after a short name.
        tell_lines(2, {"Mirto-QUAVERTON; " + std::string(Text<40>(name).view()) + ", Programming error",
                       "Main callback routine APMAIN in error."});
        return;
    }
    if (chosen == 0)
        return tell(2, "MIRTO-QUAVERTON; " + std::string(Text<40>(name).view()) + ", Feature is not implemented.");
    // Positions count from 1 and the array from 0: position 1 is table[0].
    const Action& action = table[chosen - 1];
    // Declared outside both conditions because the swap before the action and the one after it are
    // handed the same variable.
    bool picture_window = false;
    if (action.draws) PGSWAP("SWAP-TO-GRAPH", picture_window);
    action.run();
    if (action.draws) PGSWAP("SWAP-TO-PICT", picture_window);
}

} // namespace quav
