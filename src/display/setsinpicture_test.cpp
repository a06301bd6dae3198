/*
 * Points at elements of the displayed test box with a simulated mouse and checks which set name
 * reaches the command line. The box has set 1, DeckPart, with elements 10 to 13 and set 7, with a
 * long name, with element 12 only; external numbers are higher by 100. Scope state, field state
 * and active window are shared with other code, so each question and the test itself put them
 * back.
 */
#include "display/setsinpicture.h"

#include "display/meshpicture.h"
#include "display/testing.h"
#include "display/window.h"
#include "femodel/import/import.h"
#include "graphics/drivers/drivers.h"
#include "graphics/picwin/picwin.h"
#include "platform/memorydesktop.h"

#include <gtest/gtest.h>

using namespace quav;

TEST(SetsInPicture, AreFoundUnderThePointer) {
    MemoryDesktop& desk = use_memory_desktop();
    quav::testing::DisplayedBox model;
    enter_drivers();
    desk.type(1, "x"); // somebody is there
    bool open = false;
    PGSWAP("SET-PICT", open);
    ASSERT_TRUE(open);
    constexpr int unit = 5;
    SETDLG(unit);
    DSPMAI(Picture::mesh);

    // Where the picture shows the middle of an element, in pixels.
    const auto place_of = [](int external) {
        const Mesh& mesh = current_mesh();
        const ShownMesh shown(mesh);
        for (int e = 0; e < static_cast<int>(mesh.elements().size()); ++e) {
            if (mesh.element(e).external != external) continue;
            const MeshPoint p = shown.middle(e);
            float x = 0, y = 0, z = 0;
            WINNDC(p[0], p[1], p[2], x, y, z);
            std::array<float, 5> data{};
            DATDEV({}, 0, data, 5);
            // Pixels count downwards while y in NDC counts upwards, hence 1 - y.
            return std::pair(static_cast<int>(x / data[4]), static_cast<int>((1 - y) / data[4]));
        }
        return std::pair(0, 0);
    };
    const auto answer = [&](int external, int right_clicks) {
        // The place must be worked out before the swap to the picture window below.
        const auto [x, y] = place_of(external);
        STAFLD(element_set_field, true);
        offer_sets_in_picture();
        PGSWAP("SWAP-TO-PICT", open);
        STALIN("Enter name of element set", "?", "SCOPE");
        for (int i = 0; i < right_clicks; ++i) desk.click(1, x, y, 2);
        desk.click(1, x, y);
        // This line is what PICCOM gets if the click finds no set.
        desk.type(1, "none\r");
        std::string line;
        int status = 0;
        PICCOM(unit, line, status);
        // Drops what was not used up, such as the typed "none" after a successful click, before
        // the next question.
        desk.script.clear();
        desk.input.clear();
        STAFLD(element_set_field, false);
        PGSWAP("SWAP-TO-GRAPH", open);
        return line;
    };
    EXPECT_EQ(answer(110, 0), "DECKPART");
    EXPECT_EQ(answer(112, 1), "DECKPART");
    // Element 12 is in both sets, and the second right click moves on from DECKPART to S7.
    EXPECT_EQ(answer(112, 2), "S7");
    EXPECT_EQ(answer(118, 0), "none");
    // Position 9 is the tenth element, external number 110. Its tag of 1 takes it out of the scope
    // when state 0 counts the untagged ones.
    NamedField("ELE.TAG").put(current_mesh().element(9).record, 1);
    scope_state() = 0; // without that element
    EXPECT_EQ(answer(110, 0), "none");
    scope_state() = -1;

    PGSWAP("CLOSE-PICT", open);
    use_memory_desktop();
}
