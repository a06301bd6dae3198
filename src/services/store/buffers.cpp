/*
 * Keeps values under text keys in named buffers in memory, for the life of the process. The put
 * and get routines work on one current buffer, which a separate call selects, so the choice
 * affects every later access until the next selection. Puts go through one function that guards
 * the type of a key, gets through two templates that look into the stored value, and failures are
 * reported as a message status with the name of the routine called. A getter that fails still sets
 * its results, to zero, empty text or a count of 0.
 */
#include "services/store/buffers.h"

#include "services/output/messages.h"
#include "services/output/status.h"
#include "services/text/counted.h"
#include "services/text/helpers.h"

#include <list>
#include <variant>

namespace quav {

namespace {

using Value = std::variant<int, std::vector<int>, float, std::vector<float>, std::string, std::vector<std::string>>;
// Indexed by Value::index(), so the order must match the alternatives of Value exactly.
constexpr const char* type_names[] = {"INT", "IVC", "REA", "RVC", "TXT", "TVC"};

struct Entry {
    std::string key;
    Value value;
};

// Keys are kept as they were written; exact_case affects comparison only. If "Key" and "KEY" were
// stored while it was on, turning it off makes both names find whichever was stored first.
struct Buffer {
    std::string name;
    bool exact_case = false;
    std::list<Entry> entries{};

    std::list<Entry>::iterator find(TextIn key) {
        const std::string wanted = CF77StrFromF77(key);
        return std::find_if(entries.begin(), entries.end(), [&](const Entry& entry) {
            return exact_case ? entry.key == wanted : StrEqualNoCase(entry.key, wanted);
        });
    }
};

// A list keeps its elements in place when it grows, so the pointer to the current buffer stays
// valid as buffers are added. It is declared after the list because its initial value points into
// it.
struct Buffers {
    std::list<Buffer> all{{"DEFAULT"}};
    Buffer* current = &all.front();
} buffers;

// The text line goes out before the status is set; callers pass a finished line.
void fail(const char* routine, int code, const std::string& line) {
    MSGPUT(line);
    MSGSST("DATABUF", routine, code, status_error);
}

/// Writes no lines: a missing key is an answer, and the caller may be building a message.
void fail_missing(const char* routine) {
    MSGSST("DATABUF", routine, buffer_no_key, status_error);
}

// Asking for a real under a key T that holds an integer gives "Key: T contains INT data, not REA
// data".
void fail_type(const char* routine, const Entry& entry, const std::string& expected) {
    fail(routine, buffer_other_type,
         "Key: " + entry.key + " contains " + type_names[entry.value.index()] + " data, not " + expected + " data");
}

// A string is one value however long it is; without its own test it would be counted by
// characters.
int count_of(const Value& value) {
    return std::visit(
        []<typename T>(const T& held) {
            if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) {
                return 1;
            } else {
                return static_cast<int>(held.size());
            }
        },
        value);
}

/// Stores a value under the key unless it holds another type.
void put(const char* routine, TextIn key, Value value) {
    const auto found = buffers.current->find(key);
    if (found == buffers.current->entries.end()) {
        // An empty vector creates no key. Under an existing key of the same type it does replace
        // the value, so that key stays, with a count of 0.
        if (count_of(value) > 0) buffers.current->entries.push_back({CF77StrFromF77(key), std::move(value)});
    } else if (found->value.index() != value.index()) {
        // The old value is kept. A key changes type only after BfDeleteKey or BfClearBuffer, and a
        // single integer and an integer vector count as different types.
        fail_type(routine, *found, type_names[value.index()]);
    } else {
        found->value = std::move(value);
    }
}

template <typename T>
const T* get_one(const char* routine, TextIn key) {
    const auto found = buffers.current->find(key);
    if (found == buffers.current->entries.end()) {
        fail_missing(routine);
        return nullptr;
    }
    // The pointer leads into the buffer itself, so it must be used before the entry is changed or
    // deleted.
    const T* value = std::get_if<T>(&found->value);
    if (value == nullptr) fail_type(routine, *found, type_names[Value(T()).index()]);
    return value;
}

/// The values from a position on; at most `maximum`, or all when that is below 1.
template <typename T>
std::span<const T> get_many(const char* routine, TextIn key, int maximum, int start) {
    const auto found = buffers.current->find(key);
    if (found == buffers.current->entries.end()) {
        fail_missing(routine);
        return {};
    }
    std::span<const T> values;
    if (const auto* one = std::get_if<T>(&found->value)) {
        // A single value is seen as a vector of one, so the vector getters read keys of either
        // kind. The reverse does not hold: get_one rejects a vector even of length 1.
        values = {one, 1};
    } else if (const auto* many = std::get_if<std::vector<T>>(&found->value)) {
        values = *many;
    } else {
        const std::string vector_name = type_names[Value(std::vector<T>()).index()];
        fail_type(routine, *found, vector_name + " or " + type_names[Value(T()).index()]);
        return {};
    }
    // Positions count from 1. The test comes before the cast below, which would turn a negative
    // position into a huge one.
    if (start < 1) {
        fail(routine, buffer_bad_position,
             "Illegal index: " + std::to_string(start) + " for " + type_names[found->value.index()] +
                 " Key: " + found->key);
        return {};
    }
    // A start beyond the end gives an empty result without a failure. Of 5 values, start 4 and
    // maximum 10 give first = 3 and rest = 2, so the last two are returned.
    const auto first = std::min(static_cast<std::size_t>(start - 1), values.size());
    const std::size_t rest = values.size() - first;
    return values.subspan(first, maximum > 0 ? std::min(static_cast<std::size_t>(maximum), rest) : rest);
}

template <typename T>
void copy_values(std::span<const T> values, int& count, std::span<T> target) {
    // The size of the target is a second limit beside the caller's maximum. Elements behind the
    // returned count keep what they held.
    values = values.first(std::min(values.size(), target.size()));
    std::copy(values.begin(), values.end(), target.begin());
    count = static_cast<int>(values.size());
}

} // namespace

void BfSelectBuffer(TextIn name) {
    for (Buffer& buffer : buffers.all) {
        if (!StrEqualNoCase(buffer.name, name.trimmed())) continue;
        buffers.current = &buffer;
        return;
    }
    // An unknown name is no error but creates an empty buffer, which compares keys without regard
    // to case until told otherwise.
    buffers.current = &buffers.all.emplace_back(Buffer{name.str()});
}

void BfSetCaseFlag(bool exact) {
    // The flag belongs to the current buffer, so select the buffer first.
    buffers.current->exact_case = exact;
}

void BfDeleteKey(TextIn key) {
    const auto found = buffers.current->find(key);
    if (found != buffers.current->entries.end()) buffers.current->entries.erase(found);
}

void BfClearBuffer() {
    // The buffer stays current and keeps its name and its case flag.
    buffers.current->entries.clear();
}

void BFPINT(TextIn key, int value) {
    put("BFPINT", key, value);
}

void BFPREA(TextIn key, float value) {
    put("BFPREA", key, value);
}

void BFPTXT(TextIn key, TextIn value) {
    put("BFPTXT", key, CF77StrFromF77(value));
}

void BFPIVC(TextIn key, int n, std::span<const int> values) {
    const auto kept = counted(values, n, "BFPIVC");
    put("BFPIVC", key, std::vector<int>(kept.begin(), kept.end()));
}

void BFPRVC(TextIn key, int n, std::span<const float> values) {
    const auto kept = counted(values, n, "BFPRVC");
    put("BFPRVC", key, std::vector<float>(kept.begin(), kept.end()));
}

void BFPTVC(TextIn key, int n, TextsIn values) {
    // A count below 1 leaves an existing key untouched, whereas BfPutTvc with an empty vector
    // empties it.
    if (n > 0) put("BFPTVC", key, CF77StrVecFromF77(n, values));
}

void BFGINT(TextIn key, int& value) {
    const int* stored = get_one<int>("BFGINT", key);
    // A stored 0 and a failed read look the same here; the message status tells them apart.
    value = stored != nullptr ? *stored : 0;
}

void BFGREA(TextIn key, float& value) {
    const float* stored = get_one<float>("BFGREA", key);
    value = stored != nullptr ? *stored : 0;
}

void BFGTXT(TextIn key, TextOut value) {
    const std::string* stored = get_one<std::string>("BFGTXT", key);
    // A nonzero result means that the text did not fit; the message then quotes the stored text in
    // full.
    if (CF77StrToF77(stored != nullptr ? *stored : "", value) != 0) {
        fail("BFGTXT", buffer_text_cut,
             key.str() + ": \"" + *stored + "\" truncated to " + std::to_string(value.length()) + " characters");
    }
}

void BFGIVC(TextIn key, int maximum, int start, int& count, std::span<int> values) {
    copy_values(get_many<int>("BFGIVC", key, maximum, start), count, values);
}

void BFGRVC(TextIn key, int maximum, int start, int& count, std::span<float> values) {
    copy_values(get_many<float>("BFGRVC", key, maximum, start), count, values);
}

void BFGTVC(TextIn key, int maximum, int start, int& count, TextsOut values) {
    auto stored = get_many<std::string>("BFGTVC", key, maximum, start);
    // Limited to the slots of the target before converting, so texts left out for want of slots
    // are not among those reported as truncated.
    stored = stored.first(std::min(stored.size(), values.size()));
    count = static_cast<int>(stored.size());
    const int cut = CF77StrVecToF77(count, stored, values);
    if (cut == 0) return;
    fail("BFGTVC", buffer_texts_cut,
         key.str() + ": " + std::to_string(cut) + " entries truncated to " + std::to_string(values.length()) +
             " characters");
}

void BFGNVL(TextIn key, int& count) {
    const auto found = buffers.current->find(key);
    // Asks without reporting: a missing key gives 0 and sets no status, so this can serve as a
    // test before a get.
    count = found == buffers.current->entries.end() ? 0 : count_of(found->value);
}

std::optional<std::string> BfKeyTypeName(TextIn key) {
    const auto found = buffers.current->find(key);
    if (found == buffers.current->entries.end()) return std::nullopt;
    return type_names[found->value.index()];
}

std::vector<std::string> BfGetTvc(TextIn key) {
    // Maximum 0 asks for all values from position 1 on. The result is a copy, independent of later
    // changes to the buffer.
    const auto values = get_many<std::string>("BfGetTvc", key, 0, 1);
    return {values.begin(), values.end()};
}

void BfPutTvc(TextIn key, std::vector<std::string> texts) {
    put("BfPutTvc", key, std::move(texts));
}

} // namespace quav
