#pragma once

#include "Engine/Base/Math.h"

namespace Game {

struct CloseWorldMapSignal {}; // closes the maps: the player has chosen something on them
struct TrackingPointSignal {   // the player tracks a point
    std::string Id;
    Vector3 Position;
    std::string Type; // a PointTypeOption; empty for quest targets
};
struct UnTrackPointSignal {
    std::string Id;
};

} // namespace Game
