/*
 * Holds the orders of keys as sorted lists and brings their index trees up to date later. order_of
 * makes an order on first use; searches then go to its list, and changed_from notes where the tree
 * has fallen behind. Entering and removing records resize the tree at once, but its entries wait
 * for store_key_orders. A new record stands in newest, outside the sorted list, until its key is
 * stored or it has to make way. Records are found in the list by the key they hold, so one must be
 * taken out before its key changes.
 */
#include "database/keyorders.h"

#include "database/errors.h"
#include "database/indextree.h"
#include "database/layout.h"
#include "database/sortedkeys.h"

#include <algorithm>
#include <array>
#include <memory>
#include <utility>
#include <vector>

namespace quav {
namespace {

// Bit of an order in the orders mask of the table's state; the mask is 3 when both are kept.
constexpr int order_bit(bool reverse) {
    return reverse ? 2 : 1;
}

using Digit = SortedKeys::Digit;

/// One order of one key. While it is not kept it is only the tree, which grows with the table, so that sorting needs no
/// room that could be missing.
class Order {
public:
    // sorted starts with 0 digits because digits_ is declared after it and has no size yet;
    // set({}) then gives the list the right one. Three key words need (3 + 1) / 2 = 2 digits.
    Order(Directory& directory, int IDFLD, bool reverse)
        : sorted(0), tree(directory, IDFLD, reverse), directory_(directory), table_(directory.field(IDFLD).table),
          first_(static_cast<std::size_t>(offset_words(directory.field(IDFLD)))),
          words_(static_cast<std::size_t>(key_words(directory.field(IDFLD)))), reverse_(reverse),
          digits_((words_ + 1) / 2) {
        set({});
    }

    void set(std::span<const int> addresses) { sorted = SortedKeys(static_cast<int>(digits_.size()), addresses); }
    int size() const { return sorted.size() + (newest != -1); }

    SortedKeys::Place lower(const Digit* key) { return sorted.lower(key, Reader{*this}); }
    SortedKeys::Place upper(const Digit* key) { return sorted.upper(key, Reader{*this}); }

    /// A key as the list compares it; good until the next one is asked for.
    const Digit* digits(std::span<const std::int32_t> key) {
        convert(key, digits_.data());
        return digits_.data();
    }
    const Digit* digits_of(int address) { return digits(key_of(address)); }
    /// The key that a record holds.
    std::span<const std::int32_t> key_of(int address) const {
        if (!directory_.holds(address)) DSSTOP(-3, "DSIFND", {address, 0});
        const std::int32_t* const record = directory_.word(word_of(address));
        if (record[own_address] != address || record[block_table] != table_)
            DSSTOP(-3, "DSIFND", {address, record[own_address]});
        if (static_cast<std::size_t>(record[block_size]) <= first_ + words_)
            DSSTOP(-3, "DSIFND", {address, record[block_size]});
        return {record + first_, words_};
    }

    bool less(int a, int b) const {
        const auto x = key_of(a);
        const auto y = key_of(b);
        // Must rank keys just as their digits do, since sort uses it where the first digits are
        // equal: words are compared with their sign, in reverse from the last to the first.
        if (!reverse_) return std::ranges::lexicographical_compare(x, y);
        return std::lexicographical_compare(x.rbegin(), x.rend(), y.rbegin(), y.rend());
    }

    bool kept = false;
    SortedKeys sorted;
    int newest = -1; ///< stands behind the sorted ones: a record whose key has not been stored yet
    IndexTree tree;
    int changed_from = unchanged; ///< the position, from 0, from which on the tree is not up to date
    static constexpr int unchanged = INT32_MAX;

private:
    // Gives the list the digits of a stored record. It writes to the buffer it is handed and not
    // to digits_, so a key made by digits stays good through a search.
    struct Reader {
        const Order& order;
        void operator()(int address, Digit* digits) const { order.convert(order.key_of(address), digits); }
    };

    /// Two words make a digit; numbers are moved up so that they compare without a sign.
    void convert(std::span<const std::int32_t> key, Digit* digits) const {
        // Flipping the top bit turns -1 into 0x7FFFFFFF and 0 into 0x80000000, which keeps their
        // order when compared unsigned. In reverse the last word comes first: key {1, 2, 3} is
        // read as 3, 2, 1.
        const auto word = [&](std::size_t i) {
            return Digit{static_cast<std::uint32_t>(key[reverse_ ? words_ - 1 - i : i]) ^ 0x80000000U};
        };
        // An odd last word is filled up with 0. All keys of an order have the same length, so this
        // never decides a comparison.
        for (std::size_t i = 0; i < words_; i += 2) *digits++ = word(i) << 32 | (i + 1 < words_ ? word(i + 1) : 0);
    }

    Directory& directory_;
    int table_;
    std::size_t first_;
    std::size_t words_;
    bool reverse_;
    std::vector<Digit> digits_;
};

} // namespace

class KeyOrders {
public:
    explicit KeyOrders(int fields) : orders_(static_cast<std::size_t>(fields) + 1) {}

    static KeyOrders& of(Directory& directory) {
        if (!directory.key_orders) directory.key_orders = std::make_shared<KeyOrders>(directory.control().max_fields);
        return *directory.key_orders;
    }
    std::unique_ptr<Order>& operator()(int IDFLD, bool reverse) {
        return orders_[static_cast<std::size_t>(IDFLD)][reverse];
    }
    std::size_t fields() const { return orders_.size() - 1; }

    bool changed = false;

private:
    std::vector<std::array<std::unique_ptr<Order>, 2>> orders_;
};

namespace {

bool is_kept(Directory& directory, const FieldDescriptor& field, bool reverse) {
    return (directory.state(field.key_table).orders & order_bit(reverse)) != 0;
}

/// Sorts all records of a table into an order.
void sort(Directory& directory, Order& order, int IDTAB) {
    const int records = directory.state(IDTAB).records;
    struct Entry {
        Digit first;
        int address;
    };
    std::vector<Entry> entries;
    entries.reserve(static_cast<std::size_t>(records));
    int next = directory.state(IDTAB).first;
    // The chain is followed for at most as many records as the state counts, so one that runs in a
    // circle ends too; a shorter one stops the run. digits_of checks each record before its link
    // is read.
    for (; next != -1 && entries.size() < static_cast<std::size_t>(records);
         next = directory.word(word_of(next))[next_block])
        entries.push_back({*order.digits_of(next), next});
    if (entries.size() < static_cast<std::size_t>(records)) DSSTOP(-3, "DSSORT", {IDTAB, records});
    // The copied first digit spares reading both records unless it is equal. The stable sort
    // leaves records with the same key in the order of the table's chain.
    std::ranges::stable_sort(entries, [&](const Entry& a, const Entry& b) {
        return a.first != b.first ? a.first < b.first : order.less(a.address, b.address);
    });

    std::vector<int> addresses;
    addresses.reserve(entries.size());
    for (const Entry& entry : entries) addresses.push_back(entry.address);
    order.set(addresses);
    order.kept = true;
    order.changed_from = 0;
    KeyOrders::of(directory).changed = true;
}

/// An order of a table with so many records.
Order& order_of(Directory& directory, int IDFLD, bool reverse, int records) {
    KeyOrders& orders = KeyOrders::of(directory);
    std::unique_ptr<Order>& order = orders(IDFLD, reverse);
    // records must be the number the tree was built for. It matters only here, when the tree is
    // first read: enter_into_keys passes one less than the state already counts.
    if (!order) {
        order = std::make_unique<Order>(directory, IDFLD, reverse);
        order->kept = is_kept(directory, directory.field(IDFLD), reverse);
        order->tree.read_blocks(records);
        if (order->kept) order->set(order->tree.read_entries(records));
    }
    return *order;
}

int records_of(Directory& directory, int IDFLD) {
    return directory.state(directory.field(IDFLD).table).records;
}

/// The order that a search is for. When it is not kept, the run stops with an error.
Order& order_to_search(Directory& directory, int IDFLD, bool reverse, int error, TextIn routine) {
    if (directory.key_orders)
        if (Order* const order = (*directory.key_orders)(IDFLD, reverse).get(); order != nullptr && order->kept)
            return *order;
    if (!is_kept(directory, directory.field(IDFLD), reverse)) DSSTOP(error, routine, {IDFLD});
    return order_of(directory, IDFLD, reverse, records_of(directory, IDFLD));
}

void change(Directory& directory, Order& order, int position) {
    order.changed_from = std::min(order.changed_from, position);
    KeyOrders::of(directory).changed = true;
}

void put_in_place(Directory& directory, Order& order, int IAREC) {
    // The record must hold its new key by now. upper puts it behind equal keys: 7 into 3, 7, 7, 9
    // goes to position 3, counted from 0.
    const Digit* const key = order.digits_of(IAREC);
    const SortedKeys::Place place = order.upper(key);
    change(directory, order, order.sorted.position(place));
    order.sorted.insert(place, key, IAREC);
}
void put_newest_in_place(Directory& directory, Order& order) {
    if (order.newest != -1) put_in_place(directory, order, std::exchange(order.newest, -1));
}

void take_out(Directory& directory, Order& order, int IAREC) {
    // A waiting record is not in the list, and the tree was marked as changed when it was entered,
    // so nothing else is to be done.
    if (order.newest == IAREC) {
        order.newest = -1;
        return;
    }
    const Digit* const key = order.digits_of(IAREC);
    // Equal keys stand side by side, so the address is looked for between lower and upper only.
    // This works only while the record still holds the key it was sorted by.
    const SortedKeys::Place last = order.upper(key);
    const SortedKeys::Place place = order.sorted.find(IAREC, order.lower(key), last);
    if (place == last) DSSTOP(-2, "DSIKYX");
    change(directory, order, order.sorted.position(place));
    order.sorted.erase(place);
}

/// Calls a routine for each order of each of a table's keys, kept or not.
/// @param records  in the orders
template <typename Routine>
void for_each_order(Directory& directory, int IDTAB, int records, Routine routine) {
    for (int i = directory.table(IDTAB).first_field; i != 0; i = directory.field(i).next) {
        const KindLayout& layout = layout_of(directory.field(i).kind);
        if (!layout.key) continue;
        // Both are read before the tree of one changes: the file tells the number of their levels only once.
        Order* const reverse = layout.two_way ? &order_of(directory, i, true, records) : nullptr;
        routine(order_of(directory, i, false, records));
        if (reverse != nullptr) routine(*reverse);
    }
}

} // namespace

void store_key_orders(Directory& directory) {
    if (!directory.key_orders || !directory.key_orders->changed) return;
    KeyOrders& orders = *directory.key_orders;
    for (int i = 1; i <= static_cast<int>(orders.fields()); ++i) {
        for (const bool reverse : {false, true}) {
            const std::unique_ptr<Order>& order = orders(i, reverse);
            if (!order || order->changed_from == Order::unchanged) continue;
            // Comes before changed_from is read, because putting the newest record in place can
            // lower it.
            put_newest_in_place(directory, *order);
            // Blocks are written whole: with 10 entries in each, a change at 23 means writing from
            // 20 on.
            const int start = order->tree.block_start(std::exchange(order->changed_from, Order::unchanged));
            // An order that is not kept passes no addresses, which clears its blocks from there
            // on.
            order->tree.write(start, order->kept ? order->sorted.addresses_from(start) : std::vector<int>());
        }
    }
    orders.changed = false;
}

void enter_into_keys(Directory& directory, int IDTAB, int IAREC, int& ISTAT) {
    ISTAT = 0;
    const int records = directory.state(IDTAB).records;
    // All trees get their room before any order takes the record. If one fails, the second pass
    // shrinks them all to the former size and no order has it.
    for_each_order(directory, IDTAB, records - 1, [&](Order& order) {
        if (ISTAT == 0) order.tree.fit(records, ISTAT);
    });
    for_each_order(directory, IDTAB, records - 1, [&](Order& order) {
        if (ISTAT != 0) return order.tree.shrink(records - 1);
        if (order.kept) {
            // Only one record can wait, so the former one is sorted in by the key it holds now.
            put_newest_in_place(directory, order);
            order.newest = IAREC;
        }
        change(directory, order, records - 1);
    });
}

void remove_from_keys(Directory& directory, int IDTAB, int IAREC) {
    const int records = directory.state(IDTAB).records;
    for_each_order(directory, IDTAB, records, [&](Order& order) {
        if (order.kept) take_out(directory, order, IAREC);
        order.tree.shrink(records - 1);
        // take_out has seen to the kept orders; the others are marked here, as a lost block
        // changes the level above.
        if (!order.kept) change(directory, order, records - 1);
    });
}

void store_key(Directory& directory, int IAREC, std::span<std::int32_t> record, int IDFLD,
               std::span<const std::int32_t> value) {
    const FieldDescriptor& field = directory.field(IDFLD);
    const std::span<std::int32_t> stored = record.subspan(static_cast<std::size_t>(offset_words(field)), value.size());
    const bool same = std::ranges::equal(stored, value);
    std::array<Order*, 2> orders{};
    for (const bool reverse : {false, true}) {
        if (!is_kept(directory, field, reverse)) continue;
        Order& order = order_of(directory, IDFLD, reverse, records_of(directory, IDFLD));
        // An unchanged key keeps its place among equal ones, but a record still in newest has to
        // be sorted in even then.
        if (same && order.newest != IAREC) continue;
        take_out(directory, order, IAREC);
        orders[reverse] = &order;
    }
    // The copy lies between the two loops because take_out finds the record by the old key and
    // put_in_place sorts it by the new one, in both orders.
    std::ranges::copy(value, stored.begin());
    for (const bool reverse : {false, true})
        if (orders[reverse] != nullptr) put_in_place(directory, *orders[reverse], IAREC);
}

KeyPlace find_key(Directory& directory, int IDFLD, bool reverse, std::span<const std::int32_t> value) {
    Order& order = order_to_search(directory, IDFLD, reverse, -2, "DSIFND");
    const Digit* const key = order.digits(value);
    const SortedKeys::Place place = order.lower(key);
    // With keys 3, 5, 5 and 9, a search for 5 gives position 2 and its record, one for 7 gives
    // position 4 and -1.
    const int position = order.sorted.position(place) + 1;
    if (order.sorted.has_key(place, key)) return {position, order.sorted.address(place)};
    // The newest record is not in the sorted list, so it is compared by itself; as it stands last,
    // its position is size().
    if (order.newest != -1 && std::ranges::equal(order.key_of(order.newest), value))
        return {order.size(), order.newest};
    return {position, -1};
}

int record_at_position(Directory& directory, int IDFLD, bool reverse, int position) {
    Order& order = order_to_search(directory, IDFLD, reverse, -98, "DSADIX");
    const int address =
        position > order.sorted.size() ? order.newest : order.sorted.address(order.sorted.at(position - 1));
    order.key_of(address); // stops when the file named a record that is none
    return address;
}

void stop_order(Directory& directory, int IDFLD, bool reverse) {
    const FieldDescriptor& field = directory.field(IDFLD);
    if (!is_kept(directory, field, reverse)) return;
    Order& order = order_of(directory, IDFLD, reverse, records_of(directory, IDFLD));
    order.set({});
    order.newest = -1;
    order.kept = false;
    directory.state(field.key_table).orders &= ~order_bit(reverse);
}

void start_order(Directory& directory, int IDFLD, bool reverse) {
    const FieldDescriptor& field = directory.field(IDFLD);
    if (is_kept(directory, field, reverse)) return;
    // The bit is set last: were it set before, a first order_of would read the tree's entries as
    // an order that has not been sorted yet.
    sort(directory, order_of(directory, IDFLD, reverse, records_of(directory, IDFLD)), field.table);
    directory.state(field.key_table).orders |= order_bit(reverse);
}

} // namespace quav
