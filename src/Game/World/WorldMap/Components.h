#pragma once
// What maps know of the world, also of zones that sleep: how far each reaches and what stands in it.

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
    bool DefaultSeen = false; // on the map from the beginning; else once the hero has been there
};

// Where somebody stands who comes by a lamp: beside it, not behind its pole.
inline constexpr Vector3 BesideLamp{-1.2f, 0, -1.2f};

// A point that the hero comes to know by walking into it.
struct WorldMapPointComponent {
    Name Id;
    Name RegionId, ZoneId; // that must be open
    Vector3 Position;
};
struct TeleportPointComponent {}; // he can come back to it from anywhere
struct UnlockTag {};              // he knows it

} // namespace Game
