#pragma once
// Map data of zones, also of zones that are not loaded: bounds and points.

#include "Engine/Base/Format.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"
#include "Engine/Base/Reflect.h"
#include "Engine/Entities/Entity.h"

namespace Game {

enum class PointTypeOption { Teleport, Miner, Dungeon, Boss, Town };
REFLECT_ENUM(PointTypeOption, Teleport, Miner, Dungeon, Boss, Town)

// On the entity of a zone's section.
struct ZoneBlobComponent {
    Name RegionId, ZoneId;
    Vector3 Min, Max; // of its ground
};
struct InteractivePointBlob {
    using Kind = BufferElement;
    Name PointId;
    Vector3 Position;
    PointTypeOption PointType = PointTypeOption::Teleport;
    bool DefaultSeen = false; // on the map from the beginning, else once discovered
    Name Title;               // text key for the map; empty: the zone's name
};

// Id of the map point in a region's town. It is discovered when the hero enters the town.
inline std::string TownPointId(std::string_view region) {
    return Format("[Region{0}] teleport_town_region_{0}", region);
}

// Where a hero arrives who teleports to a lamp, relative to it: beside its pole, not behind it.
inline constexpr Vector3 BesideLamp{-1.2f, 0, -1.2f};

// Map point that the hero discovers by entering its trigger.
struct WorldMapPointComponent {
    Name Id;
    Name RegionId, ZoneId; // must be unlocked
    Vector3 Position;
};
struct TeleportPointComponent {}; // a teleport target that the hero has to discover
struct UnlockTag {};              // discovered

} // namespace Game
