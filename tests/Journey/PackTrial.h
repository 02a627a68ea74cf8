#pragma once
// Balancing check of the backpack: how much a good combination strengthens a player, and whether one item is in every best
// pack. Compares both packs of Packer.h for many random sets of items, as many as the player has found by then.
//
//     PackTrial trial(player);
//     trial.Ask("oak"); // with his items and random ones; "oak" names the chapter
//     return trial.Judge() ? 0 : 1;

#include "Journey/Packer.h"

#include <map>

class PackTrial {
public:
    explicit PackTrial(Player& player) : player(player) {}
    void Ask(const std::string& chapter);
    bool Judge() const; // prints the results by level, and what misses its target

private:
    struct Answers { // of one level
        // The good pack's advantage in per cent, and the seconds that a wolf lasts against the other one.
        std::vector<float> Stronger, Lasts;
        std::map<std::string, int> InBest;
    };
    void OpenCells();
    void ShowBothPacks();
    void AskOthers(Answers& answers);
    std::string DrawKind() const; // a random item that players find
    float WolfHealth() const;
    int Level() const;

    Player& player;
    std::map<int, Answers> levels;
};
