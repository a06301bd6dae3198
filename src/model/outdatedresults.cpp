/*
 * Deletes result records by model and resultcase, where "ALL" widens either one. delete_results
 * picks the way through a single table, and delete_outdated_results repeats it for the table of
 * each design code.
 */
#include "model/outdatedresults.h"

#include "database/names.h"
#include "model/designcodes.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"

namespace quav {

bool delete_results(TextIn table_name, TextIn model, TextIn resultcase) {
    if (records_in(table_name) == 0) return false;
    static NamedField models("BCM.NAME");
    NamedField results(table_name.str() + ".BCM");
    const int table = results.table();
    const auto delete_pair = [&](TextIn of_model) {
        int record = -1;
        FNDPAR(table_name, of_model, resultcase, record);
        if (record != -1) DEDREC(table, record);
        return record != -1;
    };
    if (model == "ALL" && resultcase == "ALL") {
        for (const int record : results.records()) DEDREC(table, record);
    } else if (model == "ALL") {
        // Pairs are looked up from the names in BCM.NAME, so this must run while the models'
        // records still exist; results of a model already removed would be missed.
        for (const int record : models.records()) delete_pair(models.text<16>(record));
    } else if (resultcase == "ALL") {
        // Searches afresh after each deletion until no record of the model is left.
        for (int record = results.find(model); record != -1; record = results.find(model)) DEDREC(table, record);
    } else if (!delete_pair(model)) {
        return false;
    }
    return true;
}

bool delete_outdated_results(TextIn model, TextIn resultcase) {
    bool deleted = false;
    // Goes on after a success, since every code's table has to be cleared.
    for (const DesignCode& code : design_codes())
        if (delete_results(code.results, model, resultcase)) deleted = true;
    return deleted;
}

} // namespace quav
