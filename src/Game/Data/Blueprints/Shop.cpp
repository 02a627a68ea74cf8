/*
 * Applies BLUEPRINT_READER to the exchange package, interstitial and shop layout tables.
 */
#include "Game/Data/Blueprints/Shop.h"

namespace Game {

BLUEPRINT_READER(ExchangePackageBlueprint)
BLUEPRINT_READER(InterstitialBlueprint)
BLUEPRINT_READER(ShopLayoutBlueprint)

} // namespace Game
