// Markers, effects and pauses of tutorial steps, and their clean-up.

#include "Engine/Data/JsonObjects.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Testing.h"
#include "Foundation/TaskModule/Steps.h"
#include "Game/Play/Story/Conversation.h"
#include "Game/Play/Story/HandSteps.h"
#include "Game/Play/Story/Markers.h"
#include "Game/Play/Story/Signals.h"
#include "Game/Play/Story/ViewEffects.h"
#include "Game/Screens/Dialog/DialogPopup.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/POIModule/Components.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

using namespace Engine::Testing;

namespace Game {
namespace {

// Runs single tutorial steps in a world and checks what they show or change, and what remains
// afterwards. A step is an entity that gets its action from JSON: Begin creates and activates it,
// and End moves it to the completed state, on which its clean-up follows. Many steps name their
// target "TestLamp", the object that the fixture places in the scene and destroys at the end.
// Later tests open conversations and play an effect directly, without a step.
struct ShownStepsTest : SeenWorldsTest {
    ShownStepsTest() { lamp = Object::Create("TestLamp"), lamp->SetPosition({7, 0, 9}); }
    ~ShownStepsTest() override { lamp->DestroyNow(); }

    // Activates a step with this action. It stays active until End().
    Entity Begin(std::string_view words) {
        const Entity step = TaskExtension::CreateTaskEntity(World(), 0);
        World().Add(step, ActiveRequirement::AutoActiveOnStartTag{});
        // The "$type" in the text selects the converter, which then puts its component on the
        // step. This happens before any frame runs, so the step already has its action when it
        // becomes active.
        ReadJson<std::shared_ptr<ITaskActiveActionComponentConverter>>(words)->Convert(World(), step);
        EXPECT_TRUE(Comes([&] { return World().IsOn<ActivatedState>(step); }, 1));
        // Two more frames let the systems that react to an active step do their work before the
        // test looks.
        Frames(2);
        return step;
    }
    void End(Entity step) {
        EntitiesStateMachineHelper::TransitionToState<CompletedState>(World(), step);
        // Clean-up happens in later frames, not within the transition, so a check right after it
        // would come too early.
        Frames(3);
    }
    std::string_view State() { return World().GetSingle<CurrentGameState>().Value.View(); }

    Ref<Object> lamp;
};

} // namespace

TEST_F(ShownStepsTest, TheCameraShowsSomethingWhileTheWorldWaits) {
    AddHero();
    auto* camera = SingleView<CameraController>(World());
    ASSERT_TRUE(camera);
    Begin(R"({"$type": "CameraFocus", "FocusTargetPath": "TestLamp", "Duration": 0.5, "DelayBack": 0.5})");
    EXPECT_EQ(State(), "Pause");
    EXPECT_EQ(camera->CurrentState.Get(), StaticValue::CameraController::StateTutorial);
    // The camera stays for 0.5 seconds and waits another 0.5 before it turns back, one second in
    // all. The limit of 1.2 leaves a little room.
    EXPECT_TRUE(Comes([&] { return camera->CurrentState.Get() == StaticValue::CameraController::StatePlayer; }, 1.2f));
}

TEST_F(ShownStepsTest, WhatAStepShowsGoesWithIt) {
    struct {
        std::string_view Words, Shown;
    } cases[] = {
        {R"({"$type": "FtueHandComponent", "sourceObj": "TestLamp", "targetObj": "TestLamp"})", "FTUEHand"},
        {R"({"$type": "SpawnArrowComponent", "IsUIObj": true})", "ArrowFTUE"},
        {R"({"$type": "SpawnGameObjectTag", "ObjectAddress": "FTUEMarks", "Parent": "TestLamp"})", "MarkPip"},
        {R"({"$type": "HighlightEntityTarget", "TargetPath": "TestLamp", "IsForce": true})", "LightMask"},
    };
    for (const auto& one : cases) {
        // The object must be absent first, or a leftover of the previous case would pass the next
        // check.
        EXPECT_FALSE(Scene::Find(one.Shown)) << one.Shown;
        const Entity step = Begin(one.Words);
        EXPECT_TRUE(Scene::Find(one.Shown)) << one.Shown;
        End(step);
        EXPECT_FALSE(Scene::Find(one.Shown)) << one.Shown;
        // A step can also vanish without reaching the completed state, for example when its entity
        // is destroyed. Clean-up that relied on completion alone would leave the object in the
        // scene.
        World().Destroy(Begin(one.Words)); // destroyed without being completed
        Frames(2);
        EXPECT_FALSE(Scene::Find(one.Shown)) << one.Shown;
    }
}

// The hand waits while something covers the item that it takes: a panel of the same screen, or a popup.
TEST_F(ShownStepsTest, TheHandPointsAtNothingCovered) {
    Object& page = Object::Create("page", Get<ScreenManager>().CurrentRootScreen);
    page.Require<RectTransform>().Stretch();
    auto add = [&](std::string_view name, float size) -> Object& {
        Object& object = Object::Create(name, &page);
        object.Require<RectTransform>().SizeDelta = {size, size};
        object.Add<Image>();
        return object;
    };
    add("floor", 900);
    Object& item = add("item", 100);
    item.Require<RectTransform>().AnchoredPosition = {200, 0};
    Object::Create("picture", &item).Require<RectTransform>();
    // The panel is added last and so lies over the item. With centred pivots it reaches from -250
    // to 250, and the item from 150 to 250, so the item is covered completely.
    Object& panel = add("panel", 500);
    // The picture is a child of the item without an Image of its own, so the second round tests a
    // source that is only a rectangle.
    for (const char* source : {"item", "picture"}) {
        panel.SetActive(false);
        const Entity step = Begin(R"({"$type": "FtueHandComponent", "targetObj": "floor", "sourceObj": ")" +
                                  std::string(source) + "\"}");
        auto isShown = [] { return Scene::Find("objHand") != nullptr; };
        EXPECT_TRUE(Comes(isShown, 0.5f)) << source;
        // The step stays active throughout: the hand has to leave when the panel appears and
        // return when it goes, without a new step.
        panel.SetActive(true);
        EXPECT_TRUE(Comes([&] { return !isShown(); }, 0.5f)) << source;
        panel.SetActive(false);
        EXPECT_TRUE(Comes(isShown, 0.5f)) << source;
        End(step);
    }
    // The page hangs on the root screen, and the fixture removes only the lamp, so the test has to
    // remove the page itself.
    page.DestroyNow();
}

// The pivot of a button may be its corner.
TEST_F(ShownStepsTest, TheHandRestsOnTheMiddleOfAButton) {
    Object& button = Object::Create("cornered", Get<ScreenManager>().CurrentRootScreen);
    button.Require<RectTransform>().Pin({1, 1}, {-60, -60}, {150, 150});
    const Entity step = Begin(R"({"$type": "FtueHandComponent", "sourceObj": "cornered", "targetObj": "cornered"})");
    ASSERT_TRUE(Comes([] { return Scene::Find("objHand") != nullptr; }, 0.5f));
    // The pivot is the upper right corner of a button of 150 by 150, so its middle lies 75 to the
    // left and 75 down.
    EXPECT_LT(Distance(Scene::Find("objHand")->Position(), button.Position() - Vector3{75, 75, 0}), 1);
    End(step);
    button.DestroyNow();
}

// A lesson has queued when another one begins to show something: it queues again, instead of pointing somewhere else.
TEST_F(ShownStepsTest, ATurnIsGivenBackWhileAnotherStepShowsSomething) {
    const Entity turn = TaskExtension::CreateTaskEntity(World(), 0);
    World().Add(turn, ActiveRequirement::AutoActiveOnStartTag{});
    // The queue is a goal and not an action, so it needs another converter than the one in Begin.
    ReadJson<std::shared_ptr<ITaskGoalComponentConverter>>(
        R"({"$type": "WaitGameQueueAction", "PrefixCurrentSceneName": false, "Delay": 0.5})")
        ->Convert(World(), turn);
    auto hasCome = [&] { return World().IsOn<CompletedState>(turn); };
    // Ten frames are shorter than the delay of 0.5 seconds, so the lesson is still queuing when
    // the arrow appears.
    Frames(10);
    const Entity talk = Begin(R"({"$type": "SpawnArrowComponent", "IsUIObj": true})");
    // Two seconds are four times the delay, so the lesson would have had its turn by now if the
    // arrow didn't hold it back.
    EXPECT_FALSE(Comes(hasCome, 2));
    End(talk);
    EXPECT_TRUE(Comes(hasCome, 1));
}

TEST_F(ShownStepsTest, TheHeroFollowsAnArrowUntilHeIsThere) {
    const Entity step = Begin(R"({"$type": "ActivateTrackingIndicatorTargetTag", "TargetType": 0, "Target": "TestLamp",
                                  "IsCleanupOnComplete": true})");
    // The lamp has no entity of its own here, so the step creates one at its position to carry the
    // mark. That entity goes when the step is completed.
    const Entity mark = World().Single<With<TrackingIndicatorTargetTag>>();
    EXPECT_EQ(World().Get<LocalTransform>(mark).Position, (Vector3{7, 0, 9}));
    End(step);
    EXPECT_FALSE(World().Exists(mark));

    // An entity that wasn't created for the arrow stays.
    const Entity friendly = World().Create(LocalTransform{}, WorldTransform{});
    // The link gives the lamp an entity, so the step marks this one and creates none. Completion
    // may then remove only the mark, since the entity belongs to someone else.
    lamp->Add<InitGameObjectHybridLink>().LinkedEntity = friendly;
    const Entity second = Begin(R"({"$type": "ActivateTrackingIndicatorTargetTag", "TargetType": 0,
                                    "Target": "TestLamp", "IsCleanupOnComplete": true})");
    EXPECT_TRUE(World().Has<TrackingIndicatorTargetTag>(friendly));
    End(second);
    EXPECT_TRUE(World().Exists(friendly));
    EXPECT_FALSE(World().Has<TrackingIndicatorTargetTag>(friendly));
}

TEST_F(ShownStepsTest, AStepChangesWhoTakesPart) {
    const Entity king = AddEnemy("BrambleKing", 1, {0, 0, 30});
    // Binding connects the lamp with the king, so a step that names "TestLamp" reaches the king's
    // entity.
    lamp->Add<TrackingMono>().BindEntity(World(), king);
    Begin(R"({"$type": "ModifyMaxBossStatsTag", "Health": 500})");
    EXPECT_EQ(Stat(king, "MaxHealth"), 500);
    // The step sets the current health along with the maximum, so the boss starts with a full bar.
    EXPECT_EQ(Stat(king, "Health"), 500);
    // The step is completed before the check: unlike a marker, the changed status must outlast it.
    End(Begin(R"({"$type": "SetEntityStatusTag", "GameObjectEntityLinked": "TestLamp", "Status": false})"));
    EXPECT_FALSE(World().IsEnabled(king));
}

TEST_F(ShownStepsTest, AConversationTellsOnceThatItHasEnded) {
    std::vector<std::string> ended;
    auto hears = Get<SignalBus>().Subscribe<FTUETriggerBySignal>(
        [&](const FTUETriggerBySignal& signal) { ended.push_back(signal.Id); });
    // The flag of each line selects the speaker: false shows objCharacter, true shows objGuide.
    PopupConversationModel talk{"hello", {{false, "Default Table", "tut_next"}, {true, "Default Table", "tut_next"}}};
    auto& screens = Get<ScreenManager>();
    screens.OpenScreen<PopupConversationPresenter>(talk).Forget();
    Frames(30);
    EXPECT_TRUE(IsShown("objCharacter"));
    Press("btnNextConversation");
    Frames(30);
    EXPECT_TRUE(IsShown("objGuide"));
    EXPECT_TRUE(ended.empty());
    Press("btnNextConversation");
    Frames(60);
    EXPECT_EQ(ended, std::vector<std::string>{"hello"});

    screens.OpenScreen<PopupConversationPresenter>(talk).Forget();
    Frames(30);
    // The end must be told however the conversation closes, or a tutorial that waits for its id
    // would be stuck. The one without lines closes by itself and tells its id too.
    screens.CloseCurrentScreen().Forget(); // not by its own button
    Frames(60);
    screens.OpenScreen<PopupConversationPresenter>(PopupConversationModel{"silence", {}}).Forget();
    Frames(60);
    EXPECT_EQ(ended, (std::vector<std::string>{"hello", "hello", "silence"}));
}

TEST_F(ShownStepsTest, SignsInTheWorldAreSilentWhileSomebodyTalks) {
    AddHero();
    Object& sign = Object::Create("TestSign", &*lamp);
    sign.Add<Canvas>().Mode = ECanvasMode::World;
    sign.Require<RectTransform>().SizeDelta = {100, 100};
    // A canvas of 100 units scaled by 0.01 is one unit wide in the world.
    sign.SetLocalScale(Vector3::One() * 0.01f);
    sign.Add<Image>();
    sign.Add<Button>();
    Frames(30);
    sign.SetPosition({0, 1, 0});
    // The sign has to be large enough on screen to be pressed, so that a refused press below can
    // only come from the open popup.
    EXPECT_GT(sign.Get<RectTransform>()->ScreenRect().width, 20);
    EXPECT_NO_THROW(Press(sign));
    auto& screens = Get<ScreenManager>();
    const std::function<void()> talks[] = {
        [&] { screens.OpenScreen<DialogPopupPresenter>(DialogPopupModel{"tut_next"}).Forget(); },
        [&] {
            screens
                .OpenScreen<PopupConversationPresenter>(
                    PopupConversationModel{"hello", {{false, "Default Table", "tut_next"}}})
                .Forget();
        }};
    for (auto& talk : talks) {
        talk();
        Frames(30);
        // Press throws if the button can't be reached, which is how the test sees that the sign is
        // silent.
        EXPECT_THROW(Press(sign), Error);
        screens.CloseCurrentScreen().Forget();
        Frames(60);
        EXPECT_NO_THROW(Press(sign));
    }
}

TEST_F(ShownStepsTest, EffectsLeaveThingsAsTheyWere) {
    auto effect = ReadJson<std::shared_ptr<IFtueEffect>>(R"({"$type": "TweenAnimationEffect", "PlayInSequence": true,
        "Animations": [{"$type": "ScaleTweenAnimationInfo", "endScale": {"x": 2, "y": 2, "z": 2}, "duration": 0.5},
                       {"$type": "MoveTweenAnimationInfo", "endPosition": {"x": 1, "y": 0, "z": 0}, "duration": 0.5}]})");
    effect->Initialize(*lamp).Forget();
    // At 60 frames a second the scaling ends after 30 frames, so the move has run for about three.
    // If both ran together, x would already be near its end at 1.
    Frames(33);
    EXPECT_EQ(lamp->LocalScale(), (Vector3{2, 2, 2}));
    EXPECT_GT(lamp->Position().x, 5); // the second one has only just begun
    effect->Cleanup();
    // The place is read after Cleanup, so the check asks only that nothing moves the lamp any
    // more. A move still running would reach its end within the next 30 frames.
    const Vector3 place = lamp->Position();
    Frames(30);
    EXPECT_EQ(lamp->Position(), place);
}

} // namespace Game
