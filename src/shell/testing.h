#pragma once
#include "platform/testing.h"
#include "services/system/units.h"
#include "shell/startup.h"

#include <cctype>
#include <fcntl.h>
#include <map>
#include <sstream>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace quav::testing {

/// Turns a child process into the program.
[[noreturn]] inline void become_program(std::vector<std::string> options) {
    close_units(); // those of the tests before
    std::vector<char*> arguments;
    for (std::string& option : options) arguments.push_back(option.data());
    quav::run_program(arguments);
}

/// Waits for a child process; -1 when it did not end by itself.
inline int exit_status(pid_t child) {
    int status = 0;
    waitpid(child, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

struct ProgramResult {
    int status;
    std::string screen;
};

/// Runs the whole program in the current folder, as its users do: options and typed lines in, exit status, screen and
/// files out.
inline ProgramResult run_program(const std::vector<std::string>& options, const std::string& typed) {
    write_file("typed", typed);
    const pid_t child = fork();
    if (child == 0) {
        const int screen = open("screen", O_WRONLY | O_CREAT | O_TRUNC, 0600);
        dup2(open("typed", O_RDONLY), STDIN_FILENO);
        dup2(screen, STDOUT_FILENO);
        dup2(screen, STDERR_FILENO);
        become_program(options);
    }
    const int status = exit_status(child);
    return {status, content("screen")};
}

/// Every UCmax of the printed summary, by part and resultcase: "DECKG1 SAG".
inline std::map<std::string, std::string> printed_usage_factors(const std::string& screen) {
    std::map<std::string, std::string> factors;
    std::istringstream lines(screen);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::vector<std::string> row;
        for (std::string word; words >> word;) row.push_back(word);
        if (!line.starts_with("OK-") && !line.starts_with("**-")) continue;
        // status, UCmax, perhaps a local-buckling status, resultcase, limit state, perhaps a phase, capacity model,
        // type
        const bool phase = std::isdigit(static_cast<unsigned char>(row[row.size() - 3][0])) != 0;
        factors[row[row.size() - 2] + " " + row[row.size() - (phase ? 5 : 4)]] = row[1];
    }
    return factors;
}

} // namespace quav::testing
