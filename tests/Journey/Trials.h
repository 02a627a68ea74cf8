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
    void GoOnExpedition(); // with a promise
    // Stage after stage, until the mill falls. In the first one he closes the game, and loses nothing but the stage.
    void DefendMill();

    // As he is, with the keys of today.
    bool PlayStage();  // the mill's next one; false: he lost
    void PlayFloors(); // until he falls
    void FollowMap();  // he has one

    void LeaveScreens(); // until he can walk

private:
    void Open(int card); // of the list
    void Enter(std::string_view button, std::string_view screen);
    void ComeHome(std::string_view button);
    bool Defend();

    Player& player;
    Deeds& deeds;
    Tell tell;
};
