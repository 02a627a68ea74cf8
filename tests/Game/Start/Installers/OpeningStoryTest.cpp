// The opening story: watched, skipped, interrupted, and not shown to players of older saves.

#include "Engine/Entities/Worlds.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Start/Installers/StartedGame.h"
#include "Game/World/CommonSystems/Components.h"

using namespace Game;
using namespace Engine::Testing;

namespace {

// Plays the opening story in a started game and checks that every tested way out of it leads to
// the right save. During the story the hero carries three things; afterwards ExpectANewHero wants
// a single sword, no experience and no gold. Tests wait with Comes, let time pass with Seconds,
// and make the hero fall by a command to the world. StartGame called again restarts the game on
// what it has saved, and StartGame(false) does so with the story switched off.
struct OpeningStoryTest : StartedGame {
    void Seconds(float count) {
        for (; count > 0; count -= 1 / 60.f) game->Frame(1 / 60.f);
    }

    // Resolves at each call and keeps nothing, so it also works after a restart.
    template<class T> T& Get() { return game->Services().Resolve<T>(); }
    // A set of kinds hides duplicates: two axes count once. Where doubles matter, the storage
    // itself is counted.
    std::set<std::string> Things() {
        std::set<std::string> kinds;
        for (const auto& [id, item] : Get<InventoryManager>().GetStorageItems()) kinds.insert(item->BlueprintId);
        return kinds;
    }
    void ExpectANewHero() {
        EXPECT_EQ(Things(), std::set<std::string>{"W_Sword"});
        EXPECT_EQ(Get<UserDataManager>().GetCurrentPreset().size(), 1u);
        EXPECT_EQ(Get<UserDataManager>().GetCurrentExp(), 0);
        EXPECT_EQ(Get<WalletManager>().Get("gold")->Get(), 0);
        // The hero of the story must not stay in the world beside the new one.
        EXPECT_EQ(DefaultWorld()->CountOf<Present<CharacterTag>>(), 1u);
    }
};

} // namespace

TEST_F(OpeningStoryTest, ItIsSkippedAtOnceAndNeverComesAgain) {
    StartGame();
    ASSERT_TRUE(Comes("MainStoryFTUEScreenView"));
    EXPECT_EQ(Things(), (std::set<std::string>{"W_Axe", "W_Rocket", "W_Sword"}));
    EXPECT_EQ(Get<UserDataManager>().GetCurrentPreset().size(), 3u);
    SkipStory();
    ASSERT_TRUE(Comes("MainScreenView"));
    ExpectANewHero();

    StartGame();
    ASSERT_TRUE(Comes("MainScreenView"));
    ExpectANewHero();
}

TEST_F(OpeningStoryTest, ClosedInTheMiddleItBeginsAnew) {
    StartGame();
    ASSERT_TRUE(Comes("MainStoryFTUEScreenView"));
    Seconds(5);
    StartGame();
    ASSERT_TRUE(Comes("MainStoryFTUEScreenView"));
    EXPECT_EQ(Things().size(), 3u);
    // The things of the story are given again when it begins anew. Had the first ones stayed,
    // there would be six items of the same three kinds, which the check above would not notice.
    EXPECT_EQ(Get<InventoryManager>().GetStorageItems().size(), 3u);

    StartGame(false); // and switched off, it leaves nothing behind
    ASSERT_TRUE(Comes("MainScreenView"));
    ExpectANewHero();
}

TEST_F(OpeningStoryTest, TheHeroFallsAndWakesByTheFire) {
    StartGame();
    ASSERT_TRUE(Comes("MainStoryFTUEScreenView"));
    Seconds(21); // both cut scenes
    EXPECT_FALSE(Sees("timeLine2"));
    World& world = *DefaultWorld();
    // The command is queued, so the hero falls when the simulation of a coming frame begins, and
    // not in the middle of the test's own code.
    world.CommandsAt<BeginSimulation>().AddSwitched(world.Single<With<CharacterTag>>(), DeathTag{}, true);
    ASSERT_TRUE(Comes("timeLine3", 3));
    ASSERT_TRUE(Comes("btnFinishComic", 25));
    Seconds(10);
    ASSERT_TRUE(Sees("btnFinishComic")) << "the last page waits";
    Press("btnFinishComic");
    ASSERT_TRUE(Comes("MainScreenView"));
    ExpectANewHero();
}

TEST_F(OpeningStoryTest, HeFallsWhileTheLampsGoOut) {
    StartGame();
    ASSERT_TRUE(Comes("timeLine2"));
    World& world = *DefaultWorld();
    world.CommandsAt<BeginSimulation>().AddSwitched(world.Single<With<CharacterTag>>(), DeathTag{}, true);
    ASSERT_TRUE(Comes("timeLine3", 3));
    // Here he falls while the second part is still on the screen. It has to give way to the third
    // and not stay beneath it.
    EXPECT_FALSE(Sees("timeLine2"));
    ASSERT_TRUE(Comes("skipAllBtn", 3));
    Press("skipAllBtn");
    ASSERT_TRUE(Comes("MainScreenView"));
    ExpectANewHero();
}

TEST_F(OpeningStoryTest, WhoHasPlayedBeforeKeepsEverything) {
    StartGame(false);
    ASSERT_TRUE(Comes("MainScreenView"));
    Get<InventoryManager>().AddItemToStorage("mine", "W_Axe", 3, 3, Rarity::Epic, "", true, false);
    // As saves were before there was a story.
    auto& common = Get<UserCommonManager>();
    common.Data->MainStoryFTUEData = {};
    common.SaveCurrentProfile();
    Seconds(1);
    StartGame();
    ASSERT_TRUE(Comes("MainScreenView"));
    EXPECT_EQ(Things(), (std::set<std::string>{"W_Axe", "W_Sword"}));
    // He has never watched the story, yet it counts as finished, so it will not come later and
    // replace his things.
    EXPECT_TRUE(Get<UserCommonManager>().IsMainStoryFTUEFinished());
}
