#include "services/store/keyedrecords.h"

#include "services/text/counted.h"
#include "services/text/helpers.h"

#include <limits>
#include <map>
#include <vector>

namespace quav {

namespace {

struct Store {
    int key_length = 0;
    int data_length = 0;
    bool unique = false;
    /// Data by the words of the key and, behind them, the tag.
    std::map<std::vector<int>, std::vector<int>> records;

    std::vector<int> place(std::span<const int> key, int tag) const {
        const auto words = counted(key, key_length, "KRSPOS");
        std::vector<int> result(words.begin(), words.end());
        result.push_back(tag);
        return result;
    }
    /// The first record behind all those of the key.
    auto behind(std::span<const int> key) { return records.upper_bound(place(key, std::numeric_limits<int>::max())); }
    bool has_key(const std::vector<int>& entry, std::span<const int> key) const {
        return std::equal(entry.begin(), entry.end() - 1, key.begin());
    }
    void deliver(const std::pair<const std::vector<int>, std::vector<int>>& record, int& tag,
                 std::span<int> data) const {
        tag = record.first.back();
        const auto target = counted(data, data_length, "KRSGET");
        std::copy(record.second.begin(), record.second.end(), target.begin());
    }
};

struct Stores {
    std::map<int, Store> by_handle;
    int last_handle = 0;
} stores;

Store& store_of(int handle) {
    const auto found = stores.by_handle.find(handle);
    if (found == stores.by_handle.end()) MSGSYS("KRSPOS");
    return found->second;
}

} // namespace

void KRSNEW(int& handle, int key_length, int data_length, bool unique, int) {
    handle = ++stores.last_handle;
    stores.by_handle[handle] = {std::max(key_length, 1), std::max(data_length, 0), unique, {}};
}

void KRSFRE(int& handle) {
    stores.by_handle.erase(handle);
    handle = 0;
}

void KRSPUT(int handle, std::span<const int> key, std::span<const int> data, int& status) {
    Store& store = store_of(handle);
    const auto next = store.behind(key);
    int tag = 1;
    if (next != store.records.begin() && store.has_key(std::prev(next)->first, key)) {
        status = 0;
        if (store.unique) return;
        tag = std::prev(next)->first.back() + 1;
    }
    const auto words = counted(data, store.data_length, "KRSPUT");
    store.records.emplace_hint(next, store.place(key, tag), std::vector<int>(words.begin(), words.end()));
    status = 1;
}

void KRSGET(int handle, std::span<const int> key, int& tag, std::span<int> data, bool& found) {
    Store& store = store_of(handle);
    tag = std::max(tag, 0);
    auto record = store.records.end();
    if (tag > 0) {
        record = store.records.find(store.place(key, tag));
    } else if (const auto next = store.behind(key); next != store.records.begin()) {
        if (store.has_key(std::prev(next)->first, key)) record = std::prev(next);
    }
    found = record != store.records.end();
    if (found) store.deliver(*record, tag, data);
}

void KRSFST(int handle, std::span<int> key, int& tag, std::span<int> data, bool& found) {
    const auto words = counted(key, store_of(handle).key_length, "KRSFST");
    std::fill(words.begin(), words.end(), INTMIN());
    tag = 0;
    KRSNXT(handle, key, tag, data, found);
}

void KRSNXT(int handle, std::span<int> key, int& tag, std::span<int> data, bool& found) {
    Store& store = store_of(handle);
    tag = std::max(tag, 0);
    const auto next = tag > 0 ? store.records.upper_bound(store.place(key, tag)) : store.behind(key);
    found = next != store.records.end();
    if (!found) return;
    std::copy(next->first.begin(), next->first.end() - 1, key.begin());
    store.deliver(*next, tag, data);
}

void KRSDEL(int handle, std::span<const int> key, int tag) {
    Store& store = store_of(handle);
    store.records.erase(store.place(key, tag));
}

} // namespace quav
