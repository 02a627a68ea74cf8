#pragma once

#include "Engine/Base/Math.h"

namespace Game {

struct CloseWorldMapSignal {}; // something was chosen on the map: the world is to be seen
struct TrackingPointSignal {   // the player wants to find the way to it
    std::string Id;
    Vector3 Position;
    std::string Type; // as PointTypeOption calls it
};
struct UnTrackPointSignal {
    std::string Id;
};

} // namespace Game
