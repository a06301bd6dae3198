/*
 * Runs the life of the documents: opening and naming their files, writing the frame of a page and
 * its pictures, and keeping the attributes that paths are written with. clear just marks a page as
 * due, and begin_picture starts it, so repeated clears or one at the end leave no empty page.
 * Attribute setters compare wanted_ with written_ and call close_element before changing what is
 * written, since waiting points belong to the old attributes. Text goes through put to file_,
 * which is either a file opened here by name or a descriptor supplied by the caller.
 */
#include "graphics/drivers/svg/svg.h"

#include "graphics/drivers/shared/numbers.h"
#include "graphics/drivers/shared/tables.h"
#include "graphics/kernel/graphics.h"
#include "services/output/messages.h"
#include "services/system/lowfiles.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <utility>

namespace quav {

namespace {

constexpr float side = 8191; // the paper's shorter one, in units
constexpr int highest_colour = 255;
const std::string suffix = ".svg";

std::array<int, 2> paper_of(const OpenOptions& options) {
    // Both measures must be positive; if one is missing, the other is ignored too and the paper is
    // 150 by 150 mm.
    const int width = options.integers[5];
    const int height = options.integers[6];
    return width > 0 && height > 0 ? std::array{width, height} : std::array{150, 150};
}

/// The name of the next page's file: "plot1", "plot2" ... "plot9", "plotA" ... "plotz", "plot0".
void count_on(std::string& name) {
    // Just the last character changes, and after "z" and "0" it comes round to "1" again, so names
    // can repeat. leave_out_taken is what keeps a page off an earlier file.
    char& last = name.back();
    ++last;
    if (last > 'z')
        last = '0';
    else if (last > 'Z' && last < 'a')
        last = 'a';
    else if (last > '9' && last < 'A')
        last = 'A';
}

/// Counts on to a name that no file has. When all are taken, the name gets a character more.
void leave_out_taken(std::string& name) {
    constexpr int names = 62;
    std::error_code ignored;
    // From "plot1", 61 steps try the other characters as far as "plot0"; if that is taken too, the
    // 62nd gives "plot01". When the file system reports an error, exists answers false and the
    // loop ends, leaving the failure to open_file.
    for (int i = 1; std::filesystem::exists(name + suffix, ignored); ++i)
        if (i % names == 0)
            name += '1';
        else
            count_on(name);
}

/// A text that any reader of the document understands.
std::string escaped(std::string_view text) {
    std::string safe;
    for (const char c : text) {
        const int code = static_cast<unsigned char>(c);
        // Bytes above 126 are taken as Latin-1, whose codes are also the Unicode numbers: byte F8
        // becomes &#248;. The result is plain ASCII, so the document needs no encoding
        // declaration.
        if (c == '&' || c == '<' || code > 126)
            safe += "&#" + std::to_string(code) + ";";
        else
            safe += c;
    }
    return safe;
}

} // namespace

std::unique_ptr<Device> open_svg(const OpenOptions& options) {
    return std::make_unique<Svg>(options);
}

PictureSetup svg_pictures(const PictureWishes& wishes) {
    // A name without a dot is kept whole, since substr then runs to its end. The name goes into
    // the options without the suffix, which open_file adds.
    std::string name = wishes.plot_file.substr(0, wishes.plot_file.rfind('.')) + "1";
    leave_out_taken(name);
    PictureSetup setup{.file = name + suffix};
    setup.options.integers = {0, 0, 0, 0, 0, 297, 210};
    setup.options.texts = {name};
    return setup;
}

// The scale makes the shorter side 8191 units: 210 by 297 mm gives 39.0 units a millimetre and a
// height of 11584. Initialisers read members declared before them, so the order of paper_,
// millimetre_ and the sizes in the class has to stay.
Svg::Svg(const OpenOptions& options)
    : MappedDevice(side), paper_(paper_of(options)),
      millimetre_(side / static_cast<float>(std::min(paper_[0], paper_[1]))),
      width_(static_cast<int>(static_cast<float>(paper_[0]) * millimetre_ + 0.5F)),
      height_(static_cast<int>(static_cast<float>(paper_[1]) * millimetre_ + 0.5F)),
      hatch_size_(options.integers[4] > 0 ? 0.1F * millimetre_ * static_cast<float>(options.integers[4])
                                          : 2.5F * millimetre_),
      background_(options.integers[1]), name_(TextIn(options.texts[0]).str()),
      title_(TextIn(options.texts[1]).blank() ? "VELK-F SVG" : TextIn(options.texts[1]).str()),
      file_(std::max({options.integers[0], options.variant, 1})) {
    std::copy(first_colours.begin(), first_colours.end(), colours_.begin());
    // A descriptor or variant above 1 takes precedence over the name; the documents then go there
    // and no file is opened.
    if (std::max({options.integers[0], options.variant, 1}) != 1) name_.clear();
    if (!name_.empty()) open_file();
}

void Svg::data(std::span<int> integers, std::span<float> reals) const {
    constexpr std::array<int, 24> whole = {0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 1, 0, 33, 20, 1, 4, 0, 255, 1, 2, 0, 0, 0, 0};
    const float shorter = static_cast<float>(std::min(paper_[0], paper_[1]));
    const std::array<float, 6> real = {static_cast<float>(paper_[0]) / shorter,
                                       static_cast<float>(paper_[1]) / shorter,
                                       10000,
                                       0.001F * shorter,
                                       0.125F * hatch_size_ / side,
                                       50};
    // Copies no more than the caller has room for, and leaves the places beyond these values as
    // they were.
    std::copy_n(whole.begin(), std::min(whole.size(), integers.size()), integers.begin());
    std::copy_n(real.begin(), std::min(real.size(), reals.size()), reals.begin());
}

int Svg::status() {
    lost_ = lost_ || file_.status() != 0;
    return status_.answer(lost_);
}

void Svg::open_file() {
    constexpr int svg_files = 95;
    descriptor_ = G1OPNF(svg_files, name_ + suffix);
    if (descriptor_ < 0) {
        tell(2, {"Could not open", name_ + suffix});
        lost_ = true;
        // With 0 here close_file does not try to close a file that was never opened. The device
        // stays usable, and lost_ carries the failure to status.
        descriptor_ = 0;
    }
    file_ = PlotFile(descriptor_ > 0 ? descriptor_ : -1);
}

void Svg::close_file() {
    // What file_ still holds has to go out before the descriptor is closed. A descriptor that came
    // with the options is flushed but left open for its owner.
    file_.flush();
    if (descriptor_ > 0 && FDCLOS(descriptor_) != 0) {
        tell(2, {"The plot file is not complete:", name_ + suffix});
        lost_ = true;
    }
    descriptor_ = 0;
}

void Svg::put(std::string_view text) {
    file_.put_lines(text);
    if (text.find('\n') != text.npos) uncounted_ = 0;
}

void Svg::put(float value, int decimals) {
    put(plain_real(value, decimals));
}

std::string Svg::colour_text(int index) const {
    constexpr std::string_view digits = "0123456789abcdef";
    // Indices outside the table take its nearest end, so a negative one is colour 0.
    const Rgb& c = colours_[static_cast<std::size_t>(std::clamp(index, 0, highest_colour))];
    std::string text = "\"#";
    for (const int part : {c.red, c.green, c.blue})
        text += {digits[static_cast<std::size_t>(part / 16 % 16)], digits[static_cast<std::size_t>(part % 16)]};
    return text + "\"";
}

void Svg::put_pair(int x, int y) {
    put(std::to_string(x) + " " + std::to_string(y));
}

void Svg::put_list(std::initializer_list<int> values) {
    std::string text;
    for (const int value : values) text += (text.empty() ? "" : ",") + std::to_string(value);
    put(text);
}

void Svg::break_line(int column) {
    // Callers use this where white space is allowed, between attributes or path segments, so a
    // line may run past the column but a number is never split.
    if (file_.column() + uncounted_ > column) put("\n");
}

void Svg::start_page() {
    page_due_ = false;
    if (page_open_) {
        end_page();
        // The old file is closed before its name is counted on, because close_file uses name_ in
        // its message. Without a name the next document simply follows on the same descriptor.
        if (!name_.empty()) {
            close_file();
            count_on(name_);
            leave_out_taken(name_);
            open_file();
        }
    }
    page_open_ = true;
    put("<?xml version=\"1.0\" standalone=\"no\"?>\n"
        "<!DOCTYPE svg PUBLIC \"-//W3C//DTD SVG 1.1//EN\"\n"
        "  \"http://www.w3.org/Graphics/SVG/1.1/DTD/svg11.dtd\">\n"
        "<svg width=\"");
    put(paper_[0]);
    put("mm\" height=\"");
    put(paper_[1]);
    put("mm\" version=\"1.1\"\n     viewBox=\"0 0 ");
    put_pair(width_, height_);
    put("\" preserveAspectRatio=\"none\"\n     xmlns=\"http://www.w3.org/2000/svg\">\n<title>" + escaped(title_) +
        "</title>\n");
    if (background_ >= 0) {
        put("<rect x=\"0\" y=\"0\" width=\"");
        put(width_);
        put("\" height=\"");
        put(height_);
        put("\" fill=");
        put(colour_text(background_) + " />\n");
    }
    file_.flush();
    // Definitions belong to one document, so the next page must write its own before referring to
    // them.
    defined_.clear();
}

void Svg::end_page() {
    // The leading line break ends a line that may be unfinished; after a finished one it adds no
    // empty line, as the expected texts of the tests show.
    put("\n</svg>\n");
    file_.flush();
}

void Svg::flush() {
    close_element();
    // The next draw then starts a new element at the pen, also when an arc was closed, which by
    // itself does not set this.
    pending_ = Pending::move;
    file_.flush();
}

void Svg::finish() {
    if (page_open_) end_page();
    close_file();
}

void Svg::begin_picture(int identifier) {
    if (page_due_) start_page();
    // Colour, line type, dash scale and width start afresh, and the group below carries the same
    // width for its paths to inherit. Caps, joins, marker size, fill bank and the colour table
    // keep their values from the picture before.
    wanted_ = written_ = {.width = 0.2F * millimetre_};
    path_ = Path::none;
    points_.clear();
    points_in_path_ = 0;
    put("<g id=\"");
    put(identifier);
    put("\" stroke-width=\"");
    put(written_.width, 1);
    put("\">\n");
}

void Svg::end_picture() {
    close_element();
    put("</g>\n");
    file_.flush();
}

void Svg::end_arc_or_text() {
    if (std::exchange(arc_open_, false))
        put("\" />\n");
    else if (std::exchange(text_open_, false))
        put("\n</text>\n</g>\n");
    else
        return;
    path_ = Path::none;
}

void Svg::close_element() {
    // Two places make a line that still has to be written; afterwards the next draw starts from
    // the pen. After an arc a single place is left, the arc's end, and it stays in points_ so that
    // a line drawn on begins there in a new element.
    if (points_.size() >= 2) {
        write_path(true);
        arc_open_ = false;
    } else {
        end_arc_or_text();
    }
}

void Svg::set_colours(int first, std::span<const Rgb> colours) {
    if (first < 0 || first > highest_colour) return;
    // Colours beyond the table are dropped: ten from index 250 on leave room for six.
    const int count = std::min(static_cast<int>(colours.size()), highest_colour + 1 - first);
    std::copy_n(colours.begin(), count, colours_.begin() + first);
    if (written_.colour < first || written_.colour >= first + count) return;
    close_element();
    file_.flush();
}

void Svg::set_colour(int index) {
    wanted_.colour = index > highest_colour ? 1 : index;
    if (wanted_.colour == written_.colour) return;
    // Waiting points get their attributes when open_path runs, from written_, so they must be out
    // before it changes. The other setters keep the same order.
    close_element();
    written_.colour = wanted_.colour;
}

void Svg::set_line_code(int code) {
    wanted_.line_type = code > 5 ? 1 : code;
    if (wanted_.line_type == written_.line_type) return;
    close_element();
    written_.line_type = wanted_.line_type;
    // A dash scale set while the line was solid or dotted has waited in wanted_ and takes effect
    // here.
    written_.dash_scale = wanted_.dash_scale;
}

void Svg::set_line_width(int index) {
    constexpr float widest = 12;
    const float nominal = 0.2F * millimetre_;
    // Index 128 is the nominal width and 255 is 12 units. At 150 mm a step above 128 adds about
    // 0.0085, so from the nominal width, indices up to 139 differ by less than 0.1 and do not
    // break the path.
    wanted_.width = index < 128 ? std::max(nominal * static_cast<float>(index) / 128, 0.01F)
                                : nominal + static_cast<float>(index - 128) * (widest - nominal) / 127;
    if (std::abs(wanted_.width - written_.width) <= 0.1F) return;
    close_element();
    written_.width = wanted_.width;
}

void Svg::set_width_factor(int tenths) {
    // Ten tenths give exactly the nominal width, which open_path recognises by comparing for
    // equality.
    wanted_.width = tenths == 0 ? 0.01F : 0.2F * millimetre_ * (static_cast<float>(tenths) / 10);
    if (wanted_.width == written_.width) return;
    close_element();
    written_.width = wanted_.width;
}

void Svg::set_dash_scale(int tenths) {
    wanted_.dash_scale = tenths == 0 ? 1 : static_cast<float>(tenths) / 10;
    // Solid and dotted lines have no dash pattern, so the path goes on and the scale is just
    // remembered.
    if (wanted_.dash_scale == written_.dash_scale || wanted_.line_type <= 2) return;
    close_element();
    written_.line_type = wanted_.line_type;
    written_.dash_scale = wanted_.dash_scale;
}

void Svg::set_marker_size(float size) {
    marker_size_ = size * side;
    // Sizes below half a millimetre count as not given and become 3 mm, the size marker also takes
    // when none was set.
    if (marker_size_ < 0.5F * millimetre_) marker_size_ = 3 * millimetre_;
}

void Svg::write_tool(int tool, std::span<const int> integers, std::span<const float> reals) {
    constexpr int line_caps = 931;
    constexpr int line_joins = 932;
    // Caps, joins and the miter limit are written when a path opens, so one already begun or
    // waiting must end with the old ones.
    close_element();
    if (tool == line_caps && !integers.empty()) line_cap_ = std::clamp(integers[0], 0, 2);
    if (tool == line_joins && !integers.empty()) line_join_ = std::clamp(integers[0], 0, 2);
    if (tool == line_joins && !reals.empty()) miter_limit_ = reals[0];
}

} // namespace quav
