#pragma once
#include "femodel/mesh.h"
#include "femodel/resultsfile.h"
#include "femodel/samples.h"
#include "model/testing.h"
#include "resultfile/pages/toolkit.h"

#include <string>

namespace quav::testing {

/// A new database into which models are read as by READ VQN-DIRECT-ACCESS.
///
///     testing::ReadModel database(sample_panel());
///     EXPECT_EQ(records_in("ELE"), 88);
class ReadModel : public ModelDatabase {
public:
    /// @param room  words that the database may hold
    explicit ReadModel(int room = most_words) : ModelDatabase({}, room) {
        int slots = 99;
        int status = 0;
        VQFTOL(6, -1, slots, std::array{11, 12}, 1, std::array{10}, status);
    }
    explicit ReadModel(const SampleModel& model) : ReadModel() { read(model); }
    ~ReadModel() {
        forget_current_mesh();
        bool available = false;
        VALVQN("SET", available);
    }

    /// @param mode  "OPEN" for the first file, "CHANGE" for another one
    void read(const SampleModel& model, const char* mode = "OPEN", const char* name = "MODEL") {
        model.save(std::string(name) + ".VQN");
        read(name, mode);
    }
    void read(const char* name, const char* mode = "OPEN") {
        int status = 0;
        TBRSET();
        XSPTXT("VQNPRE", " ", status);
        XSPTXT("VQNNAM", name, status);
        UTVQNF(mode);
    }
};

} // namespace quav::testing
