// Generated screens: every declared widget exists, is readable and can be pressed, and nothing overlaps.
#include "Engine/Scene/Template.h"
#include "Engine/UI/Dropdown.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/InputField.h"
#include "Engine/UI/Joystick.h"
#include "Engine/UI/RecycledList.h"
#include "Engine/UI/Register.h"
#include "Engine/UI/Screen.h"
#include "Engine/UI/Slider.h"
#include "Engine/UI/Styled.h"
#include "Engine/UI/Testing.h"
#include "Engine/UI/Text.h"
#include "Engine/UI/Toggle.h"

using namespace Engine;

namespace {

// Declares views as lists of reflected fields and lets Instantiate build whole screens from them.
// The fixture registers the classes, and Open puts a view on the canvas by its name, gives its
// lists 50 items and runs a few frames. The tests then go through the fields and the widgets made
// for them, look for layout faults and press the buttons. Others check which widget a field gets,
// how its name becomes a caption, and how a template written as text places its rectangles.
struct PostItemView : Component {
    Ref<Image> imgIcon, imgRarity, imgBg;
    Ref<Text> txtTitle, txtDescription, txtTime;
    Ref<Button> btnClaim, btnDelete;
    Ref<Object> iconContainer;
    REFLECT(PostItemView, imgIcon, imgRarity, imgBg, txtTitle, txtDescription, txtTime, btnClaim, btnDelete,
            iconContainer)
};
// CellView names the view that is built for each row; ListsShowTheViewsOfTheirItems finds a
// PostItemView in the cells.
struct MailAdapter : RecycledList {
    std::string_view CellView() const override { return "PostItemView"; }
    REFLECT_DERIVED(MailAdapter, RecycledList)
};
// With 0 the list puts as many cells into a row as its width holds.
struct GridAdapter : MailAdapter {
    GridAdapter() { CellsPerRow = 0; }
    REFLECT_DERIVED(GridAdapter, MailAdapter)
};
struct MailScreenView : Component {
    Ref<Button> btnClose, btnBack, btnClaimAll, btnDeleteAll;
    Ref<Text> txtTitle, txtCount;
    Ref<MailAdapter> mailListAdapter;
    Ref<CanvasGroup> canvasGroup;
    Ref<MailScreenView> parentView; // a view that contains its own class must not recurse for ever
    REFLECT(MailScreenView, btnClose, btnBack, btnClaimAll, btnDeleteAll, txtTitle, txtCount, mailListAdapter,
            canvasGroup)
};
struct NoticePopupView : Component {
    Ref<Button> btnOk;
    Ref<Text> txtMss;
    REFLECT(NoticePopupView, btnOk, txtMss)
};
// Mixes many kinds of widget in one view. btnSound and imgSound differ only in their prefix, and
// the image is expected inside the button.
struct HeroScreenView : Component {
    Ref<Button> btnClose, btnSound, btnA, btnB, btnC, btnD, btnE, btnF, btnUpgrade;
    Ref<Image> imgSound, imgHero;
    Ref<Text> txtPower, txtLevel, txtDescription;
    Ref<Slider> sliderExp;
    Ref<Toggle> toggleAuto;
    Ref<InputField> inputName;
    Ref<Dropdown> ddSort;
    Ref<Object> objNew, content;
    // A vector doesn't say how many elements it wants; the generated screen gives it three.
    std::vector<Ref<Button>> tabs;
    REFLECT(HeroScreenView, btnClose, btnSound, btnA, btnB, btnC, btnD, btnE, btnF, btnUpgrade, imgSound, imgHero,
            txtPower, txtLevel, txtDescription, sliderExp, toggleAuto, inputName, ddSort, objNew, content, tabs)
};
struct WorldScreenView : Component {
    Ref<Joystick> joystick;
    Ref<Button> btnShop, btnMap, btnQuest, btnMail, btnBag;
    Ref<Text> txtGold, txtGem;
    REFLECT(WorldScreenView, joystick, btnShop, btnMap, btnQuest, btnMail, btnBag, txtGold, txtGem)
};

// Custom controls as the game defines them.
struct BuyButton : Component {
    Ref<Text> txtPrice, txtLeft;
    Ref<Object> notifyBadge;
    // Brings the Button along, so that a field of this type can be pressed like a plain one. Its
    // txtPrice serves as the label of that button.
    void OnAdded() override { Owner().Require<Button>(); }
    REFLECT(BuyButton, txtPrice, txtLeft, notifyBadge)
};
// Refers to a Text on its own object, so a field of this type stands for one widget with both
// components.
struct Translator : Component {
    Ref<Text> text;
    REFLECT(Translator, text)
};
// Has nothing to fill in. ItemOfferView declares two of them to see that each field gets its own.
struct Transition : Component {
    REFLECT(Transition)
};
struct ItemOfferView : Component { // a whole screen, although its name sounds like a cell
    Ref<Transition> screenTransition, otherTransition;
    Ref<BuyButton> btnBuy, btnBuyTen;
    Ref<Translator> txtOffer, txtUntil;
    std::vector<Ref<PostItemView>> gifts;
    Ref<GridAdapter> bag;
    REFLECT(ItemOfferView, screenTransition, otherTransition, btnBuy, btnBuyTen, txtOffer, txtUntil, gifts, bag)
};

struct PlainLayoutTest : ScreenTest {
    // ScreenTest's constructor has already made the canvas. The classes have to be known before a
    // view is opened, since views are asked for by name.
    PlainLayoutTest() {
        RegisterInterface();
        RegisterComponents<PostItemView, MailAdapter, MailScreenView, NoticePopupView, HeroScreenView, WorldScreenView,
                           BuyButton, Translator, Transition, GridAdapter, ItemOfferView>();
    }
    // No game data fills the lists here, so they get their count from outside, inactive ones
    // included. Rows are made during a frame and are views with a layout of their own, hence
    // several frames. Views that a test leaves behind go with the scene.
    Object& Open(std::string_view view) {
        Object& object = Instantiate(view, canvas);
        for (auto* list : object.GetAllInChildren<RecycledList>(true)) list->SetCount(50);
        for (int i = 0; i < 3; ++i) Frame();
        return object;
    }
};

} // namespace

TEST_F(PlainLayoutTest, EveryWidgetIsInItsPlaceOnEveryScreen) {
    for (Vector2 screen :
         {Vector2{1080, 1920}, Vector2{1080, 2400}, Vector2{1536, 2048}, Vector2{1920, 1080}, Vector2{2400, 1080}}) {
        Interface::SetScreen(screen);
        for (const char* name : {"MailScreenView", "NoticePopupView", "HeroScreenView", "WorldScreenView",
                                 "PostItemView", "ItemOfferView"}) {
            Object& view = Open(name);
            // The faults come as text, so a failure prints them; an empty text means that none
            // were found.
            EXPECT_EQ(Testing::FindLayoutFaults(view), "") << name << " on " << screen.x << " x " << screen.y;
            const ComponentClass& type = *ComponentClass::Find(name);
            // The object carries other components beside the view, and the fields can only be read
            // from the one whose class is the view's. The first component is just a starting
            // value.
            Component* component = view.Components()[0];
            for (Component* one : view.Components()) component = &one->Class() == &type ? one : component;
            for (const FieldInfo& field : type.Fields().Fields) {
                // Fields that are no Ref, such as the vectors tabs and gifts, have no RefType and
                // pass. A Ref has to point to something.
                const RefType* ref = FindRefType(field.Type());
                EXPECT_TRUE(!ref || ref->Get(field.In(type.FieldsOf(*component)))) << name << " " << field.Name;
            }
            // Every button can be reached, by scrolling if necessary.
            for (Button* button : view.GetAllInChildren<Button>()) {
                // Buttons in rows are left out, because the rows belong to their list, which makes
                // and reuses them.
                if (button->Owner().GetInParents<RecycledList>()) continue;
                int taps = 0;
                // The handler refers to taps, which ends with this pass of the loop, so it is
                // removed below.
                auto id = button->OnClick.Add([&] { ++taps; });
                EXPECT_NO_THROW(Testing::Press(button->Owner())) << name;
                // Exactly one: the press reached this button, not another one lying over it, and
                // counted once.
                EXPECT_EQ(taps, 1) << button->Owner().Path();
                button->OnClick.Remove(id);
            }
            // At once, so that the next view is not laid out and pressed with this one still on
            // the canvas.
            view.DestroyNow();
        }
    }
}

TEST_F(PlainLayoutTest, ListsShowTheViewsOfTheirItems) {
    Object& view = Open("MailScreenView");
    auto& list = *view.Get<MailScreenView>()->mailListAdapter;
    // CellAt(2) needs at least three visible rows.
    ASSERT_GT(list.VisibleCells().size(), 3u);
    auto* item = list.CellAt(2)->Get<PostItemView>();
    ASSERT_TRUE(item && item->txtTitle && item->btnClaim);
    EXPECT_TRUE(item->txtTitle->Owner().IsInside(*list.CellAt(2)->Root));
    // The field refers to the CanvasGroup on the view's own object, not to a new one further down.
    EXPECT_EQ(view.Get<MailScreenView>()->canvasGroup, view.Get<CanvasGroup>());
    EXPECT_EQ(Testing::TextOf("MailScreenView/~safe/~frame/~header/txtTitle"), "Mail");

    auto* hero = Open("HeroScreenView").Get<HeroScreenView>();
    EXPECT_TRUE(hero->imgSound->Owner().IsInside(hero->btnSound->Owner()));
    EXPECT_EQ(hero->tabs.size(), 3u);
}

TEST_F(PlainLayoutTest, ControlsOfTheGamesOwn) {
    Object& object = Open("ItemOfferView");
    auto& view = *object.Get<ItemOfferView>();
    EXPECT_TRUE(object.Find("~safe/~frame")) << "it fills the screen";
    EXPECT_NE(view.screenTransition, view.otherTransition);
    // The Button that BuyButton required takes txtPrice as its label instead of getting a second
    // text.
    EXPECT_EQ(view.btnBuy->Owner().Get<Button>()->Label(), view.btnBuy->txtPrice);
    EXPECT_NE(view.btnBuy->txtPrice, view.btnBuyTen->txtPrice);
    EXPECT_TRUE(view.btnBuy->notifyBadge);
    EXPECT_EQ(view.txtOffer->text, view.txtOffer->Owner().Get<Text>());
    ASSERT_EQ(view.gifts.size(), 3u);
    EXPECT_TRUE(view.gifts[1]->btnClaim);
    // Fewer than the 50 items: the grid, too, makes cells only for what is in view.
    EXPECT_LT(view.bag->VisibleCells().size(), 30u);
    EXPECT_GT(view.bag->CellAt(1)->Root->Get<RectTransform>()->Width(), 100);
}

TEST_F(PlainLayoutTest, FieldNamesBecomeWords) {
    // A type prefix and the ending ListAdapter are dropped, and later words become lower case:
    // txtEnemyCount gives "Enemy count". Capitals that belong together stay, as in "User ID" and
    // "ToS". A number is split from a word, as in "Title 2", but not from a single capital, as in
    // "X2". An empty name stays empty.
    struct {
        const char *field, *words;
    } cases[] = {
        {"txtEnemyCount", "Enemy count"},
        {"BtnOk", "Ok"},
        {"btnToS", "ToS"},
        {"txtUserID", "User ID"},
        {"mailListAdapter", "Mail"},
        {"btnClaimX2", "Claim X2"},
        {"txtTitle2", "Title 2"},
        {"icon", "Icon"},
        {"TextLabel", "Label"},
        {"_value_max", "Value max"},
        {"", ""},
    };
    for (auto& c : cases) EXPECT_EQ(Styled::ReadableName(c.field), c.words);
}

TEST_F(PlainLayoutTest, FilesPlaceRectangles) {
    auto made = Template::Parse(R"(
Panel  inset=10,20,30,40
    ok  pin=1,0 at=-20,30 size=200,80  Button
        label  inset=0  Text value="Buy <b>now</b>" size=40
)",
                                "Panel");
    Object& panel = made->Instantiate(canvas);
    Frame();
    // inset goes left, top, right, bottom, and pin=1,0 is the lower right corner. The panel has it
    // at (1080 - 30, 1920 - 40) = (1050, 1880). at=-20,30 leads left and up to (1030, 1850), and
    // the size of 200 x 80 to (830, 1770).
    EXPECT_EQ(panel.Find("ok")->Get<RectTransform>()->ScreenRect(), (Rect{830, 1770, 200, 80}));
    EXPECT_EQ(Testing::TextOf("ok"), "Buy now");
    EXPECT_EQ(panel.Find("ok")->Get<Button>()->Label()->Size, 40);
}
