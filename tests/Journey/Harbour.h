#pragma once
// Ebbmarsh to its end: from one main quest to the next, and the Harbour Master, who is watched closely.
//
//     Harbour harbour(player, deeds, tell);                // tell: hears of each step
//     harbour.Come("main_18_stairs", 15, false);           // somebody of level 15 who has come so far
//     harbour.FollowQuests();                              // until nobody wants anything of him any more

#include "Engine/Render/Renderer.h"
#include "Journey/Week.h"

class Harbour {
public:
    using Tell = std::function<void(const std::string& step)>;
    Harbour(Player& player, Deeds& deeds, Ledger& ledger, Tell tell);
    ~Harbour() { player.EachFrame = {}; }

    void Come(const std::string& task, int level, bool isCareful);
    void FollowQuests();
    // Falls before him, closes the game in the middle of the second time, wins the third one, and comes back next day.
    void MeetMaster();
    void CrossBridge(); // tells the longest frame of each time, and the memory behind it
    void SpendHour();   // fights, and tells the memory every ten minutes

    std::string Film; // a folder for two pictures of each second of the fight, or none

private:
    void Do(Engine::Task<> task);
    void Watch(); // once a frame
    void EnterArena();

    Player& player;
    Deeds& deeds;
    Tell tell;
    Week week;

    struct Fight {
        float Began = 0, LastHealth = 0, Lost = 0; // minute; of the hero: now, and in all, as shares
        int Phase = 0;
        std::vector<Engine::Entity> Seen; // what he did
        std::string Deeds;
    } fight;
    struct Camera { // films until some seconds after the fight
        std::unique_ptr<Engine::Renderer> Renderer;
        float Until = 0, Next = 0; // minute
        int Pictures = 0;
    } camera;
    double frameBegan = 0, longest = 0; // seconds that the machine has worked
};
