#pragma once
// Includes all animation headers, and registers their components.

#include "Engine/Animation/Animator.h"
#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Timeline.h"
#include "Engine/Animation/TweenAnimation.h"

namespace Engine {

// Registers the components for text files, and the loaders of figures, timelines and animators. Call it once, before
// the first scene.
void RegisterAnimation();

} // namespace Engine
