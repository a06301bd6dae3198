#include "capacity/loads/loadoutcome.h"

#include "capacity/transfer/combination.h"
#include "model/tables/loadkey.h"
#include "services/output/messages.h"

#include <algorithm>
#include <string>

namespace quav {
namespace {

/// Whether all that a model has of a load is 0.
bool is_zero(const ModelLoad& load, const std::vector<LoadComponent>& own) {
    return std::ranges::none_of(own, [&](LoadComponent c) { return load.acts(c); });
}

/// Begins a message: "CM load values stored for 3 Basic Capacity Models"; the name in place of a single one.
void tell_count(TextIn text, int count, TextIn last) {
    MSGPUT(text);
    if (count == 1) {
        MSGAPP(1, last);
    } else {
        MSGAIN(1, count);
        MSGAPP(1, "Basic Capacity Models");
    }
}

} // namespace

LoadOutcome::LoadOutcome(TextIn resultcase)
    : resultcase_(resultcase), resultcases_(all_resultcases()),
      combinations_(combinations_with(resultcase, resultcases_)) {}

void LoadOutcome::add_stored(const Text<16>& model, TextIn type, bool is_new, bool concerned, bool pressed) {
    int record = -1;
    FNDPAR("CML", model, resultcase_, record);
    const ModelLoad load = ModelLoad::read_values(record);
    const std::vector<LoadComponent> own = typed_components(type);
    // A pressure on all parts is none on a whole panel, which is right unless nothing else loads it.
    if (is_new && is_zero(load, own) && (concerned || !has_other_load(model))) zeros_.add(model.str());
    if (load.acts_at_one_edge(type)) ++one_sided_;
    if (pressed && !load.is_typed() && is_member(model_type(type)) && load.acts(plat) &&
        std::ranges::none_of(load.unplaced(), &Unplaced::is_pressure))
        unbent_.add(model.str());
    deleted_ += delete_computed_loads(model, combinations_); // they contain the load as it was
    for (const Text<8>& combination : combinations_)
        if (has_pair("CML", model, combination)) typed_.add(model.str() + " under " + combination.str());
    ++stored_;
    last_stored_ = model;
}

void LoadOutcome::add_failure(const Text<16>& model, LoadStatus status) {
    if (status == load_without_room) {
        without_room_ = model;
        return;
    }
    ++failures_;
    status_ = status;
    last_failure_ = model;
}

void LoadOutcome::tell() const {
    if (stored_ > 0) {
        tell_count("CM load values stored for", stored_, last_stored_);
        MSGUSE(0);
    }
    zeros_.warn("of these loads is 0:", "of these loads are 0:");
    if (one_sided_ > 0)
        tell_lines(1,
                   {"WARNING: At one of two edges the force is 0 in " + std::to_string(one_sided_) + " of these loads.",
                    both_edges_have_forces});
    unbent_.warn("of these members is not bent by its pressure.", "of these members are not bent by their pressure.",
                 {"The moments of the analysis stand in its place. Type the pressure in a",
                  "resultcase of its own, and combine both:"});
    if (deleted_ > 0) {
        Note note = {std::to_string(deleted_) + " combined load(s) that contain it were deleted.",
                     "         CREATE LOAD-ON-CAPACITY-MODEL AUTOMATIC makes them anew."};
        const ResultCase* own = find_resultcase(resultcase_, resultcases_);
        if (own != nullptr && own->number > 0)
            note.emplace_back("         Select the combinations alone for it: else it replaces this load.");
        warn(note);
    }
    typed_.warn("load typed for a combination does not follow:", "loads typed for combinations do not follow:");
    if (!without_room_.blank())
        quav::tell(2, {"ERROR: The database is full. No load was stored for", without_room_, "and what follows it."});
    if (failures_ > 0 || (stored_ == 0 && without_room_.blank())) tell_failures();
}

bool LoadOutcome::has_other_load(TextIn model) const {
    return std::ranges::any_of(resultcases_, [&](const ResultCase& other) {
        return other.name != resultcase_ && has_pair("CML", model, other.name);
    });
}

void LoadOutcome::tell_failures() const {
    if (stored_ == 0)
        MSGPUT("CM load values could not be stored");
    else
        tell_count("CM load values could not be stored for", failures_, last_failure_);
    MSGPUT("Error flag : $$$$$");
    MSGFIN(status_);
    if (status_ == load_exists) MSGPUT("There is a load already. CHANGE LOAD-ON-CAPACITY-MODEL alters it.");
    if (status_ == load_missing) MSGPUT("There is no load yet. CREATE LOAD-ON-CAPACITY-MODEL makes one.");
    MSGUSE(2);
}

} // namespace quav
