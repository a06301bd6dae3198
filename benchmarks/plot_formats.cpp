// PLOT of a picture of 300,000 lines, in each plot format. None must take longer than PostScript.

#include "graphics/drivers/drivers.h"
#include "graphics/kernel/device.h"
#include "services/system/files.h"
#include "services/system/lowfiles.h"

#include <benchmark/benchmark.h>

namespace {

using namespace quav;

constexpr int lines = 300000;
constexpr const char* file = "plot-benchmark";

/// Four sides to a field, as a mesh is drawn, in two colours.
void draw_mesh(Device& device) {
    // A grid of 274 columns holds the 75,000 fields, as 274 x 274 is 75,076. The size of 0.0036 is
    // just below the spacing of 1/274, about 0.00365, so neighbours do not touch and all stay
    // within the unit square.
    device.begin_picture(1);
    for (int i = 0; i < lines / 4; ++i) {
        const float x = static_cast<float>(i % 274) / 274;
        const float y = static_cast<float>(i / 274) / 274;
        constexpr float size = 0.0036F;
        // Changes every hundred fields: 0 to 99 in colour 1, 100 to 199 in colour 2, and so on.
        if (i % 100 == 0) device.set_colour(1 + i / 100 % 2);
        device.move({x, y});
        for (const Point& corner : {Point{x + size, y}, Point{x + size, y + size}, Point{x, y + size}, Point{x, y}})
            device.draw(corner);
    }
    device.end_picture();
    device.finish();
}

void plot(benchmark::State& state, const Driver& driver) {
    constexpr int unit = 14;
    for (auto _ : state) {
        OpenOptions options;
        // The hundreds of the code: 4 for 435, 0 for 95.
        options.variant = driver.code / 100;
        options.texts[0] = file;
        int status = 0;
        // A driver without a form writes to what FDOPEN returns, the others to a numbered unit
        // opened in their form. Either way the first integer tells the driver where to write, and
        // the file must be closed by the matching call below.
        if (driver.form.empty()) {
            options.integers[0] = FDOPEN(file, 14);
        } else {
            FILOPN(unit, "", file, "", "UNKNOWN", driver.form, status);
            options.integers[0] = unit;
        }
        if (driver.type() == 35) // as the program opens them
            options.integers = {options.integers[0], 1, 0, 0, 0, 19, 27};
        else
            options.integers[2] = 1;
        // The device is finished within this call, before the file under it is closed.
        draw_mesh(*driver.open(options));
        driver.form.empty() ? void(FDCLOS(options.integers[0])) : FILCLS(unit, status);
    }
    std::remove(file);
    state.SetItemsProcessed(state.iterations() * lines);
}

} // namespace

int main(int argc, char** argv) {
    // Must come first, as it enters the drivers that the loop goes through. The benchmarks are
    // registered here, before the library runs them, because each needs its driver.
    enter_drivers();
    for (const Driver& driver : drivers())
        for (const auto& [code, name] : {std::pair(90, "PostScript"),
                                         {13, "pen plot"},
                                         {93, "HP-GL/2"},
                                         {80, "HP-GL"},
                                         {235, "CGM characters"},
                                         {335, "CGM binary"},
                                         {435, "CGM text"},
                                         {95, "SVG"},
                                         {8, "command file"}})
            if (driver.code == code) benchmark::RegisterBenchmark(name, plot, driver)->Unit(benchmark::kMillisecond);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
