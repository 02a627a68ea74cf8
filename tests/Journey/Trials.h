#pragma once
// Automatic runs of the trials (game modes): mill, tower and expeditions, from the list of trials until the hero is back.
//
//     Trials(player, deeds, tell).ClimbTower();            // tell(step): called after each step

#include "Journey/Deeds.h"

class Trials {
public:
    using Tell = std::function<void(const std::string& step)>;
    Trials(Player& player, Deeds& deeds, Tell tell) : player(player), deeds(deeds), tell(std::move(tell)) {}

    void ClimbTower();     // until the hero falls or the last floor is won
    void PayForTower();    // checks the price of keys, its refund, and new free keys on the next day
    void GoOnExpedition(); // one with each map, and with a promise
    // Until the mill falls. Restarts the program during the first stage.
    void DefendMill();

    // ---- With the player's present strength and keys
    bool PlayStage();  // the mill's next one; false if it was lost
    void PlayFloors(); // until one is lost
    bool FollowMap();  // an expedition with a map that the player owns; false if it was lost

    // Balancing: plays a stage of the mill ("stage"), a floor of the tower ("floor") or the expeditions ("map") with a
    // player of the intended level, once with a careless pack and once with a careful one (Packer.h). Reports the results.
    void Compare(std::string_view trial, int number);
    void LoseMill(); // checks the free revival, giving up, and leaving a stage

    // Compare restores lost health at once and adds it up, so that a lost run also shows by how much it was lost.
    bool IsCounting = false;

    void LeaveScreens(); // until the main screen is shown

private:
    void Open(int card); // index in the list of trials
    void Enter(std::string_view button, std::string_view screen);
    void ComeHome(std::string_view button);
    bool Defend();
    void FindMap(const std::string& kind);
    void Grow(int level); // gives the player the typical progress of that level, and a careful pack

    Player& player;
    Deeds& deeds;
    Tell tell;
    float least = 1; // lowest share of the mill's health during the last stage
};
