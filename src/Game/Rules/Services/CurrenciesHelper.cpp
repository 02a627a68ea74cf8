/*
 * Shortens amounts of money for display: a value is divided by 1,000 until it is below that, and
 * the number of divisions picks the letter behind it.
 */
#include "Game/Rules/Services/CurrenciesHelper.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Math.h"
#include "Foundation/ToolsCollection/Wallet.h"

namespace Game::CurrenciesHelper {

std::string NumberFormat(double value) {
    // From 100 on the fraction is cut, so 999.9 shows 999 and not 1000.
    if (value < 1000) return std::to_string(ToLong(value < 100 ? RoundHalfEven(value) : std::trunc(value)));
    int thousands = 0;
    for (; value >= 1000; value /= 1000) ++thousands;
    // Three significant digits, without trailing zeros.
    const double unit = value >= 10 ? 10 : 100;
    // 12,345 becomes 12.345 and then 12.3K. 999,999 is cut to 999K, as rounding would give 1000K.
    return Format("{0}{1}", value >= 100 ? std::trunc(value) : std::round(value * unit) / unit, GetDigits(thousands));
}

std::string ValueFormatted(const Foundation::Currency& currency) { return NumberFormat(currency.Get()); }

std::string_view GetDigits(int thousands) {
    constexpr std::string_view digits[] = {"", "K", "M", "B", "T", "Qa"};
    return thousands >= 0 && thousands < static_cast<int>(std::size(digits)) ? digits[thousands] : "";
}

} // namespace Game::CurrenciesHelper
