#pragma once
// Where something is in the region that he is in, as the arrows of quests show it to him.

#include "Journey/Player.h"

class Guide {
public:
    explicit Guide(Player& player) : player(player) {}

    std::vector<Engine::Vector3>
    HomesOf(const std::string& enemy) const; // in open zones, the best first; anybody's without
    std::optional<Engine::Vector3> PlaceOf(const std::string& id) const; // a spawner, or a part of what it makes
    std::optional<Engine::Vector3> LampOf(const std::string& zone) const;

private:
    Player& player;
};
