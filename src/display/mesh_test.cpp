/*
 * Checks the mesh picture, the scope of elements and picking with the pointer through the commands
 * themselves. The helpers put a command's arguments, run it and in part draw again; the tests then
 * read the recorded lines, the messages or the tags in the database. The sample box has 30 plates
 * and 6 beams in two superelements, and a plate gives four strokes, a beam two, so the number of
 * strokes tells what is shown. View, labels, tags and scope last from one command to the next, so
 * the steps within a test depend on their order.
 */
#include "display/frame.h"
#include "display/meshpicture.h"
#include "display/picking.h"
#include "display/planes.h"
#include "display/plotfiles.h"
#include "display/scope.h"
#include "display/testing.h"
#include "display/view.h"
#include "femodel/tolerances.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <map>

using namespace quav;
using Given = quav::testing::Arguments;
using quav::testing::DisplayedBox;
using quav::testing::DisplayedPanel;
using quav::testing::Recorder;
using quav::testing::SampleModel;
using Lines = std::vector<std::string>;

namespace {

std::size_t count(const Lines& lines, const std::string& start) {
    return static_cast<std::size_t>(
        std::count_if(lines.begin(), lines.end(), [&](const std::string& line) { return line.starts_with(start); }));
}

/// Where the last picture shows a node of the first superelement.
MeshPoint shown(int internal) {
    // ShownMesh is made anew in each call, so the place follows the view that was set last.
    return ShownMesh(current_mesh()).at(current_mesh().find_node(current_mesh().find_superelement(2), internal));
}

void expect_at(const MeshPoint& found, const MeshPoint& expected) {
    for (std::size_t i = 0; i < 3; ++i) EXPECT_NEAR(found[i], expected[i], 1e-4) << i;
}

// Each option has arguments of its own: POSITION takes the model's coordinates of a point, the
// other one RX, RY and RZ. DSPMAI with none then draws the last picture again, in the new view.
void turn(const char* option, std::array<float, 3> values) {
    int status = 0;
    Given().text("ROTAOPT", option);
    const bool position = std::string(option) == "POSITION";
    XSPREA(position ? "XMODEL" : "RX", values[0], status);
    XSPREA(position ? "YMODEL" : "RY", values[1], status);
    XSPREA(position ? "ZMODEL" : "RZ", values[2], status);
    VIEROT();
    DSPMAI(Picture::none);
}

/// Two places in parts of the picture.
void zoom(const char* option, std::array<float, 2> from, std::array<float, 2> to) {
    // The parts from 0 to 1 are mapped to the box that the picture takes on the display, since the
    // arguments are places of the display and not of the picture.
    const auto [x0, x1, y0, y1] = picture_box();
    int status = 0;
    Given().text("ZOOMOPT", option);
    XSPREA("XNDC1", x0 + from[0] * (x1 - x0), status);
    XSPREA("YNDC1", y0 + from[1] * (y1 - y0), status);
    XSPREA("XNDC2", x0 + to[0] * (x1 - x0), status);
    XSPREA("YNDC2", y0 + to[1] * (y1 - y0), status);
    VIEZOM();
    DSPMAI(Picture::none);
}

void label(const char* type, const char* flag) {
    // LBLSET draws again by itself, so the tests read the picture without a further DSPMAI.
    Given().text("LBLTYP", type).text("LBLFLG", flag);
    LBLSET();
}

void change_scope(const char* word, const char* key, const char* value) {
    Given().text("SCOPE", word).text(key, value);
    TAGSHO();
}

/// Nodes by their external numbers; all of one superelement.
void tag_between(const char* selection, const std::vector<int>& nodes) {
    // Nodes are named by type, index and external number here; the -1 leaves IHREF and the
    // internal number open.
    const auto all = [&](int value) { return std::vector<int>(nodes.size(), value); };
    Given()
        .text("SCOPE", "INCLUDE")
        .text("APPREM", selection)
        .integers("IHREF", all(-1))
        .integers("ITYPE", all(1))
        .integers("INDEX", all(1))
        .integers("IINOD", all(-1))
        .integers("IENOD", nodes);
    TAGSET();
}

/// External numbers of the tagged elements, the second superelement's below 0.
std::vector<int> tagged() {
    NamedField tag("ELE.TAG");
    std::vector<int> numbers;
    // The result comes in the mesh's order, so in the box the first superelement's elements stand
    // before those below 0.
    for (const Mesh::Element& e : current_mesh().elements())
        if (tag.integer(e.record) == 1)
            numbers.push_back(current_mesh().superelement(e.superelement).type == 2 ? -e.external : e.external);
    return numbers;
}

} // namespace

TEST(MeshPicture, ShowsTheBoxAndWhatTheUserTurnsToAndZoomsAt) {
    DisplayedBox box;
    const std::array<float, 6> window = {-0.5F, 6.5F, -2, 5, -2.5F, 4.5F};
    // The window is a cube with a side of 7 round the middle (3, 1.5, 1); the places after zooming
    // and panning below follow from these numbers.
    for (std::size_t i = 0; i < 6; ++i) EXPECT_FLOAT_EQ(display_window().box[i], window[i]);
    EXPECT_NEAR(model_tolerances().coordinate, 0.0121F, 0.0001F);
    DSPMAI(Picture::mesh);
    // 30 plates with four strokes and 6 beams with two make 120 + 12.
    EXPECT_EQ(count(DisplayedPanel::drawn(), "draw"), 132U);
    expect_at(shown(32), {6.3159F, 2.5675F, 1.3391F});

    label("ELEMENT-NUMBER", "ON");
    Lines texts = DisplayedPanel::texts();
    EXPECT_EQ(texts.size(), 36U);
    EXPECT_EQ(count(texts, "133"), 1U);
    label("NODE-NUMBER", "ON");
    texts = DisplayedPanel::texts();
    // Each element labels its own nodes, so a shared node comes several times: 30 * 4 + 6 * 2 =
    // 132 on top of the 36 element numbers.
    EXPECT_EQ(texts.size(), 36U + 132U);
    EXPECT_EQ(count(texts, "1027"), 8U) << "six shells and two beams meet there";
    label("ELEMENT-NUMBER", "OFF");
    label("NODE-NUMBER", "OFF");
    // Takes away what the two changes above have recorded, so that the next count sees one picture
    // only.
    DisplayedPanel::texts();
    label("ELEMENT-TYPE", "ON");
    EXPECT_EQ(count(DisplayedPanel::texts(), "15"), 6U);
    label("ELEMENT-TYPE", "OFF");
    EXPECT_EQ(count(DisplayedPanel::drawn(), "draw"), 132U);

    turn("POSITION", {1, -1, 1});
    expect_at(shown(27), {4.0607F, 2.1124F, 1.8660F});
    Recorder::take();
    turn("TO", {0, 0, 0});
    const Lines above = DisplayedPanel::drawn();
    // A beam shows as two lines, here 0.007 to either side of y = 1.
    for (const char* line : {"draw 2 1.007 2", "draw 2 0.993 2"})
        EXPECT_NE(std::find(above.begin(), above.end(), line), above.end()) << line;
    // The marked part runs from 3 to 4.75 in x and from 1.5 to 3.25 in y, a quarter of the
    // window's side, so distances from its middle grow fourfold: x = 4 goes to 3 + 4 * (4 - 3.875)
    // = 3.5, and y = 2 to 1.5 + 4 * (2 - 2.375) = 0.
    zoom("IN", {0.5F, 0.5F}, {0.75F, 0.75F});
    const MeshPoint zoomed = shown(27);
    EXPECT_NEAR(zoomed[0], 3.5F, 1e-4);
    EXPECT_NEAR(zoomed[1], 0, 1e-4);
    EXPECT_GT(count(DisplayedPanel::drawn(), "draw"), 0U);
    // A quarter of the side of 7 is 1.75, so x goes from 3.5 to 5.25 and y stays.
    zoom("PAN", {0.5F, 0.5F}, {0.75F, 0.5F});
    const MeshPoint moved = shown(27);
    EXPECT_NEAR(moved[0], 5.25F, 1e-4);
    EXPECT_NEAR(moved[1], 0, 1e-4);
}

TEST(MeshPicture, ShowsNumbersWholeOrNotAtAll) {
    DisplayedBox box;
    DSPMAI(Picture::mesh);
    label("ELEMENT-TYPE", "ON");
    label("ELEMENT-NUMBER", "ON");
    std::size_t numbers = 0;
    Recorder::take();
    // The frame moves in small steps, so that its edges meet the labels at different characters.
    for (float left = 0.2F; left < 0.4F; left += 0.02F) {
        // FRAME takes back the zoom of the round before; otherwise each zoom would add to the
        // last.
        zoom("FRAME", {0, 0}, {0, 0});
        zoom("IN", {left, left}, {left + 0.4F, left + 0.4F});
        std::string place;
        std::string place_of_number;
        bool heading = false;
        for (const std::string& line : Recorder::take()) {
            // The recorded pictures take turns, a heading first and then the mesh. Texts in a
            // heading are no labels and are passed over.
            if (line.starts_with("picture")) heading = !heading;
            if (line.starts_with("move")) place = line;
            if (heading || !line.starts_with("text ")) continue;
            const std::string text = TextIn(line.substr(5)).str();
            // 15 and 24 are the element types, so what is left must be an element number, and
            // those have three digits here.
            if (text != "15" && text != "24") {
                EXPECT_EQ(text.size(), 3U) << "element " << text; // the window cuts characters off
                place_of_number = place;
                ++numbers;
            } else {
                // The type must not be written onto the number that came before it.
                EXPECT_NE(place, place_of_number);
            }
        }
    }
    // Without this the test would also pass if no number were drawn at all.
    EXPECT_GT(numbers, 50U);
}

TEST(MeshPicture, TakesTheDisplayWhereItDoesNotShowTheModel) {
    DisplayedBox box;
    quav::testing::create_material_and_section();
    quav::testing::Panel().create();
    quav::testing::load_stiffener();
    quav::testing::display_load(1);
    Recorder::take();
    // On a picture of the mesh, tagging draws a marker on each element; here nothing may be
    // recorded.
    change_scope("CLEAR", "CONFIRM", "");
    tag_between("NODE-PLANE", {1017, 1020, 1032});
    EXPECT_EQ(Recorder::take(), Lines()) << "the sketch of a load gets no marks";
    box.messages();
    PCKPNT();
    EXPECT_NE(box.messages().find("The display does not show the model."), std::string::npos);
    // Changing a label brings the mesh back in place of the sketch.
    label("ELEMENT-NUMBER", "ON");
    EXPECT_EQ(count(DisplayedPanel::drawn(), "draw"), 132U);

    // Labels taken away from another picture leave the mesh as the last one.
    Given().text("BCMNAM", "ALL");
    DSPMAI(Picture::capacity_models);
    label("ELEMENT-NUMBER", "OFF");
    Recorder::take();
    DSPMAI(Picture::none);
    EXPECT_EQ(count(DisplayedPanel::drawn(), "draw"), 132U);

    // With the display switched off, a change of labels must not draw anything.
    DSPFLG(0);
    Recorder::take();
    label("ELEMENT-NUMBER", "ON");
    EXPECT_EQ(Recorder::take(), Lines());
}

TEST(Scope, TakesElementsByPlaneAndTrapezoid) {
    DisplayedBox box;
    DSPMAI(Picture::mesh);
    Recorder::take();
    tag_between("NODE-PLANE", {1017, 1020, 1032});
    EXPECT_EQ(tagged().size(), 15U);
    // One marker for each tagged element.
    EXPECT_EQ(count(Recorder::take(), "marker 5"), 15U);
    change_scope("CLEAR", "CONFIRM", "");
    tag_between("NODE-PLANE", {1005, 1008, 1024});
    // The three nodes belong to the first superelement, but their plane also takes elements of the
    // second.
    EXPECT_EQ(tagged(), (std::vector{128, 129, 130, -101, -102, -103}));
    change_scope("CLEAR", "CONFIRM", "");
    // Four nodes bound an area, while three stand for their whole plane, so fewer elements are
    // taken.
    tag_between("TRAPEZOID", {1022, 1024, 1032, 1030});
    EXPECT_EQ(tagged(), (std::vector{114, 115, 117, 118, 132, 133}));

    change_scope("CLEAR", "CONFIRM", "");
    tag_between("NODE-PLANE", {1017, 1020, 1032});
    // The tagged elements become the scope and the window is fitted to them: its side falls from 7
    // to 6.7082, and its middle goes to their height, z = 2.
    change_scope("CONFIRM", "CONFIRM", "DEFINED");
    EXPECT_NEAR(display_window().box[1] - display_window().box[0], 6.7082F, 1e-4);
    EXPECT_NEAR(display_window().middle[2], 2, 1e-5);
    Recorder::take();
    DSPMAI(Picture::mesh);
    // 15 elements are left, 9 plates and 6 beams: 36 + 12 strokes.
    EXPECT_EQ(count(DisplayedPanel::drawn(), "draw"), 48U);
}

TEST(Scope, IsOnTheDisplayTooWhenItIsPlotted) {
    DisplayedBox box;
    Given().text("PLOALT", "FORMAT").text("PLOFRM", "POSTSCRIPT");
    SETPLO("PLOT");
    DSPMAI(Picture::mesh);
    Recorder::take();
    plot_last_picture();
    EXPECT_EQ(count(Recorder::take(), "draw"), 0U) << "it shows the same";
    tag_between("NODE-PLANE", {1017, 1020, 1032});
    change_scope("CONFIRM", "CONFIRM", "DEFINED");
    // The scope has changed since the mesh was drawn, so the display is behind. Plotting must
    // bring it up to date, which the 48 strokes show.
    Recorder::take();
    plot_last_picture(); // and the user may point at the display next
    EXPECT_EQ(count(DisplayedPanel::drawn(), "draw"), 48U);
}

TEST(Scope, TakesElementsByNumberTypeAndName) {
    DisplayedBox box;
    // Tags add up from call to call: INCLUDE adds to those already there and EXCLUDE takes some
    // away. The result is the whole set after the call, not just the change.
    const auto tag = [](const char* word, const char* selection, std::map<std::string, int> integers = {},
                        std::map<std::string, std::string> texts = {}) {
        int status = 0;
        Given().text("SCOPE", word).text("APPREM", selection);
        for (const auto& [key, value] : integers) XSPINT(key, value, status);
        for (const auto& [key, value] : texts) XSPTXT(key, value, status);
        TAGSET();
        return tagged();
    };
    using Numbers = std::vector<int>;
    const std::map<std::string, int> first = {{"ITYPE", 1}, {"INDEX", 1}};
    const auto group = [&](int from, int to, int step) {
        auto integers = first;
        integers.insert({{"IELF", from}, {"IELL", to}, {"IELS", step}});
        return integers;
    };
    // The first and last number may come in either order.
    EXPECT_EQ(tag("INCLUDE", "GROUP", group(110, 101, 3)), (Numbers{101, 104, 107, 110}));
    // The last number may lie far beyond the elements, and a step of 0 does not stop at 104: 107
    // and 110 go, too.
    EXPECT_EQ(tag("EXCLUDE", "GROUP", group(104, 2000000000, 0)), (Numbers{101}));
    // The 6 beams, and element 101 that was left from before.
    EXPECT_EQ(tag("INCLUDE", "TYPE", {{"IELTYP", 15}}).size(), 7U);
    EXPECT_EQ(tag("EXCLUDE", "SUPERELEMENT", first), Numbers());
    EXPECT_EQ(tag("INCLUDE", "SET", {}, {{"ELMSET", "s7"}}), Numbers{112}); // as READ names one with a long name
    EXPECT_EQ(tag("INCLUDE", "SET", {}, {{"ELMSET", "DECKPART"}}), (Numbers{110, 111, 112, 113}));
    // Empties the messages, so that told holds only those of the three calls below.
    box.messages();
    tag("INCLUDE", "SET", {}, {{"ELMSET", "KEEL"}});
    tag("INCLUDE", "GROUP", group(1, 9, 1));
    tag("INCLUDE", "SUPERELEMENT", {{"ITYPE", 3}, {"INDEX", 1}});
    const std::string told = box.messages();
    for (const char* line :
         {"Unknown set name.", "Element set not included in scope.", "Warning: The elements specified do not exist.",
          "Warning: Superelement type      3, index   1 does not exist."})
        EXPECT_NE(told.find(line), std::string::npos) << line;

    // A saved scope counts by 8 characters of its name; it may hold elements of several superelements.
    tag("INCLUDE", "SUPERELEMENT", {{"ITYPE", 2}, {"INDEX", 1}});
    change_scope("CONFIRM", "CONFIRM", "DEFINED");
    Given().text("SCOPE", "SAVE").text("SETNAM", "BULKHEAD-4").text("SETTXT", "Bulkhead");
    SAVSCP();
    box.messages();
    // The arguments are still set, so this saves under the same name a second time, which is
    // refused.
    SAVSCP();
    EXPECT_NE(box.messages().find("Group name already exists : BULKHEAD"), std::string::npos);
    // The scope is still confirmed here, and a saved one brings the hint to switch that off.
    tag("INCLUDE", "SAVED", {}, {{"SETNAM", "BULKHEAD"}});
    EXPECT_NE(box.messages().find("Hint: use SCOPE ELEMENT CONFIRM OFF first."), std::string::npos);
    change_scope("CLEAR", "CONFIRM", "");
    EXPECT_EQ(tag("INCLUDE", "SAVED", {}, {{"SETNAM", "BULKHEAD-5"}}), (Numbers{110, 111, 112, 113, -101, -102, -103}));

    change_scope("CLEAR", "CONFIRM", "");
    // Confirmed with nothing tagged, the scope is empty.
    change_scope("CONFIRM", "CONFIRM", "DEFINED");
    Given().text("SCOPE", "SAVE").text("SETNAM", "NOTHING").text("SETTXT", "Empty");
    box.messages();
    SAVSCP();
    EXPECT_NE(box.messages().find("The scope has no elements. Nothing was saved."), std::string::npos);
    change_scope("CONFIRM", "CONFIRM", "OFF");
    tag("INCLUDE", "SAVED", {}, {{"SETNAM", "BULKHEAD"}});

    // What is excluded from a complement leaves it.
    change_scope("CONFIRM", "CONFIRM", "COMPLEMENT");
    // In a complement the tagged elements are the ones left out, so excluding the plates tags all
    // 30 of them.
    EXPECT_EQ(tag("EXCLUDE", "TYPE", {{"IELTYP", 24}}).size(), 30U);
    DSPMAI(Picture::mesh);
    EXPECT_EQ(count(DisplayedPanel::drawn(), "draw"), 12U) << "the beams are left";
}

TEST(Scope, TellsSuperelementsOfOneTypeApart) {
    DisplayedBox box;
    // Two equal plates above each other; all that differs are external numbers and the names of their sets.
    SampleModel lower = quav::testing::sample_panel({.columns = 4, .rows = 4});
    SampleModel upper = lower;
    upper.in_ship.origin = {0, 0, 5};
    upper.external_above = 1000;
    upper.set = "UPPER";
    quav::testing::save_models({lower, upper}, "SHIP.VQN");
    box.read("SHIP", "CHANGE");
    const Mesh& mesh = current_mesh();
    ASSERT_EQ(mesh.superelements().size(), 2U);
    // Both plates have type 1, so tagged gives them the same sign; only numbers above 1000 tell
    // the upper one. The tags are cleared at the end, so the next selection starts from none.
    const auto expect_upper = [&](std::size_t elements) {
        const std::vector<int> numbers = tagged();
        EXPECT_EQ(numbers.size(), elements);
        EXPECT_GT(*std::min_element(numbers.begin(), numbers.end()), 1000);
        change_scope("CLEAR", "CONFIRM", "");
    };
    Given().text("SCOPE", "INCLUDE").text("APPREM", "SUPERELEMENT").integer("ITYPE", 1).integer("INDEX", 2);
    TAGSET();
    expect_upper(28);
    Given().text("SCOPE", "INCLUDE").text("APPREM", "SET").text("ELMSET", "UPPER");
    TAGSET();
    // The set holds 16 of the superelement's 28 elements; the plane through three of its nodes
    // takes the 28 again.
    expect_upper(16);
    Given()
        .text("SCOPE", "INCLUDE")
        .text("APPREM", "NODE-PLANE")
        .integers("IHREF", {-1, -1, -1})
        .integers("ITYPE", {1, 1, 1})
        .integers("INDEX", {2, 2, 2})
        .integers("IINOD", {-1, -1, -1})
        .integers("IENOD", {1001, 1005, 1025});
    TAGSET();
    expect_upper(28);

    // Each node is given as IHREF, ITYPE, INDEX, IINOD and IENOD, with -1 for what is left open.
    Given()
        .integers("NODE1", {-1, 1, 2, -1, 1001})
        .integers("NODE2", {-1, 1, 2, -1, 1005})
        .integers("NODE3", {-1, 1, 2, -1, 1025});
    PLN3ND();
    std::array<float, 4> plane{};
    int found = 0;
    int status = 0;
    XSGRVC("ABCD", plane, 4, found, status);
    // These are a, b, c and d of ax + by + cz = d: -z = -5 is the upper plate's height of 5.
    EXPECT_EQ(plane, (std::array{0.0F, 0.0F, -1.0F, -5.0F}));

    // Seen from the side the plates are lines: the pointer is at a corner of the upper one.
    DSPMAI(Picture::mesh);
    turn("POSITION", {1, 0, 0});
    Recorder::locator = true;
    const int superelement = mesh.find_superelement(3);
    const MeshPoint corner = ShownMesh(mesh).at(mesh.find_node(superelement, 5));
    Point place{};
    WINNDC(corner[0], corner[1], corner[2], place.x, place.y, place.z);
    Recorder::places = {place};
    PCKNOD();
    // The pointer belongs to the Recorder and would stay for the tests that follow.
    Recorder::locator = false;
    std::array<int, 5> node{};
    const std::array keys = {"IHREF", "ITYPE", "INDEX", "IINOD", "IENOD"};
    for (std::size_t i = 0; i < 5; ++i) XSGINT(keys[i], node[i], status);
    // The pointer was put at internal node 5, yet node 1 is reported, since both fall on one place
    // in this view. What matters is index 2, the upper plate.
    EXPECT_EQ(node, (std::array{3, 1, 2, 1, 1001}));
}

TEST(Picking, FindsTheNodeNearestToThePointer) {
    DisplayedBox box;
    // places are what the pointer gives, one for each try; the number read back is -1 if no node
    // was picked.
    const auto pick = [](std::vector<Point> places) {
        Recorder::places = std::move(places);
        PCKNOD();
        int node = 0;
        int status = 0;
        XSGINT("IENOD", node, status);
        return node;
    };
    EXPECT_EQ(pick({}), -1);
    EXPECT_NE(box.messages().find("Please use the DISPLAY command first."), std::string::npos);
    DSPMAI(Picture::mesh);
    EXPECT_EQ(pick({}), -1);
    EXPECT_NE(box.messages().find("The display has no pointer."), std::string::npos);

    Recorder::locator = true;
    turn("TO", {0, 0, 0});
    const MeshPoint node = shown(27);
    float x = 0, y = 0, z = 0;
    WINNDC(node[0], node[1], node[2], x, y, z);
    // A distance of 0.011 is too far and leads to a second try, 0.006 is near enough. From this
    // side node 1011 falls on the same place as 1027 and is the one taken.
    EXPECT_EQ(pick({{x + 0.011F, y, 0}, {x + 0.006F, y, 0}}), 1011);
    EXPECT_NE(box.messages().find("No node picked, please try again"), std::string::npos);
    EXPECT_EQ(pick({{x + 0.011F, y, 0}}), -1) << "the user gives up";
    tag_between("NODE-PLANE", {1017, 1020, 1032});
    change_scope("CONFIRM", "CONFIRM", "DEFINED");
    // Node 1011 does not belong to the confirmed elements, so the same place now gives 1027.
    EXPECT_EQ(pick({{x + 0.006F, y, 0}}), 1027);

    Recorder::places = {{0.25F, 0.75F, 0}};
    // Takes the place on the display as it is, without looking for a node.
    PCKPNT();
    int status = 0;
    XSGREA("XNDC", x, status);
    XSGREA("YNDC", y, status);
    EXPECT_EQ(std::pair(x, y), std::pair(0.25F, 0.75F));
    Recorder::locator = false;
}

TEST(Picking, TakesNodesBehindEachOtherFromOneDeck) {
    DisplayedBox box;
    std::vector<SampleModel> decks(3, quav::testing::sample_panel());
    // Binary numbers cannot hold these offsets exactly, so nodes that belong behind each other may
    // differ by rounding.
    for (std::size_t i = 0; i < decks.size(); ++i) decks[i].in_ship.origin = {13.7, 4.3, 4.1 * static_cast<double>(i)};
    quav::testing::save_models(decks, "SHIP.VQN");
    box.read("SHIP", "CHANGE");
    DSPMAI(Picture::mesh);
    // Seen from below, the three decks cover each other, with the first one in front.
    turn("POSITION", {0, 0, -1});
    const ShownMesh shown(current_mesh());
    Recorder::locator = true;
    std::map<int, int> picked; // from each deck
    for (int n = 0; n < 81; ++n) {
        Point place{};
        WINNDC(shown.at(n)[0], shown.at(n)[1], shown.at(n)[2], place.x, place.y, place.z);
        // The pointer goes slightly off the node, to either side in turn, so the choice must not
        // depend on an exact hit.
        place.y += n % 2 == 0 ? 0.002F : -0.002F;
        Recorder::places = {place};
        PCKNOD();
        int index = 0;
        int status = 0;
        XSGINT("INDEX", index, status);
        ++picked[index];
    }
    Recorder::locator = false;
    // The map has one entry, so none of the 81 picks took a node from a deck behind the first.
    EXPECT_EQ(picked, (std::map<int, int>{{1, 81}}));
}
