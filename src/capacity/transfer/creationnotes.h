#pragma once
#include "model/combinations.h"
#include "model/counts.h"

#include <map>
#include <span>
#include <string>
#include <vector>

namespace quav {

/// What became of a model's load in a combination.
struct CombinationResult {
    std::string model;
    bool made = false;
    std::vector<std::string> obstacles; ///< why it was not, though it should
    std::vector<Text<8>> untyped;       ///< what the sum lacks
};

/// Names selected combinations that take waves as they are at one phase angle, or in which static loads go up and down
/// with the waves.
Note note_of_missed_phases(std::span<const ResultCase> resultcases);

/// What there is to tell of the loads of many assemblies: once, when all are made, the most important last.
struct CreationNotes {
    Note about_file;                        ///< that cannot be read
    std::vector<std::string> unlocated;     ///< assemblies whose loads are typed
    std::vector<std::string> moved_corners; ///< assemblies that were made at other places
    std::vector<std::string> typed_members; ///< assemblies whose members are typed, though the mesh has some
    std::vector<std::string> plating_alone; ///< assemblies whose members are typed, and the mesh has none
    std::vector<std::string> on_next_deck;  ///< assemblies with members that end on it
    std::vector<std::string> too_coarse;    ///< assemblies with members that the pressure does not bend
    std::string coarse_members;             ///< those of the first of them, as commands take them: "DECKS*"
    ModelsByTopic made_by_hand;             ///< loads that others replaced, by resultcase
    std::vector<std::string> beside_mesh;   ///< assemblies that get no loads from stresses
    std::vector<std::string> of_other_file; ///< assemblies that get no loads

    /// @param results  of an assembly's models
    void add(const ResultCase& combination, TextIn assembly, std::span<const CombinationResult> results);
    void tell(std::span<const ResultCase> resultcases) const;

private:
    ModelsByTopic untyped_;                         ///< by the resultcase that a sum lacks
    std::map<std::string, ModelsByTopic> failures_; ///< for each reason, by combination
    int failed_ = 0;
    bool any_made_ = false;
};

} // namespace quav
