#pragma once
#include "model/tables/dictionary.h"

#include <span>
#include <vector>

// A check lists its results once, in the order of its record; the parameter dictionary has names and texts from here:
//
//     struct PlateResults {
//         double UCmax, UClat;
//         static std::span<const NamedResult<PlateResults>> list();
//     };
//     std::span<const NamedResult<PlateResults>> PlateResults::list() {
//         using R = PlateResults;
//         static constexpr NamedResult<R> all[] = {
//             {"UCmax", &R::UCmax, "Maximum of all Unity Criterion factors"},
//             {"UClat", &R::UClat, "Unity Criterion for lateral pressure"},
//         };
//         return all;
//     }

namespace quav {

/// A value of a check, its name and what it means.
template <typename Results>
struct NamedResult {
    const char* name;
    decltype(Results::UCmax) Results::*value;
    const char* text; ///< the dictionary keeps 72 characters
};

template <typename Results>
std::vector<ResultText> result_texts() {
    std::vector<ResultText> texts;
    for (const auto& result : Results::list()) texts.push_back({result.name, result.text});
    return texts;
}

} // namespace quav
