#include "model/newdatabase.h"

#include "database/directories.h"
#include "database/names.h"
#include "database/sets.h"
#include "database/values.h"
#include "model/settings/defaults.h"
#include "model/tables/dictionary.h"
#include "model/tables/tables.h"
#include "services/run/program.h"

namespace quav {
namespace {

constexpr int most_words = 268435456; // all that a directory may have: pages come in as they are used

struct Step {
    const char* routine;
    void (*run)(int unit, int& status);
};

constexpr Step steps[] = {
    {"DSDIRO",
     [](int unit, int& status) {
         DSDIRO(unit, model_directory, 55, 0, 51, program.name, 96, 288, most_words, status);
     }},
    {"DEDIDT", [](int, int& status) { DEDIDT(status); }},
    {"DEDYDT", [](int, int& status) { DEDYDT(status); }},
    {"DEDADM",
     [](int, int& status) {
         DMDEFT("INIT");
         D1BDEF("INIT");
         DEDADM(status);
     }},
    {"QVDTAB", [](int, int& status) { QVDTAB(status); }},
    {"DSDIRU", [](int unit, int& status) { DSDIRU(unit, model_directory, 0, " ", status); }},
    {"DEDCID", [](int, int& status) { DEDCID(status); }},
    {"DECADM",
     [](int, int& status) {
         DECADM(21, program.name, program.version, model_database_version, "      <QUAVERTON development database>",
                status);
     }},
    {"QVCCCT", [](int, int& status) { QVCCCT(status); }},
    {"QVCMAS", [](int, int& status) { QVCMAS(status); }},
};

} // namespace

const char* fill_new_database(int unit, int& status) {
    for (const Step& step : steps) {
        step.run(unit, status);
        if (status != 0) return step.routine;
    }
    return "";
}

} // namespace quav
