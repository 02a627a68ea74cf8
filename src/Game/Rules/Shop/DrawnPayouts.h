#pragma once

namespace Engine {
class Container;
}

namespace Game {

// Random payouts: "Gacha" draws from a gacha, "Pool" from a loot pool. They are rolled before they are granted, so that
// the player can see the result.
void BindDrawnPayouts(Container& project);

} // namespace Game
