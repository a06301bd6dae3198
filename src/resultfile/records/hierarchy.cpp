/*
 * Walks the superelement hierarchy depth first with a stack of its own and lists those that have a
 * model. The hierarchy is looked for in the selected result set and then in that of the starting
 * superelement, which stays selected if the group is found there. A failure during the walk
 * empties the list, so a caller never gets part of one.
 */
#include "resultfile/records/hierarchy.h"

#include "resultfile/records/layouts.h"
#include "resultfile/records/opening.h"
#include "resultfile/records/reading.h"
#include "services/output/messages.h"

#include <array>
#include <unordered_set>

namespace quav {

void GESLST(int ISTART, std::vector<int>& LIST, int& NLIST, int& IERR) {
    LIST.clear();
    NLIST = 0;
    IERR = 0;
    std::array<int, 3> largest{};
    int NREC;
    int NREF;
    int status;
    GNRC73("HIERARCH", NREC, largest, NREF, status);
    if (int top = ISTART, first = selected_result_set(); lacks_group(status) && top != first) {
        int selected;
        CSEL73(top, selected); // its data need not be the first of the file
        if (selected == 0) GNRC73("HIERARCH", NREC, largest, NREF, status);
        // Puts the former selection back, as the detour brought no hierarchy.
        if (lacks_group(status)) CSEL73(first, selected);
    }
    if (status < 0) {
        IERR = status;
        return;
    }
    if (NREC < 2) {
        LIST.push_back(selected_result_set());
        if (status == record_read) NLIST = NREC;
        return;
    }

    std::vector<int> open = {ISTART}; // the next one to read stands last
    std::unordered_set<int> met;
    ResultRecord record;
    int current = ISTART;
    while (!open.empty() && IERR == 0) {
        current = open.back();
        open.pop_back();
        // A superelement met twice, through a loop or under two parents, ends the walk; without
        // this a loop would never end.
        if (!met.insert(current).second) {
            IERR = hierarchy_not_walkable;
            break;
        }
        GRES73("HIERARCH", current, record, IERR);
        if (IERR != 0) break;
        const auto listed = record.integer(HIERARCH::listed);
        const auto children = record.count(HIERARCH::child_count);
        bool complete = listed && children;
        if (listed == 1) LIST.push_back(current);
        // Pushed from last to first, as the stack gives back the last one: children 2 and 3 go on
        // as 3, 2, so 2 is read with all below it before 3.
        for (int k = children.value_or(0) - 1; k >= 0; --k) {
            const auto child = record.integer(HIERARCH::children + k);
            complete = complete && child;
            if (child.value_or(0) != 0) open.push_back(*child);
        }
        if (complete) continue;
        incomplete_record(record);
        IERR = record_destroyed;
    }
    if (IERR != 0) {
        MSGPUT("ERROR RETURN FROM GESLST, IHA = $$$$$$$ ");
        MSGFIN(current);
        MSGUSE(2);
        LIST.clear();
    }
    NLIST = static_cast<int>(LIST.size());
}

} // namespace quav
