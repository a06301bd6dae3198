#pragma once
#include "services/text/text.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

// The picture window as the command language sees it: it shows the current question and can answer it.

namespace quav {

/// Takes the program's name and version for the window's title.
void PANPAR(TextIn name, TextIn version);

/// Switches the picture window on (1) or off (any other value).
void PICWIN(int mode);

/// True while the picture window is on.
bool picture_window_on();

/// The unit whose questions the picture window answers.
void SETDLG(int unit);

/// The next command line for a unit. Answer 1: `line` holds it; 0: the caller reads its unit; -1: the window was
/// closed, which is the end of the input.
void PICCOM(int unit, std::string& line, int& answer);
/// Tells of a line that was typed at the terminal instead: a button that is being learned takes it, too.
void line_was_typed(int unit, const std::string& line);
/// Tells what was used of the last line before an item was refused: a button that is being learned takes no more.
void line_was_refused(const std::string& used);
/// Drops the lines that are still to come from the last button: they answer questions that are not asked any more.
void drop_button_lines();

/// Sets the status line: the prompt with the mark behind it, and the command as accepted so far.
void STALIN(TextIn prompt, TextIn mark, TextIn line);

/// Shows that the user is asked to point at the picture, until the next question. The text tells at what.
void ask_for_place(TextIn what);
/// When the user has resized the window since, lays it out and shows the same again.
bool place_asked_in_new_size();

/// Sets a question with alternatives. Default index -1: none; 0: the default text.
void QSTALT(int unit, TextsIn alternatives, int n, TextIn default_text, int default_index, bool show_default,
            bool sort);

/// Sets a question for a value of a kind ("Integer", "Real", "Text"). Default index -1: no default.
void QSTTXT(int unit, TextIn default_value, int default_index, TextIn kind);

// Entities that a dialogue asks for by name can be picked, too: a status field stands for such a kind, and an option
// area lists their names.

/// Defines the status field of a kind of entities, or changes it. Text kind 1: a picked entity gives its number, 2: its
/// name of 8 characters, other: nothing.
void DEFSTA(int identifier, TextIn text, int colour, int text_kind);
/// Tells that a dialogue asks for an entity of this kind now, or no longer.
void STAFLD(int identifier, bool active);

/// The entities of one kind in the picture, whose places are in NDC. The names of those under the pointer are shown,
/// and clicks choose among them.
class PickableEntities {
public:
    virtual ~PickableEntities() = default;
    /// The names of those that lie within a distance of a place, in the order in which clicks light them up.
    virtual std::vector<std::string> near(float x, float y, float distance) = 0;
    using Line = std::vector<std::array<float, 2>>;
    virtual std::vector<Line> outlines(const std::string& name) = 0;
};
/// Lets the user point at them as long as the dialogue asks for this kind.
void answer_from_picture(int identifier, std::unique_ptr<PickableEntities> entities);

/// Adds an empty option area for a status field; the value has no meaning.
void OPTFLD(TextIn name, int value, int identifier);
/// Adds the first `length` characters of a value to an option area.
void OPTVAL(TextIn name, TextIn value, int length);
/// Draws an option area, or all of them (0).
void DRWOPT(int area);

} // namespace quav
