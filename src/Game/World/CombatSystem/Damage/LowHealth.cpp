// Extra weapon ability while the caster's health is low.

#include "Engine/Entities/Transform.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Game/World/CombatSystem/Damage/Systems.h"

namespace Game {

namespace {

// Lends the hero's weapons an ability for as long as the caster's share of health is at or below a
// threshold. The converter creates the boost as inactive, and the system compares the stored state
// with the current one in each frame to notice the change. On becoming low it leaves a clean-up
// component on the effect, which still knows the ability when the boost itself is gone. Weapons
// are not changed directly but receive requests to add or remove the ability.
struct LowHpStatBoostAuthoring : IAbilityActionComponentConverter {
    float Threshold = 0.5f;
    Name BuffAbilityId = "DefenderLowHpDmgBuff";
    int BuffLevel = 1;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, LowHpStatBoost{Threshold, false, BuffAbilityId, BuffLevel});
    }
    REFLECT(LowHpStatBoostAuthoring, Threshold, BuffAbilityId, BuffLevel)
};

// Clean-up component: the ability that the weapons were given. It outlives the effect until they have lost it.
struct LowHpStatBoostGiven {
    using Kind = Cleanup;
    Name AbilityId;
};

struct LowHpBoostSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        ForEach([&](Entity effect, const CasterComponent& caster, LowHpStatBoost& boost) {
            // Stores the new state and returns the old one, so that both changes, into and out of
            // low health, can be told apart below.
            const bool wasLow = std::exchange(boost.IsActive, IsLow(caster.Value, boost.Threshold));
            if (boost.IsActive) {
                if (!wasLow) world.Add(effect, LowHpStatBoostGiven{boost.BuffAbilityId});
                ForEachWeapon([&](Entity weapon) { Give(weapon, boost); }); // each frame, for new weapons
            } else if (wasLow) {
                TakeBack(effect, boost.BuffAbilityId);
            }
        });
        // Covers effects that ended while the boost was active: only the clean-up component is
        // left on them.
        ForEach<Without<LowHpStatBoost>>(
            [&](Entity effect, const LowHpStatBoostGiven& given) { TakeBack(effect, Name(given.AbilityId)); });
    }

    // Called in each frame, so it must not pile up requests. It does nothing if the weapon holds
    // the ability or a request for it is still waiting.
    void Give(Entity weapon, const LowHpStatBoost& boost) {
        auto isIt = [&](const auto& own) { return own.SourceId == boost.BuffAbilityId; };
        const auto* held = world.Find<AbilityContainerElement>(weapon);
        if (held && std::ranges::any_of(*held, isIt)) return;
        auto& requests = world.Ensure<RequestAddOrUpgradeAbility>(weapon);
        if (std::ranges::none_of(requests, isIt))
            requests.emplace_back(boost.BuffAbilityId, boost.BuffLevel, boost.BuffAbilityId);
    }

    // Takes the name by value, because the first step removes the component from which it may have
    // been read.
    void TakeBack(Entity effect, Name ability) {
        world.Remove<LowHpStatBoostGiven>(effect);
        ForEachWeapon([&](Entity weapon) { world.Ensure<RequestRemoveAbility>(weapon).push_back({ability}); });
    }

    bool IsLow(Entity caster, float threshold) const {
        const StatHashMap* stats = world.Find<StatHashMap>(caster);
        const float most = stats ? stats->Current(StatName::MaxHealth) : 0;
        // The threshold itself counts as low: 50 of 100 at 0.5 is true. Missing stats or a
        // MaxHealth of 0 give false, which avoids the division and also ends an active boost.
        return most > 0 && stats->Current(StatName::Health) / most <= threshold;
    }

    // All weapons of the hero. Those in flight are not children of his holder.
    template<class F> void ForEachWeapon(F&& f) {
        ForEach<With<StatHashMap>>([&](Entity weapon, const WeaponOwner& owner) {
            if (world.Has<CharacterTag>(owner.Value)) f(weapon);
        });
    }
};

} // namespace

void RegisterLowHealth(SystemList& systems) {
    systems.Add<LowHpBoostSystem>();
    CombatWords().Add<LowHpStatBoostAuthoring>("LowHpStatBoostAuthoring");
}

} // namespace Game
