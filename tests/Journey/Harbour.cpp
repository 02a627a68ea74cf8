/*
 * Plays scripted stretches of region 2 and reports them as text through tell. The scripts run
 * straight through and wait inside calls to the player, while Watch, hooked into the player's
 * frame callback, observes from the side. The two meet in shared fields: Watch fills longest,
 * which CrossBridge resets and prints, and it sets fight.Phase, which EnterArena waits for. Come
 * prepares the hero and the quest state, so it goes before the other scripts.
 */
#include "Journey/Harbour.h"

#include "Debug/Console/Console.h"
#include "Debug/Console/UserProfilePreset.h"
#include "Engine/Base/Clock.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/UI/Interface.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Blueprints/Quests.h"
#include "Game/World/CommonSystems/Components.h"
#include "Journey/Growth.h"
#include "Journey/Packer.h"

#include <ctime>
#include <malloc.h>

using namespace Game;

// The week gets its own copy of tell, wrapped to drop the flag that Week passes with each step.
Harbour::Harbour(Player& player, Deeds& deeds, Ledger& ledger, Tell tell)
    : player(player), deeds(deeds), tell(tell),
      week(player, deeds, ledger, [tell](const std::string& step, bool) { tell(step); }) {
    player.InstallTools = &Debug::InstallConsole;
    // The callback holds this object's address, so the object must stay where it was built for as
    // long as the callback is set.
    player.EachFrame = [this] { Watch(); };
}

void Harbour::Do(Engine::Task<> task) {
    // The game has to keep running for the command to finish, so this waits through the player and
    // gives up at the limit.
    if (!player.Until([&] { return task.IsDone(); }, 120)) throw Error("A command does not end");
    task.Result();
}

void Harbour::Come(const std::string& task, int level, bool isCareful) {
    player.Start();
    Do(Debug::RunCommands("ruk.LoadUserProfile 7"));
    for (const auto& [id, quest] : player.Get<MainQuestBlueprint>()) {
        // The underscore keeps quests apart whose ids begin alike: main_24_master starts with
        // main_2, but not with main_2_.
        if (task.starts_with(id + "_")) Do(Debug::UserProfilePresetService::SkipToMainQuestTask(id, task));
    }
    GrowTo(player, level);
    const Packer packer(player);
    const Packer::Pack pack = isCareful ? packer.Careful() : packer.Careless();
    packer.Lay(pack);
    const Worth worth = packer.Reckon(pack);
    player.Start();
    tell(Format("is of level {0}, with {1:0} damage and {2:0} health, before {3}", level, worth.Damage, worth.Health,
                task));
}

void Harbour::FollowQuests() {
    deeds.Attention = 0.6f;
    week.FollowQuests(300);
}

// ---- The Harbour Master

void Harbour::EnterArena() {
    deeds.GoTo({64, 0, 160.5f}, 1.5f);
    player.WalkTo({76, 0, 160}, 1, 10);
    if (!player.Until([&] { return player.Sees("CombatBossScreenView"); }, 20)) throw Error("Nobody waits there");
    // Goes on once the boss's view has closed or Watch has begun to record a fight. Running out of
    // time is no error here, unlike in the wait before.
    player.Until([&] { return !player.Sees("CombatBossScreenView") || fight.Phase; }, 5);
}

void Harbour::MeetMaster() {
    const Vector3 arena{83, 0, 160};
    deeds.Attention = 0.6f;
    week.GoToRegion("2");
    EnterArena();
    player.Wait(12);
    // Forces the defeat. Watch finds no health left, reports the fall and clears the fight, so
    // that the next attempt is recorded afresh.
    player.World().Edit<StatHashMap>(player.Hero()).SetStatValue(StatName::Health, 0);
    player.Wait(5);
    tell("lies before the Master");
    player.Tap("quickSurrender");
    player.Wait(5);
    tell(Format("wakes at {0:0}, {1:0}", player.Place().x, player.Place().z));
    EnterArena();
    tell("is there again");
    player.Wait(15);
    // Restarts without leaving the arena first; the place told next shows where the game puts him
    // after that.
    player.Start();
    player.Wait(2);
    tell(Format("has closed the game in the middle, and is at {0:0}, {1:0}", player.Place().x, player.Place().z));
    EnterArena();
    deeds.HuntFor("main_24_master", "HarbourMaster", {arena});
    tell("looks at what is left");
    player.Wait(3);
    tell("sees the lamp");
    deeds.Claim();
    player.Wait(2);
    tell("has been thanked");
    deeds.GoTo({112, 0, 164}, 1.5f);
    player.Tap("Region_Bridge/button");
    player.Wait(0.7f);
    tell("reads what the gate says");
    // The clock moves before the restart, so the game already starts on the next day.
    Clock::Advance(24 * 3600);
    player.Start();
    player.Wait(2);
    tell(Format("comes back next day, at {0:0}, {1:0}", player.Place().x, player.Place().z));
    deeds.GoTo({84, 0, 172}, 1.5f);
    tell("stands below the lamp");
}

void Harbour::CrossBridge() {
    for (int i = 1; i <= 12; ++i) {
        // Watch only ever raises this value, so without the reset a slow frame would show up in
        // all later crossings too.
        longest = 0;
        // Odd crossings lead to region 2 and even ones back to region 1, where the twelfth ends.
        week.GoToRegion(i % 2 ? "2" : "1");
        tell(Format("crossing {0}: longest frame {1:0.0} ms, {2:0.00} MB", i, longest * 1000,
                    static_cast<double>(mallinfo2().uordblks) / 1e6));
    }
}

void Harbour::SpendHour() {
    week.GoToRegion("2");
    for (int part = 0; part <= 6; ++part) {
        const float end = player.Minutes() + 10;
        // An empty name hunts enemies of any kind; the condition ends the hunt once ten more
        // minutes of play have passed.
        deeds.Hunt("", [&] { return player.Minutes() > end; }, {{-3, 0, -12}, {20, 0, -14}, {27, 0, 12}});
        tell(Format("has fought for {0} minutes: {1:0.00} MB", part * 10 + 10,
                    static_cast<double>(mallinfo2().uordblks) / 1e6));
    }
}

void Harbour::Watch() {
    timespec now{};
    // CPU time of this thread leaves out time spent asleep or waiting, so the figure is the work
    // between two calls and not the frame rate.
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    const double worked = static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
    // The first call has no earlier reading to compare with.
    if (frameBegan > 0) longest = std::max(longest, worked - frameBegan);
    frameBegan = worked;

    if (!Film.empty() && player.Minutes() < camera.Until && player.Minutes() >= camera.Next) {
        // Half a second, written in minutes like the player's clock.
        camera.Next = player.Minutes() + 0.5f / 60;
        if (!camera.Renderer) camera.Renderer = std::make_unique<Engine::Renderer>(Engine::Interface::ScreenSize(), 1);
        camera.Renderer->SavePicture(Format("{0}/{1:0000}.png", Film, camera.Pictures++));
    }
    // The numbering of pictures goes on after a restart, so that later ones don't overwrite
    // earlier ones.
    if (!Engine::DefaultWorld()) fight = {}, camera.Renderer.reset(); // he has closed the game
    if (!player.Sees("CombatBossScreenView") && !fight.Phase) return;
    World& world = player.World();
    Entity master;
    world.ForEach<With<BossTag>>([&](Entity who, const EnemyTag& tag) {
        if (tag.Id.View() == "HarbourMaster") master = who;
    });
    const auto *his = world.Find<StatHashMap>(master), *own = world.Find<StatHashMap>(player.Hero());
    auto share = [](const StatHashMap* stats) {
        // Without stats the share is 0, so a boss who is gone counts as beaten. Health below zero
        // counts as 0 too.
        return stats ? std::max(stats->Current(StatName::Health) / stats->Current(StatName::MaxHealth), 0.f) : 0;
    };
    const float left = share(his), health = share(own), seconds = (player.Minutes() - fight.Began) * 60;
    // A fight begins only while both are alive, which keeps a beaten boss or a fallen hero from
    // opening a new record right after the reset below.
    if (!fight.Phase && left > 0 && health > 0) fight = {player.Minutes(), health, 0, 1, {}, {}};
    if (!fight.Phase) return;
    // Adds up the drops alone, so healing doesn't hide damage: health going 1, 0.7, 0.9, 0.6 gives
    // a loss of 0.6. The sum can pass 1.
    fight.Lost += std::max(std::exchange(fight.LastHealth, health) - health, 0.f);
    world.ForEach([&](Entity deed, const AbilityOwner& ability, const CasterComponent& who) {
        // An ability can last for many frames, but its entity is logged just once.
        if (who.Value != master || std::ranges::count(fight.Seen, deed)) return;
        fight.Seen.push_back(deed);
        fight.Deeds += Format(" {0}@{1:0}", world.Get<AbilityId>(ability.Value).Value, seconds);
    });
    // Pushed forward in each frame of the fight, so filming goes on for 0.1 minutes, or six
    // seconds, after the last one.
    camera.Until = player.Minutes() + 0.1f;
    // With 0.5 of his health left the Master is in phase 2, with 0.2 in phase 3. Phase 4 means
    // that he is beaten or gone.
    const int phase = !his || left <= 0 ? 4 : left < 0.33f ? 3 : left < 0.66f ? 2 : 1;
    const bool hasFallen = health <= 0;
    // Only a rise is told: healing back over a limit is silent, and a drop from phase 1 straight
    // to 3 gives one report.
    if (phase > fight.Phase || hasFallen) {
        fight.Phase = phase;
        // The exchange empties the list of abilities, so each report names those since the one
        // before. If both fall in the same frame, it says that the hero falls.
        tell(Format("{0} after {1:0} s: has lost {2:0} % of his health, the Master has {3:0} % left{4}",
                    hasFallen    ? "falls"
                    : phase == 4 ? "has won"
                                 : Format("sees phase {0}", phase),
                    seconds, fight.Lost * 100, left * 100, std::exchange(fight.Deeds, {})));
    }
    if (phase == 4 || hasFallen) fight = {};
}
