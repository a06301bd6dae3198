/*
 * Moves values between a caller's variables and the words of one record. The constructor finds the
 * record and marks it changed for a store; each move then passes through field(), which tests kind
 * and extent, before it copies. Keys go through store_key, and lists first get their new length in
 * their header. Errors end in DSSTOP, which does not return, so the code after a test relies on
 * it.
 */
#include "database/fields.h"

#include "database/errors.h"
#include "database/keyorders.h"
#include "database/layout.h"
#include "services/text/iotext.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <vector>

namespace quav {
namespace {

/// Entry points that also take the modes 3 and 4, which fetch.
constexpr bool has_more_modes(int entry) {
    // The numbers are those of DSXIA4, DSXRA2 and DSXD4 in the table of fields.h and have to
    // follow it.
    return entry == 10 || entry == 20 || entry == 40;
}

/// The values of a field as they lie in its record.
struct Values {
    // Counts are in values, but for a text in characters.
    std::int64_t first = 0; ///< word in the record
    int room = 0;
    // What a fetch reports to the caller, however little of it fits there.
    int held = 0;
    int fewest = 1; ///< that may be stored
};

// A list is described by its header, the other fields by their descriptor. A negative used length
// marks a list that was never stored; it counts as full, so one with room for 5 reports 5. Only
// lists may be empty.
Values values_in(std::span<const std::int32_t> record, const FieldDescriptor& field) {
    const KindLayout& layout = layout_of(field.kind);
    if (layout.shape == Shape::list) {
        const List list = list_in(record, field);
        return {list.first, list.room, list.used < 0 ? list.room : list.used, 0};
    }
    const int n = layout.value == 10 ? field.text_length : field.array_length;
    return {offset_words(field), n, n, 1};
}

/// Whether a field can be moved as another kind of value than its own: reals as integers and the reverse, and the first
/// value of an array.
constexpr bool passes_for(const KindLayout& layout, int value) {
    // Numbers below 7 are values of one word. A real (4) may be moved as an integer (1), an
    // integer array (2) as a single value, which is its first; a single value never passes as an
    // array, nor a list as a single value.
    const int own = layout.value;
    const bool one_word = own < 7 && value < 7;
    if (layout.shape == Shape::single) return one_word && (value == 1 || value == 4);
    if (layout.shape == Shape::array && own == 8) return value == 7;
    return one_word && (value == 2 || value == 5 || layout.shape == Shape::array);
}

// Unpacks the words into the caller's text and turns zero characters into blanks, so that the
// caller gets printable filling.
void fetch_text(TextOut text, std::span<const std::int32_t> words) {
    TXUNPK(text, words, static_cast<int>(words.size()));
    const std::span<char> characters = text.field();
    if (std::memchr(characters.data(), '\0', characters.size()) != nullptr)
        std::ranges::replace(characters, '\0', ' '); // it was never stored
}

} // namespace

// Room is made before the record is looked up, so that the span is taken from memory as it stands
// afterwards. Whatever is not JPUT counts as a fetch.
FieldAccess::FieldAccess(int entry, int JXXX, int IDTAB, int IAREC)
    : directory_(directory()), entry_(entry), table_(IDTAB), address_(IAREC), store_(JXXX == JPUT),
      strict_(check_level() == 5) {
    directory_.make_room();
    // Level 4 only counts the request; level 5 also tests mode and table, and does so before the
    // table's state is touched.
    if (check_level() >= 4) {
        int status = 0;
        const bool known = JXXX == JPUT || JXXX == JGET || (has_more_modes(entry) && (JXXX == 3 || JXXX == 4));
        if (strict_ && !known) DSSTOP(-102, "DSXXXX", {entry, JXXX});
        if (strict_) DSICTB(Expect::in_use, IDTAB, status);
        ++directory_.state(IDTAB).requests;
    }
    record_ = record_at(directory_, IDTAB, IAREC);
    // Marked before values move; if a later test fails, the run stops anyway.
    if (store_) directory_.changed(IAREC);
}

// Stricter than field(): the kind has to match exactly, and the field has to belong to the table
// of the call. Below level 5 neither is compared, and field() only makes sure that the values lie
// in the record.
void FieldAccess::check(int IDFLD, int value) const {
    if (IDFLD == JNONE) return;
    const FieldDescriptor& field = directory_.field(IDFLD);
    if (!is_kind(field.kind)) DSSTOP(-42, "DSXXXX", {IDFLD});
    if (layout_of(field.kind).value != value) DSSTOP(-103, "DSXXXX", {entry_, IDFLD});
    if (field.table != table_) DSSTOP(-84, "DSXXXX", {IDFLD, table_});
}

/// A field whose values can be moved as values of a kind. It lies in the record.
const FieldDescriptor& FieldAccess::field(int IDFLD, int value) const {
    const FieldDescriptor& field = directory_.field(IDFLD);
    if (!is_kind(field.kind)) DSSTOP(-42, "DSXXXX", {IDFLD});
    const KindLayout& layout = layout_of(field.kind);
    if (layout.value != value) {
        if (layout.shape == Shape::dynamic) DSSTOP(-110, "DSXXXX", {layout.value, IDFLD});
        if (!passes_for(layout, value)) DSSTOP(-103, "DSXXXX", {entry_, IDFLD});
    }
    // The place of a list's data stands in its header, so lists are left to list_in.
    if (layout.shape != Shape::list) {
        const std::int64_t values = layout.shape == Shape::array ? field.array_length : 1;
        // Counted in 64 bits. The values must end before the record's last word: in a record of 10
        // words, two words at offset 7 end at 9 and pass, at offset 8 they end at 10 and stop the
        // run.
        const std::int64_t end = offset_words(field) + values * value_words(field);
        if (end >= static_cast<std::int64_t>(record_.size())) DSSTOP(-84, "DSXXXX", {IDFLD, table_});
    }
    return field;
}

/// Stores the first words of a field; those of a key keep its order.
void FieldAccess::store(int IDFLD, const FieldDescriptor& field, std::span<const std::int32_t> words) {
    const auto first = static_cast<std::size_t>(offset_words(field));
    if (!layout_of(field.kind).key) {
        std::ranges::copy(words, record_.begin() + static_cast<std::ptrdiff_t>(first));
        return;
    }
    const int values = layout_of(field.kind).shape == Shape::array ? field.array_length : 1;
    const auto count = static_cast<std::size_t>(values * value_words(field));
    // store_key gets all words of a key. When fewer come, as when one integer is stored into a key
    // array of four, the other three are taken from the record.
    if (words.size() == count) {
        store_key(directory_, address_, record_, IDFLD, words);
        return;
    }
    const auto stored = record_.subspan(first, count);
    // A copy, so the record still holds the old key when store_key is called.
    std::vector<std::int32_t> whole(stored.begin(), stored.end());
    std::ranges::copy(words, whole.begin());
    store_key(directory_, address_, record_, IDFLD, whole);
}

// Copies bits without converting, so a real fetched as an integer gives its bit pattern. A double
// takes two words, and memcpy is needed since a record of 32-bit words need not be aligned for it.
template <typename T>
void FieldAccess::move_number(int IDFLD, int value_kind, ByMode<T>& value) {
    const FieldDescriptor& its = field(IDFLD, value_kind);
    std::array<std::int32_t, sizeof(T) / 4> words;
    if (store_) {
        std::memcpy(words.data(), &value.get(), sizeof(T));
        store(IDFLD, its, words);
    } else {
        std::memcpy(&value.ref(), record_.data() + offset_words(its), sizeof(T));
    }
}

// Keeps two numbers apart: n is the length of the field, moved the values copied. Storing {9, 8}
// with NDIM 2 and NVAL 4 into a list sets its length to 4, but writes only the first two.
template <typename T>
void FieldAccess::move_array(int IDFLD, int value_kind, ArrayByMode<T>& values, int NDIM, ByMode<int>& NVAL) {
    const FieldDescriptor& its = field(IDFLD, value_kind);
    const Values there = values_in(record_, its);
    const int n = store_ ? NVAL.get() : there.held;
    if (n < there.fewest || n > there.room) DSSTOP(-104, "DSXXXX", {n, there.fewest, there.room, table_, IDFLD});

    const KindLayout& layout = layout_of(its.kind);
    // A negative NDIM moves nothing.
    int moved = std::max(std::min(NDIM, n), 0);
    // The true size of the caller's array, whatever NDIM claims. It is 0 when a constant is to
    // receive values, so fetching into one stops the run.
    const int given = static_cast<int>(store_ ? values.get().size() : values.out().size());
    if (moved > given) DSSTOP(-104, "DSXXXX", {moved, 0, given, table_, IDFLD});
    if (store_ && layout.key) moved = std::min(given, there.room); // a key is stored as a whole
    const std::size_t bytes = static_cast<std::size_t>(moved) * sizeof(T);
    std::int32_t* const first = record_.data() + there.first;
    if (!store_) {
        // An empty span may have a null pointer, which memcpy must not get even for zero bytes.
        if (bytes > 0) std::memcpy(values.out().data(), first, bytes);
        NVAL.set(n);
        return;
    }
    // Only after the tests above, so that no length is written that does not fit.
    if (layout.shape == Shape::list) set_list_used(record_, its, n);
    if (layout.key) {
        std::vector<std::int32_t> words(bytes / 4);
        if (bytes > 0) std::memcpy(words.data(), values.get().data(), bytes);
        store(IDFLD, its, words);
    } else if (bytes > 0) {
        std::memcpy(first, values.get().data(), bytes);
    }
}

void FieldAccess::move(int IDFLD, ByMode<int>& value) {
    move_number(IDFLD, IntField::value, value);
}
void FieldAccess::move(int IDFLD, ByMode<float>& value) {
    move_number(IDFLD, RealField::value, value);
}
void FieldAccess::move(int IDFLD, ByMode<double>& value) {
    move_number(IDFLD, DbleField::value, value);
}
void FieldAccess::move(int IDFLD, ArrayByMode<int>& values, int NDIM, ByMode<int>& NVAL) {
    move_array(IDFLD, IntArray::value, values, NDIM, NVAL);
}
void FieldAccess::move(int IDFLD, ArrayByMode<float>& values, int NDIM, ByMode<int>& NVAL) {
    move_array(IDFLD, RealArray::value, values, NDIM, NVAL);
}
void FieldAccess::move(int IDFLD, ArrayByMode<double>& values, int NDIM, ByMode<int>& NVAL) {
    move_array(IDFLD, DbleArray::value, values, NDIM, NVAL);
}

// A fixed text is replaced as a whole: "XYZ" stored over "ABCDEF" leaves blanks behind it. A
// string gets a new length instead, and only the words of its n characters are written.
void FieldAccess::move(int IDFLD, TextByMode& text, ByMode<int>& NCHAR) {
    const FieldDescriptor& its = field(IDFLD, TextField::value);
    const Values there = values_in(record_, its);
    const auto words = [&](int characters) {
        return record_.subspan(static_cast<std::size_t>(there.first),
                               static_cast<std::size_t>(words_of_text(characters)));
    };
    // A fetch reports the field's length, not that of the words in it: 6 for "Text" in a text of
    // six characters.
    if (!store_) {
        fetch_text(text.out(), words(there.held));
        NCHAR.set(there.held);
        return;
    }
    const int n = NCHAR.get();
    if (n < there.fewest || n > there.room) DSSTOP(-106, "DSXXXX", {n, there.fewest, there.room, table_, IDFLD});
    const TextIn given = text.get().sub(1, n);
    if (its.kind == kind::text_key) {
        // Packed aside, not into the record, since store_key does the writing.
        std::array<std::int32_t, words_of_text(longest_text_key)> key;
        const int count = words_of_text(its.text_length);
        TXPACK(key, given, count);
        store_key(directory_, address_, record_, IDFLD, std::span(key).first(static_cast<std::size_t>(count)));
        return;
    }
    if (its.kind == kind::string) set_list_used(record_, its, n);
    const int count = words_of_text(its.kind == kind::string ? n : its.text_length);
    TXPACK(words(4 * count), given, count);
}

// One NCHAR holds for all texts of the call. It is tested only for a store; a fetch sets it to the
// declared length.
void FieldAccess::move(int IDFLD, TextsByMode& texts, int NDIM, ByMode<int>& NVAL, ByMode<int>& NCHAR) {
    const FieldDescriptor& its = field(IDFLD, TextArray::value);
    const Values there = values_in(record_, its);
    const int count = value_words(its);
    const int n = store_ ? NVAL.get() : there.held;
    if (store_ && (NCHAR.get() < 1 || NCHAR.get() > its.text_length))
        DSSTOP(-106, "DSXXXX", {NCHAR.get(), 1, its.text_length, table_, IDFLD});
    if (n < there.fewest || n > there.room) DSSTOP(-104, "DSXXXX", {n, there.fewest, there.room, table_, IDFLD});
    const int moved = std::max(std::min(NDIM, n), 0);
    const int given = static_cast<int>(store_ ? texts.get().size() : texts.out().size());
    if (moved > given) DSSTOP(-104, "DSXXXX", {moved, 0, given, table_, IDFLD});
    if (store_ && layout_of(its.kind).shape == Shape::list) set_list_used(record_, its, n);
    for (int i = 0; i < moved; ++i) {
        // Texts lie one after another, each in count words: with two words each, the third begins
        // four words after the first.
        const auto words = record_.subspan(static_cast<std::size_t>(there.first + std::int64_t{i} * count),
                                           static_cast<std::size_t>(count));
        if (store_)
            TXPACK(words, texts.get()[static_cast<std::size_t>(i)].sub(1, NCHAR.get()), count);
        else
            fetch_text(texts.out()[static_cast<std::size_t>(i)], words);
    }
    if (store_) return;
    // The full number, so a caller with too small an array can see what it missed.
    NVAL.set(n);
    NCHAR.set(its.text_length);
}

} // namespace quav
