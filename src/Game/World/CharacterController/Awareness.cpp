// Sets the hero's tags for nearby enemies (`EnemyNearCharacterTag` …).
// While they are enabled, gates stay closed and the hero doesn't hurry.

#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/Components.h"

namespace Game {

namespace {

// Works out two tags in one pass over the living enemies. The first asks only whether the hero
// stands within some enemy's Detect range; the second needs an enemy close by whose two aggro tags
// are both on. Results are gathered first and written once, so without enemies both tags go off.
struct CharacterEnemyAwarenessSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        ForEach<With<CharacterTag>, Present<EnemyTargetingCharacterTag, EnemyNearCharacterTag>>(
            [&](const WorldTransform& hero, const CharacterCommonMisc& habits, Switch<EnemyTargetingCharacterTag> seen,
                Switch<EnemyNearCharacterTag> near) {
                bool isSeen = false, isNear = false;
                ForEach<Present<EnemyAggroComponent, AggroStateTag>, Without<DeathTag>>(
                    [&](Entity enemy, const WorldTransform& place, const StatHashMap& stats) {
                        // Distances stay squared. Detect is a plain length and is squared for the
                        // comparison, so 5 covers up to 25, while DistanceToNearEnemySq is squared
                        // already. An enemy without Detect can still count as near.
                        const float distance = LengthSquared(place.Value.T - hero.Value.T);
                        const StatDataElement* detect = stats.Find(StatName::Detect);
                        isSeen |= detect && distance <= detect->CurrentValue() * detect->CurrentValue();
                        // Present also lets enemies through whose aggro tags are switched off, so
                        // both are asked for here.
                        isNear |= distance <= habits.DistanceToNearEnemySq && world.IsOn<AggroStateTag>(enemy) &&
                                  world.IsOn<EnemyAggroComponent>(enemy);
                    });
                seen.Set(isSeen);
                near.Set(isNear);
            });
    }
};

// Switches EnemyInWeaponRangeTag, by which UpdateOutOfCombatMovementSpeedSystem chooses the
// walking speed. Aggro plays no part: a living enemy within reach is enough.
struct CharacterEnemyInWeaponRangeSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        ForEach<With<CharacterTag>, Present<EnemyInWeaponRangeTag>>([&](Entity who, const WorldTransform& hero,
                                                                        const CharacterCommonMisc& habits,
                                                                        Switch<EnemyInWeaponRangeTag> isInRange) {
            // A negative padding counts as 0. Range 6 with padding 1.5 gives 7.5, compared below
            // as 56.25.
            const float range = FarthestWeapon(who) + std::max(habits.EnemyInWeaponRangePadding, 0.f);
            bool found = false;
            // With neither range nor padding the search is skipped and the tag goes off.
            if (range > 0) {
                ForEach<With<EnemyTag>, Without<DeathTag>>([&](const WorldTransform& enemy) {
                    found |= LengthSquared(enemy.Value.T - hero.Value.T) <= range * range;
                });
            }
            isInRange.Set(found);
        });
    }

private:
    // Includes weapons in flight, which are not children of the hero's holder.
    float FarthestWeapon(Entity hero) {
        float range = 0;
        ForEach([&](const WeaponOwner& owner, const StatHashMap& stats) {
            if (owner.Value == hero) range = std::max(range, stats.Current(StatName::Range));
        });
        return range;
    }
};

} // namespace

void RegisterAwareness(SystemList& systems) {
    systems.Add<CharacterEnemyAwarenessSystem, CharacterEnemyInWeaponRangeSystem>();
}

} // namespace Game
