#pragma once
// The days after the first hour, half an hour each: errands and the day's gift, mill and tower, an expedition when he has
// found a map, and from the fourth day on the other side of the bridge.
//
//     Week(player, deeds, tell).Play();                    // tell: hears of each step

#include "Journey/Deeds.h"
#include "Journey/Trials.h"

class Week {
public:
    Week(Player& player, Deeds& deeds, Trials::Tell tell)
        : player(player), deeds(deeds), trials(player, deeds, tell), tell(std::move(tell)) {}

    bool Play(); // prints each evening; false: a day has missed its goal by more than a third

private:
    void Wake(); // on the next day, at home
    void TakeGift();
    void DoErrands();
    void TryTrials();
    void CrossBridge();
    void TravelTo(const std::string& region); // the map of the world is open
    void OpenWorldMap();
    bool TellEvening(int day);

    Player& player;
    Deeds& deeds;
    Trials trials;
    Trials::Tell tell;
    float evening = 0; // minute at which the day ends
    std::string news;  // what he has done today for the first time
};
