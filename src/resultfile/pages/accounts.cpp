/*
 * Keeps account of the free words of each MD-file and hands them out in whole sectors. An account
 * splits a file at IPL1: below lie used areas and the recorded free ones, from there to IPL2 all
 * is free. IAMS03 and IAMI03 go through allocate, which tries recorded areas before the open end;
 * REMS03 and REMI03 go through release, which joins returned areas with free neighbours. ALMD03
 * sets an account up or reads it from the file, and save_account writes it back. Until
 * clear_accounts has sized the table, there are no accounts.
 */
#include "resultfile/pages/accounts.h"

#include "resultfile/files/catalogue.h"
#include "resultfile/files/lines.h"
#include "resultfile/files/parameters.h"
#include "resultfile/pages/cdareas.h"
#include "resultfile/pages/mdfiles.h"
#include "resultfile/pages/values.h"
#include "services/output/pages.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <limits>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace quav {
namespace {

// The numbers are written into files by header_of, so they must keep their meaning.
enum AccountState : std::int64_t { no_account = 0, in_memory = 1, saved_in_file = 2, read_only_file = 3 };

// Negative errors stop later calls of allocate and release until IERR is cleared; positive
// conditions do not.
enum AccountError : std::int64_t {
    transfer_failed = -1,
    bad_argument = -2,
    no_room = -3,
    file_protected = -319,
    not_allocated = 1, ///< conditions
    nearly_full = 3,
};

/// Words from `begin` up to, not including, `end`.
struct Area {
    // Real areas begin at word 1 or later, so {0, 0} can mark an unused place in the list.
    std::int64_t begin = 0;
    std::int64_t end = 0;
    bool empty() const { return end <= begin; }
    std::int64_t size() const { return end - begin; }
    bool operator==(const Area&) const = default;
};

// The free areas lie below IPL1 without overlapping, and top is the one that begins highest.
// take_free relies on this to stop its search early, so whatever changes top must put the highest
// there.
struct Account {
    std::int64_t state = no_account;
    std::int64_t ISAV = 0; ///< item address of the copy in the file
    Area top;              ///< the highest free area in front of IPL1
    std::int64_t IPL1 = 0; ///< all from here to IPL2 is free
    std::int64_t IPL2 = 0; ///< no area reaches it; negative: the file is only read
    std::int64_t IPLU = 0; ///< nothing is handed out in front of it
    // Answer of IACD03 when the account is set up; here it is only printed, not saved with the
    // account.
    std::int64_t IPRFI = 0;
    std::vector<Area> free; ///< further free areas, below the top one; places of used ones are taken again
};
// The account of file n is at n - 1. Pointers from account_of hold until clear_accounts replaces
// the contents.
std::vector<Account> accounts;
bool warned_of_space = false;

Account* account_of(std::int64_t IFILE) {
    // Without the CD area that belongs to the accounts there are none; callers get null then, as
    // for a number out of range.
    if (library.NCDA < std::int64_t{accounts_cd_area} || IFILE < 1 || IFILE > std::ssize(accounts)) return nullptr;
    return &accounts[static_cast<std::size_t>(IFILE - 1)];
}

/// The account of a file in which room can be handed out.
Account* account_to_write(std::int64_t IFILE) {
    const MdFile* const file = md_file(IFILE);
    Account* const account = account_of(IFILE);
    const bool usable = file != nullptr && !file->read_only() && account != nullptr && account->state > no_account &&
                        account->state != read_only_file;
    return usable ? account : nullptr;
}

/// Empties one of the free areas; places at the end that nobody uses go.
void drop(std::vector<Area>& free, std::vector<Area>::iterator area) {
    *area = {};
    while (!free.empty() && free.back() == Area{}) free.pop_back();
}

void add_free(Account& account, Area area) {
    // Without a top area the new one takes that place; otherwise it fills an emptied place before
    // the list grows.
    if (account.top.begin <= 0) {
        account.top = area;
        return;
    }
    const auto place = std::find(account.free.begin(), account.free.end(), Area{});
    if (place != account.free.end())
        *place = area;
    else
        account.free.push_back(area);
}

/// Makes the highest of the free areas the top one.
void choose_top(Account& account) {
    // Emptied places begin at 0 and so lose against real areas.
    const auto highest = std::max_element(account.free.begin(), account.free.end(),
                                          [](const Area& a, const Area& b) { return a.begin < b.begin; });
    account.top = {};
    if (highest == account.free.end() || highest->begin <= 0) return;
    // Copied before drop, which empties the place and may remove it from the list.
    account.top = *highest;
    drop(account.free, highest);
}

/// Takes words from a free area: at its front, or at its end when its front lies before the use limit.
std::optional<std::int64_t> take(Area& area, std::int64_t words, std::int64_t use_limit) {
    if (area.size() < words) return std::nullopt;
    // From an area of words 65 to 192, a request for 64 gets 65 and leaves 129 to 192.
    if (area.begin >= use_limit) return std::exchange(area.begin, area.begin + words);
    // With a use limit of 100, an area from 65 up to 257 gives its last 64 words, from 193 on, and
    // keeps 65 up to 193.
    if (area.end - words >= use_limit) return area.end -= words;
    return std::nullopt;
}

std::optional<std::int64_t> take_free(Account& account, std::int64_t words) {
    if (const auto place = take(account.top, words, account.IPLU)) {
        // When the top area is used up, the next highest must take its place at once.
        if (account.top.empty()) choose_top(account);
        return place;
    }
    // Areas of the list end at or before the start of the top one, so all of them then lie in
    // front of the use limit.
    if (account.top.begin <= account.IPLU) return std::nullopt;
    for (auto area = account.free.begin(); area != account.free.end(); ++area) {
        if (const auto place = take(*area, words, account.IPLU)) {
            // drop may remove the place that area points to, so the search must not go on after
            // it.
            if (area->empty()) drop(account.free, area);
            return place;
        }
    }
    return std::nullopt;
}

// Areas start at word 1 plus a multiple of the sector: with 64 words, an IPL1 of 65 is used as it
// is and 66 moves up to 129.
std::optional<std::int64_t> take_at_end(Account& account, std::int64_t words, std::int64_t limit, std::int64_t sector) {
    // Another program may have ended in the middle of a sector.
    const std::int64_t place = (std::max(account.IPL1, account.IPLU) + sector - 2) / sector * sector + 1;
    // The limit itself is not handed out: with 1001 the last word in use can be 1000.
    if (limit - words < place) return std::nullopt;
    // A use limit well beyond IPL1 leaves a gap: with sectors of 64 words, IPL1 65 and IPLU 193
    // give place 193, and 65 up to 193 is recorded. It lies above the other free areas, so it
    // becomes the top one and the old top goes to the list.
    if (place >= account.IPL1 + sector) {
        if (account.top.begin > 0) add_free(account, account.top);
        account.top = {account.IPL1, place};
    }
    account.IPL1 = place + words;
    return place;
}

/// The routines that count 4-byte values and those that count words.
struct Counting {
    std::string_view allocate;
    std::string_view release;
    // The values are 4 bytes long, two to a word.
    bool items;
    std::string_view gigabytes;
    std::string_view version;
    int width; ///< of addresses in the release's lines
};
constexpr Counting by_items{"IAMS03", "REMS03", true, "GByte file size.", "version.", 15};
constexpr Counting by_words{"IAMI03", "REMI03", false, "GB file size.", "processor.", 5};

/// Words of the whole sectors that hold so many values.
std::int64_t sector_words(const Counting& counting, std::int64_t NW, std::int64_t sector) {
    // Taking 1 off first keeps a full sector from rounding up: with sectors of 64 words, 128 items
    // need 64 words and 129 need 128. NW must be at least 1.
    const std::int64_t words = counting.items ? (NW - 1) / 2 : NW - 1;
    return sector * (words / sector + 1);
}

void show(std::string_view verb, std::string_view routine, const std::string& values) {
    library_line();
    library_line("     " + std::string(verb) + " " + std::string(routine) + " : " + values);
}

void line_and_page(const std::string& line) {
    library_line(line);
    WRLINE(line);
}

void error_head(std::string_view routine) {
    library_line();
    library_line();
    library_line(" *** ERROR RETURN FROM " + std::string(routine) + " ***");
}

/// Prints a file's account in the course of an error.
void dump_after(std::int64_t error, std::int64_t IFILE) {
    // ALDM03 refuses to print while IERR is negative, so the error is lifted for the dump and put
    // back after it.
    library.IERR = 0;
    ALDM03(IFILE);
    library.IERR = error;
}

void tell_no_room(const Counting& counting, std::int64_t IFILE, std::int64_t F, std::int64_t NW, std::int64_t words) {
    const Account* const account = account_of(F);
    const std::int64_t limit = account == nullptr ? 0 : account->IPL2;
    const std::string where = "     Allocation not possible or space not available in file" + edit_integer(IFILE, 5);
    error_head(counting.allocate);
    library_line("     ERROR FLAG =" + edit_integer(no_room, 3) + "  IFILE=" + edit_integer(IFILE, 5) +
                 "  NW=" + edit_integer(NW, 15));
    library_line(where);
    WRLINE("");
    WRLINE(" *** Error in DHS file area allocation.");
    WRLINE(where);
    if (account != nullptr && std::max(account->IPLU, account->IPL1) + words > limit)
        WRLINE("     Previous allocation plus the present request will exceed");
    WRLINE("     allocation limit" + edit_integer(limit, 20) + " corresponding to" +
           edit_integer(library.NBYIN * ((limit / 1024 + 1) / 1024 / 1024), 10) + std::string(counting.gigabytes));
    WRLINE("     Largest integer pointer is" + edit_integer(std::numeric_limits<std::int64_t>::max()) +
           " on the current " + std::string(counting.version));
    library_line("     Dump of allocation account of file" + edit_integer(F, 3) + " is attempted");
    dump_after(no_room, F);
}

void warn_of_space(const Counting& counting, std::int64_t IFILE) {
    // The condition is set at each such allocation, the text is printed only the first time.
    library.IERR = nearly_full;
    if (std::exchange(warned_of_space, true)) return;
    library_line();
    library_line("   * WARNING from " + std::string(counting.allocate) + " *" + (counting.items ? "" : " "));
    library_line("     Remaining space in MD-file" + edit_integer(IFILE, 5) + " is small.");
    library_line();
}

/// The next file of the same kind behind F; 0: none.
std::int64_t next_like(std::int64_t F) {
    // Searching only upwards makes the loop in allocate end.
    for (std::int64_t n = F + 1; n <= std::ssize(accounts); ++n)
        if (NWSI02(n) != 0 && NWSI02(n) == NWSI02(F) && MDPR02(n) == MDPR02(F)) return n;
    return 0;
}

std::int64_t allocate(const Counting& counting, std::int64_t& IFILE, std::int64_t NW) {
    if (library.IERR < 0) return 0;
    library.IERR = 0;
    const std::int64_t asked = IFILE;
    // A negative IFILE allows the search to go on to other files of the same kind; IFILE returns
    // the positive number of the file used.
    std::int64_t F = std::abs(IFILE);
    if (library.IPSWAL >= 3)
        show("ENTERING", counting.allocate, "IFILE=" + edit_integer(IFILE, 5) + " NW=" + edit_integer(NW, 15));
    const std::int64_t sector = md_file(F) == nullptr ? 0 : std::abs(NWSI02(F));
    if (NW < 1 || sector == 0) {
        library.IERR = bad_argument;
        error_head(counting.allocate);
        library_line("     ERROR FLAG =" + edit_integer(bad_argument, 3) + "  IFILE=" + edit_integer(asked, 5) +
                     "  NW=" + edit_integer(NW, 15));
        return 0;
    }
    const std::int64_t words = sector_words(counting, NW, sector);
    const bool may_move = asked < 0;
    std::optional<std::int64_t> place;
    for (std::int64_t n = F; n != 0 && !place; n = may_move ? next_like(n) : 0) {
        Account* const account = account_to_write(F = n);
        if (account == nullptr) continue;
        if (library.IPSWAL >= 4) ALDM03(F);
        place = take_free(*account, words);
        // A request that may move leaves about the last fifth of each file alone in this round:
        // IPL2 1001 gives a limit of 100 * 8 = 800.
        if (!place) place = take_at_end(*account, words, may_move ? account->IPL2 / 10 * 8 : account->IPL2, sector);
    }
    // No file had room below that mark, so the first one is tried once more up to its full limit.
    // Its free areas need no second look.
    if (!place && may_move) {
        warn_of_space(counting, asked);
        F = std::abs(asked);
        if (Account* const account = account_to_write(F)) place = take_at_end(*account, words, account->IPL2, sector);
    }
    if (!place) {
        const Account* const account = account_of(F);
        // F is again the file asked for, which was found above, so md_file(F) is not null.
        if (md_file(F)->read_only() ||
            (account != nullptr && (account->state == read_only_file || account->IPL2 < 0))) {
            library.IERR = file_protected;
            error_head(counting.allocate);
            line_and_page("     File is protected against writing. IFILE=" + edit_integer(F, 4));
        } else {
            library.IERR = no_room;
            tell_no_room(counting, asked, F, NW, words);
        }
    }
    IFILE = F;
    // Word 65 begins with item 129; 0 means that nothing was allocated.
    const std::int64_t address = !place ? 0 : counting.items ? 2 * *place - 1 : *place;
    if (library.IPSWAL >= 4) ALDM03(F);
    if (library.IPSWAL >= 3)
        show("LEAVING", counting.allocate,
             std::string(counting.allocate) + "=" + edit_integer(address, 15) + " IFILE=" + edit_integer(F, 5));
    return address;
}

/// Joins an area with the free ones that it touches; false when a part of it is free already.
bool join_free(Account& account, Area& area) {
    for (std::size_t i = 0; i < account.free.size(); ++i) {
        const Area other = account.free[i];
        if (other.empty()) continue;
        // As end is not included, equal values mean that the areas touch: 129 up to 193 joined
        // with a free 65 up to 129 becomes 65 up to 193.
        if (area.end == other.begin)
            area.end = other.end;
        else if (area.begin == other.end)
            area.begin = other.begin;
        else if (area.begin < other.end && other.begin < area.end)
            return false;
        else
            continue;
        // drop removes places only at the end of the list, so the index i stays right for the
        // others.
        drop(account.free, account.free.begin() + static_cast<std::ptrdiff_t>(i));
    }
    return true;
}

/// Gives an area back; false when it was not handed out.
bool give_back(Account& account, Area area) {
    const Area top = account.top;
    // Words from IPL1 on, and those in the top area, are free already.
    if (area.end > account.IPL1 || (!top.empty() && area.begin < top.end && top.begin < area.end)) return false;
    if (!join_free(account, area)) return false;
    if (!top.empty() && (area.end == top.begin || area.begin == top.end)) {
        // The top area merges into the returned one and is then cleared, so that it is not
        // recorded twice.
        area = {std::min(area.begin, top.begin), std::max(area.end, top.end)};
        account.top = {};
    }
    // An area that reaches IPL1 goes back to the open end: with IPL1 193, returning 129 up to 193
    // lowers it to 129. If the top area was part of it, the next highest moves up.
    if (area.end == account.IPL1) {
        account.IPL1 = area.begin;
        if (account.top.empty()) choose_top(account);
    } else if (area.begin > account.top.begin) {
        if (!account.top.empty()) add_free(account, account.top);
        account.top = area;
    } else {
        add_free(account, area);
    }
    return true;
}

void release(const Counting& counting, std::int64_t IFILE, std::int64_t IP, std::int64_t NW) {
    if (library.IERR < 0) return;
    library.IERR = 0;
    // The reverse of the step in allocate: item 129 lies in word 65.
    const std::int64_t address = counting.items ? IP / 2 + 1 : IP;
    const std::string arguments = " IFILE=" + edit_integer(IFILE, 5) + " IP=" + edit_integer(address, counting.width) +
                                  " NW=" + edit_integer(NW, counting.width);
    if (library.IPSWAL >= 3) show("ENTERING", counting.release, arguments.substr(1));
    const std::int64_t sector = md_file(IFILE) == nullptr ? 0 : std::abs(NWSI02(IFILE));
    Account* const account = account_of(IFILE);
    if (sector == 0 || IP < 1 || NW < 1 || (address - 1) % sector != 0 || account == nullptr ||
        account->state <= no_account) {
        error_return(counting.release, bad_argument, 3);
        library_line("     " + arguments);
        library_line("     DUMP OF ALLOCATION ACCOUNT OF FILE" + edit_integer(IFILE, 3) + " IS ATTEMPTED");
        dump_after(bad_argument, IFILE);
        return;
    }
    if (library.IPSWAL >= 4) ALDM03(IFILE);
    // NW is rounded as in the allocation, so any NW that needs the same number of sectors frees
    // the same area.
    if (!give_back(*account, {address, address + sector_words(counting, NW, sector)})) {
        library.IERR = not_allocated;
        if (library.IPSWAL >= 0) {
            for (int i = 0; i < 3; ++i) library_line();
            library_line(" *** WARNING FROM " + std::string(counting.release) + " ***");
            library_line("     Attempt to release area that was not allocated.");
            library_line("     ERROR FLAG =" + edit_integer(not_allocated, 3) + arguments);
        }
    }
    if (library.IPSWAL >= 4) ALDM03(IFILE);
    if (library.IPSWAL >= 3) show("LEAVING", counting.release, "");
}

} // namespace

std::int64_t IAMS03(std::int64_t& IFILE, std::int64_t NW) {
    return allocate(by_items, IFILE, NW);
}

std::int64_t IAMI03(std::int64_t& IFILE, std::int64_t NW) {
    const MdFile* const file = md_file(std::abs(IFILE));
    // In files of precision 1, NW counts 4-byte items here as well and the answer is an item
    // address. REMI03 makes the same choice, so both must change together.
    return file != nullptr && file->precision == 1 ? IAMS03(IFILE, NW) : allocate(by_words, IFILE, NW);
}

void REMS03(std::int64_t IFILE, std::int64_t IP, std::int64_t NW) {
    release(by_items, IFILE, IP, NW);
}

void REMI03(std::int64_t IFILE, std::int64_t IP, std::int64_t NW) {
    const MdFile* const file = md_file(IFILE);
    release(file != nullptr && file->precision == 1 ? by_items : by_words, IFILE, IP, NW);
}

void ALDM03(std::int64_t IFILE) {
    const std::string indent(5, ' ');
    library_line();
    library_line(indent + "Dump of allocation account of file" + edit_integer(IFILE, 3));
    if (library.IERR < 0) return library_line(indent + "Dump is prohibited by the error flag");
    const Account* const account = account_of(IFILE);
    if (account == nullptr || account->state <= no_account)
        return library_line(indent + "This is a Non-Allocation file");

    library_line(indent + "Main parameters: ISAV=" + edit_integer(account->ISAV, 6) +
                 " IPSL1=" + edit_integer(account->top.begin, 15) + " IPSL2=" + edit_integer(account->top.end, 15));
    library_line(std::string(33, ' ') + " IPL1 =" + edit_integer(account->IPL1, 15) +
                 " IPL2 =" + edit_integer(account->IPL2, 15));
    library_line(std::string(21, ' ') + " IPLU=" + edit_integer(account->IPLU, 6) +
                 " IPRFI=" + edit_integer(account->IPRFI, 12));
    library_line(indent + "Internal free areas:   START      LENGTH    DISTANCE");
    const std::string margin(21, ' ');
    if (!account->top.empty())
        library_line(margin + edit_integer(account->top.begin, 12) + edit_integer(account->top.size(), 12));
    if (account->free.empty()) return library_line(std::string(26, ' ') + "None");
    std::int64_t total = 0;
    std::int64_t unused = 0;
    std::int64_t shown = 0;
    std::int64_t before = 0;
    for (const Area& area : account->free) {
        if (area.empty()) {
            ++unused;
        } else {
            total += area.size();
            // At most 999 areas are listed unless IPSWAL is 3 or more, but the total covers the
            // whole list.
            if (++shown < 1000 || library.IPSWAL >= 3)
                library_line(margin + edit_integer(area.begin, 12) + edit_integer(area.size(), 12) +
                             edit_integer(before == 0 ? 0 : area.begin - before, 12));
        }
        before = area.end;
    }
    library_line(indent + "Internal free areas total length:" + edit_integer(total, 15) + "   Number of empty entries" +
                 edit_integer(unused, 8));
}

namespace {

// One item for the length and 20 for the ten 8-byte values.
constexpr std::int32_t entry_items = 21; ///< of an "ALLOCATE" entry, its length included
constexpr std::size_t header_values = 10;
/// Words of a file whose addresses are 4-byte integers.
constexpr std::int64_t most_item_words = (std::int64_t{1} << 30) - 1;

/// The account as the file keeps it; the free areas below the top one are not saved.
std::array<std::int64_t, header_values> header_of(const Account& account) {
    // The order is the file's format and has to match account_from; save_account counts on the
    // addresses being at indexes 2 to 6.
    return {account.state,
            account.ISAV,
            account.top.begin,
            account.top.end,
            account.IPL1,
            account.IPL2,
            account.IPLU,
            0,
            0,
            0};
}

Account account_from(const std::array<std::int64_t, header_values>& header) {
    Account account;
    account.state = header[0];
    account.ISAV = header[1];
    account.top = {header[2], header[3]};
    account.IPL1 = header[4];
    account.IPL2 = header[5];
    account.IPLU = header[6];
    return account;
}

/// Whether the areas of an account that a file gives can be as they are.
bool plausible(const Account& account) {
    const Area& top = account.top;
    // Begin 0 is allowed for the top area, as it means that there is none.
    return account.IPL1 >= 1 && account.IPL1 <= account.IPL2 && account.IPLU >= 1 && account.IPLU <= account.IPL2 &&
           top.begin >= 0 && top.begin <= top.end && top.end <= account.IPL1;
}

void write_items(std::int64_t IFILE, std::int64_t& IPOS, std::span<const std::int64_t> values) {
    std::vector<std::int32_t> items(2 * values.size());
    std::memcpy(items.data(), values.data(), 8 * values.size());
    MAWS02(IFILE, IPOS, std::ssize(items), items);
}

void write_entry(std::int64_t IFILE, std::int64_t& IPOS, Account& account) {
    std::array<std::int32_t, 4> name{};
    std::int64_t characters, n;
    TXIT02("ALLOCATE", characters, name, n, 1);
    name[static_cast<std::size_t>(n)] = entry_items;
    MAWS02(IFILE, IPOS, n + 1, name);
    // IPOS now lies behind the name and the length, where the values begin. It must be kept before
    // header_of is called, as ISAV is one of the values written. An account in memory keeps ISAV
    // 0, so save_account passes it over.
    if (account.state == saved_in_file) account.ISAV = IPOS;
    write_items(IFILE, IPOS, header_of(account));
}

/// Reads the account at an "ALLOCATE" entry, whose address moves on behind it; nothing when there is none.
std::optional<std::array<std::int64_t, header_values>> read_entry(std::int64_t IFILE, std::int64_t& IPOS) {
    const MdFile& file = *md_file(IFILE);
    // Items from IPOS to the end: 64 words hold 128 items, so IPOS 1 leaves 128.
    const std::int64_t there = 2 * file.MRC - IPOS + 1;
    std::array<std::int32_t, 6> head{};
    std::int64_t at = IPOS;
    if (there < entry_items + 3) return std::nullopt;
    MARS02(IFILE, at, std::ssize(head), head);
    TXRORD(file.INDX, head);
    Text<8> name;
    std::int64_t characters, n;
    TXIT02(name, characters, head, n, 2);
    if (library.IERR < 0 || name != "ALLOCATE") {
        // A file without the entry is no error, so the flag is cleared; IPOS has not moved yet.
        library.IERR = 0;
        return std::nullopt;
    }
    IPOS += n + 1;
    std::array<std::int32_t, 2 * header_values> items{};
    std::array<std::int64_t, header_values> values{};
    at = IPOS;
    MARS02(IFILE, at, std::ssize(items), items);
    // With a name of two items, an entry at 1 moves IPOS to 4 and then to 24, also when the read
    // has failed.
    IPOS += entry_items - 1;
    if (library.IERR < 0) {
        library.IERR = 0;
        return std::nullopt;
    }
    // With precision 1 each value is one item; otherwise two items make up a value.
    if (file.precision == 1)
        std::copy_n(items.begin(), header_values, values.begin());
    else
        std::memcpy(values.data(), items.data(), sizeof values);
    return values;
}

void tell_account(std::int64_t IFILE, std::string_view what) {
    if (library.IPSWAL >= 0)
        library_line("     MD-FILE" + edit_integer(IFILE, 5) + " ALLOCATION ACCOUNT " + std::string(what));
}

void fail(std::int64_t error) {
    library.IERR = error;
    error_return("ALMD03", error, 3);
}

/// Whether the file begins with an entry behind which the account belongs; then its end.
std::int64_t behind_head(std::int64_t IFILE) {
    const MdFile& file = *md_file(IFILE);
    std::array<std::int32_t, 6> head{};
    std::int64_t at = 1;
    if (2 * file.MRC < std::ssize(head)) return 1;
    MARS02(IFILE, at, std::ssize(head), head);
    library.IERR = 0;
    Text<8> name;
    std::int64_t characters, n;
    TXIT02(name, characters, head, n, 2);
    const bool is_head = name == "KELDOR" || name == "SCRATCH";
    // The item behind the name holds the length: a name of two items and a length of 21 put the
    // account at 24.
    return is_head ? 1 + n + std::max(head[static_cast<std::size_t>(n)], 1) : 1;
}

} // namespace

void ALMD03(std::int64_t IFILE, std::int64_t NWR, std::int64_t IALLOC, std::int64_t& MAXSIZE, TextIn STATUS,
            std::int64_t& IPOS) {
    if (library.IERR < 0) return;
    Account* const kept = account_of(IFILE);
    if (kept == nullptr) return; // no areas, no accounts
    Account account;
    const bool only_memory = STATUS == "SCRATCH" || STATUS == "UNKNOWN" || STATUS == "ANY";
    const bool new_file = STATUS == "NEW" || STATUS == "EMPTY";
    if (only_memory || new_file) {
        if (IALLOC != 0) {
            if (new_file && IPOS == 1) IPOS = behind_head(IFILE);
            account.state = only_memory ? in_memory : saved_in_file;
            // The first NWR words are not handed out; room starts behind them.
            account.IPL1 = account.IPLU = NWR + 1;
            account.IPL2 = MAXSIZE + 1;
            write_entry(IFILE, IPOS, account);
            if (library.IERR < 0) return fail(transfer_failed);
        }
    } else if (STATUS == "OLD" || STATUS == "RESTART") {
        auto header = read_entry(IFILE, IPOS);
        if (header && md_file(IFILE)->precision == 1) {
            auto& value = *header;
            // Files of precision 1 keep item addresses: 129 becomes word 65, while 0 stays 0 and
            // means no free area.
            value[2] = value[2] == 0 ? 0 : value[2] / 2 + 1;
            value[3] = (value[3] + 1) / 2;
            value[4] = value[4] / 2 + 1;
            value[6] = (value[6] + 1) / 2;
            // A stored limit of 2001 items means 1000 words. The smaller of this and the caller's
            // size holds.
            MAXSIZE = std::min(MAXSIZE, value[5] > 1 ? (value[5] - 1) / 2 : most_item_words);
        }
        if (header) account = account_from(*header);
        account.IPL2 = std::abs(MAXSIZE) + 1;
        const bool known = account.state == in_memory || account.state == saved_in_file;
        if (STATUS == "RESTART") {
            if (!known) return;
            if (account.state == in_memory) {
                // When the entry says that the account is in memory, the one held here stays as it
                // is apart from the limit.
                kept->IPL2 = MAXSIZE + 1;
                if (kept->state != saved_in_file) md_file(IFILE)->MRC = std::max<std::int64_t>(kept->IPL1 - 1, 0);
            } else if (plausible(account)) {
                *kept = account;
            }
            return tell_account(IFILE, "MODIFIED");
        }
        if (account.state == in_memory) return tell_account(IFILE, "OPENED");
        // Values that cannot be right leave the file without an account, so nothing is handed out
        // in it.
        if (account.state != saved_in_file || !plausible(account)) account = {};
    } else if (STATUS == "READ") {
        if (const auto header = read_entry(IFILE, IPOS)) {
            *kept = account_from(*header);
            kept->state = read_only_file;
        }
        return tell_account(IFILE, "OPENED");
    } else {
        library_line();
        library_line("     UNKNOWN FILE STATUS KEYWORD:" + STATUS.str());
        return fail(bad_argument);
    }
    if (account.state != no_account) account.IPRFI = IACD03(accounts_cd_area, NWR - 3);
    // A failure returns before the slot is replaced, so the earlier account stands.
    if (library.IERR < 0) return fail(transfer_failed);
    *kept = std::move(account);
    tell_account(IFILE, "OPENED");
}

void save_account(std::int64_t IFILE) {
    const Account* const account = account_of(IFILE);
    if (account == nullptr || account->state != saved_in_file || account->ISAV < 1) return;
    std::array<std::int64_t, header_values> header = header_of(*account);
    // A copy, as writing moves the address while ISAV has to stay.
    std::int64_t at = account->ISAV;
    if (md_file(IFILE)->precision != 1) return write_items(IFILE, at, header);
    std::array<std::int32_t, header_values> items{};
    for (std::size_t i = 0; i < header_values; ++i) {
        // Indexes 2 to 6 are addresses and are kept as items: word 65 becomes item 129, and 0
        // stays 0. ALMD03 turns them back.
        const bool address = i >= 2 && i <= 6 && header[i] > 0;
        items[i] = static_cast<std::int32_t>(address ? 2 * header[i] - 1 : header[i]);
    }
    MAWS02(IFILE, at, std::ssize(items), items);
}

void forget_account(std::int64_t IFILE) {
    if (Account* const account = account_of(IFILE)) *account = {};
}

void clear_accounts(std::int64_t files) {
    accounts.assign(static_cast<std::size_t>(files), {});
}

} // namespace quav
