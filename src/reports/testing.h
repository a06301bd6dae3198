#pragma once
#include "codecheck/testing.h"
#include "reports/printer/printer.h"
#include "reports/printfile.h"
#include "services/store/parameters.h"

#include <cctype>
#include <initializer_list>
#include <string>

namespace quav::testing {

inline constexpr int print_file_unit = 13;

/// Sends reports to the print file "TEST.LIS". Returns the number of its device.
inline int set_up_printer() {
    int device = 0;
    int status = 0;
    set_up_printing("", "TEST");
    PTSDEV("PPFILE", device, status);
    return device;
}

/// A model database whose reports go to a print file.
///
///     PrintedDatabase database;
///     int plate = new_record("BCM.NAME", "P1");
///     put_reals(plate, "BCM.PAN", {3.2F, 0.7F, 0.015F});
///     XSPTXT("CMNAM", "ALL", status);
///     UTPRNT("CM");
///     EXPECT_EQ(database.pages(), ...);
class PrintedDatabase : public CheckDatabase {
public:
    enum Width { portrait = 79, landscape = 131 };

    explicit PrintedDatabase(Width width = portrait) : device_(set_up_printer()) {
        int status = 0;
        turn(width);
        PTSDEV("PPFILE", device_, status);
    }
    ~PrintedDatabase() {
        int status = 0;
        PTCLOS(true, 0, status);
        PTINIT(8, status);
    }

    void turn(Width width) {
        int status = 0;
        PTDSIZ(device_, 0, width, status);
    }

    /// What was printed since the last call, without the column for carriage control. The lines that name the program
    /// and the time are left out; each page begins with "=".
    std::string pages() {
        flush_unit(print_file_unit);
        const std::string all = content("TEST.LIS");
        std::size_t begin = printed_ == 0 ? all.find('\f') : printed_;
        printed_ = all.size();
        std::string pages;
        while (begin < all.size()) {
            const std::size_t end = all.find('\n', begin);
            const std::string line = all.substr(begin, end - begin);
            begin = end + 1;
            if (line == "\f")
                pages += "=\n";
            else if (line.find(" PROGRAM: MIRTO ") == std::string::npos)
                pages += line.substr(std::min<std::size_t>(line.size(), 1)) + "\n";
        }
        return pages;
    }

private:
    int device_;
    std::size_t printed_ = 0;
};

inline int new_record(const char* name_field, TextIn name) {
    NamedField field(name_field);
    int record = -1;
    int status = 0;
    DENREC(field.table(), record, status);
    if (status != 0) throw std::runtime_error(std::string("no new record: ") + name_field);
    field.put(record, name);
    return record;
}

inline void put_reals(int record, const char* field, std::initializer_list<float> values) {
    NamedField(field).put(record, std::span<const float>(values.begin(), values.size()));
}

} // namespace quav::testing
