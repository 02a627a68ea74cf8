// The state machine, and formatting of numbers, colours and durations.

#include "Game/Rules/Services/CurrenciesHelper.h"
#include "Game/Rules/Services/DateTimeExtension.h"
#include "Game/Rules/Services/ExtensionServices.h"
#include "Game/Rules/Services/StateMachine.h"
#include "Support/Screens.h"

namespace Game {

struct FormattingTest : ScreensTest {};

// ---- StateMachine

struct Guard final : BaseStateMachine<IState> {
    REFLECT(Guard)
    std::string Told;
};
// Leaves a trace in the machine's own string: the letter on entering, a dot for an update, a slash
// on leaving. One comparison then checks the order of calls across several states.
template<char Letter> struct Told final : BaseState<Guard> {
    using BaseState::BaseState;
    void Enter() override { StateMachine.Told += Letter; }
    void Update() override { StateMachine.Told += '.'; }
    void Exit() override { StateMachine.Told += '/'; }
};

// The expected text "!a./!b/!b" reads: change told, a entered, one update, a left, change told, b
// entered, b left, change told, b entered again. The "!" stands before the letter because
// OnStateChanged fires before Enter.
TEST_F(FormattingTest, AMachineLeavesOneStateBeforeItEntersTheNext) {
    RegisterComponents<Guard>();
    auto& guard = Object::Create("guard").Add<Guard>();
    Log::Capture log;
    // Without Initialize a transition is only logged, so it must not throw or write to Told.
    guard.TransitionTo<Told<'a'>>();
    EXPECT_TRUE(log.Contains("[Guard] State machine is not initialized before TransitionTo("));
    guard.Initialize({std::make_shared<Told<'a'>>(guard), std::make_shared<Told<'b'>>(guard)});
    Subscription changed = guard.OnStateChanged.Subscribe([&] { guard.Told += '!'; });
    Frame();
    guard.TransitionTo<Told<'a'>>();
    Frame();
    guard.TransitionTo<Told<'b'>>();
    // This state was not given to Initialize, so its letter does not show up, and b can still be
    // entered afterwards.
    guard.TransitionTo<Told<'c'>>();
    guard.TransitionTo<Told<'b'>>();
    EXPECT_EQ(guard.Told, "!a./!b/!b");
    // TransitionTo selects a state by its type alone, so two states of one type are refused.
    EXPECT_THROW(guard.Initialize({std::make_shared<Told<'a'>>(guard), std::make_shared<Told<'a'>>(guard)}), Error);
}

// ---- Texts and numbers

TEST(Formatting, MoneyTimesAndColours) {
    // Ties go to the even digit: 2.5 gives "2", 3.5 gives "4". From 1000 on, three digits are kept
    // and trailing zeros dropped, so 1999 becomes "2K". 999.9 and 999999 would round up to 1000 of
    // their unit and are cut to "999" and "999K" instead.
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

    for (auto [seconds, text] : {std::pair(-5.f, "00:00"), {59.f, "00:59"}, {3700.f, "01:40"}})
        EXPECT_EQ(ExtensionServices::UpdateTimerText(seconds), text);
    EXPECT_EQ(ExtensionServices::ConvertStringToColor("#FF0000"), (Color{1, 0, 0, 1}));
    // Text that is no colour gives opaque white instead of an error.
    EXPECT_EQ(ExtensionServices::ConvertStringToColor("reddish"), (Color{1, 1, 1, 1}));
    // Two of four steps are half a turn on a circle of radius 2: x is 1 - 2 = -1 and z stays 3.
    // The tolerance is needed because the sine of a float pi is not exactly zero.
    const Vector3 third = ExtensionServices::GetSurroundObjectPosition({1, 2, 3}, 2, 2, 4);
    EXPECT_NEAR(third.x, -1, 1e-5f);
    EXPECT_NEAR(third.z, 3, 1e-5f);
}

// Seconds are rounded up before they are split, so 59.5 becomes "1m" and 3599.2 becomes "1h". A
// zero unit is left out: 86459 is a day and 59 seconds, and shows just "1d".
TEST(Formatting, DurationsShowTheirTwoLargestUnits) {
    for (auto [seconds, text] :
         {std::pair(0., "0s"), {59.5, "1m"}, {61., "1m 1s"}, {3599.2, "1h"}, {90'061., "1d 1h"}, {86'459., "1d"}})
        EXPECT_EQ(FormatDurationText(seconds), text);
}

TEST_F(FormattingTest, ACountdownTellsWhatIsLeftAndThatItIsOver) {
    Start();
    Text& text = Object::Create("time", screens->CurrentRootScreen).Add<Text>();
    int over = 0;
    Subscription running = CountDown(text, TimeSpan::Seconds(2), "toast_mes_power_up", {"in"}, [&] { ++over; });
    // The text is set by the call itself, before a frame has passed.
    EXPECT_EQ(text.Value, "Power in (+00m 02s)");
    Frame(1);
    EXPECT_EQ(text.Value, "Power in (+00m 01s)");
    EXPECT_EQ(over, 0);
    Frame(1);
    Frame(1);
    // The callback is not limited to one call: the two frames after "01s" bring the count to 2. A
    // handler has to bear repetition until End() stops it.
    EXPECT_EQ(over, 2);
    running.End();
    Frame(1);
    EXPECT_EQ(over, 2);
    EXPECT_EQ(ToLocalizedCountdownString(TimeSpan::Hours(53)), "2d 5h");
    EXPECT_EQ(SeasonTimeText(TimeSpan::Hours(53)), "2d 5h 0m");
}

} // namespace Game
