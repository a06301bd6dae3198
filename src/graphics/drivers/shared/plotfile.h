#pragma once
#include <string>
#include <string_view>

namespace quav {

/// A plot file that the application has opened, written text by text. The application closes it; it then learns
/// whether everything has arrived.
class PlotFile {
public:
    explicit PlotFile(int descriptor) : descriptor_(descriptor) {}

    /// A line feed in the text ends the line, but never makes an empty one.
    void put(std::string_view text);
    /// Characters on the current line.
    int column() const { return column_; }
    /// Hands what is waiting to the system.
    void flush();
    /// Whether a write has failed: the file is not complete.
    bool failed() const;

private:
    int descriptor_;
    int column_ = 0;
    std::string waiting_;
};

} // namespace quav
