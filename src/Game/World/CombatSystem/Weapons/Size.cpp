// Effects that scale a weapon's view. Its range doesn't change.

#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CombatSystem/Weapons/Systems.h"
#include "Game/World/View/WeaponSlotView.h"

namespace Game {

namespace {

// Sets the size of a weapon's view from one of its stats, and restores it later. The first system
// scales and leaves a clean-up component on the effect; the second reverts when the effect has
// ended. A manual scaling leaves no such component, and lasts until an effect with the revert mark
// targets the weapon.
struct ScaleWeaponBaseOnStat {
    Name StatName;              // a stat of the weapon
    bool IsManualScale = false; // true: stays until another effect reverts it
    REFLECT(ScaleWeaponBaseOnStat, StatName, IsManualScale)
};
struct ManualRevertScaleWeaponBaseOnStat {};
struct ScaledWeaponCleanup { // clean-up component: restores the size, also when the ability is cancelled
    using Kind = Cleanup;
    Entity Weapon;
};

struct ScaleWeaponBaseOnStatSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        // Runs when the request is added or written, so a later change of the stat alone doesn't
        // resize the view.
        ForEach<Changed<ScaleWeaponBaseOnStat>>(
            [&](Entity effect, const ScaleWeaponBaseOnStat& size, const AffectedTargetComponent& weapon) {
                const StatHashMap* stats = world.Find<StatHashMap>(weapon.Value);
                const StatDataElement* stat = stats ? stats->Find(size.StatName) : nullptr;
                WeaponSlotView* view = FindView<WeaponSlotView>(world, weapon.Value);
                // Nothing was scaled, so no clean-up component is left either.
                if (!stat || !view) return;
                view->ScaleWeapon(stat->CurrentValue());
                // Remembers the weapon itself, because the effect's target component is gone once
                // only clean-up components remain.
                if (!size.IsManualScale) world.Add(effect, ScaledWeaponCleanup{weapon.Value});
            });
    }
};

struct RevertScaleWeaponBaseOnStatSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>;

    void OnUpdate() override {
        // While the effect has its EndTimeComponent, the size stays. A cancelled effect loses it
        // along with its other ordinary components, so both endings lead here.
        ForEach<Without<EndTimeComponent>>([&](Entity effect, const ScaledWeaponCleanup& scaled) {
            Revert(scaled.Weapon);
            world.Remove<ScaledWeaponCleanup>(effect);
        });
        ForEach<With<ManualRevertScaleWeaponBaseOnStat>>(
            [&](const AffectedTargetComponent& weapon) { Revert(weapon.Value); });
    }
    void Revert(Entity weapon) {
        // A weapon whose view is already gone needs no restoring.
        if (WeaponSlotView* view = FindView<WeaponSlotView>(world, weapon)) view->RevertScaleWeapon();
    }
};

} // namespace

void RegisterWeaponSize(SystemList& systems) {
    systems.Add<ScaleWeaponBaseOnStatSystem, RevertScaleWeaponBaseOnStatSystem>();
    CombatWords()
        .Add<MarkWord<ManualRevertScaleWeaponBaseOnStat>>("ManualRevertScaleWeaponBaseOnStat")
        .Add<ActionWord<ScaleWeaponBaseOnStat>>("ScaleWeaponBaseOnStat+_");
}

} // namespace Game
