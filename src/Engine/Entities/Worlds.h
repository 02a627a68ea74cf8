#pragma once
// The ECS worlds that the application updates in each frame, and the default one.

#include "Engine/Base/Subscription.h"

namespace Engine {

class World;

// Updates the world in every frame until the subscription ends.
[[nodiscard]] Subscription RunInFrame(World& world);
void UpdateWorlds(float delta);

World* DefaultWorld(); // the play scene's; null before and after it
void SetDefaultWorld(World* world);

} // namespace Engine
