/*
 * Builds the hero on top of the unit that the base factory creates, then adds his tags, scales his
 * stats by level and starts the bonuses of his items. The character must already be selected in
 * the profile, because the new entity and its stats are written back to the selected one. Level
 * scaling edits the stat map that CreateUnit added, so it cannot come earlier.
 */
#include "Game/World/CommonSystems/HeroFactory.h"

#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/World/CommonSystems/Components.h"

namespace Game {

void LetFightByHimself(World& world, Entity hero, const MiscParam& params) {
    // Ranges are stored squared, to be compared with squared distances without a root: a vision
    // range of 6 becomes 36. The tag is added switched off, so adding it does not start auto-play
    // yet.
    world.AddSwitched(hero,
                      PlayerInIdleModeTag{.JoyStickWaitToIdleTime = params.JoyStickWaitToIdleTime,
                                          .IdleVisionRangeSq = params.IdleVisionRange * params.IdleVisionRange,
                                          .IdleAttackRangeSq = params.IdleAttackRange * params.IdleAttackRange},
                      false);
}

Entity HeroFactory::CreateEntity(World& world, const UnitData<CharacterRecord>& data) {
    // The first row is used at any level; ApplyLevel multiplies it later. `at` throws if the
    // record has no rows, or below if it names no movement speed.
    const StatDictionary stats = data.Unit.Levels.at(0).GetStatDictionary();
    Entity hero = CreateUnit(world, data, stats,
                             {.MovementSpeed = stats.at("MovementSpeed"),
                              .RotateSpeed = 50,
                              .StoppingDistance = 0.05f,
                              .AutoBraking = false});
    if (!data.Unit.IsUsingCustomCollider)
        AddBody(world, hero, {1, 10, 2}, PhysicLayerMask::Player, PhysicLayerMask::Everything);

    world.Add(hero, AggroableTag{});
    world.Add(hero, TagComponent{"Character"});
    world.Add(hero, TeamOwnerId{1});
    world.Add(hero, CharacterTag{});
    // Other code finds the hero through this link, for example ShowGrowthSystem when it shows
    // gained experience.
    if (Character* character = user.GetSelectedCharacter()) character->CharacterEntity = hero;

    world.AddSwitched(hero, ShowExpTextComponent{}, false);
    world.AddSwitched(hero, ShowGoldTextComponent{}, false);
    world.AddSwitched(hero, PlayerInTownTag{}, false);
    if (unlocks.IsFeatureUnlocked(params.IdleFeatureId)) LetFightByHimself(world, hero, params);
    world.Add(hero, CharacterCommonMisc{params.DistanceToEnemyNearby * params.DistanceToEnemyNearby,
                                        params.OutOfCombatMovementSpeed, params.OutOfCombatMovementAcceleration,
                                        params.OutOfCombatMovementDeceleration, params.EnemyInWeaponRangePadding});
    world.AddSwitched(hero, EnemyNearCharacterTag{}, false);
    world.AddSwitched(hero, EnemyTargetingCharacterTag{}, false);
    world.AddSwitched(hero, EnemyInWeaponRangeTag{}, false);
    world.AddSwitched(hero, InitAccessingZoneTag{}, false);
    world.AddSwitched(hero, InitInteractingTag{}, false);
    world.AddSwitched(hero, UntargetableTag{}, false);
    // Follows the player's AFK setting alone, so a hero without the unlocked feature carries this
    // tag too.
    world.AddSwitched(hero, DisableIdleModeTag{}, !user.IsEnableAfkMode());

    ApplyLevel(world, hero, data);
    user.InitializeBonuses().Forget();
    return hero;
}

// Only the stats that the hero's record names grow with his level.
void HeroFactory::ApplyLevel(World& world, Entity hero, const UnitData<CharacterRecord>& data) {
    // Factors come from the row of the hero's current level, while the values they multiply come
    // from the first level.
    const StatDictionary factors =
        levels.GetDataById(data.Unit.LevelModType).GetLevelModRecord(data.Level).GetStatDictionary();
    StatDictionary current = data.Unit.Levels.at(0).GetStatDictionary();
    auto& stats = world.Edit<StatHashMap>(hero);
    // With a base of 100 and a factor of 1.5 the stat becomes 150. Each entry multiplies the
    // present base, so a stat listed twice would reach 225. A stat without a factor keeps its
    // base.
    for (const FavoriteStatRecord& favorite : data.Unit.FavoriteStats) {
        const Name name = favorite.FavoriteStat;
        auto factor = factors.find(name);
        if (factor == factors.end()) continue;
        StatDataElement* stat = stats.Find(name);
        if (stat) stat->SetBaseValue(stat->BaseValue * factor->second);
        // Read back after the change, so the profile gets the scaled value, or 0 if the entity
        // lacks the stat.
        current[name] = stat ? stat->BaseValue : 0;
    }
    if (Character* character = user.GetSelectedCharacter()) character->CurrentStats = std::move(current);
}

} // namespace Game
