#pragma once
// Registers the view and authoring components of the ability system for text files.

#include "Engine/Entities/System.h"

namespace Foundation {

void RegisterAbilityViews(SystemList& systems);

} // namespace Foundation
