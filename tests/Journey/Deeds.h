#pragma once
// Actions of the automatic player. Each runs frames until it is done, and throws an Error if that takes too long.
//
//     Deeds deeds(player);
//     deeds.HuntFor("main_2_wolves", "Wolf", {{15, 0, 26}});
//     deeds.Claim();

#include "Game/Data/Blueprints/Basics.h"
#include "Journey/Player.h"

#include <functional>
#include <map>
#include <set>

namespace Game {
struct TaskLog;
class ItemHolderViewController;
} // namespace Game

class Deeds {
public:
    explicit Deeds(Player& player) : player(player) {}

    void GoTo(Engine::Vector3 place, float near = 1); // finds a path, and fights enemies that chase the hero
    // Fights enemies of this kind, or all if it is empty, at one home after the other.
    void Hunt(const std::string& enemy, const std::function<bool()>& isEnough,
              const std::vector<Engine::Vector3>& homes);
    void HuntFor(const std::string& task, const std::string& enemy, const std::vector<Engine::Vector3>& homes);
    void EarnGold(int amount, Engine::Vector3 home);
    // Plays the point of interest there until the task is completed, or its progress reaches `amount`.
    void Play(const std::string& task, Engine::Vector3 place, int amount = 0);
    void Dig(const std::string& ore, int amount, Engine::Vector3 place); // until the player owns this amount
    // Plays the dungeon behind a gate, and claims its reward. False when an expedition was lost; `tell` is called in each
    // new room.
    bool Delve(Engine::Vector3 gate, const std::function<void(const std::string& room)>& tell);
    // Fights until the popup `result` shows the reward of the current run. False when the hero fell or time is up.
    bool Win(std::string_view result, float seconds = 600);
    void Claim(); // rewards of completed quests
    bool IsHome() const;
    void FlyHome();
    void Build(const std::string& building, Engine::Vector3 plot, float seconds);
    // Assigns all free workers to a building, and starts the production of `thing`.
    void Employ(const std::string& house, const std::string& thing, int times);
    void Light(Engine::Vector3 lamp);                             // unlocks a zone; earns missing gold
    void Pack(const std::string& thing, const std::string& cell); // the inventory has to be open
    void Improve(int times);                  // upgrades packed items while there is gold, and rerolls their extras
    void Promote(int times);                  // upgrades the hero while there is gold
    bool BringAlong(const std::string& hero); // unlocks another hero with shards
    // ---- In the building Second Chances
    void TakeApart(int things = 1); // salvages the weakest items
    bool GiveAStar();               // to the first item whose requirements are met
    bool TryARarity();              // for the first item, with as many fragments as possible

    // Returns to town, unlocks backpack cells, packs the strongest items and upgrades them. Keeps `savings` gold.
    void MakeReady(int savings);
    bool IsCareful = false; // packs the best combination instead of the strongest items (Packer.h)
    int Savings = 0;        // gold that Improve and Promote leave for lamps

    bool IsDone(const std::string& task);
    int Has(const std::string& currency);
    int Gold();
    int Falls = 0;
    float Attention = 1; // share of the time in which the player avoids marked attacks

    struct Tally { // of one player level
        int Kills = 0, Gold = 0;
        float Fighting = 0, Minutes = 0; // seconds for these kills; minutes played
    };
    std::map<int, Tally> Tallies;
    struct Found {
        float Minute = 0;
        std::string What;
        Game::Rarity Rarity = Game::Rarity::None;
    };
    std::vector<Found> Finds;
    void Count(); // updates Tallies and Finds

    void PlayUntil(const std::function<bool()>& isEnough, Engine::Vector3 place);
    void Settle(); // closes popups that opened by themselves, and revives the hero
    void ChaseOff(float within);
    bool Raise(const std::string& house); // upgrades a building, if there is enough gold

private:
    void Approach(Engine::Vector3 place, float near); // follows at most five corners of the path
    void TapSign(const std::string& sign);
    const Game::TaskLog* Find(const std::string& task);
    std::optional<Engine::Vector3> WhereSomebodyHides(const std::string& room) const;
    Engine::Entity Nearest(const std::string& enemy, float within);
    void Fight(Engine::Entity foe);
    void ChooseCell();
    void PickUp();                                            // one dropped item nearby
    void PackAsItComes();                                     // the inventory has to be open
    void LookAt(const Game::ItemHolderViewController& thing); // selects an item in the open backpack

    Player& player;
    std::set<std::string> known, seen; // ids of items: owned at some time, and dropped ones
    Engine::Vector3 hunted;            // the last place where EarnGold was called
    int goldBefore = 0;
    float minutesBefore = 0;
};
