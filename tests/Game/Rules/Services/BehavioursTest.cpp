// Small components of templates, the state machine, and formatting of numbers and durations.

#include "Game/Rules/Services/Behaviours.h"

#include "Engine/Scene/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Scene/Template.h"
#include "Game/Rules/Services/ArrowNavigation.h"
#include "Game/Rules/Services/CurrenciesHelper.h"
#include "Game/Rules/Services/DateTimeExtension.h"
#include "Game/Rules/Services/ExtensionServices.h"
#include "Game/Rules/Services/IAPPriceFormatter.h"
#include "Game/Rules/Services/StateMachine.h"
#include "Game/Rules/Services/TweenExtension.h"
#include "Support/Screens.h"

namespace Game {

// Builds objects from short template texts, advances the frames by hand and compares positions,
// texts and logs with worked-out values. The constructor registers the behaviours first, since the
// templates name them. Tests that use the screens call Start before they touch them. The state
// machine test lets its states and the change signal write into one string, so the order of the
// calls can be read off; the formatting test needs no scene at all.
struct BehavioursTest : ScreensTest {
    BehavioursTest() { RegisterBehaviours(); }
    // A line of the text holds an object's name, its properties and then its components with their
    // fields; deeper indentation makes a child. The template is dropped after this one instance.
    Object& Make(std::string_view text, Object* parent = nullptr) {
        return Template::Parse(text, "Test")->Instantiate(parent);
    }
};

TEST_F(BehavioursTest, ThingsBobAndArrowsPulseUntilTheyAreHidden) {
    Object& sign = Make("sign position=0,2,0  UpDownAnimation target=0,1,0 time=0.5\n");
    Object& arrow = Make("arrow scale=2  ArrowAnimation\n");
    // The target is an offset from the starting place: after the full 0.5 s the sign is at 2 + 1 =
    // 3.
    Frame(0.5f);
    EXPECT_NEAR(sign.LocalPosition().y, 3, 0.01f);
    EXPECT_EQ(arrow.LocalScale().x, 2) << "it waits for its owner";
    arrow.Get<ArrowAnimation>()->IsReady = true;
    Frame(0.25f);
    EXPECT_NEAR(arrow.LocalScale().x, 1.75f, 0.01f) << "half the way to 1.5";
    // Hiding has to put back the starting values, or the next showing would begin from wherever
    // the movement was cut off.
    for (Object* object : {&sign, &arrow}) object->SetActive(false);
    EXPECT_EQ(sign.LocalPosition().y, 2);
    EXPECT_EQ(arrow.LocalScale().x, 2);
}

TEST_F(BehavioursTest, OneWhoWasFreedIsGladAndGoes) {
    Object& place = Make("cage  WorkerVisual skeletonAnimation=pip\n    pip  SkeletonView Address=Pip\n");
    Object& pip = *place.Find("pip");
    bool isGone = false;
    place.Get<WorkerVisual>()->OnSaveWorker([&] { isGone = true; });
    // He does not leave at once; the first frames are spent in place.
    Frames(10);
    EXPECT_EQ(pip.Position().x, 0);
    // The limit of 400 frames makes a missing callback fail the test instead of hanging it.
    for (int i = 0; i < 400 && !isGone; ++i) Frame();
    EXPECT_TRUE(isGone);
    // He is switched off after the walk, not destroyed, so the reference to him can still be read.
    Frames(2);
    EXPECT_NEAR(pip.Position().x, 2, 0.01f);
    EXPECT_FALSE(pip.IsSetActive());
}

TEST_F(BehavioursTest, TemplatesMakeOthersAndKnowTheirPlace) {
    Object& made = Make(R"(
row
    a
    b  SetViewSiblingOrder Order=0
    c
    d  SetViewSiblingOrder orderType=AfterObject afterObject=b
    light  GameAssetInstantiator prefabReference=LoadingIcon
)");
    // From a b c d, b moves to index 0, giving b a c d. Then d goes right behind b, giving b d a
    // c, and light stays last.
    std::string order;
    for (Object* child : made.Children()) order += child->Name;
    EXPECT_EQ(order, "bdaclight");
    EXPECT_EQ(made.Find("light")->Children().size(), 1u);

    // An unknown prefab is logged and does not throw. The capture comes first because the
    // component acts while the template is instantiated.
    Log::Capture log;
    Make("lost  GameAssetInstantiator prefabReference=NobodyDrewThis\n");
    EXPECT_TRUE(log.Contains("Failed to instantiate prefab: NobodyDrewThis"));
}

TEST_F(BehavioursTest, ATileTakesThePlaceOfAnother) {
    Object& map = Make(R"(ground  TileMap Everywhere=grass Legend={"p":"path"} Rows=["p p"]  SwapTileTool)");
    auto& tool = *map.Get<SwapTileTool>();
    Log::Capture log;
    // Indices refer to the list that RefreshUsedTiles builds, so before that call there is nothing
    // to swap.
    tool.SwapTiles(0, "sand");
    EXPECT_TRUE(log.Contains("Please refresh used tiles first."));
    tool.RefreshUsedTiles();
    EXPECT_EQ(tool.UsedTiles(), (std::vector<Name>{"grass", "path"}));
    // Index 1 is "path", and the whole kind is replaced. Index -1 is out of range and changes
    // nothing: the blank cell in the middle keeps its grass.
    tool.SwapTiles(1, "sand");
    tool.SwapTiles(-1, "mud");
    EXPECT_EQ(map.Get<TileMap>()->TileAt(2, 0), "sand");
    EXPECT_EQ(map.Get<TileMap>()->TileAt(1, 0), "grass");
}

TEST_F(BehavioursTest, AnArrowPointsToWhatIsOutOfSight) {
    Start();
    Object& eye = Object::Create("eye");
    eye.Add<Camera>();
    Camera::SetScreen({1080, 1920});
    Object& far = Object::Create("far");
    Object& screen =
        Make("hud inset=0  ArrowNavigation\n    arrow  Image\n        arrowIcon  Image\n", screens->CurrentOverlayRoot);
    auto& arrow = *screen.Get<ArrowNavigation>();
    arrow.InitTarget("far");
    // A target exactly on the edge still counts as seen. Just past the right edge the arrow points
    // at 0 degrees, below the screen at 270. Degrees and X of a hidden arrow are not compared.
    struct {
        Vector2 Place; // as a share of the image
        bool IsShown;
        float Degrees, X;
    } cases[] = {{{1, 1}, false, 0, 0}, {{1.01f, 0.5f}, true, 0, 432}, {{0.5f, -3}, true, 270, 0}};
    for (const auto& one : cases) {
        // The place is worked back from the share of the image at a depth of 10, so the cases do
        // not depend on the camera's settings.
        far.SetPosition(Camera::Main()->ViewportToWorld({one.Place.x, one.Place.y, 10}));
        Frame();
        EXPECT_EQ(arrow.arrowIcon->Owner().IsSetActive(), one.IsShown) << one.Place.x;
        if (!one.IsShown) continue;
        EXPECT_NEAR(arrow.arrow->Owner().LocalEuler().z, one.Degrees, 0.1f);
        EXPECT_NEAR(arrow.arrow->AnchoredPosition.x, one.X, 1);
    }
}

// ---- StateMachine

struct Guard final : BaseStateMachine<IState> {
    REFLECT(Guard)
    std::string Told;
};
// Each letter makes a type of its own, which is how TransitionTo tells the states apart. A letter
// stands for entering, a dot for an update and a slash for leaving.
template<char Letter> struct Told final : BaseState<Guard> {
    using BaseState::BaseState;
    void Enter() override { StateMachine.Told += Letter; }
    void Update() override { StateMachine.Told += '.'; }
    void Exit() override { StateMachine.Told += '/'; }
};

TEST_F(BehavioursTest, AMachineLeavesOneStateBeforeItEntersTheNext) {
    RegisterComponents<Guard>();
    auto& guard = Object::Create("guard").Add<Guard>();
    Log::Capture log;
    // This call must have no effect beyond the message: the string below starts with the later,
    // valid transition.
    guard.TransitionTo<Told<'a'>>();
    EXPECT_TRUE(log.Contains("[Guard] State machine is not initialized before TransitionTo("));
    guard.Initialize({std::make_shared<Told<'a'>>(guard), std::make_shared<Told<'b'>>(guard)});
    Subscription changed = guard.OnStateChanged.Subscribe([&] { guard.Told += '!'; });
    Frame();
    guard.TransitionTo<Told<'a'>>();
    Frame();
    guard.TransitionTo<Told<'b'>>();
    guard.TransitionTo<Told<'c'>>();
    guard.TransitionTo<Told<'b'>>();
    // The change signal fires after the old state is left and before the new one is entered. The
    // frame before the first transition adds nothing. The last two calls together add one "/!b",
    // since "c" was never registered and is not entered.
    EXPECT_EQ(guard.Told, "!a./!b/!b");
    // Two states of one type could not be told apart, so Initialize refuses them.
    EXPECT_THROW(guard.Initialize({std::make_shared<Told<'a'>>(guard), std::make_shared<Told<'a'>>(guard)}), Error);
}

// ---- Texts and numbers

TEST(Formatting, MoneyTimesAndColours) {
    // The currency decides the place of the symbol, the separators and the number of decimals. A
    // missing or unknown code falls back to the general sign with two decimals.
    struct {
        std::string Currency;
        double Price;
        std::string Text;
    } prices[] = {{"USD", 1234.5, "$1,234.50"}, {"EUR", 1234.5, "1.234,50 €"},
                  {"VND", 25000, "25.000 ₫"},   {"JPY", 120, "¥120"},
                  {"", 2.5, "¤2.50"},           {"XXX", 2.5, "¤2.50"}};
    for (const auto& one : prices)
        EXPECT_EQ(IAPPriceFormatter::FormatLikeStore({.Currency = one.Currency}, one.Price), one.Text);

    // Below 1000 the result is whole, with halves going to the even number: 2.5 gives 2 and 3.5
    // gives 4. Above, three digits are kept: 12.345 gives 12.3K and 12.36 gives 12.4K. Rounding
    // never reaches a fourth digit, so 999.9 stays 999 and 999999 stays 999K.
    for (auto [amount, text] : {std::pair(2.5, "2"),
                                {3.5, "4"},
                                {999.9, "999"},
                                {1000., "1K"},
                                {1050., "1.05K"},
                                {1999., "2K"},
                                {12345., "12.3K"},
                                {12360., "12.4K"},
                                {999999., "999K"},
                                {2.5e6, "2.5M"},
                                {1e18, "1"}})
        EXPECT_EQ(CurrenciesHelper::NumberFormat(amount), text) << amount;

    // 3700 s is 1 h 1 min 40 s; only minutes and seconds are printed.
    for (auto [seconds, text] : {std::pair(-5.f, "00:00"), {59.f, "00:59"}, {3700.f, "01:40"}})
        EXPECT_EQ(ExtensionServices::UpdateTimerText(seconds), text);
    EXPECT_EQ(ExtensionServices::ConvertStringToColor("#FF0000"), (Color{1, 0, 0, 1}));
    EXPECT_EQ(ExtensionServices::ConvertStringToColor("reddish"), (Color{1, 1, 1, 1}));
    // The third of four places is half a turn round the circle: x = 1 - 2 = -1, while z stays 3.
    const Vector3 third = ExtensionServices::GetSurroundObjectPosition({1, 2, 3}, 2, 2, 4);
    EXPECT_NEAR(third.x, -1, 1e-5f);
    EXPECT_NEAR(third.z, 3, 1e-5f);
}

TEST_F(BehavioursTest, ACountdownTellsWhatIsLeftAndThatItIsOver) {
    Start();
    Text& text = *Make("time size=400,80  Text\n", screens->CurrentRootScreen).Get<Text>();
    int over = 0;
    Subscription running = CountDown(text, TimeSpan::Seconds(2), "toast_mes_power_up", {"in"}, [&] { ++over; });
    EXPECT_EQ(text.Value, "Power in (+00m 02s)");
    Frame(1);
    EXPECT_EQ(text.Value, "Power in (+00m 01s)");
    EXPECT_EQ(over, 0);
    Frame(1);
    Frame(1);
    // The callback runs on each tick from zero on, here at 2 s and at 3 s, until the subscription
    // is ended. What may happen only once has to end it.
    EXPECT_EQ(over, 2);
    running.End();
    Frame(1);
    EXPECT_EQ(over, 2);
    EXPECT_EQ(ToLocalizedCountdownString(TimeSpan::Hours(53)), "2d 5h");
}

TEST_F(BehavioursTest, NumbersCountAndThingsHop) {
    Start();
    Text& text = *Make("gold size=400,80  Text\n", screens->CurrentRootScreen).Get<Text>();
    Tween counting = DoCounting(text, 0, 1500, {.TextFormat = "+{0}", .Duration = 1, .Ease = Ease::Linear});
    Frame(0.5f);
    EXPECT_EQ(text.Value, "+750");
    // Killing with true jumps to the final value, which goes through the same short number format.
    counting.Kill(true);
    EXPECT_EQ(text.Value, "+1.5K");
    EXPECT_EQ(text.Owner().LocalScale().x, 1);

    Object& coin = Object::Create("coin");
    DOJumpZ(coin, {4, 0, 2}, 3, 1, 1).SetEase(Ease::Linear);
    Frame(0.5f);
    EXPECT_NEAR(coin.Position().x, 2, 0.01f);
    // The hop is at its peak of 3. The way in z slows down towards its end: 1 - 0.5 × 0.5 = 0.75
    // of 2 is 1.5, while x moves evenly.
    EXPECT_NEAR(coin.Position().z, 3 + 1.5f, 0.02f) << "the hop, and three quarters of the way";
    Frame(0.5f);
    EXPECT_NEAR(coin.Position().z, 2, 0.01f);
}

} // namespace Game
