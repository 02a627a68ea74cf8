// A new player who ignores the tutorials.

#include "Engine/Entities/Transform.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/EventSystem.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Foundation/TutorialSystem/TutorialManager.h"
#include "Foundation/TutorialSystem/TutorialSystem.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Start/Installers/StartedGame.h"
#include "Game/World/CommonSystems/Components.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/InjectionUtils.h"

#include <filesystem>
#include <random>

using namespace Game;
using namespace Engine::Testing;

namespace {

// These helpers play as a finger would: they feed pointer events in a space of 1080 by 1920 and
// advance the game in frames of 1/60 second. The stick is pressed at (540, 1570).
struct ShownTheWayTest : StartedGame {
    void Picture(const std::string& name) {
        // Pictures are saved only when PICTURES names a folder; an ordinary run writes none.
        if (const char* to = std::getenv("PICTURES")) game->SavePicture(std::string(to) + "/" + name + ".png");
    }
    bool IsBusyWith(std::string_view tutorial) {
        // Several tutorial quests may be active at once, so the matches are gathered with "or" and
        // a later name cannot undo an earlier hit.
        bool isBusy = false;
        DefaultWorld()->ForEach<With<TutorialQuestTag, ActivatedState>, Without<CompletedState>>(
            [&](const EntityName& name) { isBusy |= name.Value == Name(tutorial); });
        return isBusy;
    }

    static Vector3 HeroPlace() {
        return DefaultWorld()->Get<WorldTransform>(DefaultWorld()->Single<With<CharacterTag>>()).Value.T;
    }
    // Tries four directions, since something may be in the way.
    bool CanWalk() {
        const Vector3 from = HeroPlace();
        for (const Vector2 way : {Vector2{0, -170}, Vector2{0, 170}, Vector2{170, 0}, Vector2{-170, 0}}) {
            EventSystem::Current().Feed({PointerInput::Down, 0, {540, 1570}});
            // The thumb is held for sixty frames, one second, and its position is fed again before
            // each of them.
            for (int i = 0; i < 60; ++i) {
                EventSystem::Current().Feed({PointerInput::Move, 0, Vector2{540, 1570} + way});
                game->Frame(1 / 60.f);
            }
            // The finger is lifted before the distance is measured, so that the next direction
            // begins with a press of its own.
            EventSystem::Current().Feed({PointerInput::Up, 0, Vector2{540, 1570} + way});
            game->Frame(1 / 60.f);
            // The distance is taken from where he stood before the first attempt.
            if (Length(HeroPlace() - from) > 0.5f) return true;
        }
        return false;
    }
};

TEST_F(ShownTheWayTest, TheWorldWaitsAndHisThumbGoesOn) {
    StartGame();
    SkipStory();
    game->Frame(1 / 60.f);
    // The reference follows the power as it changes, while the copy below keeps its value from the
    // start of play. They are compared once the joystick hint has come, and may differ by a tenth:
    // at a power of 200, by 20.
    auto& power = game->Services().Resolve<UserDataManager>().PlayerPower();
    const int first = power;
    EXPECT_TRUE(Comes("GuideJoyStick", 10));
    EXPECT_NEAR(first, power, 0.1 * power) << "the power of the story's hero is forgotten";
    for (int i = 0; i < 60; ++i) game->Frame(1 / 60.f);
    Picture("walk");

    // Down the road, past the Sergeant to the first Puddles, where the world stands still for a moment.
    auto state = [] { return DefaultWorld()->GetSingle<CurrentGameState>().Value; };
    // The finger goes down once here and is lifted only at the end of the test. He must therefore
    // walk on after the pause without a new press.
    EventSystem::Current().Feed({PointerInput::Down, 0, {540, 1570}});
    EventSystem::Current().Feed({PointerInput::Move, 0, {540, 1750}});
    // He has at most 900 frames, 15 seconds, to reach the place where the state becomes "Pause".
    for (int i = 0; i < 900 && state() != "Pause"; ++i) game->Frame(1 / 60.f);
    EXPECT_TRUE(IsBusyWith("Step out of the red"));
    Picture("puddles");
    // Nothing is tapped here: the pause has two seconds to end by itself.
    for (int i = 0; i < 120 && state() == "Pause"; ++i) game->Frame(1 / 60.f);
    // His place is noted only after the pause, so the way he came before it does not count.
    const Vector3 there = HeroPlace();
    for (int i = 0; i < 60; ++i) game->Frame(1 / 60.f);
    EXPECT_GT(Length(HeroPlace() - there), 1);
    EventSystem::Current().Feed({PointerInput::Up, 0, {540, 1750}});
}

// The lesson comes with its task, and must not wait for the next quest.
TEST_F(ShownTheWayTest, TheFirstImprovementIsShownWhenItIsAskedFor) {
    StartGame();
    SkipStory();
    auto& quests = game->Services().Resolve<QuestManager>();
    // The first three quests are put behind him by marking each of their tasks as rewarded,
    // without playing them.
    for (const char* id : {"main_1", "main_2", "main_3"}) {
        for (TaskLog& task : quests.GetQuest(id)->TaskProgress)
            quests.UpdateTaskStatus(quests.GetQuest(id), task, QuestStatus::Rewarded);
    }
    const auto quest = quests.GetQuest("main_4");
    // The fourth quest stays open: its first task is done and its second has just begun, which is
    // when the lesson is due.
    quests.UpdateTaskStatus(quest, quest->TaskProgress[0], QuestStatus::Rewarded);
    quests.UpdateTaskStatus(quest, quest->TaskProgress[1], QuestStatus::InProgress);
    game->Services().Resolve<WalletManager>().Add("gold", 40);
    // The dialogue must be visible before its text is read. Only the beginning is compared, so the
    // rest of the sentence can be reworded freely.
    auto isSaid = [&] {
        return Sees("TutorialDialogueUI") && TextOf("TutorialDialogueUI/uiText").starts_with("Your sw");
    };
    for (int i = 0; i < 3600 && !isSaid(); ++i) game->Frame(1 / 60.f);
    EXPECT_TRUE(isSaid());
}

// Random taps and drags, with restarts in between: afterwards the joystick always works.
//     ROUNDS=100 FROM=/tmp/journey/before/town …    plays longer, with somebody else's progress (tools/journey)
TEST_F(ShownTheWayTest, NobodyLosesTheStick) {
    if (const char* from = std::getenv("FROM")) {
        // The progress is copied before the game starts, since the game reads its folder from then
        // on. The fixture has already removed that folder, so nothing older mixes with the copy.
        std::filesystem::copy(from, folder, std::filesystem::copy_options::recursive);
        StartGame();
        ASSERT_TRUE(Comes("MainScreenView", 60));
    } else {
        StartGame();
        SkipStory();
    }
    // A fixed seed repeats the same gestures on each run, so a failing round can be played again.
    std::mt19937 chance(5);
    auto anywhere = [&] { return Vector2{static_cast<float>(chance() % 1080), static_cast<float>(chance() % 1920)}; };
    const char* wanted = std::getenv("ROUNDS");
    // Without ROUNDS there are six rounds. Text that is not a number gives zero, and then the last
    // check fails because 0 is not greater than 0.
    const int rounds = wanted ? std::atoi(wanted) : 6;
    int walks = 0;
    for (int round = 0; round < rounds; ++round) {
        // Rounds 3, 8, 13 and so on begin with a restart on the same folder, so the progress is
        // kept.
        if (round % 5 == 3) {
            StartGame();
            ASSERT_TRUE(Comes("MainScreenView", 60));
        }
        for (int tap = 0; tap < 8; ++tap) {
            // Gestures 0, 3 and 6 are drags to a second point; the other five stay where they
            // began.
            const Vector2 from = anywhere(), to = tap % 3 ? from : anywhere();
            EventSystem::Current().Feed({PointerInput::Down, 0, from});
            for (int i = 0; i < 10; ++i) {
                game->Frame(1 / 60.f);
                // With i running from 0 to 9 the fraction runs from 0 to 1, so the last move ends
                // exactly on the target.
                EventSystem::Current().Feed({PointerInput::Move, 0, from + (to - from) * (i / 9.f)});
            }
            EventSystem::Current().Feed({PointerInput::Up, 0, to});
            for (int i = 0; i < 20; ++i) game->Frame(1 / 60.f);
        }
        // A restart builds new services, so the manager is fetched afresh in each round.
        auto& screens = InjectionUtils::GetCurrentContainer().Resolve<ScreenManager>();
        auto isFree = [&] {
            const auto& front = screens.CurrentActiveScreen.Get();
            return front && front->ScreenId().ends_with("/MainScreenView");
        };
        // Up to six screens are closed, with a second for each to go away.
        for (int i = 0; i < 6 && !isFree(); ++i) {
            screens.GoBack();
            for (int j = 0; j < 60; ++j) game->Frame(1 / 60.f);
        }
        // This is asked before the round can be skipped: whatever screen he is on, input must
        // still be heard.
        EXPECT_TRUE(EventSystem::Current().IsListening()) << round;
        if (!isFree()) continue; // he looks at a whole screen
        ++walks;
        if (!Sees("MainScreenView/Joystick")) Press("ToggleCameraInTownMode"); // he looks over the town
        if (CanWalk() || !isFree()) continue;                                  // his thumb may come down on a sign
        // The failure is noted without ending the test, so later rounds still run and each bad one
        // gets its picture.
        ADD_FAILURE() << "He cannot walk after round " << round;
        Picture("round" + std::to_string(round));
    }
    // If almost all rounds were skipped, the test would prove nothing. With six rounds 6 / 4 is 1,
    // so he must have tried to walk at least twice.
    EXPECT_GT(walks, rounds / 4);
}

// The save is older than the tutorials, so none is shown.
TEST_F(ShownTheWayTest, WhoHasPlayedForLongIsToldNothing) {
    // The first start has the tutorials switched off and serves only to make a save with progress
    // in it.
    StartGame(false);
    ASSERT_TRUE(Comes("MainScreenView"));
    game->Services().Resolve<UserDataManager>().ReceiveExp(100);
    auto& quests = game->Services().Resolve<QuestManager>();
    // The quests main_1 to main_5 are completed task by task, so the save looks like that of
    // somebody who has played on.
    for (int i = 1; i <= 5; ++i) {
        const auto quest = quests.GetQuest(Format("main_{0}", i));
        for (TaskLog& task : quest->TaskProgress) quests.UpdateTaskStatus(quest, task, QuestStatus::Completed);
    }
    game->Services().Resolve<UserCommonManager>().SaveCurrentProfile();
    // A second passes after saving, before the restart below replaces the game.
    for (int i = 0; i < 60; ++i) game->Frame(1 / 60.f);

    // The same folder is opened again, this time with the tutorials on.
    StartGame();
    ASSERT_TRUE(Comes("MainScreenView"));
    // For ten seconds each frame is searched for all four signs of a tutorial, so even one that
    // flashes up briefly is caught.
    for (int i = 0; i < 600; ++i) {
        game->Frame(1 / 60.f);
        for (const char* shown : {"TutorialDialogueUI", "GuideJoyStick", "FTUEHandTap", "FTUEHand"})
            ASSERT_FALSE(Scene::Find(shown)) << Scene::Find(shown)->Path() << " in frame " << i;
    }
    // Tutorials that were never shown must still be recorded as done, or they could come up later.
    EXPECT_EQ(game->Services().Resolve<TutorialManager>().GetCompletedTutorialQuestIds().size(), 8u);
}

} // namespace
