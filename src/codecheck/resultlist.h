#pragma once
#include <span>
#include <vector>

// A check lists its results once, for its record and for the parameter dictionary:
//
//     struct PlateResults {
//         double UCmax, UClat;
//         static std::span<const NamedResult<PlateResults>> list();
//     };
//     std::span<const NamedResult<PlateResults>> PlateResults::list() {
//         using R = PlateResults;
//         static constexpr NamedResult<R> all[] = {{"UCmax", &R::UCmax}, {"UClat", &R::UClat}};
//         return all;
//     }

namespace quav {

/// A value of a check and its name in the parameter dictionary.
template <typename Results>
struct NamedResult {
    const char* name;
    decltype(Results::UCmax) Results::*value;
};

template <typename Results>
std::vector<const char*> result_names() {
    std::vector<const char*> names;
    for (const auto& result : Results::list()) names.push_back(result.name);
    return names;
}

} // namespace quav
