#pragma once
// A finger that taps, pulls and walks wherever chance leads it, as a child would, all day long: screens that no sensible
// player opens in that order, talks that are left in the middle, a program that is closed at any moment.
//
//     Finger(player, deeds, 7).Play(600);                  // for ten minutes of the real clock

#include "Journey/Deeds.h"

#include <random>

class Finger {
public:
    Finger(Player& player, Deeds& deeds, unsigned seed) : player(player), deeds(deeds), chance(seed) {}

    void Play(double seconds); // throws an Error when something goes wrong, with what was done before

private:
    int Chance(int below) { return static_cast<int>(chance() % static_cast<unsigned>(below)); }
    Engine::Vector2 Anywhere() { return {static_cast<float>(Chance(1080)), static_cast<float>(Chance(1920))}; }
    void Do();
    void Touch(Engine::Vector2 from, Engine::Vector2 to);
    void TapAControl();
    void Walk();
    void FindWayBack(); // to where he can walk
    void Restart();
    void Note(std::string deed);

    Player& player;
    Deeds& deeds;
    std::mt19937 chance;
    std::vector<std::string> last; // what was done
    int level = 1;
};
