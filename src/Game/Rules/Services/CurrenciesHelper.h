#pragma once
// Amounts as counters show them: 999, 1.5K, 12.3K, 2.5M.

#include <string>

namespace Foundation {
class Currency;
}

namespace Game::CurrenciesHelper {

std::string NumberFormat(double value);
std::string ValueFormatted(const Foundation::Currency& currency); // what he has of it
std::string_view GetDigits(int thousands);                        // K, M, …; none for ordinary numbers and huge ones

} // namespace Game::CurrenciesHelper
