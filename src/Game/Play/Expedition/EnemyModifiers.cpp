// Applies a run's modifiers to its enemies (stats, gold, experience) and to the size of their packs, once for each enemy
// and spawner.

#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Play/Expedition/ExpeditionEntry.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"

namespace Game {

namespace {

// Reads the bonuses and the modifier list from the game mode's entity on each update, enlarges the
// packs of spawners, then changes the base values of enemy stats. Both steps write their result
// over the old value, so a tag on each handled spawner or enemy is what keeps the next update from
// applying the factor again. Enemies added to packs that were already counted are reported to
// `DungeonGameState`, which keeps the room's total in line with what has to be defeated.
const Name packSize = "PackSize"; // not a stat of enemies: scales how many a spawner creates

struct ModifiedEnemyTag {};

class ApplyModifierSystem final : public System {
public:
    // Counts have to be scaled before `EntitySpawnerSystem` uses them; later, only the room's
    // total would grow and not the pack.
    static constexpr auto Order =
        In<InPauseAndInGameWayfarStateGroup>.After<SetPOIFromBlueprintSystem>().Before<EntitySpawnerSystem>();

    ApplyModifierSystem(DungeonGameState& dungeon, const EnemyBlueprint& enemies)
        : dungeon(dungeon), enemies(enemies) {}
    void OnCreate() override { Require<TravelStateData, EnterModeEnemyModifier>(); }

    void OnUpdate() override {
        const Entity mode = world.Single<Present<GameModeStateData>>();
        const auto& travel = world.Get<TravelStateData>(mode);
        const Buffer<EnterModeEnemyModifier>& modifiers = world.Get<EnterModeEnemyModifier>(mode);
        // Kept within 0 and 1, so that the experience factor below can't become negative.
        const float deduction = Clamp01(travel.ExpDeductionPercent);
        // Nothing is tagged on this way out, so modifiers that arrive later still reach the
        // enemies present.
        if (modifiers.empty() && std::max({travel.GoldBonusPercent, travel.XpBonusPercent, deduction}) <= 0) return;
        float more = 0;
        for (const EnterModeEnemyModifier& modifier : modifiers) {
            // Pack size values add up, whatever their `IsMultiply` says: 0.2 and 0.3 make packs
            // 1.5 times as large. A sum of zero or less changes nothing, so packs never shrink.
            if (modifier.StatName == packSize) more += modifier.Value;
        }
        if (more > 0) MakePacksLarger(1 + more);

        ForEach<With<EnemyTag>, Without<ModifiedEnemyTag>>([&](Entity enemy, StatHashMap& stats) {
            // Modifiers build on each other in list order: a base of 100 with +20 and then × 1.5
            // gives 180, the other way round 170. Names that the enemy has no stat for are
            // skipped, as `PackSize` is.
            for (const EnterModeEnemyModifier& modifier : modifiers) {
                StatDataElement* stat = stats.Find(modifier.StatName);
                if (!stat) continue;
                stat->SetBaseValue(modifier.IsMultiply ? stat->BaseValue * (1 + modifier.Value)
                                                       : stat->BaseValue + modifier.Value);
            }
            Scale(stats, StatName::GoldDrop, 1 + std::max(travel.GoldBonusPercent, 0.f));
            // Bonus and deduction multiply: a bonus of 0.5 with a deduction of 0.2 gives 1.5 × 0.8
            // = 1.2. Negative bonuses count as none.
            Scale(stats, StatName::ExpDrop, (1 + std::max(travel.XpBonusPercent, 0.f)) * (1 - deduction));
            world.Add(enemy, ModifiedEnemyTag{});
        });
    }

private:
    static void Scale(StatHashMap& stats, Name name, float factor) {
        StatDataElement* stat = factor == 1 ? nullptr : stats.Find(name);
        if (stat) stat->SetBaseValue(stat->BaseValue * factor);
    }

    // The room's enemies are already counted, so those that are added are reported.
    void MakePacksLarger(float factor) {
        // Spawners without an `ElementInfoBuffer` are not visited and not tagged, so they are
        // handled once they have one.
        ForEach<IncludeDisabled, Without<DungeonPackSizeAppliedTag>>(
            [&](Entity spawner, const DungeonEntitySpawner& room, Buffer<ElementInfoBuffer>& elements,
                Buffer<CachedElementCountBuffer>* settled) {
                for (ElementInfoBuffer& element : elements) {
                    element.MinCount = ScaleCount(element.Id, element.MinCount, factor);
                    // Keeps the range valid, with the maximum never below the minimum.
                    element.MaxCount = std::max(ScaleCount(element.Id, element.MaxCount, factor), element.MinCount);
                }
                int added = 0;
                // Counts that were drawn in advance are already in the room's total, so only the
                // difference is reported: 3 enemies at factor 1.5 become 5, which adds 2. Without
                // drawn counts `added` stays 0, and the enemies are counted when they exist.
                for (size_t i = 0; settled && i < settled->size(); ++i) {
                    CachedElementCountBuffer& one = (*settled)[i];
                    added -= one.Count;
                    one.Count = ScaleCount(one.ElementId, one.Count, factor);
                    added += one.Count;
                }
                Count(spawner, room, added);
            });
        ForEach<IncludeDisabled, Without<DungeonPackSizeAppliedTag>>(
            [&](Entity spawner, const DungeonEntitySpawner& room, Buffer<WaveSpawnerInfoBuffer>& waves) {
                int added = 0;
                for (WaveSpawnerInfoBuffer& wave : waves) {
                    added -= wave.Count;
                    wave.Count = ScaleCount(wave.EnemyId, wave.Count, factor);
                    added += wave.Count;
                }
                // Waves that are not counted yet will be counted with their new size.
                Count(spawner, room, world.Has<DungeonCountingSpawnerTag>(spawner) ? added : 0);
            });
    }

    void Count(Entity spawner, const DungeonEntitySpawner& room, int added) {
        if (added > 0) dungeon.CountingEnemyInDungeon(room.OwnerRoomId.ToString(), added);
        // Tagged even if nothing was added, or the next update would scale the counts again.
        world.Add(spawner, DungeonPackSizeAppliedTag{});
    }

    // Pack size applies to ordinary enemies only, not to bosses and chests.
    int ScaleCount(Name id, int count, float factor) const {
        const EnemyRecord* enemy = count > 0 ? enemies.TryGetValue(id.ToString()) : nullptr;
        // Rounds up, so any factor above 1 adds at least one enemy: 1 at 1.2 becomes 2.
        return enemy && !enemy->IsBoss ? static_cast<int>(std::ceil(static_cast<float>(count) * factor)) : count;
    }

    DungeonGameState& dungeon;
    const EnemyBlueprint& enemies;
};

} // namespace

void RegisterEnemyModifiers(SystemList& systems) { systems.Add<ApplyModifierSystem>(); }

} // namespace Game
