#pragma once
#include "graphics/drivers/shared/painting.h"

// The system's printer. A page is drawn in memory and printed as soon as it is complete.
//
// Open option 9 chooses how the paper lies: 2 on its side, any other value upright.

namespace quav {

std::unique_ptr<Device> open_printer(const OpenOptions& options);

class PaperPrinter final : public PaintingDevice {
public:
    explicit PaperPrinter(const OpenOptions& options);

    Abilities abilities() const override {
        return {Abilities::redraws, Abilities::measures_text,
                Abilities::colour_table | Abilities::pixels | Abilities::fills};
    }
    void data(std::span<int> integers, std::span<float> reals) const override;
    void clear(int mode) override;
    void clear_for_redraw(int window) override;
    void finish() override;
    void begin_picture(int identifier) override;

private:
    void print();

    Image page_;
    bool drawn_ = false; // something on this page
};

} // namespace quav
