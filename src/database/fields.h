/*
 * Turns rows of field kinds into callable objects at compile time. Joined strings the argument
 * lists of a row's kinds together, and FieldCall takes them as one flat parameter list after mode,
 * table and record. At run time it builds a FieldAccess, which finds the record, then takes the
 * arguments apart again, field by field, and hands each group to the move that fits its types. The
 * by-mode wrappers carry both directions, and the mode decides which one is used. At check level 5
 * the fields are passed through twice, first to test and then to move.
 */
#pragma once
#include "database/tables.h"
#include "services/text/text.h"

#include <cstdint>
#include <initializer_list>
#include <span>
#include <type_traits>
#include <utility>

// Typed field access: one call stores into a record, or fetches from it, the values of one to six fields. All entry
// points stand in the table at the end of this file; their arguments follow from the kinds of their fields.
//
//     DSXI2(JGET, table, record, field_1, number_1, field_2, number_2);
//     DSXIAC2(JPUT, table, record, field_1, numbers, room, count, field_2, text_2, length_2, field_3, text_3,
//     length_3);
//
// JNONE as a field's number leaves its place out. Errors in the arguments stop the run.

namespace quav {

/// What a call does (JXXX).
inline constexpr int JPUT = 1;
// FieldAccess stores for JPUT alone, so other mode words fetch as well, unless check level 5
// refuses them.
inline constexpr int JGET = 2;

/// An array that a mode word makes an input or an output. A single variable is an array of one value; into a constant
/// nothing is fetched.
template <typename T>
class ArrayByMode {
public:
    // Takes whatever converts to a span. T itself is ruled out here, so that a single variable
    // goes to the constructors below. Only a view is kept: the caller's array has to live until
    // the call ends.
    template <typename Range>
    requires(std::is_convertible_v<Range, std::span<const T>> && !std::is_same_v<std::remove_cvref_t<Range>, T>)
        ArrayByMode(Range&& values)
        : in_(std::forward<Range>(values)) {
        // Constant elements leave out_ empty; a fetch then finds room for 0 values and stops if it
        // has to move one.
        if constexpr (std::is_convertible_v<Range, std::span<T>>) out_ = std::forward<Range>(values);
    }
    // The list's values live until the end of the full expression, which is long enough for an
    // entry point's call. An empty {} also comes here and gives no values.
    ArrayByMode(std::initializer_list<T> values) : in_(values.begin(), values.size()) {}
    ArrayByMode(T& value) : in_(&value, 1), out_(&value, 1) {}
    // Also takes literals and other temporaries.
    ArrayByMode(const T& value) : in_(&value, 1) {}

    std::span<const T> get() const { return in_; }
    std::span<T> out() const { return out_; }

private:
    std::span<const T> in_;
    // Empty when the argument cannot receive.
    std::span<T> out_;
};

/// The same for texts of one length.
class TextsByMode {
public:
    template <typename Texts>
    requires(std::is_convertible_v<Texts, TextsIn> || std::is_convertible_v<Texts, TextsOut>)
        TextsByMode(Texts&& texts) {
        // Texts that can be written serve both ways, so both views are set to the same ones;
        // others can only be stored from.
        if constexpr (std::is_convertible_v<Texts, TextsOut>) {
            out_ = std::forward<Texts>(texts);
            in_ = out_;
        } else {
            in_ = std::forward<Texts>(texts);
        }
    }

    TextsIn get() const { return in_; }
    TextsOut out() const { return out_; }

private:
    // At least this one is set by the constructor.
    TextsIn in_;
    TextsOut out_;
};

/// The kinds of fields in an entry point's row, each with the arguments that it takes.
template <typename... T>
struct Arguments {};
struct IntField {
    // The number is compared with the one in a kind's layout. passes_for in fields.cpp relies on
    // the numbering: 1 to 5 here are kinds of one word a value, 7 and 8 doubles, 10 and 11 texts.
    static constexpr int value = 1;
    using Types = Arguments<int, ByMode<int>>;
};
struct RealField {
    static constexpr int value = 4;
    using Types = Arguments<int, ByMode<float>>;
};
struct DbleField {
    // Two words a value, so it does not pass for a kind of one word.
    static constexpr int value = 7;
    using Types = Arguments<int, ByMode<double>>;
};
/// Field; values, elements of the caller's array (NDIM), number of values to store or held (NVAL).
struct IntArray {
    // NDIM limits what is copied, NVAL is the length of the field. With NDIM 3 and a field of 4, a
    // fetch copies three values and sets NVAL to 4.
    static constexpr int value = 2;
    using Types = Arguments<int, ArrayByMode<int>, int, ByMode<int>>;
};
struct RealArray {
    static constexpr int value = 5;
    using Types = Arguments<int, ArrayByMode<float>, int, ByMode<int>>;
};
struct DbleArray {
    static constexpr int value = 8;
    using Types = Arguments<int, ArrayByMode<double>, int, ByMode<int>>;
};
/// Field; text, its characters (NCHAR).
struct TextField {
    // For a store NCHAR says how many characters of the text count; a fetch sets it to the field's
    // length.
    static constexpr int value = 10;
    using Types = Arguments<int, TextByMode, ByMode<int>>;
};
/// Field; texts, elements of the caller's array (NDIM), texts to store or held (NVAL), characters of each (NCHAR).
struct TextArray {
    // A store cuts each text to its first NCHAR characters.
    static constexpr int value = 11;
    using Types = Arguments<int, TextsByMode, int, ByMode<int>, ByMode<int>>;
};

// Strings argument lists together. The general form is only declared, so a row without kinds does
// not compile.
template <typename... Lists>
struct Joined;
// One list is left: the recursion ends and Types is the result.
template <typename... A>
struct Joined<Arguments<A...>> {
    using Types = Arguments<A...>;
};
// Merges the first two lists and goes on with the rest: (A), (B), (C) become (A, B), (C) and then
// (A, B, C).
template <typename... A, typename... B, typename... More>
struct Joined<Arguments<A...>, Arguments<B...>, More...> : Joined<Arguments<A..., B...>, More...> {};

class Directory;
struct FieldDescriptor;

/// A record while one call moves values between it and the caller.
class FieldAccess {
public:
    // Stops the run if there is no such record, so an object that exists has one to work on.
    FieldAccess(int entry, int JXXX, int IDTAB, int IAREC);

    /// At check level 5 all fields are tested before the first value moves.
    bool strict() const { return strict_; }
    // value is the number of the kind that the row has at this place. JNONE passes.
    void check(int IDFLD, int value) const;

    // The wrapper's type picks the overload. JNONE must not come here, as the field is looked up
    // at once; FieldCall filters it out.
    void move(int IDFLD, ByMode<int>& value);
    void move(int IDFLD, ByMode<float>& value);
    void move(int IDFLD, ByMode<double>& value);
    void move(int IDFLD, ArrayByMode<int>& values, int NDIM, ByMode<int>& NVAL);
    void move(int IDFLD, ArrayByMode<float>& values, int NDIM, ByMode<int>& NVAL);
    void move(int IDFLD, ArrayByMode<double>& values, int NDIM, ByMode<int>& NVAL);
    void move(int IDFLD, TextByMode& text, ByMode<int>& NCHAR);
    void move(int IDFLD, TextsByMode& texts, int NDIM, ByMode<int>& NVAL, ByMode<int>& NCHAR);

private:
    // Each move begins with this, at any check level.
    const FieldDescriptor& field(int IDFLD, int value) const;
    template <typename T>
    void move_number(int IDFLD, int value_kind, ByMode<T>& value);
    template <typename T>
    void move_array(int IDFLD, int value_kind, ArrayByMode<T>& values, int NDIM, ByMode<int>& NVAL);
    void store(int IDFLD, const FieldDescriptor& field, std::span<const std::int32_t> words);

    Directory& directory_;
    // A view into the directory's own memory, not a copy: a store writes straight into the record.
    std::span<std::int32_t> record_;
    // Used for error texts only.
    int entry_;
    int table_;
    int address_;
    bool store_;
    // Fixed in the constructor, so one call keeps one level throughout.
    bool strict_;
};

// Only declared; the form below is the one used, which takes the joined list apart into T...
// again.
template <int entry, typename Types, typename... Kinds>
class FieldCall;
template <int entry, typename... T, typename... Kinds>
class FieldCall<entry, Arguments<T...>, Kinds...> {
public:
    // The parameter types are fixed by the row and not deduced, so plain variables, literals and
    // brace lists such as {1, 2} turn into wrappers by themselves.
    void operator()(int JXXX, int IDTAB, int IAREC, T... arguments) const {
        // Comes first, so that mode, table and record are tested before the fields.
        FieldAccess access(entry, JXXX, IDTAB, IAREC);
        if (access.strict()) {
            const int values[] = {Kinds::value...};
            const int* value = values;
            // The action is copied at each step of the recursion, but it holds value by reference,
            // so the count goes on. It also advances for JNONE, which keeps kinds and fields in
            // step.
            for_each_field([&](int IDFLD, auto&...) { access.check(IDFLD, *value++); }, arguments...);
        }
        // Below level 5 a wrong field is found only here, when the fields before it have already
        // been moved.
        for_each_field(
            [&](int IDFLD, auto&... its) {
                if (IDFLD != JNONE) access.move(IDFLD, its...);
            },
            arguments...);
    }

private:
    // No arguments are left: the recursion ends.
    template <typename Action>
    static void for_each_field(Action) {}
    // Each overload takes the arguments of one field off the front and passes on the rest. The
    // wrapper after the field number tells which one fits: here two arguments are taken.
    template <typename Action, typename V, typename... Rest>
    static void for_each_field(Action action, int IDFLD, ByMode<V>& value, Rest&... rest) {
        action(IDFLD, value);
        for_each_field(action, rest...);
    }
    // Four arguments for an array of numbers.
    template <typename Action, typename V, typename... Rest>
    static void for_each_field(Action action, int IDFLD, ArrayByMode<V>& values, int NDIM, ByMode<int>& NVAL,
                               Rest&... rest) {
        action(IDFLD, values, NDIM, NVAL);
        for_each_field(action, rest...);
    }
    // Three for a text.
    template <typename Action, typename... Rest>
    static void for_each_field(Action action, int IDFLD, TextByMode& text, ByMode<int>& NCHAR, Rest&... rest) {
        action(IDFLD, text, NCHAR);
        for_each_field(action, rest...);
    }
    // Five for an array of texts.
    template <typename Action, typename... Rest>
    static void for_each_field(Action action, int IDFLD, TextsByMode& texts, int NDIM, ByMode<int>& NVAL,
                               ByMode<int>& NCHAR, Rest&... rest) {
        action(IDFLD, texts, NDIM, NVAL, NCHAR);
        for_each_field(action, rest...);
    }
};

/// An entry point: its number and the kinds of its fields.
template <int entry, typename... Kinds>
using Fields = FieldCall<entry, typename Joined<typename Kinds::Types...>::Types, Kinds...>;

// clang-format off
inline constexpr Fields<1, IntField> DSXI;
// An entry's number appears in error texts and is compared in has_more_modes, so a row keeps its
// number when others are added.
inline constexpr Fields<2, IntField, IntField> DSXI2;
inline constexpr Fields<3, IntField, IntField, IntField> DSXI3;
inline constexpr Fields<4, IntField, IntField, IntField, IntField> DSXI4;
inline constexpr Fields<5, IntField, IntField, IntField, IntField, IntField> DSXI5;
inline constexpr Fields<6, IntField, IntField, IntField, IntField, IntField, IntField> DSXI6;
inline constexpr Fields<7, IntArray> DSXIA;
inline constexpr Fields<8, IntArray, IntArray> DSXIA2;
inline constexpr Fields<9, IntArray, IntArray, IntArray> DSXIA3;
// Entry 10, like 20 and 40 below, may also be called with the modes 3 and 4 at check level 5.
inline constexpr Fields<10, IntArray, IntArray, IntArray, IntArray> DSXIA4;
inline constexpr Fields<11, IntArray, IntArray, IntArray, IntArray, IntArray> DSXIA5;
inline constexpr Fields<12, IntArray, IntArray, IntArray, IntArray, IntArray, IntArray> DSXIA6;
inline constexpr Fields<13, RealField> DSXR;
inline constexpr Fields<14, RealField, RealField> DSXR2;
inline constexpr Fields<15, RealField, RealField, RealField> DSXR3;
inline constexpr Fields<16, RealField, RealField, RealField, RealField> DSXR4;
inline constexpr Fields<17, RealField, RealField, RealField, RealField, RealField> DSXR5;
inline constexpr Fields<18, RealField, RealField, RealField, RealField, RealField, RealField> DSXR6;
inline constexpr Fields<19, RealArray> DSXRA;
inline constexpr Fields<20, RealArray, RealArray> DSXRA2;
inline constexpr Fields<21, RealArray, RealArray, RealArray> DSXRA3;
inline constexpr Fields<22, RealArray, RealArray, RealArray, RealArray> DSXRA4;
inline constexpr Fields<23, RealArray, RealArray, RealArray, RealArray, RealArray> DSXRA5;
inline constexpr Fields<24, RealArray, RealArray, RealArray, RealArray, RealArray, RealArray> DSXRA6;
inline constexpr Fields<25, TextField> DSXC;
inline constexpr Fields<26, TextField, TextField> DSXC2;
inline constexpr Fields<27, TextField, TextField, TextField> DSXC3;
inline constexpr Fields<28, TextField, TextField, TextField, TextField> DSXC4;
inline constexpr Fields<29, TextField, TextField, TextField, TextField, TextField> DSXC5;
inline constexpr Fields<30, TextField, TextField, TextField, TextField, TextField, TextField> DSXC6;
inline constexpr Fields<31, TextArray> DSXCA;
inline constexpr Fields<32, TextArray, TextArray> DSXCA2;
inline constexpr Fields<33, TextArray, TextArray, TextArray> DSXCA3;
inline constexpr Fields<34, TextArray, TextArray, TextArray, TextArray> DSXCA4;
inline constexpr Fields<35, TextArray, TextArray, TextArray, TextArray, TextArray> DSXCA5;
// With five arguments a field, this one takes 30 after mode, table and record.
inline constexpr Fields<36, TextArray, TextArray, TextArray, TextArray, TextArray, TextArray> DSXCA6;
inline constexpr Fields<37, DbleField> DSXD;
inline constexpr Fields<38, DbleField, DbleField> DSXD2;
inline constexpr Fields<39, DbleField, DbleField, DbleField> DSXD3;
inline constexpr Fields<40, DbleField, DbleField, DbleField, DbleField> DSXD4;
inline constexpr Fields<41, DbleField, DbleField, DbleField, DbleField, DbleField> DSXD5;
inline constexpr Fields<42, DbleField, DbleField, DbleField, DbleField, DbleField, DbleField> DSXD6;
inline constexpr Fields<43, DbleArray> DSXDA;
inline constexpr Fields<44, DbleArray, DbleArray> DSXDA2;
inline constexpr Fields<45, DbleArray, DbleArray, DbleArray> DSXDA3;
inline constexpr Fields<46, DbleArray, DbleArray, DbleArray, DbleArray> DSXDA4;
inline constexpr Fields<47, DbleArray, DbleArray, DbleArray, DbleArray, DbleArray> DSXDA5;
inline constexpr Fields<48, DbleArray, DbleArray, DbleArray, DbleArray, DbleArray, DbleArray> DSXDA6;
// Arguments follow the order of the kinds: three integers with two each and an array with four
// make 10 after the common three.
inline constexpr Fields<49, IntField, IntField, IntField, IntArray> DSXI3IA;
inline constexpr Fields<50, IntField, IntField, IntField, RealField, RealField, RealField> DSXI3R3;
inline constexpr Fields<51, IntField, IntField, IntField, RealArray> DSXI3RA;
inline constexpr Fields<52, IntField, IntField, IntField, TextField, TextField> DSXI3C2;
inline constexpr Fields<53, IntArray, RealField, RealField, RealField> DSXIAR3;
inline constexpr Fields<54, IntArray, RealArray> DSXIARA;
inline constexpr Fields<55, IntArray, TextField, TextField> DSXIAC2;
inline constexpr Fields<56, RealField, RealField, RealField, RealArray> DSXR3RA;
inline constexpr Fields<57, RealField, RealField, RealField, TextField, TextField> DSXR3C2;
inline constexpr Fields<58, RealArray, TextField, TextField> DSXRAC2;
inline constexpr Fields<59, IntField, IntField, IntArray, RealField> DSXI2IAR;
inline constexpr Fields<60, IntField, IntField, IntArray, RealArray> DSXI2IARA;
inline constexpr Fields<61, IntField, IntField, IntArray, TextField> DSXI2IAC;
inline constexpr Fields<62, IntField, IntField, RealField, RealArray> DSXI2RRA;
inline constexpr Fields<63, IntField, IntField, RealField, TextField> DSXI2RC;
inline constexpr Fields<64, IntField, IntField, RealArray, TextField> DSXI2RAC;
inline constexpr Fields<65, IntArray, RealField, RealArray> DSXIARRA;
inline constexpr Fields<66, IntArray, RealField, TextField> DSXIARC;
inline constexpr Fields<67, IntArray, RealArray, TextField> DSXIARAC;
inline constexpr Fields<68, RealField, RealArray, TextField> DSXRRAC;
inline constexpr Fields<69, IntField, IntArray, RealField, RealArray> DSXIIARRA;
inline constexpr Fields<70, IntField, IntArray, RealField, TextField> DSXIIARC;
inline constexpr Fields<71, IntField, IntArray, RealArray, TextField> DSXIIARAC;
inline constexpr Fields<72, IntField, RealField, RealArray, TextField> DSXIRRAC;
// The longest mixed row: 4 + 2 + 4 + 3 = 13 arguments after the common three.
inline constexpr Fields<73, IntArray, RealField, RealArray, TextField> DSXIARRAC;
// clang-format on

} // namespace quav
