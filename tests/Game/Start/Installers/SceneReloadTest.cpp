// The play scene is loaded again, as after switching accounts: views from the pool must not use services of the old one.

#include "Engine/Entities/Transform.h"
#include "Engine/Entities/Worlds.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Game/Play/Npcs/Npc.h"
#include "Game/Rules/Services/IRewardService.h"
#include "Game/Start/Installers/GameSceneDirector.h"
#include "Game/World/WorldController/GameStates.h"
#include "Journey/Player.h"
#include "Kit/DataManager/MasterDataManager.h"
#include "Kit/UIModule/ScreenManager.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// The same conversation is held before and after the reload. The lambda asks the player for the
// world on each call, so the second talk finds the people of the new world and keeps nothing of
// the old one.
TEST(SceneReload, PeopleStillAnswer) {
    Player player;
    player.Start();
    const auto talk = [&player] {
        Entity nearest;
        float distance = std::numeric_limits<float>::max();
        player.World().ForEach([&](Entity who, const NPCComponent&, const WorldTransform& place) {
            const float away = Distance(place.Position(), player.Place());
            // The exchange stores the smaller distance but returns the previous one. With 8 stored
            // and a person at 5, it returns 8, which is more than 5, so that person becomes the
            // nearest; the next at 6 gets 5 back and is passed over.
            if (std::exchange(distance, std::min(distance, away)) > away) nearest = who;
        });
        ASSERT_TRUE(nearest);
        ASSERT_TRUE(player.WalkTo(player.World().Get<WorldTransform>(nearest).Position(), 1.5f));
        player.Wait(1);
        const auto* sign = player.World().Find<ViewLink<InteractiveButton>>(nearest);
        // The link, its view and the button's activity are checked in this order, since each is
        // reached through the one before.
        ASSERT_TRUE(sign && sign->Value && sign->Value->button->Owner().IsActive());
        player.Tap(sign->Value->button->Owner());
        // The main screen counts as one, so a second active screen means that the tap was
        // answered.
        EXPECT_TRUE(player.Until([&] { return player.Get<ScreenManager>().ActiveScreens().size() > 1; }, 3));
    };
    talk();
    player.Get<GameSceneDirector>().ReloadGame().Forget();
    // The old main screen may still be visible right after the call, and without this pause it
    // could satisfy the wait at once.
    player.Wait(0.1f);
    ASSERT_TRUE(player.Until([&] { return player.Sees("MainScreenView"); }, 60));
    talk();
}

// The new records may be another player's.
TEST(SceneReload, OldScreensAndNewRecordsNeverMeet) {
    Player player;
    player.Start();
    // One gift is announced three times in a row, so that popups are still queued when the reload
    // begins.
    const AssetList gift{std::make_shared<Asset>("gold", 10.f, "Currency")};
    for (const char* screen : {"", "", "1.MainScene/MainScreenView"})
        player.Get<IRewardService>().ShowClaimedRewardPopup(gift, nullptr, true, screen).Forget();
    player.Wait(1);
    EXPECT_TRUE(player.Sees("ClaimRewardPopupView"));

    // The reference is taken before the reload and read after it: the manager stays the same, and
    // only its records are replaced.
    const auto& data = player.Get<MasterDataManager>();
    player.Get<GameSceneDirector>().ReloadGame().Forget();
    // No frame has run yet. The old records are already dropped while the old world still stands.
    EXPECT_TRUE(DefaultWorld());
    EXPECT_FALSE(data.IsReady());
    ASSERT_TRUE(player.Until([&] { return data.IsReady(); }, 1));
    // The old world must be gone by the moment the new records are ready, or its screens could
    // read them.
    EXPECT_FALSE(DefaultWorld());
    ASSERT_TRUE(player.Until([&] { return player.Sees("MainScreenView"); }, 60));
    player.Wait(1);
    EXPECT_FALSE(player.Sees("ClaimRewardPopupView")) << "the other two waited for their turn";
}

// A backup arrives between the creation of the world and the main screen.
TEST(SceneReload, InterruptsTheStartOfThePlayScene) {
    Player player;
    player.Start();
    auto& director = player.Get<GameSceneDirector>();
    // This is also asked while there is no world or no state in it; both cases give an empty
    // entity and count as not ready.
    const auto isWorldReady = [] {
        World* world = DefaultWorld();
        const Entity state = world ? world->SingleOrNone<With<CurrentGameState>>() : Entity();
        return state && world->Get<CurrentGameState>(state).Value == GameStates::InGame;
    };
    director.ReloadGame().Forget();
    // The old world has to disappear first, because it is in the game state too and would pass the
    // next wait immediately.
    ASSERT_TRUE(player.Until([] { return !DefaultWorld(); }, 10));
    ASSERT_TRUE(player.Until(isWorldReady, 60));
    player.Wait(0.1f);
    // This confirms that the second reload falls into the gap: the world runs, but its main screen
    // has not come.
    ASSERT_FALSE(player.Sees("MainScreenView"));
    director.ReloadGame().Forget();
    player.Wait(1);
    EXPECT_TRUE(player.Until([&] { return player.Sees("MainScreenView"); }, 60));
    auto& screens = player.Get<ScreenManager>();
    // Exactly one screen may remain. Anything left over from the interrupted start would be
    // counted as a second.
    EXPECT_TRUE(player.Until([&] { return screens.ActiveScreens().size() == 1; }, 5)) << "the loading screen stays";
}

} // namespace
} // namespace Game
