#pragma once
// The player's saved records, for all modules of the game: heroes, items, settings. Their managers are asked through the
// other headers of this module.

#include "Game/Rules/UserData/Collectibles.h"
#include "Game/Rules/UserData/Progress.h"
#include "Game/Rules/UserData/UserProfile.h"
