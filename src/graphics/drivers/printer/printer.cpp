/*
 * Collects pictures in one page-sized image and sends it to the system's printer as a PDF when the
 * page is cleared or the device finishes. A flag set by each new picture decides whether there is
 * anything to print.
 */
#include "graphics/drivers/printer/printer.h"

#include "graphics/drivers/shared/tables.h"
#include "platform/printing.h"
#include "services/output/messages.h"

#include <algorithm>
#include <utility>

namespace quav {

namespace {

constexpr float pixels_in_mm = 300 / 25.4F;
constexpr float thinnest_line = 0.15F; // mm
constexpr Pixel white = {255, 255, 255};

Size page_size(bool on_its_side) {
    // The margin is taken off on both sides, and part of a pixel is dropped.
    const int across = static_cast<int>((paper_width - 2 * paper_margin) * pixels_in_mm);
    const int along = static_cast<int>((paper_height - 2 * paper_margin) * pixels_in_mm);
    return on_its_side ? Size{along, across} : Size{across, along};
}

} // namespace

std::unique_ptr<Device> open_printer(const OpenOptions& options) {
    return std::make_unique<PaperPrinter>(options);
}

PaperPrinter::PaperPrinter(const OpenOptions& options)
    : PaintingDevice(thinnest_line * pixels_in_mm), page_(page_size(options.integers[8] == 2), white) {
    set_colours(0, first_colours);
}

void PaperPrinter::data(std::span<int> integers, std::span<float> reals) const {
    constexpr std::array own = {0, 0, 10, 0, 0, 0, 0, 4, 1, 1, 1, 0, 33, 16, 1, 3, 0, 255, 2, 2, 0, 0, 1, 4095, 1};
    std::copy_n(own.begin(), std::min(own.size(), integers.size()), integers.begin());
    // Counts steps between pixels, one fewer than the pixels, so the shorter side measures exactly
    // 1 in the ratios below.
    const auto width = static_cast<float>(page_.size().width - 1);
    const auto height = static_cast<float>(page_.size().height - 1);
    const float smaller = std::min(width, height);
    const std::array real = {
        width / smaller, height / smaller, 10000.F, smaller / pixels_in_mm / 1000, 1 / smaller, 0.1F};
    std::copy_n(real.begin(), std::min(real.size(), reals.size()), reals.begin());
}

void PaperPrinter::begin_picture(int identifier) {
    paint_on(&page_, pixels_in_mm);
    PaintingDevice::begin_picture(identifier);
    // Set even if nothing is drawn afterwards, so an empty picture still yields a page.
    drawn_ = true;
}

/// A new page.
void PaperPrinter::clear(int) {
    print();
}

/// The pictures of this page are drawn again.
void PaperPrinter::clear_for_redraw(int) {
    page_.fill(white);
}

void PaperPrinter::finish() {
    print();
}

void PaperPrinter::print() {
    // Clearing and then finishing without a new picture prints once.
    if (!std::exchange(drawn_, false)) return;
    const Printout printout = print_pages("VELK Printer", pdf_of_picture(page_));
    // Wiped whether or not printing succeeded; a failed page is not tried again.
    page_.fill(white);
    if (printout.printed) return;
    tell(2, {"The page could not be printed.", printout.file.empty() ? "" : "It is in " + printout.file});
}

} // namespace quav
