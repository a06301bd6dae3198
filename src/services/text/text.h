#pragma once
#include <algorithm>
#include <array>
#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Fixed-length texts. A text is a field of characters whose length travels with it: a shorter value is padded
// with blanks, a longer one is cut, and nothing is ever written beyond the field. Two texts are equal when they
// are equal after the shorter one is padded with blanks. Positions count from 1.

namespace quav {

template <std::size_t N>
class Text;
class TextOut;

/// Fills a field from the left: what is missing becomes blank, what is too much is cut. The value may be a part of
/// the field itself.
void fill_field(std::span<char> field, std::string_view value);

/// A text that is only read. Made from a literal, a string or any other text.
class TextIn {
public:
    constexpr TextIn() = default;
    constexpr TextIn(const char* text) : view_(text) {}
    constexpr TextIn(std::string_view text) : view_(text) {}
    TextIn(const std::string& text) : view_(text) {}
    template <std::size_t N>
    constexpr TextIn(const Text<N>& text);
    TextIn(const TextOut& text);

    constexpr int length() const { return static_cast<int>(view_.size()); }
    /// All characters, trailing blanks included.
    constexpr std::string_view view() const { return view_; }
    /// The characters up to the last one that is neither a blank nor a NUL.
    constexpr std::string_view trimmed() const {
        std::size_t n = view_.size();
        while (n > 0 && (view_[n - 1] == ' ' || view_[n - 1] == '\0')) --n;
        return view_.substr(0, n);
    }
    std::string str() const { return std::string(trimmed()); }
    constexpr bool blank() const { return trimmed().empty(); }
    /// The character at a position; a blank outside the text.
    constexpr char at(int position) const {
        return position >= 1 && position <= length() ? view_[static_cast<std::size_t>(position - 1)] : ' ';
    }
    /// Characters `first` to `last`, as far as the text has them.
    constexpr TextIn sub(int first, int last) const {
        first = std::max(first, 1);
        last = std::min(last, length());
        if (last < first) return {};
        return view_.substr(static_cast<std::size_t>(first - 1), static_cast<std::size_t>(last - first + 1));
    }

private:
    std::string_view view_;
};

constexpr bool operator==(TextIn a, TextIn b) {
    const std::string_view x = a.view();
    const std::string_view y = b.view();
    const std::size_t n = std::min(x.size(), y.size());
    constexpr auto blank = [](char c) { return c == ' '; };
    return x.substr(0, n) == y.substr(0, n) && std::all_of(x.begin() + n, x.end(), blank) &&
           std::all_of(y.begin() + n, y.end(), blank);
}

/// A text that is written: a reference to somebody's field. Assigning copies characters, never the reference.
class TextOut {
public:
    constexpr TextOut(char* begin, std::size_t length) : field_(begin, length) {}
    template <std::size_t N>
    constexpr TextOut(Text<N>& text);
    constexpr TextOut(const TextOut&) = default;

    const TextOut& operator=(TextIn value) const {
        fill_field(field_, value.view());
        return *this;
    }
    const TextOut& operator=(const TextOut& value) const { return *this = TextIn(value); }
    TextOut& operator=(const TextOut& value) {
        static_cast<const TextOut&>(*this) = TextIn(value);
        return *this;
    }

    int length() const { return static_cast<int>(field_.size()); }
    std::span<char> field() const { return field_; }
    std::string_view view() const { return {field_.data(), field_.size()}; }
    std::string_view trimmed() const { return TextIn(view()).trimmed(); }
    std::string str() const { return std::string(trimmed()); }
    bool blank() const { return trimmed().empty(); }
    char at(int position) const { return TextIn(view()).at(position); }
    /// Writes one character; a position outside the text changes nothing.
    void put(int position, char c) const {
        if (position >= 1 && position <= length()) field_[static_cast<std::size_t>(position - 1)] = c;
    }
    /// Characters `first` to `last` as a field of their own, as far as the text has them.
    TextOut sub(int first, int last) const {
        first = std::max(first, 1);
        last = std::min(last, length());
        if (last < first) return {field_.data(), 0};
        return {field_.data() + first - 1, static_cast<std::size_t>(last - first + 1)};
    }

private:
    std::span<char> field_;
};

/// A text variable of N characters, blank at first.
template <std::size_t N>
class Text {
public:
    constexpr Text() { field_.fill(' '); }
    template <typename T>
    requires std::is_convertible_v<const T&, TextIn>
    constexpr Text(const T& value) { assign(value); }
    constexpr Text(const Text&) = default;
    constexpr Text& operator=(const Text&) = default;
    template <typename T>
    requires std::is_convertible_v<const T&, TextIn>
    constexpr Text& operator=(const T& value) {
        assign(value);
        return *this;
    }

    static constexpr int length() { return static_cast<int>(N); }
    constexpr char* data() { return field_.data(); }
    constexpr std::string_view view() const { return {field_.data(), N}; }
    constexpr std::string_view trimmed() const { return TextIn(view()).trimmed(); }
    std::string str() const { return std::string(trimmed()); }
    constexpr bool blank() const { return trimmed().empty(); }
    constexpr char at(int position) const { return TextIn(view()).at(position); }
    void put(int position, char c) { TextOut(*this).put(position, c); }
    TextOut sub(int first, int last) { return TextOut(*this).sub(first, last); }
    constexpr TextIn sub(int first, int last) const { return TextIn(view()).sub(first, last); }

private:
    constexpr void assign(TextIn value) {
        if (!std::is_constant_evaluated()) return fill_field(field_, value.view());
        const std::size_t n = std::min(N, value.view().size());
        std::copy_n(value.view().begin(), n, field_.begin());
        std::fill(field_.begin() + n, field_.end(), ' ');
    }
    std::array<char, N> field_;
};

template <std::size_t N>
constexpr TextIn::TextIn(const Text<N>& text) : view_(text.view()) {}
inline TextIn::TextIn(const TextOut& text) : view_(text.view()) {}
template <std::size_t N>
constexpr TextOut::TextOut(Text<N>& text) : field_(text.data(), N) {}

/// Several texts of one length that are only read; `texts[i]` counts from 0.
class TextsIn {
public:
    TextsIn() = default;
    template <std::size_t N>
    TextsIn(std::span<const Text<N>> texts)
        : first_(reinterpret_cast<const char*>(texts.data())), count_(texts.size()), length_(N) {}
    template <std::size_t N>
    TextsIn(const std::vector<Text<N>>& texts) : TextsIn(std::span<const Text<N>>(texts)) {}
    template <std::size_t N, std::size_t M>
    TextsIn(const std::array<Text<N>, M>& texts) : TextsIn(std::span<const Text<N>>(texts)) {}
    template <std::size_t N, std::size_t M>
    TextsIn(const Text<N> (&texts)[M]) : TextsIn(std::span<const Text<N>>(texts)) {}
    TextsIn(const char* first, std::size_t count, std::size_t length) : first_(first), count_(count), length_(length) {}

    std::size_t size() const { return count_; }
    int length() const { return static_cast<int>(length_); }
    TextIn operator[](std::size_t i) const {
        if (i >= count_) return {};
        return std::string_view(first_ + i * length_, length_);
    }

private:
    const char* first_ = nullptr;
    std::size_t count_ = 0;
    std::size_t length_ = 0;
};

/// Several texts of one length that are written; `texts[i]` counts from 0, one beyond the last takes nothing.
class TextsOut {
public:
    TextsOut() = default;
    template <std::size_t N>
    TextsOut(std::span<Text<N>> texts)
        : first_(reinterpret_cast<char*>(texts.data())), count_(texts.size()), length_(N) {}
    template <std::size_t N>
    TextsOut(std::vector<Text<N>>& texts) : TextsOut(std::span<Text<N>>(texts)) {}
    template <std::size_t N, std::size_t M>
    TextsOut(std::array<Text<N>, M>& texts) : TextsOut(std::span<Text<N>>(texts)) {}
    template <std::size_t N, std::size_t M>
    TextsOut(Text<N> (&texts)[M]) : TextsOut(std::span<Text<N>>(texts)) {}
    template <std::size_t N>
    TextsOut(Text<N>& text) : TextsOut(std::span<Text<N>>(&text, 1)) {}

    std::size_t size() const { return count_; }
    int length() const { return static_cast<int>(length_); }
    TextOut operator[](std::size_t i) const {
        if (i >= count_) return {first_, 0};
        return {first_ + i * length_, length_};
    }
    operator TextsIn() const { return {first_, count_, length_}; }

private:
    char* first_ = nullptr;
    std::size_t count_ = 0;
    std::size_t length_ = 0;
};

/// A value that a mode word makes an input or an output. A caller that only hands a value in may pass a constant;
/// what is then set stays with the call.
template <typename T>
class ByMode {
public:
    ByMode(T& variable) : target_(&variable) {}
    ByMode(const T& value) : own_(value), target_(&own_) {}
    ByMode(T&& value) : own_(value), target_(&own_) {}
    ByMode(const ByMode&) = delete;
    ByMode& operator=(const ByMode&) = delete;

    const T& get() const { return *target_; }
    void set(const T& value) { *target_ = value; }
    T& ref() { return *target_; }

private:
    T own_{};
    T* target_;
};

/// The same for a text.
class TextByMode {
public:
    template <std::size_t N>
    TextByMode(Text<N>& text) : in_(text), out_(text) {}
    TextByMode(const TextOut& text) : in_(text), out_(text) {}
    template <typename T>
    requires(std::is_convertible_v<const T&, TextIn> && !std::is_same_v<T, TextOut>) TextByMode(const T& text)
        : in_(text), out_(nullptr, 0) {}

    TextIn get() const { return in_; }
    /// Nothing happens when the caller passed a constant.
    void set(TextIn value) const { out_ = value; }
    TextOut out() const { return out_; }

private:
    TextIn in_;
    TextOut out_;
};

} // namespace quav
