/*
 * Draws the sketch of one load on a capacity model. PLOCML finds the model that the load names,
 * reads both, starts a picture and hands them to a Sketch, which brings the model to the sketch's
 * measure with panel_of and takes the load's values at the phase angle. The stresses along the
 * edges go from GETUNR through PLOSCL to PLODST, first as the load gives them, then as straight
 * lines between the reduced ends. The drawing steps share state: numbers already written push
 * later ones aside, and the moments move the legend, so their order in draw matters.
 */
#include "display/loadsketch.h"

#include "display/frame.h"
#include "display/hardcopy.h"
#include "display/texts.h"
#include "graphics/kernel/graphics.h"
#include "model/capacitymodel.h"
#include "model/modelload.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "reports/modeltexts.h"
#include "services/text/copying.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <string>
#include <vector>

// The sketch has a window of its own, from -0.75 to 1.75 in x and y. The panel's longer side is 1 there; x runs along
// the stiffeners. Edge 1 is the lower one, the others follow counterclockwise.

namespace quav {

namespace {

struct {
    NamedField model{"BCM.NAME"};
    // CML.BCM holds the model's name, not its record, so PLOCML has to look that name up in
    // BCM.NAME.
    NamedField model_of_load{"CML.BCM"};
    NamedField key{"CML.REF"};
} fields;

// Lower and upper bound of x, then of y, then of z. write_at relies on this order, and on x and y
// having the same extent, which window_side repeats: 1.75 + 0.75 = 2.5.
constexpr std::array<float, 6> window = {-0.75F, 1.75F, -0.75F, 1.75F, -1, 1};
constexpr float window_side = 2.5F;

struct Place {
    float x = 0, y = 0;
};
Place operator+(Place a, Place b) {
    return {a.x + b.x, a.y + b.y};
}

/// Equal lines side by side.
struct Members {
    // With 0 the loops in draw_members draw nothing, so a panel without such members keeps the
    // defaults.
    int count = 0;
    float first = 0; ///< across them
    float step = 0;
    float length = 0;
};

/// The panel, in the sketch's measure.
struct Panel {
    float A = 0, B = 0; ///< extent along x and y
    Place corner;       ///< the lower left one
    Members stiffeners; ///< along x
    Members girders;    ///< along y
};

// Fills the panel in the model's own lengths and divides by the longer side at the end, so that
// only ratios remain. A stiffener of length 3.2 between spacings of 0.525 and 1.05 gets a strip of
// (0.525 + 1.05) / 2 = 0.7875, thus A = 1 and B = 0.246.
Panel panel_of(const CapacityModel& m) {
    // Counts the members between two edges, the edges themselves left out: a length of 6 with a
    // spacing of 3 gives round(2) - 1 = 1. The clamp turns the -1 of a spacing much wider than the
    // panel into 0 and bounds the number of lines. A spacing of 0 or less is not divided by and
    // gives no members.
    const auto inner = [](float width, float spacing) {
        return spacing > 0 ? std::clamp(static_cast<int>(std::round(width / spacing)) - 1, 0, 1000) : 0;
    };
    // A single member has half of the plating up to its neighbour on either side. It therefore
    // stands spacing_before / 2 from the strip's edge, and in its middle only if both spacings are
    // equal.
    const float strip = (m.spacing_before + m.spacing_after) / 2;
    Panel p{m.length, m.width, {}, {}, {}};
    if (m.type == ModelType::STF) {
        p.B = strip;
        p.stiffeners = {1, m.spacing_before / 2, 0, m.length};
    } else if (m.type == ModelType::GIR) {
        // A girder runs along y, so the strip's width becomes the extent along x and the member's
        // length the one along y.
        p.A = strip, p.B = m.length;
        p.girders = {1, m.spacing_before / 2, 0, m.length};
    } else if (is_panel(m.type)) {
        p.stiffeners = {inner(m.width, m.stiffener_spacing), m.stiffener_spacing, m.stiffener_spacing, m.length};
        if (m.type == ModelType::OSP)
            p.girders = {inner(m.length, m.girder_spacing), m.girder_spacing, m.girder_spacing, m.width};
    }
    const float unit = std::max(p.A, p.B);
    // The counts stay out of the division. The corners are set after it, because they are in the
    // sketch's measure already.
    for (float* length : {&p.A, &p.B, &p.stiffeners.first, &p.stiffeners.step, &p.stiffeners.length, &p.girders.first,
                          &p.girders.step, &p.girders.length})
        *length /= unit;
    // The moments are drawn above a stiffener and to the right of a girder, so these panels are
    // moved the other way; a whole panel keeps its corner at 0, 0.
    if (m.type == ModelType::STF) p.corner = {-0.125F, -0.275F};
    if (m.type == ModelType::GIR) p.corner = {-0.175F, 0};
    return p;
}

/// The stresses along the edges at a phase angle.
EdgeValues GETUNR(const ModelLoad& load, int component, float angle) {
    const AtPhase at_phase(load.kind, angle);
    const auto stresses = component == 1 ? &ModelLoad::Part::normal : &ModelLoad::Part::shear;
    // Runs parallel to load.parameters, with one value for each position on each edge; PLODST
    // needs both equally long.
    EdgeValues out;
    for (std::size_t edge = 0; edge < out.size(); ++edge)
        for (std::size_t i = 0; i < load.parameters[edge].size(); ++i) {
            // A part that the load's kind does not have counts as 0, and its arrays are not read.
            const auto in = [&](std::size_t part) {
                return has_part(load.kind, part) ? (load.parts[part].*stresses)[edge][i] : 0;
            };
            out[edge].push_back(at_phase(in(0), in(1), in(2)));
        }
    return out;
}

/// The scale with which a diagram of the values is as high as wanted.
float PLOSCL(std::span<const float> values, float height) {
    // Both limits start at 0, so the base line belongs to the height: values of 1 and 4 at a
    // height of 0.25 give 0.25 / 4, not 0.25 / 3. Without values, or with zeros only, there is
    // nothing to divide by and the scale is 1.
    float low = 0, high = 0;
    for (const float value : values) low = std::min(low, value), high = std::max(high, value);
    return high > low ? height / (high - low) : 1;
}

// Holds only views: the arrays behind positions and values must live until PLODST returns. PLODST
// counts by values, so positions must not be shorter.
struct Diagram {
    std::span<const float> positions; ///< parts of the length
    std::span<const float> values;
    float length = 0;
    float scale = 0;
    bool arrows = false;
    int line_code = 1;
    bool one_curve = false; ///< else lines between pairs of points
};
/// Draws a diagram on a base line along x.
void PLODST(const Diagram& d) {
    const float beyond = d.arrows ? 0 : 0.01F;
    // LINE with 0 moves to a place; with another number it draws there from the last place, in
    // that line code.
    LINE(-beyond, 0, 0);
    LINE(d.length + beyond, 0, 1);
    const auto x = [&](std::size_t i) { return d.positions[i] * d.length; };
    const auto y = [&](std::size_t i) { return d.scale * d.values[i]; };
    const std::size_t n = d.values.size();
    for (std::size_t i = 0; i < n; ++i) {
        LINE(x(i), y(i), 0);
        LINE(x(i), 0, d.line_code);
        if (!d.arrows) continue;
        // The arrow's tip is on the base line and its head on the side of the value, so the sign
        // shows. The three strokes go round the head and end at the tip.
        const float h = y(i) >= 0 ? 0.018F : -0.018F;
        LINE(x(i) - 0.009F, h, 1);
        LINE(x(i) + 0.009F, h, 1);
        LINE(x(i), 0, 1);
    }
    // Points come in pairs unless one curve is wanted: the step of 2 joins 0 with 1 and 2 with 3
    // but not 1 with 2, so a stress may jump there.
    for (std::size_t i = 1; i < n; i += d.one_curve ? 1 : 2) {
        LINE(x(i - 1), y(i - 1), 0);
        LINE(x(i), y(i), d.line_code);
    }
}

/// What is drawn between the two stands at a place of the sketch, turned.
void begin_at(Place origin, float angle) {
    // The diagram is turned about its own start, which then lands on origin whatever the angle is.
    // The caller must close with ENDTRN.
    BGNTRN();
    IDEN();
    ROTAD(angle, 3);
    XLAT(origin.x, origin.y);
}

/// Writes a text at a place, or as near as the picture's edges do not cut it.
void write_at(Place at, TextIn text) {
    // place_for_text reckons in parts of the picture, so the place is converted there and back: x
    // = 1 is (1 + 0.75) / 2.5 = 0.7. PLTTXT writes where the last move went, so nothing may be
    // drawn between the two calls.
    const PicturePlace place =
        place_for_text(text, {(at.x - window[0]) / window_side, (at.y - window[2]) / window_side});
    LINE(window[0] + place.x * window_side, window[2] + place.y * window_side, 0);
    PLTTXT(text);
}

std::string number(float value) {
    Text<16> text;
    REATXT(value, 3, text);
    return text.str();
}

// Serves a single draw, since numbers_ and legend_ change on the way and are not reset. It keeps
// references to the model and the load, which must outlive it.
class Sketch {
public:
    Sketch(const CapacityModel& model, const ModelLoad& load, int component, float angle)
        : model_(model), panel_(panel_of(model)), load_(load), component_(component), angle_(angle),
          values_(load.at(angle)), letter_(window_side / 80 * 0.8F * font_factor()),
          line_(window_side / 40 * 0.8F * font_factor()), monochrome_(monochrome_picture()) {
        LDSFAC(Access::fetch, display_factor_);
        legend_ = panel_.corner + Place{panel_.A + 0.25F, -0.35F};
    }

    // draw_edges comes before draw_moments, so the numbers at the edges keep their places and
    // those of the moments give way. write_legend must follow draw_moments, which decides where
    // the legend goes.
    void draw(TextIn resultcase) {
        CSIZES(letter_, line_);
        BGNPIC(1);
        BGNTRN();
        IDEN();
        LINE3(0, 0, 0, 0); // all lies in this plane
        draw_axes({-0.65F, -0.65F}, {0.1F, 0}, "X", {0, 0.1F}, "Y");
        MODTRN(1);
        draw_edges();
        write_title(resultcase);
        draw_members();
        // draw_members leaves its last colour set, and the moments would take it over.
        COTIND(1);
        if (is_member(model_.type)) draw_moments();
        COTIND(1);
        write_legend();
        MODTRN(0);
        ENDTRN();
        ENDPIC();
    }

private:
    int colour(int index) const { return monochrome_ ? 1 : index; }
    // An estimate with a tenth to spare: 7 letters of 0.025 count as 0.1925.
    float width(const std::string& text) const { return 1.1F * static_cast<float>(text.size()) * letter_; }

    /// Writes a number; where another stands already, behind it.
    void write_number(Place at, const std::string& text) {
        // Two numbers collide if their heights differ by less than 0.9 of a line and their widths
        // overlap. The new one moves to the right at the same height, and its shifted place is
        // kept for the numbers after it.
        for (const Number& n : numbers_)
            if (std::abs(n.at.y - at.y) < 0.9F * line_ && n.at.x < at.x + width(text) && at.x < n.at.x + n.width)
                at.x = n.at.x + n.width;
        numbers_.push_back({at, width(text)});
        write_at(at, text);
    }

    void draw_axes(Place origin, Place first, const char* first_name, Place second, const char* second_name) const {
        const auto draw = [&](Place axis, const char* name) {
            LINE(origin.x, origin.y, 0);
            LINE(origin.x + axis.x, origin.y + axis.y, 1);
            // The letter stands beyond the end, and in the middle of the line.
            const float before = axis.x < 0 ? 1.6F : 0.25F;
            // A text begins at its left end, so a name to the left of its axis has to go back by
            // 1.6 letters, its own width included, while one to the right needs a gap of only
            // 0.25.
            const Place shift = axis.y == 0 ? Place{axis.x < 0 ? -before * letter_ : before * letter_, -0.25F * line_}
                                            : Place{-0.25F * letter_, 0.25F * line_};
            LINE(origin.x + axis.x + shift.x, origin.y + axis.y + shift.y, 0);
            PLTTXT(name);
        };
        draw(first, first_name);
        draw(second, second_name);
    }

    /// What the code check takes at both ends of an edge.
    std::array<float, 2> reduced(std::size_t edge) const {
        // Normal stresses may differ from end to end; the shear is the one value fxy for both ends
        // of each edge.
        return component_ == 1 ? stresses_at_ends(values_, edge) : std::array{values_[fxy], values_[fxy]};
    }

    void draw_edges() {
        const auto& [x, y] = panel_.corner;
        // The first corner is repeated, so that edge + 1 is valid for the fourth edge, too.
        const std::array<Place, 5> corners{
            {{x, y}, {x + panel_.A, y}, {x + panel_.A, y + panel_.B}, {x, y + panel_.B}, {x, y}}};
        const float G = is_member(model_.type) ? 0.225F : 0.275F;
        // The base lines stand G outside the panel: below, right, above, left, in the order of the
        // edges.
        const std::array<Place, 4> offsets{{{0, -G}, {G, 0}, {0, G}, {-G, 0}}};
        const EdgeValues stresses = GETUNR(load_, component_, angle_);
        // One scale serves the four edges, so their diagrams can be compared. It comes from the
        // unreduced values alone.
        std::vector<float> all;
        for (const std::vector<float>& values : stresses) all.insert(all.end(), values.begin(), values.end());
        const float scale = PLOSCL(all, 0.25F * display_factor_);
        for (std::size_t edge = 0; edge < stresses.size(); ++edge) {
            LINE(corners[edge].x, corners[edge].y, 0);
            COTIND(colour(3));
            LINE(corners[edge + 1].x, corners[edge + 1].y, 1);
            COTIND(1);

            const Place origin = corners[edge] + offsets[edge];
            const std::array<float, 2> ends = reduced(edge);
            Diagram d{.positions = load_.parameters[edge],
                      .values = stresses[edge],
                      .length = edge % 2 == 0 ? panel_.A : panel_.B,
                      .scale = scale,
                      .arrows = component_ == 1,
                      .line_code = 4};
            // Each edge is turned a quarter further, so positions run counterclockwise from
            // corners[edge] and positive values point towards the panel: on edge 1 a height of 0.1
            // goes 0.1 to the left.
            begin_at(origin, 90 * static_cast<float>(edge));
            PLODST(d);
            constexpr std::array both_ends = {0.0F, 1.0F};
            // Base line and scale stay the same, so the distance between the two diagrams is the
            // effect of the reduction.
            d.positions = both_ends, d.values = ends, d.line_code = 1;
            PLODST(d);
            ENDTRN();
            // Written after ENDTRN, because these places are not turned with the edge.
            write_ends(edge, origin, d.length, number(ends[0]), number(ends[1]));
        }
    }

    void write_ends(std::size_t edge, Place o, float L, const std::string& value1, const std::string& value2) {
        const float w1 = width(value1), w2 = width(value2);
        // From o the base line runs by L to the right, up, to the left and down in turn. A number
        // on the left goes back by its whole width, because a text begins at its left end; above
        // and below, half the width centres it.
        const std::array<std::array<Place, 2>, 4> places{{{{{-w1, 0}, {L + letter_, 0}}},
                                                          {{{-w1 / 2, -1.3F * line_}, {-w2 / 2, L + 0.7F * line_}}},
                                                          {{{letter_, 0}, {-L - w2, 0}}},
                                                          {{{-w1 / 2, 0.7F * line_}, {-w2 / 2, -L - 1.3F * line_}}}}};
        write_number(o + places[edge][0], value1);
        write_number(o + places[edge][1], value2);
    }

    void write_title(TextIn resultcase) const {
        std::string text = "Model (" + name_of(model_.type).str() + "): " + as_written(model_.name) + "*N" +
                           "Resultcase : " + as_written(resultcase) + "*N" +
                           "Component  : " + (component_ == 1 ? "NORMAL" : "SHEAR") + "*N";
        // A load of kind 0 has no phase, so no angle is written for it.
        if (load_.kind != 0) text += "Phase angle: " + number(angle_) + "*N";
        text += "Reduced vs. Unreduced loads";
        if (load_.given[Mbend]) text += "*Nand a simplified moment diagram";
        if (load_.given[Mbend] && load_.given[CMend1]) text += "*N(Original FE moments shown dotted)";
        write_at({1, 1.7F}, text);
    }

    void draw_members() const {
        const auto& [x, y] = panel_.corner;
        // Unpacked by position, so the names must follow the order of the fields in Members.
        const auto& [stiffeners, first_y, step_y, length_x] = panel_.stiffeners;
        COTIND(colour(5));
        for (int i = 0; i < stiffeners; ++i) {
            const float at = y + first_y + static_cast<float>(i) * step_y;
            LINE(x, at, 0);
            LINE(x + length_x, at, 4);
        }
        const auto& [girders, first_x, step_x, length_y] = panel_.girders;
        COTIND(colour(2));
        for (int i = 0; i < girders; ++i) {
            const float at = x + first_x + static_cast<float>(i) * step_x;
            LINE(at, y, 0);
            LINE(at, y + length_y, 1);
        }
    }

    /// The moments at both ends and in the middle: those of the load, and the FE model's own where they differ.
    void draw_moments() {
        // The first three are the moments M, the other three those of the FE model, got by taking
        // the lateral part from M: 4.0E+05 less 1.0E+05 leaves 3.0E+05.
        std::array<float, 6> moments{};
        std::size_t count = 0;
        for (std::size_t i = 0; i < 3; ++i) {
            const float M = values_[member_moments[i]];
            // count becomes 0, 3 or 6. std::max keeps a 6 from an earlier round; a plain 3 would
            // drop the FE moments from the scale and the picture.
            if (load_.given[member_moments[i]]) moments[i] = M, count = std::max<std::size_t>(count, 3);
            if (load_.given[lateral_moments[i]]) moments[i + 3] = M - values_[lateral_moments[i]], count = 6;
        }
        const float scale = PLOSCL(std::span(moments).first(count), 0.35F * display_factor_);
        const auto& [M1, M2, M3, FE1, FE2, FE3] = moments;
        // The middle number goes to the outer side of the curve, which changes with the sign of
        // M2.
        const float side = M2 < 0 ? -1.0F : 1.0F;
        const bool girder = model_.type == ModelType::GIR;
        const float L = girder ? panel_.B : panel_.A;
        const std::array<std::string, 3> texts = {number(M1), number(M2), number(M3)};

        Place origin;
        std::array<Place, 3> places;
        if (girder) {
            origin = panel_.corner + Place{1.3F, 0};
            places = {{{scale * M1, -1.3F * line_},
                       {scale * M2 + side * letter_, 0.5F * panel_.B},
                       {scale * M3, panel_.B + 0.7F * line_}}};
            legend_ = {panel_.corner.x + 1.25F, -0.3F};
        } else {
            // With B = 0.21875 the base line is 1.06875 above the corner. From B = 0.75 on it
            // stays at 1.6, so that a wide strip does not push it out of the window.
            origin = {panel_.corner.x, std::min(1.6F, 0.85F + panel_.B) + panel_.corner.y};
            places = {{{-width(texts[0]), -scale * M1},
                       {(panel_.A + letter_) / 2, -scale * M2 - side * line_},
                       {panel_.A - width(texts[2]), -scale * M3}}};
            legend_ = panel_.corner + Place{panel_.A + 0.25F, 0.65F + panel_.B};
        }

        begin_at(origin, girder ? 90 : 0);
        constexpr std::array along = {0.0F, 0.5F, 1.0F};
        // Negated, so a positive moment hangs below a stiffener's base line; a girder's quarter
        // turn makes that the right side. The signs in places follow the same rule.
        const std::array original = {-FE1, -FE2, -FE3};
        const std::array simplified = {-M1, -M2, -M3};
        Diagram d{
            .positions = along, .values = original, .length = L, .scale = scale, .line_code = 3, .one_curve = true};
        // Without a lateral part the FE moments are zeros and would show as a flat line.
        if (count == 6) PLODST(d);
        d.values = simplified, d.line_code = 5;
        PLODST(d);
        ENDTRN();
        for (std::size_t i = 0; i < 3; ++i) write_number(origin + places[i], texts[i]);
        if (girder)
            draw_axes({origin.x, -0.65F}, {0, 0.1F}, "Y", {-0.1F, 0}, "Z");
        else
            draw_axes({-0.65F, origin.y}, {0.1F, 0}, "X", {0, 0.1F}, "Z");
    }

    void write_legend() const {
        int count = 0;
        std::array<Text<8>, load_component_count> names;
        std::array<Text<72>, load_component_count> descriptions;
        // Only the names are used. They are indexed by LoadComponent like values_ and given, so
        // they must come in that order.
        CMLTXT(3, "", count, names, descriptions);
        std::string text;
        for (const LoadComponent c : {plat, Mbend, pdfl, pbst})
            if (load_.given[c])
                text += (text.empty() ? "" : "*N") + std::string(names[c].view()) + "=" + number(values_[c]);
        if (!text.empty()) write_at(legend_, text);
    }

    const CapacityModel& model_;
    Panel panel_;
    const ModelLoad& load_;
    int component_;
    float angle_;
    LoadValues values_;   ///< at the phase angle
    float letter_, line_; ///< from letter to letter, and from line to line
    bool monochrome_;
    float display_factor_ = 1;
    Place legend_;
    struct Number {
        Place at;
        float width;
    };
    std::vector<Number> numbers_; ///< written until now
};

} // namespace

void PLOCML(int record, int component, float angle) {
    const Text<16> name = fields.model_of_load.text<16>(record);
    const int model_record = fields.model.find(name);
    // This return and the one for an unknown type come before NEWPIC, so no new picture is begun
    // for such a load.
    if (model_record == -1) return;
    const CapacityModel model = CapacityModel::read(model_record);
    if (model.type == ModelType::unknown) return;
    Text<8> resultcase;
    // Of what CONCBR handles only resultcase is used later; the name goes in as a temporary, so
    // name itself stays unchanged.
    CONCBR(2, Text<16>(name), resultcase, fields.key.text<24>(record));
    const ModelLoad load = ModelLoad::read(record);
    NEWPIC(PictureKind::sketch);
    WINDW3(window);
    Sketch(model, load, component, angle).draw(resultcase);
}

} // namespace quav
