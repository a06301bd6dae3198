/*
 * Checks a sorted key list against a plain vector taken through the same random insertions and
 * erasures, with one key shared by all records so that only the address tells them apart.
 */
#include "database/sortedkeys.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <random>

namespace quav {
namespace {

TEST(SortedKeys, FindEachOfManyRecordsWithEqualKeysAndNoneThatIsGone) {
    const SortedKeys::Digit key = 1;
    const auto read = [](int, SortedKeys::Digit*) { ADD_FAILURE() << "the list was given all keys"; };
    SortedKeys list(1);
    std::vector<int> records;
    std::mt19937 random(20260801);
    const auto pick = [&](int n) { return std::uniform_int_distribution<int>(0, n - 1)(random); };

    for (int newest = 0; newest < 20000;) {
        int gone = 0;
        for (int changes = pick(10); changes > 0; --changes) {
            // Each record goes in at the upper bound of the key, so push_back mirrors the order.
            // At 400 records only erasing is possible, at none only inserting.
            if (pick(400) >= list.size()) {
                list.insert(list.upper(&key, read), &key, ++newest);
                records.push_back(newest);
            } else {
                const int position = pick(list.size());
                gone = records[static_cast<std::size_t>(position)];
                records.erase(records.begin() + position);
                list.erase(list.at(position));
            }
        }
        const int any = records.empty() ? 0 : records[static_cast<std::size_t>(pick(list.size()))];
        // A missing address must give the end position. If nothing was erased, gone stays 0, which
        // no record has.
        for (const int address : {gone, any})
            ASSERT_EQ(list.position(list.find(address, list.lower(&key, read), list.upper(&key, read))),
                      std::ranges::find(records, address) - records.begin());
    }
}

} // namespace
} // namespace quav
