#pragma once
// The life of all bosses of a fight together, as the bar at the top of the screen shows it.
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

    // Tells them whenever they change, until it is asked to forget them, or follows others. Says what they are now.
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
