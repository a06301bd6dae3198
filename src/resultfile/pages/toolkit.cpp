#include "resultfile/pages/toolkit.h"

#include "resultfile/files/parameters.h"
#include "resultfile/pages/setup.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/system/settings.h"

#include <algorithm>
#include <array>
#include <string>
#include <vector>

namespace quav {
namespace {

enum SlotState { slot_not_opened = -2, slot_free = 0, slot_registered = 1, slot_internal = 2 };

struct Slot {
    SlotState state = slot_not_opened;
    Text<6> kind;
    Text<50> description = "NOT OPENED";
};

constexpr int slot_count = 99;
constexpr int most_files = 99;

struct Toolkit {
    std::array<Slot, slot_count> slots;
    std::int64_t initialisations = 0;
    bool repeated = false;
    int last_found = 0;
    std::vector<int> units; ///< of the MD-files
};
Toolkit toolkit;

Slot* slot(int ISLOT) {
    return ISLOT >= 1 && ISLOT <= slot_count ? &toolkit.slots[static_cast<std::size_t>(ISLOT - 1)] : nullptr;
}

constexpr Slot free_slot() {
    return {slot_free, "<NONE>", "FREE"};
}

void set_up_slots(int NSLOT) {
    toolkit.slots.fill({});
    const int usable = std::clamp(NSLOT, 0, slot_count);
    std::fill_n(toolkit.slots.begin(), usable, free_slot());
    const bool many = NSLOT >= 50;
    for (int i = 10; many && i <= std::min(50, usable); ++i)
        *slot(i) = {slot_internal, "KELDOR", "INTERNAL KELDOR ARRAY"};
    const Slot own{slot_internal, "VQFTOL", "INTERNAL VQFTOOL ARRAY"};
    *slot(10) = own;
    for (int i = many ? 45 : 7; i <= (many ? 50 : 9); ++i) *slot(i) = own;
}

} // namespace

void take_default_room() {
    constexpr std::int64_t words = 7'000'000; // with the usual room 64 MB
    int configured = 0;
    MEMSIZ("DHSBUF", configured);
    if (configured == 0) library.LENEXT = words;
}

void VQFTOL(int IOUT, int ILIB, int& NSLOT, std::span<const int> IUSC, int NMD, std::span<const int> IUMD, int& IERR) {
    if (toolkit.repeated || toolkit.initialisations < 1) {
        INCINI();
        WLKUNI(1, 5, IOUT);
        if (ILIB != -1) {
            Text<8> name, version, release, format;
            Text<40> title;
            Text<11> date;
            VQFIDT(name, title, version, release, format, date);
            MSGPUT("Vqftool    version $$$$$$$$ $$$$$$$$$$$");
            MSGFTX(version);
            MSGFTX(date);
            MSGUSE(0);
            tell(0, " ");
        }
        IERR = 0;
        if (NMD > most_files) {
            MSGPUT("*****    VQFTOOL ACCESS IS REFUSED      *****");
            MSGPUT("*****   TOO MANY MD-FILES SPECIFIED     *****");
            MSGPUT("*****      NMD= $$$$$$$, MAX= $$$$$     *****");
            MSGFIN(NMD);
            MSGFIN(most_files);
            MSGUSE(0);
            IERR = -1;
        } else {
            if (ILIB == -1) library.IPSWMD = library.IPSWAL = library.IPSWSA = library.IPSWCD = -1;
            library.IW = ILIB == -1 ? IOUT : ILIB;
            if (NSLOT == 10) NSLOT = 30;
            set_up_slots(NSLOT);

            const std::size_t files = std::min(static_cast<std::size_t>(std::max(NMD, 0)), IUMD.size());
            std::vector<std::int64_t> units(files);
            std::transform(IUMD.begin(), IUMD.begin() + static_cast<std::ptrdiff_t>(files), units.begin(),
                           [](int unit) { return std::max(0, unit); });
            const std::vector<std::int64_t> ones(files, 1);
            const std::vector<std::int64_t> scratch(IUSC.begin(), IUSC.end());
            std::int64_t NWR = 0;
            OPEN00(NSLOT, NMD, 0, NWR, {}, ones, scratch, units, {});
            library.IW = IOUT;
            toolkit.units.assign(IUMD.begin(), IUMD.begin() + static_cast<std::ptrdiff_t>(files));
            for (int& unit : toolkit.units) unit = std::abs(unit);
            if (library.IERR < 0) {
                tell_lines(0, {"*****    VQFTOOL ACCESS IS REFUSED      *****",
                               "*****    CANNOT INITIATE I/O SYSTEM     *****",
                               "*****        (  KELDOR/DHS  )           *****"});
                IERR = static_cast<int>(library.IERR);
            }
        }
    }
    if (IERR != 0) {
        MSGPUT("ERROR RETURN FROM VQFTOL, ERROR FLAG = $$$$$$ ");
        MSGFIN(IERR);
        MSGUSE(2);
    }
}

int md_file_count() {
    return static_cast<int>(toolkit.units.size());
}

int md_file_unit(int IFIL) {
    return IFIL >= 1 && IFIL <= md_file_count() ? toolkit.units[static_cast<std::size_t>(IFIL - 1)] : 0;
}

void VQFSLT(TextIn KIND, TextIn TEXT, int& ISLOT, int& IERR) {
    const auto found = std::find_if(toolkit.slots.begin(), toolkit.slots.end(),
                                    [](const Slot& slot) { return slot.state == slot_free; });
    IERR = found == toolkit.slots.end() ? -1 : 0;
    if (IERR != 0) return;
    *found = {slot_registered, KIND, TEXT};
    ISLOT = static_cast<int>(found - toolkit.slots.begin()) + 1;
}

void VQFREL(int ISLOT, int& IERR) {
    IERR = 0;
    if (ISLOT == -1) {
        for (Slot& slot : toolkit.slots)
            if (slot.state == slot_registered) slot = free_slot();
        return;
    }
    Slot* const released = slot(ISLOT);
    if (released == nullptr || released->state == slot_internal) {
        IERR = released == nullptr ? -1 : -2;
        return;
    }
    if (released->state != slot_registered) IERR = 1;
    *released = free_slot();
}

void VQFFND(TextIn KIND, TextOut TEXT, int& ISLOT, int& IERR) {
    const Text<6> kind = KIND;
    const std::string begin = TEXT.str();
    const int before = ISLOT >= 1 && ISLOT <= slot_count ? ISLOT - 1 : toolkit.last_found;
    IERR = 1;
    for (int i = 0; i < slot_count && IERR != 0; ++i) {
        const int candidate = (before + i) % slot_count + 1;
        const Slot& registered = *slot(candidate);
        if (registered.state != slot_registered || registered.kind != kind ||
            !registered.description.view().starts_with(begin))
            continue;
        TEXT = registered.description;
        ISLOT = toolkit.last_found = candidate;
        IERR = 0;
    }
}

void VQFIDT(TextOut NAME, TextOut TITLE, TextOut VERSION, TextOut RELEASE, TextOut FORMAT, TextOut DATE) {
    NAME = "VQFTOOLD";
    TITLE = "Mirto Interface File Toolkit";
    VERSION = "8.3-10";
    RELEASE = "";
    FORMAT = "";
    DATE = "18-MAY-2017";
}

void INCINI() {
    ++toolkit.initialisations;
}

std::int64_t NUMINI() {
    return toolkit.initialisations;
}

void SETRIN(bool VALUE) {
    toolkit.repeated = VALUE;
}

bool GETRIN() {
    return toolkit.repeated;
}

} // namespace quav
