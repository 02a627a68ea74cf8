// The actions of a deep link run in order; external links wait until the game can be played.

#include "Game/Play/Links/DeepLinkProcessing.h"

#include "Engine/Entities/World.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/Services/Links.h"
#include "Game/Play/Bosses/Components.h"
#include "Game/World/GameMode/Components.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/BaseView.h"
#include "Support/Screens.h"

namespace {

using namespace Engine;
using namespace Game;

// Records the values in the order in which the actions start. The value is stored before the wait,
// so 1 appears in Done while its action is still running, until the test sets First.
struct Note final : ActionHandler<int> {
    std::string_view Type() const override { return "note"; }
    Task<> ProcessInternal(int value) override {
        Done.push_back(value);
        if (value == 1) co_await First.AsTask();
    }
    std::vector<int> Done;
    CompletionSource<> First;
};

struct FieldView final : BaseView {};
// IMainPlayScreen marks this as a screen on which links from outside may run.
struct FieldPresenter final : BaseScreenPresenter<FieldView>, IMainPlayScreen {
    Task<> BindData() override { return {}; }
};

struct RunView final : BaseView {};
// IInGameScreen marks the opposite case: while this screen is open, such links have to wait.
struct RunPresenter final : BaseScreenPresenter<RunView>, IInGameScreen {
    Task<> BindData() override { return {}; }
};

struct DeepLinksTest : ScreensTest {
    DeepLinksTest() {
        // Two good rows and two bad ones: the value of "word" can't be read as a number, and
        // "lost" asks for an action that has no handler.
        blueprint.DeserializeFromCsv(
            "DeepLinkId,ActionId,Value\none,note,1\ntwo,note,2\nword,note,two\nlost,nobody,\n");
        project.DeclareSignal<DeepLinkSignal>();
        RegisterComponents<FieldView, RunView>();
        links.emplace(project.Signals(), blueprint, *screens, std::vector<std::shared_ptr<IActionHandle>>{note});
        links->Initialize();
    }
    DeepLinkBlueprint blueprint;
    std::shared_ptr<Note> note = std::make_shared<Note>();
    // Declared last and so destroyed first, before the blueprint and the handler it was given.
    std::optional<DeepLinkProcessing> links;
};

TEST_F(DeepLinksTest, EachPartWaitsForTheOneBeforeIt) {
    Log::Capture log;
    // The part "lost" has no handler and is passed over, so "one" starts. "two" must not start
    // until the action of "one" has finished.
    project.Signals().Fire(DeepLinkSignal{"rucktrail://open?lost/one/two/"});
    EXPECT_EQ(note->Done, std::vector{1});
    note->First.Set();
    EXPECT_EQ(note->Done, (std::vector{1, 2}));
    EXPECT_TRUE(log.Contains("No record found for "));
}

TEST_F(DeepLinksTest, APartThatFailsEndsTheLink) {
    Log::Capture log;
    // The first part runs, the second fails on its value, and the last one is dropped: Done holds
    // a single 2. This differs from a part without a handler, which doesn't stop the ones after
    // it.
    links->OnDeepLinkActivated("two/word/two");
    Frames(2);
    EXPECT_EQ(note->Done, std::vector{2});
    EXPECT_FALSE(log.Text().empty());
    links->OnDeepLinkActivated("lost");
    EXPECT_TRUE(log.Contains("The link lost asks for \"nobody\""));
}

TEST_F(DeepLinksTest, OnesFromOutsideWaitUntilThePlayerCanPlay) {
    Start();
    Links::Open("rucktrail://open?two");
    // A tick alone doesn't release the link as long as no play screen is open. It is kept, not
    // lost, and runs at the tick after the screen opens.
    links->Tick();
    EXPECT_TRUE(note->Done.empty());
    Open<FieldPresenter>();
    links->Tick();
    EXPECT_EQ(note->Done, std::vector{2});
    // Nothing stands in the way now, so the link runs at once without another tick.
    Links::Open("two");
    EXPECT_EQ(note->Done, (std::vector{2, 2}));

    // A run, a boss fight, and their screens come first.
    World world("Test");
    SetDefaultWorld(&world);
    const Entity mode = world.Create(GameModeStateData{}), fight = world.Create(BossStateTag{});
    // Each function both begins and ends one obstacle, so the loop can check them in turn and
    // leave none behind for the next.
    const std::function<void(bool)> interruptions[] = {
        [&](bool begins) {
            world.Edit<GameModeStateData>(mode).Current = begins ? EGameMode::Tower : EGameMode::Normal;
        },
        [&](bool begins) { world.Edit<BossStateTag>(fight).IsInBossState = begins; },
        [&](bool begins) { begins ? void(Open<RunPresenter>()) : Finish(screens->CloseCurrentScreen()); }};
    for (const auto& interrupt : interruptions) {
        note->Done.clear();
        interrupt(true);
        Links::Open("two");
        links->Tick();
        // The link arrived during the interruption and has to outlast it. After the end one tick
        // runs it, and exactly once.
        EXPECT_TRUE(note->Done.empty());
        interrupt(false);
        links->Tick();
        EXPECT_EQ(note->Done, std::vector{2});
    }
    // The world is a local variable. The default must not point to it any longer when the test
    // ends.
    SetDefaultWorld(nullptr);
    note->Done.clear();

    // Untrusted input logs no error, and the number of its steps is limited.
    std::string endless = "rucktrail://open?nowhere/";
    for (int i = 0; i < 100; ++i) endless += "two/";
    Log::Capture log;
    Links::Open(endless);
    Frames(3);
    // A hundred parts ask for the note, but it runs just 20 times. The rest is cut off with the
    // single warning counted below, not with one for each part.
    EXPECT_EQ(note->Done.size(), 20);
    EXPECT_EQ(log.Count(Log::Level::Warning), 1u) << log.Text();
    EXPECT_EQ(log.Count(Log::Level::Error), 0u);
}

} // namespace
