#pragma once
// Whether packing is a puzzle: how much stronger a careful player is than a careless one with the same things, and which
// thing nobody can do without. Many players are asked, who have got as far as this one and found as much, but other things.
//
//     PackTrial trial(player);
//     trial.Ask("oak"); // with what he has now, and what others would have
//     return trial.Judge() ? 0 : 1;

#include "Journey/Packer.h"

#include <map>

class PackTrial {
public:
    explicit PackTrial(Player& player) : player(player) {}
    void Ask(const std::string& chapter);
    bool Judge() const; // prints all levels, and what is not as it is meant to be

private:
    struct Answers {                        // of all who are of one level
        std::vector<float> Stronger, Lasts; // careful ones in per cent; a wolf in seconds, for careless ones
        std::map<std::string, int> InBest;
    };
    void ShowBothPacks();
    void AskOthers(Answers& answers);
    std::string DrawKind() const; // of something that is found on the way
    float WolfHealth() const;
    int Level() const;

    Player& player;
    std::map<int, Answers> levels;
};
