#pragma once
// Health of all bosses of a fight together, for the large bar at the top of the screen. Their own small bars are hidden
// meanwhile.
//
//     bossHealth.Follow(world, bosses, [this](const BossHealth::StatData& all) { ShowBar(all); });

#include "Engine/Entities/World.h"
#include "Engine/Scene/Ref.h"

namespace Game {

class VisualController;

class BossHealth {
public:
    struct StatData {
        float Health = 0, MaxHealth = 0, Shield = 0;
    };
    using Changed = std::function<void(const StatData& all)>;

    // Calls `onChanged` at each change until Forget or the next Follow. Returns the current values.
    StatData Follow(World& world, const std::vector<Entity>& bosses, Changed onChanged);
    void Forget() { followed.reset(); }
    // Icon of the first boss's enemy type, which its small bar would show.
    static std::string TypeSprite(const World& world, const std::vector<Entity>& bosses);

private:
    struct Followed {
        std::vector<std::pair<Entity, StatData>> Bosses;
        std::vector<Ref<VisualController>> Figures; // with a hidden health bar
        Changed OnChanged;
        StatData Total() const;
        ~Followed();
    };
    std::shared_ptr<Followed> followed;
};

} // namespace Game
