/*
 * Writes a price with the separators and the sign that a fixed table gives for the product's
 * currency. `FormatLikeStore` lets `FormatValue` produce the digits with neutral separators,
 * exchanges these for the currency's own and puts the number into the row's pattern. A currency
 * without a row gets the general currency format instead.
 */
#include "Game/Screens/ShopScreens/IAPPriceFormatter.h"

namespace Game {

namespace {

// Number format of a currency: position of its sign, separators of thousands and decimals.
struct MoneyStyle {
    // A row that names just currency and pattern gets the style 1,234.50.
    std::string_view Currency, Pattern, Thousands = ",", Point = ".";
    // Compared with 0 only: a different value gives two decimals.
    int Digits = 2;
};
// Two bytes in UTF-8, which is why separators are strings and not characters.
constexpr std::string_view wide = "\u00A0"; // no-break space
constexpr MoneyStyle Styles[] = {
    {"AED", "AED {0}"},
    {"AUD", "${0}"},
    {"BRL", "R$ {0}", ".", ","},
    {"CAD", "${0}"},
    {"CHF", "CHF {0}", "’"},
    {"CLP", "${0}", ".", ",", 0},
    {"CNY", "¥{0}"},
    {"COP", "$ {0}", ".", ","},
    {"CZK", "{0} Kč", wide, ","},
    {"DKK", "{0} kr.", ".", ","},
    {"EUR", "{0} €", ".", ","},
    {"GBP", "£{0}"},
    {"HKD", "HK${0}"},
    {"HUF", "{0} Ft", wide, ","},
    {"IDR", "Rp {0}", ".", ",", 0},
    {"ILS", "{0} ₪"},
    {"INR", "₹{0}"},
    {"JPY", "¥{0}", ",", ".", 0},
    {"KRW", "₩{0}", ",", ".", 0},
    {"MXN", "${0}"},
    {"MYR", "RM {0}"},
    {"NOK", "{0} kr", wide, ","},
    {"NZD", "${0}"},
    {"PHP", "₱{0}"},
    {"PLN", "{0} zł", wide, ","},
    {"RUB", "{0} ₽", wide, ","},
    {"SAR", "SAR {0}"},
    {"SEK", "{0} kr", wide, ","},
    {"SGD", "${0}"},
    {"THB", "฿{0}"},
    {"TRY", "₺{0}", ".", ","},
    {"TWD", "${0}"},
    {"UAH", "{0} ₴", wide, ","},
    {"USD", "${0}"},
    {"VND", "{0} ₫", ".", ",", 0},
    {"ZAR", "R {0}", wide, ","},
};

} // namespace

std::string IAPPriceFormatter::FormatLikeStore(const StoreProduct& product, double newPrice) {
    const auto* style = std::ranges::find(Styles, product.Currency, &MoneyStyle::Currency);
    if (style == std::end(Styles)) return FormatValue(newPrice, "C");
    std::string number;
    // 1234.5 in EUR: "1,234.50" becomes "1.234,50", then "1.234,50 €". Each character is exchanged
    // once in a single pass; replacing commas first and points afterwards would also change the
    // new points.
    for (char digit : FormatValue(newPrice, style->Digits == 0 ? "N0" : "N2"))
        number += digit == ',' ? style->Thousands : digit == '.' ? style->Point : std::string_view(&digit, 1);
    return Format(style->Pattern, number);
}

} // namespace Game
