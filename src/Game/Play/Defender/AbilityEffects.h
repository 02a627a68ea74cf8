#pragma once
// Grants the Defender abilities that the player has chosen in this stage: to all weapons of the hero, or to the defended
// object. They are removed when the stage ends.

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
    std::vector<DefenderAbilityChoice> Picks; // oldest first; the last one is in effect
};

class DefenderAbilityEffectService final : public IInitializable {
public:
    DefenderAbilityEffectService(SignalBus& signals, WayfarWorldController& worlds)
        : signals(signals), worlds(worlds) {}
    void Initialize() override;

    // By ability id, in the order in which they were first chosen.
    const OrderedMap<std::string, DefenderAcquiredAbility>& AcquiredAbilities() const { return acquired; }
    void ClearAllAbilities();

private:
    void OnAbilityPicked(const DefenderAbilityChoice& choice);
    void GrantToWeapons(World& world, Entity hero, const DefenderAbilityChoice& choice);
    void RegrantDefendObjectAbilities(Entity object);
    Task<> RegrantWeaponAbilities();
    void GrantAbility(World& world, Entity target, const DefenderAbilityChoice& choice);
    Task<> RemoveGrantedAbilities(std::vector<std::pair<Entity, std::string>> removed);

    SignalBus& signals;
    WayfarWorldController& worlds;
    OrderedMap<std::string, DefenderAcquiredAbility> acquired;
    std::vector<std::pair<Entity, std::string>> granted; // owner and ability id
    Subscriptions subscriptions;
    CancelSource lifetime;
};

// The address of an icon ends in the digit of its level.
std::string IconOfLevel(const std::string& icon, int level);

} // namespace Game
