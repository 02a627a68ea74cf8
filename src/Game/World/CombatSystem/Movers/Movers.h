#pragma once
// How abilities move what they make and whom they hit: curves, arcs, orbits and leaps, pushes and turns; and how large
// it all is.

#include "Engine/Base/Reflect.h"
#include "Engine/Inject/Container.h"

namespace Game {

// Turns all the time.
struct SpinRotation {
    float DegreesPerSecond = 120;
    float CurrentAngle = 0; // radians
    REFLECT(SpinRotation, DegreesPerSecond)
};

void InstallMovers(Container& project);

} // namespace Game
