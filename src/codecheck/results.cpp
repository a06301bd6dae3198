/*
 * On construction, finds the numbers of a results table and its fields by joining each suffix,
 * such as ".CCT", to the table's name.
 */
#include "codecheck/results.h"

#include "model/tables/fields.h"

namespace quav {

ResultTable::ResultTable(TextIn table) : name(table) {
    const auto number = [&](const char* field) {
        NamedField named(name.str() + field);
        IDTAB = named.table();
        return named.number();
    };
    CCT = number(".CCT"), RSK = number(".RSK"), RCK = number(".RCK"), RRK = number(".RRK");
    KID = number(".KID"), PHS = number(".PHS"), REA = number(".REA"), CHR = number(".CHR");
}

} // namespace quav
