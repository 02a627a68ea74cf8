#pragma once
// Reads lands while the game goes on. Only this module includes it.

#include "Engine/Render/LandPlan.h"

#include <future>

namespace Engine {

// With its floor, on another thread. A mistake is thrown here, or by the future.
std::future<std::shared_ptr<LandPlan>> ReadLandBeside(const std::string& address);

// On the main thread, before a floor with that picture is looked for.
void LearnFoot(Name picture);

} // namespace Engine
