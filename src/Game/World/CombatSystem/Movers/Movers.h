#pragma once
// How abilities move what they make and whom they hit: curves, arcs, orbits and leaps, pushes and turns; and how large
// it all is.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallMovers(Container& project);

} // namespace Game
