#include "graphics/drivers/drivers.h"
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/buttons.h"
#include "graphics/picwin/picwin.h"
#include "platform/memorydesktop.h"

#include <array>
#include <benchmark/benchmark.h>

// What the user waits for in the picture window, with a mesh of 100,000 elements in it: the picture itself, its return
// after the window was resized, and the answer to a click.

using namespace quav;

namespace {

constexpr int columns = 400;
constexpr int rows = 250;

MemoryDesktop& open_window() {
    auto fresh = std::make_unique<MemoryDesktop>();
    MemoryDesktop& desk = *fresh;
    VELK();
    use_desktop(std::move(fresh));
    enter_drivers();
    static const bool defined = [] {
        const Text<80> pan[] = {"VIEW PAN"};
        ADDBUT("PAN", pan, 1);
        LRNBUT();
        return true;
    }();
    benchmark::DoNotOptimize(defined);
    SETDLG(5);
    PICWIN(1);
    STALIN("#", " ", " "); // no command is open, which the button would end first
    return desk;
}

/// Each element has its own outline, turned a little as in the first view.
void draw_mesh() {
    constexpr int picture_area = 3;
    CLRDWI(picture_area);
    SELDWI(picture_area);
    WINDW(std::array{-100.F, 500.F, -100.F, 500.F});
    VPORT(std::array{0.F, 1.F, 0.F, 1.F});
    BGNPIC(1);
    BGNTRN();
    ROTAD(5, 3);
    for (int i = 0; i < columns; ++i)
        for (int j = 0; j < rows; ++j) {
            const auto x = static_cast<float>(i);
            const auto y = static_cast<float>(j);
            LINE(x, y, 0);
            LINE(x + 1, y, 1);
            LINE(x + 1, y + 1, 1);
            LINE(x, y + 1, 1);
            LINE(x, y, 1);
        }
    ENDTRN();
    ENDPIC();
}

void close_window() {
    PICWIN(0);
    VELK();
}

void PictureOfMesh(benchmark::State& state) {
    MemoryDesktop& desk = open_window();
    for (auto _ : state) {
        draw_mesh();
        benchmark::DoNotOptimize(desk.windows.at(1).request.picture().at(0, 0));
    }
    close_window();
}
BENCHMARK(PictureOfMesh)->Unit(benchmark::kMillisecond);

void PictureAfterResize(benchmark::State& state) {
    MemoryDesktop& desk = open_window();
    draw_mesh();
    int width = 1000;
    for (auto _ : state) {
        width = 2100 - width;
        desk.resize(1, {width, 800});
        desk.type(1, "\r"); // the answer comes when all is drawn
        std::string line;
        int answer = 0;
        PICCOM(5, line, answer);
        benchmark::DoNotOptimize(desk.windows.at(1).request.picture().at(0, 0));
    }
    close_window();
}
BENCHMARK(PictureAfterResize)->Unit(benchmark::kMillisecond);

void AnswerToClick(benchmark::State& state) {
    MemoryDesktop& desk = open_window();
    draw_mesh();
    for (auto _ : state) {
        desk.click(1, 800, 33);
        std::string line;
        int answer = 0;
        PICCOM(5, line, answer);
        if (line != "VIEW PAN") state.SkipWithError("not the button");
    }
    close_window();
}
BENCHMARK(AnswerToClick)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
