#pragma once
// What several design tables share: kinds of items, rarities, stats by name.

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

// Names that mean something else in the ability kit.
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

// An ability that a unit or an item has.
struct AbilityRecord {
    std::string AbilityName;
    int AbilityLevel = 0;
    REFLECT(AbilityRecord, AbilityName, AbilityLevel)
};

} // namespace Blueprints

using StatDictionary = OrderedMap<Name, float>;

// Every column of a row that holds a decimal number is the stat of its name. Whoever has a greatest health has that
// health at first.
StatDictionary StatsOf(const TypeInfo& type, const void* row);
template<class Row> StatDictionary StatsOf(const Row& row) { return StatsOf(TypeOf<Row>(), &row); }

} // namespace Game
