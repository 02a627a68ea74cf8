#pragma once
// Automatic playthrough of region 2, Ebbmarsh: its main quests, a detailed log of the fight with its boss, the Harbour
// Master, and checks of frame times and memory.
//
//     Harbour harbour(player, deeds, ledger, tell);        // tell(step): called after each step
//     harbour.Come("main_18_stairs", 15, false);           // a player of level 15 who has this task
//     harbour.FollowQuests();                              // until there is no further main quest

#include "Engine/Render/Renderer.h"
#include "Journey/Week.h"

class Harbour {
public:
    using Tell = std::function<void(const std::string& step)>;
    Harbour(Player& player, Deeds& deeds, Ledger& ledger, Tell tell);
    ~Harbour() { player.EachFrame = {}; }

    void Come(const std::string& task, int level, bool isCareful);
    void FollowQuests();
    // Fights the boss three times: loses, closes the game in the middle, and wins. Then returns on the next day.
    void MeetMaster();
    void CrossBridge(); // changes the region 12 times; reports the longest frame and the memory in use
    void SpendHour();   // fights; reports the memory in use every ten minutes

    std::string Film; // folder for two pictures per second of the boss fight; empty: none

private:
    void Do(Engine::Task<> task);
    void Watch(); // once a frame
    void EnterArena();

    Player& player;
    Deeds& deeds;
    Tell tell;
    Week week;

    struct Fight {
        float Began = 0, LastHealth = 0, Lost = 0; // minute; health of the hero and its total loss, as shares
        int Phase = 0;
        std::vector<Engine::Entity> Seen; // the boss's abilities that are in Deeds
        std::string Deeds;
    } fight;
    struct Camera { // saves the pictures until some seconds after the fight
        std::unique_ptr<Engine::Renderer> Renderer;
        float Until = 0, Next = 0; // minute
        int Pictures = 0;
    } camera;
    double frameBegan = 0, longest = 0; // CPU time of the main thread in seconds
};
