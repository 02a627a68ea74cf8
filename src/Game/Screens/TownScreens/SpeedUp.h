#pragma once
// Buttons that sell time: as much as some work still takes, or what a short film saves. Hidden when there is none to sell.
//
//     SellTime(*View->fastFinishButton, shop, {params.SpeedUpBuildingPackageId}, left, [&](float seconds) { … });

#include "Game/Rules/Shop/PurchaseButton.h"

namespace Game {

struct SpeedUpPackage {
    std::string Id, BlueprintId{}; // the second when several share a row
};
// Told what was paid for, which is not always what is left by then. The screen may have gone meanwhile.
using TimeBought = std::function<void(float seconds)>;

void SellTime(PurchaseButton& button, ShopManager& shop, const SpeedUpPackage& package, double secondsLeft,
              TimeBought bought);
void SellFilm(PurchaseButton& button, ShopManager& shop, const SpeedUpPackage& package, double secondsLeft,
              TimeBought bought);

} // namespace Game
