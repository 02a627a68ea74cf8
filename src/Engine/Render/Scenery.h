#pragma once
// Marks objects that are pure decoration: a land, a house, a statue. In a scene that is converted to entities
// (EntityScene.h) the object, with everything below it, is copied as it is and exists while its section is loaded.
//
//     Wood position=0,0,80 section=2  Scenery  Land SortingLayer=Background

#include "Engine/Scene/Object.h"

namespace Engine {

struct Scenery : Component {};

void RegisterScenery();

} // namespace Engine
