/*
 * Gives access to the fields of database records by name. Reading and writing go through
 * resolved(), which turns the name into table and field numbers and keeps them while the same
 * database is open. The kind found there then decides the route: the DEDY routines for dynamic
 * fields, the DS routines for the others. Lists are read in two steps, first their length from
 * held(), then the values.
 */
#include "model/tables/fields.h"

#include "database/names.h"
#include "database/records.h"
#include "database/values.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"

#include <algorithm>

namespace quav {
namespace {

int size_of(auto values) {
    return static_cast<int>(values.size());
}

} // namespace

NamedField& NamedField::resolved() {
    int unit = 0;
    int directory = 0;
    DSDSTP(unit, directory);
    // A number of 0 means that the name was never looked up. Unit and directory tell which
    // database is open, so numbers from an earlier one are not used in the next.
    if (number_ != 0 && unit == unit_ && directory == directory_) return *this;
    int status = 0;
    DENMID(name_, table_, number_, dynamic_kind_, status);
    if (status != 0) {
        MSGPUT("The database has no field of the name");
        MSGAPP(1, name_);
        MSGSYS("DENMID");
    }
    unit_ = unit;
    directory_ = directory;
    return *this;
}

int NamedField::held(int record) {
    resolved();
    int count = 0;
    if (dynamic_kind_ > 0) {
        DEDYNV(table_, record, number_, count);
    } else {
        const Lengths lengths = lengths_in(record);
        count = lengths.used < 0 ? lengths.room : lengths.used; // nothing was stored yet: the new list as it was made
    }
    // A negative count would become a huge size when the callers make their vectors from it.
    return std::max(count, 0);
}

NamedField::Lengths NamedField::lengths_in(int record) {
    Lengths lengths;
    int text_used = 0;
    DSFLDL(table_, record, number_, lengths.room, lengths.used, lengths.characters, text_used);
    return lengths;
}

int NamedField::integer(int record) {
    resolved();
    int value = 0;
    DSXI(JGET, table_, record, number_, value);
    return value;
}

float NamedField::real(int record) {
    resolved();
    float value = 0;
    DSXR(JGET, table_, record, number_, value);
    return value;
}

void NamedField::get_text(int record, TextOut value) {
    resolved();
    DSXC(JGET, table_, record, number_, value, value.length());
}

std::vector<int> NamedField::integers(int record) {
    std::vector<int> values(static_cast<std::size_t>(held(record)));
    int n = size_of(std::span(values));
    if (dynamic_kind_ > 0) {
        // An empty dynamic field gives an empty vector without a call to the database.
        if (n > 0) DEDYIA(JGET, table_, record, number_, 1, n, values);
    } else {
        DSXIA(JGET, table_, record, number_, values, n, n);
    }
    return values;
}

std::vector<float> NamedField::reals(int record) {
    std::vector<float> values(static_cast<std::size_t>(held(record)));
    int n = size_of(std::span(values));
    if (dynamic_kind_ > 0) {
        if (n > 0) DEDYAR(JGET, table_, record, number_, 1, n, values);
    } else {
        DSXRA(JGET, table_, record, number_, values, n, n);
    }
    return values;
}

// The numbers are not resolved here: texts() calls held() first, which does it. Another caller
// would have to do the same.
void NamedField::get_texts(int record, TextsOut values) {
    int n = size_of(values);
    if (n == 0) return;
    if (dynamic_kind_ > 0)
        DEDYAC(JGET, table_, record, number_, 1, n, values);
    else
        DSXCA(JGET, table_, record, number_, values, n, n, values.length());
}

void NamedField::put(int record, int value) {
    resolved();
    DSXI(JPUT, table_, record, number_, value);
}

void NamedField::put(int record, float value) {
    resolved();
    DSXR(JPUT, table_, record, number_, value);
}

void NamedField::put(int record, TextIn value) {
    resolved();
    // An empty text is written as one blank, so that the length handed on is not 0 and the old
    // text is overwritten.
    const TextIn text = value.length() > 0 ? value : TextIn(" ");
    DSXC(JPUT, table_, record, number_, text, std::min(text.length(), lengths_in(record).characters));
}

void NamedField::put(int record, std::span<const int> values) {
    resolved();
    // A dynamic field takes the whole list, whatever its length was before.
    if (dynamic_kind_ > 0) return DEDYIA(JREPL, table_, record, number_, 1, size_of(values), values);
    // Any other field keeps the room it has: of five values for an array of three, the first three
    // are stored. An empty list writes nothing.
    const int n = std::min(size_of(values), lengths_in(record).room);
    if (n > 0) DSXIA(JPUT, table_, record, number_, values, n, n);
}

void NamedField::put(int record, std::span<const float> values) {
    resolved();
    if (dynamic_kind_ > 0) return DEDYAR(JREPL, table_, record, number_, 1, size_of(values), values);
    const int n = std::min(size_of(values), lengths_in(record).room);
    if (n > 0) DSXRA(JPUT, table_, record, number_, values, n, n);
}

void NamedField::put(int record, TextsIn values) {
    resolved();
    if (dynamic_kind_ > 0) return DEDYAC(JREPL, table_, record, number_, 1, size_of(values), values);
    const Lengths lengths = lengths_in(record);
    const int n = std::min(size_of(values), lengths.room);
    // Two limits hold here, the number of texts and the characters of each; what goes beyond
    // either is cut off.
    if (n > 0) DSXCA(JPUT, table_, record, number_, values, n, n, std::min(values.length(), lengths.characters));
}

// For dynamic fields only: unlike put(), it goes to the dynamic routine without asking for the
// kind.
void NamedField::add(int record, std::span<const int> values) {
    resolved();
    DEDYIA(JAPPND, table_, record, number_, 0, size_of(values), values);
}

void NamedField::add(int record, std::span<const float> values) {
    resolved();
    DEDYAR(JAPPND, table_, record, number_, 0, size_of(values), values);
}

// The name itself goes to the search, so resolved() is not needed. A failed search gives -1
// whatever was left in the record number.
int NamedField::find(TextIn key) {
    int table = 0;
    int record = -1;
    int status = 0;
    DEFNDK(name_, key, table, record, status);
    return status == 0 ? record : -1;
}

std::vector<int> NamedField::records() {
    std::vector<int> all;
    int record = -1;
    // The number -1 both starts the walk and ends it. All numbers are collected before the caller
    // gets them, so deleting a record cannot break the walk.
    for (DSADAD(table(), next_record, record); record != -1; DSADAD(table(), next_record, record))
        all.push_back(record);
    return all;
}

bool stored_whole(NamedField& key, int record, TextIn name) {
    // Only a full database counts as failure. The record number merely tells whether there is a
    // part of a record to delete.
    if (!database_full()) return true;
    if (record != -1) DEDREC(key.table(), record);
    tell(2, {"ERROR: The database is full.", name, "is not kept."});
    return false;
}

int records_in(TextIn table) {
    int number = 0, field = 0, dynamic_kind = 0, status = 0, count = 0;
    DENMID(table, number, field, dynamic_kind, status);
    // For an unknown table the count stays 0 and the run goes on, unlike in NamedField.
    if (status == 0) DSNREC(number, count);
    return count;
}

} // namespace quav
