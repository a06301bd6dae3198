/*
 * Maps private pages that the system supplies zeroed on first touch, asks for huge ones, and
 * unmaps the whole piece at the end.
 */
#include "platform/reservedmemory.h"

#include <sys/mman.h>

namespace quav {

ReservedMemory::ReservedMemory(std::size_t bytes)
    : data_(mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0)),
      bytes_(bytes) {
    if (data_ == MAP_FAILED)
        data_ = nullptr;
    else
        madvise(data_, bytes, MADV_HUGEPAGE);
}

ReservedMemory::~ReservedMemory() {
    if (data_ != nullptr) munmap(data_, bytes_);
}

void ReservedMemory::give_back(std::size_t offset, std::size_t bytes) {
    // The part must begin on a page boundary, or madvise refuses and nothing is given back.
    madvise(static_cast<std::byte*>(data_) + offset, bytes, MADV_DONTNEED);
}

} // namespace quav
