#include "Kit/Utilities/Extensions.h"

#include "Engine/Base/Clock.h"

namespace Kit {

std::string ToSnakeCase(std::string_view text) {
    std::string result;
    for (char c : text) {
        bool upper = c >= 'A' && c <= 'Z';
        if (upper && !result.empty()) result += '_';
        result += upper ? char(c + 32) : c;
    }
    return result;
}

double MillisecondsSince1970() { return (Clock::UtcNow() - DateTime(1970, 1, 1)).TotalSeconds() * 1000; }

} // namespace Kit
