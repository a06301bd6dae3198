#pragma once
#include "graphics/drivers/cgm/elements.h"
#include "graphics/kernel/device.h"

#include <memory>
#include <span>
#include <string_view>

// The three encodings of a metafile: how an element and its parameters become bytes or lines.

namespace quav::cgm {

/// By their numbers in device codes: 235, 335 and 435.
enum class Encoding { characters = 2, binary = 3, clear_text = 4 };

class Encoder {
public:
    virtual ~Encoder() = default;
    virtual int status() = 0;
    virtual void flush() {}

    // One element: its begin, its parameters in their order, its end
    virtual void begin(const Element& element) = 0;
    virtual void put(int value) = 0;
    virtual void put(float value) = 0;
    virtual void put(const Rgb& colour) = 0;
    virtual void put(std::string_view text) = 0;
    /// A value that has a name in clear text.
    virtual void put(int value, std::string_view) { put(value); }
    virtual void put(const Point& point);
    virtual void put_line(std::span<const Point> points);
    virtual void put_cells(std::span<const int> values);
    virtual void put_scale(float factor) { put(factor); }
    virtual void end() = 0;

    /// The elements between the two are the defaults of all pictures.
    virtual void begin_defaults() = 0;
    virtual void end_defaults() = 0;
};

/// @param channel  the file's descriptor, or its unit for clear text
std::unique_ptr<Encoder> encoder(Encoding encoding, int channel);

} // namespace quav::cgm
