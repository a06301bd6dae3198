#include "services/store/keyedrecords.h"

#include <array>
#include <gtest/gtest.h>
#include <vector>

using namespace quav;

namespace {

struct Record {
    std::vector<int> key;
    int tag;
    int data;
    bool operator==(const Record&) const = default;
};

std::vector<Record> walk(int store, std::size_t key_length, bool remove = false) {
    std::vector<Record> records;
    std::vector<int> key(key_length);
    std::array<int, 1> data{};
    int tag = 0;
    bool found = false;
    for (KRSFST(store, key, tag, data, found); found; KRSNXT(store, key, tag, data, found)) {
        records.push_back({key, tag, data[0]});
        if (remove) KRSDEL(store, key, tag);
    }
    return records;
}

} // namespace

TEST(KeyedRecords, UniqueKeysInOrder) {
    int store = 0;
    KRSNEW(store, 2, 1, true);
    EXPECT_EQ(walk(store, 2), std::vector<Record>{});
    int status = 9;
    KRSPUT(store, std::array{2, -7}, std::array{1}, status);
    EXPECT_EQ(status, 1);
    KRSPUT(store, std::array{2, -7}, std::array{2}, status);
    EXPECT_EQ(status, 0);
    KRSPUT(store, std::array{-5, 9}, std::array{3}, status);
    KRSPUT(store, std::array{2, 1}, std::array{4}, status);
    EXPECT_EQ(walk(store, 2), (std::vector<Record>{{{-5, 9}, 1, 3}, {{2, -7}, 1, 1}, {{2, 1}, 1, 4}}));

    std::array<int, 1> data{};
    int tag = -3;
    bool found = false;
    KRSGET(store, std::array{2, 1}, tag, data, found);
    EXPECT_TRUE(found);
    EXPECT_EQ(tag, 1);
    EXPECT_EQ(data[0], 4);
    KRSGET(store, std::array{2, 2}, tag, data, found);
    EXPECT_FALSE(found);
    KRSFRE(store);
    EXPECT_EQ(store, 0);
    KRSFRE(store);
    EXPECT_EXIT(KRSPUT(store, std::array{1}, {}, status), ::testing::ExitedWithCode(1), "");
}

TEST(KeyedRecords, TagsTellRecordsOfOneKeyApart) {
    int store = 0;
    KRSNEW(store, 1, 1, false);
    int status = 0;
    const auto put = [&](int key, int data) { KRSPUT(store, std::array{key}, std::array{data}, status); };
    for (int i = 1; i <= 3; ++i) put(5, 10 * i);
    put(6, 60);
    std::array<int, 1> data{};
    int tag = 0;
    bool found = false;
    KRSGET(store, std::array{5}, tag, data, found);
    EXPECT_EQ(tag, 3);
    tag = 2;
    KRSGET(store, std::array{5}, tag, data, found);
    EXPECT_EQ(data[0], 20);
    KRSDEL(store, std::array{5}, 3);
    put(5, 31);
    KRSDEL(store, std::array{5}, 2);
    put(5, 41);
    KRSDEL(store, std::array{5}, 99);
    EXPECT_EQ(walk(store, 1), (std::vector<Record>{{{5}, 1, 10}, {{5}, 3, 31}, {{5}, 4, 41}, {{6}, 1, 60}}));
    KRSFRE(store);
}

TEST(KeyedRecords, ManyEqualKeysAreAllKeptAndDeletedWhileWalking) {
    int store = 0;
    KRSNEW(store, 1, 0, false);
    int status = 0;
    for (int i = 0; i < 6000; ++i) KRSPUT(store, std::array{i * 7 % 20}, {}, status);
    EXPECT_EQ(walk(store, 1).size(), 6000U);
    EXPECT_EQ(walk(store, 1, true).size(), 6000U);
    EXPECT_TRUE(walk(store, 1).empty());
    KRSFRE(store);
}
