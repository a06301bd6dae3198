#pragma once
#include "database/directories.h"
#include "database/file.h"
#include "database/names.h"
#include "database/sets.h"
#include "graphics/drivers/drivers.h"
#include "model/newdatabase.h"
#include "model/settings/defaults.h"
#include "model/tables/fields.h"
#include "platform/testing.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"
#include "services/system/units.h"

#include <string>

namespace quav::testing {

/// A new database with all tables and the default settings, in a folder of its own, and the
/// messages that the program gives.
///
///     testing::ModelDatabase database;
///     SLCBCM("ALL", " ", "ON", status);
///     EXPECT_EQ(database.messages(), "ALL (   3 ) CM(s) selected ON\n");
///     EXPECT_EQ(NamedField("BCM.TAG").integer(record), 1);
class ModelDatabase {
public:
    /// @param checks  whose results its dictionary describes
    /// @param room    words that it may hold
    explicit ModelDatabase(std::span<const CheckResults> checks = {}, int room = most_words) {
        connect_unit(message_unit, "messages", UnitAccess::create, UnitForm::text);
        MESSAG(message_unit, 5, 2);
        TBRSET();
        enter_drivers();
        start();
        DSDBFO(unit, new_file, file, 1, status_);
        check("DSDBFO");
        check(fill_new_database(unit, checks, status_, room));
        messages();
    }
    ~ModelDatabase() {
        DSDBFS(unit, 3, status_);
        close_unit(message_unit);
    }
    ModelDatabase(const ModelDatabase&) = delete;
    ModelDatabase& operator=(const ModelDatabase&) = delete;

    /// Saves and closes the database and opens it as the next run does.
    void reopen() {
        DSDBFS(unit, 1, status_);
        check("DSDBFS");
        start();
        DSDBFO(unit, old_file, file, 1, status_);
        check("DSDBFO");
        DSDIRO(unit, 1, 56, 0, 51, "QUAVERTON", 0, 0, 0, status_);
        check("DSDIRO");
        DEGIDT(status_);
        check("DEGIDT");
        DMDEFT("RESTART");
        D1BDEF("RESTART");
        RSTTAG(status_);
    }

    /// What the user was told since the last call, a line for each message line.
    std::string messages() {
        flush_unit(message_unit);
        const std::string all = content(folder_.path() / "messages");
        std::string fresh = all.substr(read_);
        read_ = all.size();
        return fresh;
    }

private:
    static constexpr int unit = 9;
    static constexpr int message_unit = 70;
    static constexpr const char* file = "TEST.MOD";

    static void start() {
        int version, integer_bytes, real_bytes, double_bytes, longest_key, pages, page_words;
        DSPARQ(version, integer_bytes, real_bytes, double_bytes, longest_key, pages, page_words);
        DSINIT(1, integer_bytes, real_bytes, double_bytes, 3, 7, 8, 268435456);
    }
    void check(const char* step) const {
        if (status_ != 0) throw std::runtime_error(std::string("no test database: ") + step);
    }

    TemporaryFolder folder_;
    std::size_t read_ = 0;
    int status_ = 0;
};

} // namespace quav::testing
