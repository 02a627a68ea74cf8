#pragma once
// Components of locked zones: the lamp that unlocks a zone, and the obstacle that keeps the hero out of it.

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"
#include "Engine/Entities/Entity.h"

namespace Game {

struct UnlockZonePointComponent { // on the lamp
    Name RegionId, ZoneId;
    Name MapPointId; // travel point at the lamp; empty if there is none
};
struct UnlockPointPlace { // on the zone's section: known even if the zone is not loaded
    using Kind = BufferElement;
    Vector3 Position;
};
struct ZoneCoverComponent { // on the obstacle
    Name RegionId, ZoneId;
};

} // namespace Game
