/*
 * Tests the sets by reading the tree records directly as well as through the routines. The first
 * test fills a set with random objects, compares its lowest level with a std::set and counts the
 * nodes. The second looks sets up by name and type after a restart, and checks that a second type
 * ends the program.
 */
#include "database/sets.h"

#include "database/testing.h"

#include <algorithm>
#include <random>
#include <set>
#include <vector>

namespace quav {
namespace {

using testing::field;
using testing::NamedDatabase;
using testing::table;

constexpr int element_type = 12;

int get(TextIn name, int IAREC) {
    int value = 0;
    DSXI(JGET, table(name), IAREC, field(name), value);
    return value;
}

int new_set(TextIn name) {
    int ISET = 0;
    DMNEW(ISET);
    DMADDT(ISET, 1, 0, element_type);
    DSXC(JPUT, table("DM"), ISET, field("SET.NAM"), name, 8);
    return ISET;
}

struct Node {
    // Full length for the read; afterwards the keys are cut to those in use, while the addresses
    // keep all 22 slots.
    std::vector<int> keys = std::vector<int>(22);
    std::vector<int> addresses = std::vector<int>(22);

    explicit Node(int IAREC) {
        int count = 0;
        const int IDTAB = table("D1BTRE");
        DSXIA2(JGET, IDTAB, IAREC, field("D1BAKY"), keys, 22, count, field("D1BAAD"), addresses, 22, count);
        keys.resize(static_cast<std::size_t>(get("D1BNUM", IAREC)));
    }
};

/// The objects of a set, read along the lowest level. Every level must be a ring in ascending order.
std::vector<int> objects(int ISET) {
    int first = get("DMBTRE", ISET);
    for (;;) {
        std::vector<int> keys;
        int IAREC = first;
        do {
            const Node node(IAREC);
            EXPECT_LE(node.keys.size(), 22u);
            keys.insert(keys.end(), node.keys.begin(), node.keys.end());
            const int next = get("D1BISU", IAREC);
            // Both directions must agree, or a split has linked a node on one side only.
            EXPECT_EQ(get("D1BIPR", next), IAREC);
            IAREC = next;
        } while (IAREC != first);
        EXPECT_TRUE(std::ranges::is_sorted(keys));
        if (get("D1BLEV", first) == 1) return keys;
        // The first address leads to the lowest node of the next level, so that level is also read
        // from its smallest key.
        first = Node(first).addresses[0];
    }
}

TEST(Sets, HoldEachObjectOnce) {
    const NamedDatabase database(3);
    const int ISET = new_set("PLATES");
    std::mt19937 random(1);
    std::vector<int> added(3000);
    // Values from -100 to 4899: 3000 draws from 5000 numbers bring repeats, negative objects and
    // new lowest keys. The fixed seed gives the same list in each run.
    std::ranges::generate(added, [&] { return static_cast<int>(random() % 5000) - 100; });
    for (std::size_t i = 0; i < added.size(); ++i) {
        DMADDO(ISET, 1, 0, element_type, added[i]);
        ASSERT_LE(get("D1BNUM", get("DMBTRE", ISET)), 22);
    }
    const std::set<int> expected(added.begin(), added.end());
    EXPECT_EQ(objects(ISET), std::vector<int>(expected.begin(), expected.end()));
    EXPECT_EQ(get("DMNARR", ISET), static_cast<int>(expected.size()));

    // The ring of all nodes holds the whole tree.
    int nodes = 0;
    const int root = get("DMBTRE", ISET);
    for (int IAREC = get("D1BASU", root); IAREC != root; IAREC = get("D1BASU", IAREC)) ++nodes;
    int records = 0;
    DSNREC(table("D1BTRE"), records);
    // The loop starts behind the root and leaves it out, hence the 1. A node missing from the ring
    // would make the sums differ.
    EXPECT_EQ(nodes + 1, records);

    DMADDO(ISET, 1, 0, element_type + 1, 99999);
    EXPECT_EQ(get("DMNARR", ISET), static_cast<int>(expected.size())) << "a type that the set does not have";
}

TEST(Sets, AreFoundByNameAndType) {
    const NamedDatabase database;
    int ISET = 5, IFOUND = 5;
    DMFIND("PLATES", element_type, ISET, IFOUND);
    EXPECT_EQ(std::pair(ISET, IFOUND), std::pair(5, 0)) << "no sets at all";
    const int beams = new_set("BEAMS");
    const int plates = new_set("PLATES");
    // Makes the lookups below work with table and field numbers found again by name.
    database.restart();
    DMFIND("PLATES", element_type, ISET, IFOUND);
    EXPECT_EQ(std::pair(ISET, IFOUND), std::pair(plates, -1));
    DMFIND("BEAMS", element_type + 1, ISET, IFOUND);
    // The name alone matches: ISET names the set, but IFOUND stays 0.
    EXPECT_EQ(std::pair(ISET, IFOUND), std::pair(beams, 0));
    DMFIND("DECK", element_type, ISET, IFOUND);
    EXPECT_EQ(std::pair(ISET, IFOUND), std::pair(-1, 0));
    EXPECT_EXIT(DMADDT(beams, 1, 0, 13), ::testing::ExitedWithCode(1), "");
}

} // namespace
} // namespace quav
