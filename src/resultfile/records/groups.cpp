/*
 * Keeps the data groups of the open files in one list and answers look-ups by name. A look-up
 * tries the file that is read, then the one that is written, and falls back on a fixed table of
 * names for the kind of record when neither has the group. DataGroup turns reference values into
 * the address of a table slot. Callers get pointers into the list, so adding a group must not move
 * it, while dropping groups makes earlier pointers and header numbers invalid.
 */
#include "resultfile/records/groups.h"

#include "resultfile/files/lines.h"
#include "resultfile/pages/cdareas.h"
#include "resultfile/pages/toolkit.h"
#include "resultfile/records/access.h"
#include "resultfile/records/slots.h"

#include <algorithm>
#include <map>
#include <string_view>

namespace quav {
namespace {

constexpr std::size_t most_groups = 200;

struct Predefined {
    // Type word without its hundreds, so 10 IREC + NREF: 52 means IREC 5 and NREF 2.
    int type;
    std::vector<std::string_view> names;
};

const std::vector<Predefined>& predefined_groups() {
    static const std::vector<Predefined> groups = {
        {0, {"", "CPDATA", "GGELDES", "CADATA", "ASTR", "RSUMMASS"}},
        {1, {"AMATRIX",  "HIERARCH", "HSUPTRAN", "HSUPSTAT", "AMDFREQ",  "SCONCEPT", "SCONMESH",
             "SCONPLIS", "SPROSELE", "SPROSECT", "SPROMATR", "SPROSEGM", "SPROHYDR", "SPROCODE",
             "SPROORIE", "SPROECCE", "SPROPILE", "SPROSOIL", "RSUMLOAD", "RSUMREAC", "WDRESREF"}},
        {2, {"W1PANEL", "W1MOTION", "W1VELOCI", "W1ACCELE", "RVFATDAM"}},
        {3, {"AMDSTIFF", "AMDMASS", "AMDDAMP", "AMDLOAD", "GSETMEMB", "AMDDISP", "AMDACCL", "AMDVELO", "W1PANPRE"}},
        {20, {"IDENT",   "GBEAMG",  "GIORH",  "GUSYI",   "GCHAN",   "GBOX",    "GPIPE",   "GBARM",   "GTONP",
              "MISOSEL", "MISOPL",  "MISOHL", "MISOHNL", "MISOEML", "MISOAL",  "MORSMEL", "MORSSEL", "MAXSPR",
              "MAXDMP",  "MGSPRNG", "MGDAMP", "GLMASS",  "BROT",    "MORSSOL", "ACFD",    "GDOBO",   "GLSEC",
              "GIORHR",  "GCHANR",  "GLSECR", "MSHGLSP", "MGLMASS", "MGLDAMP", "MGMASS",  "MCNT"}},
        {21, {"GCOORD",  "GELREF1",  "GELTH",    "ADDATA",   "BNBCD",   "BQDP",     "BNDOF",  "BNTRCOS", "GELMNT2",
              "GELINT",  "GCROINT",  "GECCEN",   "GUNIVEC",  "GELSTRP", "BELFIX",   "MTRSOL", "MTRMEL",  "MTRSEL",
              "GSLAYER", "GSLPLATE", "GSLSTIFF", "GSEPSPEC", "GECC",    "GSLSOLID", "BRIGDI", "BRIGVE"}},
        {22, {"AME", "BSELL", "BNWALO", "BEWALO1"}},
        {31, {"GNODE", "GELMNT1", "BEMASS1", "BEDRAG1"}},
        {40, {"DATE", "TEXT"}},
        {41,
         {"TDNODE", "TDELEM", "TDRESREF", "TDSERIES", "TDSUPNAM", "TDSETNAM", "TDLOAD", "TDSECT", "TDMATER", "TSLAYER",
          "TDSCONC", "TDFATDAM"}},
        {51, {"BLDEP", "BNMASS", "BGRAV", "BRIGAC", "BNIEQ"}},
        {52,
         {"BNDISPL", "BNLOAD", "BEUSLO", "BEUVLO", "BELLO2", "BELOAD1", "BEISTE", "BNTEMP", "BNINCO", "BNACCLO",
          "BELLAX", "BNLOAX"}},
    };
    return groups;
}

struct Held {
    std::vector<DataGroup> groups;
    // Place of the group found last, which find_group tries first. It can be out of date once
    // groups are dropped, so it is held against the list's size and the group's name and file
    // before use.
    std::size_t found_last = 0;
    int order = 1;
};
Held held;

/// Groups that belong to the whole file.
bool shared_by_all_sets(const DataGroup& group) {
    return group.M[0] != 0 && (group.name == "HIERARCH" || group.name == "HSUPTRAN" || group.name == "HSUPSTAT");
}

/// Names of groups are compared for every record that is read: as texts of one length.
bool same_name(const Text<8>& a, const Text<8>& b) {
    return a.view() == b.view();
}

DataGroup* find_group(TextIn IDGR, int file) {
    if (file == 0) return nullptr;
    const Text<8> name(IDGR);
    const auto fits = [&](const DataGroup& group) { return group.file == file && same_name(group.name, name); };
    if (held.found_last < held.groups.size() && fits(held.groups[held.found_last]))
        return &held.groups[held.found_last];
    const auto found = std::find_if(held.groups.begin(), held.groups.end(), fits);
    if (found == held.groups.end()) return nullptr;
    held.found_last = static_cast<std::size_t>(found - held.groups.begin());
    return &*found;
}

} // namespace

std::optional<std::int64_t> DataGroup::slot(std::span<const std::int64_t> r) const {
    const auto references = static_cast<std::size_t>(std::max(NREF(), 1));
    if (r.size() < references) return std::nullopt;
    // A single reference is held against the largest in use, not against the room in the table as
    // two or three references are.
    if (references == 1) return r[0] >= 1 && r[0] <= M[0] ? std::optional(BASE + r[0]) : std::nullopt;
    for (std::size_t i = 0; i < references; ++i)
        if (r[i] < 1 || r[i] > N[i]) return std::nullopt;
    // The last reference runs fastest. With N = 4, 5, 3 the references 2, 3 give 1 * 5 + 3 = 8,
    // and a third reference of 2 makes it (8 - 1) * 3 + 2 = 23, both counted from BASE.
    const std::int64_t second = (r[0] - 1) * N[1] + r[1];
    return references == 2 ? BASE + second : BASE + (second - 1) * N[2] + r[2];
}

std::int64_t DataGroup::slots() const {
    std::int64_t slots = 1;
    for (std::size_t i = 0; i < static_cast<std::size_t>(std::clamp(NREF(), 1, 3)); ++i)
        slots *= std::max<std::int64_t>(N[i], 0);
    return slots;
}

void DataGroup::destroy() {
    unreadable = true;
    type = predefined_type(name).value_or(0);
    // With M and N at zero, slot finds no address for any reference, while the type word set above
    // still answers NREF and IREC for a known name.
    BASE = 0;
    M = N = {};
}

void DataGroup::rewind() {
    last = {};
    chain = 0;
    chain_read.clear();
}

DataGroup* group_in_use(TextIn IDGR) {
    DataGroup* const group = find_group(IDGR, result_files.input_file());
    return group != nullptr ? group : find_group(IDGR, result_files.output_file());
}

int header_index(const DataGroup& group) {
    constexpr int header_words = 18;
    // The group must stand in the held list itself, as its place there is what counts: the first
    // gives 1, the third 18 * 2 + 1 = 37. A copy would give a meaningless number.
    return header_words * static_cast<int>(&group - held.groups.data()) + 1;
}

void trace_group(TextIn IDGR, const DataGroup* group, int NREF, int IREC, int found) {
    const std::string kind = "  NREF:" + edit_integer(NREF, 2) + "  IREC:" + edit_integer(IREC, 2);
    const std::string name(Text<8>(IDGR).view());
    if (group != nullptr)
        library_line("     Pointer table, IDGR: " + name + "  IND:" + edit_integer(header_index(*group), 4) + kind);
    else if (found == group_absent)
        library_line("     Predefined data group, IDGR: " + name + kind);
    else
        library_line("     Unknown data group type, IDGR: " + name);
}

DataGroup* FDGR73(TextIn IDGR, int& NREF, int& IREC, int& IERR) {
    DataGroup* const group = group_in_use(IDGR);
    const auto type = group != nullptr ? std::optional(static_cast<int>(group->type % 100)) : predefined_type(IDGR);
    NREF = type.value_or(0) % 10;
    IREC = type.value_or(0) / 10;
    // Both failures are positive, so a test for a negative status lets them through.
    IERR = group != nullptr ? group_found : type ? group_absent : group_undefined;
    if (traced(4)) trace_group(IDGR, group, NREF, IREC, IERR);
    return group;
}

DataGroup* add_group(const DataGroup& group) {
    if (held.groups.size() >= most_groups) return nullptr;
    // Room for all 200 is taken with the first group, so emplace_back never moves the list and
    // pointers to groups stay valid; the limit above is part of this.
    held.groups.reserve(most_groups);
    return &held.groups.emplace_back(group);
}

void release_memory(const DataGroup& group) {
    if (group.area <= 0) return;
    // Slot i stands at BASE + i, counted from 1, hence one word more than the slots. A temporary
    // table has -1 as its first N, which makes slots() 0, so its length is worked out from the
    // area instead.
    const std::int64_t words = group.is_temporary() ? IACD03(group.area, 0) - group.BASE : group.slots() + 1;
    if (words > 0) RECD03(group.area, group.BASE, words);
    int status;
    if (group.is_temporary()) VQFREL(static_cast<int>(group.area), status);
}

void drop_groups(int file, bool all) {
    const ReadingTransfers transfers; // it concerns memory alone
    // Each group is tested once, and its memory is given back while its data still stand, before
    // later groups move into its place.
    std::erase_if(held.groups, [&](const DataGroup& group) {
        const bool dropped = group.file == file && (all || !shared_by_all_sets(group));
        if (dropped) release_memory(group);
        return dropped;
    });
}

std::span<DataGroup> held_groups() {
    return held.groups;
}

int& default_walk_order() {
    return held.order;
}

std::optional<int> predefined_type(TextIn IDGR) {
    // Built at the first call; the keys are views of string literals, which live as long as the
    // program.
    static const std::map<std::string_view, int> types = [] {
        std::map<std::string_view, int> all;
        for (const Predefined& predefined : predefined_groups())
            for (const std::string_view name : predefined.names) all.emplace(name, predefined.type);
        return all;
    }();
    const auto found = types.find(IDGR.trimmed());
    return found == types.end() ? std::nullopt : std::optional(found->second);
}

} // namespace quav
