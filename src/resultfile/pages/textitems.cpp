#include "resultfile/pages/values.h"

#include <algorithm>
#include <cstring>

namespace quav {

void TXIT02(TextByMode TEXT, std::int64_t& NCH, std::span<std::int32_t> IARR, std::int64_t& NWD, int MODE) {
    constexpr std::int64_t most_characters = 80;
    if (MODE == 1) {
        NCH = std::min<std::int64_t>(TEXT.get().length(), most_characters);
        NWD = (NCH - 1) / 4 + 2;
        if (IARR.empty()) return;
        IARR[0] = static_cast<std::int32_t>(256 * NCH + NWD);
        const std::span<char> characters(reinterpret_cast<char*>(IARR.data() + 1),
                                         4 * static_cast<std::size_t>(std::min(NWD, std::ssize(IARR)) - 1));
        fill_field(characters, TEXT.get().view().substr(0, static_cast<std::size_t>(NCH)));
    } else if (MODE == 2) {
        const std::int32_t header = IARR.empty() ? 0 : IARR[0];
        NWD = header % 256;
        NCH = header / 256;
        if (NWD > 1 && NCH > 0 && NWD - 1 <= NCH && NCH <= 4 * (NWD - 1) && NWD <= std::ssize(IARR)) {
            TEXT.set(std::string_view(reinterpret_cast<const char*>(IARR.data() + 1), static_cast<std::size_t>(NCH)));
        } else {
            TEXT.set("");
            NCH = 0;
        }
    }
}

} // namespace quav
