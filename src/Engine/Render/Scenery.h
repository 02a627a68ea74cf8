#pragma once
// What stands in a region only to be seen: a land, a house, a statue. In a scene whose objects become entities
// (EntityScene.h) this one, with all below it, is there as it is while its section is.
//
//     Wood position=0,0,80 section=2  Scenery  Land SortingLayer=Background

#include "Engine/Scene/Object.h"

namespace Engine {

struct Scenery : Component {};

void RegisterScenery();

} // namespace Engine
