// Prices in the format of the player's store.

#include "Game/Screens/ShopScreens/IAPPriceFormatter.h"

namespace Game {

// Formats one price for each currency code: 25000 in VND becomes "25.000 ₫" without decimals,
// while an empty or unknown code gets the sign ¤ and two decimals.
TEST(IAPPriceFormatter, PutsSymbolAndSeparatorsWhereTheCurrencyHasThem) {
    struct {
        std::string Currency;
        double Price;
        std::string Text;
    } prices[] = {{"USD", 1234.5, "$1,234.50"}, {"EUR", 1234.5, "1.234,50 €"},
                  {"VND", 25000, "25.000 ₫"},   {"JPY", 120, "¥120"},
                  {"", 2.5, "¤2.50"},           {"XXX", 2.5, "¤2.50"}};
    for (const auto& one : prices)
        EXPECT_EQ(IAPPriceFormatter::FormatLikeStore({.Currency = one.Currency}, one.Price), one.Text);
}

} // namespace Game
