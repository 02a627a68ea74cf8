/*
 * Runs a headless application frame by frame and checks what comes out of it: the order of
 * callbacks, the clocks, the state in the background, the result of Run and the links. The helper
 * types and the Wait() task append words to one shared list, so steps of services, objects,
 * systems and tasks can be compared as a single sequence. The clock and that list are static and
 * outlive a test, so the fixture resets both. Reading the options needs no application and is
 * tested without the fixture.
 */
#include "Engine/Application/Application.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Entities/System.h"
#include "Engine/Entities/World.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/Scene/SceneManager.h"
#include "Engine/Services/Links.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

std::vector<std::string> steps;

struct FrameService : ITickable, ILateTickable {
    void Tick() override { steps.push_back("service"); }
    void LateTick() override { steps.push_back("late service"); }
};
struct FrameComponent : Component {
    void Update() override { steps.push_back("object"); }
    void LateUpdate() override { steps.push_back("late object"); }
    void OnDestroy() override { steps.push_back("gone"); }
};
struct FrameSystem : System {
    void OnUpdate() override { steps.push_back("world"); }
};

Options ForTest() {
    Options options;
    options.Headless = true;
    options.Data = ProfileFolder();
    return options;
}

struct ApplicationTest : testing::Test {
    // Runs after the locals of the test body are gone, so words that a dying application or world
    // still appends are cleared as well.
    ~ApplicationTest() override {
        Clock::Reset();
        steps.clear();
    }
};

// A word is pushed after its await, so it marks the point of the frame at which the loop resumes
// the task.
Task<> Wait() {
    co_await NextFrame();
    steps.push_back("task");
    co_await EndOfFrame();
    steps.push_back("end of frame");
    co_await LastPoint();
    steps.push_back("last point");
}

} // namespace

// The order of steps within a frame.
TEST_F(ApplicationTest, AFrameGoesInOrder) {
    Application application(ForTest());
    application.Services().Bind<FrameService>();
    application.Services().Start();
    SystemList systems;
    systems.Add<FrameSystem>();
    World world("Test", systems);
    Subscription running = RunInFrame(world);
    Object& object = Object::Create("Object");
    object.Add<FrameComponent>();
    // A first frame to get everything going. Its steps are cleared below, so that the comparison
    // sees exactly one frame.
    application.Frame(0.1f);

    steps.clear();
    // Started between two frames, the task already waits in NextFrame() when the frame begins, and
    // its three waits all end within that one frame.
    Wait().Forget();
    application.Frame(0.1f);
    EXPECT_EQ(steps, (std::vector<std::string>{"task", "service", "object", "world", "late service", "late object",
                                               "end of frame", "last point"}));
    object.Destroy();
    application.Frame(0.1f);
    // Compares the last entry alone, because the frame also appends the steps of the service and
    // the system before it.
    EXPECT_EQ(steps.back(), "gone");
}

TEST_F(ApplicationTest, SlowMotionSlowsTheGameAlone) {
    Application application(ForTest());
    World world("Test", SystemList());
    Subscription running = RunInFrame(world);
    Clock::SetTimeScale(0.25f);
    // These two clocks are compared by difference, the loop's and the world's from zero. Ten
    // frames of 0.1 s are 1 s of real time and, at a scale of 0.25, 0.25 s for the game.
    double real = Clock::RealTime();
    DateTime date = Clock::UtcNow();
    for (int i = 0; i < 10; ++i) application.Frame(0.1f);
    EXPECT_NEAR(Loop::Current().Time(), 0.25, 1e-5);
    EXPECT_NEAR(Loop::Current().RealTime(), 1, 1e-5);
    EXPECT_NEAR(world.Time().Elapsed, 0.25, 1e-5);
    EXPECT_NEAR(Clock::RealTime() - real, 1, 1e-5);
    EXPECT_NEAR((Clock::UtcNow() - date).TotalSeconds(), 1, 1e-5);
}

TEST_F(ApplicationTest, NothingMovesInTheBackground) {
    Application application(ForTest());
    std::vector<bool> told;
    auto listening = OnBackground.Subscribe([&](bool inBackground) { told.push_back(inBackground); });
    Application::SetInBackground(true);
    // Repeats the state on purpose: subscribers hear of changes, so `told` must end as true, false
    // and not true, true, false.
    Application::SetInBackground(true);
    application.Frame(0.1f);
    EXPECT_EQ(Loop::Current().RealTime(), 0);
    Application::SetInBackground(false);
    application.Frame(0.1f);
    EXPECT_NEAR(Loop::Current().RealTime(), 0.1, 1e-5);
    EXPECT_EQ(told, (std::vector{true, false}));

    Audio::SetPaused(true); // a pause by the game itself outlasts one in the background
    Application::SetInBackground(true);
    Application::SetInBackground(false);
    EXPECT_TRUE(Audio::IsPaused());
    // The fixture's destructor doesn't touch the audio, so the pause is undone here.
    Audio::SetPaused(false);
}

TEST_F(ApplicationTest, ARunWithAnErrorHasNotGoneWell) {
    Options options = ForTest();
    // With a limit on its frames the run ends by itself and returns.
    options.Frames = 5;
    EXPECT_EQ(Application(options).Run(""), 0);
    options.Scene = "Nowhere";
    EXPECT_EQ(Application(options).Run(""), 1);

    // Its error comes while the services are taken down, after the last frame. Run must dispose
    // them before it decides on its result, or it would return 0.
    struct LastSave : IDisposable {
        void Dispose() override { Log::Error("The last save has failed"); }
    };
    options.Scene = "";
    Application application(options);
    // Nobody asks for this service. Without NonLazy() it might not be created, and there would be
    // nothing to dispose.
    application.Services().Bind<LastSave>().NonLazy();
    EXPECT_EQ(application.Run(""), 1);
}

TEST_F(ApplicationTest, LinksLeadIntoTheGame) {
    Options options = ForTest();
    options.Link = "wayfar://open?shop";
    Application application(options);
    EXPECT_EQ(Links::First(), "wayfar://open?shop");
    std::string later;
    {
        // The subscription ends with this block. While it lives, an opened link goes to the
        // subscriber and leaves First() as it was.
        auto listening = Links::Opened.Subscribe([&](const std::string& link) { later = link; });
        Links::Open("wayfar://open?town");
    }
    EXPECT_EQ(later, "wayfar://open?town");
    EXPECT_EQ(Links::First(), "wayfar://open?shop");
    Links::SetFirst("");
    Links::Open("wayfar://open?early"); // without subscribers it becomes First()
    EXPECT_EQ(Links::First(), "wayfar://open?early");
    // The first link is static, too, and is emptied for the tests that follow.
    Links::SetFirst("");
}

TEST(Options, SayWhatIsWrong) {
    // The value of --at begins with a dash and must still be read as a value, not as the next
    // option.
    const char* good[] = {"--headless", "--frames", "30",         "--shot", "a.png",  "--scene",
                          "Start",      "--link",   "wayfar://a", "--at",   "-40,7.5"};
    Options options = Options::Read(good);
    EXPECT_TRUE(options.Headless && options.Frames == 30 && options.Shot == "a.png" && options.Scene == "Start" &&
                options.Link == "wayfar://a");
    EXPECT_EQ(options.At, (Vector2{-40, 7.5f}));
    // A missing value, a number with a rest ("3x"), zero frames, a wrong file ending, an empty
    // folder, a wrong separator, a stray word and an unknown option must each throw.
    std::vector<std::vector<const char*>> wrong = {
        {"--frames"},   {"--frames", "x"}, {"--frames", "0"}, {"--frames", "3x"}, {"--shot", "a.jpg"},
        {"--data", ""}, {"--at", "1;2"},   {"here"},          {"--nothing"}};
    for (auto& arguments : wrong) EXPECT_THROW(Options::Read(arguments), Error) << arguments[0];
}
