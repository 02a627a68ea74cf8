/*
 * Fills placeholders such as {0,6:F1} in a format string with the text of its arguments.
 * FormatArgs() finds each placeholder and passes the argument with its pattern to FormatValue(),
 * which chooses by kind. Numbers try StandardNumber() first and go to CustomNumber() if it returns
 * none; dates and spans are written run by run through ByLetters(). A placeholder that cannot be
 * read, or an index without an argument, returns the whole format unchanged instead of raising an
 * error. The functions share no state.
 */
#include "Engine/Base/Format.h"

#include "Engine/Base/Clock.h"

#include <charconv>

namespace Engine {

namespace {

// ---- Numbers

// The absolute value with that many decimals, rounded half up.
std::string Digits(double value, int decimals) {
    value = std::abs(value);
    double power = std::pow(10.0, decimals), scaled = value * power;
    // printf may round an exact half to the even digit, so halves are raised by hand: 0.125 with
    // two decimals scales to 12.5 and becomes 13 / 100. fma shows whether the product is exact:
    // 0.15 * 10 gives 1.5 only through rounding, as the stored 0.15 is slightly smaller, and is
    // left to printf, which writes "0.1".
    bool isExactHalf = scaled < 1e15 && scaled - std::floor(scaled) == 0.5 && std::fma(value, power, -scaled) == 0;
    char buffer[400];
    int length =
        std::snprintf(buffer, sizeof buffer, "%.*f", decimals, isExactHalf ? (std::floor(scaled) + 1) / power : value);
    return {buffer, size_t(length)};
}

// Expects digits without a sign or symbol, which would count as places. Works from the point to
// the left, so that insertions don't shift the places still to come: "1234567.5" becomes
// "1234,567.5", then "1,234,567.5".
void GroupThousands(std::string& digits) {
    size_t end = std::min(digits.find('.'), digits.size());
    while (end > 3) digits.insert(end -= 3, 1, ',');
}

double ToDouble(const FormatArg& value) {
    switch (value.kind) {
    case FormatArg::Single:
    case FormatArg::Double: return value.real;
    // Unsigned values lie in the signed field; without the cast back, those from 2^63 up would
    // turn negative.
    case FormatArg::Unsigned: return static_cast<double>(static_cast<uint64_t>(value.integer));
    default: return static_cast<double>(value.integer);
    }
}

// The shortest text that reads back as the same number: "0.1", "1E+20".
std::string Shortest(const FormatArg& value) {
    double number = value.real;
    if (number != number) return "NaN";
    if (std::isinf(number)) return number > 0 ? "Infinity" : "-Infinity";
    if (number == 0) return "0";
    char buffer[64];
    bool isPlain = std::abs(number) < 1e15 && std::abs(number) >= 1e-5;
    auto form = isPlain ? std::chars_format::fixed : std::chars_format::scientific;
    // A Single goes back to float first, since its shortest text as a double would be longer: 0.1f
    // would read 0.10000000149011612.
    auto end = value.kind == FormatArg::Single
                   ? std::to_chars(buffer, buffer + sizeof buffer, static_cast<float>(number), form).ptr
                   : std::to_chars(buffer, buffer + sizeof buffer, number, form).ptr;
    std::string text(buffer, end);
    std::replace(text.begin(), text.end(), 'e', 'E');
    return text;
}

std::string Whole(const FormatArg& value) {
    return value.kind == FormatArg::Unsigned ? std::to_string(static_cast<uint64_t>(value.integer))
                                             : std::to_string(value.integer);
}

// Standard patterns such as "F1", "N0", "P1", "C", "D2", "X2". None if it is another pattern.
std::optional<std::string> StandardNumber(const FormatArg& value, std::string_view pattern) {
    int precision = -1;
    if (pattern.size() > 1) {
        auto [end, error] = std::from_chars(pattern.data() + 1, pattern.data() + pattern.size(), precision);
        if (error != std::errc() || end != pattern.data() + pattern.size() || precision > 99) return std::nullopt;
    }
    const bool isWhole = value.kind != FormatArg::Single && value.kind != FormatArg::Double;
    const double number = ToDouble(value);
    // Leaves out the minus when rounding has left only zeros: -0.001 with "F2" gives "0.00".
    auto signedText = [&](std::string digits) {
        bool isZero = digits.find_first_of("123456789") == std::string::npos;
        return number < 0 && !isZero ? "-" + digits : digits;
    };
    switch (pattern[0]) {
    case 'D':
    case 'd': {
        if (!isWhole) return std::nullopt;
        std::string digits = Whole(value);
        bool isNegative = digits[0] == '-';
        if (isNegative) digits.erase(0, 1);
        // The precision counts digits without the sign: -5 with "D3" gives "-005".
        if (int(digits.size()) < precision) digits.insert(0, precision - digits.size(), '0');
        return isNegative ? "-" + digits : digits;
    }
    case 'X':
    case 'x': {
        if (!isWhole) return std::nullopt;
        char buffer[32];
        // Hexadecimal shows negative numbers as 32 bits.
        auto bits = static_cast<unsigned long long>(
            value.integer < 0 && value.integer >= INT32_MIN ? uint32_t(value.integer) : uint64_t(value.integer));
        std::snprintf(buffer, sizeof buffer, pattern[0] == 'X' ? "%0*llX" : "%0*llx", std::max(precision, 1), bits);
        return buffer;
    }
    case 'F':
    case 'f': return signedText(Digits(number, precision < 0 ? 2 : precision));
    case 'N':
    case 'n':
    case 'C':
    case 'c': {
        std::string digits = Digits(number, precision < 0 ? 2 : precision);
        // Groups before the symbol and the sign are added: -1234.5 with "C" gives "-¤1,234.50".
        GroupThousands(digits);
        return signedText((pattern[0] == 'C' || pattern[0] == 'c' ? "¤" : "") + digits);
    }
    case 'P':
    case 'p': {
        // Scales before rounding, so 0.125 with "P0" is rounded from 12.5 to "13 %".
        std::string digits = Digits(number * 100, precision < 0 ? 2 : precision);
        GroupThousands(digits);
        return signedText(digits + " %");
    }
    case 'G':
    case 'g': return isWhole ? Whole(value) : Shortest(value);
    default: return std::nullopt;
    }
}

// Custom patterns such as "0.##", "#,0", "00.0%", "+0;-0;none": 0 and # are digits, everything else is copied.
std::string CustomNumber(const FormatArg& value, std::string_view pattern) {
    double number = ToDouble(value);
    // Up to three sections: positive numbers, negative numbers, zero.
    std::vector<std::string_view> sections;
    // Runs one step past the end to store the last section, so sections[0] exists even for an
    // empty pattern.
    for (size_t begin = 0, i = 0; i <= pattern.size(); ++i) {
        if (i < pattern.size() && pattern[i] != ';') continue;
        sections.push_back(pattern.substr(begin, i - begin));
        begin = i + 1;
    }
    // A negative section writes its own minus or none at all; if it is empty, as in "0;;none", the
    // first section serves and gets a minus in front.
    bool hasOwnSign = number < 0 && sections.size() > 1 && !sections[1].empty();
    std::string_view section = hasOwnSign                           ? sections[1]
                               : number == 0 && sections.size() > 2 ? sections[2]
                                                                    : sections[0];

    // The span from the first to the last digit mark is the number; text around it is copied. A
    // section without marks, such as "none", is the whole result.
    size_t first = section.find_first_of("0#"), last = section.find_last_of("0#");
    if (first == std::string_view::npos) return std::string(section);
    std::string_view core = section.substr(first, last - first + 1);
    if (section.find('%') != std::string_view::npos) number *= 100;
    size_t point = core.find('.');
    std::string_view before = core.substr(0, point),
                     after = point == std::string_view::npos ? std::string_view() : core.substr(point + 1);
    size_t least = 0; // minimum number of decimals
    for (size_t i = 0; i < after.size(); ++i) {
        if (after[i] == '0') least = i + 1;
    }

    // Rounds to the most decimals the pattern allows, then drops zeros down to `least`: 2 with
    // "0.0#" goes from "2.00" to "2.0".
    std::string digits = Digits(number, static_cast<int>(after.size()));
    size_t dot = std::min(digits.find('.'), digits.size());
    std::string whole = digits.substr(0, dot), part = dot < digits.size() ? digits.substr(dot + 1) : "";
    while (part.size() > least && part.back() == '0') part.pop_back();
    size_t firstZero = before.find('0');
    // Digits from the first 0 on are required, commas aside: "0,000" wants four, "#,0" one.
    size_t wanted = firstZero == std::string_view::npos
                        ? 0
                        : std::count_if(before.begin() + firstZero, before.end(), [](char c) { return c != ','; });
    // With only # before the point, 0.5 in "#.##" becomes ".5".
    if (whole == "0" && wanted == 0) whole.clear();
    // Padding comes before grouping so that the zeros get commas too: 42 with "0,000" gives
    // "0,042".
    if (whole.size() < wanted) whole.insert(0, wanted - whole.size(), '0');
    if (before.find(',') != std::string_view::npos) GroupThousands(whole);
    std::string result = part.empty() ? whole : whole + "." + part;
    bool isZero = result.find_first_of("123456789") == std::string::npos;
    std::string prefix(section.substr(0, first)), suffix(section.substr(last + 1));
    return (number < 0 && !isZero && !hasOwnSign ? "-" : "") + prefix + result + suffix;
}

// ---- Dates and spans

// Calls `part` for each run of one letter, such as "yyyy"; quoted and escaped text is copied.
template<class Part> std::string ByLetters(std::string_view pattern, Part&& part) {
    std::string text;
    for (size_t i = 0; i < pattern.size();) {
        char c = pattern[i];
        if (c == '\\' && i + 1 < pattern.size()) {
            text += pattern[i + 1];
            i += 2;
        } else if (c == '\'' || c == '"') {
            size_t end = std::min(pattern.find(c, i + 1), pattern.size());
            text += pattern.substr(i + 1, end - i - 1);
            i = end + 1;
        } else {
            size_t end = std::min(pattern.find_first_not_of(c, i), pattern.size());
            text += part(c, static_cast<int>(end - i));
            i = end;
        }
    }
    return text;
}

std::string Padded(int value, int width) {
    std::string digits = std::to_string(value);
    if (int(digits.size()) < width) digits.insert(0, width - digits.size(), '0');
    return digits;
}
std::string Fraction(int64_t ticks, int width) {
    // A second has 10,000,000 ticks, hence seven digits. The zeros in front must be there before
    // the cut, which doesn't round: 500,000 ticks are "0500000", and "ff" gives "05".
    std::string digits = Padded(static_cast<int>(ticks % TimeSpan::PerSecond), 7);
    return digits.substr(0, std::min<size_t>(width, 7));
}

std::string DateText(const DateTime& date, std::string_view pattern) {
    constexpr const char* Months[] = {"January", "February", "March",     "April",   "May",      "June",
                                      "July",    "August",   "September", "October", "November", "December"};
    constexpr const char* Days[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    if (pattern.empty()) pattern = "MM/dd/yyyy HH:mm:ss";
    // One letter alone is short for a whole pattern and has to be replaced before ByLetters()
    // takes it for a part of the date.
    if (pattern == "d") pattern = "MM/dd/yyyy";
    if (pattern == "t") pattern = "HH:mm";
    if (pattern == "o" || pattern == "O") return date.ToIso();
    return ByLetters(pattern, [&](char c, int count) -> std::string {
        switch (c) {
        case 'y': return Padded(count > 2 ? date.Year() : date.Year() % 100, count);
        case 'M':
            return count > 3    ? Months[date.Month() - 1]
                   : count == 3 ? std::string(Months[date.Month() - 1], 3)
                                : Padded(date.Month(), count);
        case 'd':
            return count > 3    ? Days[date.DayOfWeek()]
                   : count == 3 ? std::string(Days[date.DayOfWeek()], 3)
                                : Padded(date.Day(), count);
        case 'H': return Padded(date.Hour(), count);
        // Maps 0 to 12 and 13 to 1: (0 + 11) % 12 + 1 = 12, (13 + 11) % 12 + 1 = 1.
        case 'h': return Padded((date.Hour() + 11) % 12 + 1, count);
        case 'm': return Padded(date.Minute(), count);
        case 's': return Padded(date.Second(), count);
        case 'f': return Fraction(date.Ticks, count);
        // Date, T and time with fraction take 10 + 1 + 16 characters. ToIso() formats through this
        // function, so its pattern must not contain K or the two would call each other without
        // end.
        case 'K': return date.ToIso().substr(27); // "Z", "+07:00" or nothing
        case 't': return std::string(date.Hour() < 12 ? "AM" : "PM", std::min(count, 2));
        default: return std::string(count, c);
        }
    });
}

std::string SpanText(TimeSpan span, std::string_view pattern) {
    std::string sign = span.Ticks < 0 ? "-" : "";
    // Remainders of negative ticks would be negative, so the parts come from the absolute value.
    // Only the default form puts the sign back: -90 seconds give "-00:01:30".
    span.Ticks = std::abs(span.Ticks);
    if (pattern.empty() || pattern == "c") {
        std::string text = sign + (span.Day() ? std::to_string(span.Day()) + "." : "") + SpanText(span, "hh\\:mm\\:ss");
        return span.Ticks % TimeSpan::PerSecond ? text + "." + Fraction(span.Ticks, 7) : text;
    }
    return ByLetters(pattern, [&](char c, int count) -> std::string {
        switch (c) {
        case 'd': return Padded(span.Day(), count);
        case 'h': return Padded(span.Hour(), count);
        case 'm': return Padded(span.Minute(), count);
        case 's': return Padded(span.Second(), count);
        case 'f': return Fraction(span.Ticks, count);
        default: return std::string(count, c);
        }
    });
}

} // namespace

std::string FormatValue(const FormatArg& value, std::string_view pattern) {
    switch (value.kind) {
    case FormatArg::Bool: return value.integer ? "True" : "False";
    case FormatArg::Char: return std::string(1, static_cast<char>(value.integer));
    case FormatArg::Text: return std::string(value.text);
    case FormatArg::Date: return DateText(*static_cast<const DateTime*>(value.pointer), pattern);
    case FormatArg::Span: return SpanText(*static_cast<const TimeSpan*>(value.pointer), pattern);
    default: break;
    }
    bool isReal = value.kind == FormatArg::Single || value.kind == FormatArg::Double;
    // NaN and the infinities have no digits to lay out, so any pattern is passed over.
    if (pattern.empty() || (isReal && !std::isfinite(value.real))) return isReal ? Shortest(value) : Whole(value);
    if (auto text = StandardNumber(value, pattern)) return *text;
    return CustomNumber(value, pattern);
}

std::string FormatArgs(std::string_view format, std::span<const FormatArg> args) {
    std::string text;
    text.reserve(format.size() + args.size() * 8);
    for (size_t i = 0; i < format.size(); ++i) {
        char c = format[i];
        if (c != '{' && c != '}') {
            text += c;
            continue;
        }
        if (i + 1 < format.size() && format[i + 1] == c) {
            text += c;
            ++i;
            continue;
        }
        // The first '}' ends the placeholder, so a pattern can't contain one.
        size_t end = format.find('}', i);
        if (c == '}' || end == std::string_view::npos) return std::string(format);
        std::string_view inner = format.substr(i + 1, end - i - 1);
        size_t index = 0;
        auto [rest, error] = std::from_chars(inner.data(), inner.data() + inner.size(), index);
        if (error != std::errc() || index >= args.size()) return std::string(format);
        inner.remove_prefix(rest - inner.data());
        int width = 0;
        if (!inner.empty() && inner[0] == ',') {
            auto [stop, problem] = std::from_chars(inner.data() + 1, inner.data() + inner.size(), width);
            if (problem != std::errc() || std::abs(width) > 1000) return std::string(format);
            inner.remove_prefix(stop - inner.data());
        }
        if (!inner.empty() && inner[0] != ':') return std::string(format);
        std::string value = FormatValue(args[index], inner.empty() ? inner : inner.substr(1));
        // A positive width aligns right, a negative one left: 2.5 with {0,6} gets three spaces in
        // front, with {0,-6} behind. Longer text is not cut.
        int missing = std::abs(width) - static_cast<int>(value.size());
        if (missing > 0) value.insert(width > 0 ? 0 : value.size(), missing, ' ');
        text += value;
        i = end;
    }
    return text;
}

} // namespace Engine
