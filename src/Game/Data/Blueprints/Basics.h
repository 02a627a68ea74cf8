#pragma once
// Types shared by the design tables: item types, rarities, stats by name.

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"
#include "Engine/Base/Ordered.h"
#include "Kit/DataManager/BlueprintReader.h"

namespace Game {

enum class Rarity { None, Common, Rare, Epic, Legendary, Mythic };
REFLECT_ENUM(Rarity, None, Common, Rare, Epic, Legendary, Mythic)

enum class ItemRotation { Up, Right, Down, Left };
REFLECT_ENUM(ItemRotation, Up, Right, Down, Left)

enum class CounterType { Slash, Impact, Magic, Blast };
REFLECT_ENUM(CounterType, Slash, Impact, Magic, Blast)

enum class EnemyType { Fleshy, Armored, Ethereal, None };
REFLECT_ENUM(EnemyType, Fleshy, Armored, Ethereal, None)

// In a namespace, since the ability kit has other types of these names.
namespace Blueprints {

enum class ItemType {
    Weapon,
    Armor,
    Accessory,
    Pet,
    GemStone,
    Misc,
    Shoes,
    Helmet,
    Gloves,
    Food,
    Potion,
    Shield,
    Equipment
};
REFLECT_ENUM(ItemType, Weapon, Armor, Accessory, Pet, GemStone, Misc, Shoes, Helmet, Gloves, Food, Potion, Shield,
             Equipment)

enum class TargetType { Character, WeaponGroup, WeaponId, Self, Weapon, SubCategory };
REFLECT_ENUM(TargetType, Character, WeaponGroup, WeaponId, Self, Weapon, SubCategory)

// An ability with its level.
struct AbilityRecord {
    std::string AbilityName;
    int AbilityLevel = 0;
    REFLECT(AbilityRecord, AbilityName, AbilityLevel)
};

} // namespace Blueprints

using StatDictionary = OrderedMap<Name, float>;

// All float columns of a row as stats, by column name. `MaxHealth` also sets `Health`.
StatDictionary StatsOf(const TypeInfo& type, const void* row);
template<class Row> StatDictionary StatsOf(const Row& row) { return StatsOf(TypeOf<Row>(), &row); }

} // namespace Game
