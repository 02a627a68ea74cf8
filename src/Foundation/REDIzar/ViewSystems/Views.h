#pragma once
// Everything that text files may name of how battles look, and what scenes say of their units.

#include "Engine/Entities/System.h"

namespace Foundation {

void RegisterAbilityViews(SystemList& systems);

} // namespace Foundation
