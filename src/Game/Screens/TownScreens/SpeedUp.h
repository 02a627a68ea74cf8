#pragma once
// Speed-up buttons: finish a process at once for currency, or shorten it by a rewarded advertisement. Hidden when there
// is nothing to speed up.
//
//     SellTime(*View->fastFinishButton, shop, {params.SpeedUpBuildingPackageId}, left, [&](float seconds) { … });

#include "Game/Rules/Shop/PurchaseButton.h"

namespace Game {

struct SpeedUpPackage {
    std::string Id, BlueprintId{}; // BlueprintId: when several packages share a row
};
// Called with the bought time, which can exceed the remaining time. The screen may be closed by then.
using TimeBought = std::function<void(float seconds)>;

void SellTime(PurchaseButton& button, ShopManager& shop, const SpeedUpPackage& package, double secondsLeft,
              TimeBought bought);
void SellFilm(PurchaseButton& button, ShopManager& shop, const SpeedUpPackage& package, double secondsLeft,
              TimeBought bought);

} // namespace Game
