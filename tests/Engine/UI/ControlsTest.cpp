// Controls: reactions to touches, mouse and keys, and who is notified.
#include "Engine/Scene/Camera.h"
#include "Engine/UI/Dropdown.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/InputField.h"
#include "Engine/UI/Joystick.h"
#include "Engine/UI/Screen.h"
#include "Engine/UI/ScrollView.h"
#include "Engine/UI/Slider.h"
#include "Engine/UI/Styled.h"
#include "Engine/UI/Testing.h"
#include "Engine/UI/Text.h"
#include "Engine/UI/Toggle.h"

using namespace Engine;
using namespace Engine::Testing;

namespace {

// Places controls and feeds touches in screen units from the upper left, with y downwards. The
// tests reckon with a screen of 1080 by 1920.
struct ControlsTest : ScreenTest {
    // Negates corner.y because anchored positions grow upwards. For example, corner {100, 100} and
    // size {450, 200} cover x 100 to 550 and y 100 to 300.
    template<class T> T& Make(std::string_view name, Vector2 corner, Vector2 size, Object* parent = nullptr) {
        auto& rect = Box(name, parent);
        rect.Pin({0, 1}, {corner.x, -corner.y}, size);
        auto& control = rect.Owner().Add<T>();
        Styled::Dress(rect.Owner(), name);
        return control;
    }
    void Send(PointerInput::EPhase phase, Vector2 at, int finger = 0) {
        EventSystem::Current().Feed({phase, finger, at});
    }
};

struct Counter {
    int taps = 0;
    void Tap() { ++taps; }
};

} // namespace

// Signs in the world take touches while they are seen: not behind the camera, outside the screen or while empty.
TEST_F(ControlsTest, SignsTakeTouchesOnlyWhereTheyAreSeen) {
    Object::Create("Eye").Add<Camera>();
    auto& sign = Object::Create("Sign").Add<Canvas>();
    sign.Mode = ECanvasMode::World;
    sign.Transform().SetSize({1, 1});
    auto& face = Make<Image>("face", {0, 0}, {1, 1}, &sign.Owner());
    std::vector<Ref<Object>> found;
    // The cases run in order on one sign: behind the camera, seen, empty, far to the side and seen
    // again, so the last also shows that a sign comes back.
    struct {
        Vector3 place;
        bool hasFace;
        size_t found;
    } cases[] = {{{0, 0, -4}, true, 0},
                 {{0, 0, 4}, true, 1},
                 {{0, 0, 4}, false, 0},
                 {{50, 0, 4}, true, 0},
                 {{0, 0, 4}, true, 1}};
    for (auto c : cases) {
        sign.Owner().SetPosition(c.place);
        face.Owner().SetActive(c.hasFace);
        Frame();
        // The vector is reused, so a count of 0 after a 1 also needs FindUnder() to drop what it
        // found before.
        Interface::FindUnder({540, 960}, found);
        EXPECT_EQ(found.size(), c.found) << c.place.x << ", " << c.place.z << ", " << c.hasFace;
    }
}

// low spans x 100 to 550 and high x 300 to 700, both at y 100 to 300. So x 400 lies on both, while
// x 600 lies on high alone. high starts on top as the later sibling.
TEST_F(ControlsTest, ATapGoesToTheTopmostThatIsNotBlocked) {
    auto& low = Make<Button>("low", {100, 100}, {450, 200});
    auto& high = Make<Button>("high", {300, 100}, {400, 200});
    int lows = 0, highs = 0;
    low.OnClick.Add([&] { ++lows; });
    high.OnClick.Add([&] { ++highs; });
    auto tap = [&](Vector2 at) {
        Send(PointerInput::Down, at);
        Send(PointerInput::Up, at);
        Frame();
    };
    tap({400, 200}); // both buttons are here
    EXPECT_EQ(std::pair(lows, highs), std::pair(0, 1));
    low.Owner().SetAsLast();
    tap({400, 200});
    EXPECT_EQ(std::pair(lows, highs), std::pair(1, 1));
    auto& group = low.Owner().Add<CanvasGroup>();
    group.BlocksTouches = false; // touches pass through
    tap({400, 200});
    EXPECT_EQ(std::pair(lows, highs), std::pair(1, 2));
    group.BlocksTouches = true, group.Interactable = false; // takes the touch and does nothing
    tap({400, 200});
    EXPECT_EQ(std::pair(lows, highs), std::pair(1, 2));
    // The middle of high, at (500, 200), is still under low, which takes touches though it isn't
    // interactable, so Press() can't reach high and throws.
    EXPECT_THROW(Press("high"), Error);
    low.Press(); // Press() works in any state
    EXPECT_EQ(lows, 2);

    // A canvas above covers the button, whatever its place in the tree; a press that ends elsewhere is no click.
    auto& cover = Object::Create("Cover").Add<Canvas>();
    cover.SortingOrder = 5;
    auto& veil = Box("veil", &cover.Owner());
    veil.Stretch();
    auto& image = veil.Owner().Add<Image>();
    // The veil takes this tap, which is why highs is still 2 below although x 600 misses low. It
    // is made untouchable only afterwards.
    tap({600, 200});
    image.Touchable = false;
    EXPECT_EQ(highs, 2);
    Send(PointerInput::Down, {600, 200});
    Send(PointerInput::Move, {600, 700});
    Send(PointerInput::Up, {600, 700});
    Frame();
    EXPECT_EQ(highs, 2);
    tap({600, 200});
    EXPECT_EQ(highs, 3);
}

// Fingers roll by 2 to 6 mm, which is 30 to 100 units, and some press slowly. A tap counts as long as the finger is
// released over the control and scrolled nothing.
TEST_F(ControlsTest, SloppyTapsCount) {
    // This list can scroll, with 3000 units of content in a height of 600, while the content of
    // the tabs is narrower than their view. That decides whether a rolling finger counts as
    // scrolling.
    auto& list = Make<ScrollView>("list", {0, 900}, {1080, 600});
    list.Content->SetHeight(3000);
    std::map<std::string, int> taps;
    auto count = [&](std::string name) { return [&taps, name] { ++taps[name]; }; };
    Make<Button>("large", {100, 100}, {600, 200}).OnClick.Add(count("large"));
    Make<Button>("small", {800, 100}, {90, 90}).OnClick.Add(count("small"));
    Make<Button>("row", {100, 100}, {600, 200}, &list.Content->Owner()).OnClick.Add(count("row"));
    auto& tabs = Make<ScrollView>("tabs", {0, 400}, {1080, 200}); // all fit
    tabs.Horizontal = true, tabs.Vertical = false;
    tabs.Content->SetWidth(1000);
    Make<Toggle>("tab", {100, 0}, {250, 200}, &tabs.Content->Owner()).OnChanged.Add([&](bool) { ++taps["tab"]; });
    Frame();
    // large reaches 300 units sideways and 100 up and down from its middle, so {90, 130} ends
    // outside and {90, 30} inside. {0, 180} leaves it but comes back to {0, 20}, which still
    // counts. For the row it matters whether the list moved: {80, 12} runs across the upright list
    // and clicks, while {0, 40} scrolls it, so even a return to {0, 0} is no click.
    struct {
        const char* control;
        Vector2 furthest, last; // positions of the finger, from the control's middle
        int framesHeld, taps;
    } cases[] = {{"large", {30, 20}, {30, 20}, 0, 1},   {"large", {90, 30}, {90, 30}, 3, 1},
                 {"large", {90, 30}, {90, 30}, 100, 1}, {"large", {0, 180}, {0, 20}, 3, 1},
                 {"large", {90, 130}, {90, 130}, 3, 0}, {"small", {30, 20}, {30, 20}, 3, 1},
                 {"small", {60, 0}, {60, 0}, 3, 0},     {"tab", {60, 40}, {60, 40}, 3, 1},
                 {"row", {8, 12}, {8, 12}, 3, 1},       {"row", {80, 12}, {80, 12}, 3, 1},
                 {"row", {0, 40}, {0, 0}, 3, 0}};
    for (auto& c : cases) {
        taps.clear();
        const Vector2 middle = Find<RectTransform>(c.control).ScreenRect().Center();
        Send(PointerInput::Down, middle);
        Send(PointerInput::Move, middle + c.furthest / 2);
        Send(PointerInput::Move, middle + c.furthest);
        for (int i = 0; i < c.framesHeld; ++i) Frame();
        Send(PointerInput::Move, middle + c.last);
        Send(PointerInput::Up, middle + c.last);
        Frame();
        EXPECT_EQ(taps[c.control], c.taps) << c.control << ", " << c.furthest.x << ", " << c.furthest.y;
    }

    taps.clear(); // two thumbs at once
    // The second thumb presses the middle of small, at 800 + 90 / 2 and 100 + 90 / 2. The first
    // rolls by 50 but stays within large, and neither finger may cancel the other's tap.
    const Vector2 left = Find<RectTransform>("large").ScreenRect().Center(), right{845, 145};
    Send(PointerInput::Down, left, 1);
    Send(PointerInput::Down, right, 2);
    Send(PointerInput::Move, left + Vector2{50, 0}, 1);
    Send(PointerInput::Up, right, 2);
    Send(PointerInput::Up, left + Vector2{50, 0}, 1);
    Frame();
    EXPECT_EQ(std::pair(taps["large"], taps["small"]), std::pair(1, 1));
}

// The finger never moves. IsPressed() must follow what lies on top: false while the popup is
// shown, and true again without a new Down once the popup has gone.
TEST_F(ControlsTest, AHeldButtonIsPressedUnlessAPopupCoversIt) {
    auto& button = Make<Button>("button", {0, 0}, {300, 100});
    auto& popup = Make<Image>("popup", {0, 0}, {1080, 1920});
    popup.Owner().SetActive(false);
    Send(PointerInput::Down, {100, 50});
    Frame();
    for (const bool isCovered : {false, true, false}) {
        popup.Owner().SetActive(isCovered);
        Frame();
        EXPECT_EQ(button.IsPressed(), !isCovered);
    }
    Send(PointerInput::Up, {100, 50});
    Frame();
}

// The second half of a double tap clicks nothing, but a swipe that begins there scrolls at once.
TEST_F(ControlsTest, ADoubleTapClicksNothingButASwipeScrolls) {
    Loop loop;
    int taps = 0;
    auto& list = Make<ScrollView>("list", {0, 0}, {600, 800});
    list.Content->SetHeight(3000);
    Make<Button>("row", {200, 500}, {300, 200}, &list.Content->Owner()).OnClick.Add([&] { ++taps; });
    Frame();
    // A touch that is over before the next frame. way is how far the finger moves up, in two
    // steps: 200 from y 600 gives 500 and then 400. With way = 0 both moves stay in place.
    auto touch = [&](Vector2 from, float way = 0) {
        Send(PointerInput::Down, from);
        for (float up : {way / 2, way}) Send(PointerInput::Move, from - Vector2{0, up});
        Send(PointerInput::Up, from - Vector2{0, way});
        Frame();
    };
    touch({300, 600});
    EventSystem::Current().IgnoreDoubleTap();
    touch({300, 600});
    EXPECT_EQ(taps, 1);
    touch({300, 600}, 200);
    EXPECT_GT(list.Position().y, 0);

    auto& slider = Make<Slider>("slider", {0, 1000}, {600, 100});
    slider.Value = 0.2f;
    // Lies below the list, which ends at y 800, and above the slider, which begins at 1000, so it
    // only serves as the first half of a double tap.
    touch({300, 950});
    EventSystem::Current().IgnoreDoubleTap();
    touch({300, 1010}, 5); // fingers always roll a little
    // Had the slider taken the touch at x 300, the middle of its 600 units, the value would have
    // jumped to about 0.5.
    EXPECT_EQ(slider.Value, 0.2f);
    Drag("slider", {150, 0});
    EXPECT_GT(slider.Value, 0.7f);
    touch({300, 1500}); // a press elsewhere ends the ignoring of double taps
}

// While pictures of a new screen are being rasterised, the window still shows the old one.
TEST_F(ControlsTest, UnseenButtonsClickNothing) {
    int taps = 0;
    Make<Button>("button", {0, 0}, {300, 100}).OnClick.Add([&] { ++taps; });
    auto& slider = Make<Slider>("slider", {0, 200}, {300, 100});
    auto& events = EventSystem::Current();
    for (int i = 0; i < 2; ++i) events.OnDrawn(true);
    auto clicks = [&] {
        const int before = taps;
        Press("button");
        return taps > before;
    };
    events.OnDrawn(false);
    EXPECT_TRUE(clicks()) << "only a small picture is missing";
    events.IgnoreSteering();
    EXPECT_TRUE(clicks()) << "there is no window";
    // Each OnDrawn() after IgnoreSteering() costs one press, even the first complete one. The
    // second press of a turn counts because no drawing came in between.
    for (bool isComplete : {false, false, true}) {
        events.OnDrawn(isComplete);
        EXPECT_FALSE(clicks());
        EXPECT_TRUE(clicks()) << "drawing has failed since";
    }
    events.IgnoreSteering();
    events.OnDrawn(false);
    Drag("slider", {100, 0});
    EXPECT_GT(slider.Value, 0.6f);
    // One complete drawing wasn't enough in the loop above; after two in a row the next press
    // counts at once.
    for (int i = 0; i < 2; ++i) events.OnDrawn(true);
    EXPECT_TRUE(clicks());
}

TEST_F(ControlsTest, ListenersComeAndGoByIdentity) {
    auto& button = Make<Button>("button", {0, 0}, {300, 100});
    Counter first, second;
    int kept = 0, replaced = 0;
    // Survives Replace(): kept reaches 2 with the second press, while second, added in the
    // ordinary way, stays at 1.
    button.OnClick.AddPermanent([&] { ++kept; });
    button.OnClick.Add(&first, &Counter::Tap);
    button.OnClick.Add(&second, &Counter::Tap);
    button.OnClick.Remove(&first, &Counter::Tap);
    Press("button");
    EXPECT_EQ(std::pair(first.taps, second.taps), std::pair(0, 1));
    button.OnClick.Replace([&] { ++replaced; });
    Press("button");
    EXPECT_EQ(std::tuple(second.taps, kept, replaced), std::tuple(1, 2, 1));

    // A screen may destroy itself in its own OnClick; listeners whose owner was destroyed aren't called.
    {
        Subscription gone = button.OnClick.Subscribe([] { FAIL(); });
    }
    // Destroys the button in the middle of its own notification. The listener added after it must
    // still run, so this press raises replaced from 1 to 3: once through the listener from
    // Replace() and once through the last one. Afterwards there is no button left and Press()
    // throws.
    button.OnClick.Add([&] { button.Owner().DestroyNow(); });
    button.OnClick.Add([&] { ++replaced; });
    Press("button");
    EXPECT_EQ(replaced, 3);
    EXPECT_THROW(Press("button"), Error);
}

TEST_F(ControlsTest, AFailingButtonHurtsNobodyElse) {
    auto& bad = Make<Button>("bad", {0, 0}, {200, 200});
    auto& good = Make<Button>("good", {300, 0}, {200, 200});
    int taps = 0;
    bad.OnClick.Add([] { throw Error("Nothing is for sale"); });
    good.OnClick.Add([&] { ++taps; });
    Log::Capture log;
    // Both taps are fed before the first frame, so the exception from the first button must not
    // take the second tap with it.
    for (float x : {100.f, 400.f}) {
        Send(PointerInput::Down, {x, 100});
        Send(PointerInput::Up, {x, 100});
    }
    for (int i = 0; i < 3; ++i) Frame();
    EXPECT_EQ(taps, 1);
    // One line in three frames: the failed tap is logged once and not tried again.
    EXPECT_EQ(log.Lines.size(), 1u);
    EXPECT_TRUE(log.Contains("Nothing is for sale"));
}

TEST_F(ControlsTest, LocksAreCountedAndEndPresses) {
    int taps = 0;
    Make<Button>("button", {0, 0}, {300, 100}).OnClick.Add([&] { ++taps; });
    auto& events = EventSystem::Current();
    Send(PointerInput::Down, {50, 50});
    Frame();
    EXPECT_TRUE(events.PressedThisFrame());
    // Two locks overlap, and ending one leaves the other in force. A lock also ends the running
    // press, so the release below clicks nothing and taps reaches 1 only through the later
    // Press().
    Subscription one = events.Lock(), two = events.Lock();
    one.End();
    Frame();
    EXPECT_FALSE(events.PressedThisFrame());
    Send(PointerInput::Up, {50, 50});
    Frame();
    EXPECT_TRUE(events.ReleasedThisFrame()); // touches for the world aren't locked
    two.End();
    Press("button");
    EXPECT_EQ(taps, 1);
    for (auto phase : {PointerInput::Down, PointerInput::Up}) Send(phase, {50, 50});
    Frame();
    EXPECT_TRUE(events.PressedThisFrame()) << "also a tap that is over within one frame";
    Frame();
    EXPECT_FALSE(events.PressedThisFrame());
}

// Tab bars rely on this: when "on" is notified, all other toggles are off already.
TEST_F(ControlsTest, TogglesOfAGroupTakeTurns) {
    auto& group = Box("group").Owner().Add<ToggleGroup>();
    std::vector<std::string> heard;
    for (int i = 0; i < 3; ++i) {
        std::string name = Format("tab{0}", i);
        auto& toggle = Make<Toggle>(name, {0, 100.f * i}, {400, 90});
        toggle.Group = group;
        toggle.OnChanged.Add([&heard, &group, name](bool on) {
            heard.push_back(name + (on ? "+" : "-"));
            auto all = group.Toggles();
            // Counts every toggle that is on, the notified one included, so 1 means that no other
            // is on when "+" is heard.
            auto others = std::count_if(all.begin(), all.end(), [](Toggle* toggle) { return toggle->IsOn; });
            EXPECT_TRUE(!on || others == 1);
        });
    }
    Press("tab1");
    Press("tab2");
    Press("tab2"); // the active one stays on
    EXPECT_EQ(heard, (std::vector<std::string>{"tab1+", "tab1-", "tab2+"}));
    Frame();
    EXPECT_TRUE(Find<Toggle>("tab2").Checkmark->IsActive());
    EXPECT_FALSE(Find<Toggle>("tab1").Checkmark->IsActive());
    group.AllowNone = true;
    Press("tab2");
    EXPECT_EQ(group.Active(), nullptr);
}

TEST_F(ControlsTest, SlidersFollowTheFinger) {
    auto& slider = Make<Slider>("amount", {100, 100}, {500, 100});
    slider.Max = 10, slider.WholeNumbers = true;
    std::vector<float> values;
    slider.OnChanged.Add([&](float value) { values.push_back(value); });
    // The slider spans x 100 to 600. The drag starts at its middle, 350, which is 5 of 10, and
    // ends at 488, or 7.76, which rounds to 8.
    Drag("amount", {138, 0});
    EXPECT_EQ(slider.Value, 8);
    EXPECT_EQ(values.front(), 5);
    slider.Set(99, false);
    EXPECT_EQ(slider.Value, 10);
    EXPECT_EQ(values.back(), 8);

    // A listener may limit the value to what the player can use. A resting finger doesn't ask for more again.
    slider.OnChanged.Add([&](float) { slider.Set(3, false); });
    // At x 550 the finger asks for 9, and the listener sets the value back to 3. Finger and value
    // now differ in every frame, yet that alone must not notify again. Passing false to Set()
    // keeps the listener from setting off another notification.
    Send(PointerInput::Down, {350, 150});
    Send(PointerInput::Move, {550, 150});
    Frame();
    const size_t changes = values.size();
    for (int i = 0; i < 3; ++i) Frame();
    EXPECT_EQ(values.size(), changes);
    Send(PointerInput::Up, {550, 150});
    Frame();
}

TEST_F(ControlsTest, InputFieldsTakeWhatFits) {
    auto& input = Make<InputField>("name", {0, 0}, {500, 100});
    std::string ended;
    input.OnEndEdit.Add([&](const std::string& text) { ended = text; });
    input.CharacterLimit = 5;
    // Six characters against a limit of five. Characters are counted and not bytes: ë takes two
    // bytes in UTF-8, yet the first 7 still fits.
    Type("name", "Zoë 77");
    EXPECT_EQ(ended, "Zoë 7");
    input.Set("");
    input.Content = EContent::Decimal;
    Press("name");
    auto& events = EventSystem::Current();
    // The x and the second point are refused, which leaves "-1.50". Left puts the caret before the
    // 0, and Backspace then removes the 5.
    events.FeedText("-1.x5.0");
    events.FeedKey(EKey::Left);
    events.FeedKey(EKey::Backspace);
    EXPECT_EQ(input.Value, "-1.0");
    Frame();
    EXPECT_EQ(TextOf("name/~value"), "-1.0");
    EXPECT_TRUE(input.IsFocused());
    input.Owner().SetActive(false);
    EXPECT_FALSE(input.IsFocused());
}

// A name longer than its field: the end being typed stays visible, and nothing leaves the field.
TEST_F(ControlsTest, LongTextMovesAlongWithTheCaret) {
    auto& input = Make<InputField>("name", {100, 100}, {500, 100});
    const Rect field = input.Transform().ScreenRect();
    // Draws a frame and collects the glyphs whose middle lies within both the field and the item's
    // clip. Corners 0 and 2 are opposite each other, so half their sum is the middle, and
    // item.Place takes it to the screen. The result is two characters, such as "aK", or nothing.
    auto seen = [&] { // first and last visible character
        std::string text;
        for (const DrawItem& item : Frame().Items()) {
            if (item.Kind != DrawItem::Text) continue;
            const Rect window = item.Clip.Intersect(field);
            // If this cut made the clip narrower, the item could draw beyond the left or right
            // edge of the field.
            EXPECT_EQ(window.width, item.Clip.width);
            for (const Glyph& glyph : item.Glyphs) {
                if (window.Contains(item.Place.Point((glyph.Corners[0] + glyph.Corners[2]) / 2)))
                    text += static_cast<char>(glyph.Code);
            }
        }
        return text.empty() ? text : text.substr(0, 1) + text.back();
    };
    auto& events = EventSystem::Current();
    Press("name");
    std::string alphabet = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    events.FeedText(alphabet);
    Frame();
    EXPECT_EQ(seen().back(), 'Z');
    events.FeedKey(EKey::Home);
    EXPECT_EQ(seen().front(), 'a');
    events.FeedKey(EKey::End);
    // Enter ends the editing with the caret still at the end, so the view has to return to the
    // beginning by itself.
    events.FeedKey(EKey::Enter);
    Frame();
    EXPECT_EQ(seen().front(), 'a') << "who reads begins at the beginning";
}

TEST_F(ControlsTest, DropdownsUnfold) {
    auto& dropdown = Make<Dropdown>("language", {0, 1700}, {500, 100});
    for (int i = 0; i < 30; ++i) dropdown.Options.push_back(Format("Language {0}", i));
    int chosen = -1;
    dropdown.OnChanged.Add([&](int value) { chosen = value; });
    Press("language");
    Frame();
    EXPECT_EQ(FindLayoutFaults(*dropdown.Unfolded()), "");
    Press("Item 3");
    EXPECT_EQ(chosen, 3);
    Frame();
    EXPECT_FALSE(dropdown.IsOpen());
    EXPECT_EQ(TextOf("language/~caption"), "Language 3");
}

// Dragging a list by one of its buttons scrolls it and doesn't press the button.
TEST_F(ControlsTest, ListsAreDraggedAndThrown) {
    auto& scroll = Make<ScrollView>("scroll", {0, 0}, {600, 800});
    scroll.Content->SetHeight(3000);
    int taps = 0;
    auto& button = Make<Button>("inside", {100, 300}, {300, 100}, &scroll.Content->Owner());
    button.OnClick.Add([&] { ++taps; });
    Frame();
    // Drag() counts y upwards, unlike Send(). The finger pulls the content up and the position
    // grows, by 175 of the 200 units because the first 25 only start the drag.
    Drag("inside", {0, 200});
    Frame();
    EXPECT_EQ(taps, 0);
    EXPECT_NEAR(scroll.Position().y, 175, 0.5f); // from where the drag threshold was crossed
    Press("inside");
    EXPECT_EQ(taps, 1);
    // Following the finger fully would lead from 175 to about -400. The limits below show that the
    // content gives way beyond its start, but only in part.
    Drag("inside", {0, -600}); // stretches a little beyond the start, and springs back
    EXPECT_LT(scroll.Position().y, 0);
    EXPECT_GT(scroll.Position().y, -300);
    for (int i = 0; i < 60; ++i) Frame();
    EXPECT_EQ(scroll.Position().y, 0);
    EXPECT_EQ(scroll.NormalizedPosition().y, 1);
    scroll.Velocity = {0, 2000};
    Frame();
    EXPECT_NEAR(scroll.Position().y, 39, 3);
}

TEST_F(ControlsTest, ATouchThatStopsAListClicksNothing) {
    auto& list = Make<ScrollView>("list", {0, 0}, {600, 800});
    list.Content->SetHeight(9000);
    auto& row = Make<ScrollView>("row", {0, 300}, {600, 200}, &list.Content->Owner());
    row.Horizontal = true, row.Vertical = false;
    row.Content->SetSize({2000, 200});
    int taps = 0;
    Make<Button>("inside", {0, 0}, {2000, 200}, &row.Content->Owner()).OnClick.Add([&] { ++taps; });
    auto& slider = Make<Slider>("slider", {0, 500}, {600, 100}, &list.Content->Owner());
    slider.Owner().Add<Button>().OnClick.Add([&] { ++taps; }); // such as a switch
    struct {
        const char* control;
        float list, row; // speeds
        int taps;
    } cases[] = {{"inside", 0, 0, 1},   {"inside", 2000, 0, 0}, {"inside", 0, -2000, 0},
                 {"inside", 60, 60, 1}, {"slider", 2000, 0, 0}, {"slider", 60, 0, 1}};
    for (auto& c : cases) {
        // Every case starts from the same place, since the last one let the lists glide. The 500
        // brings the middle of the 2000 units wide button to x 1000 - 500 = 500, within the view
        // of 600, where Press() can reach it.
        list.SetPosition({}), row.SetPosition({500, 0});
        list.Velocity.y = c.list, row.Velocity.x = c.row;
        Frame();
        taps = 0;
        Press(c.control);
        EXPECT_EQ(taps, c.taps) << c.control << ", " << c.list << ", " << c.row;
        EXPECT_EQ(list.Velocity, Vector2{});
        taps = 0;
        Press(c.control);
        EXPECT_EQ(taps, 1) << "it stands";
    }
}

// A row of a list scrolls sideways; dragged up or down, it scrolls the list.
TEST_F(ControlsTest, NestedListsShareADrag) {
    auto& list = Make<ScrollView>("list", {0, 0}, {600, 800});
    list.Content->SetHeight(3000);
    auto& row = Make<ScrollView>("row", {0, 300}, {600, 200}, &list.Content->Owner());
    row.Horizontal = true, row.Vertical = false;
    row.Content->SetSize({2000, 200});
    Frame();
    Drag("row", {-200, 20});
    EXPECT_GT(row.Position().x, 150);
    EXPECT_EQ(list.Position().y, 0);
    const float before = row.Position().x;
    row.Stop();
    Drag("row", {20, 200});
    EXPECT_EQ(row.Position().x, before);
    EXPECT_GT(list.Position().y, 150);
    EXPECT_FALSE(list.IsDragged());

    // An upright list that is as high as its cells leaves the drag to the list around it, too.
    row.Horizontal = false, row.Vertical = true;
    row.Content->SetSize({600, 200});
    list.SetPosition({});
    Drag("row", {20, 200});
    EXPECT_GT(list.Position().y, 150);
}

namespace {
// Takes over the drag after holding, as the backpack does with its items.
struct Holder : Control, IDrag, IBeginDrag, IEndDrag {
    Vector2 moved;
    int begun = 0, ended = 0;
    bool IsTouchable() const override { return true; }
    void OnBeginDrag(PointerEvent&) override { ++begun; }
    void OnDrag(PointerEvent& event) override {
        moved += event.Delta;
        // Hands the drag on beyond x 300. From then on the events go to event.Dragged, so this
        // holder gets no OnEndDrag, and the new target has to be told of the beginning here. Its
        // own next is null, so it keeps the drag.
        if (next && event.Position.x > 300) {
            event.Dragged = next->Owner();
            SendPointer(&next->Owner(), event, &IBeginDrag::OnBeginDrag);
        }
    }
    void OnEndDrag(PointerEvent&) override { ++ended; }
    Holder* next = nullptr;
};
} // namespace

TEST_F(ControlsTest, ADragMayChangeItsTarget) {
    auto& from = Make<Holder>("from", {0, 0}, {200, 200});
    auto& to = Make<Holder>("to", {800, 800}, {200, 200});
    from.next = &to;
    Drag("from", {400, 0});
    EXPECT_EQ(std::pair(from.begun, from.ended), std::pair(1, 0));
    EXPECT_EQ(std::pair(to.begun, to.ended), std::pair(1, 1));
    // Each movement is counted by just one of the two, so none of the 400 units is lost or doubled
    // at the handover.
    EXPECT_EQ(from.moved.x + to.moved.x, 400);
    EXPECT_GT(to.moved.x, 100);
}

TEST_F(ControlsTest, TheStickSteers) {
    auto& stick = Make<Joystick>("stick", {0, 960}, {1080, 960});
    Send(PointerInput::Down, {300, 1500}, 3);
    // The stick measures from where the finger came down, and 130 units are full deflection, so 65
    // give 0.5. Value() is positive upwards although touch positions grow downwards.
    Send(PointerInput::Move, {300, 1435}, 3);
    Frame();
    EXPECT_NEAR(stick.Value().y, 0.5f, 0.01f);
    Send(PointerInput::Move, {1000, 1500}, 3);
    Frame();
    EXPECT_NEAR(stick.Value().x, 1, 0.01f);
    EXPECT_TRUE(stick.IsTouched());
    Send(PointerInput::Up, {1000, 1500}, 3);
    Frame();
    EXPECT_EQ(stick.Value(), Vector2{});
    EXPECT_FALSE(stick.IsTouched());
}

// A second finger on the joystick doesn't steer.
TEST_F(ControlsTest, TheStickStaysUnderTheThumbThatSteers) {
    auto& stick = Make<Joystick>("stick", {0, 960}, {1080, 960});
    Send(PointerInput::Down, {300, 1500}, 1);
    Send(PointerInput::Move, {300, 1435}, 1);
    Send(PointerInput::Down, {900, 1500}, 2);
    Frame();
    EXPECT_NEAR(stick.Value().y, 0.5f, 0.01f);
    Send(PointerInput::Move, {900, 1700}, 2);
    Send(PointerInput::Up, {900, 1700}, 2);
    EXPECT_NEAR(stick.Value().y, 0.5f, 0.01f);
    Send(PointerInput::Up, {300, 1435}, 1);
    Frame();
    EXPECT_FALSE(stick.IsTouched());
}

// The joystick was hidden briefly while the finger stayed down.
TEST_F(ControlsTest, TheStickGoesOnUnderARestingThumb) {
    auto& stick = Make<Joystick>("stick", {0, 960}, {1080, 960});
    // Puts a finger down, pushes the stick halfway up, hides it and runs meanwhile. One frame
    // passes before it is shown again and one after, so that it first lets go of the finger and
    // then may take it up again.
    auto leave = [&](auto meanwhile) {
        Send(PointerInput::Down, {300, 1500});
        Send(PointerInput::Move, {300, 1435});
        Frame();
        stick.Owner().SetActive(false);
        meanwhile();
        Frame();
        EXPECT_FALSE(stick.IsTouched());
        stick.Owner().SetActive(true);
        Frame();
    };
    leave([] {});
    // Still 0.5 without a new Down or Move: the place where the finger came down is remembered
    // while the stick is hidden.
    EXPECT_NEAR(stick.Value().y, 0.5f, 0.01f);
    stick.SetBlocked(true);
    Frame();
    EXPECT_EQ(stick.Value(), Vector2{});
    stick.SetBlocked(false);
    Send(PointerInput::Up, {300, 1435});
    Frame();

    leave([&] { Send(PointerInput::Up, {300, 1435}); });
    EXPECT_FALSE(stick.IsTouched());
    auto lock = [&](bool isLifted) { // such as at a door, or while a boss introduces himself
        // Held until the lambda returns, so the lock is over before leave() shows the stick again.
        const Subscription lock = EventSystem::Current().Lock();
        Frame();
        EXPECT_FALSE(stick.IsTouched());
        if (isLifted) Send(PointerInput::Up, {300, 1435});
        Frame();
    };
    leave([&] { lock(true); });
    EXPECT_FALSE(stick.IsTouched());
    leave([&] { lock(false); });
    EXPECT_NEAR(stick.Value().y, 0.5f, 0.01f);

    auto& next = Make<Joystick>("next", {0, 960}, {1080, 960}); // of another screen
    stick.Owner().SetActive(false);
    // The last leave() left the finger down, and next takes it over without a Down of its own. The
    // 70 units from the original y 1500 give about 0.54.
    Send(PointerInput::Move, {300, 1430});
    Frame();
    EXPECT_GT(next.Value().y, 0.5f);
    Send(PointerInput::Up, {300, 1430});
    Frame();
    EXPECT_FALSE(stick.IsTouched() || next.IsTouched());
}

// At a door touches are locked; while a boss introduces himself in a dungeon, only the joystick is blocked.
TEST_F(ControlsTest, AThumbThatWaitsOnTheStickSteersAsSoonAsItMay) {
    auto& stick = Make<Joystick>("stick", {0, 960}, {1080, 960});
    Make<ScrollView>("list", {0, 0}, {1080, 400});
    Press("list"); // its wide drag threshold holds for this press only
    // Both ways of stopping the stick are tried with a finger that was down before and one that
    // comes down meanwhile. The outcome must be the same: nothing while it is stopped, then 65 of
    // 130 units to the right. y is 0 also for the finger that had been at 1435, since its later
    // moves went back to 1500.
    for (const bool isDoor : {true, false}) {
        for (const bool isNew : {true, false}) {
            SCOPED_TRACE(Format("door: {0}, new: {1}", isDoor, isNew));
            if (!isNew) Send(PointerInput::Down, {300, 1500});
            if (!isNew) Send(PointerInput::Move, {300, 1435});
            Frame();
            Subscription lock = isDoor ? EventSystem::Current().Lock() : Subscription();
            stick.SetBlocked(!isDoor);
            Frame();
            if (isNew) Send(PointerInput::Down, {300, 1500});
            for (const float x : {340.f, 365.f}) {
                Send(PointerInput::Move, {x, 1500});
                Frame();
                EXPECT_EQ(stick.Value(), Vector2{});
            }
            lock.End();
            stick.SetBlocked(false);
            Frame();
            EXPECT_NEAR(stick.Value().x, 0.5f, 0.01f);
            EXPECT_NEAR(stick.Value().y, 0, 0.01f);
            Send(PointerInput::Up, {365, 1500});
            Frame();
            EXPECT_FALSE(stick.IsTouched());
        }
    }
}

// The halves of a closed door still cover the joystick when touches are unlocked.
TEST_F(ControlsTest, AThumbThatRestsBehindADoorSteersOnceTheDoorIsOpen) {
    auto& stick = Make<Joystick>("stick", {0, 960}, {1080, 960});
    auto& door = Make<Image>("door", {0, 960}, {1080, 960});
    Send(PointerInput::Down, {300, 1500});
    Subscription lock = EventSystem::Current().Lock();
    Frame();
    Send(PointerInput::Move, {365, 1500});
    Frame();
    lock.End();
    for (int i = 0; i < 3; ++i) Frame();
    EXPECT_FALSE(stick.IsTouched());
    door.Owner().SetActive(false);
    for (int i = 0; i < 2; ++i) Frame();
    // Measured from x 300, where the finger came down on the door, and not from where it was when
    // the door went away.
    EXPECT_NEAR(stick.Value().x, 0.5f, 0.01f);
    Send(PointerInput::Up, {365, 1500});
    Frame();
    EXPECT_FALSE(stick.IsTouched());
}
