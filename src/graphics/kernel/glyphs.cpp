/*
 * Turns the font files' text into pen strokes and finds the glyph for a character code. A face is
 * read when a character of it is first wanted and then kept, once as it stands and once fitted
 * into equal cells, so the references handed out stay usable. National codes are translated by a
 * separate function that the lookup does not call.
 */
#include "graphics/kernel/glyphs.h"

#include "services/text/helpers.h"

#include <algorithm>
#include <array>

namespace quav {

namespace {

constexpr int blank = 32;
constexpr int ring = 127; // where the plain face keeps its degree sign

using Face = std::array<Glyph, 96>; // from the blank on

// Coordinates are letters counted from R. After eight characters come the left and right bounds: J
// and Z are -8 and 8, so the width is 16 and an R in a stroke lies at x = 8. Heights are turned
// over: a [ is 9 below the origin and gives 0, an F is 12 above it and gives 21.
Face read_face(std::string_view file) {
    constexpr char origin = 'R';
    constexpr float base_line = 9; // below the origin
    constexpr std::size_t pairs_begin = 8;
    Face face;
    for (Glyph& glyph : face) {
        const std::size_t end = std::min(file.find('\n'), file.size());
        const std::string_view line = file.substr(0, end);
        file.remove_prefix(std::min(end + 1, file.size()));
        // A short or missing line leaves its glyph empty, and the characters after it keep their
        // places.
        if (line.size() < pairs_begin + 2) continue;
        const int left = line[pairs_begin] - origin;
        glyph.width = static_cast<float>(line[pairs_begin + 1] - origin - left);
        bool draw = false;
        for (std::size_t i = pairs_begin + 2; i + 1 < line.size(); i += 2) {
            if (line.substr(i, 2) == " R") { // the pen goes up
                draw = false;
                continue;
            }
            glyph.strokes.push_back({draw, static_cast<float>(line[i] - origin - left),
                                     base_line - static_cast<float>(line[i + 1] - origin)});
            draw = true;
        }
    }
    return face;
}

/// The same strokes in the middle of equal cells, narrowed where they are too wide.
Face fitted(Face face) {
    for (Glyph& glyph : face) {
        if (glyph.strokes.empty()) continue;
        const auto [left, right] = std::minmax_element(glyph.strokes.begin(), glyph.strokes.end(),
                                                       [](const auto& a, const auto& b) { return a.x < b.x; });
        // Copied before the loop, because left and right point into the strokes that it changes.
        const float from = left->x;
        const float width = right->x - from;
        // Only narrows: a width of 20 is scaled by 0.7 to fill the cell, one of 6 stays and starts
        // at 4. The lower bound of 1 avoids a division by zero for a single upright line.
        const float scale = std::min(1.0F, cell_width / std::max(width, 1.0F));
        for (Glyph::Stroke& stroke : glyph.strokes)
            stroke.x = (stroke.x - from) * scale + (cell_width - width * scale) / 2;
    }
    return face;
}

const Glyph& find(int font, int code, bool in_cell) {
    static std::array<std::array<Face, 2>, std::size(font_files)> faces;
    constexpr int degree_sign = 176; // the other faces have something else there
    const std::size_t number = code == degree_sign ? 0 : static_cast<std::size_t>(std::clamp(font, 1, 7) - 1);
    Face& face = faces[number][in_cell ? 1 : 0];
    // A blank without width means not read yet, so the blank's line in each font file needs a
    // width other than zero.
    if (face[0].width == 0) {
        face = read_face(font_files[number]);
        if (in_cell) face = fitted(face);
    }
    // Places count from the blank: the ring is at 127 - 32 = 95, the last one, and codes below the
    // blank show as the blank.
    return face[static_cast<std::size_t>((code == degree_sign ? ring : std::max(plain_code(code & 255), blank)) -
                                         blank)];
}

} // namespace

const Glyph& stroke_glyph(int font, int code) {
    return find(font, code, font <= 0);
}

const Glyph& glyph_in_cell(int font, int code) {
    return find(font, code, true);
}

int national_code(int code, int language) {
    constexpr std::array<int, 12> replaced = {35, 36, 64, 91, 92, 93, 94, 96, 123, 124, 125, 126};
    constexpr std::array<std::array<int, 12>, 11> sets = {{
        {35, 36, 64, 91, 92, 93, 94, 96, 123, 124, 125, 126},
        {35, 36, 64, 198, 216, 197, 94, 96, 230, 248, 229, 175},
        {35, 164, 64, 196, 214, 197, 94, 96, 228, 246, 229, 175},
        {35, 36, 167, 196, 214, 220, 94, 96, 228, 246, 252, 223},
        {163, 36, 224, 176, 231, 167, 94, 96, 233, 249, 232, 168},
        {163, 36, 64, 91, 92, 93, 94, 96, 123, 124, 125, 175},
        {163, 36, 167, 176, 231, 233, 94, 249, 224, 242, 232, 236},
        {163, 36, 167, 161, 209, 191, 94, 96, 176, 241, 231, 126},
        {35, 36, 167, 195, 199, 213, 94, 96, 227, 231, 245, 176},
        {167, 36, 64, 198, 216, 197, 94, 96, 230, 248, 229, 126},
        {35, 164, 201, 196, 214, 197, 220, 233, 228, 246, 229, 252},
    }};
    const auto place = std::find(replaced.begin(), replaced.end(), code);
    // Each set runs parallel to the replaced codes: 91 stands at place 3, so language 2 gives 198.
    // A language outside 1 to 11 changes nothing.
    if (place == replaced.end() || language < 1 || language > static_cast<int>(sets.size())) return code;
    return sets[static_cast<std::size_t>(language - 1)][static_cast<std::size_t>(place - replaced.begin())];
}

} // namespace quav
