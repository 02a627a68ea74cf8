// Changes of the game mode: requested at once, applied when the world plays, reported once.

#include "Game/World/GameMode/GameMode.h"
#include "Game/World/WorldController/WorldController.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// Runs mode requests through a bare world that holds just the game-state and game-mode systems. A
// test queues requests in the EndSimulation command buffer, steps the world with Update, and
// compares three records of the mode: the static CurrentGameMode, the GameModeStateData on the
// state entity, and the signals collected by the subscription. The static value outlives a world,
// so the destructor puts it back to Normal for whichever test runs next.
struct GameModeTest : testing::Test {
    GameModeTest() {
        services.Bind<SystemList>();
        InstallWorldController(services);
        InstallGameMode(services);
        auto& systems = services.Resolve<SystemList>();
        RegisterGameState(systems);
        world = std::make_unique<World>(std::string(WayfarWorldName), systems, &services);
        CreateGameState(*world, "InBattle");
        state = world->FindSystem<GameModeStateSystem>()->StateEntity();
        told = services.Signals().Subscribe<ChangeGameModeSignal>([this](auto& signal) { signals.push_back(signal); });
    }
    ~GameModeTest() override { GameModeManager::CurrentGameMode = EGameMode::Normal; }

    void Ask(std::initializer_list<EGameMode> modes) {
        CommandBuffer& commands = world->CommandsAt<EndSimulation>();
        for (EGameMode mode : modes) GameModeManager::RequestModeChange(commands, state, mode, "test");
    }
    const GameModeStateData& Mode() { return world->Get<GameModeStateData>(state); }

    Container services;
    std::unique_ptr<World> world;
    Entity state;
    std::vector<ChangeGameModeSignal> signals;
    Subscription told;
};

} // namespace

TEST_F(GameModeTest, OneFrameAppliesAllRequestsAndTellsTheLast) {
    using enum EGameMode;
    // The cases share one world, so each starts from the mode the previous one left. The third
    // starts in Dungeon and asks for Tower, then Defender: both are applied in turn, so Previous
    // is Tower, yet only one signal is sent. The fourth asks for the mode that is already set, so
    // neither Previous nor the signal count moves.
    struct {
        std::initializer_list<EGameMode> Asked;
        EGameMode Current, Previous;
        size_t Told;
    } cases[] = {
        {{Normal}, Normal, Normal, 0},           {{Dungeon, Dungeon}, Dungeon, Normal, 1},
        {{Tower, Defender}, Defender, Tower, 1}, {{Defender}, Defender, Tower, 0},
        {{Dungeon, Normal}, Normal, Dungeon, 1},
    };
    for (auto& one : cases) {
        signals.clear();
        Ask(one.Asked);
        // The static value follows the last request before any Update has run.
        EXPECT_EQ(GameModeManager::CurrentGameMode, *(one.Asked.end() - 1));
        world->Update(0.1f); // records
        world->Update(0.1f); // applies
        EXPECT_EQ(Mode().Current, one.Current);
        EXPECT_EQ(Mode().Previous, one.Previous);
        EXPECT_EQ(signals.size(), one.Told);
    }
}

TEST_F(GameModeTest, ARunsDataLastsUntilItIsOverAndWaitsForThePause) {
    TravelStateData travel{.ModeId = "HollowOak", .GoldBonusPercent = 0.15f};
    GameModeManager::RequestModeChange(world->CommandsAt<EndSimulation>(), state, travel, {{"MaxHealth", true, 0.5f}},
                                       EGameMode::Dungeon, "test");
    RequestGameState(*world, "Pause");
    for (int i = 0; i < 3; ++i) world->Update(0.1f);
    // The two records differ during a pause: three updates leave the entity in Normal while the
    // static value is already Dungeon.
    EXPECT_EQ(Mode().Current, EGameMode::Normal);
    EXPECT_EQ(GameModeManager::CurrentGameMode, EGameMode::Dungeon);
    RequestGameState(*world, "InBattle");
    for (int i = 0; i < 2; ++i) world->Update(0.1f);
    EXPECT_EQ(Mode().Current, EGameMode::Dungeon);
    EXPECT_EQ(world->Get<TravelStateData>(state).ModeId, "HollowOak");
    EXPECT_EQ(world->Get<EnterModeEnemyModifier>(state).size(), 1u);

    Ask({EGameMode::Normal});
    for (int i = 0; i < 2; ++i) world->Update(0.1f);
    EXPECT_EQ(world->Get<TravelStateData>(state).ModeId, "");
    // The components stay on the state entity after the run and are only reset, so Get still works
    // here.
    EXPECT_TRUE(world->Get<EnterModeEnemyModifier>(state).empty());
}

} // namespace Game
