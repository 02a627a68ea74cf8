#pragma once
// Everything that text files may name of how battles look, and what scenes say of their units.

#include "Engine/Entities/System.h"

namespace Foundation {

void RegisterAbilityViews(SystemList& systems);
void RegisterViewComponents(); // the names alone, for scenes that are loaded before there is a world

} // namespace Foundation
