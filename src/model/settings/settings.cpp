/*
 * Reads and writes settings as records of the table MAS, each with room for an integer, a real, a
 * text and a list of reals. A fetch only looks the name up, while a store makes the record when it
 * is missing. The routines with an Access argument put both directions behind one call and report
 * a missing setting through `status` or a fallback value. A record can exist without the value
 * that is asked for, because another kind of value or another name may have made it.
 */
#include "model/settings/settings.h"

#include "database/names.h"
#include "database/values.h"
#include "model/tables/fields.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace quav {
namespace {

// The name of a setting is a key of 16 characters: longer names are cut, and two that begin alike share a record
// (CODE-CHECK-OPT-MATERIAL and -METHOD). So a routine for one kind of value leaves the others alone.
struct {
    NamedField name{"MAS.NAME"};
    NamedField integer{"MAS.INTEGER"};
    NamedField real{"MAS.REAL"};
    NamedField text{"MAS.CHARACTER"};
    NamedField list{"MAS.RARR"};
} fields;

constexpr int no_setting = -1;

/// -1 when the database has no room for a new one, which the user is told.
int find_or_make(TextIn name) {
    int record = -1;
    int status = 0;
    DEFOCR("MAS.NAME", name, record, status);
    return record;
}

// Without a record nothing is stored, and callers of put_setting get no sign of it.
template <typename Value>
void store(NamedField& field, TextIn name, Value value) {
    if (const int record = find_or_make(name); record != -1) field.put(record, value);
}

void text_with_numbers(Access access, TextIn name, const TextByMode& text, int length, ByMode<int>& integer,
                       ByMode<float>& real, int& status) {
    status = 0;
    // A fetch must not make the record, or asking for a setting would bring it into being.
    const int record = access == Access::fetch ? fields.name.find(name) : find_or_make(name);
    if (record == -1) {
        status = no_setting;
        return;
    }
    // The text is cut to 24 or 72 characters here. On a store this copy is what gets written; on a
    // fetch it is overwritten and then handed to the caller.
    Text<72> value = text.get().sub(1, length);
    DSXI2RC(access == Access::store ? JPUT : JGET, fields.name.table(), record, fields.integer.number(), integer.ref(),
            JNONE, 0, fields.real.number(), real.ref(), fields.text.number(), value, length);
    if (access == Access::fetch) text.set(value.sub(1, length));
}

} // namespace

Text<80> text_setting(TextIn name) {
    const int record = fields.name.find(name);
    return record == -1 ? Text<80>() : fields.text.text<80>(record);
}

int integer_setting(TextIn name) {
    const int record = fields.name.find(name);
    return record == -1 ? 0 : fields.integer.integer(record);
}

// 0 also comes back when the record exists but no real was stored in it; MASREA relies on that.
float real_setting(TextIn name) {
    const int record = fields.name.find(name);
    return record == -1 ? 0 : fields.real.real(record);
}

std::vector<float> reals_setting(TextIn name) {
    const int record = fields.name.find(name);
    return record == -1 ? std::vector<float>() : fields.list.reals(record);
}

// True as soon as the record exists, whichever of its values was stored.
bool has_setting(TextIn name) {
    return fields.name.find(name) != -1;
}

void put_setting(TextIn name, TextIn value) {
    store(fields.text, name, value);
}

void put_setting(TextIn name, int value) {
    store(fields.integer, name, value);
}

void put_setting(TextIn name, float value) {
    store(fields.real, name, value);
}

void put_setting(TextIn name, std::span<const float> values) {
    store(fields.list, name, values);
}

void MASOPS(Access access, TextIn name, TextByMode text, ByMode<int> integer, ByMode<float> real, int& status) {
    text_with_numbers(access, name, text, 24, integer, real, status);
}

void MASOPL(Access access, TextIn name, TextByMode text, ByMode<int> integer, ByMode<float> real, int& status) {
    text_with_numbers(access, name, text, 72, integer, real, status);
}

// Unlike MASOPS, a fetch that finds nothing blanks the caller's text. The test is on the text and
// not on the record, since CODE-CHECK-OPT-METHOD finds the record that the material factor made.
void MASCHR(Access access, TextIn name, TextByMode text, int& status) {
    status = 0;
    if (access == Access::store) return put_setting(name, text.get().sub(1, 24));
    const Text<24> value = text_setting(name);
    text.set(value);
    if (value.blank()) status = no_setting;
}

void MASREA(Access access, TextIn name, ByMode<float> value, int& status) {
    // Set first, so that both early returns report it and leave `value` as it was.
    status = no_setting;
    if (name != "CODE-CHECK-OPT-MATERIAL") return;
    if (access == Access::store) {
        put_setting(name, value.get());
        status = 0;
        return;
    }
    const float factor = real_setting(name);
    if (factor == 0) return; // the record belongs to another setting: a factor of 0 is none
    value.set(factor);
    status = 0;
}

void LDSFAC(Access access, ByMode<float> value) {
    constexpr const char* name = "LOAD-DISP-FACT";
    if (access == Access::store) return put_setting(name, value.get());
    // Without a record the factor is 1, which leaves the pictures at their size.
    value.set(has_setting(name) ? real_setting(name) : 1);
}

void LIMFAC(Access access, TextIn code, TextIn limit_state, ByMode<int> count, ArrayByMode<float> factors,
            int& status) {
    status = 0;
    // The key is the code followed directly by the limit state, as in "APINORMAL".
    const std::string name = code.str() + limit_state.str();
    if (access == Access::store) {
        const int record = find_or_make(name);
        if (record == -1)
            status = no_setting;
        else
            DEDYAR(JPUT, fields.name.table(), record, fields.list.number(), 1, count.get(), factors);
        return;
    }
    if (!has_setting(name)) {
        status = no_setting;
        return;
    }
    const std::vector<float> held = reals_setting(name);
    // No more is copied than the caller has room for, and `count` tells how many that was: with
    // room for four, API and NORMAL give 2.
    const std::size_t n = std::min(held.size(), factors.out().size());
    std::copy_n(held.begin(), n, factors.out().begin());
    count.set(static_cast<int>(n));
}

void PHSSTP(ListAccess access, int start, int count, ArrayByMode<float> angles, int& done, int& status) {
    done = 0;
    status = 0;
    if (access != ListAccess::fetch) {
        const int record = find_or_make("PHSTEP");
        if (record == -1) {
            status = no_setting;
            return;
        }
        // `start` plays no part in storing; the list is replaced as a whole or grows at its end.
        DEDYAR(access == ListAccess::replace ? JREPL : JAPPND, fields.name.table(), record, fields.list.number(), 1,
               count, angles);
        done = count;
        return;
    }
    const int record = fields.name.find("PHSTEP");
    if (record == -1) {
        status = no_setting;
        return;
    }
    int held = 0;
    DEDYNV(fields.name.table(), record, fields.list.number(), held);
    // Positions count from 1. With 36 angles a start of 37 ends here, and with an empty list each
    // start does.
    if (start < 1 || start > held) {
        status = 1;
        return;
    }
    // From 30 on, a list of 36 has 36 - 30 + 1 = 7 left; asking for 10 gives these 7 and status 2.
    if (count > held - start + 1) {
        count = held - start + 1;
        status = 2;
    }
    if (count < 1) return; // asking for 0 values would fetch all
    // What a damaged list does not give must not be taken for an angle of 0.
    const std::span<float> wanted = angles.out().first(static_cast<std::size_t>(count));
    std::ranges::fill(wanted, std::numeric_limits<float>::quiet_NaN());
    done = count;
    DEDYAR(JGET, fields.name.table(), record, fields.list.number(), start, done, angles);
    // A short read or a NaN left over means a damaged list. Then `done` is 0, a status of 2 gives
    // way to -1, and the caller's angles may hold NaN.
    if (done == count && std::ranges::all_of(wanted, [](float angle) { return std::isfinite(angle); })) return;
    done = 0;
    status = no_setting;
}

void CURCOD(Access access, TextByMode code, int& status) {
    status = 0;
    const int record = fields.name.find("CODE");
    // QVCMAS writes this record into a new database, so its absence is treated as a system error
    // and not reported in `status`.
    if (record == -1) MSGSYS("CURCOD");
    // Read before the store below, which overwrites it; the message needs both codes.
    const Text<72> previous = fields.text.text<72>(record);
    if (access == Access::fetch) {
        code.set(previous);
        return;
    }
    fields.text.put(record, code.get().sub(1, 72));
    if (previous == code.get()) return;
    MSGPUT("Selected design code changed:");
    MSGPUT("   From : $$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$");
    MSGPUT("   To   : $$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$");
    // The texts fill the marked places in the order of the calls, so the old code has to come
    // first.
    MSGFTX(previous);
    MSGFTX(code.get());
    MSGUSE(0);
}

Text<14> design_code() {
    // 14 characters just hold the longest code, "HKV-wo-UCSHR05".
    Text<14> code;
    int ignored = 0;
    CURCOD(Access::fetch, code, ignored);
    return code;
}

} // namespace quav
