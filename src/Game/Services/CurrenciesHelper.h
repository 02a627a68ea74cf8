#pragma once
// Amounts as counters show them: 999, 1.5K, 12.3K, 2.5M.

#include <string>

namespace Game::CurrenciesHelper {

std::string NumberFormat(double value);

} // namespace Game::CurrenciesHelper
