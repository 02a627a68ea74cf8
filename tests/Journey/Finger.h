#pragma once
// Monkey test: plays with random touches, and restarts the game, reloads it, switches accounts and changes the clock at
// any moment. Finds crashes, logged errors and screens without a way back.
//
//     Finger(player, deeds, 7).Play(600);                  // random seed 7, for ten minutes of real time

#include "Journey/Deeds.h"

#include <random>

class Finger {
public:
    Finger(Player& player, Deeds& deeds, unsigned seed) : player(player), deeds(deeds), chance(seed) {}

    void Play(double seconds); // throws the first logged error, with the last actions before it

private:
    int Chance(int below) { return static_cast<int>(chance() % static_cast<unsigned>(below)); }
    Engine::Vector2 Anywhere() { return {static_cast<float>(Chance(1080)), static_cast<float>(Chance(1920))}; }
    void Do();
    void Touch(Engine::Vector2 from, Engine::Vector2 to);
    void TapAControl();
    void Walk();
    void FindWayBack(); // to where he can walk
    void Restart();
    void Reload();            // as after a restored backup
    void ContinueElsewhere(); // another device uploads its progress while this one sleeps
    void SwitchAccount();     // links, signs out or signs in, with one of three identities
    void Answer();            // presses OK on the question that is open
    void AnswerSoon();        // when it opens, or leaves it to the random touches
    void Note(std::string deed);

    Player& player;
    Deeds& deeds;
    std::mt19937 chance;
    int level = 0; // of the player after the last restart; rises with each, also after a switch to a new account
    std::vector<std::string> last; // actions, the newest one last
};
