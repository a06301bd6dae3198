/*
 * Lists of numbers and texts are kept outside their owner's record, in a chain of VAR records that
 * a six-word description in the owner's field leads to. A call reads that description through
 * Owner, compares its kind, then walks or extends the chain, and writes the description back when
 * the chain has grown or gone. Numbers pass through access, append and each_part; texts through
 * the matching functions that work record by record. DEDYDT must have defined VAR, and DEDYIF must
 * have written a first description, before a list can be used. The numbers of VAR and its fields
 * are looked up once by var() and shared by all of these.
 */
#include "database/values.h"

#include "database/names.h"
#include "database/owntables.h"
#include "database/records.h"
#include "database/tables.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <span>
#include <string>

// A list's values stand in records of the table VAR, chained by VAR.POINT: numbers in blocks of up to 5000, texts one a
// record. The owner's field describes the list in six words:
//
//     +------+-----------------+--------------+-------------------+---------------+----------------+
//     | kind | first record    | table number | VAR.INT, VAR.REA, | values in the | last record    |
//     |      | of VAR, or -1   | of VAR       | VAR.DBL or VAR.CHR| list          | of VAR, or -1  |
//     +------+-----------------+--------------+-------------------+---------------+----------------+

namespace quav {
namespace {

// 12000 numbers stored in one call take three records, of 5000, 5000 and 2000 values.
constexpr int block_values = 5000;
// Stands both for an empty list and for the end of a chain.
constexpr int none = -1;

/// What the owner's field holds, word for word.
struct Description {
    int kind;
    int first; ///< record of VAR, -1 when the list is empty
    int table;
    int field;
    int count; ///< values in the list
    // Lets an append link its new record without walking the chain.
    int last;
};
// read and write move exactly six words, so a member more or less would no longer match the field
// in the file.
static_assert(sizeof(Description) == 6 * sizeof(int));

void refuse(TextIn text) {
    MSGPUT(text);
    MSGUSE(2);
}

// The place of a list's description. What read returns is a copy: changes to it count for nothing
// until write puts all six words back.
struct Owner {
    int IDTAB;
    int IAREC;
    int IDFLD;

    Description read() const {
        std::array<int, 6> words{};
        int count = 0;
        DSXIA(JGET, IDTAB, IAREC, IDFLD, words, 6, count);
        Description list{words[0], words[1], words[2], words[3], words[4], words[5]};
        // Every value takes at least one word of the directory, so a count above its used words
        // cannot be true.
        if (list.count < 0 || list.count > directory().control().next_word) {
            refuse("ERROR: REQUESTED LENGTH OF DATA IS TOO BIG"); // the file is damaged; the list is lost
            // Just the copy is emptied, and its kind, table and field stay, so the caller's check
            // of the kind works as usual and the list can be filled again.
            list.first = list.last = none;
            list.count = 0;
        }
        return list;
    }
    void write(const Description& list) const {
        DSXIA(JPUT, IDTAB, IAREC, IDFLD, {list.kind, list.first, list.table, list.field, list.count, list.last}, 6, 6);
    }
};

const auto& var() {
    auto& values = own_tables().values;
    // The table number doubles as the sign that the lookup was done: each find fills it along with
    // its field, and while it is 0 all five names are looked up.
    if (values.table == 0) {
        const auto find = [&](TextIn name, int& field) {
            int kind = 0;
            int status = 0;
            DENMID(name, values.table, field, kind, status);
            if (status != 0) MSGSYS("DEDYIA");
        };
        find("VAR.POINT", values.next);
        find("VAR.INT", values.integers);
        find("VAR.REA", values.reals);
        find("VAR.DBL", values.doubles);
        find("VAR.CHR", values.characters);
    }
    return values;
}

/// The block behind an address, -1 when the address leads to none: a list in a damaged file may end anywhere.
int block_at(int IAREC) {
    Directory& current = directory();
    // The address may be any number from a damaged file, so it is tested before the words behind
    // it are read.
    if (!current.holds(IAREC)) return none;
    const std::int32_t* const words = current.word(word_of(IAREC));
    // A free block carries its address negated and fails the first comparison; a record of another
    // table fails the second.
    return words[own_address] == IAREC && words[block_table] == var().table ? IAREC : none;
}

// The link is checked when it is read, not when it is written, so a bad one ends the walk here.
int block_after(int IAREC) {
    int next = none;
    DSXI(JGET, var().table, IAREC, var().next, next);
    return block_at(next);
}

void link(int IAREC, int next) {
    DSXI(JPUT, var().table, IAREC, var().next, next);
}

/// New block for so many values of one kind; -1 when there is no room, which is told.
int new_block(int field, int length) {
    const auto& fields = var();
    // Each of the four value fields gets a length, and all but the wanted one get 0: for 2000
    // integers the lengths are 2000, 0, 0, 0.
    const std::array all{fields.integers, fields.reals, fields.doubles, fields.characters};
    std::array<int, 4> lengths{};
    std::ranges::transform(all, lengths.begin(), [&](int each) { return each == field ? length : 0; });
    int IAREC = none;
    int ISTAT = 0;
    // Asked before DSRECV, whose failure may change the answer. If the database was full already,
    // the caller just gets -1 without another message.
    const bool told = database_full();
    DSRECV(fields.table, 4, lengths, all, IAREC, ISTAT);
    if (ISTAT != 0) {
        if (!told) refuse("ERROR: from DSRECV");
        return none;
    }
    // The new record ends its chain until append_block links another one behind it.
    link(IAREC, none);
    return IAREC;
}

void delete_blocks(int IAREC) {
    while (IAREC != none) {
        // The link has to be read first, as it goes with the record.
        const int next = block_after(IAREC);
        DSRECD(var().table, IAREC);
        // Checked again after the deletion: a link from the record to itself still passed in
        // block_after, but leads to nothing now.
        IAREC = block_at(next);
    }
}

// Changes the chain and the caller's copy of the description; the caller must still write that
// copy to the owner. The record may also be the head of a longer chain, but then the caller has to
// set the last record itself.
void append_block(Description& list, int IAREC, int values) {
    if (list.first == none)
        list.first = IAREC;
    else
        link(list.last, IAREC);
    list.last = IAREC;
    list.count += values;
}

/// Numbers of a type, with what the database has for them.
template <typename T>
struct NumberKind;
// The kind expected in the description, the VAR field for the values and the texts for messages,
// so that the templates below need no cases of their own.
template <>
struct NumberKind<int> {
    static constexpr int kind = kind::integer_dynamic;
    static constexpr const char* routine = "DEDYIA";
    static constexpr const char* wrong_kind = "ERROR: DEDYIA can only access integer fields";
    static int field() { return var().integers; }
    // Fills a whole block: its field was made with just this length by new_block.
    static void store(int IAREC, std::span<const int> values) {
        const int count = static_cast<int>(values.size());
        DSXIA(JPUT, var().table, IAREC, field(), values, count, count);
    }
};
template <>
struct NumberKind<float> {
    static constexpr int kind = kind::real_dynamic;
    static constexpr const char* routine = "DEDYAR";
    static constexpr const char* wrong_kind = "ERROR: DEDYAR can only access REAL fields";
    static int field() { return var().reals; }
    static void store(int IAREC, std::span<const float> values) {
        const int count = static_cast<int>(values.size());
        DSXRA(JPUT, var().table, IAREC, field(), values, count, count);
    }
};

// Cuts the values into blocks and always begins a new one, even if the last block of the list is
// short: one value added to 12000 makes a fourth record.
template <typename T>
void append(const Owner& owner, Description list, std::span<const T> values) {
    while (!values.empty()) {
        const std::size_t length = std::min<std::size_t>(values.size(), block_values);
        const int IAREC = new_block(NumberKind<T>::field(), static_cast<int>(length));
        if (IAREC == none) return;
        NumberKind<T>::store(IAREC, values.first(length));
        append_block(list, IAREC, static_cast<int>(length));
        // Written after every block, when its values and link are in place. If the third of three
        // blocks finds no room, the list properly holds the first 10000 values.
        owner.write(list);
        values = values.subspan(length);
    }
}

/// Calls `use` with the words of the list's values from IPOS on, block by block, until so many were used. Returns how
/// many there were.
template <typename T, typename Use>
int each_part(const Description& list, int IPOS, int count, Use use) {
    int done = 0;
    // Values still to be passed over. With IPOS 4999 and a count of 3 it is 4998, so the first
    // block gives its last two values and the second block its first one.
    int skip = IPOS - 1;
    for (int IAREC = block_at(list.first); IAREC != none && done < count; IAREC = block_after(IAREC)) {
        int room = 0;
        int used = 0;
        int ignored = 0;
        DSFLDL(var().table, IAREC, NumberKind<T>::field(), room, used, ignored, ignored);
        // Past this point each round takes at least one value off the skip or off the count, so
        // even a chain that leads back to itself comes to an end.
        if (used < 1) break;
        if (skip >= used) {
            skip -= used;
            continue;
        }
        const int length = std::min(used - skip, count - done);
        // These words lie in the directory itself, so a caller may copy out of them or write into
        // them.
        const std::span<std::int32_t> words = DSFLDA(var().table, IAREC, NumberKind<T>::field());
        use(IAREC, words.subspan(static_cast<std::size_t>(skip), static_cast<std::size_t>(length)), done);
        done += length;
        skip = 0;
    }
    return done;
}

constexpr const char* beyond_end = "ERROR: JPUT, Storing beyond the allocated area";
constexpr const char* wrong_start = "ERROR: JPUT, Creating a new record with wrong IPOS";

/// Values that a fetch asks for.
struct Range {
    int first;
    int count;

    // In a list of 12000, IPOS 0 asks for all from the first on, and IPOS 11999 with N 0 for two.
    // With IPOS 12001 the count is 0, and beyond that negative, which fetches nothing.
    Range(const Description& list, int IPOS, int N) : first(std::max(IPOS, 1)), count(N) {
        if (IPOS == 0)
            count = list.count;
        else if (N == 0)
            count = list.count - IPOS + 1;
    }
};

template <typename T>
int fetch(const Description& list, int IPOS, int N, std::span<T> values) {
    const Range wanted(list, IPOS, N);
    // Limited by the whole list, not by what follows IPOS: 15000 values from position 1 of 12000
    // are cut silently, but 5 from position 12000 of 12001 give two values and a message.
    const int most = std::min(wanted.count, list.count);
    const int done = each_part<T>(list, wanted.first, most, [&](int, std::span<std::int32_t> words, int at) {
        // Compares each part with the room left in the caller's array before it is copied.
        if (words.size() > values.size() - static_cast<std::size_t>(at)) MSGSYS(NumberKind<T>::routine);
        std::memcpy(values.data() + at, words.data(), words.size_bytes());
    });
    if (done < most) refuse("ERROR: REQUESTED LENGTH OF DATA IS TOO BIG");
    return done;
}

template <typename T>
void store(const Description& list, int IPOS, std::span<const T> values) {
    const int count = static_cast<int>(values.size());
    // Tested before anything is written, so a refused call changes nothing. Two values at position
    // 12001 of 12001 fail, as 12000 is more than 11999. Subtracting the count avoids a sum that
    // could overflow.
    if (IPOS < 1 || IPOS - 1 > list.count - count) return refuse(beyond_end);
    const int done = each_part<T>(list, IPOS, count, [&](int IAREC, std::span<std::int32_t> words, int at) {
        std::memcpy(words.data(), values.data() + at, words.size_bytes());
        // The words were written directly, not through a DSX routine, so the directory has to be
        // told that the block differs from the file.
        directory().changed(IAREC);
    });
    // The chain was shorter than the description says; the values before the break have been
    // stored.
    if (done < count) refuse("ERROR: REQUESTED LENGTH OF DATA IS TOO BIG");
}

// With another mode a call returns without effect and without a message.
bool is_mode(int MODE) {
    return MODE == JPUT || MODE == JGET || MODE == JREPL || MODE == JAPPND;
}

template <typename T>
void access(int MODE, const Owner& owner, int IPOS, ByMode<int>& N, const ArrayByMode<T>& values) {
    if (!is_mode(MODE)) return;
    Description list = owner.read();
    // Comes before any change, so that a replacement with the wrong routine cannot empty the list.
    if (list.kind != NumberKind<T>::kind) return refuse(NumberKind<T>::wrong_kind);
    if (MODE == JGET) return N.set(fetch(list, IPOS, N.get(), values.out()));

    // A negative N counts as 0: JREPL then just empties the list, and JAPPND leaves it as it is.
    const std::size_t count = static_cast<std::size_t>(std::max(N.get(), 0));
    if (count > values.get().size()) MSGSYS(NumberKind<T>::routine);
    const std::span<const T> given = values.get().first(count);
    // The first record decides what JPUT means: with one, existing values are overwritten within
    // the count; without one, a new list is made, which has to begin at 1.
    if (MODE == JPUT && list.first != none) return store(list, IPOS, given);
    if (MODE == JPUT && IPOS != 1) return refuse(wrong_start);
    if (MODE == JREPL) {
        DEDYRL(owner.IDTAB, owner.IAREC, owner.IDFLD);
        // The copy from before still names the deleted records; appending to it would link to a
        // block that is gone.
        list = owner.read();
    }
    append(owner, list, given);
}

/// Calls `use` with each text's record and length from IPOS on, until so many were used or it returns false. Returns
/// how many there were.
template <typename Use>
int each_text(const Description& list, int IPOS, int count, Use use) {
    int position = 1;
    int done = 0;
    int IAREC = block_at(list.first);
    // One record holds one text, so positions are counted in records. The limit by the list's
    // count ends the walk in a chain that runs in a circle.
    for (; IAREC != none && position < IPOS && position < list.count; ++position) IAREC = block_after(IAREC);
    for (; done < count; ++done) {
        if (IAREC == none) {
            refuse("ERROR: REQUESTED LENGTH OF DATA IS TO BIG");
            break;
        }
        int length = 0;
        int ignored = 0;
        DSFLDL(var().table, IAREC, var().characters, ignored, ignored, length, ignored);
        // A text for which this returns false is not counted.
        if (!use(IAREC, length, static_cast<std::size_t>(done))) break;
        IAREC = block_after(IAREC);
    }
    return done;
}

int fetch_texts(const Description& list, int IPOS, int N, TextsOut texts) {
    const Range wanted(list, IPOS, N);
    // Limited to what follows the first position, unlike numbers: 3 texts from position 2 of 3
    // become 2, without a message.
    const int count = std::min(wanted.count, list.count - wanted.first + 1);
    if (count > static_cast<int>(texts.size())) MSGSYS("DEDYAC");
    return each_text(list, wanted.first, count, [&](int IAREC, int length, std::size_t i) {
        if (length > texts.length()) {
            refuse("ERROR: JGET, An entry in the array is too short");
            return false;
        }
        // Sets just the stored length, so the rest of a longer text of the caller keeps its
        // characters.
        DSXC(JGET, var().table, IAREC, var().characters, texts[i].sub(1, length), length);
        return true;
    });
}

void store_text(int IAREC, TextIn text, int length) {
    std::string padded(text.view());
    // Fills up with blanks, so nothing of an older text remains. Both callers make sure that the
    // text is not longer than the record, as it would be cut here.
    padded.resize(static_cast<std::size_t>(length), ' ');
    DSXC(JPUT, var().table, IAREC, var().characters, padded, length);
}

void store_texts(const Description& list, int IPOS, int count, TextsIn texts) {
    if (IPOS < 1 || IPOS - 1 > list.count - count) return refuse(beyond_end);
    each_text(list, IPOS, count, [&](int IAREC, int length, std::size_t i) {
        // A record keeps the length it was made with, and texts added in separate calls may
        // differ, so each is compared. Texts before the refused one are stored already.
        if (texts.length() > length) {
            refuse("ERROR: JPUT, An entry in the array has wrong length");
            return false;
        }
        store_text(IAREC, texts[i], length);
        return true;
    });
}

void append_texts(const Owner& owner, Description list, int count, TextsIn texts) {
    // The new texts form a chain of their own first. If one finds no room, that chain is deleted
    // and the list stays as it was, whereas numbers keep the blocks that did fit.
    Description added{list.kind, none, list.table, list.field, 0, none};
    for (int i = 0; i < count; ++i) {
        const int IAREC = new_block(var().characters, texts.length());
        if (IAREC == none) return delete_blocks(added.first);
        store_text(IAREC, texts[static_cast<std::size_t>(i)], texts.length());
        append_block(added, IAREC, 1);
    }
    if (added.first == none) return;
    append_block(list, added.first, added.count);
    // append_block took the head of the added chain as the last record; with three new texts it
    // has to be the third.
    list.last = added.last;
    owner.write(list);
}

} // namespace

void DEDYIA(int MODE, int IDTAB, int IAREC, int IDFLD, int IPOS, ByMode<int> N, ArrayByMode<int> IVALS) {
    access(MODE, {IDTAB, IAREC, IDFLD}, IPOS, N, IVALS);
}

void DEDYAR(int MODE, int IDTAB, int IAREC, int IDFLD, int IPOS, ByMode<int> N, ArrayByMode<float> RVALS) {
    access(MODE, {IDTAB, IAREC, IDFLD}, IPOS, N, RVALS);
}

void DEDYAC(int MODE, int IDTAB, int IAREC, int IDFLD, int IPOS, ByMode<int> N, TextsByMode TEXTS) {
    if (!is_mode(MODE)) return;
    const Owner owner{IDTAB, IAREC, IDFLD};
    const int count = N.get();
    // For JPUT alone: with JGET an N of 0 asks for all the rest, and with JREPL it empties the
    // list.
    if (MODE == JPUT && count < 1) return refuse("ERROR: JPUT, N is ZERO");
    Description list = owner.read();
    if (list.kind != kind::text_dynamic) return refuse("ERROR: DEDYAC can only access Character fields");
    if (MODE == JGET) return N.set(fetch_texts(list, IPOS, count, TEXTS.out()));

    const TextsIn texts = TEXTS.get();
    if (count > static_cast<int>(texts.size())) MSGSYS("DEDYAC");
    if (MODE == JPUT && list.first != none) return store_texts(list, IPOS, count, texts);
    if (MODE == JPUT && IPOS != 1) return refuse(wrong_start);
    if (MODE == JREPL) {
        // The old texts go before the new ones are made, so without room for these the list ends
        // up empty.
        DEDYRL(IDTAB, IAREC, IDFLD);
        list = owner.read();
    }
    append_texts(owner, list, count, texts);
}

// Taken from the description without a walk along the chain, so a broken link does not show in it.
void DEDYNV(int IDTAB, int IAREC, int IDFLD, int& NVAL) {
    NVAL = Owner{IDTAB, IAREC, IDFLD}.read().count;
}

void DEDYRL(int IDTAB, int IAREC, int IDFLD) {
    const Owner owner{IDTAB, IAREC, IDFLD};
    Description list = owner.read();
    // The first address is checked like any link. Records behind a broken link are not reached and
    // stay in VAR.
    delete_blocks(block_at(list.first));
    list.first = list.last = none;
    list.count = 0;
    owner.write(list);
}

void DEDYIF(int IDTAB, int IDFLD, int IAREC, int KIND) {
    const auto& fields = var();
    int field = 0;
    if (KIND == kind::integer_dynamic) field = fields.integers;
    if (KIND == kind::real_dynamic) field = fields.reals;
    if (KIND == kind::dble_dynamic) field = fields.doubles;
    if (KIND == kind::text_dynamic) field = fields.characters;
    // No field has number 0 here, so it means that the kind matched none of the four; the owner's
    // field is then left alone.
    if (field == 0) {
        MSGPUT("DEDYIF only implements JIARD,JRARD,JDARD,JCARD");
        MSGUSE(3);
        return;
    }
    // Written without a read before it, as a new record's field holds no description yet.
    Owner{IDTAB, IAREC, IDFLD}.write({KIND, none, fields.table, field, 0, none});
}

void DEDYDT(int& ISTAT) {
    // Goes by the most fields the directory allows, not by those defined so far, so a directory
    // that is too large is noticed at the start.
    if (directory().control().max_fields > max_dynamic_fields) {
        refuse(" ERROR from dedydf, to many fields");
        EXITST(1);
    }
    clear_dynamic_kinds();
    int IDTAB = 0;
    DSTAB(IDTAB, "VAR", table_cleared, "");
    const auto define = [](TextIn name, int kind) {
        int IDFLD = 0;
        DSFLD(IDFLD, name, kind, JNONE, JNONE, JNONE, JNONE, "");
    };
    // var() looks up these five names, so both places must change together.
    define("VAR.POINT", kind::address);
    define("VAR.INT", kind::integer_list);
    define("VAR.REA", kind::real_list);
    define("VAR.DBL", kind::dble_list);
    define("VAR.CHR", kind::string);
    ISTAT = 0;
}

} // namespace quav
