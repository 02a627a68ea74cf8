#pragma once
// What a player does in this game, each time until it is done.
//
//     Deeds deeds(player);
//     deeds.HuntFor("main_2_wolves", "Wolf", {15, 0, 26});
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

    void GoTo(Engine::Vector3 place, float near = 1); // around what is in the way; fights whoever follows him
    void Hunt(const std::string& enemy, const std::function<bool()>& isEnough, // goes from one home to the next
              const std::vector<Engine::Vector3>& homes);
    void HuntFor(const std::string& task, const std::string& enemy, const std::vector<Engine::Vector3>& homes);
    void EarnGold(int amount, Engine::Vector3 home);
    // At a place where something happens, until it has counted so often, or for good.
    void Play(const std::string& task, Engine::Vector3 place, int amount = 0);
    void Dig(const std::string& ore, int amount, Engine::Vector3 place); // until he has so much
    // Through the dungeon behind it, and home with what the boss has kept; false: he fell, and there is no way back.
    // `tell` hears of each room.
    bool Delve(Engine::Vector3 gate, const std::function<void(const std::string& room)>& tell);
    // The run that he is on, until that popup tells what it gave; false: he fell, or nobody does.
    bool Win(std::string_view result, float seconds = 600);
    void Claim(); // what the quests owe him
    bool IsHome() const;
    void FlyHome();
    void Build(const std::string& building, Engine::Vector3 plot, float seconds);
    // Whoever is free goes to work in that house, and makes something so many times.
    void Employ(const std::string& house, const std::string& thing, int times);
    void Light(Engine::Vector3 lamp);                             // the way to a dark zone; earns what its oil costs
    void Pack(const std::string& thing, const std::string& cell); // the pack is open
    void Improve(int times);                  // what lies in his pack, as far as he can pay, and its extras
    void Promote(int times);                  // the hero, as far as he can pay
    bool BringAlong(const std::string& hero); // for his shards
    void TakeApart(int things = 1); // the weakest that he has, and takes what comes of them; in Second Chances
    bool GiveAStar();               // to the first thing for which there is enough; in Second Chances
    bool TryARarity();              // for the first thing there, with all fragments that help
    // At home: packs what fits, opens cells and improves things, and keeps so much gold.
    void MakeReady(int savings);
    bool IsCareful = false; // how he packs (Packer.h)
    int Savings = 0;        // gold that he wants for a lamp, and not for things and heroes

    bool IsDone(const std::string& task);
    int Has(const std::string& currency);
    int Gold();
    int Falls = 0;
    float Attention = 1; // share of the time in which he sees what is red

    struct Tally { // at one level
        int Kills = 0, Gold = 0;
        float Fighting = 0, Minutes = 0; // seconds for those kills; all that he did
    };
    std::map<int, Tally> Tallies;
    struct Found {
        float Minute = 0;
        std::string What;
        Game::Rarity Rarity = Game::Rarity::None;
    };
    std::vector<Found> Finds;
    void Count(); // what has come since the last time

    void PlayUntil(const std::function<bool()>& isEnough, Engine::Vector3 place);
    void Settle(); // closes what has opened by itself; gets up again
    void ChaseOff(float within);
    bool Raise(const std::string& house); // by a level, if he can pay for it

private:
    void Approach(Engine::Vector3 place, float near); // the next five corners of the way
    void TapSign(const std::string& sign);
    const Game::TaskLog* Find(const std::string& task);
    std::optional<Engine::Vector3> WhereSomebodyHides(const std::string& room) const;
    Engine::Entity Nearest(const std::string& enemy, float within);
    void Fight(Engine::Entity foe);
    void ChooseCell();
    void PickUp();                                            // one thing that lies nearby
    void PackAsItComes();                                     // the pack is open
    void LookAt(const Game::ItemHolderViewController& thing); // in the pack, which is open

    Player& player;
    std::set<std::string> known, seen; // things that he has had, and those that lay there
    Engine::Vector3 hunted;            // where he earned gold the last time
    int goldBefore = 0;
    float minutesBefore = 0;
};
