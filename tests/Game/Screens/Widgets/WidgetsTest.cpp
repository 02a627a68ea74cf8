// Widgets of the screens, as templates name them and fingers use them.

#include "Game/Screens/Widgets/Widgets.h"
#include "Engine/Scene/Template.h"
#include "Engine/UI/EventSystem.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Screens/Widgets/CurvedText.h"
#include "Game/Screens/Widgets/NoticePopup.h"
#include "Game/Screens/Widgets/PaggingController.h"
#include "Game/Screens/Widgets/Tabs.h"
#include "Game/Screens/Widgets/ToggleSwitch.h"
#include "Support/Screens.h"

namespace Game {

// Builds small screens from template text, works them with presses, drags and raw pointer events,
// and compares the resulting state. Its constructor installs the toasts and registers the widgets
// before it calls Start. Each test then calls Make, which hangs the parsed template under the
// current root screen, and looks up the objects it needs by name. Animated widgets are given
// frames between an action and the check, so the number of frames is part of what is tested.
struct WidgetsTest : ScreensTest {
    WidgetsTest() {
        InstallToasts(project);
        RegisterWidgets();
        Start();
    }
    // The two frames run before the object is returned, so a test never looks at a template that
    // was instantiated but not yet updated.
    Object& Make(std::string_view name, std::string_view text) {
        Object& made = Template::Parse(text, name)->Instantiate(screens->CurrentRootScreen);
        Frames(2);
        return made;
    }
};

TEST_F(WidgetsTest, OneTabIsOpenAndLooksLikeIt) {
    Make("tabs", R"(
tabs size=900,600  TabGroup
    bag pin=0,1 size=200,100  Tab contents=bagPage,bagExtra bringToFront=true  Image Sprite=off
        + TabTransition ChangeSprite=true ActiveSprite=on InactiveSprite=off
        label  Text Value=Bag Touchable=false  TabTransition ChangeColor=true ActiveColor=#ff0000 InactiveColor=#0000ff
    store pin=1,1 size=200,100  Tab IsOn=true contents=storePage  Image
    bagPage
    bagExtra
    storePage
)");
    auto& group = Find<TabGroup>("tabs");
    Object &bag = FindControl("bag"), &page = *group.Owner().Find("bagPage");
    // IsOn=true decides which tab starts open, not the order: bag stands first, yet store is
    // current and the page of bag is hidden. The label of bag therefore has its InactiveColor,
    // #0000ff, which is {0, 0, 1, 1}.
    EXPECT_EQ(group.CurrentTab(), group.Owner().Find("store")->Get<Tab>());
    EXPECT_FALSE(page.IsSetActive());
    EXPECT_EQ(bag.Find("label")->Get<Text>()->Color, (Color{0, 0, 1, 1}));

    std::vector<std::string> opened;
    group.OnChange.Add([&](Tab& tab) { opened.push_back(tab.Owner().Name); });
    Press("bag");
    // Pressing the open tab again must neither close it nor fire OnChange, so the list holds one
    // "bag" and not two.
    Press("bag");
    EXPECT_EQ(opened, std::vector<std::string>{"bag"});
    EXPECT_TRUE(page.IsSetActive() && group.Owner().Find("bagExtra")->IsSetActive());
    EXPECT_FALSE(group.Owner().Find("storePage")->IsSetActive());
    EXPECT_EQ(bag.Get<Image>()->Sprite, "on");
    EXPECT_EQ(bag.Find("label")->Get<Text>()->Color, (Color{1, 0, 0, 1}));
    // bringToFront=true moves the opened tab to the end of its siblings, here past store and the
    // three pages.
    EXPECT_EQ(group.Owner().Children().back(), &bag);
}

TEST_F(WidgetsTest, ASwitchSlidesOverAndBackFromWhereItIs) {
    auto& toggle =
        *Make("autoWork", "autoWork size=140,64  ToggleSwitch fillImage=on  Slider  Image\n    on inset=0  Image\n")
             .Get<ToggleSwitch>();
    auto& slider = *toggle.Owner().Get<Slider>();
    int on = 0, off = 0;
    toggle.onToggleOn.Add([&] { ++on; });
    toggle.onToggleOff.Add([&] { ++off; });
    Press("autoWork");
    // The event comes with the press itself, while the slider still has its way to go.
    EXPECT_EQ(on, 1) << "at once";
    Frame(0.25f);
    const float half = slider.Value;
    EXPECT_TRUE(half > 0.2f && half < 0.8f) << half;
    // Turns back in the middle of the slide. After another 0.05 s the value has to be below
    // `half`, which shows that it went back from there and did not finish the way to 1 first.
    Press("autoWork");
    EXPECT_EQ(off, 1);
    Frame(0.05f);
    EXPECT_LT(slider.Value, half);
    Frame(0.5f);
    EXPECT_EQ(slider.Value, 0);

    // SetState takes the slider to its end without any frame in between. The second call changes
    // nothing and fires nothing, so `on` goes from 1 to 2 and not to 3.
    toggle.SetState(true);
    toggle.SetState(true);
    EXPECT_EQ(on, 2);
    EXPECT_EQ(slider.Value, 1);
    EXPECT_EQ(toggle.fillImage->FillAmount, 1);

    // The direction of a swipe decides, not the state before it: the switch starts on, -60 turns
    // it off and 60 on again, and a second -300 or 300 leaves it as it is.
    struct {
        float way;
        bool isOn;
    } swipes[] = {{-60, false}, {60, true}, {-300, false}, {-300, false}, {300, true}, {300, true}};
    for (auto [way, isOn] : swipes) {
        Drag("autoWork", {way, 0});
        EXPECT_EQ(toggle.CurrentValue, isOn) << way;
    }
    Drag("autoWork", {-100, 400});
    EXPECT_TRUE(toggle.CurrentValue) << "a thumb that wants to scroll moves in an arc";
    const Rect area = toggle.Owner().Get<RectTransform>()->ScreenRect(); // on; a swipe to the right that ends on it
    const Vector2 left{area.x + 10, area.Center().y}, right{area.x + area.width - 10, left.y};
    // Press and release both lie on the switch, 10 inside its edges, so this could pass for a tap
    // as well as a swipe. A tap would turn it off; the swipe to the right has to win and keep it
    // on.
    for (auto& [phase, at] :
         {std::pair(PointerInput::Down, left), {PointerInput::Move, right}, {PointerInput::Up, right}})
        EventSystem::Current().Feed({phase, 0, at, {}});
    Frame();
    EXPECT_TRUE(toggle.CurrentValue);
}

TEST_F(WidgetsTest, PagesHaveDotsAndNeighbours) {
    Object& made = Make("book", R"(
book size=600,500
    pages pin=0.5,1 size=600,300  RecycledList Horizontal=true Vertical=false ItemSize=600 Snapping=true Template=page  Image  Dressed
        page size=600,300  Image
    dots pin=0.5,0 size=600,100  PaggingController Content=row isUseNavigationButton=true
        row  HorizontalLayoutGroup ControlWidth=false ControlHeight=false
        hidden active=false
            dot size=16,16  Image
        btnPrev pin=0,0.5 size=80,80  Image  Button
        btnNext pin=1,0.5 size=80,80  Image  Button
)");
    auto& list = *made.Find("pages")->Get<RecycledList>();
    auto& paging = *made.Find("dots")->Get<PaggingController>();
    paging.Follow(list);
    // Writes the state as text: '*' for a dot in ColorOn, '.' for another active dot, then '<' and
    // '>' for the buttons that are active. "*.....>" is the first of six pages, with a way forward
    // only. Inactive dots are passed over, since they may stay in the row when the list gets
    // shorter.
    auto dots = [&] {
        std::string shown;
        for (Object* dot : paging.Content->Children()) {
            if (dot->IsSetActive()) shown += dot->Get<Image>()->Color == paging.ColorOn ? '*' : '.';
        }
        return shown + (paging.btnPrev->Owner().IsSetActive() ? "<" : "") +
               (paging.btnNext->Owner().IsSetActive() ? ">" : "");
    };
    // The counts fall and rise again on the same list, so dots left from six pages must not show
    // for one or none, and three must come back. A single page needs neither dots nor buttons.
    struct {
        int Count;
        std::string_view Shown;
    } cases[] = {{6, "*.....>"}, {1, ""}, {0, ""}, {3, "*..>"}};
    for (const auto& one : cases) {
        list.Show(one.Count, [](ListCell&) {});
        Frames(2);
        EXPECT_EQ(dots(), one.Shown) << one.Count;
    }
    // Goes on with the three pages of the last case: the middle page has both neighbours, the last
    // one has no '>'. The 30 frames let the list come to rest on a page.
    for (std::string_view expected : {".*.<>", "..*<"}) {
        Press("btnNext");
        Frames(30);
        EXPECT_EQ(dots(), expected);
    }
    Press("btnPrev");
    Frames(30);
    EXPECT_EQ(dots(), ".*.<>");
}

TEST_F(WidgetsTest, ACurvedTextIsHighestInItsMiddleAndStaysCurved) {
    Text& text = *Make("title", "title size=800,100  Text Value=WAYFARERS Align=Center  CurvedText\n").Get<Text>();
    // Height of a glyph's middle, as the mean of two opposite corners. This stays comparable when
    // the glyph is tilted.
    const auto lift = [&](size_t i) {
        const Glyph& glyph = text.Characters()[i];
        return (glyph.Corners[0].y + glyph.Corners[2].y) / 2;
    };
    // Difference in height between two corners of one glyph: positive where the arc climbs,
    // negative where it falls, near 0 at the top.
    const auto lean = [&](size_t i) { return text.Characters()[i].Corners[3].y - text.Characters()[i].Corners[0].y; };
    // Both words have nine letters, so 4 is the middle and 0 and 8 are the ends. The second word
    // checks that the bend is applied again when the text changes.
    for (std::string_view words : {"WAYFARERS", "OVERTHERE"}) {
        text.Value = words;
        Frames(3);
        EXPECT_GT(lift(4) - lift(0), 12) << words;
        EXPECT_NEAR(lift(0), lift(8), 4);
        EXPECT_GT(lean(1), 1);
        EXPECT_LT(lean(7), -1);
        EXPECT_NEAR(lean(4), 0, 2);
    }
    // No glyph is left to bend here; the frames only have to pass without failing.
    text.Value = "";
    Frames(2);
}

TEST_F(WidgetsTest, WhatIsNotThereYetSaysSoAndANoticeWaitsForItsButton) {
    Make("later", "later size=200,100  Image  ComingSoonButton\n");
    Press("later");
    Frame();
    EXPECT_TRUE(IsShown("TextOnlyToastView"));

    Open<NoticePopupPresenter>(NoticePopupModel{"The bridge is broken."});
    EXPECT_EQ(TextOf("txtMss"), "The bridge is broken.");
    // Going back must not close the notice. The 30 frames give a wrongly started closing time to
    // finish before the check.
    screens->GoBack();
    Frames(30);
    ASSERT_TRUE(IsShown("NoticePopupView"));
    Press("NoticePopupView/btnOk");
    Frames(30);
    EXPECT_FALSE(IsShown("NoticePopupView"));
}

} // namespace Game
