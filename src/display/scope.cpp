/*
 * Decides which elements of the model belong to the scope, through a tag on each element's
 * database record and one scope state: -1 for no confirmed scope, 1 for the tagged elements, 0 for
 * the untagged ones. TAGSET turns the selection in the parameter store into mesh positions, writes
 * the tags and then marks the elements in the picture. TAGSHO changes the state, and CLEAR resets
 * the tags as well. SAVSCP has CREGRP store the elements as group records, one per superelement,
 * which of_saved_scope later finds again by the same 8-character name.
 */
#include "display/scope.h"

#include "database/names.h"
#include "database/records.h"
#include "display/meshpicture.h"
#include "display/pictures.h"
#include "display/planes.h"
#include "femodel/displaywindow.h"
#include "femodel/import/records.h"
#include "femodel/mesh.h"
#include "femodel/resultsfile.h"
#include "graphics/kernel/graphics.h"
#include "model/tables/fields.h"
#include "resultfile/records/layouts.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <map>
#include <string>
#include <vector>

namespace quav {

namespace {

struct {
    NamedField tag{"ELE.TAG"};
    NamedField group{"GRP.NAME"};
    NamedField group_superelement{"GRP.SUP"};
    NamedField group_elements{"GRP.ELE"};
    NamedField group_text{"GRP.TEXT"};
} fields;

using Elements = std::vector<int>; // positions in the mesh

// The result has count entries whatever the read finds: those that XSGIVC does not write keep -1,
// and its found and status are not passed on.
std::vector<int> stored_integers(TextIn key, int count) {
    std::vector<int> values(static_cast<std::size_t>(count), -1);
    int found = 0;
    int status = 0;
    XSGIVC(key, values, count, found, status);
    return values;
}

/// Elements that a test takes.
template <typename Test>
Elements elements_where(Test test) {
    Elements found;
    const auto& elements = current_mesh().elements();
    for (std::size_t e = 0; e < elements.size(); ++e)
        if (test(elements[e])) found.push_back(static_cast<int>(e));
    return found;
}

/// Of a superelement all elements, or those of a row of external numbers.
Elements of_superelement(bool only_a_group) {
    const int type = stored_integer("ITYPE");
    const int index = stored_integer("INDEX");
    const auto& superelements = current_mesh().superelements();
    const auto at = std::find_if(superelements.begin(), superelements.end(),
                                 [&](const Mesh::Superelement& s) { return s.type == type && s.index == index; });
    if (at == superelements.end()) {
        MSGPUT("Warning: Superelement type $$$$$$, index $$$ does not exist.");
        MSGFIN(type);
        MSGFIN(index);
        MSGUSE(2);
        return {};
    }
    // The position in the list, not the reference number, is what an element keeps as its
    // superelement; CREGRP uses it as an index too.
    const int superelement = static_cast<int>(at - superelements.begin());
    // The ends of the row may be given in either order.
    const auto [low, high] = std::minmax({stored_integer("IELF"), stored_integer("IELL")});
    // Steps are counted from IELF even when it is the higher end: 20 to 11 by 4 takes 20, 16 and
    // 12. The 64 bits keep the difference of two external numbers from overflowing.
    const std::int64_t first = stored_integer("IELF");
    // The sign of the step does not matter, and a step of 0 becomes 1, as the remainder below must
    // not divide by zero.
    const std::int64_t step = std::max<std::int64_t>(1, std::abs(std::int64_t{stored_integer("IELS")}));
    const Elements found = elements_where([&](const Mesh::Element& e) {
        if (e.superelement != superelement) return false;
        return !only_a_group || (e.external >= low && e.external <= high && (e.external - first) % step == 0);
    });
    // An empty selection is only reported. TAGSET goes on with it and changes no tag.
    if (found.empty()) tell(2, "Warning: The elements specified do not exist.");
    return found;
}

/// Elements by superelement references and internal numbers; others are passed over.
class Finder {
public:
    // Looks the superelement up only when the reference differs from the last one, so callers do
    // best to add the members of one superelement in a row. An element given twice is listed
    // twice, which does no harm where the same tag is written again.
    void add(int reference, int internal) {
        if (reference != reference_) {
            reference_ = reference;
            superelement_ = current_mesh().find_superelement(reference);
        }
        const int e = superelement_ == -1 ? -1 : current_mesh().find_element(superelement_, internal);
        if (e != -1) elements.push_back(e);
    }
    Elements elements;

private:
    int reference_ = -1;
    int superelement_ = -1;
};

Elements of_saved_scope() {
    const auto name = stored_text<80>("SETNAM");
    // Groups are stored under 8 characters, so the name is cut in the same way before comparing;
    // the message below still shows it in full.
    const Text<8> key(name);
    Finder finder;
    bool exists = false;
    // The search goes on after a match, because CREGRP writes a record under the same name for
    // each superelement that has elements in the scope.
    for (const int record : fields.group.records()) {
        if (!(fields.group.text<8>(record) == key)) continue;
        exists = true;
        const std::vector<int> superelement = fields.group_superelement.integers(record);
        if (superelement.empty()) continue;
        // Only the first number, the superelement's reference, is needed here. The group holds
        // internal element numbers, which the finder turns into positions in the present mesh.
        for (const int internal : fields.group_elements.integers(record)) finder.add(superelement[0], internal);
    }
    if (!exists) tell(1, "Group name does not exist : " + name.str());
    return finder.elements;
}

/// Members of the results file's element sets of a name.
Elements of_set(bool include) {
    const auto in_capitals = [](TextIn name) {
        Text<8> capitals(name);
        UPCASE(capitals);
        return capitals;
    };
    const Text<8> wanted = in_capitals(stored_text<8>("ELMSET"));
    Finder finder;
    bool sets = false;
    bool found = false;
    int status = 0;
    for (const Mesh::Superelement& superelement : current_mesh().superelements()) {
        // The record reads below work on the superelement selected here; one that cannot be
        // selected is left out.
        SELSUP(superelement.reference, status);
        if (status != 0) continue;
        // Made anew for each superelement, as the name behind a set number is read from the
        // selected superelement.
        std::map<int, bool> is_wanted; // by the set's number
        for_each_record("GSETMEMB", [&](const ResultRecord& record) {
            sets = true;
            const auto number = record.integer(GSETMEMB::set);
            if (!number) return false;
            // A set can be spread over several records. Its name is read at the first of them, and
            // the later ones use the stored answer, which starts as false.
            const auto [at, is_new] = is_wanted.try_emplace(*number);
            if (is_new) {
                Text<32> name;
                int names = 0;
                int lines = 0;
                GTXT73("TDSETNAM", std::array{*number}, 1, name, names, 0, {}, lines, status);
                // A set with a long name was read under its number.
                at->second =
                    has_record(status) && (in_capitals(name) == wanted ||
                                           (name.trimmed().size() > 8 && wanted == "S" + std::to_string(*number)));
            }
            // Noted before the member type is tested, so a set of other members than elements
            // counts as a known name although it adds nothing.
            found = found || at->second;
            if (!at->second || record.integer(GSETMEMB::type) != GSETMEMB::type_elements) return true;
            for (int k = GSETMEMB::members; k <= record.size(); ++k)
                finder.add(superelement.reference, record.integer(k).value_or(-1));
            return true;
        });
    }
    // The selection made in the loop must not outlast this function, so it is set back to 0 before
    // any message or return.
    SELSUP(0, status);
    if (!sets) tell(0, "No named set was transferred from VQN-file.");
    if (sets && !found)
        tell(0, {"Unknown set name.",
                 include ? "Element set not included in scope." : "Element set not excluded from scope."});
    return finder.elements;
}

// Expects a count of 3 for a plane or 4 for a trapezoid. The five parameters are parallel lists,
// with one entry for each node.
Elements between_nodes(int count) {
    const std::vector<int> nodes = find_nodes({.IHREF = stored_integers("IHREF", count),
                                               .ITYPE = stored_integers("ITYPE", count),
                                               .INDEX = stored_integers("INDEX", count),
                                               .IINOD = stored_integers("IINOD", count),
                                               .IENOD = stored_integers("IENOD", count)},
                                              "Warning");
    if (nodes.empty()) return {};
    if (count == 4) return elements_in_trapezoid(nodes);
    // Three nodes need not define a plane, for instance when they lie on one line; then nothing is
    // selected.
    const auto plane = plane_through(nodes);
    if (plane) return elements_in_plane(*plane);
    tell(1, "Plane definition not unique; command aborted");
    return {};
}

/// The elements of a confirmed scope alone.
Elements within_scope(Elements elements) {
    // TAGSET narrows only the selections by plane, trapezoid and type in this way. Superelements,
    // groups, saved scopes and sets are taken whole.
    std::erase_if(elements, [](int e) { return !in_scope(current_mesh().element(e).record); });
    return elements;
}

/// Marks elements in the picture that the display shows.
void mark(const Elements& elements, bool include) {
    constexpr int cross = 5;
    constexpr int struck_out = 8;
    // The tags are already written at this point, so without a displayed model only the marks are
    // missing.
    if (!model_is_displayed()) return;
    BGNPIC(1);
    const ShownMesh shown(current_mesh());
    BGNTRN();
    IDEN();
    COTIND(7);
    for (const int e : elements) {
        if (!shown.in_picture(e)) continue;
        const MeshPoint middle = shown.middle(e);
        // MARKER takes no position of its own, so LINE3 has to go to the middle of the element
        // first.
        LINE3(middle[0], middle[1], middle[2], 0);
        MARKER(include ? cross : struck_out);
    }
    COTIND(1);
    ENDTRN();
    ENDPIC();
}

} // namespace

// An unknown keyword leaves through the error branch, with the state and the tags as they were and
// without the call of CALWIN.
void TAGSHO() {
    const auto word = stored_text<40>("SCOPE");
    const auto confirm = stored_text<40>("CONFIRM");
    if (word == "CLEAR") {
        scope_state() = -1;
        // CLEAR also sets the tags to 0. CONFIRM OFF leaves them alone, so the same scope can be
        // confirmed again later.
        DESETI(fields.tag.table(), fields.tag.number(), 0);
        MSGPUT("Current scope has been cancelled.");
        MSGPUT("Use DISPLAY MESH to re-display total model.");
    } else if (word == "CONFIRM" && (confirm == "DEFINED" || confirm == "COMPLEMENT" || confirm == "OFF")) {
        // DEFINED and COMPLEMENT become the very tag value that counts, which lets CREGRP compare
        // an element's tag with the state directly.
        scope_state() = confirm == "DEFINED" ? 1 : confirm == "COMPLEMENT" ? 0 : -1;
        MSGPUT("Scope definition has been confirmed.");
        MSGPUT("Use DISPLAY MESH to see the current scope.");
    } else {
        MSGPUT("Programming error detected in TAGSHO.");
        MSGPUT("Unknown keyword :" + (word == "CONFIRM" ? confirm : word).str());
        return MSGUSE(2);
    }
    MSGUSE(0);
    CALWIN(window_of_scope, scope_state());
}

void TAGSET() {
    const auto word = stored_text<40>("SCOPE");
    const auto selection = stored_text<40>("APPREM");
    const bool include = word == "INCLUDE";
    // New elements can be included only while no scope is confirmed; EXCLUDE works in every state.
    if (include && scope_state() != -1) {
        return tell_lines(
            1, {"Cannot INCLUDE more into a confirmed scope.", "Hint: use SCOPE ELEMENT CONFIRM OFF first."});
    }
    Elements elements;
    if (!include && word != "EXCLUDE") {
        return tell(2, "PROGRAM ERROR in TAGSET. Unknown keyword : " + word.str());
    } else if (selection == "SAVED") {
        elements = of_saved_scope();
    } else if (selection == "SUPERELEMENT" || selection == "GROUP") {
        elements = of_superelement(selection == "GROUP");
    } else if (selection == "NODE-PLANE" || selection == "TRAPEZOID") {
        elements = within_scope(between_nodes(selection == "TRAPEZOID" ? 4 : 3));
    } else if (selection == "TYPE") {
        const int type = stored_integer("IELTYP");
        // Type 100 stands for a family: it takes 100 itself and 101 to 163. Another type, such as
        // 24, takes only its equals.
        constexpr int family = 100, family_end = 163;
        elements = within_scope(elements_where([&](const Mesh::Element& e) {
            return e.type == type || (type == family && e.type > family && e.type <= family_end);
        }));
    } else if (selection == "SET") {
        elements = of_set(include);
    } else {
        return tell(2, "PROGRAM ERROR in TAGSET. Unknown keyword : " + selection.str());
    }
    // Where the complement is the scope, an element leaves it by being tagged.
    const int tag = include || scope_state() == 0 ? 1 : 0;
    // INCLUDE, which gets here only in state -1, writes 1, and so does EXCLUDE in state 0. EXCLUDE
    // in the other states writes 0.
    for (const int e : elements) fields.tag.put(current_mesh().element(e).record, tag);
    mark(elements, include);
}

void SAVSCP() {
    // The status can be dropped, as CREGRP gives a message wherever it sets -1.
    int ignored = 0;
    if (stored_text<40>("SCOPE") == "SAVE")
        CREGRP(stored_text<72>("SETNAM"), stored_text<72>("SETTXT"), scope_state(), ignored);
}

void CREGRP(TextIn name, TextIn text, int scope, int& status) {
    status = 0;
    const Text<8> key(name);
    // An existing group is not overwritten or extended; the check uses the shortened key, so two
    // long names with the same first 8 characters collide.
    if (fields.group.find(key) != -1) {
        tell(1, "Group name already exists : " + key.str());
        status = -1;
        return;
    }
    const Mesh& mesh = current_mesh();
    // One list for each superelement, in the order of the mesh, because a group record belongs to
    // a single superelement.
    std::vector<std::vector<int>> elements(mesh.superelements().size());
    // State -1 takes the whole model whatever the tags say; otherwise the tag must equal the
    // state.
    for (const Mesh::Element& e : mesh.elements())
        if (scope == -1 || fields.tag.integer(e.record) == scope)
            elements[static_cast<std::size_t>(e.superelement)].push_back(e.internal);
    // This also holds for a mesh without superelements. The test comes before the first record is
    // made, so an empty scope leaves nothing in the database.
    if (std::ranges::all_of(elements, &std::vector<int>::empty)) {
        tell(1, "The scope has no elements. Nothing was saved.");
        status = -1;
        return;
    }
    for (std::size_t s = 0; s < elements.size(); ++s) {
        if (elements[s].empty()) continue;
        int record = -1;
        // The record is made with room for its element list, whose length must be known by now;
        // the fields are put in only after that has succeeded.
        DSRECV(fields.group.table(), 1, std::array{static_cast<int>(elements[s].size())},
               std::array{fields.group_elements.number()}, record, status);
        if (status != 0) {
            status = -1;
            return tell(2, "The database has no room for the scope.");
        }
        fields.group.put(record, key);
        fields.group_superelement.put(record, std::array{mesh.superelements()[s].reference, 1});
        fields.group_text.put(record, text);
        fields.group_elements.put(record, elements[s]);
    }
}

} // namespace quav
