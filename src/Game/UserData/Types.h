#pragma once
// The player's saved records, for all modules of the game: heroes, items, settings. Their managers are asked through the
// other headers of this module.

#include "Game/UserData/Collectibles.h"
#include "Game/UserData/Progress.h"
#include "Game/UserData/UserProfile.h"
