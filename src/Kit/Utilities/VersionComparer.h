#pragma once
// Compares version numbers.

namespace Kit {

struct VersionComparer {
    // Negative, 0 or positive. Parts are compared as numbers if both are numbers, otherwise as texts; a missing part is
    // 0, so "1.2" equals "1.2.0".
    static int Compare(std::string_view left, std::string_view right);
    static bool IsVersion(std::string_view text); // "1.2.0", "120": numbers and separators only
    // False when either is empty.
    static bool IsBelow(std::string_view current, std::string_view target);
};

} // namespace Kit
