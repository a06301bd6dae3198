#pragma once
#include "services/text/text.h"

#include <array>
#include <span>

// A capacity model and a resultcase together own one load record (table CML) and one result record (CCA, CCH or
// CCN). Both are found by the key RESULTCASE;MODEL of 24 characters.

namespace quav {

/// Composes and splits the pair key.
/// @param mode  3 key out of both names, 1 model name out of key and resultcase, 2 resultcase name out of the key
void CONCBR(int mode, TextByMode model, TextByMode resultcase, TextByMode key);

/// Finds the record of a pair in table "CML", "CCA", "CCH" or "CCN"; -1 when there is none. The longest names share
/// a key, so never look a pair up by the key alone: here the record's own model name decides.
void FNDPAR(TextIn table, TextIn model, TextIn resultcase, int& record);

/// The same, but makes the record when there is none: its key and model name are put, all else is empty.
/// @param reals, texts  lengths of a new result record's arrays; a load record has none
/// @param status        1 found, 0 created, -1 could not be created
void FOCPAR(TextIn table, TextIn model, TextIn resultcase, int reals, int texts, int& record, int& status);

/// Makes the record of a pair that has none yet, for callers that have just looked for it.
/// @param status  0 created, -1 could not be created
void add_pair(TextIn table, TextIn model, TextIn resultcase, int reals, int texts, int& record, int& status);

/// Places of the auxiliary load values.
enum Auxiliary : std::size_t {
    plat,  ///< lateral pressure
    Mbend, ///< the largest of the three moments
    pdfl,
    pbst,
    Mbend1, ///< bending moment at a member's first end; a positive one pulls its free edge
    Mbmid,
    Mbend2,
    lateral_Mbend1, ///< what the lateral pressure has in them
    lateral_Mbmid,
    lateral_Mbend2
};

/// The values of a load record. Reading them once serves all phase angles.
struct ModelLoads {
    struct Part {
        std::array<float, 5> reduced{}; ///< fx1, fx2, fy1, fy2, fxy
        std::array<float, 10> auxiliary{};
    };
    int kind = 0;                ///< 0 static, 1 complex, 2 both
    std::array<int, 10> flags{}; ///< 1 for an auxiliary value that is given
    Part fixed, real, imaginary;

    static ModelLoads read(int record);
    /// The values as they act at a phase angle in degrees; auxiliary ones that are not given are 0.
    Part at(float angle) const;
};

/// Load values of a CML record as they act at a phase angle.
/// @param angle            degrees
/// @param complex_flag     0 static, 1 complex, 2 both
/// @param reduced_count    values wanted, at most 5
/// @param auxiliary_count  values and flags wanted, at most 10; a value whose flag is not 1 is 0
void CMLVAL(int record, float angle, int& complex_flag, int reduced_count, int auxiliary_count, std::span<int> flags,
            std::span<float> reduced, std::span<float> auxiliary);

} // namespace quav
