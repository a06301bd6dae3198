#pragma once
#include <array>
#include <cstddef>

namespace quav {

// The neutral pen-plot file: where a pen goes, for plotters and programs of any make. It is a stream of 32-bit reals,
// three a step, cut into records of 200 without regard to the steps:
//
//     length  | 800 bytes: x y code x y code x y ...                | length
//     length  | ... x y 999 0 0 0 0 ... (zeros to the record's end) | length
//     length  | -1 -2 ... -200                                      | length     twice, the trailer
//
// Codes: 2 draw to x, y; 3 move there; 6 the file begins; 12 take pen x; 16 new page; 999 the plot ends. Lengths are in
// centimetres.

/// Writes one plot after another, each to a unit that the application has opened. A plot on the unit of the one before
/// has no opening step.
class PenPlotFile {
public:
    static constexpr int draw = 2;
    static constexpr int move = 3;
    static constexpr int take_pen = 12;
    static constexpr int new_page = 16;
    static constexpr int end = 999;

    /// Begins a plot. One that is still open on another unit is ended, and reported.
    void open(int unit);
    /// A code above 31 ends the plot.
    void put(float x, float y, int code);
    /// Whether a write has failed: the file is not complete.
    bool failed() const;

private:
    void put_word(float word);
    void put_trailer();
    int unit_ = 0;
    bool ended_ = true;
    std::array<float, 200> record_{};
    std::size_t filled_ = 0;
};

} // namespace quav
