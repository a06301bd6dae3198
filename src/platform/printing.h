#pragma once
#include "platform/image.h"

#include <string>
#include <string_view>

// Paper: A4, of which 5 mm stay free on each side. Pages are PDF files; the system's `lp` prints them.

namespace quav {

constexpr float paper_width = 210; // mm, upright
constexpr float paper_height = 297;
constexpr float paper_margin = 5;

/// A page with a picture that fills what may be printed on; one that is wider than high lies on its side.
std::string pdf_of_picture(const Image& picture);
/// As many pages as the lines of a text (Latin-1) need.
std::string pdf_of_text(std::string_view text);

struct Printout {
    bool printed = false;
    std::string file; // where the pages are when they could not be printed; empty: not even there
};
/// Prints pages as a job with a name.
Printout print_pages(const std::string& job, const std::string& pdf);

} // namespace quav
