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
constexpr int no_such_mode = -2;

void text_with_numbers(int mode, TextIn name, const TextByMode& text, int length, ByMode<int>& integer,
                       ByMode<float>& real, int& status) {
    status = 0;
    int record = fields.name.find(name);
    if (record == -1 && mode == JGET) {
        status = no_setting;
        return;
    }
    if (record == -1) record = setting_record(name);
    Text<72> value = text.get().sub(1, length);
    DSXI2RC(mode, fields.name.table(), record, fields.integer.number(), integer.ref(), JNONE, 0, fields.real.number(),
            real.ref(), fields.text.number(), value, length);
    if (mode == JGET) text.set(value.sub(1, length));
}

} // namespace

int setting_record(TextIn name) {
    int record = -1;
    int status = 0;
    DEFOCR("MAS.NAME", name, record, status);
    return record;
}

void MASOPS(int mode, TextIn name, TextByMode text, ByMode<int> integer, ByMode<float> real, int& status) {
    text_with_numbers(mode, name, text, 24, integer, real, status);
}

void MASOPL(int mode, TextIn name, TextByMode text, ByMode<int> integer, ByMode<float> real, int& status) {
    text_with_numbers(mode, name, text, 72, integer, real, status);
}

void MASCHR(int mode, TextIn name, TextByMode text, int& status) {
    status = 0;
    if (mode == JPUT) {
        fields.text.put(setting_record(name), text.get().sub(1, 24));
        return;
    }
    const int record = fields.name.find(name);
    const Text<24> value = record == -1 ? Text<24>() : fields.text.text<24>(record);
    text.set(value);
    if (value.blank()) status = no_setting;
}

void MASREA(int mode, TextIn name, ByMode<float> value, int& status) {
    status = no_setting;
    if (name != "CODE-CHECK-OPT-MATERIAL") return;
    if (mode == 2) {
        fields.real.put(setting_record(name), value.get());
        status = 0;
        return;
    }
    const int record = fields.name.find(name);
    const float factor = record == -1 ? 0 : fields.real.real(record);
    if (factor == 0) return; // the record belongs to another setting: a factor of 0 is none
    value.set(factor);
    status = 0;
}

void LDSFAC(int mode, ByMode<float> value) {
    constexpr const char* name = "LOAD-DISP-FACT";
    if (mode == 2) {
        fields.real.put(setting_record(name), value.get());
        return;
    }
    const int record = fields.name.find(name);
    value.set(record == -1 ? 1 : fields.real.real(record));
}

void LIMFAC(int mode, TextIn code, TextIn limit_state, ByMode<int> count, ArrayByMode<float> factors, int& status) {
    if (mode != JPUT && mode != JGET) {
        status = no_such_mode;
        return;
    }
    status = 0;
    const std::string name = code.str() + limit_state.str();
    int record = fields.name.find(name);
    if (record == -1 && mode == JGET) {
        status = no_setting;
        return;
    }
    if (record == -1) record = setting_record(name);
    if (mode == JPUT) {
        DEDYAR(JPUT, fields.name.table(), record, fields.list.number(), 1, count.get(), factors);
        return;
    }
    const std::vector<float> held = fields.list.reals(record);
    const std::size_t n = std::min(held.size(), factors.out().size());
    std::copy_n(held.begin(), n, factors.out().begin());
    count.set(static_cast<int>(n));
}

void PHSSTP(int mode, int start, int count, ArrayByMode<float> angles, int& done, int& status) {
    done = 0;
    if (mode != JGET && mode != JREPL && mode != JAPPND) {
        status = no_such_mode;
        return;
    }
    status = 0;
    if (mode != JGET) {
        const int record = setting_record("PHSTEP");
        DEDYAR(mode, fields.name.table(), record, fields.list.number(), 1, count, angles);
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
    if (start < 1 || start > held) {
        status = 1;
        return;
    }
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
    if (done == count && std::ranges::all_of(wanted, [](float angle) { return std::isfinite(angle); })) return;
    done = 0;
    status = no_setting;
}

void CURCOD(int mode, TextByMode code, int& status) {
    status = 0;
    const int record = fields.name.find("CODE");
    if (record == -1) MSGSYS("CURCOD");
    const Text<72> previous = fields.text.text<72>(record);
    if (mode == 1) {
        code.set(previous);
        return;
    }
    fields.text.put(record, code.get().sub(1, 72));
    if (previous == code.get()) return;
    MSGPUT("Selected design code changed:");
    MSGPUT("   From : $$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$");
    MSGPUT("   To   : $$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$");
    MSGFTX(previous);
    MSGFTX(code.get());
    MSGUSE(0);
}

Text<14> design_code() {
    Text<14> code;
    int ignored = 0;
    CURCOD(1, code, ignored);
    return code;
}

} // namespace quav
