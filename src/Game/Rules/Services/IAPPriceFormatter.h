#pragma once
// A price that the store does not know, such as the one before a discount, written as the store writes its own.
//
//     text->Value = IAPPriceFormatter::FormatLikeStore(*store.FindProduct("gem_pack"), 1.99);

#include "Engine/Services/Store.h"

namespace Game {

struct IAPPriceFormatter {
    static std::string FormatLikeStore(const StoreProduct& product, double newPrice);
};

} // namespace Game
