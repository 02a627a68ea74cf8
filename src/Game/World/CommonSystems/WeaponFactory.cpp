/*
 * Creates a weapon from an item and hangs it on the owner's holder. The item supplies the current
 * stats, its record the view and abilities, and the counter table the multipliers per enemy type.
 * The owner must already have a holder and a team, which CreateUnit and HeroFactory provide for
 * the hero.
 */
#include "Game/World/CommonSystems/WeaponFactory.h"

#include "Foundation/EntityCore/EntityFactory.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Game/World/CommonSystems/Components.h"

namespace Game {

Entity WeaponFactory::CreateEntity(World& world, const std::shared_ptr<Item>& item, Entity owner) {
    // An item without weapon data yields an empty entity, so callers must check the result.
    auto* record = dynamic_cast<const WeaponRecord*>(item->StaticData);
    if (!record || record->ItemType != Blueprints::ItemType::Weapon) return {};
    auto counter = EnumValue(TypeOf<CounterType>(), record->CounterType);
    // Thrown before the entity is created, so no half-built weapon stays in the world.
    if (!counter) throw Error("Unknown counter type: {0}", record->CounterType);

    Entity weapon = CreatePlaced(world);
    world.Add(weapon, WeaponInfo{record->Id, item->Id, {}, static_cast<CounterType>(*counter)});
    auto& against = world.Ensure<WeaponCounterInfo>(weapon);
    for (const Counter& one : counters.GetDataById(record->CounterType).Counters)
        against.push_back({one.EnemyType, one.Multiplier});
    StatHashMap stats;
    for (const auto& [name, value] : item->GetCurrentStatsDict()) stats.Add(name, value);
    world.Add(weapon, std::move(stats));
    AddViewAssetPathComponent(world, weapon, record->WeaponViewAssetPath, true);
    world.Add(weapon, Buffer<StatChangeElement>());
    world.AddSwitched(weapon, OnStatChangeTag{}, false);
    auto& requests = world.Ensure<RequestAddOrUpgradeAbility>(weapon);
    for (const WeaponAbilityRecord& ability : record->WeaponAbilities)
        requests.emplace_back(ability.WeaponAbilityName, ability.WeaponAbilityLevel);
    if (record->WeaponAbilities.size() > 1) world.Add(weapon, CasterStopActivateAbilityTag{});

    const Entity holder = world.Get<WeaponHolderComponent>(owner).Value;
    // The team is copied once; a later change of the owner's team does not reach the weapon.
    world.Add(weapon, TeamOwnerId{world.Get<TeamOwnerId>(owner).Value});
    world.Add(weapon, WeaponHolderOwner{holder});
    world.Add(weapon, WeaponOwner{owner});
    world.Add(weapon, Parent{holder});
    world.Add(weapon, WeaponInit{});
    world.Add(weapon, WeaponAimToTarget{});
    world.Add(weapon, Buffer<LinkedEntity>{{weapon}});
    auto& held = world.Edit<LinkedEntity>(holder);
    // Weapons destroyed earlier stay listed in the holder's group; without this step the list
    // would grow with each change.
    held.RemoveIf([&](LinkedEntity one) { return !world.Exists(one.Value); }); // left by earlier changes of the pack
    held.push_back({weapon});
    return weapon;
}

} // namespace Game
