// While somebody's health is low, the hero's weapons have an ability more.

#include "Engine/Entities/Transform.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Game/World/CombatSystem/Damage/Systems.h"

namespace Game {

namespace {

struct LowHpStatBoostAuthoring : IAbilityActionComponentConverter {
    float Threshold = 0.5f;
    Name BuffAbilityId = "DefenderLowHpDmgBuff";
    int BuffLevel = 1;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, LowHpStatBoost{Threshold, false, BuffAbilityId, BuffLevel});
    }
    REFLECT(LowHpStatBoostAuthoring, Threshold, BuffAbilityId, BuffLevel)
};

struct LowHpBoostSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        ForEach([&](const CasterComponent& caster, LowHpStatBoost& boost) {
            const bool isLow = IsLow(caster.Value, boost.Threshold);
            if (isLow == boost.IsActive) return;
            boost.IsActive = isLow;
            ForEachWeapon([&](Entity weapon) {
                if (isLow) {
                    world.Ensure<RequestAddOrUpgradeAbility>(weapon).emplace_back(boost.BuffAbilityId, boost.BuffLevel,
                                                                                  boost.BuffAbilityId);
                } else {
                    world.Ensure<RequestRemoveAbility>(weapon).push_back({boost.BuffAbilityId});
                }
            });
        });
    }

    bool IsLow(Entity caster, float threshold) const {
        const StatHashMap* stats = world.Find<StatHashMap>(caster);
        const float most = stats ? stats->Current(StatName::MaxHealth) : 0;
        return most > 0 && stats->Current(StatName::Health) / most <= threshold;
    }

    // All that hang around the hero at this moment.
    template<class F> void ForEachWeapon(F&& f) {
        const Buffer<Child>* weapons = nullptr;
        ForEach<With<CharacterTag>>([&](const WeaponHolderComponent& holder) {
            if (!weapons) weapons = world.Find<Child>(holder.Value);
        });
        if (!weapons) return;
        for (Child weapon : Buffer<Child>(*weapons)) {
            if (world.Has<StatHashMap>(weapon.Value)) f(weapon.Value);
        }
    }
};

} // namespace

void RegisterLowHealth(SystemList& systems) {
    systems.Add<LowHpBoostSystem>();
    CombatWords().Add<LowHpStatBoostAuthoring>("LowHpStatBoostAuthoring");
}

} // namespace Game
