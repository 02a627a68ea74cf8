#pragma once
// What somebody has who has played up to a level, and two ways to pack it: the things with the highest numbers first, each
// where there is room; or so that all of them together do the most.
//
//     Packs packs(player);
//     packs.Outfit(12);                          // the same things each time
//     const PackStrength strength = packs.Pack(true);
//     player.Start();                            // with them

#include "Journey/Player.h"

struct PackStrength {
    float Damage = 0; // a second, on one target
    float Health = 0; // that it takes until he falls; armour counts
    std::string Things;
};

class Packs {
public:
    explicit Packs(Player& player) : player(player) {}

    void Outfit(int level); // level, hero, cells and finds; they lie in the bag
    PackStrength Pack(bool isCareful);

private:
    Player& player;
};
