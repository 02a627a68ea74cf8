// Screens of each game mode, and the power score of bosses.

#include "Game/Play/GameModes/GameModeScreens.h"
#include "Engine/UI/Testing.h"
#include "Game/Play/GameModes/EnemyPowerService.h"
#include "Game/Screens/ClaimReward/RewardPopups.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

using namespace Engine::Testing;

struct GameModeScreensTest : SeenWorldsTest {
    // The current mode is static and would leak into the next test. The destructor resets it even
    // when an ASSERT leaves the test early.
    ~GameModeScreensTest() override { GameModeManager::CurrentGameMode = EGameMode::Normal; }
    IGameModeScreens& Modes() { return Get<IGameModeScreens>(); }
};

} // namespace

TEST_F(GameModeScreensTest, EachModeAnswersForItself) {
    // The normal mode has no entry and yields null, so a caller has to check the result before
    // using it.
    EXPECT_EQ(Modes().GetConfig(EGameMode::Normal), nullptr);
    auto* dungeon = Modes().GetConfig(EGameMode::Dungeon);
    ASSERT_NE(dungeon, nullptr);
    EXPECT_EQ(dungeon->TargetScreenMode()->Name, "DungeonScreenPresenter");
    EXPECT_TRUE(dungeon->CreateResultPopupModel({}));
    for (EGameMode mode : {EGameMode::Tower, EGameMode::Defender}) {
        ASSERT_NE(Modes().GetConfig(mode), nullptr);
        EXPECT_EQ(Modes().GetConfig(mode)->GameMode(), mode);
        EXPECT_TRUE(Modes().GetConfig(mode)->SkipTeleportOnBossClear());
    }

    // A mode without its own pause popup only asks for confirmation, and says what is lost.
    std::pair<EGameMode, const char*> modes[] = {
        {EGameMode::Dungeon, "will keep"}, {EGameMode::Tower, "key is gone"}, {EGameMode::Expedition, "map is gone"}};
    // In each round the popup must open for the mode just set, name the loss that belongs to it,
    // and run the callback of the signal when its button is pressed.
    for (auto [mode, loss] : modes) {
        GameModeManager::CurrentGameMode = mode;
        // The callback holds a reference to this variable, so the popup has to be answered within
        // the same round.
        bool hasLeft = false;
        Get<SignalBus>().Fire(OpenDungeonPauseSignal{{}, [&] { hasLeft = true; }});
        Frames(30);
        ASSERT_TRUE(dynamic_cast<ConfirmExitDungeonPresenter*>(Get<ScreenManager>().CurrentActiveScreen.Get().get()));
        EXPECT_TRUE(TextOf("panel/note").find(loss) != std::string::npos) << TextOf("panel/note");
        Press("btnClaim");
        EXPECT_TRUE(hasLeft);
        // Gives the popup time to close, so that the next round doesn't find the old one.
        Frames(30);
    }
}

TEST_F(GameModeScreensTest, ABossIsAsStrongAsHisNumbers) {
    auto& powers = Get<EnemyPowerService>();
    const EnemyRecord& wolf = Get<EnemyBlueprint>().GetDataById("Wolf");
    EXPECT_GT(powers.CalculateEnemyPower(wolf, 1), 0);
    // Compares scores with each other instead of with fixed numbers, so the tables can be
    // rebalanced as long as higher levels and floors stay stronger.
    EXPECT_GT(powers.CalculateEnemyPower(wolf, 5), powers.CalculateEnemyPower(wolf, 1));
    EXPECT_GT(powers.CalculateBossPower("Tower_Floor_20"), powers.CalculateBossPower("Tower_Floor_1"));
    // An unknown id gives zero instead of an error.
    EXPECT_EQ(powers.CalculateBossPower("Nowhere"), 0);
}

} // namespace Game
