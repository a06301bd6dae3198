/*
 * Opens, selects, clears and releases graphics devices, each addressed by its type number. Options
 * gathered by NITOPT and DEVOPT wait in the kernel until NITDEV hands them to the driver it finds
 * for the type, so they have to be set before the opening. The new device goes into a free slot,
 * which becomes the current one. The helpers work on the current slot, so CLRDEV and RLSDEV select
 * their target first and bring the earlier selection back afterwards, as far as it still stands.
 */
#include "graphics/kernel/frame.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/nulldevice.h"
#include "graphics/kernel/picturestore.h"
#include "graphics/kernel/state.h"
#include "services/system/files.h"
#include "services/system/lowfiles.h"

#include <algorithm>
#include <cerrno>
#include <utility>

namespace quav {

namespace {

constexpr int null_device = 1;

// The device types that have a number also without a driver, and the name under which it is missed.
struct KnownType {
    int type;
    std::string_view name;
};
// The numbers are out of order (94 stands between 6 and 8), so a lookup has to scan. Names repeat,
// as HPL2 does for 4, 9, 18 and 80, so a name does not lead back to one type.
constexpr std::array<KnownType, 62> known_types = {{
    {0, "BUFD"},  {1, "NULL"},  {2, "SNAP"},  {3, "META"},  {4, "HPL2"},  {5, "HP20"},  {6, "WPRD"},  {94, "VKPM"},
    {8, "CMFD"},  {9, "HPL2"},  {10, "TX63"}, {11, "HP21"}, {12, "TX62"}, {13, "PPFD"}, {14, "KING"}, {15, "VERS"},
    {16, "PRIN"}, {18, "HPL2"}, {19, "CC81"}, {20, "TX14"}, {21, "TX14"}, {22, "TX44"}, {95, "SVGD"}, {33, "APOL"},
    {40, "C600"}, {41, "ALTK"}, {51, "HP48"}, {52, "RAMT"}, {53, "TX27"}, {54, "TX25"}, {55, "TD22"}, {57, "REGI"},
    {58, "TX42"}, {59, "TX43"}, {61, "IRGW"}, {62, "TX05"}, {63, "TDGO"}, {64, "REGI"}, {65, "WW32"}, {66, "WW32"},
    {67, "TX29"}, {68, "TPAZ"}, {69, "WWGM"}, {80, "HPL2"}, {81, "CPCI"}, {82, "CNA2"}, {83, "HPLD"}, {84, "TA10"},
    {85, "VCOL"}, {86, "CC81"}, {87, "LASR"}, {70, "TPAZ"}, {88, "CCOL"}, {71, "RUBY"}, {89, "TX45"}, {35, "CGMD"},
    {72, "WSCD"}, {90, "PSDR"}, {74, "REGI"}, {92, "GTEC"}, {91, "NDLA"}, {93, "HG2D"},
}};

/// Has the data of a device, for pictures that nobody sees.
class Unseen final : public NullDevice {
public:
    Abilities abilities() const override { return {Abilities::only_keeps}; }
    void data(std::span<int> integers, std::span<float> reals) const override {
        if (integers.size() > 7) integers[7] = 1;
        if (integers.size() > 15) integers[15] = 5;
        // These fill reals 0 to 5. Index 6 keeps the 1.0 that device_data() puts there first, and
        // is then replaced by reals[4], here 0.00001.
        constexpr std::array own = {1.F, 1.F, 10000.F, 1.F, 0.00001F, 1.F};
        std::copy_n(own.begin(), std::min(own.size(), reals.size()), reals.begin());
    }
};

const KnownType* find_known(int type) {
    const auto known = std::find_if(known_types.begin(), known_types.end(), [&](auto& k) { return k.type == type; });
    return known == known_types.end() ? nullptr : known;
}

// An entry without an open function counts as missing, so a caller may use `open` on any result
// but null. The pointer leads into the vector of drivers() and is lost when that vector grows.
const Driver* find_driver(int type) {
    const auto driver = std::find_if(drivers().begin(), drivers().end(),
                                     [&](auto& d) { return d.type() == type && d.open != nullptr; });
    return driver == drivers().end() ? nullptr : &*driver;
}

/// Makes an open device current; without one the run stops. `reported` stands for the device in the report.
void select(int type, int reported) {
    const int found = find_open(type);
    if (found < 0) G1ERR(error_illegal_device, reported);
    kernel().current = found;
}

void report_status(Device& of, int value) {
    if (const int status = of.status(); status != 0) G1ERR(status, value);
}

/// Completes the current device. What is still sent to it goes nowhere.
void finish_device() {
    // `store` points to the device of the same slot, so it is cleared before that device goes
    // away.
    slot().store = nullptr;
    // The slot stays occupied under its type. RLSDEV therefore still finds a device that CLRDEV
    // has completed with mode 255, and then completes only the null device left in its place.
    const auto finished = std::exchange(slot().device, std::make_unique<NullDevice>());
    finished->finish();
    report_status(*finished, slot().type);
}

} // namespace

std::vector<Driver>& drivers() {
    static std::vector<Driver> table = {
        {null_device, [](const OpenOptions&) -> std::unique_ptr<Device> { return std::make_unique<NullDevice>(); },
         DeviceList::displays, "DUMMY"},
        {0, [](const OpenOptions&) -> std::unique_ptr<Device> { return std::make_unique<Unseen>(); }}};
    return table;
}

Device& device() {
    return *slot().device;
}

int find_open(int type) {
    const auto& slots = kernel().slots;
    const auto slot = std::find_if(slots.begin(), slots.end(), [&](auto& s) { return s.device && s.type == type; });
    return slot == slots.end() ? -1 : static_cast<int>(slot - slots.begin());
}

void NITDEV(int code) {
    G1ENTR("NITDEV", Needs::no_picture);
    Kernel& k = kernel();
    G1RNGE(1, code, 0, 9999);
    // The last two digits are the type and the rest is the variant: 312 opens type 12 as variant
    // 3.
    const int type = code % 100;
    const Driver* driver = find_driver(type);
    const KnownType* known = find_known(type);
    const auto free = std::find_if(k.slots.begin(), k.slots.end(), [](auto& s) { return !s.device; });
    if (driver == nullptr && known != nullptr)
        write_error_line(std::string(known->name) + "-Driver not impl. or at least not loaded", 0);
    // No driver, a type that is open already and a lack of free slots share one error. The run has
    // to end here, because `driver` and `free` are dereferenced below.
    if (driver == nullptr || find_open(type) >= 0 || free == k.slots.end()) G1ERR(error_illegal_device, type);
    k.options.variant = code / 100;
    auto opened = driver->open(k.options);
    report_status(*opened, type);
    // Emptied once the driver has read them, so that the next device starts from the defaults.
    k.options = {};
    // Asked of the driver's own device, before the next line may wrap it in a store.
    const Abilities abilities = opened->abilities();
    if (abilities.kind != Abilities::takes_once) opened = std::make_unique<PictureStore>(std::move(opened));
    auto* store = dynamic_cast<PictureStore*>(opened.get());
    *free = {.device = std::move(opened), .store = store, .type = type, .abilities = abilities};
    k.current = static_cast<int>(free - k.slots.begin());
}

void RLSDEV(int code) {
    G1ENTR("RLSDEV", Needs::no_picture);
    const int before = kernel().current;
    select(G1RNGE(1, code, 0, 9999) % 100, code);
    finish_device();
    slot() = {};
    // Releasing the current device leaves none current. The other slots do not move, so `before`
    // is still the right index for them.
    kernel().current = before == kernel().current ? -1 : before;
}

void SELDEV(int code) {
    G1ENTR("SELDEV", Needs::no_picture);
    select(G1RNGE(1, code, 0, 9999) % 100, code);
}

void CLRDEV(int code, int mode) {
    G1ENTR("CLRDEV", Needs::no_picture);
    constexpr int for_good = 255;
    const int before = kernel().current;
    const int type = G1RNGE(1, code, 0, 9999) % 100;
    // The bare type is reported here, unlike in SELDEV: 335 appears as 35.
    select(type, type);
    if (G1RNGE(2, mode, 0, for_good) == for_good) {
        finish_device();
    } else {
        device().clear(mode);
        report_status(device(), type);
    }
    kernel().current = before;
}

void INQDRV(int type, int& answer) {
    G1ENTR("INQDRV", Needs::no_picture);
    // The type is not reduced to two digits, so 335 gives -2, the answer for an unknown number; -1
    // means known but without a driver.
    answer = find_driver(type) != nullptr ? 1 : find_known(type) != nullptr ? -1 : -2;
}

void NITOPT(std::span<const int> options, int n) {
    G1ENTR("NITOPT", Needs::nothing);
    check_count(0, n, 0, 10, options.size());
    // Only the first ten are cleared; what DEVOPT has put at index 10 or above stays.
    auto& stored = kernel().options.integers;
    std::fill_n(stored.begin(), 10, 0);
    std::copy_n(options.begin(), n, stored.begin());
}

void DEVOPT(std::span<const int> integers, int ni, std::span<const float> reals, int nr, TextsIn texts, int nt) {
    G1ENTR("DEVOPT", Needs::nothing);
    // A negative count names the one option that the first value goes to.
    const auto store = [](int argument, int n, auto& options, std::size_t there, auto value) {
        const int highest = static_cast<int>(options.size());
        // A negative n needs just one value, so 1 is checked against the size. The range check
        // below keeps -n - 1 inside the options: n = -14 sets index 13. A positive n overwrites
        // the first n and leaves the rest as they were.
        check_count(argument, n < 0 ? 1 : n, 0, highest, there);
        G1RNGE(argument, n, -highest, highest);
        if (n < 0) options[static_cast<std::size_t>(-n - 1)] = value(0);
        for (std::size_t i = 0; i < static_cast<std::size_t>(std::max(n, 0)); ++i) options[i] = value(i);
    };
    OpenOptions& options = kernel().options;
    store(2, ni, options.integers, integers.size(), [&](std::size_t i) { return integers[i]; });
    store(4, nr, options.reals, reals.size(), [&](std::size_t i) { return reals[i]; });
    store(6, nt, options.texts, texts.size(), [&](std::size_t i) { return texts[i].str(); });
}

void DATDEV(std::span<int> integers, int ni, std::span<float> reals, int nr) {
    G1ENTR("DATDEV", Needs::device);
    check_count(0, ni, 0, 80, integers.size());
    check_count(0, nr, 0, 40, reals.size());
    device_data(integers.first(static_cast<std::size_t>(ni)), reals.first(static_cast<std::size_t>(nr)));
}

void device_data(std::span<int> integers, std::span<float> reals) {
    std::fill(integers.begin(), integers.end(), 0);
    std::fill(reals.begin(), reals.end(), 1.0F);
    device().prepare_data();
    device().data(integers, reals);
    // A device that knows no pixel height has square pixels.
    if (reals.size() > 6 && reals[6] > 0.99F) reals[6] = reals[4];
}

int G1OPNF(int type, TextIn name) {
    G1ENTR({}, Needs::nothing);
    if (type == 3 || type == 8) { // these open their file themselves
        kernel().options.texts[0] = name.str();
        return 99;
    }
    const TextIn file = name.trimmed();
    if (const int status = set_aside(file); status != 0) return -status;
    const int descriptor = FDOPEN(file, file.length());
    // errno is read directly after the failed FDOPEN, before another call can change it.
    return descriptor >= 0 ? descriptor : -io_status(errno);
}

} // namespace quav
