#include "services/system/blockfile.h"

#include "platform/not_built.h"

namespace quav {

BlockFile::BlockFile(BlockFile&&) noexcept {
    not_built("BlockFile");
}
BlockFile& BlockFile::operator=(BlockFile&&) noexcept {
    not_built("BlockFile");
}
BlockFile::~BlockFile() = default;
int BlockFile::open(std::string_view, Mode) {
    not_built("BlockFile");
}
int BlockFile::read(std::int64_t, std::span<std::byte>) const {
    not_built("BlockFile");
}
int BlockFile::write(std::int64_t, std::span<const std::byte>) {
    not_built("BlockFile");
}
int BlockFile::size(std::int64_t&) const {
    not_built("BlockFile");
}
int BlockFile::resize(std::int64_t) {
    not_built("BlockFile");
}
int BlockFile::sync() {
    not_built("BlockFile");
}
int BlockFile::close() {
    not_built("BlockFile");
}
int BlockFile::remove() {
    not_built("BlockFile");
}

} // namespace quav
