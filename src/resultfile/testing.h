#pragma once
#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <functional>
#include <initializer_list>
#include <map>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Makes results files (".VQN") like those of the analysis programs. It shares nothing with what reads them.
//
// A file is a row of 8-byte words, the lowest byte first. Its first page is the control directory:
//
//     KELDOR   precision flag, length | FILENAME | ALLOCATE | RESULTS, one a result set | IEND
//
// The records follow, then for each result set the pointer tables and headers of its data groups and its "PTAB" block,
// which lists the headers. IEXT leads to a part of the directory that stands elsewhere.

namespace quav::testing {

/// The forms in which users' files come. All hold the same.
struct ResultsFileForm {
    int precision = 1;             ///< directory and tables hold 4-byte (1) or 8-byte integers (2)
    bool wide_records = false;     ///< records are 8-byte reals, all but texts
    bool expanded_headers = false; ///< each dimension of a data group in a word of its own
    bool scattered = false;        ///< an IEXT stands before each result set
    std::int64_t records_at = 0;   ///< word address of the first record; what lies before it takes no place on the disk
};

/// Damages a record while it is written. It gets the data group's name and all values, the record's length first.
using ResultsFileDamage = std::function<void(const std::string& group, std::vector<double>& record)>;

/// Result sets, their data groups and the records of these, in the order in which they are given.
///
///     ResultsFileWriter file({.precision = 2});
///     file.result_set(1);
///     file.group("GCOORD", 21);
///     file.record({7, 0.5, 0.25, 0}); // node 7
///     file.text_group("TDSETNAM");
///     file.text_record(3, "deck");
///     file.save("PANEL.VQN");
class ResultsFileWriter {
public:
    explicit ResultsFileWriter(const ResultsFileForm& form = {}, ResultsFileDamage damage = {})
        : form_(form), damage_(std::move(damage)) {
        start_ = 8 * std::max<std::int64_t>(page, form.records_at - 1);
    }

    /// Begins the data of a superelement.
    void result_set(int reference) { sets_.push_back({reference, {}}); }

    /// Begins a data group.
    /// @param type  10 x the kind of its records + the number of their reference values (0 to 3)
    void group(std::string_view name, int type) {
        chains_.clear();
        sets_.back().groups.push_back({std::string(name), type, form_.wide_records && type / 10 != 4, {}, 0});
    }
    void text_group(std::string_view name) { group(name, 41); }

    /// A record from its second value on: the first, its length, comes by itself. The reference values are taken from
    /// where its kind has them; without any it is the next one of its group.
    void record(std::span<const double> values) {
        Group& g = current();
        const auto value = [&](std::size_t position) {
            return position - 2 < values.size() ? static_cast<int>(std::lround(values[position - 2])) : 0;
        };
        const int kind = g.type / 10;
        References r = {1, 1, 1};
        switch (g.type % 10) {
        case 0:
            r[0] = static_cast<int>(g.slots.size()) + 1;
            break;
        case 1:
            r[0] = value(kind == 3 ? 3 : 2);
            break;
        case 2:
            r = {value(2), value(kind == 5 ? 6 : 3), 1};
            break;
        default:
            r = {value(2), value(3), value(4)};
        }
        align(g.wide ? 8 : 4);
        if (kind == 5) chain(g, r);
        if (kind != 5 || !chains_.contains(r)) g.slots.push_back({r, place()});
        if (kind == 5) chains_[r] = place();
        std::vector<double> all = {static_cast<double>(values.size() + 1)};
        all.insert(all.end(), values.begin(), values.end());
        if (damage_) damage_(g.name, all);
        for (const double v : all) put_real(v, g.wide);
    }
    void record(std::initializer_list<double> values) { record(std::span(values.begin(), values.size())); }

    /// A record of a text group: a name (none when blank) and lines.
    void text_record(int reference, std::string_view name, const std::vector<std::string>& lines = {}) {
        std::size_t longest = 0;
        std::string items;
        if (!name.empty()) items += text_item(name);
        for (const std::string& line : lines) {
            longest = std::max(longest, line.size());
            items += text_item(line);
        }
        align(4);
        current().slots.push_back({{reference, 1, 1}, place()});
        put_real(static_cast<double>(4 + items.size() / 4), false);
        put_real(reference, false);
        put_real(name.empty() ? 0 : 100 + static_cast<double>(name.size()), false);
        put_real(100 * static_cast<double>(lines.size()) + static_cast<double>(longest), false);
        body_ += items;
    }
    /// A record of "DATE" or "TEXT", groups of type 40: lines alone.
    void lines_record(const std::vector<std::string>& lines) {
        std::size_t longest = 0;
        std::string items;
        for (const std::string& line : lines) {
            longest = std::max(longest, line.size());
            items += text_item(line);
        }
        align(4);
        Group& g = current();
        g.slots.push_back({{static_cast<int>(g.slots.size()) + 1, 1, 1}, place()});
        put_real(static_cast<double>(5 + items.size() / 4), false);
        put_real(0, false);
        put_real(0, false);
        put_real(static_cast<double>(lines.size()), false);
        put_real(static_cast<double>(longest), false);
        body_ += items;
    }

    /// Writes the file; nothing can be added afterwards.
    void save(const std::filesystem::path& path) {
        const std::string directory = finish(path.filename().string());
        std::ofstream out(path, std::ios::binary);
        out << directory;
        out.seekp(start_);
        out << body_;
        if (!out.flush()) throw std::runtime_error("cannot write " + path.string());
    }

    /// Where the saved file keeps what leads a reader: byte positions of all 4-byte items of directory, headers and
    /// pointer tables, and of the first items of each record with what stands before it.
    std::vector<std::int64_t> leading_items() const {
        std::vector<std::int64_t> items;
        const auto add = [&](std::int64_t first, std::int64_t last) {
            for (std::int64_t at = first; at < last; at += 4) items.push_back(at);
        };
        add(0, directory_length_);
        for (const Set& set : sets_)
            for (const Group& g : set.groups)
                for (const Slot& slot : g.slots)
                    add(slot.place - (g.type / 10 == 5 ? 8 : 0), slot.place + 6 * (g.wide ? 8 : 4));
        add(tables_at_, start_ + static_cast<std::int64_t>(body_.size()));
        return items;
    }

private:
    static constexpr std::int64_t page = 1024;
    using References = std::array<int, 3>;
    struct Slot {
        References references;
        std::int64_t place; // of the record in the file, in bytes
    };
    struct Group {
        std::string name;
        int type;
        bool wide;
        std::vector<Slot> slots;
        std::int64_t header; // its place
    };
    struct Set {
        int reference;
        std::vector<Group> groups;
    };

    Group& current() { return sets_.back().groups.back(); }
    std::int64_t place() const { return start_ + static_cast<std::int64_t>(body_.size()); }
    void align(std::size_t bytes) { body_.resize((body_.size() + bytes - 1) / bytes * bytes); }

    template <typename T>
    static void append(std::string& to, T value) {
        static_assert(std::endian::native == std::endian::little);
        const auto bytes = std::bit_cast<std::array<char, sizeof(T)>>(value);
        to.append(bytes.data(), bytes.size());
    }
    void put_real(double value, bool wide) {
        if (wide) {
            append(body_, value);
        } else {
            append(body_, static_cast<float>(value));
        }
    }
    /// An integer of tables and headers.
    void put_integer(std::int64_t value) {
        if (form_.precision == 2) {
            append(body_, value);
        } else {
            append(body_, narrow(value));
        }
    }
    static std::int32_t narrow(std::int64_t value) {
        if (value > INT32_MAX) throw std::runtime_error("too long for a file of 4-byte integers");
        return static_cast<std::int32_t>(value);
    }
    /// Addresses count from 1: in 4-byte items or in words.
    static std::int64_t item_address(std::int64_t place) { return place / 4 + 1; }
    static std::int64_t word_address(std::int64_t place) { return place / 8 + 1; }
    /// In the unit of tables and headers.
    std::int64_t table_address(std::int64_t place) const {
        return form_.precision == 2 ? word_address(place) : item_address(place);
    }
    static std::int64_t record_address(const Group& g, std::int64_t place) {
        return g.wide ? word_address(place) : item_address(place);
    }

    /// A text among 4-byte items: 256 x characters + items, then four characters an item.
    static std::string text_item(std::string_view text) {
        const std::size_t items = (text.size() + 3) / 4 + 1;
        std::string item;
        append(item, static_cast<std::int32_t>(256 * text.size() + items));
        item += text;
        item.resize(4 * items, ' ');
        return item;
    }
    static std::string name_item(std::string_view name) {
        std::string padded(name);
        padded.resize(8, ' ');
        return text_item(padded);
    }
    /// A name among the integers of tables and headers: in 8-byte ones each item has a word of its own.
    void put_name(std::string_view name) {
        const std::string items = name_item(name);
        if (form_.precision == 1) {
            body_ += items;
            return;
        }
        append(body_, std::int64_t{2051});
        for (const std::size_t four : {4, 8}) body_ += items.substr(four, 4) + "    ";
    }

    /// The value before a chained record tells where the next one with its reference values stands, 0 for none.
    void chain(const Group& g, const References& r) {
        const std::size_t bytes = g.wide || form_.precision == 2 ? 8 : 4;
        body_.append(bytes, '\0');
        const auto last = chains_.find(r);
        if (last == chains_.end()) return;
        std::string next;
        const std::int64_t address = record_address(g, place());
        if (bytes == 8) {
            append(next, address);
        } else {
            append(next, narrow(address));
        }
        body_.replace(static_cast<std::size_t>(last->second - start_) - bytes, bytes, next);
    }

    /// The pointer table of a group and the header that describes it.
    void put_group(Group& g) {
        const int references = g.type % 10;
        References used{};
        for (const Slot& slot : g.slots)
            for (std::size_t i = 0; i < 3; ++i) used[i] = std::max(used[i], slot.references[i]);
        const References room = {used[0] + 3, references < 2 ? 1 : used[1] + 2, references < 3 ? 1 : used[2] + 1};
        const std::int64_t slots = std::int64_t{room[0]} * room[1] * room[2];
        std::vector<std::int64_t> table(static_cast<std::size_t>(slots) + 1);
        for (const Slot& slot : g.slots) {
            const References& r = slot.references;
            const std::int64_t position = (std::int64_t{r[0] - 1} * room[1] + r[1] - 1) * room[2] + r[2];
            table[static_cast<std::size_t>(position)] = record_address(g, slot.place);
        }
        align(8);
        const std::int64_t base = table_address(place());
        for (const std::int64_t address : table) put_integer(address);

        align(8);
        g.header = place();
        put_name(g.name);
        const std::int64_t type = g.type + (g.wide ? 200 : 0);
        const int limit = references == 3 ? 1000 : references == 2 ? 100000 : INT32_MAX;
        const bool fits =
            references < 2 || (room[0] < (references == 3 ? 2000 : 20000) && room[1] < limit && room[2] < limit);
        if (form_.expanded_headers || !fits) {
            for (const std::int64_t word : {std::int64_t{9}, type, base}) put_integer(word);
            for (std::size_t i = 0; i < 3; ++i) {
                const bool counts = i == 0 || static_cast<int>(i) < references;
                put_integer(counts ? used[i] : 0);
                put_integer(counts ? room[i] : 0);
            }
            return;
        }
        const auto packed = [&](const References& r) {
            if (references < 2) return std::int64_t{r[0]};
            return references == 2 ? std::int64_t{100000} * r[0] + r[1]
                                   : std::int64_t{1000000} * r[0] + 1000 * r[1] + r[2];
        };
        for (const std::int64_t word : {std::int64_t{5}, type, base, packed(used), packed(room)}) put_integer(word);
    }

    /// The groups of a result set and the block that lists them; its place.
    std::int64_t put_set(Set& set) {
        for (Group& g : set.groups) put_group(g);
        align(8);
        const std::int64_t block = place();
        put_name("PTAB");
        // One place more than there are groups: a group that was deleted. Beyond 8192 stands something else.
        const auto places = static_cast<std::int64_t>(set.groups.size()) + 1;
        for (const std::int64_t word :
             {std::int64_t{5}, std::int64_t{0}, std::int64_t{0}, places + 8192, std::int64_t{0}})
            put_integer(word);
        put_integer(0);
        put_integer(0);
        for (const Group& g : set.groups) put_integer(table_address(g.header));
        return block;
    }

    /// An entry of the control directory, which holds 4-byte items whatever the precision.
    static std::string entry(std::string_view name, std::initializer_list<std::int32_t> values) {
        std::string items = name_item(name);
        append(items, static_cast<std::int32_t>(values.size() + 1));
        for (const std::int32_t value : values) append(items, value);
        return items;
    }
    static std::int32_t low(std::int64_t value) { return static_cast<std::int32_t>(value); }
    static std::int32_t high(std::int64_t value) { return static_cast<std::int32_t>(value >> 32); }
    std::string set_entry(int reference, std::int64_t block) const {
        const std::int64_t address = table_address(block);
        if (form_.precision == 2) return entry("RESULTS", {reference, low(address), high(address)});
        return entry("RESULTS", {reference, narrow(address)});
    }
    std::string continuation(std::int64_t place) const {
        const std::int64_t address = item_address(place);
        return entry("IEXT", {0, low(address), form_.precision == 2 ? high(address) : 0, 0});
    }

    /// Adds what follows the records. Returns the first page.
    std::string finish(std::string_view file) {
        align(8);
        tables_at_ = place();
        std::vector<std::int64_t> blocks;
        for (Set& set : sets_) blocks.push_back(put_set(set));

        const std::string end = entry("IEND", {0, 0, 0, 0});
        std::string rest = end;
        for (std::size_t i = sets_.size(); i-- > 0;) {
            rest = set_entry(sets_[i].reference, blocks[i]) + rest;
            if (!form_.scattered) continue;
            align(8);
            const std::int64_t part = place();
            body_ += rest;
            rest = continuation(part);
        }
        align(8);

        const std::int64_t words = place() / 8;
        std::string first;
        if (form_.precision == 2) {
            first = entry("KELDOR", {0, 1, 2, low(words), high(words), 0});
        } else if (form_.expanded_headers) {
            first = entry("KELDOR", {narrow(2 * words), 1, 1});
        } else {
            first = entry("KELDOR", {narrow(2 * words), 1}); // the oldest files do not tell their precision
        }
        const std::string name = text_item(file.substr(0, 80));
        first += name_item("FILENAME");
        append(first, static_cast<std::int32_t>(name.size() / 4 + 1));
        first += name + account(static_cast<std::int64_t>(first.size() + name.size()), words) + rest;
        if (first.size() > 8 * page) throw std::runtime_error("too many result sets for one page");
        directory_length_ = static_cast<std::int64_t>(first.size());
        first.resize(8 * page);
        return first;
    }

    /// The entry that tells where the file has room: after its last word.
    std::string account(std::int64_t at, std::int64_t words) const {
        std::string items = name_item("ALLOCATE");
        append(items, std::int32_t{21});
        const std::int64_t integers = item_address(at + static_cast<std::int64_t>(items.size()));
        const std::int64_t unit = form_.precision == 2 ? 1 : 2; // words in what addresses count
        const std::int64_t next = unit * words + 1;
        for (const std::int64_t value :
             {std::int64_t{2}, integers, std::int64_t{0}, std::int64_t{0}, next, unit * 1000000000 + 1, next,
              std::int64_t{0}, std::int64_t{0}, std::int64_t{0}}) {
            if (form_.precision == 2) {
                append(items, value);
            } else {
                append(items, narrow(value));
            }
        }
        items.resize(4 * (3 + 21));
        return items;
    }

    ResultsFileForm form_;
    ResultsFileDamage damage_;
    std::vector<Set> sets_;
    std::map<References, std::int64_t> chains_; // last record of each chain in the current group
    std::string body_;                          // the file from `start_` on
    std::int64_t start_;
    std::int64_t tables_at_ = 0;
    std::int64_t directory_length_ = 0;
};

} // namespace quav::testing
