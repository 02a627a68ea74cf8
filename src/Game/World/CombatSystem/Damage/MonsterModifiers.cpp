// Monster modifiers: drawn once from the pool of the enemy's level. Each is an ability with its parameters as stats.

#include "Engine/Base/IgnoreCase.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Rules/Services/PoolSampler.h"
#include "Game/World/CombatSystem/Damage/Systems.h"

namespace Game {

// Draws the modifiers of an enemy and turns them into requests for abilities. The update samples
// the pool, marks the enemy as served, empties its list and passes each drawn asset to Grant.
// Grant writes the parameters of the drawn level into the enemy's stats and only then records the
// modifier and requests the ability; an asset that fails a check is skipped without a trace.
struct PendingSpawnSystem;

class MonsterModifierSelectionSystem final : public System {
public:
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>.After<PendingSpawnSystem>();
    static constexpr int RuntimeAbilityLevel = 1; // the drawn level only selects the parameters

    MonsterModifierSelectionSystem(PoolSampler& pools, const AbilityBlueprint& abilities,
                                   const MonsterModifierAbilityStatBlueprint& numbers)
        : pools(pools), abilities(abilities), numbers(numbers) {}

    void OnUpdate() override {
        ForEach<With<MonsterModifierElement>, Without<MonsterModifierSelectionCompleted>>(
            [&](Entity enemy, const MonsterModifierPoolId& pool) {
                const AssetList drawn = pools.Sample(pool.Value.ToString());
                // Set whatever the draw yields, so an empty draw is not repeated.
                world.Add(enemy, MonsterModifierSelectionCompleted{});
                // Grant edits this buffer without checking for it, so it has to exist before the
                // first call.
                world.Ensure<RequestAddOrUpgradeAbility>(enemy);
                world.Edit<MonsterModifierElement>(enemy).clear();
                for (const std::shared_ptr<Asset>& asset : drawn) Grant(enemy, *asset);
            });
    }

private:
    void Grant(Entity enemy, const Asset& asset) {
        if (!IsSameWord(asset.AssetType, "ability") || !abilities.TryGetValue(asset.AssetId)) return;
        // Halves round to the even number: 2.5 gives 2 and 3.5 gives 4. The result is at least 1,
        // so 0.4 becomes 1, as do NaN and infinity.
        const int level = std::isfinite(asset.Amount) ? std::max(ToInt(RoundHalfEven(asset.Amount)), 1) : 1;
        // Comes first, so that no ability is requested whose parameters are missing.
        if (!TryApplyConfiguredStats(enemy, asset.AssetId, level)) return;
        const Name id = asset.AssetId;
        // For a drawn level of 3, the list records 3 while the ability is requested at level 1.
        world.Edit<MonsterModifierElement>(enemy).push_back({id, id, level});
        world.Edit<RequestAddOrUpgradeAbility>(enemy).emplace_back(id, RuntimeAbilityLevel, id);
    }

    bool TryApplyConfiguredStats(Entity enemy, const std::string& ability, int level) {
        const auto* modifier = numbers.TryGetValue(ability);
        const auto* row = modifier ? modifier->TryGetLevelRecord(level) : nullptr;
        // Both conditions are checked before the first write, so false means that the stats are
        // unchanged.
        if (!row || !world.Has<StatHashMap>(enemy)) return false;
        StatHashMap& stats = world.Edit<StatHashMap>(enemy);
        for (const auto& [name, value] : row->GetStatDictionary()) {
            // Values are set, not summed: if two drawn modifiers name the same stat, the later one
            // wins.
            stats.Find(name) ? stats.SetStatValue(name, value) : stats.Add(name, value);
        }
        return true;
    }

    PoolSampler& pools;
    const AbilityBlueprint& abilities;
    const MonsterModifierAbilityStatBlueprint& numbers;
};

void RegisterMonsterModifiers(SystemList& systems) { systems.Add<MonsterModifierSelectionSystem>(); }

} // namespace Game
