#pragma once
#include "model/settings/settings.h"
#include "services/text/text.h"

namespace quav {

/// A choice of DEFINE SORTING: a word, or a number when the word is "VALUE".
struct SortingChoice {
    Text<10> word;
    int integer = 0;
    float real = 0;

    explicit SortingChoice(TextIn setting) {
        int status = 0;
        MASOPL(Access::fetch, setting, word, integer, real, status);
    }
    bool is_number() const { return word == "VALUE"; }
};

} // namespace quav
