/*
 * Answers questions about single elements, result types and corner points from the records of the
 * selected result set. `VQFGF1` keeps the element it read last in `last_element`, so that further
 * options can be asked with element 0 without reading again; that state is shared by all callers.
 * A record's own number gives the value, or tells that there is none or that a list by node must
 * be looked up. The other routines keep nothing here, but those that rewind a group start its
 * reading over.
 */
#include "resultfile/records/elementdata.h"

#include "resultfile/records/elementtypes.h"
#include "resultfile/records/layouts.h"
#include "resultfile/records/reading.h"
#include "services/output/messages.h"
#include "services/text/numbers.h"

#include <algorithm>
#include <array>

namespace quav {
namespace {

/// The element that VQFGF1 read last.
struct LastElement {
    int element = 0;
    ResultRecord record; ///< its GELREF1 record
    int nodes = 0;       ///< 0: not asked for yet
};
// `element` 0 means that nothing usable was read; `record` and `nodes` count only while it is set.
LastElement last_element;

/// From GELREF1::material on; those from GELREF1::geometry on may differ from node to node.
const std::array<Text<8>, 11> element_options = {"MATNO",    "ADDNO", "INTNO", "MINTNO", "STRANO", "STRENO",
                                                 "STREPONO", "GEONO", "FIXNO", "ECCNO",  "TRANSNO"};
// An option's place in the list, from 1, plus this offset is its place in the record. The order of
// `element_options` must therefore follow that of the record's values.
constexpr int first_value = GELREF1::material - 1; ///< values in front of those of the options
constexpr int first_by_node = GELREF1::geometry - first_value;

/// The number of nodes of the element read last; 0 or the status in `IERR` when it is not known.
int node_count(int& IERR) {
    // Asked for only when a list by node turns up, then kept until the next element is read. A
    // failure stores 0, so the next call tries again.
    if (last_element.nodes > 0) return last_element.nodes;
    ResultRecord element;
    int status;
    GRES73("GELMNT1", last_element.element, element, status);
    const auto type = element.integer(GELMNT1::type);
    int nodes = 0;
    if (!has_record(status) || !type) {
        IERR = -4;
    } else if (ELTNND(*type, nodes, status); status != 0 || nodes < 1) {
        // Also reached by types that are known but have no fixed number of nodes, such as the
        // general matrix with -1.
        IERR = -5;
        nodes = 0;
    }
    return last_element.nodes = nodes;
}

/// Reads the references of an element, for this call and those that follow with 0.
/// @return 0, or the status of the call
int use_element(int IELNO) {
    if (IELNO == 0) {
        if (last_element.element != 0) return 0;
        MSGPUT("VQFGF1 called with IELNO = 0, but no data has");
        MSGAPP(1, "been read. Call VQFGF1 with a positive element");
        MSGAPP(1, "number first.");
        MSGUSE(5);
        return -3;
    }
    int status;
    GRES73("GELREF1", IELNO, last_element.record, status);
    // After a failed read the former element is forgotten too: a following call with 0 gets -3 and
    // not old data.
    last_element.element = has_record(status) ? IELNO : 0;
    last_element.nodes = 0;
    return has_record(status) ? 0 : -1;
}

/// The whole numbers of a record, and whether it had all that were asked for.
struct WholeNumbers {
    const ResultRecord& record;
    bool complete = true;
    // A missing number reads as 0 and clears `complete` for good, so callers may read several and
    // check once at the end.
    int operator()(int place) {
        const std::optional<int> number = record.integer(place);
        complete = complete && number;
        return number.value_or(0);
    }
};

/// Where an element's numbers of a kind stand; none when it has no such number.
struct Places {
    int first = 0;
    int count = 0;
};
// Options before `first_by_node` always have one value, even 0. For the later ones a positive
// number is the value itself, 0 means none, and a negative one points to a list.
Places places_of(int option, WholeNumbers& value, int& IERR) {
    const int own = option + first_value;
    const int number = value(own);
    if (option < first_by_node || number > 0) return {own, 1};
    if (number == 0) return {};
    const int nodes = node_count(IERR); // below 0: there is one for each node, in lists behind the single numbers
    if (IERR != 0) return {};
    // The lists stand one after the other in the order of the options, but only for options whose
    // own number is negative. With 4 nodes and lists for GEONO and ECCNO, that of ECCNO begins 4
    // places behind `node_numbers`.
    int first = GELREF1::node_numbers;
    for (int before = first_by_node; before < option; ++before)
        if (value(before + first_value) < 0) first += nodes;
    return {first, nodes};
}

} // namespace

void VQFGF1(TextIn OPTION, int IELNO, int MXVAL, int& NVAL, std::span<int> IVAL, int& IERR) {
    NVAL = 0;
    IERR = use_element(IELNO);
    if (IERR != 0) return;
    const int option = ABBMAT(OPTION, element_options, static_cast<int>(element_options.size()));
    if (option < 1) {
        MSGPUT("VQFGF1 called with illegal OPTION:");
        MSGAPP(1, OPTION);
        MSGUSE(5);
        IERR = -2;
        return;
    }
    WholeNumbers value{last_element.record};
    const Places places = places_of(option, value, IERR);
    // Ends both the case without a value, with status 0, and that of an unknown node count, whose
    // -4 or -5 is already in `IERR`. An incomplete record goes on to the -7 below.
    if (value.complete && places.count == 0) return;
    if (value.complete && MXVAL <= 0) {
        MSGPUT("VQFGF1 called with illegal value of MXVAL: $$$$$$$");
        MSGFIN(MXVAL);
        MSGAPP(0, ". The value must be positive.");
        MSGUSE(5);
        IERR = -6;
        return;
    }
    // The limit is the smaller of `MXVAL` and the room in `IVAL`; either one may cause the cut.
    NVAL = std::min({places.count, MXVAL, static_cast<int>(IVAL.size())});
    if (NVAL < places.count) IERR = 1;
    for (int i = 0; i < NVAL; ++i) IVAL[static_cast<std::size_t>(i)] = value(places.first + i);
    // Checked after the copying, since the list itself may lack numbers. -7 then replaces a 1 set
    // above, and `NVAL` 0 tells that what was put into `IVAL` does not count.
    if (value.complete) return;
    incomplete_record(last_element.record);
    NVAL = 0;
    IERR = -7;
}

void GRDCMP(TextIn IDGR, int& IREF, std::vector<int>& ICOMP, int& NCOMP, int& IERR) {
    ICOMP.clear();
    NCOMP = 0;
    IERR = -1;
    if (IDGR != "RDNODRES" && IDGR != "RDSTRESS" && IDGR != "RDSTRAIN" && IDGR != "RDFORCES") return;
    ResultRecord type;
    if (IREF > 0) {
        GRES73(IDGR, IREF, type, IERR);
    } else {
        RWND73(IDGR, 0, IERR);
        if (IERR == record_read) GREC73(IDGR, type, IERR);
        IREF = type.integer(ResultType::reference).value_or(0);
    }
    if (IERR != record_read) return;
    // An unreadable count becomes -1, which can't equal the number of codes found and so ends as a
    // destroyed record. A count of 0 is a valid answer.
    const int n = type.count(ResultType::component_count).value_or(-1);
    for (int i = 0; i < n; ++i)
        if (const auto code = type.integer(ResultType::components + i)) ICOMP.push_back(*code);
    NCOMP = static_cast<int>(ICOMP.size());
    // Unreadable codes were left out above, so a shortfall shows here: 6 announced and 5 read
    // gives none at all.
    if (NCOMP == n) return;
    incomplete_record(type);
    IERR = record_destroyed;
    ICOMP.clear();
    NCOMP = 0;
}

void SRCREC(TextIn IDGR, std::span<const int> IPOS, std::span<const int> IVAL, ResultRecord& record, int& IERR) {
    record.clear();
    RWND73(IDGR, 0, IERR);
    if (IERR != record_read) return;
    for (;;) {
        GREC73(IDGR, record, IERR);
        if (!has_record(IERR)) return;
        // A value that can't be read matches nothing. Without any conditions the first record
        // fits.
        bool fits = true;
        for (std::size_t i = 0; i < std::min(IPOS.size(), IVAL.size()); ++i)
            fits = fits && record.integer(IPOS[i]) == IVAL[i];
        if (fits) break;
    }
    // The record may have come with another status that `has_record` accepts; a find is reported
    // uniformly.
    IERR = record_read;
}

void CRNRPT(int ITYP, std::span<const int> IPT, int LD2, int LD1, int NK, int NJ, int NI, std::span<int> ICORN,
            int& NCORN) {
    // Set to the true count only at the very end, so every early return means that there are no
    // corners.
    NCORN = -1;
    int dimension;
    int nodes;
    int status;
    ELTDIM(ITYP, dimension, status);
    if (status != 0) return;
    // The status needs no second look: `ELTNND` and `ELTDIM` look types up in the same table.
    ELTNND(ITYP, nodes, status);

    struct Corner {
        int i, j, k;
    };
    const Corner edge[] = {{1, 1, 1}, {1, 1, NK}};
    std::vector<Corner> corners;
    // Two corners lie in the first row and the third in the middle of the last one: with `NK` 3 at
    // k = 2.
    const auto add_triangle = [&](int i) {
        corners.insert(corners.end(), {{i, 1, 1}, {i, 1, NK}, {i, NJ, NK / 2 + 1}});
    };
    const auto add_quadrangle = [&](int i) {
        corners.insert(corners.end(), {{i, 1, 1}, {i, 1, NK}, {i, NJ, 1}, {i, NJ, NK}});
    };
    if (dimension == 1) {
        corners.assign(std::begin(edge), std::end(edge));
    } else if (dimension == 2 && (nodes == 3 || nodes == 6)) {
        add_triangle(1);
    } else if (dimension == 2 && (nodes == 4 || nodes == 8)) {
        add_quadrangle(1);
    } else if (ITYP == 20 || ITYP == 21 || (ITYP >= 36 && ITYP <= 38)) {
        add_quadrangle(1);
        add_quadrangle(NI);
    } else if (ITYP == 30 || ITYP == 32) {
        add_triangle(1);
        add_triangle(NI);
    } else if (ITYP == 31 || ITYP == 33) {
        add_triangle(1);
        // The tip opposite the triangle lies in the last layer, in the middle of both other
        // directions.
        corners.push_back({NI, NJ / 2 + 1, NK / 2 + 1});
    }
    if (corners.empty() || corners.size() > ICORN.size()) return;
    for (std::size_t n = 0; n < corners.size(); ++n) {
        const Corner& corner = corners[n];
        // The first index runs fastest. With `LD1` 2 and `LD2` 3, corner (2, 3, 3) is at 1 + 2 *
        // (2 + 3 * 2) = 17.
        const std::int64_t place =
            (corner.i - 1) + std::int64_t{LD1} * ((corner.j - 1) + std::int64_t{LD2} * (corner.k - 1));
        if (corner.i < 1 || corner.j < 1 || corner.k < 1 || place < 0 || place >= std::ssize(IPT)) return;
        ICORN[n] = IPT[static_cast<std::size_t>(place)];
    }
    NCORN = static_cast<int>(corners.size());
}

} // namespace quav
