#pragma once
// Saved records of the player: profile, items, progress. Use their managers, in the other headers of this module.

#include "Game/Rules/UserData/Collectibles.h"
#include "Game/Rules/UserData/Progress.h"
#include "Game/Rules/UserData/UserProfile.h"
