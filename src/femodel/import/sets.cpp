/*
 * Brings the named element sets of the results file into the database and offers them for choice.
 * QVCSET gathers the members from all selectable superelements by set name, so sets of the same
 * name become one. It then sorts the members, drops duplicates and lets store_set write the sets
 * that differ. Members are looked up by their internal numbers in the element table, so the
 * elements have to be imported before. offer_element_sets lists the sets that the database holds,
 * whether or not this import wrote them.
 */
#include "femodel/import/import.h"

#include "database/keys.h"
#include "database/names.h"
#include "database/sets.h"
#include "femodel/import/records.h"
#include "femodel/resultsfile.h"
#include "graphics/picwin/picwin.h"
#include "model/notes.h"
#include "model/tables/fields.h"
#include "resultfile/records/layouts.h"
#include "services/output/messages.h"
#include "services/text/numbers.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <string>

namespace quav {
namespace {

/// Element records by the name of their set.
using ElementSets = std::map<std::string, std::vector<int>>;

struct {
    NamedField internal{"ELE.INT"};
    NamedField name{"SET.NAM"};
} fields;

/// A set's name as it is stored: in capitals, at the right of its 8 characters. Nothing when the file has none.
std::optional<std::string> name_of_set(int number) {
    Text<32> name;
    int names;
    int lines;
    int status;
    GTXT73("TDSETNAM", std::array{number}, 1, name, names, 0, {}, lines, status);
    if (!has_record(status)) {
        MSGPUT("Missing name for set number");
        MSGAIN(1, number);
        MSGAPP(0, ", set will not be stored.");
        MSGPUT(" ");
        MSGUSE(1);
        return {};
    }
    // A longer name is replaced and not cut: set 12 becomes "S12", which is stored with five
    // blanks before it.
    if (name.trimmed().size() > 8) {
        const std::string short_name = "S" + std::to_string(number);
        put_counts("SET $$$$$$$ has name greater than 8 characters.", {number});
        MSGPUT("Name is $$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$.");
        MSGFTX(name);
        MSGPUT("Name $$$$$$$$ will be used");
        MSGFTX(short_name);
        MSGPUT("  ");
        MSGUSE(1);
        name = short_name;
    }
    Text<8> stored = name;
    TXTCNV(stored, "UPPER");
    TXTCNV(stored, "RIGHT");
    return std::string(stored.view());
}

/// The ELE record of an element by its internal number. Members mostly follow each other, and so do the records.
int element_record(int superelement, int internal) {
    int position = 0;
    int record = -1;
    DSKIA1(fields.internal.table(), fields.internal.number(), JNONE, std::array{superelement, internal}, 2, position,
           record);
    return record;
}

// Adds the element sets of the selected superelement; false when the group cannot be read. The
// records of one set may be several, so `names` keeps the name by set number. A missing name is
// kept as well, so its warning comes once per superelement.
bool read_sets(int superelement, ElementSets& sets) {
    std::map<int, std::optional<std::string>> names;
    return for_each_record("GSETMEMB", [&](const ResultRecord& record) {
        const auto number = record.integer(GSETMEMB::set);
        if (!number) return false;
        // A record of another type or without members is not damaged, so it is passed over with
        // true.
        if (record.integer(GSETMEMB::type) != GSETMEMB::type_elements || record.size() < GSETMEMB::members) return true;
        auto name = names.find(*number);
        if (name == names.end()) name = names.emplace(*number, name_of_set(*number)).first;
        if (!name->second) return true;
        for (int k = GSETMEMB::members; k <= record.size(); ++k) {
            const auto element = record.integer(k);
            // A member that cannot be read or has no element record is left out alone; the rest of
            // the set stays.
            const int found = element ? element_record(superelement, *element) : -1;
            if (found != -1) sets[*name->second].push_back(found);
        }
        return true;
    });
}

/// Makes a set, or one that the database has already, hold these elements.
/// @return whether it held others
bool store_set(const std::string& name, const std::vector<int>& elements) {
    const int type = fields.internal.table();
    int set = -1;
    int found = 0;
    DMFIND(name, type, set, found);
    if (found != 0) {
        // The comparison goes by order, so the elements have to come sorted and without
        // duplicates, as QVCSET hands them over.
        if (objects_of_set(set) == elements) return false;
        // The set is made anew under its name, so that members it no longer has on the file do not
        // remain.
        delete_set(set);
    }
    int unit = 0;
    int directory = 0;
    DSDSTP(unit, directory);
    DMNEW(set);
    DMADDT(set, directory, 0, type);
    fields.name.put(set, name);
    for (const int element : elements) DMADDO(set, directory, 0, type, element);
    return true;
}

} // namespace

// The status is -1 when the members cannot be read, and then no set has been stored, because
// storing starts after the last superelement. It is 0 otherwise, even if no set was transferred.
void QVCSET(std::span<const int> superelements, int& status) {
    tell(0, "Transferring Named Element Sets........ Please Wait");
    ElementSets sets;
    for (const int superelement : superelements) {
        SELSUP(superelement, status);
        if (status != 0) continue;
        if (read_sets(superelement, sets)) continue;
        put_counts("QVCSET Error from VQFTOOL: Status = $$$$$$$$", {record_error});
        MSGUSE(1);
        status = -1;
        return;
    }
    int transferred = 0;
    for (auto& [name, elements] : sets) {
        std::sort(elements.begin(), elements.end());
        // {7, 3, 7} becomes {3, 7}. std::unique removes only equal neighbours, so the sorting has
        // to come first.
        elements.erase(std::unique(elements.begin(), elements.end()), elements.end());
        if (store_set(name, elements)) ++transferred;
    }
    if (transferred == 0)
        MSGPUT("No Set Transferred");
    else
        put_counts("Number of Element Sets Transferred.....: $$$$$$", {transferred});
    MSGPUT(" ");
    MSGUSE(0);
    offer_element_sets();
    status = 0;
}

std::map<std::string, int> element_sets() {
    std::map<std::string, int> sets;
    for (const int set : fields.name.records()) {
        Text<8> name = fields.name.text<8>(set);
        // Stored names stand at the right of their 8 characters; moved to the left, they become
        // keys without leading blanks, such as "S12".
        TXTCNV(name, "LEFT");
        sets[name.str()] = set;
    }
    return sets;
}

void offer_element_sets() {
    constexpr int red = 17;
    constexpr int gives_name = 2;
    constexpr int name_length = 8;
    DEFSTA(element_set_field, "SET", red, gives_name);
    OPTFLD("SET", name_length, element_set_field);
    // The names come from a map and are thus offered in ascending order.
    for (const auto& [name, set] : element_sets()) OPTVAL("SET", name, name_length);
}

} // namespace quav
