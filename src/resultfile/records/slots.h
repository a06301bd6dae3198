#pragma once
#include "resultfile/records/record.h"
#include "services/text/text.h"

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

namespace quav {

/// The first line of a record in a sequential file.
struct RecordHead {
    Text<8> name;
    std::array<double, 4> V{};
};

/// Where the reading of a sequential file stands.
struct SequentialState {
    std::optional<RecordHead> ahead; ///< a head that ended the record before it
    bool wide = false;               ///< numbers of 24 columns or 8 bytes
    int record_size = 0;             ///< values of an unformatted part of a record; 0: four
    ResultRecord last;               ///< the record delivered last
    std::vector<int> cuts;           ///< lengths to which it can be cut
    bool counted = false;            ///< the file gives its length
    int delivered = 0;               ///< values of it that the caller has
};

/// A results file that is open.
struct ResultFile {
    int file = 0;           ///< MD-file, or unit of a sequential file; 0: the slot is free
    Text<11> kind;          ///< "KELDOR", "FORMATTED", "UNFORMATTED"
    bool direct = false;    ///< one of the library's own files, with direct access: "KELDOR"
    int selected = -1;      ///< reference of the result set selected in it
    std::int64_t table = 0; ///< address of that set's block
    SequentialState stream;
};

/// The open results files, which of them is read and which is written, and how much the library tells.
struct ResultFiles {
    std::array<ResultFile, 10> slots;
    ResultFile* input = nullptr;
    ResultFile* output = nullptr;
    int debug = 0;

    /// MD-files that are read and written; 0: none, or a sequential file.
    int input_file() const { return reads_direct() ? input->file : 0; }
    int output_file() const { return output != nullptr && output->direct ? output->file : 0; }
    bool reads_direct() const { return input != nullptr && input->direct; }
    bool reads_sequential() const { return input != nullptr && !input->direct; }
};
extern ResultFiles result_files;

} // namespace quav
