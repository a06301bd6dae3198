#pragma once
#include "platform/testing.h"
#include "resultfile/pages/toolkit.h"
#include "resultfile/records/opening.h"
#include "resultfile/testing.h"
#include "services/output/messages.h"
#include "services/output/pages.h"
#include "services/system/units.h"

#include <array>
#include <gtest/gtest.h>
#include <numeric>
#include <string>
#include <vector>

namespace quav::testing {

/// A folder to work in, and a results file library that has just been started.
class ResultsFileTest : public ::testing::Test {
protected:
    ResultsFileTest() {
        connect_unit(6, "screen", UnitAccess::unknown, UnitForm::text);
        INIPRT();
        MESSAG(6, 5, 5);
        start(2);
    }
    ~ResultsFileTest() override {
        close_results_file(1);
        close_results_file(2);
    }

    /// Starts the library anew, for so many files.
    static void start(int files) {
        for (int file = 1; file <= md_file_count(); ++file) close_results_file(file);
        std::vector<int> units(static_cast<std::size_t>(files));
        std::iota(units.begin(), units.end(), 13);
        SETRIN(true);
        int slots = 99;
        int error;
        VQFTOL(6, -1, slots, std::array{11, 12}, files, units, error);
        EXPECT_EQ(error, 0);
    }
    /// What was printed so far.
    static std::string screen() {
        flush_unit(6);
        return content("screen");
    }
    static int printed(const std::string& text) {
        int n = 0;
        const std::string all = screen();
        for (std::size_t at = all.find(text); at != std::string::npos; at = all.find(text, at + 1)) ++n;
        return n;
    }

    /// Opens a file of the folder; what OPEN73 answers.
    static std::string open(const std::string& name, int number = 1, const char* how = "READ") {
        Text<7> status = how;
        OPEN73(number, "", name, ".VQN", status);
        return status.str();
    }
    /// Selects a result set; the status.
    static int select(int reference) {
        int status;
        CSEL73(reference, status);
        return status;
    }

    TemporaryFolder folder_;
};

} // namespace quav::testing
