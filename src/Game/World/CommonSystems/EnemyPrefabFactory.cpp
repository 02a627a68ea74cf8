/*
 * Builds an enemy from its record. CreateEntity makes the unit from the first level row and adds
 * body, tags and scale; AddEnemyBehaviour then attaches its home and AI states, and
 * ApplyStatModifiers scales its stats for the actual level. The order matters: the modifiers edit
 * the stat map that the unit already has, and the boss branch changes a component that
 * AddEnemyBehaviour adds.
 */
#include "Game/World/CommonSystems/EnemyPrefabFactory.h"

#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/World/CommonSystems/Components.h"

namespace Game {

Entity EnemyPrefabFactory::CreateEntity(World& world, const UnitData<EnemyRecord>& data, const EnemyHome& home,
                                        bool canAggro) {
    const EnemyRecord& record = data.Unit;
    // Levels[0] is read here and in AddEnemyBehaviour, so an empty list has to stop before
    // anything is created. Level 0 is accepted.
    if (record.Levels.empty() || data.Level < 0)
        throw Error("There is no enemy {0} of level {1}", record.Id, data.Level);
    const StatDictionary stats = record.Levels[0].GetStatDictionary();
    Entity enemy = CreateUnit(world, data, stats,
                              {.MovementSpeed = stats.at("MovementSpeed"), .RotateSpeed = stats.at("RotateSpeed")});
    if (!record.IsUsingCustomCollider)
        AddBody(world, enemy, {1, 1, 2}, PhysicLayerMask::Monster, PhysicLayerMask::AbilityEffect);

    // The level acts only through these factors, as the stats above come from the first row at
    // every level. Without an entry for the record's type, they stay unscaled.
    auto* growth = levels.TryGetValue(record.LevelModType);
    const EnemyLevelModRecord* factors = growth ? &growth->GetLevelModRecord(data.Level) : nullptr;
    // An id that is empty or only spaces counts as no pool, and the enemy then gets neither
    // component.
    if (factors && factors->MonsterModifierPoolId.find_first_not_of(' ') != std::string::npos) {
        world.Add(enemy, MonsterModifierPoolId{factors->MonsterModifierPoolId});
        world.Add(enemy, Buffer<MonsterModifierElement>());
    }
    world.AddSwitched(enemy, UntargetableTag{}, true);
    if (!record.IsBoss) {
        world.Add(enemy, UntargetableUntilAbilitiesReadyTag{});
        if (record.UntargetableUntilTransform) world.Add(enemy, UntargetableUntilTransformTag{});
    }
    world.Add(enemy, TagComponent{"Enemy"});
    world.Add(enemy, TeamOwnerId{2});
    if (record.IsBoss) world.Add(enemy, BossTag{});
    if (record.IsUseQueueAbility) world.Add(enemy, CasterStopActivateAbilityTag{});
    const float scale = record.Levels[0].SpawnScale;
    world.Add(enemy, EnemyScaleComponent{scale});
    world.Edit<LocalTransform>(enemy).Scale = scale;

    AddEnemyBehaviour(world, enemy, data, home, canAggro);
    if (factors) ApplyStatModifiers(world, enemy, *factors);
    if (record.IsBoss) { // a boss gets its AI when its fight begins
        // Has to follow AddEnemyBehaviour, which adds this component. The guard state stays
        // enabled meanwhile.
        world.Switch<EnemyAggroComponent>(enemy, false);
        world.Add(enemy, ForceCancelQueuedAbility{});
    }
    return enemy;
}

void EnemyPrefabFactory::AddEnemyBehaviour(World& world, Entity enemy, const UnitData<EnemyRecord>& data,
                                           const EnemyHome& home, bool canAggro) {
    const EnemyLevelRecord& row = data.Unit.Levels[0];
    world.Add(enemy, EnemyTag{home.Id, data.Level, data.Unit.EnemyType});
    if (home.IsWave || data.Unit.HasWeakPoint) world.Add(enemy, WeakPoint{data.Unit.WeakPoint});
    world.Add(enemy, EnemyAggroComponent{.SpawnPointId = home.SpawnPointId,
                                         .PoiId = home.Id,
                                         .SpawnPosition = home.Position,
                                         .SpawnRange = home.SpawnRange,
                                         .EnemyLevel = data.Level,
                                         .OutRangeThreshold = row.OutRangeThreshold,
                                         .RePositionThreshold = row.RePositionThreshold,
                                         .GuardThreshold = params.EnemyGuardThreshold});
    world.AddSwitched(enemy, AggroAlertSourceTag{home.IsWave ? Name() : home.SpawnPointId}, false);
    if (!canAggro) world.Add(enemy, DisableAggroTag{});
    // The state tags are all added now, so a later change of state only needs to switch them. A
    // new enemy starts on guard.
    world.AddSwitched(enemy, GuardStateTag{}, true);
    world.AddSwitched(enemy, ReturnGuardStateTag{}, false);
    world.AddSwitched(enemy, AggroStateTag{}, false);
    world.AddSwitched(enemy, RepositionStateTag{}, false);
    world.AddSwitched(enemy, NoticingStateTag{}, false);
    world.AddSwitched(enemy, ApplyEnemyPowerModifier{}, false);
}

// Multiplies base values in place, so a second call would compound: 100 with factor 1.5 becomes
// 150, then 225. A factor for a stat that the enemy lacks is skipped, not added.
void EnemyPrefabFactory::ApplyStatModifiers(World& world, Entity enemy, const EnemyLevelModRecord& factors) {
    auto& stats = world.Edit<StatHashMap>(enemy);
    for (const auto& [name, factor] : factors.GetStatDictionary()) {
        if (StatDataElement* stat = stats.Find(name)) stat->SetBaseValue(stat->BaseValue * factor);
    }
}

} // namespace Game
