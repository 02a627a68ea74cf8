#pragma once
// Sum of the health of all bosses in a fight, for the bar at the top of the screen.
//
//     bossHealth.Follow(world, bosses, [this](const BossHealth::StatData& all) { ShowBar(all); });

#include "Engine/Entities/World.h"

namespace Game {

class BossHealth {
public:
    struct StatData {
        float Health = 0, MaxHealth = 0, Shield = 0;
    };
    using Changed = std::function<void(const StatData& all)>;

    // Calls `onChanged` at each change until Forget or the next Follow. Returns the current values.
    StatData Follow(World& world, const std::vector<Entity>& bosses, Changed onChanged);
    void Forget() { followed.reset(); }

private:
    struct Followed {
        std::vector<std::pair<Entity, StatData>> Bosses;
        Changed OnChanged;
        StatData Total() const;
    };
    std::shared_ptr<Followed> followed;
};

} // namespace Game
