// A won run counts for quests once, however the player goes on.

#include "Game/World/GameMode/DungeonGameState.h"

#include "Game/Rules/QuestModule/Signals.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Support/Worlds.h"

namespace Game {

TEST_F(WorldsTest, AWonFloorCountsWhenThePlayerContinues) {
    int won = 0;
    auto hears = Get<SignalBus>().Subscribe<TrackingQuestSignal>(
        [&](const TrackingQuestSignal& deed) { won += deed.RequirementType == "complete_dungeon"; });
    auto& run = Get<DungeonGameState>();
    for (int floor = 1; floor <= 2; ++floor) {
        run.SetDungeonState(true);
        run.OnComplete();
        run.AddItemBackToStorage(); // "Next floor" replaces the room without going home
        EXPECT_EQ(won, floor);
    }
    run.AddItemBackToStorage();
    EXPECT_EQ(won, 2);
}

TEST_F(WorldsTest, TheSceneMayBeReloadedBeforeTheResultIsShown) {
    auto& run = Get<DungeonGameState>();
    run.SetDungeonState(true);
    run.OnComplete();
    run.ShowResultSoon().Forget();
    Frames(60);
    Get<WayfarWorldController>().Cleanup();
    Frames(120);
}

} // namespace Game
