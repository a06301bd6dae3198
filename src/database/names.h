#pragma once
#include "database/fields.h"
#include "services/text/text.h"

#include <functional>
#include <span>

// Tables and fields by name ("BCM", "BCM.NAME"), and what is built on it: records found, made, walked and deleted by
// name. The names stand in a table of the database, entered when it is created. The administration record says which
// application wrote the database.

namespace quav {

/// Finds a name of up to 16 characters. A table has IDFLD -1. IDDYN is the kind of a dynamic field, else -1 (0 for a
/// table). ISTAT -1: there is no such name, and the outputs are unchanged.
void DENMID(TextIn NAME, int& IDTAB, int& IDFLD, int& IDDYN, int& ISTAT);

/// Number of records in a table.
void DSNREC(int IDTAB, int& NREC);

/// Unit and number of the current directory, 0 and 0 without one. Who keeps numbers from DENMID asks again when the
/// directory is another one.
void DSDSTP(int& DBUNI, int& IDDIR);

/// Finds a record by a text key, named by its field. ISTAT -1: no such record, or no such key.
void DEFNDK(TextIn KEYNAM, TextIn KEY, int& IDTAB, int& IAREC, int& ISTAT);

/// Walks through the records with one key: INDEX is 1 for the first and moves on; IAREC is -1 after the last.
void DENXTK(TextIn KEYNAM, TextIn KEY, int& IDTAB, int& INDEX, int& IAREC);

/// Finds a record by a text key (ISTAT 1) or creates it (0); -1: an error.
void DEFOCR(TextIn KEYNAM, TextIn KEY, int& IAREC, int& ISTAT);

/// Finds a record by a key of any kind and returns it, -1 if there is none. ISTAT 0 found, 1 not found, 2 no such name.
/// @param MODE  0: the text CKEY; 1: the integer IKEY; 2 or more: so many integers IKEY, and CKEY "FORWARD" or
///              "REVERSE" for a two-way key
int DEFNDR(TextIn KEYNAM, int MODE, std::span<const int> IKEY, TextIn CKEY, int& ISTAT);
int DEFNDR(TextIn KEYNAM, int MODE, int IKEY, TextIn CKEY, int& ISTAT);

/// What DEITER calls: with phase 1 before the walk, 2 for each record, 3 after the walk. ISTAT -1 in phase 1 or 2 ends
/// the walk. Who deletes the record sets IAREC to -1; the walk then goes on from the first one.
using RecordRoutine = std::function<void(int IPHASE, int IDTAB, int& IAREC, int& ISTAT)>;

/// Walks through all records of a table.
/// @param IDFLD   JNONE for the order of creation, or a key for its order
/// @param IPOSKY  '#' or '$' for a two-way key, otherwise JNONE
/// @param IORDER  11 from the first record, 12 from the last
/// @param ISTAT   -1 when ROUTIN ended the walk
void DEITER(int IDTAB, int IDFLD, int IPOSKY, int IORDER, const RecordRoutine& ROUTIN, int& ISTAT);

/// Stores a value into an integer field of every record.
void DESETI(int IDTAB, int IDFLD, int IVALUE);

/// New record whose dynamic fields are ready and empty.
void DENREC(int IDTAB, int& IAREC, int& ISTAT);
/// Deletes a record together with the values of its dynamic fields.
void DEDREC(int IDTAB, int IAREC);

/// The dictionary's record of a table's first field, -1 if there is none.
void DEIDFT(int IDTAB, int& IAREC);

/// The dictionary of a new database: DEDIDT defines its table, before all others; DEDCID enters all names, after the
/// last definition. DEGIDT finds the dictionary of an old one.
void DEDIDT(int& ISTAT);
void DEDCID(int& ISTAT);
void DEGIDT(int& ISTAT);

/// Defines the administration table.
void DEDADM(int& ISTAT);
/// Creates (MODE 21) or reads (2) the administration record: application, its version, version of the data, title.
/// ISTAT -1 no such table, -2 there is a record already, -3 there is none, -4 another mode.
void DECADM(int MODE, TextByMode APN, TextByMode APV, ByMode<int> IDBV, TextByMode TTL, int& ISTAT);

} // namespace quav
