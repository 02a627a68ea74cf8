#pragma once
// The trials as a player meets them: from the play screen into a run, and home again with what it has given, or without.
//
//     Trials(player, deeds, tell).ClimbTower();            // tell: hears of each step

#include "Journey/Deeds.h"

class Trials {
public:
    using Tell = std::function<void(const std::string& step)>;
    Trials(Player& player, Deeds& deeds, Tell tell) : player(player), deeds(deeds), tell(std::move(tell)) {}

    void ClimbTower();     // from floor to floor, until he falls or has met everybody
    void PayForTower();    // when no key is a gift any more; he leaves early, closes the game, and comes back next day
    void GoOnExpedition(); // with a promise, on each of the maps
    // Stage after stage, until the mill falls. In the first one he closes the game, and loses nothing but the stage.
    void DefendMill();

    // As he is, with the keys of today.
    bool PlayStage();  // the mill's next one; false: he lost
    void PlayFloors(); // until he falls
    bool FollowMap();  // he has one; false: he fell

    // Plays a stage of the mill, a floor of the tower, or an expedition at a level, as somebody of that level, and tells
    // how it went: once with things that lie where there was room, once with a good pack.
    void Compare(std::string_view trial, int number);
    void LoseMill(); // a push lifts it again; then he gives up, and another time he leaves it

    void LeaveScreens(); // until he can walk

private:
    void Open(int card); // of the list
    void Enter(std::string_view button, std::string_view screen);
    void ComeHome(std::string_view button);
    bool Defend();
    void FindMap(const std::string& kind);
    void Grow(int level); // he has what others have by then, and packs it well

    Player& player;
    Deeds& deeds;
    Tell tell;
    float least = 1; // of the mill's health, in the last stage
};
