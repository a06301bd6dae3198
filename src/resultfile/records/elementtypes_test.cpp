/*
 * Tests the table of element types against facts found by another route: node counts against the
 * digits in the type names, solid faces against each other, and surface rings against written-out
 * lists. The first test passes over types whose names give no count, so it also asks for a minimum
 * of types compared. The solid test needs no expected lists, as it rests on the rule that a closed
 * body has each edge twice, once in each direction.
 */
#include "resultfile/records/elementtypes.h"

#include <gtest/gtest.h>
#include <map>
#include <set>

namespace quav {
namespace {

/// The nodes that a type's name tells of: "SHELL-8NODES", "CONTACT-4+4NODES"; 0 when it tells none.
int nodes_by_name(const std::string& name) {
    // Reads from the end and adds numbers joined by a plus: in "CONTACT-4+4NODES" the last 4 is
    // added, the plus leads on to the other 4, and the hyphen ends it at 8.
    int nodes = 0;
    for (std::size_t at = name.find_last_not_of("NODES") + 1; at > 0;) {
        const std::size_t first = name.find_last_not_of("0123456789", at - 1) + 1;
        if (first == at) break;
        nodes += std::stoi(name.substr(first, at - first));
        at = name[first - 1] == '+' ? first - 1 : 0;
    }
    return nodes;
}

TEST(ElementTypes, HaveTheNodesOfTheirNames) {
    int named = 0;
    for (int type = 1; type <= 69; ++type) {
        Text<30> name;
        int status = 0;
        int nodes = 0;
        ELTNAM(1, type, name, status);
        const int expected = nodes_by_name(name.str());
        if (status != 0 || expected == 0) continue;
        ELTNND(type, nodes, status);
        EXPECT_EQ(nodes, expected) << name.str();
        ++named;
    }
    EXPECT_GT(named, 40);
    for (const auto& [name, expected] :
         std::map<std::string, std::pair<int, int>>{{"SHELL-8", {28, 0}},
                                                    {"SHELL", {0, -3}},
                                                    {"*UNDEFINED", {0, -3}},
                                                    {"CONTACT-3+3NODES", {0, -3}},
                                                    {"SOLID-21-T0-27-NODES", {100, 1}}}) {
        // Starts at -1, so the 0 expected for an unknown name must have been written by the call.
        int type = -1;
        int found = 0;
        ELTNAM(2, type, TextIn(name), found);
        EXPECT_EQ(std::pair(type, found), expected) << name;
    }
    int nodes = 0;
    int status = 0;
    for (const auto& [type, expected] :
         std::map<int, int>{{70, -1}, {100, 21}, {107, 24}, {163, 27}, {4, 0}, {164, 0}}) {
        ELTNND(type, nodes, status);
        EXPECT_EQ(nodes, expected) << type;
    }
}

TEST(ElementTypes, HaveSolidsThatTheirFacesClose) {
    for (const int type : {20, 21, 30, 31, 32, 33, 36, 37, 38, 120}) {
        // Two faces meet in each side; seen from outside they go along it in opposite directions.
        std::set<std::pair<int, int>> sides;
        int count = 0;
        int status = 0;
        std::vector<int> ring;
        for (int face = 1; ELBNSD(type, face, count, ring, status), status == 0; ++face)
            for (std::size_t i = 0; i < ring.size(); ++i)
                EXPECT_TRUE(sides.emplace(ring[i], ring[(i + 1) % ring.size()]).second) << type;
        // Without this a type whose first face already fails would pass with nothing compared.
        EXPECT_FALSE(sides.empty());
        for (const auto& [from, to] : sides)
            EXPECT_TRUE(sides.contains({to, from})) << type << ' ' << from << ' ' << to;
    }
}

TEST(ElementTypes, HaveSurfacesWithARing) {
    int count = 0;
    int status = 0;
    std::vector<int> ring;
    // Returns a copy of ring, so of(61) and of(28) can be compared although both calls fill the
    // same vector.
    const auto of = [&](int type, int side = 1) { return ELBNSD(type, side, count, ring, status), ring; };
    EXPECT_EQ(of(24), (std::vector{1, 2, 3, 4}));
    EXPECT_EQ(of(28), (std::vector{1, 2, 3, 4, 5, 6, 7, 8})); // numbered round it
    EXPECT_EQ(of(61), of(28));                                // without the node in the middle
    EXPECT_EQ(of(8), (std::vector{1, 5, 2, 6, 3, 7, 4, 8}));  // corners first
    EXPECT_EQ(of(34), (std::vector{1, 4, 2, 5, 3, 6}));
    EXPECT_EQ(of(58, 2), (std::vector{10, 11, 12, 13, 14, 15, 16, 17}));
    // ring still holds eight nodes from the call before, so this also asks that the list is
    // emptied.
    EXPECT_TRUE(of(15).empty());
}

} // namespace
} // namespace quav
