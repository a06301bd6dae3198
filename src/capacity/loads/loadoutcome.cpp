/*
 * Gathers what became of one load in several models and reports it in one go. Each model goes to
 * add_stored or add_failure first; tell then writes the successes, the combined loads that were
 * deleted or stay, and the errors, in this order. A full database is kept apart from the other
 * failures, as it has a message of its own.
 */
#include "capacity/loads/loadoutcome.h"

#include "capacity/transfer/combination.h"
#include "model/tables/loadkey.h"
#include "services/output/messages.h"

#include <string>

namespace quav {
namespace {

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

// Members are initialised in the order of their declaration: resultcases_ must stay declared
// before combinations_, which is built from it.
LoadOutcome::LoadOutcome(TextIn resultcase)
    : resultcase_(resultcase), resultcases_(all_resultcases()),
      combinations_(combinations_with(resultcase, resultcases_)) {}

void LoadOutcome::add_stored(const Text<16>& model) {
    deleted_ += delete_computed_loads(model, combinations_); // they contain the load as it was
    // This must follow the deletion: a load still found under a combination is one that the
    // deletion left, thus a typed one.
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
    if (deleted_ > 0) {
        Note note = {std::to_string(deleted_) + " combined load(s) that contain it were deleted.",
                     "         CREATE LOAD-ON-CAPACITY-MODEL AUTOMATIC makes them anew."};
        const ResultCase* own = find_resultcase(resultcase_, resultcases_);
        if (own != nullptr && own->number > 0)
            note.emplace_back("         Select the combinations alone for it: else it replaces this load.");
        warn(note);
    }
    typed_.warn("load typed for a combination does not follow:", "loads typed for combinations do not follow:");
    // The member tell hides the free function of that name, hence the qualifier.
    if (!without_room_.blank())
        quav::tell(2, {"ERROR: The database is full. No load was stored for", without_room_, "and what follows it."});
    // With no model at all there is no failure either, but the user is still told: status_ is then
    // load_stored and the flag shown is 0.
    if (failures_ > 0 || (stored_ == 0 && without_room_.blank())) tell_failures();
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
