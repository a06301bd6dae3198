// Keeping the records of a large model: 100,000 of them, each with two keys among its ten fields, made in the order of
// their keys and saved; then found by key, read, and walked in key order; and more made one by one, each saved as after
// a user's command. SQLite does the same work with the same data, with prepared statements and one transaction a save.

#include "database/directories.h"
#include "database/fields.h"
#include "database/file.h"
#include "database/keys.h"
#include "database/records.h"
#include "platform/testing.h"

#include <benchmark/benchmark.h>
#include <sqlite3.h>

#include <algorithm>
#include <numeric>
#include <random>
#include <string>
#include <vector>

namespace {

using namespace quav;

constexpr int model_size = 100000;

std::string name_of(int i) {
    const std::string digits = std::to_string(i);
    // Always 16 characters, the length given to both databases: 42 becomes CMA1.PLT00000042. The
    // zeros make the order of the names that of the numbers. The number may have at most eight
    // digits, or the count of zeros would wrap round.
    return "CMA1.PLT" + std::string(8 - digits.size(), '0') + digits;
}

// Ends the program at a failed step, so that no time is reported for work that was not done.
void require(bool done) {
    if (!done) std::abort();
}

/// The numbers of all records, in the order of their keys or in none.
std::vector<int> numbers(bool shuffled) {
    std::vector<int> all(model_size);
    std::iota(all.begin(), all.end(), 1);
    // The fixed seed gives the same disorder in each call, so both databases are asked for the
    // same keys in the same sequence.
    if (shuffled) std::shuffle(all.begin(), all.end(), std::mt19937(1));
    return all;
}
// Follows numbers() item by item, so a search by name visits the records in the same sequence as
// one by number.
std::vector<std::string> names(bool shuffled) {
    std::vector<std::string> all;
    for (const int i : numbers(shuffled)) all.push_back(name_of(i));
    return all;
}

// Our own database with one table. It offers create and save just as Sqlite does, which lets the
// templates below take either. Its methods can be const because they change the file and not the
// members, which are only handles.
class OwnDatabase {
public:
    OwnDatabase() {
        int status = 0;
        DSINIT(1, 4, 4, 8, 3, 7, 8, 268435456);
        DSDBFO(9, new_file, "OWN.MOD", 1, status);
        require(status == 0);
        DSDIRO(9, 1, 55, 0, 51, "MODEL", 96, 288, 268435456, status);
        require(status == 0);
        // The table comes first, since the fields defined below belong to it.
        DSTAB(table, "BCM", table_cleared, "");
        // Stores the handle of the new field in the member passed by reference. Only the two key
        // kinds get the numbers 0 and 100; other fields get JNONE there, and a length is given
        // only for texts.
        const auto define = [](int& field, const char* its_name, int kind, int characters) {
            const bool key = kind == kind::integer_key || kind == kind::text_key;
            DSFLD(field, its_name, kind, key ? 0 : JNONE, key ? 100 : JNONE, JNONE, characters, "");
        };
        define(number, "BCM.NUMBER", kind::integer_key, JNONE);
        define(name, "BCM.NAME", kind::text_key, 16);
        define(type, "BCM.TYPE", kind::integer, JNONE);
        define(tag, "BCM.TAG", kind::integer, JNONE);
        define(material, "BCM.MATERIAL", kind::integer, JNONE);
        define(thickness, "BCM.THICKNESS", kind::real, JNONE);
        define(length, "BCM.LENGTH", kind::real, JNONE);
        define(width, "BCM.WIDTH", kind::real, JNONE);
        define(pressure, "BCM.PRESSURE", kind::dble, JNONE);
        define(text, "BCM.TEXT", kind::text, 24);
    }
    ~OwnDatabase() {
        int ignored = 0;
        DSDBFS(9, 5, ignored);
    }

    // Makes the records first to last, both included, in ascending order of both keys. The other
    // fields follow from the number: record 7 gets type 2, tag 14, material 0 and pressure 3.5.
    // Sqlite::create must store the same values, or the comparison is no longer fair.
    void create(int first, int last) const {
        int record = 0, status = 0;
        for (int i = first; i <= last; ++i) {
            // Gives the number of the new record, which the calls after it need to fill in the
            // fields.
            DSRECN(table, record, status);
            DSXI4(JPUT, table, record, number, i, type, i % 5, tag, 2 * i, material, i % 7);
            DSXR3(JPUT, table, record, thickness, 0.02F, length, 3.0F, width, 0.7F);
            DSXD(JPUT, table, record, pressure, 0.5 * i);
            DSXC2(JPUT, table, record, name, name_of(i), 16, text, "Bottom plating", 14);
        }
    }
    void save() const {
        int status = 0;
        DSSAVE(status);
        require(status == 0);
    }

    // Handles of the table and its fields, set by the constructor; every later call names its
    // field by one of them.
    int table = 0, number = 0, name = 0, type = 0, tag = 0, material = 0, thickness = 0, length = 0, width = 0,
        pressure = 0, text = 0;
};

// The same table in SQLite, with an index for each of the two keys. create begins a transaction
// and leaves it open for save to commit, so the two must be called in turn: a second create before
// save would fail at BEGIN.
class Sqlite {
public:
    Sqlite() {
        // Databases made one after the other in the same folder share this name; a file left by
        // the one before already has the table, and CREATE TABLE would fail.
        std::remove("peer.db");
        require(sqlite3_open("peer.db", &database_) == SQLITE_OK);
        // A negative cache_size counts KiB, not pages, so this is 32 MiB.
        run("PRAGMA cache_size = -32768"); // as many bytes of pages as our own database may keep
        run("CREATE TABLE bcm (number INTEGER, name TEXT, type INTEGER, tag INTEGER, material INTEGER, thickness REAL,"
            " length REAL, width REAL, pressure REAL, text TEXT)");
        // Both indexes exist before the first record, so each insertion pays for keeping them up
        // to date, rather than one cheaper build at the end.
        run("CREATE INDEX by_number ON bcm (number)");
        run("CREATE INDEX by_name ON bcm (name)");
    }
    // The reading benchmarks leave their transaction open. Closing rolls it back, which loses
    // nothing, as they change no data.
    ~Sqlite() { sqlite3_close_v2(database_); }

    void run(const char* sql) const { require(sqlite3_exec(database_, sql, nullptr, nullptr, nullptr) == SQLITE_OK); }
    // The caller owns the statement and must finalize it.
    sqlite3_stmt* prepare(const char* sql) const {
        sqlite3_stmt* statement = nullptr;
        require(sqlite3_prepare_v2(database_, sql, -1, &statement, nullptr) == SQLITE_OK);
        return statement;
    }
    void create(int first, int last) const {
        // One transaction around all insertions; without it SQLite would commit each one by
        // itself, and the time would be that of the commits.
        begin();
        sqlite3_stmt* const insert = prepare("INSERT INTO bcm VALUES (?,?,?,?,?,?,?,?,?,?)");
        for (int i = first; i <= last; ++i) {
            const std::string name = name_of(i);
            sqlite3_bind_int(insert, 1, i);
            // SQLITE_STATIC makes no copy, so the name must live until the step is done. It does,
            // to the end of this pass, and the next pass binds a new one before stepping again.
            sqlite3_bind_text(insert, 2, name.data(), 16, SQLITE_STATIC);
            sqlite3_bind_int(insert, 3, i % 5);
            sqlite3_bind_int(insert, 4, 2 * i);
            sqlite3_bind_int(insert, 5, i % 7);
            sqlite3_bind_double(insert, 6, 0.02);
            sqlite3_bind_double(insert, 7, 3.0);
            sqlite3_bind_double(insert, 8, 0.7);
            sqlite3_bind_double(insert, 9, 0.5 * i);
            sqlite3_bind_text(insert, 10, "Bottom plating", 14, SQLITE_STATIC);
            require(sqlite3_step(insert) == SQLITE_DONE);
            // A statement that has been stepped takes no new values until it is reset.
            sqlite3_reset(insert);
        }
        sqlite3_finalize(insert);
    }
    // Needs the transaction begun by create; a COMMIT without one is an error.
    void save() const { run("COMMIT"); }
    void begin() const { run("BEGIN"); }

private:
    sqlite3* database_ = nullptr;
};

template <typename Database>
void create_and_save(benchmark::State& state) {
    const testing::TemporaryFolder folder;
    for (auto _ : state) {
        state.PauseTiming();
        {
            // Made and closed while the clock stands; only creating the records and saving them is
            // timed. The block ends before the clock resumes, so that closing stays outside.
            const Database database;
            state.ResumeTiming();
            database.create(1, model_size);
            database.save();
            state.PauseTiming();
        }
        state.ResumeTiming();
    }
}

/// A database with the whole model in it.
template <typename Database>
struct Filled {
    Filled() {
        database.create(1, model_size);
        database.save();
    }
    // Stands before the database because members are made in this order and destroyed in the
    // reverse one: the folder is there first and goes only after the database is closed.
    testing::TemporaryFolder folder;
    Database database;
};

template <typename Database>
void create_one_and_save(benchmark::State& state) {
    const Filled<Database> filled;
    // Each pass adds the next number, beginning with 100001, so no key comes twice and each new
    // one belongs at the end of the order.
    int i = model_size;
    for (auto _ : state) {
        ++i;
        filled.database.create(i, i);
        filled.database.save();
    }
}

void find_by_number(benchmark::State& state) {
    const Filled<OwnDatabase> filled;
    const OwnDatabase& own = filled.database;
    // The argument 0 or 1 becomes the flag for shuffling. The list is made before the loop, so its
    // cost is not in the times.
    const std::vector<int> wanted = numbers(state.range(0));
    for (auto _ : state) {
        for (const int i : wanted) {
            int position = 0, record = 0;
            DSFNDI(own.table, own.number, i, position, record);
            benchmark::DoNotOptimize(record);
        }
    }
    state.SetItemsProcessed(state.iterations() * model_size);
}
void find_by_name(benchmark::State& state) {
    const Filled<OwnDatabase> filled;
    const OwnDatabase& own = filled.database;
    const std::vector<std::string> wanted = names(state.range(0));
    for (auto _ : state) {
        for (const std::string& name : wanted) {
            int position = 0, record = 0;
            DSFNDC(own.table, own.name, name, position, record);
            benchmark::DoNotOptimize(record);
        }
    }
    state.SetItemsProcessed(state.iterations() * model_size);
}
void fetch(benchmark::State& state) {
    const Filled<OwnDatabase> filled;
    const OwnDatabase& own = filled.database;
    std::vector<int> records;
    for (const int i : numbers(state.range(0))) {
        int position = 0;
        // emplace_back returns a reference to the new element, which the search fills in. Finding
        // the records beforehand leaves only the reading of them to be timed.
        DSFNDI(own.table, own.number, i, position, records.emplace_back());
    }
    for (auto _ : state) {
        for (const int record : records) {
            int tag = 0, n = 0;
            float thickness = 0;
            Text<24> text;
            // Three wanted fields in one call, like the three columns of the peer's SELECT. What
            // arrives in n is not used.
            DSXI2RC(JGET, own.table, record, own.tag, tag, JNONE, n, own.thickness, thickness, own.text, text, n);
            benchmark::DoNotOptimize(tag);
            benchmark::DoNotOptimize(thickness);
            benchmark::DoNotOptimize(text);
        }
    }
    state.SetItemsProcessed(state.iterations() * model_size);
}
void fetch_one_integer(benchmark::State& state) {
    const Filled<OwnDatabase> filled;
    const OwnDatabase& own = filled.database;
    int position = 0, record = 0;
    // Searched once, before the loop: each pass reads the same field of the same record, so the
    // time is close to the bare cost of a call.
    DSFNDI(own.table, own.number, 4711, position, record);
    for (auto _ : state) {
        int tag = 0;
        DSXI(JGET, own.table, record, own.tag, tag);
        benchmark::DoNotOptimize(tag);
    }
}
void walk(benchmark::State& state) {
    const Filled<OwnDatabase> filled;
    const OwnDatabase& own = filled.database;
    for (auto _ : state) {
        for (int i = 1; i <= model_size; ++i) {
            int record = 0, tag = 0;
            // Asks for the record at place i in the order of the names, counted from 1; the tag is
            // then read from that record.
            DSADIX(own.table, own.name, JNONE, i, record);
            DSXI(JGET, own.table, record, own.tag, tag);
            benchmark::DoNotOptimize(tag);
        }
    }
    state.SetItemsProcessed(state.iterations() * model_size);
}

void peer_find_by_number(benchmark::State& state) {
    const Filled<Sqlite> filled;
    // Keeps one transaction open over all searches. Otherwise each SELECT would begin and end a
    // reading transaction of its own, with the locking of the file that goes with it.
    filled.database.begin();
    sqlite3_stmt* const select = filled.database.prepare("SELECT rowid FROM bcm WHERE number = ?");
    const std::vector<int> wanted = numbers(state.range(0));
    for (auto _ : state) {
        for (const int i : wanted) {
            sqlite3_bind_int(select, 1, i);
            // Every wanted number exists, so anything but a row is a failure.
            require(sqlite3_step(select) == SQLITE_ROW);
            benchmark::DoNotOptimize(sqlite3_column_int(select, 0));
            sqlite3_reset(select);
        }
    }
    sqlite3_finalize(select);
    state.SetItemsProcessed(state.iterations() * model_size);
}
void peer_find_by_name(benchmark::State& state) {
    const Filled<Sqlite> filled;
    filled.database.begin();
    const std::vector<std::string> wanted = names(state.range(0));
    sqlite3_stmt* const select = filled.database.prepare("SELECT rowid FROM bcm WHERE name = ?");
    for (auto _ : state) {
        for (const std::string& name : wanted) {
            // Not copied, but the text belongs to the list, which outlives the loop.
            sqlite3_bind_text(select, 1, name.data(), 16, SQLITE_STATIC);
            require(sqlite3_step(select) == SQLITE_ROW);
            benchmark::DoNotOptimize(sqlite3_column_int(select, 0));
            sqlite3_reset(select);
        }
    }
    sqlite3_finalize(select);
    state.SetItemsProcessed(state.iterations() * model_size);
}
void peer_fetch(benchmark::State& state) {
    const Filled<Sqlite> filled;
    filled.database.begin();
    sqlite3_stmt* const select = filled.database.prepare("SELECT tag, thickness, text FROM bcm WHERE rowid = ?");
    // The numbers serve as rowids: SQLite counts from 1 in an empty table and goes up by one with
    // each insertion, and the records were inserted in the order of their numbers.
    const std::vector<int> wanted = numbers(state.range(0));
    for (auto _ : state) {
        for (const int i : wanted) {
            sqlite3_bind_int(select, 1, i);
            require(sqlite3_step(select) == SQLITE_ROW);
            benchmark::DoNotOptimize(sqlite3_column_int(select, 0));
            benchmark::DoNotOptimize(sqlite3_column_double(select, 1));
            benchmark::DoNotOptimize(sqlite3_column_text(select, 2));
            sqlite3_reset(select);
        }
    }
    sqlite3_finalize(select);
    state.SetItemsProcessed(state.iterations() * model_size);
}
void peer_walk(benchmark::State& state) {
    const Filled<Sqlite> filled;
    filled.database.begin();
    sqlite3_stmt* const select = filled.database.prepare("SELECT tag FROM bcm ORDER BY name");
    for (auto _ : state) {
        while (sqlite3_step(select) == SQLITE_ROW) benchmark::DoNotOptimize(sqlite3_column_int(select, 0));
        // Sets the finished query back to its first row for the next pass.
        sqlite3_reset(select);
    }
    sqlite3_finalize(select);
    state.SetItemsProcessed(state.iterations() * model_size);
}

// Runs a benchmark twice: with 0 the keys come in their order, with 1 shuffled, which shows what
// is gained when neighbouring searches touch the same pages.
void in_both_orders(benchmark::internal::Benchmark* benchmark) {
    benchmark->ArgName("shuffled")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
}

// Real time, because a save waits for the disk, and processor time would leave that out.
BENCHMARK(create_and_save<OwnDatabase>)->Unit(benchmark::kMillisecond)->Iterations(5)->UseRealTime();
BENCHMARK(create_and_save<Sqlite>)->Unit(benchmark::kMillisecond)->Iterations(5)->UseRealTime();
BENCHMARK(create_one_and_save<OwnDatabase>)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(create_one_and_save<Sqlite>)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(find_by_number)->Apply(in_both_orders);
BENCHMARK(peer_find_by_number)->Apply(in_both_orders);
BENCHMARK(find_by_name)->Apply(in_both_orders);
BENCHMARK(peer_find_by_name)->Apply(in_both_orders);
BENCHMARK(fetch)->Apply(in_both_orders);
BENCHMARK(peer_fetch)->Apply(in_both_orders);
BENCHMARK(fetch_one_integer);
BENCHMARK(walk)->Unit(benchmark::kMillisecond);
BENCHMARK(peer_walk)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
