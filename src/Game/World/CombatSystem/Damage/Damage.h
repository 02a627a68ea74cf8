#pragma once
// Damage pipeline: critical hits, armour, barriers and shields; stun, blindness and other conditions;
// feedback; power and modifiers of enemies.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallDamage(Container& project);

} // namespace Game
