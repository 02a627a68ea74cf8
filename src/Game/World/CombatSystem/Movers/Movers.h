#pragma once
// Movement by abilities: Bézier curves, parabolas, orbits, leaps, knockback, rotation. Also sizes and colliders.

#include "Engine/Base/Reflect.h"
#include "Engine/Inject/Container.h"

namespace Game {

// Continuous rotation.
struct SpinRotation {
    float DegreesPerSecond = 120;
    float CurrentAngle = 0; // radians
    REFLECT(SpinRotation, DegreesPerSecond)
};

void InstallMovers(Container& project);

} // namespace Game
