#pragma once
// Everything that moves by itself, for those who need it all.

#include "Engine/Animation/Animator.h"
#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Timeline.h"
#include "Engine/Animation/TweenAnimation.h"

namespace Engine {

// Lets text files name the components, and addresses find figures, timelines and animators. Once, before the first
// scene.
void RegisterAnimation();

} // namespace Engine
