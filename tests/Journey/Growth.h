#pragma once
// Makes somebody who has played up to a level, as docs/game.md tells of him: his hero, his cells, and what he has found and
// improved by then. He has the same things each time, and they lie in the bag.
//
//     GrowTo(player, 12);
//     const Packer packer(player);

#include "Journey/Player.h"

void GrowTo(Player& player, int level);
