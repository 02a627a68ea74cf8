// Screen stack: whatever is opened and closed during other transitions, the front screen can be used.

#include "Kit/UIModule/Scenes.h"

#include "Engine/Base/Random.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/UI/Button.h"
#include "Kit/UIModule/NotificationPopup.h"

namespace Kit {

namespace {

// The views below share these fields and differ in their class, whose name picks the template. The
// fixture writes animated templates for AnimatedShopView and BagPopupView.
struct ItemsView : BaseView {
    Ref<Text> txtTitle;
    Ref<Button> btnBuy, btnClose;
    REFLECT_DERIVED(ItemsView, BaseView, txtTitle, btnBuy, btnClose)
};
struct ShopView final : ItemsView {};
struct AnimatedShopView final : ItemsView {};
struct BagPopupView final : ItemsView {};
struct MainScreenView final : ItemsView {};

// Reflected, so that a model can also be filled from JSON when a screen is opened by its name.
struct ShopModel {
    std::string Title;
    REFLECT(ShopModel, Title)
};

std::string steps;  // what happened to a screen
double seconds = 0; // loading time of a screen's data
bool fails = false;

template<class Base> struct ItemsPresenter : Base {
    int Bought = 0;

    // Shared by the presenters below. The title is taken by value, because the coroutine may go on
    // after the caller's model is gone. "binds" is noted first, so a bind that fails or is still
    // waiting shows up in steps as well.
    Task<> Bind(std::string title) {
        steps += "binds ";
        // With seconds at 0 the coroutine does not pause here and binds within the call.
        if (seconds > 0) co_await Delay(seconds);
        // Thrown before the title and the subscription, so a failed bind sets neither.
        if (fails) throw Error("There is nothing");
        this->View->txtTitle->Value = title;
        // Each bind subscribes anew. The subscription from the bind before has to be dropped in
        // between, or one press would count twice.
        this->subscriptions += this->View->btnBuy->OnClick.Subscribe([this] { ++Bought; });
    }
    void OnOverlap() override { steps += "is covered "; }
    void Dispose() override { steps += "rests "; }
};

struct ShopPresenter final : ItemsPresenter<BaseScreenPresenter<ShopView, ShopModel>>, ICustomPresenter {
    Task<> BindData(const ShopModel& model) override { return Bind(model.Title); }
};
struct SlowShopPresenter final : ItemsPresenter<BaseScreenPresenter<AnimatedShopView>> {
    Task<> BindData() override { return Bind("Slow"); }
};
struct MainScreenPresenter final : ItemsPresenter<BaseScreenPresenter<MainScreenView>> {
    Task<> BindData() override { return Bind("Main"); }
};
// Without an Info of its own it behaves as popups do by default: a picture of the screen beneath
// replaces that screen, and a tap beside the panel closes the popup.
struct BagPresenter final : ItemsPresenter<BasePopupPresenter<BagPopupView>> {
    Task<> BindData() override { return Bind("Bag"); }
};
// Uses the same view class and address as the bag, but must get a view of its own. With both
// options off, the screen beneath stays visible and taps beside the panel are ignored.
struct HintPresenter final : ItemsPresenter<BasePopupPresenter<BagPopupView>> {
    static constexpr PopupInfo Info{"BagPopupView", false, false};
    Task<> BindData() override { return Bind("Hint"); }
};
// A celebration: it waits while another one is in sight. Options not named here keep their
// defaults.
struct LevelUpPresenter final : ItemsPresenter<BasePopupPresenter<BagPopupView>> {
    static constexpr PopupInfo Info{.Address = "BagPopupView", .IsEnableBlur = false, .IsCelebration = true};
    Task<> BindData() override { return Bind("Level up!"); }
};
// Same options as LevelUpPresenter under another class, so that two different celebrations can
// meet.
struct RewardPresenter final : ItemsPresenter<BasePopupPresenter<BagPopupView>> {
    static constexpr PopupInfo Info{.Address = "BagPopupView", .IsEnableBlur = false, .IsCelebration = true};
    Task<> BindData() override { return Bind("Yours now!"); }
};

struct ScreenFlowTest : ScenesTest {
    ScreenFlowTest() {
        // These are globals and keep their values from one test to the next, so each test resets
        // them first.
        steps.clear();
        seconds = 0;
        fails = false;
    }
    template<class P> std::shared_ptr<P> Open() { return Finish(screens->OpenScreen<P>()); }
    // Hands over the steps and empties them, so each call tells only what has happened since the
    // one before.
    std::string Steps() { return std::exchange(steps, ""); }
    // "MainScreenPresenter Hide, BagPresenter Opened"
    std::string Stack() const {
        std::string text;
        // The value of the status picks its name from the array below, so the names must stand in
        // the order of ScreenStatus.
        for (auto& screen : screens->ActiveScreens()) {
            constexpr std::string_view names[] = {"Opened", "Closed", "Hide", "Destroyed"};
            text += Format("{0}{1} {2}", text.empty() ? "" : ", ", screen->Class().Name,
                           names[static_cast<int>(screen->ScreenStatus())]);
        }
        return text;
    }
};

TEST_F(ScreenFlowTest, AScreenShowsItsModelAndCloses) {
    auto shop = Finish(screens->OpenScreen<ShopPresenter>(ShopModel{"Swords"}));
    EXPECT_EQ(shop->ScreenId(), "First/ShopView");
    EXPECT_EQ(Testing::TextOf("txtTitle"), "Swords");
    Testing::Press("btnBuy");
    Finish(screens->OpenScreen<ShopPresenter>(ShopModel{"Shields"}));
    Testing::Press("btnBuy");
    EXPECT_EQ(shop->Bought, 2); // bound twice, but pressed once each time
    EXPECT_EQ(Testing::TextOf("txtTitle"), "Shields");
    Testing::Press("btnClose");
    EXPECT_EQ(shop->ScreenStatus(), ScreenStatus::Closed);
    EXPECT_EQ(screens->CurrentActiveScreen.Get(), nullptr);
    // Opening an open screen again just binds it again. Dispose comes once, when it closes.
    EXPECT_EQ(Steps(), "binds binds rests ");
    Open<ShopPresenter>(); // with the last model
    EXPECT_EQ(Testing::TextOf("txtTitle"), "Shields");
}

TEST_F(ScreenFlowTest, AScreenHidesTheOneBeneathAndAPopupDoesSoOnceItsPictureIsThere) {
    auto main = Open<MainScreenPresenter>();
    auto bag = Open<BagPresenter>();
    // The popup hides the main screen some frames after it has opened, once the picture is ready,
    // so the stack is read a little later.
    Frames(3);
    EXPECT_EQ(Stack(), "MainScreenPresenter Hide, BagPresenter Opened");
    auto hint = Open<HintPresenter>();
    Frames(3);
    EXPECT_EQ(Stack(), "MainScreenPresenter Hide, BagPresenter Opened, HintPresenter Opened");
    EXPECT_NE(hint->CurrentView(), bag->CurrentView()); // although they have one address
    auto shop = Finish(screens->OpenScreen<ShopPresenter>(ShopModel{"Swords"}));
    // No frames in between: a screen, unlike a popup, hides all beneath it at once.
    EXPECT_EQ(Stack(), "MainScreenPresenter Hide, BagPresenter Hide, HintPresenter Hide, ShopPresenter Opened");
    Steps();
    for (int left = 3; left > 0; --left) {
        Finish(screens->CloseCurrentScreen());
        Frames(10);
    }
    EXPECT_EQ(Stack(), "MainScreenPresenter Opened");
    // Closing the shop gives back the bag and the hint, which were both in sight before. The hint
    // had hidden nothing, so its closing adds only "rests". Closing the bag gives back the main
    // screen. Whoever returns binds before the closing one rests.
    EXPECT_EQ(Steps(), "binds binds rests rests binds rests "); // bag, hint; shop, hint; main screen; bag
    EXPECT_EQ(screens->CurrentActiveScreen.Get(), main);
}

TEST_F(ScreenFlowTest, APopupLiesOverAPictureOfTheScreenAndATapBesideItClosesIt) {
    // The place lies outside the popup's panel, which is 600 units wide. Down and Up at the same
    // spot make a tap.
    auto tapBeside = [&] {
        for (auto phase : {PointerInput::Down, PointerInput::Up})
            EventSystem::Current().Feed({phase, 0, {1060, 1000}, {}});
        Frames(20);
    };
    // Looks at what is drawn and not at the objects, because behind a popup the main screen is
    // hidden and only its picture shows. A title is known by its first letter and length: 'M' and
    // 4 for "Main", 'S' and 6 for "Swords".
    auto shows = [](char initial, size_t length) {
        auto items = Interface::Draw().Items();
        return std::any_of(items.begin(), items.end(), [&](const DrawItem& item) {
            return item.Kind == DrawItem::Text && item.Glyphs.size() == length &&
                   item.Glyphs[0].Code == static_cast<char32_t>(initial);
        });
    };
    auto showsMain = [&] { return shows('M', 4); };
    auto main = Open<MainScreenPresenter>();
    // The second round repeats everything with a presenter and a view that have been closed
    // before.
    for (int round = 0; round < 2; ++round) {
        auto bag = Open<BagPresenter>();
        for (int frame = 0; frame < 20; ++frame) {
            Frame();
            // Checked in each frame, as the change from the screen to its picture falls somewhere
            // among them.
            ASSERT_TRUE(showsMain()) << "frame " << frame; // without a flicker
        }
        EXPECT_EQ(Stack(), "MainScreenPresenter Hide, BagPresenter Opened");
        Finish(screens->OpenScreen<ShopPresenter>(ShopModel{"Swords"})); // covers both for a while
        Frames(3);
        EXPECT_FALSE(showsMain());
        Finish(screens->CloseCurrentScreen());
        Frames(30);
        EXPECT_TRUE(showsMain());
        tapBeside();
        EXPECT_EQ(Stack(), "MainScreenPresenter Opened");
        EXPECT_TRUE(showsMain());
    }
    // Opened again from a screen that covers it, it lies over that screen.
    Open<BagPresenter>();
    Frames(20);
    Finish(screens->OpenScreen<ShopPresenter>(ShopModel{"Swords"}));
    Open<BagPresenter>();
    Frames(20);
    // The picture now shows "Swords": the bag has moved from below the shop to the front.
    EXPECT_TRUE(shows('S', 6));
    EXPECT_FALSE(showsMain());
    // The first call closes the bag, the second the shop. The main screen is left for the hint.
    Finish(screens->CloseCurrentScreen());
    Finish(screens->CloseCurrentScreen());
    Frames(20);

    auto hint = Open<HintPresenter>(); // ignores taps outside
    Frames(20);
    tapBeside();
    EXPECT_TRUE(hint->IsOpened());
}

// As links do, which are texts.
TEST_F(ScreenFlowTest, AScreenCanBeOpenedByItsName) {
    // A class can be found by its name only after it has been registered. An unknown name gives
    // null, not an error.
    RegisterScreens<ShopPresenter, BagPresenter>();
    EXPECT_EQ(ScreenClass::Find("NoPresenter"), nullptr);
    const ScreenClass& shop = *ScreenClass::Find("ShopPresenter");
    // Creates an empty model of the type the screen class asks for. FromJson then fills it in
    // place through the type description, without ShopModel being named here.
    AnyScreenModel model(shop.Model());
    FromJson(Json::Parse(R"({"Title": "Winter sale"})", "a link"), shop.Model(), model.Get());
    // The last argument replaces the address that the screen would use by default.
    Finish(screens->OpenScreen(shop, model, "WinterView"));
    EXPECT_EQ(Testing::TextOf("txtTitle"), "Winter sale");
    Log::Capture capture; // of the task that fails
    // The wrong type of model is noticed at run time: the error comes out of the task when it is
    // awaited.
    EXPECT_THROW(Finish(screens->OpenScreen(shop, std::string("Not a model"))), Error);
    EXPECT_EQ(Finish(screens->OpenScreen(*ScreenClass::Find("BagPresenter")))->Class().Name, "BagPresenter");
}

// Derives from IScreenModel, so a presenter that asks for this class can be given a derived model.
struct ResultModel : IScreenModel {
    int Gold = 0;
};
struct TowerResultModel final : ResultModel {
    int Floor = 0;
};
struct ResultView : ItemsView {};
struct TowerResultView final : ResultView {};
struct ResultPresenter final : BasePopupPresenter<ResultView, ResultModel> {
    // The address names a view derived from the presenter's ResultView, and the view that is
    // created must be of that derived class.
    static constexpr ScreenInfo Info{"TowerResultView"};
    Task<> BindData(const ResultModel& model) override {
        // Tells whether the model kept its class on the way: a mere copy of the base part would
        // give null here, and the title would be "Gold".
        auto* tower = dynamic_cast<const TowerResultModel*>(&model);
        View->txtTitle->Value = tower ? Format("Floor {0}", tower->Floor) : "Gold";
        return {};
    }
};
// Asks for the derived model, so a plain ResultModel must be refused. Its Info is that of a popup,
// but the base class makes it a screen.
struct TowerResultPresenter final : BaseScreenPresenter<ResultView, TowerResultModel> {
    static constexpr PopupInfo Info{"ResultView"};
    Task<> BindData(const TowerResultModel& model) override {
        View->txtTitle->Value = Format("Tower {0}", model.Floor);
        return {};
    }
};

// The result popup of a battle: the game mode names the popup and creates its model.
TEST_F(ScreenFlowTest, AModelKeepsItsClass) {
    TowerResultModel tower;
    tower.Floor = 7;
    // No presenter has this class as its view type. It is named only as text in an address, so it
    // has to be registered by hand.
    RegisterComponents<TowerResultView>();
    auto result = Finish(screens->OpenScreen<ResultPresenter>(tower));
    EXPECT_EQ(Testing::TextOf("txtTitle"), "Floor 7");
    EXPECT_EQ(result->View->Class().Name, "TowerResultView"); // which its address asks for

    std::shared_ptr<ResultModel> model = std::make_shared<TowerResultModel>(tower);
    Finish(screens->OpenScreen(ScreenClassOf<ResultPresenter>(), model));
    // A shared model is passed on as it is: the presenter holds the same object, not a copy.
    EXPECT_EQ(result->Model, model);
    Finish(screens->OpenScreen(ScreenClassOf<TowerResultPresenter>(), model));
    EXPECT_EQ(Testing::TextOf("ResultView/txtTitle"), "Tower 7");
    EXPECT_EQ(result->ScreenStatus(), ScreenStatus::Hide) << "a screen covers it, whatever its Info says of popups";
    Log::Capture capture;
    // The pointer has the same type as before, but the object is now a plain ResultModel, which
    // TowerResultPresenter cannot use.
    model = std::make_shared<ResultModel>();
    EXPECT_THROW(Finish(screens->OpenScreen(ScreenClassOf<TowerResultPresenter>(), model)), Error);
}

TEST_F(ScreenFlowTest, AFileMayBeginAsACopyOfAnotherScreen) {
    AddAsset("ResultView.template", "ResultView inset=0\n    btnClose size=200,100  Button\n    txtTitle  Text\n");
    // "<" starts from the contents of ResultView, so btnClose and txtTitle come from there and
    // only btnBuy is new.
    AddAsset("TowerResultView.template", "TowerResultView < ResultView\n    btnBuy size=200,100  Button\n");
    RegisterComponents<ResultView, TowerResultView>();
    auto result = Finish(screens->OpenScreen<ResultPresenter>(ResultModel()));
    EXPECT_EQ(result->View->Class().Name, "TowerResultView");
    EXPECT_TRUE(result->View->btnBuy && result->View->btnClose);
    // The copied template names a view class as well. The object's BaseView must be the one the
    // presenter holds, not one left over from ResultView.
    EXPECT_EQ(result->View->Owner().Get<BaseView>(), result->View.Get());
    EXPECT_EQ(result->View->viewRoot->Alpha, 1);
}

TEST_F(ScreenFlowTest, APresenterIsThereWithoutAView) {
    // Asking for a presenter creates it without loading a view. Opening the screen later has to
    // use this same presenter.
    auto main = screens->GetScreenInfo<MainScreenPresenter>();
    EXPECT_EQ(main->CurrentView(), nullptr);
    EXPECT_EQ(screens->GetScreenInfo(ScreenClassOf<MainScreenPresenter>()), main);
    EXPECT_EQ(Open<MainScreenPresenter>(), main);
}

// Events while a popup closes over the main screen.
TEST_F(ScreenFlowTest, TheNewestWishCounts) {
    // Each event comes one frame after the bag began to close, while its view is still fading out.
    // stack and steps tell what is left 20 frames later. With no event the main screen binds, then
    // the bag rests.
    struct {
        const char* what;
        std::function<void(BagPresenter&)> whileItCloses;
        const char *stack, *steps;
    } cases[] = {
        {"nothing", [](BagPresenter&) {}, "MainScreenPresenter Opened", "binds rests "},
        {"it is opened again", [&](BagPresenter&) { screens->OpenScreen<BagPresenter>().Forget(); },
         "MainScreenPresenter Hide, BagPresenter Opened", "rests binds "},
        {"it is opened and closed",
         [&](BagPresenter& bag) {
             // Opening cuts the closing short: the bag rests and binds. Closing it again gives
             // back the main screen, which binds before the bag rests a second time.
             screens->OpenScreen<BagPresenter>().Forget();
             bag.CloseView();
         },
         "MainScreenPresenter Opened", "rests binds binds rests "},
        {"another screen opens",
         [&](BagPresenter&) { screens->OpenScreen<ShopPresenter>(ShopModel{"Swords"}).Forget(); },
         "MainScreenPresenter Hide, ShopPresenter Opened", "binds rests "},
        {"another popup opens and closes first",
         [&](BagPresenter&) {
             // CloseCurrentScreen closes the hint, as the newest, so two popups are on their way
             // out when the main screen returns.
             screens->OpenScreen<HintPresenter>().Forget();
             screens->CloseCurrentScreen().Forget();
         },
         "MainScreenPresenter Opened", "binds binds rests rests "},
        {"its view is destroyed", [](BagPresenter& bag) { bag.DestroyView(); }, "MainScreenPresenter Opened",
         "rests binds "},
        {"all are closed", [&](BagPresenter&) { screens->CloseAllScreen(); }, "", "rests "},
        {"all but the main screen are closed", [&](BagPresenter&) { screens->CloseAllScreen<MainScreenPresenter>(); },
         "MainScreenPresenter Opened", "binds rests "},
        {"the whole interface is switched off",
         [&](BagPresenter&) {
             // Switched off for one frame in mid-transition. The closing must still come to its
             // end and release the input.
             screens->CurrentRootScreen->SetActive(false);
             Frame();
             screens->CurrentRootScreen->SetActive(true);
         },
         "MainScreenPresenter Opened", "binds rests "},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        auto main = Open<MainScreenPresenter>();
        auto bag = Open<BagPresenter>();
        Frames(3);
        // Drops the steps of opening, which the cases do not list.
        Steps();
        bag->CloseView();
        Frame();
        EXPECT_EQ(bag->ScreenStatus(), ScreenStatus::Closed);
        // Taps are locked out during the transition. Whatever happens in it, the lock must be gone
        // after the 20 frames.
        EXPECT_FALSE(EventSystem::Current().IsListening());
        c.whileItCloses(*bag);
        Frames(20);
        EXPECT_EQ(Stack(), c.stack);
        EXPECT_EQ(Steps(), c.steps);
        EXPECT_TRUE(EventSystem::Current().IsListening());
        if (!screens->ActiveScreens().empty()) {
            auto front = screens->ActiveScreens().back();
            EXPECT_EQ(screens->CurrentActiveScreen.Get(), front);
            // Searched below the front view, because other views have a button of that name too.
            // The press shows that nothing lies over it.
            Testing::Press(*front->CurrentView()->Owner().FindBelow("btnBuy"));
        }
        // The next case must start with an empty stack.
        Finish(screens->CloseAllScreenAsync());
    }
}

// A popup closes while it waits for new data.
TEST_F(ScreenFlowTest, WhatIsClosedWhileItIsBoundStaysClosed) {
    auto main = Open<MainScreenPresenter>();
    auto bag = Open<BagPresenter>();
    Frames(3);
    seconds = 0.5;
    // The bag is open already, so this binds it again. It is closed while the data is on its way,
    // and the late data must not bring it back.
    screens->OpenScreen<BagPresenter>().Forget();
    Frame();
    bag->CloseView();
    Frames(60);
    EXPECT_EQ(Stack(), "MainScreenPresenter Opened");
    screens->OpenScreen<BagPresenter>().Forget();
    Frame();
    bag->CloseView(); // before it was ever seen
    Frames(60);
    EXPECT_EQ(Stack(), "MainScreenPresenter Opened");
    EXPECT_TRUE(main->View->Owner().IsActive());
}

// Main screen, popup over its picture, and back: no frame without a screen, and no second intro.
TEST_F(ScreenFlowTest, WhoReturnsFromBehindAPictureIsSimplyThere) {
    auto shop = Open<SlowShopPresenter>();
    auto bag = Open<BagPresenter>();
    Frames(20);
    EXPECT_EQ(shop->ScreenStatus(), ScreenStatus::Hide);
    seconds = 0.2; // until its new data is there
    bag->CloseView();
    // The object that the Intro animation scales up from 0.
    Object& panel = *shop->View->Owner().Find("panel");
    while (bag->View->Owner().IsActive()) Frame();
    for (int i = 0; i < 20; ++i, Frame()) {
        // The shop's data takes 0.2 s, but it has to be in sight from the frame in which the bag's
        // view is gone.
        ASSERT_TRUE(shop->View->Owner().IsActive()) << i;
        // Any scale other than 1 would mean that the intro plays a second time.
        ASSERT_EQ(panel.LocalScale().x, 1) << i;
    }
    EXPECT_TRUE(shop->IsOpened());
}

// Without blur the main screen stays visible behind popups, but never behind another screen.
TEST_F(ScreenFlowTest, AScreenHidesEverythingBeneathItAndGivesItBackInOrder) {
    auto main = Open<MainScreenPresenter>();
    Open<HintPresenter>();
    Frames(3);
    EXPECT_EQ(Stack(), "MainScreenPresenter Opened, HintPresenter Opened");
    Open<SlowShopPresenter>();
    EXPECT_EQ(Stack(), "MainScreenPresenter Hide, HintPresenter Hide, SlowShopPresenter Opened");
    seconds = 0.1; // the main screen's data arrives after the popup's
    // Not awaited, because the loop below has to see the moment when the main screen comes back.
    screens->CloseCurrentScreen().Forget();
    while (main->ScreenStatus() == ScreenStatus::Hide) Frame();
    Frames(10);
    seconds = 0;
    EXPECT_EQ(Stack(), "MainScreenPresenter Opened, HintPresenter Opened");
    EXPECT_EQ(screens->CurrentActiveScreen.Get()->Class().Name, "HintPresenter");
    // Both screens have a btnBuy, so the path names the view. The press must reach the popup and
    // leave main->Bought at 0, although the main screen was the last to get its data.
    Testing::Press("BagPopupView/btnBuy"); // lies above the main screen
    EXPECT_EQ(main->Bought, 0);

    // A blurred popup that closes between the two had hidden the main screen.
    Finish(screens->CloseCurrentScreen());
    auto bag = Open<BagPresenter>();
    Open<HintPresenter>();
    Frames(3);
    EXPECT_EQ(Stack(), "MainScreenPresenter Hide, BagPresenter Opened, HintPresenter Opened");
    // Closes the popup in the middle of the stack, not the one in front. Nobody is left who hides
    // the main screen, so it must return beneath the hint.
    bag->CloseView();
    Frames(10);
    EXPECT_EQ(Stack(), "MainScreenPresenter Opened, HintPresenter Opened");
}

TEST_F(ScreenFlowTest, NothingReturnsWhileItsSceneIsDestroyed) {
    Open<MainScreenPresenter>();
    Open<SlowShopPresenter>();
    Open<BagPresenter>();
    Frames(3);
    EXPECT_EQ(Stack(), "MainScreenPresenter Hide, SlowShopPresenter Hide, BagPresenter Opened");
    Steps();
    // Closing a popup normally gives back and binds what lies beneath. Here the whole tree goes at
    // once, so steps may contain "rests" but no "binds".
    screens->CurrentRootScreen->Destroy();
    Frames(3);
    EXPECT_EQ(Steps().find("binds"), std::string::npos);
    EXPECT_EQ(Stack(), "");
}

TEST_F(ScreenFlowTest, CelebrationsWaitForEachOther) {
    Open<MainScreenPresenter>();
    auto level = Open<LevelUpPresenter>();
    // Not awaited: the reward opens only after the level-up has gone, so waiting here would not
    // end.
    Task<std::shared_ptr<RewardPresenter>> reward = screens->OpenScreen<RewardPresenter>();
    Open<HintPresenter>(); // other popups don't
    Frames(30);
    EXPECT_EQ(Stack(), "MainScreenPresenter Opened, LevelUpPresenter Opened, HintPresenter Opened");
    // Closes the hint, which is in front. The level-up is closed after it, and with that the
    // reward's turn comes.
    Finish(screens->CloseCurrentScreen());
    level->CloseView();
    Finish(reward);
    Frames(10);
    EXPECT_EQ(Stack(), "MainScreenPresenter Opened, RewardPresenter Opened");

    // One that another screen hides keeps nobody waiting: a purchase shows its goods in the shop.
    Open<SlowShopPresenter>();
    Open<LevelUpPresenter>();
    EXPECT_EQ(Stack(), "MainScreenPresenter Hide, RewardPresenter Hide, SlowShopPresenter Opened, "
                       "LevelUpPresenter Opened");

    // The scene is unloaded while one waits.
    Task<std::shared_ptr<RewardPresenter>> late = screens->OpenScreen<RewardPresenter>();
    Finish(director->LoadSingleSceneAsync("Second"));
    // The waiting task must end as well, and without a popup appearing in the new scene.
    Finish(late);
    EXPECT_EQ(Stack(), "");
}

TEST_F(ScreenFlowTest, NothingBehindAPopupCanBeTouched) {
    // btnBuy fills the screen here, so each tap that gets through raises Bought. The title takes
    // no touches and btnClose is switched off, so neither gets in the way.
    AddAsset("MainScreenView.template", "MainScreenView inset=0  MainScreenView\n    btnBuy inset=0  Button\n"
                                        "    btnClose active=false  Button\n    txtTitle  Text Touchable=false\n");
    auto tap = [&](Vector2 place) {
        for (auto phase : {PointerInput::Down, PointerInput::Up}) EventSystem::Current().Feed({phase, 0, place, {}});
        Frame();
    };
    const Vector2 corner{1060, 1000};
    auto main = Open<MainScreenPresenter>();
    tap(corner);
    // Shows that the corner does hit the button while no popup is open.
    EXPECT_EQ(main->Bought, 1);
    auto hint = Open<HintPresenter>();
    Frames(3);
    tap(corner);
    EXPECT_TRUE(hint->IsOpened());
    EXPECT_EQ(main->Bought, 1);

    // Neither does the second half of a double tap reach it. A tap elsewhere does, and a later one.
    const Vector2 close = hint->View->btnClose->Transform().ScreenRect().Center();
    tap(close);
    while (hint->View->Owner().IsActive()) Frame();
    // The button beneath is free now, but a tap at the same place so soon belongs to the one
    // before: Bought stays at 1.
    tap(close);
    EXPECT_EQ(main->Bought, 1);
    // Another place counts at once. 30 frames later the old place counts too, which makes 3.
    tap(corner);
    EXPECT_EQ(main->Bought, 2);
    Frames(30);
    tap(close);
    EXPECT_EQ(main->Bought, 3);
}

// Back buttons of two screens lie in the same place. A second tap on Back that comes 0.5 s or more after the first one
// is no double tap: it leaves the second screen, even if the first screen has only just closed.
TEST_F(ScreenFlowTest, OnlyAQuickSecondTapIsIgnored) {
    auto main = Open<MainScreenPresenter>();
    // The frames are counted from the first press. In the first round the second press comes 3 +
    // 18 = 21 frames later and is ignored, so one counts. In the second it comes 18 + 18 = 36
    // frames later, and both count. The 18 frames after IgnoreDoubleTap are the same in both, so
    // the time since that call cannot decide.
    for (const auto& [framesToClose, taps] : {std::pair(3, 1), std::pair(18, 2)}) {
        // Long enough that the last press of the round before is no longer taken for the first
        // half of a double tap.
        Frames(60);
        main->Bought = 0;
        Press("btnBuy");
        Frames(framesToClose);
        EventSystem::Current().IgnoreDoubleTap();
        Frames(18);
        Press("btnBuy");
        EXPECT_EQ(main->Bought, taps) << framesToClose;
    }
}

// A popup that opens by itself covers the joystick. The thumb that still steers must not press its buttons.
TEST_F(ScreenFlowTest, SteeringClicksNothing) {
    // The joystick fills the screen, so a finger put down at start lands on it.
    AddAsset("MainScreenView.template",
             "MainScreenView inset=0  MainScreenView\n    stick inset=0  Joystick\n"
             "    btnBuy  Button\n    btnClose active=false  Button\n    txtTitle  Text Touchable=false\n");
    auto main = Open<MainScreenPresenter>();
    // Sends several phases of one finger in order. Finger 1 steers, finger 2 presses the popup's
    // button.
    auto feed = [](int finger, std::initializer_list<std::pair<PointerInput::EPhase, Vector2>> phases) {
        for (auto& [phase, at] : phases) EventSystem::Current().Feed({phase, finger, at, {}});
    };
    const Vector2 start{500, 1500}, end{600, 1500};
    // The order is used below: values above Resting move the stick, and from Tapped on a button is
    // tapped as well.
    enum EBefore { Nothing, Resting, Steered, Tapped, TapsWhileSteering }; // Tapped: after having steered
    // A press is ignored soon after steering: 3 frames later in any case, 40 frames later only if
    // the finger slides 80 units and not 30, and 130 frames later no more. A finger that only
    // rests on the stick does not count as steering. A tap after letting go ends the wait at once,
    // but not while the stick is still held.
    struct {
        EBefore before;
        int frames;    // from the popup to the press
        float way;     // of the finger, in units
        bool isClosed; // by the press
    } cases[] = {{Nothing, 3, 0, true},           {Resting, 3, 80, true},           {Steered, 3, 0, false},
                 {Steered, 40, 80, false},        {Steered, 40, 30, true},          {Steered, 130, 80, true},
                 {Tapped, 3, 80, true},           {TapsWhileSteering, 3, 0, false}, {TapsWhileSteering, 40, 80, false},
                 {TapsWhileSteering, 40, 0, true}};
    for (auto& c : cases) {
        if (c.before != Nothing) feed(1, {{PointerInput::Down, start}});
        if (c.before > Resting) feed(1, {{PointerInput::Move, end}});
        // In TapsWhileSteering finger 1 stays down, so the popup opens under a thumb that is still
        // steering.
        if (c.before == Steered || c.before == Tapped) feed(1, {{PointerInput::Up, end}});
        Frames(2);
        if (c.before >= Tapped) Press("btnBuy");
        auto hint = Open<HintPresenter>();
        Frames(c.frames);
        const Vector2 close = hint->View->btnClose->Transform().ScreenRect().Center();
        // The finger slides away by c.way and comes back before it lifts. Both ends lie on the
        // button, so only the way between them differs from case to case.
        feed(2, {{PointerInput::Down, close},
                 {PointerInput::Move, close + Vector2{c.way, 0}},
                 {PointerInput::Move, close},
                 {PointerInput::Up, close}});
        Frame();
        EXPECT_EQ(!hint->IsOpened(), c.isClosed) << c.before << ", " << c.frames << ", " << c.way;
        // Finger 1 is still down after Resting and TapsWhileSteering. It has to be lifted before
        // the next case.
        feed(1, {{PointerInput::Up, end}});
        // Longer than the 130 frames after which steering no longer matters, so the press below
        // closes a hint that is still open and the next case starts afresh.
        Frames(150);
        if (hint->IsOpened()) Press(hint->View->btnClose->Owner());
        Frames(30);
    }
    Press("btnBuy"); // in the next test nobody has steered
}

TEST_F(ScreenFlowTest, BackDoesWhatATapBesideThePopupWouldDo) {
    auto back = [&] {
        EventSystem::Current().FeedKey(EKey::Escape);
        Frames(20);
    };
    auto main = Open<MainScreenPresenter>();
    // Back would otherwise press this button.
    main->View->btnClose->Owner().SetActive(false); // it has no way out
    Open<HintPresenter>();
    Open<BagPresenter>();
    Frames(3);
    // Goes to the bag, which is in front and closes on taps beside it. The hint beneath it stays.
    back();
    EXPECT_EQ(Stack(), "MainScreenPresenter Opened, HintPresenter Opened");
    back(); // that one does not want it
    EXPECT_EQ(Stack(), "MainScreenPresenter Opened, HintPresenter Opened");
    Finish(screens->CloseCurrentScreen());
    back();
    EXPECT_EQ(Stack(), "MainScreenPresenter Opened");
    Finish(screens->OpenScreen<ShopPresenter>(ShopModel{"Swords"}));
    back(); // a screen needs a back button
    EXPECT_EQ(Stack(), "MainScreenPresenter Opened");

    // A question is answered with the button that changes nothing.
    std::string answer;
    NotificationPopupModel question{"Leave?", "The key is lost.", NotificationType::Option};
    question.OkAction = [&] { answer = "ok"; };
    question.CancelAction = [&] { answer = "cancel"; };
    Finish(screens->OpenScreen<NotificationPopupPresenter>(question));
    // Back has to press the cancel button, so only CancelAction may run.
    back();
    EXPECT_EQ(answer, "cancel");
    EXPECT_EQ(Stack(), "MainScreenPresenter Opened");
}

// Stress test: random requests, failing data, changing scenes.
TEST_F(ScreenFlowTest, AfterAThousandRandomStepsTheScreenInFrontCanBeUsed) {
    Log::Capture capture; // of the failures
    // A fixed seed: the steps come in the same order in each run, so a failure can be repeated.
    Random random(20260);
    NotificationPopupModel notice{"Title", "Text"};
    // One entry is picked at each step. CloseCurrentScreen is listed twice and so comes twice as
    // often. The entries with a further draw inside act only now and then, as they clear much at
    // once.
    std::vector<std::function<void()>> hands = {
        [&] { screens->OpenScreen<MainScreenPresenter>().Forget(); },
        [&] { screens->OpenScreen<SlowShopPresenter>().Forget(); },
        [&] {
            screens->OpenScreen<ShopPresenter>(ShopModel{"Swords"}, random.NextInt(0, 2) ? "ShopView" : "WinterView")
                .Forget();
        },
        [&] { screens->OpenScreen<BagPresenter>().Forget(); },
        [&] { screens->OpenScreen<HintPresenter>().Forget(); },
        [&] { screens->OpenScreen<NotificationPopupPresenter>(notice).Forget(); },
        [&] { screens->CloseCurrentScreen().Forget(); },
        [&] { screens->CloseCurrentScreen().Forget(); },
        [&] {
            // A copy of the stack, from which any screen may be taken, not just the front one.
            // Pick needs at least one element, hence the check.
            auto stack = screens->ActiveScreens();
            if (!stack.empty()) random.Pick(stack)->CloseView();
        },
        [&] {
            auto stack = screens->ActiveScreens();
            if (!stack.empty() && random.NextInt(0, 4) == 0) random.Pick(stack)->DestroyView();
        },
        [&] { screens->CloseAllScreen<MainScreenPresenter>(); },
        [&] {
            if (random.NextInt(0, 4) == 0) screens->CloseAllScreenAsync().Forget();
        },
        [&] { screens->CurrentRootScreen->SetActive(!screens->CurrentRootScreen->IsSetActive()); },
        [&] { seconds = random.NextInt(0, 3) * 0.03; },
        [&] { fails = random.NextInt(0, 4) == 0; },
        [&] {
            if (random.NextInt(0, 5) == 0)
                director->LoadSingleSceneAsync(random.NextInt(0, 2) ? "First" : "Second").Forget();
        },
    };
    for (int step = 1; step <= 1000; ++step) {
        random.Pick(hands)();
        // Without a frame in between, several requests meet within one. The length of the frames
        // varies too.
        if (random.NextInt(0, 2)) Frame(random.NextFloat(0.005f, 0.08f));
        // Nine of ten steps only add to the disorder. The checks below run after each tenth, 100
        // times in all.
        if (step % 10) continue;

        // All input ends here.
        SCOPED_TRACE(Format("after step {0}: {1}", step, Stack()));
        // From here on binding has to succeed. seconds keeps its random value, so data may still
        // come late.
        fails = false;
        Frames(30);
        // One of the hands may have switched the interface off, and nothing could be pressed then.
        screens->CurrentRootScreen->SetActive(true);
        if (screens->ActiveScreens().empty()) Open<MainScreenPresenter>();
        // The last one stays even if it could not bind its data; another try will do.
        if (screens->ActiveScreens().size() == 1) screens->OpenScreen(screens->ActiveScreens()[0]->Class()).Forget();
        Frames(10);
        ASSERT_TRUE(EventSystem::Current().IsListening());
        // A copy that may be exchanged below: the newest screen must be the active one and open,
        // but an older overlay can still lie over it.
        auto front = screens->ActiveScreens().back();
        ASSERT_EQ(screens->CurrentActiveScreen.Get(), front);
        ASSERT_EQ(front->ScreenStatus(), ScreenStatus::Opened) << Stack();
        // Overlays lie above all others, also above later ones.
        for (auto& screen : screens->ActiveScreens()) {
            // No break, so of several open overlays the last one counts. One that is closing or
            // hidden is passed over.
            if (screen->Class().Info.IsOverlay && screen->IsOpened()) front = screen;
        }
        Object& view = front->CurrentView()->Owner();
        // The notice has no btnClose of the usual kind, so it is closed with its OK button.
        Object* button = view.FindBelow(front->Class().Info.IsOverlay ? "BtnOkNotice" : "btnClose");
        ASSERT_NO_THROW(Testing::Press(*button)) << Stack();
        // The press must take effect within the call: the screen leaves Opened at once, even
        // though its view may still fade.
        ASSERT_NE(front->ScreenStatus(), ScreenStatus::Opened);
    }
    Frames(30);
    // Each transition that locks the input has to release it, also when its data failed or its
    // scene was unloaded. One lock left over would keep the input shut.
    EXPECT_EQ(EventSystem::Current().Locks(), 0);
}

} // namespace

} // namespace Kit
