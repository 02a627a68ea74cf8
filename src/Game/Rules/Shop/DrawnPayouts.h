#pragma once

namespace Engine {
class Container;
}

namespace Game {

// Rewards that chance decides: "Gacha" draws from a chest, "Pool" from a loot pool. The player sees what it is before it
// is his.
void BindDrawnPayouts(Container& project);

} // namespace Game
