#pragma once
// Which of two versions is older: of the game, of a save, of the design tables.

namespace Kit {

struct VersionComparer {
    // Below 0, 0 or above 0. Parts are compared one by one, as numbers where both are numbers; a missing part is 0, so
    // "1.2" equals "1.2.0".
    static int Compare(std::string_view left, std::string_view right);
    // False when either is unknown (blank).
    static bool IsBelow(std::string_view current, std::string_view target);
};

} // namespace Kit
