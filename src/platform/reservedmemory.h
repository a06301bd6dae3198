#pragma once
#include <cstddef>

namespace quav {

/// A large piece of zeroed memory that takes room only where it is written to.
class ReservedMemory {
public:
    /// `data` is nullptr when the system does not give so much.
    explicit ReservedMemory(std::size_t bytes);
    ~ReservedMemory();
    ReservedMemory(const ReservedMemory&) = delete;
    ReservedMemory& operator=(const ReservedMemory&) = delete;

    void* data() const { return data_; }
    /// Gives the room of a part back to the system; what the part then holds is not defined.
    void give_back(std::size_t offset, std::size_t bytes);

private:
    void* data_;
    std::size_t bytes_;
};

} // namespace quav
