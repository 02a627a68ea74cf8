#pragma once
// Automatic play of the first week after the first hour, half an hour a day: daily rewards, errands, town and trials, then
// the main quests. Compares the progress of each day with its target.
//
//     Week week(player, deeds, ledger, tell);              // tell(step, …): called after each step
//     week.GoToBed(1);                                     // day 1 is the first hour
//     for (int day = 2; day <= 7; ++day) week.Play(day);
//     std::printf("%s", week.Report.c_str());

#include "Journey/Guide.h"
#include "Journey/Ledger.h"
#include "Journey/Trials.h"

#include <set>

class Week {
public:
    using Tell = std::function<void(const std::string& step, bool isWorthAPicture)>;
    Week(Player& player, Deeds& deeds, Ledger& ledger, Tell tell)
        : player(player), deeds(deeds), ledger(ledger), guide(player),
          trials(player, deeds, [tell](const std::string& step) { tell(step, false); }), tell(std::move(tell)) {}

    void Play(int day);
    void GoToBed(int day);            // adds the day's progress and its target to the report
    void FollowQuests(float minutes); // at most so long
    void GoToRegion(const std::string& region);

    std::string Report;
    bool IsWell = true; // false after a day that missed its target by more than a third

private:
    bool IsLate() const { return player.Minutes() >= evening; }
    void Try(const std::string& what, const std::function<void()>& deed);
    void IsNew(const std::string& what); // reports something that happens for the first time
    // Opens a screen with the button `way`, and taps all controls that `next` returns.
    void TakeFrom(const std::string& way, const std::function<Engine::Object*()>& next);
    void TakeFrom(Engine::Object& way, const std::function<Engine::Object*()>& next);
    void TakeFirstWeek(Engine::Object& way);
    void TakeGifts();
    void DrawFromChest();
    void LookAfterTown();
    int PriceOfNextLamp() const;
    void FollowQuest();
    void LightZone(const std::string& region, const std::string& zone);
    void GoToOtherRegion();

    Player& player;
    Deeds& deeds;
    Ledger& ledger;
    Guide guide;
    Trials trials;
    Tell tell;
    float evening = 0; // minute at which the day ends
    std::set<std::string> known;
    std::map<std::string, int> houses; // number of upgrades of each building
    std::string news, troubles;        // events and failures of the day
};
