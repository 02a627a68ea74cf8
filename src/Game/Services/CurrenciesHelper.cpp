#include "Game/Services/CurrenciesHelper.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Math.h"

namespace Game::CurrenciesHelper {

std::string NumberFormat(double value) {
    constexpr const char* digits[] = {"", "K", "M", "B", "T", "Qa"};
    if (value < 1000) return std::to_string(ToLong(value < 100 ? RoundHalfEven(value) : std::trunc(value)));
    size_t thousands = 0;
    for (; value >= 1000; value /= 1000) ++thousands;
    const std::string suffix = thousands < std::size(digits) ? digits[thousands] : "";
    // Three digits are enough, and none of them a zero at the end.
    const double unit = value >= 100 ? 1 : value >= 10 ? 10 : 100;
    return Format("{0}{1}", std::trunc(value * unit + 1e-6) / unit, suffix);
}

} // namespace Game::CurrenciesHelper
