#pragma once
// What a player does in this game, each time until it is done.
//
//     Deeds deeds(player);
//     deeds.HuntFor("main_2_wolves", "Wolf", {15, 0, 26});
//     deeds.Claim();

#include "Journey/Player.h"

#include <functional>

class Deeds {
public:
    explicit Deeds(Player& player) : player(player) {}

    void GoTo(Engine::Vector3 place, float near = 1); // around what is in the way; fights whoever follows him
    void Hunt(const std::string& enemy, const std::function<bool()>& isEnough, Engine::Vector3 home);
    void HuntFor(const std::string& task, const std::string& enemy, Engine::Vector3 home);
    void GrowTo(int level, Engine::Vector3 home);
    void EarnGold(int amount, Engine::Vector3 home);
    void Play(const std::string& task, Engine::Vector3 place); // of a place where something happens
    void Claim();                                              // what the quests owe him
    void Build(const std::string& building, Engine::Vector3 plot, float seconds);
    void Light(Engine::Vector3 lamp);                             // the way to a dark zone; earns what its oil costs
    void Pack(const std::string& thing, const std::string& cell); // the pack is open
    void Improve(int times);                                      // the thing that lies first in his pack

    bool IsDone(const std::string& task);
    int Gold();

private:
    void Settle(); // closes what has opened by itself; gets up again
    Engine::Entity Nearest(const std::string& enemy, float within);
    void Fight(Engine::Entity foe);

    Player& player;
};
