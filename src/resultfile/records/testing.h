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

namespace quav::testing {

/// A folder to work in, and a results file library that has just been started.
class ResultsFileTest : public ::testing::Test {
protected:
    ResultsFileTest() {
        connect_unit(6, "screen", UnitAccess::unknown, UnitForm::text);
        INIPRT();
        MESSAG(6, 5, 5);
        SETRIN(true);
        int slots = 99;
        int error;
        VQFTOL(6, -1, slots, std::array{11, 12}, 2, std::array{10, 13}, error);
        EXPECT_EQ(error, 0);
    }
    ~ResultsFileTest() override {
        close_results_file(1);
        close_results_file(2);
    }

    /// Opens a file of the folder for reading; what OPEN73 answers.
    static std::string open(const std::string& name, int number = 1) {
        Text<7> status = "READ";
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
