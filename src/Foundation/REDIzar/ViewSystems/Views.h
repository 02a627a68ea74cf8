#pragma once
// Registers the view and authoring components of the ability system for text files.

#include "Engine/Entities/System.h"

namespace Foundation {

void RegisterAbilityViews(SystemList& systems);
void RegisterViewComponents(); // only the component names, for scenes that are loaded before a world exists

} // namespace Foundation
