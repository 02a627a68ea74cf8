#pragma once
// Formats amounts of currency in short: 999, 1.5K, 12.3K, 2.5M.

#include <string>

namespace Foundation {
class Currency;
}

namespace Game::CurrenciesHelper {

std::string NumberFormat(double value);
std::string ValueFormatted(const Foundation::Currency& currency); // the player's balance
std::string_view GetDigits(int thousands); // K, M, …; empty below 1,000 and beyond the last unit

} // namespace Game::CurrenciesHelper
