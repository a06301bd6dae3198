/*
 * Lets programs wait for, read and set the input tools of a device. The public routines check
 * their entry and then go through read, write or G1WAIT, which make the owning device current just
 * for the exchange with it. A tool number may name its device in the part above 1024; without one
 * the current device is meant. Each read also leaves the window the input came from in
 * kernel().input_window, where REQLOC and READWI find it.
 */
#include "graphics/kernel/tools.h"
#include "graphics/kernel/frame.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/picturestore.h"
#include "graphics/kernel/state.h"

#include <algorithm>
#include <array>

// Input is the device's business: the kernel finds the device that owns a tool and passes on what it gives.

namespace quav {

namespace {

constexpr ToolClass locators = {201, 299};
constexpr ToolClass buttons = {400, 499};
constexpr ToolClass any_tool = {2, 999};

constexpr int sample = -2;
constexpr int input_windows = 802;

/// Makes the device current to which a tool belongs, while it lives.
class ToolOwner {
public:
    explicit ToolOwner(int tool) : before_(kernel().current) {
        // With 5321 = 5 * 1024 + 201 the device type is 5 and the tool is 201. Type 0 leaves the
        // current device in place.
        const int type = tool / 1024 % 64;
        if (type == 0) return;
        const int owner = find_open(type);
        if (owner < 0) G1ERR(error_illegal_device, type);
        kernel().current = owner;
    }
    // A copy would put the former device back a second time, at the wrong moment.
    ToolOwner(const ToolOwner&) = delete;
    ToolOwner& operator=(const ToolOwner&) = delete;
    ~ToolOwner() { kernel().current = before_; }

private:
    int before_;
};

constexpr int within_device(int tool) {
    return tool % 1024;
}

void report_device_status() {
    if (const int status = device().status(); status != 0) G1ERR(status, 0);
}

// The result cuts the caller's spans, so the number of elements really there takes part in the
// check.
std::size_t checked(int argument, int n, int highest, std::size_t there) {
    return static_cast<std::size_t>(check_count(argument, n, 0, highest, there));
}

/// @param argument  stands before the integers in the caller's list
void read(int argument, int tool, std::span<int> integers, int ni, std::span<float> reals, int nr) {
    // Gives the place of the count in the caller's list, for error reports: ni is the third
    // argument of REATOL (0 + 3) but the fourth of INWAIT (1 + 3).
    const std::size_t i = checked(argument + 3, ni, 80, integers.size());
    const std::size_t r = checked(argument + 5, nr, 40, reals.size());
    const ToolOwner owner(tool);
    // Window 1 holds unless the device puts in another one.
    kernel().input_window = 1;
    device().read_tool(within_device(tool), integers.first(i), reals.first(r), kernel().input_window);
    // The status has to be fetched while the owner is still current, before the destructor
    // switches back.
    report_device_status();
}

void write(int tool, std::span<const int> integers, int ni, std::span<const float> reals, int nr) {
    const std::size_t i = checked(3, ni, 80, integers.size());
    const std::size_t r = checked(5, nr, 40, reals.size());
    const ToolOwner owner(tool);
    device().write_tool(within_device(tool), integers.first(i), reals.first(r));
    report_device_status();
}

int G1WAIT(float time_out, std::span<const int> tools, std::span<int> integers, int ni, std::span<float> reals,
           int nr) {
    constexpr std::size_t most_tools = 20;
    // The list ends at -1 or, without one, at the end of the span.
    auto end = std::find(tools.begin(), tools.end(), -1);
    if (end - tools.begin() >= static_cast<std::ptrdiff_t>(most_tools)) {
        G1ERR(error_too_many_tools, most_tools);
        end = tools.begin() + most_tools;
    }
    const auto nothing_to_wait_for = [] {
        G1ERR(error_no_tool, 0);
        return -1;
    };
    if (end == tools.begin()) return nothing_to_wait_for();
    // The first tool decides the device for the whole list.
    const ToolOwner owner(tools.front());
    std::vector<int> own(tools.begin(), end);
    for (int& tool : own) {
        // Only the first tool may carry a device number. The list 5321, 401 is passed to device
        // type 5 as 201, 401.
        if (&tool != own.data() && tool >= 1024) G1ERR(error_tool_class, tool);
        tool = within_device(tool);
    }
    const int answer = device().wait(own, time_out);
    if (answer == 0) return nothing_to_wait_for();
    // The wait was broken off without input: callers get 0, apart from the -1 for errors.
    if (answer == -1) return 0;
    if (answer < 0 || answer > static_cast<int>(own.size())) {
        G1ERR(error_system, answer);
        return -1;
    }
    // The answer counts from 1. The number taken from own has lost its device part, so read stays
    // with the device that owner made current.
    read(1, own[static_cast<std::size_t>(answer - 1)], integers, ni, reals, nr);
    return answer;
}

} // namespace

// Callers go on with the returned number, not with the one they were given.
int G1TCHK(Routine routine, int tool, ToolClass tool_class) {
    G1ENTR(routine, Needs::device);
    return G1RNGE(1, tool, tool_class.first, tool_class.last);
}

void sample_tool(int tool, std::span<int> integers, std::span<float> reals) {
    // The tool must be told to sample before it is read. For tool 211 the device receives a write
    // of -2 and then the read.
    write(tool, std::array{sample}, 1, {}, 0);
    read(0, tool, integers, static_cast<int>(integers.size()), reals, static_cast<int>(reals.size()));
}

bool has_locator() {
    // The device is asked only when there is a current one.
    return kernel().current >= 0 && device().has_locator();
}

void end_request_at(bool (*picked)(std::span<const int> names)) {
    kernel().ends_request = picked;
}

int INWAIT(float time_out, std::span<const int> tools, std::span<int> integers, int ni, std::span<float> reals,
           int nr) {
    G1ENTR("INWAIT", Needs::device);
    return G1WAIT(time_out, tools, integers, ni, reals, nr);
}

bool REQLOC(int tool, float& x, float& y) {
    const std::array tools = {G1TCHK("REQLOC", tool, locators), -1};
    std::array<float, 2> place{};
    // Repeats until a place lies in the window of the picture store, or until there is no store to
    // compare with. A place in another window is used to pick there, and the names found go to the
    // function set by end_request_at, which may end the request. In each case that returns false,
    // x and y stay as they were.
    while (true) {
        if (G1WAIT(-1, tools, {}, 0, place, 2) < 1) return false;
        PictureStore* store = slot().store;
        const int window = kernel().input_window;
        if (store == nullptr || window == store->window()) break;
        const Aperture aperture = Aperture::rectangle({place[0], place[1], 0}, 0.001F, 0.001F);
        if (kernel().ends_request != nullptr && kernel().ends_request(store->pick(window, aperture))) return false;
    }
    x = place[0];
    y = place[1];
    return true;
}

void SMPLOC(int& tool, float& x, float& y) {
    tool = G1TCHK("SMPLOC", tool, locators);
    std::array<float, 2> place{};
    sample_tool(tool, {}, place);
    x = place[0];
    y = place[1];
}

void SMPBUT(int& tool, int& state) {
    tool = G1TCHK("SMPBUT", tool, buttons);
    // The button's state is read straight into the caller's variable, as a list of one integer.
    sample_tool(tool, std::span(&state, 1), {});
}

void ECHTOL(int tool, std::span<const int> integers, int ni, std::span<const float> reals, int nr) {
    // The class ends at 999, below 1024, so this reaches only the current device, unlike WRITOL.
    write(G1TCHK("ECHTOL", tool, any_tool), integers, ni, reals, nr);
}

void REATOL(int tool, std::span<int> integers, int ni, std::span<float> reals, int nr) {
    G1ENTR("REATOL", Needs::device);
    read(0, tool, integers, ni, reals, nr);
}

void WRITOL(int tool, std::span<const int> integers, int ni, std::span<const float> reals, int nr) {
    G1ENTR("WRITOL", Needs::device);
    write(tool, integers, ni, reals, nr);
}

void READWI(int& window) {
    G1ENTR("READWI", Needs::device);
    window = kernel().input_window;
}

void INPDWI(int window, int mode) {
    G1ENTR("INPDWI", Needs::device);
    write(input_windows, std::array{window, mode}, 2, {}, 0);
}

} // namespace quav
