#pragma once
#include <string>
#include <string_view>

namespace quav {

/// A plot file that the application has opened, written text by text. The application closes it; it then learns
/// whether everything has arrived.
class PlotFile {
public:
    explicit PlotFile(int descriptor) : descriptor_(descriptor) {}

    void put(std::string_view text);
    /// The same, but a line feed never makes an empty line.
    void put_lines(std::string_view text);
    /// Characters on the current line.
    int column() const { return column_; }
    /// Hands what is waiting to the system.
    void flush();
    /// A device's status: that a write has failed, told once.
    int status();

private:
    int descriptor_;
    int column_ = 0;
    bool failure_told_ = false;
    std::string waiting_;
};

/// When the file is made, as plot files tell it.
std::string date_and_time();

} // namespace quav
