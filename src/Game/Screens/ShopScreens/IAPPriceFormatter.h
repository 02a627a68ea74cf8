#pragma once
// Formats a price the way the store formats its own, for prices that the store doesn't provide (before a discount).
//
//     text->Value = IAPPriceFormatter::FormatLikeStore(*store.FindProduct("gem_pack"), 1.99);

#include "Engine/Services/Store.h"

namespace Game {

struct IAPPriceFormatter {
    static std::string FormatLikeStore(const StoreProduct& product, double newPrice);
};

} // namespace Game
