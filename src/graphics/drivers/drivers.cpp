#include "graphics/drivers/drivers.h"

#include "graphics/drivers/postscript/postscript.h"

#include <algorithm>

namespace quav {

namespace {

// A new output format is a folder and a row here.
constexpr Driver formats[] = {
    {90, open_postscript},
};

} // namespace

void enter_drivers() {
    for (const Driver& format : formats) {
        const auto same = [&](const Driver& driver) { return driver.type == format.type; };
        if (std::none_of(drivers().begin(), drivers().end(), same)) drivers().push_back(format);
    }
}

} // namespace quav
