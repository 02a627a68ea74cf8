#pragma once
// The worlds that run in the frame of the application, and the one that everybody means who is not told which.

#include "Engine/Base/Subscription.h"

namespace Engine {

class World;

// The world takes part in every frame until the subscription ends.
[[nodiscard]] Subscription RunInFrame(World& world);
void UpdateWorlds(float delta);

World* DefaultWorld(); // none before the play scene, and none after it
void SetDefaultWorld(World* world);

} // namespace Engine
