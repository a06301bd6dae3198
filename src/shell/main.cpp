#include "shell/startup.h"

int main(int argc, char** argv) {
    const auto count = static_cast<std::size_t>(argc);
    quav::run_program(std::span<char* const>(argv, count).subspan(count > 0 ? 1 : 0));
}
