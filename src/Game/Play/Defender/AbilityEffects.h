#pragma once
// The ideas that the player has chosen in this stage, and what they do: some are for all the hero's weapons, the others
// for the mill. When the stage is over they are forgotten.

#include "Engine/Async/Cancel.h"
#include "Engine/Async/Task.h"
#include "Engine/Base/Ordered.h"
#include "Engine/Entities/World.h"
#include "Engine/Inject/Hooks.h"
#include "Engine/Inject/SignalBus.h"
#include "Game/Play/Defender/Signals.h"

namespace Game {

class WayfarWorldController;

struct DefenderAcquiredAbility {
    const AbilityDefenderRecord* Record = nullptr;
    std::vector<DefenderAbilityChoice> Picks; // in their order; the last one counts
};

class DefenderAbilityEffectService final : public IInitializable {
public:
    DefenderAbilityEffectService(SignalBus& signals, WayfarWorldController& worlds)
        : signals(signals), worlds(worlds) {}
    void Initialize() override;

    // By id, in the order in which they were first chosen.
    const OrderedMap<std::string, DefenderAcquiredAbility>& AcquiredAbilities() const { return acquired; }
    void ClearAllAbilities();

private:
    void OnAbilityPicked(const DefenderAbilityChoice& choice);
    void RegrantDefendObjectAbilities(Entity object);
    void GrantAbility(World& world, Entity target, const DefenderAbilityChoice& choice);
    Task<> RemoveGrantedAbilities(std::vector<std::pair<Entity, std::string>> removed);

    SignalBus& signals;
    WayfarWorldController& worlds;
    OrderedMap<std::string, DefenderAcquiredAbility> acquired;
    std::vector<std::pair<Entity, std::string>> granted; // whom, and what
    Subscriptions subscriptions;
    CancelSource lifetime;
};

// Icons end in the digit of their level.
std::string IconOfLevel(const std::string& icon, int level);

} // namespace Game
