#pragma once
#include "database/fields.h"
#include "services/text/text.h"

#include <algorithm>
#include <array>
#include <span>
#include <vector>

namespace quav {

/// A field of the application's tables, known by its name. The numbers behind the name are looked up at first use and
/// again when another database is open. A name that the database does not have stops the run.
///
///     NamedField name("MAT.NAME");
///     if (name.text<8>(record) == wanted) ...
///
/// One value or list a call; loops that move many fields of many records take the numbers and use DSXRA and its like.
class NamedField {
public:
    explicit constexpr NamedField(TextIn name) : name_(name) {}

    int table() { return resolved().table_; }
    int number() { return resolved().number_; }

    int integer(int record);
    float real(int record);
    template <std::size_t N>
    Text<N> text(int record) {
        Text<N> value;
        get_text(record, value);
        return value;
    }
    /// All values that the record holds: an array, a list or a dynamic field.
    std::vector<int> integers(int record);
    std::vector<float> reals(int record);

    /// The first N reals; 0 in place of those that the record does not hold.
    template <std::size_t N>
    std::array<float, N> first_reals(int record) {
        const std::vector<float> held = reals(record);
        std::array<float, N> first{};
        std::copy_n(held.begin(), std::min(N, held.size()), first.begin());
        return first;
    }
    /// The same for texts of up to N characters.
    template <std::size_t N>
    std::vector<Text<N>> texts(int record) {
        std::vector<Text<N>> values(static_cast<std::size_t>(held(record)));
        get_texts(record, values);
        return values;
    }

    void put(int record, int value);
    void put(int record, float value);
    /// A text is cut to the length of the field.
    void put(int record, TextIn value);
    /// The values replace a dynamic field's list; in an array they take the first places.
    void put(int record, std::span<const int> values);
    void put(int record, std::span<const float> values);
    void put(int record, TextsIn values);
    /// The values go behind a dynamic field's list.
    void add(int record, std::span<const int> values);
    void add(int record, std::span<const float> values);

    /// The first record of the table whose text key this field is, -1 when there is none.
    int find(TextIn key);
    /// All records of the table, in the order in which they were made. A loop may delete the record that it is at.
    std::vector<int> records();

private:
    NamedField& resolved();
    /// Number of values in the record's array, list or dynamic field.
    int held(int record);
    /// Of a field that is not dynamic: values that fit and that are there, characters of each text.
    struct Lengths {
        int room = 0;
        int used = 0;
        int characters = 0;
    };
    Lengths lengths_in(int record);
    void get_text(int record, TextOut value);
    void get_texts(int record, TextsOut values);

    Text<16> name_;
    int table_ = 0;
    int number_ = 0;
    int dynamic_kind_ = 0;
    int unit_ = 0;
    int directory_ = 0;
};

/// Whether a new record has found room for all its values. In a full database what there is of it is deleted, and the
/// user is told.
/// @param record  -1 when there was no room at all
bool stored_whole(NamedField& key, int record, TextIn name);

/// Number of records in a table.
int records_in(TextIn table);

} // namespace quav
