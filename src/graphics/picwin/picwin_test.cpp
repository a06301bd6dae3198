/*
 * Plays a user at the picture window on a desktop kept in memory and checks what the program gets
 * for an answer. A test states a question, queues keys, clicks or functions for the desktop, and
 * then calls next() or REQLOC, which work the queue off in order while they wait. Answers come
 * back as lines, and the looks are read from the pixels of the window's picture. Buttons, fields
 * and the question live in window_state(), which outlasts a test, so the fixture empties it before
 * and after.
 */
#include "graphics/picwin/picwin.h"

#include "graphics/drivers/drivers.h"
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/buttons.h"
#include "graphics/picwin/state.h"
#include "platform/memorydesktop.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <set>
#include <utility>

using namespace quav;

namespace {

constexpr int unit = 5;

class PictureWindowOnDesktop : public ::testing::Test {
protected:
    // The buttons go into an emptied state before PICWIN(1) shows them. In the rows that the tests
    // click, the first panel then has VIEW PAN in 2, LEARN in 4 and ".." in 6, and the second
    // panel has the LABELS pair in 1. The prompt "#" is the main one.
    void SetUp() override {
        VELK();
        desk = &use_memory_desktop();
        enter_drivers();
        window_state() = {};
        SETDLG(unit);
        const Text<80> pan[] = {"VIEW PAN"};
        ADDBUT("PAN", pan, 1);
        LRNBUT();
        const Text<80> on[] = {"LABEL ON", "DISPLAY MESH"};
        const Text<80> off[] = {"LABEL OFF", "DISPLAY MESH"};
        ADDTGL("LABELS", on, 2, "LABELS", off, 2, false);
        PICWIN(1);
        CESCAP('@');
        STALIN("#", " ", " ");
    }
    // The state is a single object for the whole process, so buttons, fields or a recording left
    // in it would reach the next test.
    void TearDown() override {
        PICWIN(0);
        window_state() = {};
        VELK();
    }

    /// Clicks a row of a panel or of the answers; a row is 764 / 35 pixels high.
    void click(int window, int row, int button = 1) {
        // The x chooses the column and the y is the middle of the row: row 2 gives 3 * 764 / 70 =
        // 32. Multiplying before dividing keeps the rounding below one pixel.
        const int x = window == first_panel ? 800 : window == second_panel ? 880 : 1000;
        desk->click(1, x, (2 * row - 1) * 764 / 70, button);
    }
    // Takes one answer. A result other than 1 becomes text, such as "answer -1" for a closed
    // window, so that one comparison covers both lines and failures.
    std::string next() {
        std::string line;
        int answer = 0;
        PICCOM(unit, line, answer);
        return answer == 1 ? line : "answer " + std::to_string(answer);
    }
    /// A question with alternatives from a list, the second one being the default.
    static void ask(const std::vector<Text<20>>& words, bool sorted) {
        QSTALT(unit, words, static_cast<int>(words.size()), " ", 2, false, sorted);
    }

    MemoryDesktop* desk;
};

} // namespace

TEST_F(PictureWindowOnDesktop, TakesTypedLinesAndClickedAnswers) {
    ask({"END", "SET", "PRINT-ALL", "EXIT", "CHANGE"}, true);
    desk->type(1, "ab\bc \xE6@\r"); // Latin-1 letters stay
    EXPECT_EQ(next(), "ac \xE6@");
    desk->type(1, "dropped");
    // The click answers with its row alone; the typed text before it was never ended with Enter
    // and must not show up in this answer or a later one.
    click(question_window, 2); // CHANGE, PRINT-ALL, SET, END, EXIT
    EXPECT_EQ(next(), "PRINT-ALL");
    // Row 3 is SET, the second word as given and thus the default. The default index counts in the
    // order before sorting, and a default comes back as an empty line, not as its word.
    click(question_window, 3);
    EXPECT_EQ(next(), ""); // takes the default
    click(question_window, 5);
    EXPECT_EQ(next(), "EXIT");
    click(question_window, 20); // the empty space stands for the default
    EXPECT_EQ(next(), "");
    desk->type(1, "ab\x03"); // drops what was typed
    // On an empty line the same key gives "..", so the two presses together make one answer.
    desk->type(1, "\x03");
    EXPECT_EQ(next(), "..");

    QSTTXT(unit, "/tmp/A path that is longer than thirty characters", 0, "Text");
    click(question_window, 2);
    EXPECT_EQ(next(), "");
    QSTTXT(unit, "1.5", -1, "Real"); // without a default there is nothing to click
    click(question_window, 2);
    desk->type(1, "2.5\r");
    EXPECT_EQ(next(), "2.5");

    std::string line;
    int answer = 0;
    // Only the unit of SETDLG is answered from the window; for another one the result is 0 and the
    // line stays unused.
    PICCOM(unit + 1, line, answer); // another one asks
    EXPECT_EQ(answer, 0);
    desk->close(1);
    EXPECT_EQ(next(), "answer -1");
}

TEST_F(PictureWindowOnDesktop, ShowsTheEndOfWhatIsTyped) {
    const auto last_column_with_letters = [this] {
        const Image& picture = desk->windows.at(1).request.picture();
        // Finds the rightmost column with a black pixel below the picture, which is 764 pixels
        // high. That is where the typed text ends on the status line.
        int last = 0;
        for (int x = 0; x < picture.size().width - 1; ++x) // behind the panels is one more column
            for (int y = 770; y < picture.size().height; ++y)
                if (picture.at(x, y) == Pixel{}) last = x;
        return last;
    };
    const std::string long_line(300, 'A');
    int before = 0;
    desk->type(1, long_line);
    // Runs after the 300 letters have been typed but before Enter. The steps refer to locals of
    // this test, so next() has to work them off before it ends.
    desk->script.push_back([&] {
        before = last_column_with_letters();
        EXPECT_GT(before, 1000);
        EXPECT_LT(before, 1170); // the window has 1176
    });
    desk->type(1, "A\bI");
    desk->script.push_back([&] { EXPECT_NE(last_column_with_letters(), before); });
    desk->type(1, "\r");
    EXPECT_EQ(next(), long_line + "I");
}

TEST_F(PictureWindowOnDesktop, ScrollsThroughLongLists) {
    std::vector<Text<20>> words;
    for (int i = 100; i < 300; ++i) words.emplace_back("M" + std::to_string(i));
    QSTALT(unit, words, 200, " ", -1, false, true);
    click(question_window, 1);
    EXPECT_EQ(next(), "M100");
    // The first page has M100 to M132 in rows 1 to 33, and row 34 turns the page. The next page
    // therefore begins with M133.
    click(question_window, 34); // more
    click(question_window, 1);
    EXPECT_EQ(next(), "M133");
    desk->script.push_back(
        [this] { desk->input.add({.kind = UserInput::Kind::wheel, .window = 1, .x = 1000, .y = 300, .value = 100}); });
    // The wheel has brought the list to its end, where row 33 holds the last of the 200 words.
    click(question_window, 33);
    EXPECT_EQ(next(), "M299");
}

// Goes down the list pixel by pixel and compares the row seen there, between its light and dark
// edges, with the answer that a click at that pixel gives.
TEST_F(PictureWindowOnDesktop, TakesTheRowThatIsSeenAtEachPixel) {
    for (const Size size : {Size{882, 613}, Size{1176, 819}, Size{600, 420}}) {
        desk->resize(1, size);
        // The window takes its new size while it waits for an answer, so one empty answer is
        // needed before the question is stated and a second one before the drawn list can be read.
        desk->type(1, "\r");
        next();
        QSTALT(unit, std::vector<Text<20>>{"ggg", "jjj", "yyy", "ppp"}, 4, " ", -1, false, true);
        desk->type(1, "\r");
        next();
        const Image& picture = desk->windows.at(1).request.picture();
        const int x = size.width - 20;
        const Pixel light = {239, 239, 239};
        const Pixel dark = {127, 127, 127};
        int rows = 0;
        bool in_row = false; // between its light upper and its dark lower edge
        // Ends behind the dark edge of the fourth row. Should the edges not be found, the limit of
        // 200 below stops the search.
        for (int y = 3; rows < 4 || in_row; ++y) {
            if (picture.at(x, y) == light) {
                in_row = true;
                ++rows;
                for (int left = x; rows == 1 && left > x - 110; --left) // no letter stands out above
                    ASSERT_NE(picture.at(left, y - 1), Pixel{}) << size.height;
            }
            desk->click(1, x, y);
            // The question has no default, so a click beside the rows gives nothing and this line
            // becomes the answer. After a click that hit a row it is still queued, and clearing
            // the script keeps it from the next pixel.
            desk->type(1, "none\r");
            constexpr std::array<const char*, 5> words = {"", "ggg", "jjj", "ppp", "yyy"};
            EXPECT_EQ(next(), in_row ? words[static_cast<std::size_t>(rows)] : "none") << size.height << ", " << y;
            desk->script.clear();
            // Comes after the comparison because the dark edge itself still belongs to its row.
            if (picture.at(x, y) == dark) in_row = false;
            ASSERT_LT(y, 200);
        }
    }
}

TEST_F(PictureWindowOnDesktop, ShowsEachWordOfALongListOnOneOfItsPages) {
    std::vector<Text<20>> words;
    for (int i = 100; i < 200; ++i) words.emplace_back("M" + std::to_string(i));
    QSTALT(unit, words, 100, "ALL", 0, true, true);
    std::set<std::string> seen;
    for (int page = 0; page < 4; ++page) {
        // Notes the answers on offer before the click turns the page. Three pages of 33 rows would
        // hold only 99 of the 100 words, hence the fourth round.
        desk->script.push_back([&] { seen.insert(window_state().answers.begin(), window_state().answers.end()); });
        click(question_window, 34);
    }
    desk->type(1, "\r");
    next();
    for (const auto& word : words) EXPECT_TRUE(seen.contains(word.str())) << word.str();
}

TEST_F(PictureWindowOnDesktop, HoldsTheProgramsButtonsBackDuringAQuestion) {
    STALIN("Material name", "?", "CREATE MATERIAL");
    desk->type(1, "S3");
    // Neither click may give its command or disturb the line begun: "S3" and "55" still join to
    // "S355".
    click(first_panel, 2);  // VIEW PAN
    click(second_panel, 1); // LABEL ON
    desk->type(1, "55\r");
    EXPECT_EQ(next(), "S355");
    click(first_panel, 6); // ..
    EXPECT_EQ(next(), "..");
    // The toggle pair takes up one row, since only one of the two is shown, so the learned button
    // stands in row 2. Unlike the two above it answers during this question.
    window_state().buttons.push_back({ButtonKind::learned, "STEEL", {"S235"}});
    click(second_panel, 2);
    EXPECT_EQ(next(), "S235");
}

TEST_F(PictureWindowOnDesktop, IgnoresAClickThatBeganAtAnotherQuestion) {
    const auto button = [this](UserInput::Kind kind) {
        // The step runs after this lambda has returned, so it needs its own copy of kind.
        desk->script.push_back(
            [=, this] { desk->input.add({.kind = kind, .window = 1, .x = 1000, .y = 11, .value = 1}); });
    };
    ask({"DISPLAY", "DELETE"}, false);
    button(UserInput::Kind::press);
    desk->type(1, "DELETE\r"); // as if at the terminal
    EXPECT_EQ(next(), "DELETE");
    ask({"CODE-CHECK-RESULTS", "MATERIAL"}, false);
    // The pointer is over CODE-CHECK-RESULTS, row 1 of the new list, but the press belonged to the
    // old one. Only the typed line may answer.
    button(UserInput::Kind::release);
    desk->type(1, "x\r");
    EXPECT_EQ(next(), "x");
}

namespace {

/// Two crossing lines with names.
class Lines final : public PickableEntities {
public:
    // Only the distance across each line is checked. ACROSS comes first, which makes it the first
    // to be lit where both lines are near. The comma and blank in the other name make it need
    // quotes as an answer.
    std::vector<std::string> near(float x, float y, float distance) override {
        std::vector<std::string> names;
        if (std::abs(y - 0.5F) <= distance) names.emplace_back("ACROSS");
        if (std::abs(x - 0.5F) <= distance) names.emplace_back("UP, DOWN");
        return names;
    }
    std::vector<Line> outlines(const std::string& name) override {
        if (name == "ACROSS") return {{{0, 0.5F}, {1, 0.5F}}};
        return {{{0.5F, 0}, {0.5F, 1}}};
    }
};

} // namespace

TEST_F(PictureWindowOnDesktop, TakesAnswersThatAreClickedInThePicture) {
    DEFSTA(170, "SET", picked_colour, 2);
    const int middle = 764 / 2;          // of the picture
    const auto lit = [&](int x, int y) { // within a pixel
        const Image& picture = desk->windows.at(1).request.picture();
        bool light = false;
        // Three pixels on a diagonal touch both a horizontal and a vertical line that is off by
        // one pixel.
        for (const auto& [dx, dy] : {std::pair(-1, -1), {0, 0}, {1, 1}}) {
            const Pixel p = picture.at(x + dx, y + dy);
            light = light || p.red > 200;
        }
        return light;
    };
    // Queues the check instead of making it, since the hover text and the lit line exist only
    // while a question waits. The values are copied for the same reason.
    const auto expect = [&](const std::string& hover, bool across, bool up) {
        desk->script.emplace_back([] {}); // drawing the picture again may take in one step
        desk->script.push_back([=, this] {
            EXPECT_EQ(window_state().hover_text, hover);
            EXPECT_EQ(lit(100, middle), across) << hover;
            EXPECT_EQ(lit(middle, 100), up) << hover;
        });
    };
    STAFLD(170, true);
    answer_from_picture(170, std::make_unique<Lines>());
    desk->move(1, 50, middle);
    expect("ACROSS", false, false);
    desk->move(1, middle, middle + 3);
    expect("ACROSS UP, DOWN", false, false);
    // The click is 3 pixels from the last place, below the 5.5 that count as a move, so the names
    // found there stay and the first is lit. The next such click lights the second.
    desk->click(1, middle, middle, 2);
    expect("ACROSS UP, DOWN", true, false);
    desk->click(1, middle, middle, 2);
    expect("ACROSS UP, DOWN", false, true);
    desk->move(1, middle + 5, middle);
    expect("ACROSS UP, DOWN", false, true); // hardly moved
    desk->move(1, 1000, 100);
    expect("", false, false);
    // Two clicks with button 2 light the second name and button 1 takes it. Its answer comes in
    // quotes, and the end of the question puts the line out.
    desk->click(1, middle, middle, 2);
    desk->click(1, middle, middle, 2);
    desk->click(1, middle, middle);
    EXPECT_EQ(next(), "'UP, DOWN'");
    EXPECT_FALSE(lit(middle, 100));
    desk->click(1, middle, middle); // the first one when none is lit
    EXPECT_EQ(next(), "ACROSS");

    const auto switch_field = [&] { desk->click(1, 800, 195); }; // "Set"
    switch_field();
    desk->move(1, 50, middle);
    expect("", false, false);
    desk->click(1, 50, middle);
    desk->type(1, "x\r");
    EXPECT_EQ(next(), "x");
    // Pointer asks for reports of moves even when the user has switched the field off. Without
    // that, switching it on during the question would bring no hover text.
    switch_field(); // on again, at the next question
    desk->move(1, 50, middle);
    expect("ACROSS", false, false);
    desk->click(1, 50, 100); // there is nothing
    desk->click(1, 50, middle);
    EXPECT_EQ(next(), "ACROSS");
    // Pointer accepts the kinds 1 and 2 only, so with 3 neither a move nor a click finds a name,
    // although the entities are there.
    DEFSTA(170, "SET", picked_colour, 3); // these have no names
    STAFLD(170, true);
    answer_from_picture(170, std::make_unique<Lines>());
    desk->move(1, 50, middle);
    expect("", false, false);
    desk->click(1, 50, middle);
    desk->type(1, "x\r");
    EXPECT_EQ(next(), "x");
    STAFLD(170, false);
    desk->click(1, 50, middle); // another question
    desk->type(1, "x\r");
    EXPECT_EQ(next(), "x");
}

TEST_F(PictureWindowOnDesktop, GivesTheLinesOfButtons) {
    click(first_panel, 2);
    EXPECT_EQ(next(), "VIEW PAN");
    click(second_panel, 1);
    EXPECT_EQ(next(), "LABEL ON");
    // The second line of the button comes without another click; each call of next() takes one of
    // them.
    EXPECT_EQ(next(), "DISPLAY MESH");
    click(second_panel, 1); // the other one of the pair has come
    EXPECT_EQ(next(), "LABEL OFF");
    drop_button_lines(); // the first one was refused
    desk->type(1, "x\r");
    EXPECT_EQ(next(), "x");

    click(first_panel, 4); // LEARN
    // The name of the lesson, of which the button keeps 8 characters: LONGNAME.
    desk->type(1, "LONGNAMES\r");
    desk->type(1, "DISPLAY\r");
    EXPECT_EQ(next(), "DISPLAY");
    STALIN("What", "?", "DISPLAY");
    ask({"MESH", "MODELS"}, false);
    click(question_window, 1);
    EXPECT_EQ(next(), "MESH");
    line_was_typed(unit, "ALL"); // at the terminal
    // Lines of another unit are no part of the lesson, so this one is missing from what the button
    // gives below.
    line_was_typed(unit + 1, "in a command file");
    STALIN("#", " ", " ");
    const std::string long_line(100, 'A');
    desk->type(1, long_line + "\r");
    EXPECT_EQ(next(), long_line);
    click(first_panel, 4); // ends the lesson
    click(second_panel, 2);
    // The answers to the questions after DISPLAY were joined to its line, whether clicked or typed
    // at the terminal. The command given at the main prompt "#" began a line of its own.
    EXPECT_EQ(next(), "DISPLAY MESH ALL");
    EXPECT_EQ(window_state().buttons.back().name, "LONGNAME");
    EXPECT_EQ(next(), long_line);
}

TEST_F(PictureWindowOnDesktop, AsksForTheNameOfALesson) {
    const auto on_button = [this](int button) { click(first_panel, 2, button); };
    const auto in_picture = [this](int button) { desk->click(1, 100, 100, button); };
    const std::string none = "no lesson";
    // Enter, button 1 and the key 1 end the name; button 2 and the key 2 drop what was typed so
    // far, so that "C" alone remains; the key 3 gives the lesson up.
    const struct {
        const char* typed;
        std::function<void()> then;
        const char* typed_last;
        std::string name;
    } cases[] = {
        {"AB\r", {}, "", "AB"},
        {"AB", [&] { on_button(1); }, "", "AB"},
        {"AB", [&] { in_picture(1); }, "", "AB"},
        {"", [&] { click(question_window, 20); }, "", ""},
        {"AB\x01", {}, "", "AB"},
        {"AB", [&] { on_button(2); }, "C\r", "C"},
        {"AB", [&] { in_picture(2); }, "C\r", "C"},
        {"AB\x02", {}, "C\r", "C"},
        {"AB\x03", {}, "", none},
    };
    for (const auto& c : cases) {
        click(first_panel, 4); // LEARN
        desk->type(1, c.typed);
        if (c.then) c.then();
        desk->type(1, c.typed_last);
        desk->type(1, "X\r");
        EXPECT_EQ(next(), "X");
        PictureWindow& w = window_state();
        // Recording is switched off for the next case, because a click on LEARN during a lesson
        // would end it instead of asking for a name.
        EXPECT_EQ(std::exchange(w.recording, false) ? w.learned_name : none, c.name) << c.typed << c.typed_last;
    }
}

TEST_F(PictureWindowOnDesktop, LearnsTheDefaultsThatWereTaken) {
    click(first_panel, 4);
    desk->type(1, "VIEW\r\r"); // there is no default at the main prompt
    EXPECT_EQ(next(), "");
    desk->type(1, "VIEW\r");
    EXPECT_EQ(next(), "VIEW");
    STALIN("View", "?", "VIEW");
    ask({"PAN", "POSITION"}, false);
    // The program gets an empty line, but the lesson records POSITION, the word behind it. It thus
    // does not depend on what the default is when it is replayed.
    click(question_window, 2);
    EXPECT_EQ(next(), "");
    QSTALT(unit, std::vector<Text<20>>{"ONE"}, 1, "ALL", 0, true, false);
    click(question_window, 20); // the empty space
    EXPECT_EQ(next(), "");
    ask({"Ae", "UCmax"}, false);
    click(question_window, 2);
    EXPECT_EQ(next(), "");
    // An empty value is recorded as ' ' and A,B gains quotes, while 'A B' has them already and
    // stays as it is.
    for (const char* value : {"10.0", "", "'A B'", "A,B", "Hull"}) {
        QSTTXT(unit, value, 0, "Text");
        line_was_typed(unit, ""); // at the terminal
    }
    QSTTXT(unit, "?", -1, "Text");
    line_was_typed(unit, "");
    EXPECT_EQ(window_state().learned, (std::vector<std::string>{"VIEW POSITION ALL UCmax 10.0 ' ' 'A B' 'A,B' ,"}));
}

TEST_F(PictureWindowOnDesktop, HasKeysForTheMouse) {
    desk->move(1, 800, 30); // VIEW PAN
    // With text already typed the two keys do nothing here, even though the pointer is on a
    // button. On an empty line, as below, each acts as a click.
    desk->type(1, "ab\x01\x02\r");
    EXPECT_EQ(next(), "ab");
    for (const char* key : {"\x01", "\x02"}) {
        desk->type(1, key);
        EXPECT_EQ(next(), "VIEW PAN");
    }
    const auto pointed = [](float& x, float& y) { return REQLOC(201, x, y); };
    float x = 0;
    float y = 0;
    desk->move(1, 764 / 4, 764 / 2);
    desk->type(1, "\x01");
    EXPECT_TRUE(pointed(x, y));
    EXPECT_NEAR(x, 0.25, 0.01);
}

TEST_F(PictureWindowOnDesktop, OffersTheNamesOfWhatIsAskedFor) {
    DEFSTA(170, "SET", 17, 2);
    OPTFLD("SET", 8, 170);
    // Added from DECK30 down to DECK11, yet the list begins with DECK11 because it is kept sorted.
    // The second DECK11 is not entered again, which leaves 20.
    for (int i = 30; i > 10; --i) OPTVAL("SET", "DECK" + std::to_string(i), 6);
    OPTVAL("SET", "DECK11", 6);
    EXPECT_EQ(window_state().options[0].values.size(), 20U);
    STAFLD(170, true);
    DRWOPT(0);
    const auto pick = [&](int row) { return OPTPCK(std::array{13, 4091, 1, row}, 0); };
    EXPECT_EQ(pick(1), "DECK11");
    // One step moves the list by one name: it begins with DECK12, and row 10 holds DECK21. Twenty
    // more steps stop with DECK30 in row 10, as there is nothing behind it.
    EXPECT_EQ(pick(102), ""); // down
    EXPECT_EQ(pick(10), "DECK21");
    for (int i = 0; i < 20; ++i) pick(102);
    EXPECT_EQ(pick(10), "DECK30");
    pick(101);
    EXPECT_EQ(pick(10), "DECK29");
    STAFLD(170, false);
}

TEST_F(PictureWindowOnDesktop, AsksForAPlaceInEachSize) {
    ask({"MESH", "MODELS"}, false);
    STALIN("Node or PICK", "?", " ");
    ask_for_place("PICK node 1 of 4");
    EXPECT_TRUE(window_state().answers.empty()); // those of the question before
    const auto pointed = [](float& x, float& y) { return REQLOC(201, x, y); };
    float x = 0;
    float y = 0;
    desk->resize(1, {1000, 500});
    // A new size ends the wait without a place. The program then learns from
    // place_asked_in_new_size() that it should ask again, whereas after ".." or closing that is
    // false.
    EXPECT_FALSE(pointed(x, y));
    EXPECT_TRUE(place_asked_in_new_size());
    const Image& picture = desk->windows.at(1).request.picture();
    const auto black = [&](int column, int row) { return picture.at(column, row) == Pixel{}; };
    // The picture is a square whose side depends on the window, so it is measured along row 200. A
    // quarter and a half of it then give 0.25 and 0.5.
    int side = 0; // of the square at the left
    while (black(side, 200)) ++side;
    ASSERT_GT(side, 300);
    EXPECT_TRUE(black(side / 2, side - 1));
    EXPECT_FALSE(black(side / 2, side + 20)); // the status line
    desk->click(1, side / 4, side / 2);
    EXPECT_TRUE(pointed(x, y));
    EXPECT_NEAR(x, 0.25, 0.01);
    EXPECT_NEAR(y, 0.5, 0.01);
    desk->type(1, "\x03");
    EXPECT_FALSE(pointed(x, y));
    EXPECT_FALSE(place_asked_in_new_size());
    desk->close(1);
    EXPECT_FALSE(pointed(x, y));
    EXPECT_FALSE(place_asked_in_new_size());
    EXPECT_EQ(next(), "answer -1");
}

TEST_F(PictureWindowOnDesktop, LeavesRoomForItsButtonsInEachSize) {
    for (const Size size : {Size{1280, 980}, Size{700, 900}, Size{1900, 1000}, Size{40, 30}}) {
        // The size is taken over during next(), so the widths may be asked for only after it.
        desk->resize(1, size);
        desk->type(1, "\r");
        next();
        const auto width = [](int window) {
            SELDWI(window);
            std::array<float, 5> data{};
            DATDEV({}, 0, data, 5);
            return data[0] / data[4];
        };
        if (size.width < 100) continue;                       // too small to be of use, but no fault
        EXPECT_GE(width(first_panel), 80) << size.width;      // "Elem Typ" in letters of 2.5 mm
        EXPECT_GE(width(question_window), 170) << size.width; // "Load on capa model"
    }
    // The lambda leaves the window it asked about last selected.
    SELDWI(picture_window);
}

TEST_F(PictureWindowOnDesktop, CanBeOpenedAgain) {
    desk->resize(1, {600, 400});
    click(first_panel, 2); // where it was is the list of answers now
    desk->type(1, "x\r");
    EXPECT_EQ(next(), "x");
    PICWIN(0);
    EXPECT_TRUE(desk->windows.empty());
    // With the window closed the result is 0, as for a unit that it does not serve, and not the -1
    // of a user closing it.
    EXPECT_EQ(next(), "answer 0");
    PICWIN(1);
    ASSERT_EQ(desk->windows.size(), 1U);
    // The desktop numbers its windows on, so the one opened again is 2.
    desk->type(2, "y\r");
    EXPECT_EQ(next(), "y");
    // The panels' grey, and the black picture with nothing in it.
    const Image& picture = desk->windows.at(2).request.picture();
    EXPECT_EQ(picture.at(880, 600), (Pixel{191, 191, 191}));
    EXPECT_EQ(picture.at(300, 300), Pixel{});
}
