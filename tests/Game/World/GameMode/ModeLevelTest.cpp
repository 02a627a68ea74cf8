// Kills raise the hero's level within a game mode.

#include "Game/World/GameMode/ModeLevel.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Game/Rules/UserData/ModeProgress.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/GameMode.h"
#include "Support/Worlds.h"

namespace Game {

// Checks how kills turn into levels within Defender mode, and how a chosen stage overrides the
// saved one. The first test sets the static game mode, lets the world run so that the first
// experience signal arrives, kills a group of enemies in one go and compares the signals with the
// required amounts. The second calls the progress service directly and needs no frames.
TEST_F(SeenWorldsTest, SeveralLevelsMayComeAtOnce) {
    std::vector<int> levels;
    ModeExpChangedSignal last;
    auto up = Get<SignalBus>().Subscribe<ModeLevelUpSignal>([&](auto& level) { levels.push_back(level.NewLevel); });
    auto exp = Get<SignalBus>().Subscribe<ModeExpChangedSignal>([&](auto& now) { last = now; });
    GameModeManager::CurrentGameMode = EGameMode::Defender; // required experience: 3, 4, then 5
    Frames(2);
    EXPECT_EQ(last.RequiredExp, 3);
    for (int i = 0; i < 8; ++i) {
        const Entity enemy = World().Create(EnemyTag{}, StatHashMap{{"ExpDrop", 100}});
        World().CommandsAt<EndFixedStep>().AddSwitched(enemy, DeathTag{}, true);
    }
    Frames(3);
    GameModeManager::CurrentGameMode = EGameMode::Normal;
    // Eight kills at one point each: 3 bring level 2, 4 more bring level 3, and 1 of the next 5 is
    // left over.
    EXPECT_EQ(levels, (std::vector{2, 3}));
    EXPECT_EQ(last.Level, 3);
    EXPECT_EQ(last.CurrentExp, 1) << "each of them counts one, whatever he is worth elsewhere";
    EXPECT_EQ(last.RequiredExp, 5);
}

// The chosen stage is used by one run; reading it for display doesn't use it up.
TEST_F(WorldsTest, AChosenStageIsPlayedOnce) {
    auto& progress = Get<DefenderUserDataService>();
    EXPECT_EQ(progress.GetSavedStage("Mill"), 1);
    progress.AdvanceStage("Mill", 2);
    progress.AdvanceStage("Mill", 2);
    EXPECT_EQ(progress.GetSavedStage("Mill"), 2) << "there is no third one";
    progress.SetStageOverride(1);
    EXPECT_EQ(progress.GetCurrentStage("Mill"), 1);
    EXPECT_EQ(progress.TakeCurrentStage("Mill"), 1);
    // The first Take used up the override of 1, so this one falls back to the saved stage 2.
    EXPECT_EQ(progress.TakeCurrentStage("Mill"), 2);
}

} // namespace Game
