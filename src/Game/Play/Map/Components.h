#pragma once
// The darkness over a zone, and the lamp that ends it.

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"
#include "Engine/Entities/Entity.h"

namespace Game {

struct UnlockZonePointComponent { // on the lamp
    Name RegionId, ZoneId;
};
struct UnlockPointPlace { // on the section of its zone, also while that sleeps
    using Kind = BufferElement;
    Vector3 Position;
};
struct ZoneCoverComponent { // on what keeps the hero out of a locked zone
    Name RegionId, ZoneId;
};

} // namespace Game
