#pragma once
#include "model/combinations.h"
#include "model/counts.h"

#include <vector>

namespace quav {

enum LoadStatus {
    load_stored = 0,
    load_exists = -1,
    load_missing = -3,
    load_not_created = -4,
    load_of_other_kind = -5,
    load_without_room = -6
};

/// What became of the loads that the user gave several models in a resultcase, and what the user should know of them.
class LoadOutcome {
public:
    explicit LoadOutcome(TextIn resultcase);

    /// Deletes the sums that contain the load as it was.
    void add_stored(const Text<16>& model);
    void add_failure(const Text<16>& model, LoadStatus status);
    void tell() const;

private:
    void tell_failures() const;

    Text<16> resultcase_;
    std::vector<ResultCase> resultcases_;
    std::vector<Text<8>> combinations_; ///< with the resultcase
    int stored_ = 0;
    Text<16> last_stored_;
    int deleted_ = 0;   ///< loads of the combinations
    NamedCount typed_;  ///< those that stay
    int failures_ = 0;
    LoadStatus status_ = load_stored; ///< of the last failure
    Text<16> last_failure_;
    Text<16> without_room_; ///< the model at which the database was full
};

} // namespace quav
