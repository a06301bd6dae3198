#pragma once
#include "services/text/text.h"

#include <array>
#include <cstdint>

namespace quav {

/// A results file that is open.
struct ResultFile {
    int file = 0;           ///< MD-file, or unit of a sequential file; 0: the slot is free
    Text<11> kind;          ///< "KELDOR", "FORMATTED", "UNFORMATTED"
    bool direct = false;    ///< one of the library's own files, with direct access: "KELDOR"
    int selected = -1;      ///< reference of the result set selected in it
    std::int64_t table = 0; ///< address of that set's block
};

/// The open results files, which of them is read and which is written, and how much the library tells.
struct ResultFiles {
    std::array<ResultFile, 10> slots;
    ResultFile* input = nullptr;
    ResultFile* output = nullptr;
    int debug = 0;

    int input_file() const { return input != nullptr ? input->file : 0; }
    int output_file() const { return output != nullptr ? output->file : 0; }
    bool reads_direct() const { return input != nullptr && input->direct; }
};
extern ResultFiles result_files;

} // namespace quav
