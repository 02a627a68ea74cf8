#pragma once
// Text formatting with numbered placeholders, "{0:0.##} of {1}", always in the invariant culture. Localised texts,
// tables, log lines and errors all use this format.

namespace Engine {

struct DateTime;
struct TimeSpan;

// One type-erased argument, so that the formatter is compiled only once.
class FormatArg {
public:
    FormatArg(bool value) : kind(Bool), integer(value) {}
    FormatArg(char value) : kind(Char), integer(value) {}
    template<std::integral T> FormatArg(T value)
        : kind(std::is_signed_v<T> ? Signed : Unsigned), integer(static_cast<int64_t>(value)) {}
    FormatArg(float value) : kind(Single), real(value) {}
    FormatArg(double value) : kind(Double), real(value) {}
    FormatArg(std::string_view value) : kind(Text), text(value) {}
    FormatArg(const std::string& value) : kind(Text), text(value) {}
    FormatArg(const char* value) : kind(Text), text(value ? std::string_view(value) : std::string_view()) {}
    FormatArg(const DateTime& value) : kind(Date), pointer(&value) {}
    FormatArg(const TimeSpan& value) : kind(Span), pointer(&value) {}
    template<class T>
    requires std::is_enum_v<T> FormatArg(T value) : FormatArg(static_cast<std::underlying_type_t<T>>(value)) {}
    template<class T>
    requires(std::is_class_v<T>&& std::is_convertible_v<const T&, std::string_view>) FormatArg(const T& value)
        : kind(Text), text(value) {}

    enum Kind : uint8_t { Bool, Char, Signed, Unsigned, Single, Double, Text, Date, Span } kind;
    union {
        int64_t integer;
        double real;
        std::string_view text;
        const void* pointer;
    };
};

// Placeholders are "{index}", "{index,width}" and "{index:pattern}"; "{{" and "}}" are braces. An invalid format string
// is returned unchanged: a typing mistake in a table must not stop the game.
std::string FormatArgs(std::string_view format, std::span<const FormatArg> args);

template<class... Args> std::string Format(std::string_view format, const Args&... args) {
    if constexpr (sizeof...(Args) == 0) {
        return FormatArgs(format, {});
    } else {
        const FormatArg list[] = {FormatArg(args)...};
        return FormatArgs(format, list);
    }
}

// Formats one value by a pattern: "F1", "P1", "C", "N0", "D2", "X2", "0.##", "#,0", "HH:mm:ss".
std::string FormatValue(const FormatArg& value, std::string_view pattern);

} // namespace Engine
