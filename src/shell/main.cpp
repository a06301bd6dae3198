/*
 * Runs the program on its arguments; when memory runs out, it tells the user and ends with exit
 * status 1.
 */
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "shell/startup.h"

#include <new>

int main(int argc, char** argv) {
    const auto count = static_cast<std::size_t>(argc);
    try {
        // Skips the program's own name, unless argc is 0 and there is none to skip.
        quav::run_program(std::span<char* const>(argv, count).subspan(count > 0 ? 1 : 0));
    } catch (const std::bad_alloc&) {
        quav::tell(2, "There is too little memory. All finished commands are saved.");
        quav::EXITST(1);
    }
}
