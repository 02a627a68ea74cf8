// Dungeon screen: enemy counter, minimap, and when the exit is enabled.

#include "Game/Play/Dungeon/DungeonScreen.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Screens/CombatScreens/CombatBossScreen.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/GameMode/Signals.h"
#include "Game/World/View/HealthViews.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

#include <set>

namespace Game {
namespace {

// Checks the dungeon screen by what its widgets show, without a real room or real enemies. The
// constructor adds a hero, puts the run into the dungeon and opens the screen; GoTo stands in for
// walking into another room. The tests then change counts in the run or fire signals, let frames
// pass and read the view. The constructor fires the layout signal once more at the end, because
// the one from GoTo went out before the screen was opened.
struct DungeonScreenTest : SeenWorldsTest {
    DungeonScreenTest() : run(Get<DungeonGameState>()), signals(Get<SignalBus>()) {
        AddHero();
        run.SetDungeonState(true);
        GoTo("Roots");
        Get<ScreenManager>().OpenScreen(*ScreenClass::Find("DungeonScreenPresenter")).Forget();
        Frames(30);
        signals.Fire<DungeonMapLayoutChange>();
    }
    void GoTo(const char* roomId) {
        auto request = std::make_shared<PlayerEnterRoomRequest>();
        request->LayoutRecord =
            &Get<DungeonRoomBlueprint>().GetDataById("HollowOak_Rooms").Layouts.at("HollowOak_Pantry");
        run.CachedRequestRoom = std::make_shared<CachedRequestRoom>(CachedRequestRoom{roomId, request});
        signals.Fire<DungeonMapLayoutChange>();
    }
    // Names of the rooms on the minimap, blinking ones with "!".
    std::string Map() {
        // The set sorts the names, so the text does not depend on the order in which the icons
        // were created.
        std::set<std::string> rooms;
        // An icon drawn below full size counts as blinking. The first five characters of its
        // object's name are a prefix, and the rest is the room.
        for (auto* icon : View().DungeonMinimap->mapContainer->GetAllInChildren<MapNoteItemView>())
            rooms.insert(icon->Owner().Name.substr(5) + (icon->Owner().LocalScale().x < 1 ? "!" : ""));
        std::string text;
        for (const std::string& room : rooms) text += room + " ";
        return text;
    }
    DungeonScreenView& View() { return *canvas->GetInChildren<DungeonScreenView>(true); }
    const std::string& Count() { return View().txtEnemyCount->Value; }
    bool CanLeave() { return View().btnOutDungeon->Interactable; }

    DungeonGameState& run;
    SignalBus& signals;
};

} // namespace

TEST_F(DungeonScreenTest, NumbersRunToWhatTheyAre) {
    EXPECT_EQ(Count(), "0/0");
    run.CountingEnemyInDungeon("Roots", 12);
    EXPECT_EQ(Count(), "0/0");
    Frames(13);
    EXPECT_EQ(Count(), "0/12");
    run.KillEnemyInDungeonRoom("Roots", 10);
    // The kills need between 10 and 22 frames to arrive in the text, so a check at frame 10 still
    // finds a number on its way.
    Frames(10);
    EXPECT_NE(Count(), "10/12") << "one after the other";
    Frames(12);
    EXPECT_EQ(Count(), "10/12") << "but not for long";
    // The hero is in Roots, so enemies counted for another room must not change the text.
    run.CountingEnemyInDungeon("Trunk", 5);
    EXPECT_EQ(Count(), "10/12");
    Frames(20);
    EXPECT_EQ(View().txtEnemyCount->Color, (Color{0xF5 / 255.f, 0xF2 / 255.f, 0xE8 / 255.f, 1}));
}

TEST_F(DungeonScreenTest, TheMapShowsWhatHeKnowsAndWhereToGo) {
    EXPECT_EQ(Map(), "Pantry Roots Trunk ");
    // With Pantry and Roots both finished, Trunk is the one known room left to visit, and the one
    // that blinks.
    run.ForceFinishRoom("Pantry");
    run.CountingEnemyInDungeon("Roots", 1);
    run.KillEnemyInDungeonRoom("Roots", 1);
    Frames(20);
    EXPECT_EQ(Map(), "Pantry Roots Trunk! ");
    GoTo("Trunk");
    EXPECT_EQ(Map(), "Crown Pantry Roots Trunk ");
    Frames(1);
    // Four rooms in a branching line have three connections. Drawn from both ends, they would be
    // six.
    EXPECT_EQ(View().DungeonMinimap->connectParent->Children().size(), 3u) << "one way between two rooms";

    // A boss fight covers this screen with its own. The minimap keeps its rooms.
    Get<ScreenManager>().OpenScreen<CombatBossScreenPresenter>(CombatBossScreenModel{}).Forget();
    Frames(40);
    Get<ScreenManager>().CurrentActiveScreen.Get()->CloseView();
    Frames(40);
    EXPECT_EQ(Map(), "Crown Pantry Roots Trunk ");
}

TEST_F(DungeonScreenTest, NobodyLeavesWhileABossIntroducesHimselfOrOnHisBack) {
    EXPECT_TRUE(CanLeave());
    GoTo("Crown");
    EXPECT_FALSE(CanLeave());
    signals.Fire<BossHpBarReadySignal>();
    EXPECT_TRUE(CanLeave());
    signals.Fire(CharacterHealthChangedSignal{.NewHealth = 0});
    EXPECT_FALSE(CanLeave());
    signals.Fire(PlayerInputStateSignal{true});
    EXPECT_TRUE(CanLeave());

    // One enemy of one finishes the room, which is what spares the hero the introduction on his
    // second visit.
    run.CountingEnemyInDungeon("Crown", 1);
    run.KillEnemyInDungeonRoom("Crown", 1);
    GoTo("Trunk");
    GoTo("Crown");
    EXPECT_TRUE(CanLeave()) << "he will not introduce himself again";
}

} // namespace Game
