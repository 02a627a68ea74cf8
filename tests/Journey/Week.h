#pragma once
// The days after the first hour, half an hour each: gifts and errands, the town, mill, tower and an expedition, and then
// wherever the main quest leads, which is soon the other side of the bridge.
//
//     Week week(player, deeds, ledger, tell);              // tell: hears of each step
//     week.GoToBed(1);                                     // the first hour is behind him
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
    void GoToBed(int day);            // tells of the evening, beside what is meant
    void FollowQuests(float minutes); // and nothing else, so long or until there is none
    void GoToRegion(const std::string& region);

    std::string Report;
    bool IsWell = true; // no day has missed its goal by more than a third

private:
    bool IsLate() const { return player.Minutes() >= evening; }
    void Try(const std::string& what, const std::function<void()>& deed);
    void IsNew(const std::string& what); // the first time is worth a word
    // Opens a screen, and taps whatever it has for him.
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
    std::map<std::string, int> houses; // how often each was made better
    std::string news, troubles;        // of today
};
