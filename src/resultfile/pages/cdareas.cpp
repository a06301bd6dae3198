/*
 * Keeps numbered areas of 64-bit words in memory and moves runs of words, or of 4-byte integers
 * packed two to a word, in and out of them. Addresses count from 1, and a transfer moves the
 * caller's address on past the run. An area has two independent marks: the length of its words,
 * which grows with writes, and the first word not handed out, which only allocating and taking
 * back move. The 4-byte transfers and the sort end in the word transfers, which check the
 * arguments. A negative `library.IERR` stays set and turns later transfers and allocations into
 * no-ops until a caller resets it.
 */
#include "resultfile/pages/cdareas.h"

#include "resultfile/files/lines.h"
#include "resultfile/files/parameters.h"
#include "resultfile/pages/cdtable.h"

#include <algorithm>
#include <cstring>
#include <string>
#include <utility>

namespace quav {

// Area `IA` is element `IA - 1`. In each, `words` ends at the last word ever written and `next` is
// the address of the first word not handed out, so `next` may lie beyond the end of `words`.
std::vector<CdArea> cd_areas;

namespace {

// Counted over the words that exist, not over those handed out: an allocation takes nothing from
// this total until it is written.
constexpr std::int64_t most_words = std::int64_t{1} << 28; ///< that all areas may take together

enum AreaError : std::int64_t { access_failed = -1, bad_argument = -2, no_room = -3, outside_data = -4 };

// Null for a number outside 1 to the count of areas, which callers turn into their own error code.
CdArea* area(std::int64_t IA) {
    return IA >= 1 && IA <= std::ssize(cd_areas) ? &cd_areas[static_cast<std::size_t>(IA - 1)] : nullptr;
}

void show(std::string_view verb, std::string_view routine, const std::string& values) {
    library_line();
    library_line("     " + std::string(verb) + " " + std::string(routine) + " : " + values);
}

std::string run_of(std::int64_t IA, std::int64_t IP, std::int64_t NW) {
    return "IA=" + edit_integer(IA, 4) + " IP=" + edit_integer(IP, 15) + " NW=" + edit_integer(NW, 8);
}

std::string allocation_of(std::int64_t IARR, std::int64_t NW) {
    return "IARR=" + edit_integer(IARR, 6) + " NW=" + edit_integer(NW, 6);
}

/// Checks a transfer of `NW` words; false when there is nothing to move.
bool accepted(std::string_view routine, std::int64_t IA, std::int64_t IP, std::int64_t NW, std::int64_t given,
              bool writing) {
    if (library.IERR < 0) return false;
    if (library.IPSWCD >= 2) show("ENTERING", routine, run_of(IA, IP, NW));
    const CdArea* const cd = area(IA);
    if (cd == nullptr || IP < 1 || NW < 0 || NW > given) {
        library.IERR = bad_argument;
        library_line(" *** Input argument in error.");
    } else if (writing && IP - 1 + NW > std::ssize(cd->words) && CDRM01(IA, IP) < NW) {
        // A write inside the existing words needs no room, so the limit is only tested when the
        // area would have to grow.
        library.IERR = no_room;
        library_line(" *** Attempt to write outside file limit.");
    } else if (!writing && NW > 0 && IP > std::ssize(cd->words) - NW + 1) {
        // The whole run must have been written: with 10 words there, a run of 3 can start at word
        // 8 at the latest, 10 - 3 + 1.
        library.IERR = outside_data;
        library_line(" *** Attempt to read outside written data.");
    } else {
        // An empty run is no error; the caller then returns with `IP` unchanged.
        return NW > 0;
    }
    // Reads and writes share this report, and only the extra line at its end marks a write.
    error_return("NCDR01", library.IERR, 3);
    show("ENTERING", "NCDR01", run_of(IA, IP, NW));
    if (writing) library_line(" *** ERROR RETURN FROM NCDW01 ***");
    return false;
}

void finish(std::string_view routine, std::int64_t IP) {
    if (library.IPSWCD >= 2) show("LEAVING", routine, "IP=" + edit_integer(IP, 15));
}

} // namespace

// Grows the area up to the end of the run; words skipped between the old end and `IP` become 0. It
// does not look at `next`, so room need not have been handed out first. On an error `IP` stays as
// it was.
void NCDW01(std::int64_t IA, std::int64_t& IP, std::int64_t NW, std::span<const std::int64_t> ARRAY) {
    if (!accepted("NCDW01", IA, IP, NW, std::ssize(ARRAY), true)) return;
    std::vector<std::int64_t>& words = area(IA)->words;
    const std::int64_t end = IP - 1 + NW;
    if (end > std::ssize(words)) words.resize(static_cast<std::size_t>(end));
    std::copy_n(ARRAY.begin(), NW, words.begin() + IP - 1);
    IP += NW;
    finish("NCDW01", IP);
}

void NCDR01(std::int64_t IA, std::int64_t& IP, std::int64_t NW, std::span<std::int64_t> ARRAY) {
    if (!accepted("NCDR01", IA, IP, NW, std::ssize(ARRAY), false)) return;
    std::copy_n(area(IA)->words.begin() + IP - 1, NW, ARRAY.begin());
    if (library.IPSWCD > 2 && NW < 50)
        for (std::int64_t i = 0; i < NW; ++i)
            library_line("     " + edit_integer(ARRAY[static_cast<std::size_t>(i)], 20));
    IP += NW;
    finish("NCDR01", IP);
}

// Reads one word and returns 0 on an error, so only `IERR` tells that from a stored 0. An address
// behind the last word gives -3 here, where `NCDR01` gives -4.
std::int64_t ICDR00(std::int64_t IA, std::int64_t IP) {
    if (library.IERR < 0) return 0;
    if (library.IPSWCD > 0) show("ENTERING", "ICDR00", "IA=" + edit_integer(IA, 4) + " IP=" + edit_integer(IP, 15));
    const CdArea* const cd = area(IA);
    std::int64_t value = 0;
    if (cd == nullptr || IP < 1 || IP > std::ssize(cd->words)) {
        library.IERR = cd == nullptr || IP < 1 ? bad_argument : no_room;
        error_return("ICDR00", library.IERR, 3);
    } else {
        value = cd->words[static_cast<std::size_t>(IP - 1)];
    }
    if (library.IPSWCD > 0) show("LEAVING", "ICDR00", "ICDR00=" + edit_integer(value, 8));
    return value;
}

namespace {

std::string halves_of(int IA, int IP, int NW) {
    return "IA=" + edit_integer(IA, 4) + " IP=" + edit_integer(IP, 7) + " NW=" + edit_integer(NW, 6);
}

/// Moves a run of 4-byte integers through the words that hold it.
template <typename Function>
void move_halves(std::string_view routine, int IA, int& IP, int NW, Function function) {
    if (library.IERR < 0) return;
    if (library.IPSWCD >= 2) show("ENTERING", routine, halves_of(IA, IP, NW));
    // Unlike in the word transfers, an empty run is an error here.
    if (IP < 1 || NW < 1)
        library.IERR = bad_argument;
    else
        function((IP - 1) / 2 + 1, (IP + NW) / 2 - (IP - 1) / 2, static_cast<std::size_t>((IP - 1) % 2));
    if (library.IERR < 0) {
        for (int i = 0; i < 3; ++i) library_line();
        library_line(" *** ERROR RETURN FROM " + std::string(routine) + " ***");
    }
    // Moves on even when the transfer failed, unlike `NCDW01` and `NCDR01`.
    IP += NW;
    if (library.IPSWCD >= 2) show("LEAVING", routine, "IP=" + edit_integer(IP, 7));
}

} // namespace

void NCDW73(int IA, int& IP, int NW, std::span<const std::int32_t> IARR) {
    // The run is cut to what the caller's span holds.
    const std::size_t n = std::min(IARR.size(), static_cast<std::size_t>(std::max(NW, 0)));
    move_halves("NCDW73", IA, IP, static_cast<int>(n), [&](std::int64_t first, std::int64_t count, std::size_t half) {
        std::vector<std::int64_t> words(static_cast<std::size_t>(count));
        // The halves beside the run stay as they are.
        const CdArea* const cd = area(IA);
        // Words of the run that exist already. Copying just these, rather than calling `NCDR01`,
        // lets a run reach past the end of the area without an error; the rest starts as 0.
        const std::int64_t there =
            cd == nullptr ? 0 : std::clamp<std::int64_t>(std::ssize(cd->words) - first + 1, 0, count);
        if (there > 0) std::copy_n(cd->words.begin() + first - 1, there, words.begin());
        std::memcpy(reinterpret_cast<std::byte*>(words.data()) + 4 * half, IARR.data(), 4 * n);
        NCDW01(IA, first, count, words);
    });
}

void NCDR73(int IA, int& IP, int NW, std::span<std::int32_t> IARR) {
    const std::size_t n = std::min(IARR.size(), static_cast<std::size_t>(std::max(NW, 0)));
    move_halves("NCDR73", IA, IP, static_cast<int>(n), [&](std::int64_t first, std::int64_t count, std::size_t half) {
        std::vector<std::int64_t> words(static_cast<std::size_t>(count));
        // After a failed read `words` is still all 0, so the caller's items are overwritten with
        // zeros.
        NCDR01(IA, first, count, words);
        std::memcpy(IARR.data(), reinterpret_cast<const std::byte*>(words.data()) + 4 * half, 4 * n);
    });
}

// Sorts the first `N` 4-byte keys ascending and carries the values along; the sort runs in local
// memory, so the scratch areas are not touched. Equal keys keep their order: keys 3, 1, 3 with
// values 10, 20, 30 become 1, 3, 3 with 20, 10, 30. The parameter `IERR` is separate from
// `library.IERR`.
void RDXSRT(int KEYS, int VALS, int /*KSCR*/, int /*VSCR*/, int N, int& IERR) {
    IERR = 0;
    if (N <= 0) return;
    std::vector<std::int32_t> keys(static_cast<std::size_t>(N));
    std::vector<std::int32_t> values(keys.size());
    int at = 1;
    NCDR73(KEYS, at, N, keys);
    at = 1;
    NCDR73(VALS, at, N, values);
    // A negative key or a failed read leaves both areas as they were, since nothing has been
    // written back yet.
    if (library.IERR < 0 || *std::min_element(keys.begin(), keys.end()) < 0) {
        IERR = -1;
        return;
    }
    std::vector<std::pair<std::int32_t, std::int32_t>> pairs;
    for (std::size_t i = 0; i < keys.size(); ++i) pairs.emplace_back(keys[i], values[i]);
    std::stable_sort(pairs.begin(), pairs.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    std::transform(pairs.begin(), pairs.end(), keys.begin(), [](const auto& pair) { return pair.first; });
    std::transform(pairs.begin(), pairs.end(), values.begin(), [](const auto& pair) { return pair.second; });
    at = 1;
    NCDW73(KEYS, at, N, keys);
    at = 1;
    NCDW73(VALS, at, N, values);
}

// Words that could still be written from `IP` on, given what the other areas hold. With areas of
// 100 and 50 words, the first has `most_words` - 150 left from word 101. The result can be
// negative, and an unknown area counts as an empty one without setting `IERR`.
std::int64_t CDRM01(std::int64_t IARR, std::int64_t IP) {
    std::int64_t taken = 0;
    for (const CdArea& cd : cd_areas) taken += std::ssize(cd.words);
    const CdArea* const cd = area(IARR);
    return most_words - taken + (cd == nullptr ? 0 : std::ssize(cd->words)) - IP + 1;
}

// Hands out the next `NW` words by moving `next`, without creating or clearing them: they can't be
// read before they are written, and may hold old values after a `RECD03`. When there is no room,
// `next` stays.
std::int64_t IACD03(std::int64_t IARR, std::int64_t NW) {
    if (library.IERR < 0) return 0;
    const auto entering = [&] { show("ENTERING", "IACD03", allocation_of(IARR, NW)); };
    if (library.IPSWAL >= 3) entering();
    CdArea* const cd = area(IARR);
    std::int64_t IP = 0;
    if (cd == nullptr || NW < 0) {
        library.IERR = bad_argument;
    } else {
        IP = cd->next;
        if (NW > CDRM01(IARR, IP))
            library.IERR = no_room;
        else
            cd->next = IP + NW;
    }
    if (library.IERR < 0) {
        error_return("IACD03", library.IERR, 3);
        entering();
    }
    if (library.IPSWAL >= 3) show("LEAVING", "IACD03", "IP=" + edit_integer(IP, 6));
    return IP;
}

// Only the last run handed out really becomes free. With `next` = 101, taking back 10 words at 91
// sets `next` to 91, while 10 words at 51 are accepted but stay taken. A run reaching past `next`
// gives -3. The words themselves are kept.
void RECD03(std::int64_t IARR, std::int64_t IP, std::int64_t NW) {
    if (library.IERR < 0) return;
    const std::string arguments =
        "IARR=" + edit_integer(IARR, 6) + " IP=" + edit_integer(IP, 6) + " NW=" + edit_integer(NW, 6);
    if (library.IPSWAL >= 3) show("ENTERING", "RECD03", arguments);
    CdArea* const cd = area(IARR);
    if (cd == nullptr || IP < 1 || NW < 1)
        library.IERR = bad_argument;
    else if (NW > cd->next - IP)
        library.IERR = no_room;
    else if (IP + NW == cd->next)
        cd->next = IP;
    if (library.IERR < 0) {
        error_return("RECD03", library.IERR, 3);
        show("ENTERING", "RECD03", arguments);
        if (library.IERR == no_room) library_line("     FIRST FREE ELEMENT IN CD-ARRAY:" + edit_integer(cd->next, 12));
    }
    if (library.IPSWAL >= 3) show("LEAVING", "RECD03", "");
}

void CDAC01(std::int64_t IARR, std::int64_t& IP, std::int64_t NW, std::int64_t ICD) {
    if (library.IERR < 0) return;
    const auto entering = [&] {
        show("ENTERING", "CDAC01",
             "IARR=" + edit_integer(IARR, 6) + " IP=" + edit_integer(IP, 6) + " NW=" + edit_integer(NW, 6) +
                 " ICD=" + edit_integer(ICD, 6));
    };
    if (library.IPSWCD >= 1) entering();
    // Testing the room first also bounds the temporary vector below, which holds `NW` words.
    if (const CdArea* const cd = area(IARR); cd == nullptr || NW < 0 || NW > CDRM01(IARR, IP)) {
        library.IERR = access_failed;
    } else {
        const std::vector<std::int64_t> values(static_cast<std::size_t>(NW), ICD);
        NCDW01(IARR, IP, NW, values);
    }
    if (library.IERR < 0) {
        // Whatever code `NCDW01` set, callers see -1.
        library.IERR = access_failed;
        error_return("CDAC01", library.IERR, 3);
        entering();
    }
    if (library.IPSWCD >= 1) show("LEAVING", "CDAC01", "IP=" + edit_integer(IP, 6));
}

} // namespace quav
