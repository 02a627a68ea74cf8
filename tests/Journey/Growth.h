#pragma once
// Creates the typical progress of a player of some level (docs/game.md): hero, backpack cells and items. The result is the
// same each time; the items are unpacked.
//
//     GrowTo(player, 12);
//     const Packer packer(player);

#include "Journey/Player.h"

void GrowTo(Player& player, int level);
