/*
 * Builds the contents of a new database file in a fixed order: DSDIRO is called first, then the
 * routines in `steps` one after another. The first nonzero status ends the work, and the name of
 * the routine that set it is returned. What earlier steps did is not undone here.
 */
#include "model/newdatabase.h"

#include "database/directories.h"
#include "database/names.h"
#include "database/sets.h"
#include "database/values.h"
#include "model/settings/defaults.h"
#include "model/tables/tables.h"
#include "services/run/program.h"

namespace quav {
namespace {

using Checks = std::span<const CheckResults>;

struct Step {
    const char* routine;
    void (*run)(int unit, Checks checks, int& status);
};

// The table order is the order of execution, and each name is what the caller gets when that step
// fails. QVDTAB reports no status, so its step leaves the 0 from before and cannot stop the loop.
constexpr Step steps[] = {
    {"DEDIDT", [](int, Checks, int& status) { DEDIDT(status); }},
    {"DEDYDT", [](int, Checks, int& status) { DEDYDT(status); }},
    {"DEDADM",
     [](int, Checks, int& status) {
         DMDEFT("INIT");
         D1BDEF("INIT");
         DEDADM(status);
     }},
    {"QVDTAB", [](int, Checks, int&) { QVDTAB(); }},
    {"DSDIRU", [](int unit, Checks, int& status) { DSDIRU(unit, model_directory, 0, " ", status); }},
    {"DEDCID", [](int, Checks, int& status) { DEDCID(status); }},
    {"DECADM",
     [](int, Checks, int& status) {
         DECADM(21, program.name, program.version, model_database_version, "      <QUAVERTON development database>",
                status);
     }},
    {"QVCCCT", [](int, Checks checks, int& status) { QVCCCT(checks, status); }},
    {"QVCMAS", [](int, Checks, int& status) { QVCMAS(status); }},
};

} // namespace

const char* fill_new_database(int unit, Checks checks, int& status, int room) {
    DSDIRO(unit, model_directory, 55, 0, 51, program.name, 96, 288, room, status);
    if (status != 0) return "DSDIRO";
    for (const Step& step : steps) {
        step.run(unit, checks, status);
        if (status != 0) return step.routine;
    }
    // Reached only with status 0.
    return "";
}

} // namespace quav
