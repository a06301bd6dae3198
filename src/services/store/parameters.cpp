#include "services/store/parameters.h"

#include "services/output/messages.h"
#include "services/output/status.h"
#include "services/store/buffers.h"
#include "services/text/helpers.h"

namespace quav {

namespace {

void select_store() {
    BfSelectBuffer("Tobrin");
    BfSetCaseFlag(true);
}

std::string undefined_mark(TextIn key) {
    return "TbUndefined_" + key.str();
}

int count_of(TextIn key) {
    int count = 0;
    BFGNVL(key, count);
    return count;
}

/// What all puts end with.
int finish_put(TextIn key) {
    const int status = TBSTAT();
    if (status == store_ok) TBDEFK(key);
    return status;
}

int finish_vector_put(TextIn key, int n, int& stored) {
    const int status = finish_put(key);
    stored = status == store_ok ? n : 0;
    return status;
}

/// Tells the user when a vector did not fit into the caller's array.
int finish_vector_get(TextIn routine, TextIn type, TextIn key, int fetched) {
    const int stored = count_of(key);
    if (!MSGSER() && fetched < stored) {
        MSGPUT("ERROR from " + routine.str() + ":");
        MSGPUT(type.str() + " vector with key");
        MSGAPP(1, key);
        MSGAPP(1, "truncated from");
        MSGAIN(1, stored);
        MSGAPP(1, "values (stored) to");
        MSGAIN(1, fetched);
        MSGAPP(1, "values (fetched).");
        MSGSST("TOBRIN", routine, store_vector_cut, status_error);
    }
    return TBSTAT();
}

/// Enters a name in one list and takes it out of the opposite one.
void move_name(TextIn name, TextIn to, TextIn from) {
    constexpr int longest_name = 80;
    const std::string wanted = name.sub(1, longest_name).str();
    if (StrIsBlank(wanted)) return;
    const auto is_wanted = [&](const std::string& entry) { return StrEqualNoCase(entry, wanted); };
    select_store();

    std::vector<std::string> names;
    if (count_of(to) > 0) names = BfGetTvc(to);
    if (TBSTAT() != store_ok || std::any_of(names.begin(), names.end(), is_wanted)) return;
    names.push_back(wanted);
    BfPutTvc(to, names);
    if (finish_put(to) != store_ok || count_of(from) == 0) return;

    names = BfGetTvc(from);
    if (TBSTAT() != store_ok || std::erase_if(names, is_wanted) == 0) return;
    BfPutTvc(from, names);
    finish_put(from);
}

} // namespace

void TBRSET() {
    select_store();
    BfClearBuffer();
}

void XSPTXT(TextIn key, TextIn text, int& status) {
    select_store();
    BFPTXT(key, text);
    status = finish_put(key);
}

void XSPTXW(TextIn key, TextIn text, int& status) {
    XSPTXT(key, text, status);
}

void XSPINT(TextIn key, int value, int& status) {
    select_store();
    BFPINT(key, value);
    status = finish_put(key);
}

void XSPREA(TextIn key, float value, int& status) {
    select_store();
    BFPREA(key, value);
    status = finish_put(key);
}

void XSPIVC(TextIn key, std::span<const int> values, int n, int& stored, int& status) {
    select_store();
    BFPIVC(key, n, values);
    status = finish_vector_put(key, n, stored);
}

void XSPRVC(TextIn key, std::span<const float> values, int n, int& stored, int& status) {
    select_store();
    BFPRVC(key, n, values);
    status = finish_vector_put(key, n, stored);
}

void XSPTVC(TextIn key, TextsIn texts, int n, int& stored, int& status) {
    constexpr struct {
        const char* key;
        void (*change)(TextIn, int&);
    } name_lists[] = {{"SetAppFlag", XSSAFL}, {"ClrAppFlag", XSCAFL}, {"SetAppState", XSSAST}, {"ClrAppState", XSCAST}};
    for (const auto& list : name_lists) {
        if (key != list.key) continue;
        for (int i = 0; i < n; ++i) list.change(texts[static_cast<std::size_t>(i)], status);
        stored = n;
        status = store_ok;
        return;
    }
    select_store();
    BFPTVC(key, n, texts);
    status = finish_vector_put(key, n, stored);
}

void XSGTXT(TextIn key, TextOut text, int& status) {
    select_store();
    BFGTXT(key, text);
    status = TBSTAT();
}

void XSGTXW(TextIn key, TextOut text, int& status) {
    XSGTXT(key, text, status);
}

void XSGINT(TextIn key, int& value, int& status) {
    select_store();
    BFGINT(key, value);
    status = TBSTAT();
}

void XSGREA(TextIn key, float& value, int& status) {
    select_store();
    BFGREA(key, value);
    status = TBSTAT();
}

int stored_integer(TextIn key) {
    int value = 0;
    int ignored = 0;
    XSGINT(key, value, ignored);
    return value;
}

float stored_real(TextIn key) {
    float value = 0;
    int ignored = 0;
    XSGREA(key, value, ignored);
    return value;
}

void XSGIVC(TextIn key, std::span<int> values, int maximum, int& fetched, int& status) {
    select_store();
    BFGIVC(key, maximum, 1, fetched, values);
    status = finish_vector_get("XSGIVC", "INT", key, fetched);
}

void XSGRVC(TextIn key, std::span<float> values, int maximum, int& fetched, int& status) {
    select_store();
    BFGRVC(key, maximum, 1, fetched, values);
    status = finish_vector_get("XSGRVC", "REA", key, fetched);
}

void XSGTVC(TextIn key, TextsOut texts, int maximum, int& fetched, int& status) {
    select_store();
    BFGTVC(key, maximum, 1, fetched, texts);
    status = finish_vector_get("XSGTVC", "TXT", key, fetched);
}

void TBUNDF(TextIn key, int& status) {
    select_store();
    BFPINT(undefined_mark(key), 0);
    TBSTAT();
    BfDeleteKey(key);
    status = store_ok;
}

void TBDEFK(TextIn key) {
    select_store();
    BfDeleteKey(undefined_mark(key));
}

bool TbIsDefined(TextIn key) {
    select_store();
    return count_of(key) > 0 || count_of(undefined_mark(key)) > 0;
}

void XSSAFL(TextIn name, int& status) {
    move_name(name, "SetAppFlag", "ClrAppFlag");
    status = store_ok;
}

void XSCAFL(TextIn name, int& status) {
    move_name(name, "ClrAppFlag", "SetAppFlag");
    status = store_ok;
}

void XSSAST(TextIn name, int& status) {
    move_name(name, "SetAppState", "ClrAppState");
    status = store_ok;
}

void XSCAST(TextIn name, int& status) {
    move_name(name, "ClrAppState", "SetAppState");
    status = store_ok;
}

int TBSTAT() {
    constexpr int drop = -1;
    constexpr int show_without_box = 9;
    int code = 0;
    int kind = status_ok;
    MSGSGT(code, kind);
    if (code == buffer_ok && kind == status_ok) return store_ok;
    if (code == buffer_no_key) {
        MSGSST("", "", buffer_ok, status_ok); // it has no lines to drop
        return store_no_key;
    }
    MSGSRP(kind == status_error ? show_without_box : drop);
    switch (code) {
    case buffer_ok:
    case buffer_other_type:
    case buffer_bad_position:
    case buffer_text_cut:
    case buffer_texts_cut:
        return code;
    default:
        return store_other_failure;
    }
}

} // namespace quav
