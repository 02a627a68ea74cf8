/*
 * Runs tutorials written as JSON in a small world and checks what the player sees, what can be
 * tapped and what is remembered. Step, Main and Tutorials nest into one another to build the JSON,
 * Enter starts a new world with it, and Play moves the screens and the world on frame by frame.
 * The project container outlives each world, so progress carries over from one Enter to the next,
 * as it does when a game is started again. Tests that need a finished tutorial to run once more
 * must clear that progress.
 */
#include "Foundation/TutorialSystem/TutorialSystem.h"

#include "Engine/Data/Preferences.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/EventSystem.h"
#include "Foundation/EntityCore/DeferredDestroy.h"
#include "Foundation/EntityCore/EntityCore.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/TutorialSystem/Dialogue.h"
#include "Foundation/TutorialSystem/TutorialManager.h"
#include "Foundation/TutorialSystem/UIUtilities.h"
#include "Kit/UIModule/NotificationPopup.h"
#include "Support/Screens.h"

using namespace Foundation;

namespace {

// A new player in a world with tutorials.
struct TutorialsTest : ScreensTest {
    TutorialsTest() {
        project.Bind<SystemList>();
        InstallEntityCore(project);
        InstallTasks(project);
        InstallTutorialSystem(project);
        // The systems must read the fixture's own blueprint, because Enter replaces its content
        // for each game.
        project.Rebind<TutorialBlueprint>().FromInstance(tutorials);
        Start();
    }
    // The flag is static and would stay set for tests that follow.
    ~TutorialsTest() override { TutorialBlueprint::IsGameInited = false; }

    void Enter(std::string_view json) {
        // The old world goes first, so that it releases what its steps hold and never runs with
        // the new records.
        world.reset();
        tutorials = TutorialBlueprint(json);
        TutorialBlueprint::SetEnableFTUE(true);
        TutorialBlueprint::IsGameInited = true;
        world = std::make_unique<World>("Play", project.Resolve<SystemList>(), &project);
        CreateGameState(*world, "InBattle");
        // Eight updates of 0.02 s make 0.16 s, enough for a tutorial to start but less than the
        // 0.2 s of Wait. Right after Enter such a step is therefore still running.
        Play(8);
    }
    void Play(int frames) {
        while (frames-- > 0) {
            Frame();
            world->Update(0.02f);
        }
    }
    Entity Named(std::string_view name) {
        Entity found;
        world->ForEach<IncludeDisabled>([&](Entity entity, const EntityName& own) {
            // An entity marked for destruction still exists for a while and would make a finished
            // tutorial look present. Without a match the result is an empty entity, which converts
            // to false.
            if (own.Value == Name(name) && !world->Has<DeferredDestroyEntityTag>(entity)) found = entity;
        });
        return found;
    }
    bool Runs(std::string_view name) { return world->IsOn<ActivatedState>(Named(name)); }
    TutorialManager& Progress() { return project.Resolve<TutorialManager>(); }

    TutorialBlueprint tutorials{"{}"};
    // Declared last, so it is destroyed before the blueprint that its systems read.
    std::unique_ptr<World> world;
};

// A tutorial with one step: actions at its start, then a goal.
std::string Step(const std::string& goal, const std::string& actions = "") {
    // The actions are pasted into a JSON array, so several must be joined by commas, and none
    // gives an empty array.
    return R"({"TaskEntity": [{"$type": "TaskStateInfoAuthoring", "TaskRequirement": {"$type": "AutoActiveOnStartTag"},
        "OnActiveActions": [)" +
           actions + R"(], "TaskGoal": )" + goal + "}]}";
}
std::string Main(int id, const std::string& step) {
    const std::string number = std::to_string(id);
    return "{\"ID\": " + number + ", \"Name\": \"T" + number + "\", \"Tasks\": [" + step + "]}";
}
std::string Tutorials(const std::string& records) { return "{\"TutorialRecords\": [" + records + "]}"; }
// Wait ends after 10 updates of 0.02 s. WaitLong would need 3,000, so in these tests it never ends
// by itself.
const std::string Wait = R"({"$type": "WaitTime", "Seconds": 0.2})",
                  WaitLong = R"({"$type": "WaitTime", "Seconds": 60})",
                  HandOnThing = R"({"$type": "ObjectStateContainer", "ListObjectStates": [
                      {"GameObjectPath": "thing", "State": 64, "IsResetOnComplete": true, "Effects": [
                          {"$type": "UIObjectSpawnerInfo", "ObjectAddressablePath": "FTUEHandTap"}]}]})";
std::string Dialogue(const std::string& screen) {
    return R"({"$type": "Dialogue", "ObjectAddressablePath": "TutorialDialogueUI", "Content": "tut_walk", "ScreenId": ")" +
           screen + "\"}";
}

TEST_F(TutorialsTest, FollowOneAnotherAndNeverComeAgain) {
    const std::string json =
        Tutorials(Main(10, Step(Wait)) + "," + Main(20, Step(Wait)) + "," + Main(30, Step(WaitLong)));
    // Marked before the world exists, so the tutorial must be left out from the start: it gets no
    // entity, and its ID is not told.
    Progress().MarkTutorialAsCompleted(20);
    std::vector<int> told;
    auto listening = project.Signals().Subscribe<TutorialStepCompletedSignal>(
        [&](const TutorialStepCompletedSignal& signal) { told.push_back(signal.TutorialStepId); });

    Enter(json);
    EXPECT_TRUE(Runs("T10"));
    EXPECT_FALSE(Named("T20"));
    EXPECT_FALSE(Runs("T30"));
    // 30 updates make 0.6 s, enough for the first tutorial to end and for the third to take over.
    Play(30);
    EXPECT_EQ(told, std::vector{10});
    EXPECT_TRUE(Runs("T30"));

    Enter(json); // the game is closed during the last tutorial
    EXPECT_FALSE(Named("T10"));
    EXPECT_TRUE(Runs("T30"));

    Preferences::Shared().Set("EnableFTUE", 0);
    // The world is made directly, because Enter would switch the tutorials on again.
    world = std::make_unique<World>("Play", project.Resolve<SystemList>(), &project);
    Play(5);
    EXPECT_FALSE(Named("TutorialRoot"));
}

TEST_F(TutorialsTest, ThoseWithAMomentOfTheirOwnRepeatOrNot) {
    for (bool isRepeatable : {false, true}) {
        // The second record leaves IsRepeatable out, so this also checks that repeating is the
        // default.
        Enter(R"({"TriggeredTutorialRecords": [{"Name": "T", "TaskRequirement": {"$type": "AutoActiveOnStartTag"}, )" +
              std::string(isRepeatable ? R"("ID": 8)" : R"("ID": 7, "IsRepeatable": false)") + R"(, "Tasks": [)" +
              Step(Wait) + "]}]}");
        const Entity first = Named("TriggeredTutorial_0_T");
        EXPECT_TRUE(world->IsOn<ActivatedState>(first));
        Play(25);
        // After 0.5 s more the step is over. A repeatable tutorial has been created again as
        // another entity, while the other is gone and gives an empty one. Both differ from the
        // first, so the check after that tells them apart.
        const Entity second = Named("TriggeredTutorial_0_T");
        EXPECT_NE(second, first);
        EXPECT_EQ(static_cast<bool>(second), isRepeatable);
    }
    // Only the tutorial that must not come again is remembered. The repeatable one with ID 8 is
    // not.
    EXPECT_EQ(Progress().GetCompletedTriggeredTutorialQuestIds(), std::vector{7});
}

// Input locks are released however a step ends.
TEST_F(TutorialsTest, WhatAStepTakesComesBack) {
    const std::string Takers[] = {
        R"({"$type": "SetEvenSystemTag", "Status": false})",
        R"({"$type": "SetBlockInputInActiveAction", "BlockTypes": 3, "Status": true})",
        R"({"$type": "SetBlockInputInActiveAction", "BlockTypes": 3, "Status": true, "InTime": 9})"};
    // Each way of locking is tried with two endings: the goal is met, or the world is destroyed in
    // the middle of the step.
    for (const std::string& taker : Takers) {
        Enter(Tutorials(Main(10, Step(Wait, taker))));
        EXPECT_FALSE(EventSystem::Current().IsListening()) << taker;
        Play(30);
        EXPECT_TRUE(EventSystem::Current().IsListening()) << taker;

        Enter(Tutorials(Main(11, Step(WaitLong, taker))));
        EXPECT_FALSE(EventSystem::Current().IsListening()) << taker;
        world.reset();
        EXPECT_TRUE(EventSystem::Current().IsListening()) << taker;
        // Tutorial 10 was completed above. Without clearing it would be skipped for the next
        // taker, and nothing would lock the input.
        project.Resolve<TutorialManager>().Data->CompletedTutorialQuestIds.clear();
    }
    // Here the goal itself holds the lock, and its screen never opens, so only the end of the
    // world can release it.
    Enter(Tutorials(Main(12, Step(R"({"$type": "WaitOnEnterScreen", "ScreenId": "Nowhere", "IsLockUIInput": true})"))));
    EXPECT_FALSE(EventSystem::Current().IsListening());
    world.reset();
    EXPECT_TRUE(EventSystem::Current().IsListening());
}

TEST_F(TutorialsTest, AThingIsLiftedAndPutBack) {
    Object& shelf = Object::Create("shelf", screens->CurrentRootScreen);
    shelf.Require<RectTransform>().Stretch();
    Object& first = Object::Create("first", &shelf);
    Object& thing = Object::Create("thing", &shelf);
    // A sibling behind the thing makes the index check below meaningful: put back at the end, the
    // thing would have index 2 instead of 1.
    Object::Create("last", &shelf);
    first.Add<Button>();
    thing.Add<Button>();
    const std::string step = Step(Wait, R"({"$type": "ObjectStateContainer", "ListObjectStates": [
        {"GameObjectPath": "first", "State": 80, "IsResetOnComplete": true},
        {"GameObjectPath": "thing", "State": 8, "IsResetOnComplete": true, "Effects": [
            {"$type": "UIObjectSpawnerInfo", "ObjectAddressablePath": "FTUEHandTap"}]}]})");
    Enter(Tutorials(Main(10, step)));
    EXPECT_EQ(thing.Parent()->Name, "TutorialDarkMask");
    EXPECT_TRUE(thing.FindBelow("finger"));
    EXPECT_FALSE(first.Get<Button>()->Interactable);
    // Runs past the 0.2 s of the step. Its end must undo each change: the parent, the place among
    // the siblings, the hand and the disabled button.
    Play(30);
    EXPECT_EQ(thing.Parent(), &shelf);
    EXPECT_EQ(thing.SiblingIndex(), 1);
    EXPECT_FALSE(thing.FindBelow("finger"));
    EXPECT_TRUE(first.Get<Button>()->Interactable);
}

// The first tap shows the whole text, the second one closes the dialogue.
TEST_F(TutorialsTest, ASentenceIsRead) {
    Enter(Tutorials(Main(10, Step(R"({"$type": "WaitCompleteDialogue"})", Dialogue("")))));
    // The number grows while the text is being written out, and -1 means that there is no limit,
    // so the whole text shows.
    auto letters = [] { return Find<Text>("uiText").MaxVisibleCharacters; };
    auto tap = [&] {
        // Press and release are fed in separate frames, each followed by an update, so that the
        // dialogue can react to the tap.
        for (auto phase : {PointerInput::Down, PointerInput::Up}) {
            EventSystem::Current().Feed({phase, 0, {500, 1500}});
            Play(1);
        }
    };
    EXPECT_GT(letters(), 0);
    tap();
    EXPECT_EQ(letters(), -1);
    EXPECT_TRUE(Runs("T10"));
    tap();
    Play(5);
    EXPECT_FALSE(Runs("T10"));
    EXPECT_FALSE(Scene::Find("TutorialDialogueUI"));
}

// A step whose goal is met from the start shows nothing.
TEST_F(TutorialsTest, WhatWasDoneBeforeIsNotShown) {
    Object::Create("thing", screens->CurrentRootScreen).Require<RectTransform>();
    const std::string shown = Dialogue("") + "," + HandOnThing;
    // The first tutorial lasts 0.3 s, or 15 updates, of which Enter plays 8. The second one
    // therefore starts early within the 40 counted frames, and even a single frame of its dialogue
    // or hand would be noticed.
    auto framesSeen = [&](const std::string& goal) {
        Enter(
            Tutorials(Main(10, Step(R"({"$type": "WaitTime", "Seconds": 0.3})")) + "," + Main(20, Step(goal, shown))));
        int seen = 0;
        for (int i = 0; i < 40; ++i) {
            Play(1);
            seen += Scene::Find("TutorialDialogueUI") || Scene::Find("FTUEHandTap");
        }
        // Otherwise the next call would find both tutorials completed and see nothing for the
        // wrong reason.
        Progress().Data->CompletedTutorialQuestIds.clear();
        return seen;
    };
    // A wait without a length is over at once, so the step must end before its actions show
    // anything.
    EXPECT_EQ(framesSeen(R"({"$type": "WaitTime"})"), 0);
    // The same actions with a long goal do show, which proves that the 0 above is not caused by
    // broken JSON.
    EXPECT_GT(framesSeen(WaitLong), 20);
}

// The tutorial hand doesn't point through a popup, and returns when that has closed.
TEST_F(TutorialsTest, TheHandTapsNothingCovered) {
    Object::Create("thing", screens->CurrentRootScreen).Add<Button>();
    Enter(Tutorials(Main(10, Step(WaitLong, HandOnThing))));
    // Asks whether the hand is visible, not whether it exists, since it may be hidden and kept
    // while covered.
    auto isShown = [] { return FindShown("FTUEHandTap") != nullptr; };
    EXPECT_TRUE(isShown());
    const auto popup = Open<NotificationPopupPresenter>(NotificationPopupModel{"", "Hello"});
    Play(1);
    EXPECT_FALSE(isShown());
    // Closing takes time, so it is run to its end before the hand is given two frames to return.
    Finish(popup->CloseViewAsync());
    Play(2);
    EXPECT_TRUE(isShown());
}

// Dialogues of two tutorials are shown one after the other.
TEST_F(TutorialsTest, OneSentenceAtATime) {
    const std::string said = Dialogue("");
    // A main tutorial and a triggered one run side by side, and both ask for a dialogue at their
    // start.
    Enter(
        "{\"TutorialRecords\": [" + Main(10, Step(WaitLong, said)) +
        R"(], "TriggeredTutorialRecords": [{"Name": "T", "ID": 8, "TaskRequirement": {"$type": "AutoActiveOnStartTag"},
          "Tasks": [)" +
        Step(WaitLong, said) + "]}]}");
    for (bool isLast : {false, true}) {
        const auto boxes = Scene::FindComponents<TutorialDialogueUI>();
        // Stops the test if there is no box, since the next line uses the first one.
        ASSERT_EQ(boxes.size(), 1u);
        boxes[0]->Complete();
        Play(2);
        // Completing the first dialogue brings up the second within two frames, and completing
        // that one leaves none.
        EXPECT_EQ(static_cast<bool>(Scene::Find("TutorialDialogueUI")), !isLast);
    }
}

// A dialogue waits for its screen, and returns with it. Meanwhile those of the screen in front are shown.
TEST_F(TutorialsTest, ADialogueBelongsToAScreen) {
    // The dialogue of the main tutorial names the popup as its screen, so at first only that of
    // the triggered one is shown. Once that is completed, no box may appear until the popup opens.
    Enter(
        "{\"TutorialRecords\": [" + Main(10, Step(WaitLong, Dialogue("NotificationPopupUIView"))) +
        R"(], "TriggeredTutorialRecords": [{"Name": "T", "ID": 8, "TaskRequirement": {"$type": "AutoActiveOnStartTag"},
          "Tasks": [)" +
        Step(WaitLong, Dialogue("")) + "]}]}");
    auto boxes = [] { return Scene::FindComponents<TutorialDialogueUI>(); };
    ASSERT_EQ(boxes().size(), 1u);
    boxes()[0]->Complete();
    // The second round shows that closing the popup only puts the unfinished dialogue away: it
    // returns, with its text being written, when the popup opens again.
    for (int i = 0; i < 2; ++i) {
        Play(3);
        EXPECT_TRUE(boxes().empty()) << i;
        const auto popup = Open<NotificationPopupPresenter>(NotificationPopupModel{"", "Hello"});
        Play(10);
        ASSERT_EQ(boxes().size(), 1u) << i;
        EXPECT_GT(Find<Text>("uiText").MaxVisibleCharacters, 0) << i;
        Finish(popup->CloseViewAsync());
    }
}

TEST(UIUtilitiesTest, AnchorsByName) {
    Object& object = Object::Create("rect");
    auto& rect = UIUtilities::SetAnchor(object.Require<RectTransform>(), AnchorPreset::StretchRight);
    // Both anchors lie at x = 1, the right edge, while y runs from 0 to 1, so the rectangle
    // stretches along that edge.
    EXPECT_EQ(rect.AnchorMin, Vector2(1, 0));
    EXPECT_EQ(rect.AnchorMax, Vector2(1, 1));
    // A value outside the presets must throw instead of leaving the anchors at some default.
    EXPECT_THROW(UIUtilities::SetAnchor(rect, static_cast<AnchorPreset>(16)), Error);
    // This test has no fixture to clear the scene, so it removes its object itself.
    object.DestroyNow();
}

} // namespace
