#pragma once
// Positions of spawners and lamps in the current region, from the data that the arrows of quests use.

#include "Journey/Player.h"

class Guide {
public:
    explicit Guide(Player& player) : player(player) {}

    // At most three spawners of an enemy in unlocked zones, the best first; of all enemies if `enemy` is empty.
    std::vector<Engine::Vector3> HomesOf(const std::string& enemy) const;
    std::optional<Engine::Vector3> PlaceOf(const std::string& id) const; // of a spawner or something that it creates
    std::optional<Engine::Vector3> LampOf(const std::string& zone) const;

private:
    Player& player;
};
