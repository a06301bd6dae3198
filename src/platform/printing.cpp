/*
 * Builds PDF files as strings in memory and has `lp` print them. pdf_of_picture and pdf_of_text
 * add objects to a Pdf in turn: first the font or image, then the streams that draw, then the
 * pages; finish closes the file with page tree, catalog and table. An object's number is its place
 * in that order, so a page can name its parent before the tree exists, as long as nothing is added
 * out of turn. print_pages puts such a string into a file in the working directory and leaves it
 * there only when `lp` fails.
 */
#include "platform/printing.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>
#include <vector>

extern char** environ;

namespace quav {

namespace {

constexpr float points_in_mm = 72 / 25.4F;

// Fixed notation, because PDF numbers have no exponents; 841.8898 becomes 841.89.
std::string number(float value) {
    std::array<char, 32> text{};
    std::snprintf(text.data(), text.size(), "%.2f", static_cast<double>(value));
    return text.data();
}

/// A PDF file: numbered objects, then a table that tells where each begins.
class Pdf {
public:
    /// Adds an object; its number counts from 1.
    int add(const std::string& content) {
        // Taken before the object is written, since the table must point at the first digit of its
        // number.
        starts_.push_back(file_.size());
        file_ += std::to_string(starts_.size()) + " 0 obj\n" + content + "\nendobj\n";
        return static_cast<int>(starts_.size());
    }
    int add_stream(const std::string& dictionary, const std::string& data) {
        return add("<< " + dictionary + " /Length " + std::to_string(data.size()) + " >>\nstream\n" + data +
                   "\nendstream");
    }
    static std::string reference(int object) { return std::to_string(object) + " 0 R"; }
    /// The objects of the pages stand right behind each other; `tree` is the number that they name as their parent.
    std::string finish(const std::vector<int>& pages) {
        std::string kids;
        for (const int page : pages) kids += reference(page) + " ";
        // This gets the next free number, which the pages have already named as their parent, so
        // no object may come between the last page and this call.
        const int tree = add("<< /Type /Pages /Count " + std::to_string(pages.size()) + " /Kids [ " + kids + "] >>");
        const int root = add("<< /Type /Catalog /Pages " + reference(tree) + " >>");
        const std::size_t table = file_.size();
        // Entry 0 heads the list of free objects, which makes the table one longer than the number
        // of objects.
        file_ += "xref\n0 " + std::to_string(starts_.size() + 1) + "\n0000000000 65535 f \n";
        for (const std::size_t start : starts_) {
            // The format wants 20 bytes to an entry: 10 digits, a space, 5 digits, a space, the n,
            // and two bytes that end the line.
            std::array<char, 24> entry{};
            std::snprintf(entry.data(), entry.size(), "%010zu 00000 n \n", start);
            file_ += entry.data();
        }
        file_ += "trailer\n<< /Size " + std::to_string(starts_.size() + 1) + " /Root " + reference(root) +
                 " >>\nstartxref\n" + std::to_string(table) + "\n%%EOF\n";
        return std::move(file_);
    }
    int next() const { return static_cast<int>(starts_.size()) + 1; }

private:
    std::string file_ = "%PDF-1.4\n%\xE2\xE3\xCF\xD3\n";
    std::vector<std::size_t> starts_;
};

/// Runs of equal bytes as their length and one of them, others as they are.
std::string run_lengths(const std::string& data) {
    // A length byte up to 127 announces that many bytes and one more as they are; from 129 on, the
    // next byte is repeated 257 minus that many times. A run of 128 thus starts with 129, a run of
    // 3 with 254.
    constexpr std::size_t longest = 128;
    // Two equal bytes would still take two bytes as a run, and would break up the unpacked stretch
    // around them.
    constexpr std::size_t worth_it = 3;
    std::string packed;
    const auto run_at = [&](std::size_t at) {
        std::size_t length = 1;
        while (length < longest && at + length < data.size() && data[at + length] == data[at]) ++length;
        return length;
    };
    for (std::size_t at = 0; at < data.size();) {
        if (const std::size_t run = run_at(at); run >= worth_it) {
            packed += static_cast<char>(257 - run);
            packed += data[at];
            at += run;
            continue;
        }
        // At least one byte goes in, because no run worth packing starts here, so the outer loop
        // moves on.
        std::size_t end = at;
        while (end < data.size() && end - at < longest && run_at(end) < worth_it) ++end;
        packed += static_cast<char>(end - at - 1);
        packed.append(data, at, end - at);
        at = end;
    }
    // 128 marks the end; empty data packs to this byte alone.
    packed += static_cast<char>(128);
    return packed;
}

std::string page(int tree, float width, float height, const std::string& resources, int content) {
    return "<< /Type /Page /Parent " + Pdf::reference(tree) + " /MediaBox [0 0 " + number(width * points_in_mm) + " " +
           number(height * points_in_mm) + "] /Resources << " + resources + " >> /Contents " + Pdf::reference(content) +
           " >>";
}

/// Runs `lp` on a file.
bool hand_to_printer(const std::string& job, const std::string& file) {
    // No shell comes between, so a job name with spaces stays one argument.
    std::array<std::string, 7> words = {"lp", "-s", "-t", job, "-o", "media=A4", "./" + file};
    // The element beyond the words stays null and so ends the argument list.
    std::array<char*, words.size() + 1> arguments{};
    for (std::size_t i = 0; i < words.size(); ++i) arguments[i] = words[i].data();
    // Who started the program may ignore SIGCHLD; the system then forgets how a child has ended.
    struct sigaction usual = {};
    struct sigaction before = {};
    usual.sa_handler = SIG_DFL;
    sigaction(SIGCHLD, &usual, &before);
    pid_t child = 0;
    // Stays -1 when `lp` cannot be started, which counts as a failure below.
    pid_t ended = -1;
    int status = 0;
    if (posix_spawnp(&child, "lp", nullptr, nullptr, arguments.data(), environ) == 0)
        while ((ended = waitpid(child, &status, 0)) < 0 && errno == EINTR) {
        }
    sigaction(SIGCHLD, &before, nullptr);
    return ended >= 0 && WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

} // namespace

std::string pdf_of_picture(const Image& picture) {
    const Size size = picture.size();
    std::string bytes;
    bytes.reserve(static_cast<std::size_t>(size.width) * static_cast<std::size_t>(size.height) * 3);
    for (int y = 0; y < size.height; ++y)
        for (const Pixel& pixel : picture.row(y))
            for (const std::uint8_t part : {pixel.red, pixel.green, pixel.blue}) bytes += static_cast<char>(part);
    Pdf pdf;
    const int image = pdf.add_stream(
        "/Type /XObject /Subtype /Image /ColorSpace /DeviceRGB /BitsPerComponent 8 /Width " +
            std::to_string(size.width) + " /Height " + std::to_string(size.height) + " /Filter /RunLengthDecode",
        run_lengths(bytes));
    const bool on_its_side = size.width > size.height;
    const float width = on_its_side ? paper_height : paper_width;
    const float height = on_its_side ? paper_width : paper_height;
    const float margin = paper_margin * points_in_mm;
    // An image is drawn into a unit square; this matrix stretches it over the printable area,
    // 566.93 by 813.54 points when upright, whatever the picture's own proportions.
    const int content = pdf.add_stream("", "q " + number((width - 2 * paper_margin) * points_in_mm) + " 0 0 " +
                                               number((height - 2 * paper_margin) * points_in_mm) + " " +
                                               number(margin) + " " + number(margin) + " cm /Picture Do Q");
    // Image, content and page are objects 1 to 3, so the tree that finish adds will be 4, one more
    // than the page's own number.
    const int only =
        pdf.add(page(pdf.next() + 1, width, height, "/XObject << /Picture " + Pdf::reference(image) + " >>", content));
    return pdf.finish({only});
}

std::string pdf_of_text(std::string_view text) {
    std::vector<std::string_view> lines;
    // A line break ends a line and does not start one: "a\n" is one line, "a\n\nb" are three.
    while (!text.empty()) {
        const std::size_t end = std::min(text.find('\n'), text.size());
        lines.push_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    std::size_t longest = 80;
    for (const std::string_view line : lines) longest = std::max(longest, line.size());
    constexpr float letter = 0.6F; // of the font's size
    const float room = (paper_width - 2 * paper_margin) * points_in_mm;
    // The room is 566.93 points wide: 80 letters would allow 11.8 and get 10, 100 letters get
    // 9.45. Beyond 236 letters the size stays at 4.
    const float font_size = std::clamp(room / letter / static_cast<float>(longest), 4.F, 10.F);
    const float pitch = 1.2F * font_size;
    // At size 10 the pitch is 12 points, and a height of 813.54 points holds 67 lines.
    const auto lines_in_page = static_cast<std::size_t>((paper_height - 2 * paper_margin) * points_in_mm / pitch);

    Pdf pdf;
    const int font = pdf.add("<< /Type /Font /Subtype /Type1 /BaseFont /Courier /Encoding /WinAnsiEncoding >>");
    std::vector<int> contents;
    // The test for 0 gives an empty text one blank page.
    for (std::size_t first = 0; first == 0 || first < lines.size(); first += lines_in_page) {
        // Td starts at the upper left margin; each T* goes down one pitch before its line is
        // drawn, so the first line hangs below the margin.
        std::string drawn = "BT /Text " + number(font_size) + " Tf " + number(pitch) + " TL " +
                            number(paper_margin * points_in_mm) + " " +
                            number((paper_height - paper_margin) * points_in_mm) + " Td\n";
        for (std::size_t i = first; i < std::min(first + lines_in_page, lines.size()); ++i) {
            drawn += "T* (";
            for (const char c : lines[i]) {
                if (c == '(' || c == ')' || c == '\\') drawn += '\\';
                drawn += c;
            }
            drawn += ") Tj\n";
        }
        contents.push_back(pdf.add_stream("", drawn + "ET"));
    }
    // The pages take the next numbers, one for each content, and the tree follows. With 5 contents
    // the font is 1, the contents 2 to 6, the pages 7 to 11 and the tree 12.
    const int tree = pdf.next() + static_cast<int>(contents.size());
    std::vector<int> pages;
    for (const int content : contents)
        pages.push_back(
            pdf.add(page(tree, paper_width, paper_height, "/Font << /Text " + Pdf::reference(font) + " >>", content)));
    return pdf.finish(pages);
}

Printout print_pages(const std::string& job, const std::string& pdf) {
    std::string name;
    int file = -1;
    // errno means something only after the first attempt; a name that is taken leads to the next
    // number, another error ends the search.
    for (int i = 1; file < 0 && (i == 1 || errno == EEXIST); ++i) {
        name = "QUAVERTON-print-" + std::to_string(i) + ".pdf";
        // O_EXCL refuses a name in use, so pages left from a failed job are not overwritten.
        file = open(name.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    }
    if (file < 0) return {};
    std::string_view rest = pdf;
    while (!rest.empty()) {
        const ssize_t written = write(file, rest.data(), rest.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) break;
        rest.remove_prefix(static_cast<std::size_t>(written));
    }
    // close may report an error that write did not, so the file counts as whole only after it.
    const bool whole = close(file) == 0 && rest.empty();
    if (whole && !hand_to_printer(job, name)) return {false, name};
    // Reached when the job went through or the file is incomplete; `whole` tells which.
    unlink(name.c_str());
    return {whole, {}};
}

} // namespace quav
