#pragma once
#include <string>
#include <string_view>

namespace quav {

/// A device's status: that its file is not complete, told once.
class PlotFileStatus {
public:
    int answer(bool failed);

private:
    bool told_ = false;
};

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
    /// A device's status: whether a write has failed.
    int status();

private:
    int descriptor_;
    int column_ = 0;
    PlotFileStatus status_;
    std::string waiting_;
};

/// When the file is made, as plot files tell it.
std::string date_and_time();

} // namespace quav
