#pragma once
#include "database/pool.h"
#include "database/storage.h"

#include <memory>
#include <vector>

// What the database system has open.

namespace quav {

struct DatabaseSystem {
    int pool_pages = 512; ///< of records, that may stay in memory
    int work_unit = 0;
    int dump_unit = 0;
    std::vector<std::unique_ptr<DatabaseFile>> files;
    std::vector<std::unique_ptr<Directory>> directories{1}; ///< a place for each that can be open
};

DatabaseSystem& database_system();

/// The open file on a unit, nullptr if there is none.
DatabaseFile* database_file(int unit);

/// Saves a directory if it has changed. A failure is told to the user and returned.
int save_directory(Directory& directory);
/// Takes a directory out of memory, saved or not. None is then current if it was.
void close_directory(std::unique_ptr<Directory>& directory);

/// Closes all files as they were saved last, for a run that stops.
void release_databases();

} // namespace quav
