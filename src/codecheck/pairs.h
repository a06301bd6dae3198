#pragma once
#include "codecheck/drivers.h"
#include "codecheck/results.h"

#include <atomic>
#include <thread>
#include <vector>

// The check of a capacity model under one resultcase: at every phase angle, of which one governs.

namespace quav {

struct CheckedResultcase {
    int record = 0;
    Text<8> name;
    bool complex = false; ///< its loads change with the phase angle
    LimitState limit_state;
};

/// A capacity model with its check, ready for the loads of any resultcase.
struct CheckedModel {
    CapacityModel model;
    Text<8> check_name;
    Check check; ///< empty: the code has none for the model, or the model's data allow none
    LoadReader loads;

    CheckedModel(const CapacityModel& model, TextIn code, const CheckOptions& options);
};

struct PairResult {
    std::optional<Finding> governing; ///< none: refused, or there was nothing to check
    float angle = 0;                  ///< at which it governs
    bool reduced = false;             ///< the section was reduced at some angle
};

struct Pair {
    const CheckedModel* model;
    const CheckedResultcase* resultcase;
    PhasedLoad loads;
    std::optional<PairResult> result; ///< none when the user ended the run before
};

/// Pairs that are checked on all cores while the database, which belongs to one thread, is at work for others.
class PairBatch {
public:
    std::vector<Pair> pairs;

    /// Begins to check the pairs; leave them alone until `finish`.
    void start(const CheckOptions& options);
    /// Helps with what is left and waits for the rest.
    void finish();

private:
    void work();

    const CheckOptions* options_ = nullptr;
    std::atomic<std::size_t> next_ = 0;
    std::vector<std::jthread> threads_;
};

/// Stores the result of a pair that has none yet, without its sort keys; false when the database has no room.
bool store_result(const Pair& pair, const ResultTable& table);

} // namespace quav
