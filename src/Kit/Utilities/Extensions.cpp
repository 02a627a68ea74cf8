/*
 * Creates random ids and converts names and times.
 */
#include "Kit/Utilities/Extensions.h"

#include "Engine/Base/Clock.h"

namespace Kit {

std::string NewGuid() {
    constexpr char digits[] = "0123456789abcdef";
    std::string text = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    uint64_t bits = 0;
    int left = 0;
    for (char& c : text) {
        if (c != 'x' && c != 'y') continue;
        // One draw serves 16 digits of 4 bits, so the 31 random places take two draws.
        if (left == 0) bits = Random::Shared().Next(), left = 16;
        // The "y" place holds the variant and may only be 8, 9, a or b.
        c = digits[c == 'x' ? bits & 15 : 8 + (bits & 3)];
        bits >>= 4, --left;
    }
    return text;
}

std::string ToSnakeCase(std::string_view text) {
    std::string result;
    for (char c : text) {
        bool upper = c >= 'A' && c <= 'Z';
        // No underscore before the first character.
        if (upper && !result.empty()) result += '_';
        result += upper ? char(c + 32) : c;
    }
    return result;
}

double MillisecondsSince1970() { return (Clock::UtcNow() - DateTime(1970, 1, 1)).TotalSeconds() * 1000; }

} // namespace Kit
