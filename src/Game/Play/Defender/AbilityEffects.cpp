/*
 * Turns the picks of the player into ability requests and stat values on entities. `acquired`
 * holds what was picked and `granted` where it went. A pick is recorded first and then applied to
 * the entities that exist; when hero or object come back as new entities, the last pick of each
 * ability is applied again. Clearing empties both lists and sends the removal requests one frame
 * later.
 */
#include "Game/Play/Defender/AbilityEffects.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Play/Defender/Components.h"
#include "Game/Play/Defender/DefenderStatName.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/GameMode/Signals.h"
#include "Game/World/WorldController/WayfarWorldController.h"

namespace Game {

void DefenderAbilityEffectService::Initialize() {
    subscriptions += signals.Subscribe<DefenderAbilityPickedSignal>(
        [this](const DefenderAbilityPickedSignal& signal) { OnAbilityPicked(signal.Choice); });
    // Both signals may arrive for the same stage. The second then finds the lists empty and does
    // nothing.
    subscriptions += signals.Subscribe<DefenderStageClearedSignal>([this] { ClearAllAbilities(); });
    subscriptions += signals.Subscribe<DungeonUnloadCompletedSignal>([this] { ClearAllAbilities(); });
    subscriptions += signals.Subscribe<DefendObjectSpawnedSignal>(
        [this](const DefendObjectSpawnedSignal& signal) { RegrantDefendObjectAbilities(signal.Entity); });
    subscriptions += signals.Subscribe<PlayerRespawnSingal>([this](const PlayerRespawnSingal& signal) {
        // Other respawns are ignored. The task runs on by itself, since a signal handler cannot
        // wait for it.
        if (signal.isRevive && !acquired.empty()) RegrantWeaponAbilities().Forget();
    });
}

void DefenderAbilityEffectService::OnAbilityPicked(const DefenderAbilityChoice& choice) {
    // Recorded before any check, so a pick without a living world or target is not lost: the
    // grants after a revival or spawn read it from here. A repeated pick extends the same entry.
    auto& ability = acquired[choice.Record->Id];
    ability.Record = choice.Record;
    ability.Picks.push_back(choice);
    if (!worlds.IsWorldAlive()) return;
    World& world = *worlds.WorldInstance();

    if (ToApplyTarget(choice.Record->Target) == DefenderAbilityApplyTarget::DefendObject) {
        // Without an object the pick waits in `acquired` until DefendObjectSpawnedSignal.
        const Entity object = world.OnlyOne<Present<DefendObjectTag>>();
        if (object) return GrantAbility(world, object, choice);
        return Log::Warning("DefenderAbilityEffectService: no defend object entity to apply the picked ability to.");
    }
    const Entity hero = world.OnlyOne<Present<CharacterTag>>();
    if (!hero) return Log::Warning("DefenderAbilityEffectService: no hero entity to apply the picked ability to.");
    GrantToWeapons(world, hero, choice);
}

void DefenderAbilityEffectService::GrantToWeapons(World& world, Entity hero, const DefenderAbilityChoice& choice) {
    // Weapons in flight are not children of the hero's holder.
    world.ForEach<With<StatHashMap>>([&](Entity weapon, const WeaponOwner& owner) {
        if (owner.Value == hero) GrantAbility(world, weapon, choice);
    });
}

// A revived hero is a new entity, with new weapons. They exist a few frames after the signal.
Task<> DefenderAbilityEffectService::RegrantWeaponAbilities() {
    const CancelToken token = lifetime.Token();
    co_await Frames(3, token);
    // The world can end during the wait, so it is checked and fetched only afterwards.
    if (!worlds.IsWorldAlive()) co_return;
    World& world = *worlds.WorldInstance();
    const Entity hero = world.OnlyOne<Present<CharacterTag>>();
    // Also read after the wait: abilities cleared in the meantime are not granted again.
    for (const auto& [id, ability] : acquired) {
        if (hero && ToApplyTarget(ability.Record->Target) == DefenderAbilityApplyTarget::Hero)
            GrantToWeapons(world, hero, ability.Picks.back());
    }
}

// A revived object is a new entity without abilities.
void DefenderAbilityEffectService::RegrantDefendObjectAbilities(Entity object) {
    // Only the last pick counts. An ability raised from level 1 to 3 is requested at level 3 right
    // away, without the steps between.
    for (const auto& [id, ability] : acquired) {
        if (ToApplyTarget(ability.Record->Target) == DefenderAbilityApplyTarget::DefendObject)
            GrantAbility(*worlds.WorldInstance(), object, ability.Picks.back());
    }
}

// Requests the ability and writes the stats of its level to the target. Serves first picks,
// upgrades and new entities alike.
void DefenderAbilityEffectService::GrantAbility(World& world, Entity target, const DefenderAbilityChoice& choice) {
    const std::string& id = choice.Record->Id;
    // Ensure keeps requests that are already waiting, so several abilities can be granted to one
    // target in a row.
    world.Ensure<RequestAddOrUpgradeAbility>(target).emplace_back(id, choice.Level, id);
    // Noted for each grant, so an upgrade enters the same pair again.
    granted.emplace_back(target, id);
    const DefenderAbilityLevelRecord* level = choice.Record->TryGetLevelRecord(choice.Rarity);
    auto* stats = world.TryEdit<StatHashMap>(target);
    // The ability stays requested and noted; only its stats are left out.
    if (!level || !stats) return;
    for (const auto& [name, value] : DefenderStatName::GetAbilityStats(*choice.Record, *level)) {
        // Replaces the value instead of adding to it: 0.1 from the first level and 0.2 from the
        // second give 0.2, not 0.3.
        if (stats->Find(name))
            stats->SetStatValue(name, value);
        else
            stats->Add(name, value);
    }
}

void DefenderAbilityEffectService::ClearAllAbilities() {
    acquired.clear();
    // The list is handed over whole. What is granted during the wait goes into the fresh list and
    // is not removed with the old one.
    if (!granted.empty()) RemoveGrantedAbilities(std::exchange(granted, {})).Forget();
}

// Waits a frame, since the signal comes from a system in the middle of a frame.
Task<> DefenderAbilityEffectService::RemoveGrantedAbilities(std::vector<std::pair<Entity, std::string>> removed) {
    const CancelToken token = lifetime.Token();
    co_await NextFrame(token);
    if (!worlds.IsWorldAlive()) co_return;
    World& world = *worlds.WorldInstance();
    for (const auto& [who, id] : removed) {
        // Weapons and objects may have been destroyed since they got the ability.
        if (world.Exists(who)) world.Ensure<RequestRemoveAbility>(who).push_back({id});
    }
}

} // namespace Game
