#pragma once
// Reads land plans on a background thread. Internal header of this module.

#include "Engine/Render/LandPlan.h"

#include <future>

namespace Engine {

// Generates the plan and its floor on another thread. Errors are thrown here or by the future.
std::future<std::shared_ptr<LandPlan>> ReadLandBeside(const std::string& address);

// Registers a picture, so that its foot can be measured on other threads (LandFloor.cpp). Main thread only.
void LearnFoot(Name picture);

} // namespace Engine
