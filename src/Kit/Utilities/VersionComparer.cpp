/*
 * Compares version texts by cutting one part at a time from the front of both and stopping at the
 * first pair that differs. Both sides are trimmed first, and a side that runs out goes on yielding
 * "0" until the other is used up too. IsVersion walks through one text in the same way.
 */
#include "Kit/Utilities/VersionComparer.h"

#include <charconv>

namespace Kit {

namespace {

constexpr std::string_view Blanks = " \t\r\n", Separators = ".-_+ ";

std::string_view Trim(std::string_view text) {
    size_t begin = text.find_first_not_of(Blanks);
    if (begin == text.npos) return {};
    return text.substr(begin, text.find_last_not_of(Blanks) - begin + 1);
}

// Removes and returns the first part of the text; "0" when it is empty.
std::string_view TakePart(std::string_view& text) {
    // A trailing separator leaves an empty rest, so "1.2." yields 1, 2 and 0 and equals "1.2".
    text.remove_prefix(std::min(text.find_first_not_of(Separators), text.size()));
    if (text.empty()) return "0";
    std::string_view part = text.substr(0, text.find_first_of(Separators));
    text.remove_prefix(part.size());
    return part;
}

// The whole part must be digits that fit 64 bits. "2a" or a number of twenty digits gives nullopt
// and is compared as text.
std::optional<int64_t> Number(std::string_view text) {
    int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

int Sign(auto order) { return order < 0 ? -1 : order > 0; }

int ComparePart(std::string_view left, std::string_view right) {
    auto a = Number(left), b = Number(right);
    // As numbers 10 is above 9 and "01" equals "1"; as texts both would come out differently.
    if (a && b) return Sign(*a <=> *b);
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    for (size_t i = 0; i < std::min(left.size(), right.size()); ++i) {
        if (int order = Sign(lower(left[i]) <=> lower(right[i]))) return order;
    }
    return Sign(left.size() <=> right.size());
}

} // namespace

int VersionComparer::Compare(std::string_view left, std::string_view right) {
    left = Trim(left);
    right = Trim(right);
    while (!left.empty() || !right.empty()) {
        std::string_view a = TakePart(left), b = TakePart(right);
        if (int order = ComparePart(a, b)) return order;
    }
    return 0;
}

bool VersionComparer::IsVersion(std::string_view text) {
    text = Trim(text);
    if (text.empty()) return false;
    while (!text.empty()) {
        if (!Number(TakePart(text))) return false;
    }
    return true;
}

bool VersionComparer::IsBelow(std::string_view current, std::string_view target) {
    // Without these checks an empty text would count as 0 and be below "1.0".
    return !Trim(current).empty() && !Trim(target).empty() && Compare(current, target) < 0;
}

} // namespace Kit
