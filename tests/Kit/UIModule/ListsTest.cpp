// Lists: each cell shows and does what belongs to its item, however far the list was scrolled.

#include "Kit/UIModule/Lists/ListAdapter.h"
#include "Kit/UIModule/Lists/MixedListAdapter.h"
#include "Kit/UIModule/Scenes.h"

#include "Engine/UI/Button.h"
#include "Engine/UI/Styled.h"

namespace Kit {

namespace {

// The fixture binds its one MailBox in the project container and each MailItemPresenter holds a
// reference to it, so a press in a cell ends up where the test can read it.
struct MailBox {
    std::vector<int> Claimed;
    std::function<void()> OnClaim;

    void Claim(int id) {
        // The id is stored before OnClaim runs, so a callback that refills the list finds the
        // claim already recorded.
        Claimed.push_back(id);
        if (OnClaim) OnClaim();
    }
};

struct MailItemView final : TViewMono {
    Ref<Text> txtTitle;
    Ref<Button> btnClaim;
    REFLECT(MailItemView, txtTitle, btnClaim)
};
struct MailItemPresenter final : BaseUIItemPresenter<MailItemView, int> {
    explicit MailItemPresenter(MailBox& box) : box(box) {}
    void OnViewReady() override {
        // The handler reads id when the button is pressed instead of capturing a number, so a
        // later BindData changes what the button claims without a new subscription.
        subscriptions += View->btnClaim->OnClick.Subscribe([this] {
            box.Claim(id);
            // Claim may refill the list through OnClaim while this handler still runs. Reading
            // View and writing lastTitle afterwards needs a presenter and a cell that outlive the
            // refill.
            lastTitle = View->txtTitle->Value; // it is still there
        });
    }
    void BindData(const int& newId) override {
        id = newId;
        View->txtTitle->Value = Format("Mail {0}", id);
    }
    MailBox& box;
    int id = 0;
    std::string lastTitle;
};
struct MailListAdapter final : BasicListAdapter<int, MailItemView, MailItemPresenter> {};

// Counts up from first: Numbers(49, 1) yields 1 to 49, so index 20 holds 21. With first = 0 each
// number equals its index, which the tests use to compare the two.
std::vector<int> Numbers(int count, int first = 0) {
    std::vector<int> list(count);
    for (int& number : list) number = first++;
    return list;
}

struct ListsTest : ScenesTest {
    ListsTest() { project.Bind<MailBox>().FromInstance(box); }

    // Puts a list of 1000 by 1000 units below the current root screen. The component type is
    // registered before it is added.
    template<class T> T& MakeList() {
        RegisterComponents<T>();
        Object& object = Object::Create("list", screens->CurrentRootScreen);
        T& list = object.Add<T>();
        object.Require<RectTransform>().Pin({0, 1}, {}, {1000, 1000});
        Styled::Dress(object, "");
        return list;
    }
    // One title per line in the order of VisibleCells, so the start of the text tells which item
    // the first visible cell shows.
    static std::string Titles(RecycledList& list) {
        std::string text;
        for (ListCell* cell : list.VisibleCells()) text += cell->Get<MailItemView>()->txtTitle->Value + "\n";
        return text;
    }

    MailBox box;
};

} // namespace

TEST_F(ListsTest, EachCellActsForTheItemItShows) {
    auto& list = MakeList<MailListAdapter>();
    list.InitItemAdapter(Numbers(10000), project);
    Frame();
    // Far fewer cells than the 10000 items: they have to be reused while scrolling.
    EXPECT_LT(list.CellsMade(), 20);
    // "Mail 0\n" has 7 characters, so the first two titles take 14.
    EXPECT_EQ(Titles(list).substr(0, 14), "Mail 0\nMail 1\n");
    // A jump forward, one to the last item and one back to the start. Each press must claim the
    // index scrolled to, not what a reused cell showed before.
    for (int index : {300, 9999, 2}) {
        list.ScrollTo(index, 0.5f, 0.5f);
        Frame();
        list.CellAt(index)->Get<MailItemView>()->btnClaim->Press();
    }
    EXPECT_EQ(box.Claimed, (std::vector{300, 9999, 2}));
    EXPECT_LT(list.CellsMade(), 20);
    // 300 is out of sight by now, but its presenter is kept. 5000 was not near any of the three
    // stops and has none.
    EXPECT_TRUE(list.GetPresenterAtIndex(300));
    EXPECT_FALSE(list.GetPresenterAtIndex(5000));
}

TEST_F(ListsTest, IsFilledAnewFromWithin) {
    auto& list = MakeList<MailListAdapter>();
    list.InitItemAdapter(Numbers(50), project);
    Frame();
    // No Frame() follows, so the cell for index 20 has to be there as soon as ScrollTo returns.
    list.ScrollTo(20);
    // The new numbers begin at 1, so index 20 changes from mail 20 to 20 + 1 = 21. The refill
    // happens inside the click of a cell that is itself being filled anew.
    box.OnClaim = [&] { list.InitItemAdapter(Numbers(49, 1), project); }; // a claimed mail disappears
    list.CellAt(20)->Get<MailItemView>()->btnClaim->Press();
    EXPECT_TRUE(Titles(list).starts_with("Mail 21\n")) << Titles(list); // and the list stays where it was
    Frame();
    list.CellAt(20)->Get<MailItemView>()->btnClaim->Press();
    EXPECT_EQ(box.Claimed, (std::vector{20, 21}));

    // An empty list has to drop its visible cells at once, without waiting for a frame.
    list.InitItemAdapter({}, project);
    EXPECT_TRUE(list.VisibleCells().empty());
    Frame();
    // Filled after having been empty, the list starts at the top and not at index 20.
    list.InitItemAdapter(Numbers(50), project); // cells from before come back
    EXPECT_TRUE(Titles(list).starts_with("Mail 0\n")) << Titles(list);
}

namespace {

struct MailBoxView final : BaseView {
    Ref<MailListAdapter> mailList;
    REFLECT_DERIVED(MailBoxView, BaseView, mailList)
};
struct MailBoxPresenter final : BaseScreenPresenter<MailBoxView> {
    explicit MailBoxPresenter(Container& container) : container(container) {}
    Task<> BindData() override {
        View->mailList->InitItemAdapter(Numbers(10000), container);
        return {};
    }
    Container& container;
};
struct LetterView final : BaseView {
    REFLECT_DERIVED(LetterView, BaseView)
};
struct LetterPresenter final : BaseScreenPresenter<LetterView> {
    Task<> BindData() override { return {}; }
};

} // namespace

// The everyday case: a screen with a list, and no file for either.
TEST_F(ListsTest, StandsOnAScreenWithoutFiles) {
    auto screen = Finish(screens->OpenScreen<MailBoxPresenter>());
    MailListAdapter& list = *screen->View->mailList;
    Frame();
    // The next line needs a cell for index 3, hence at least four.
    ASSERT_GE(list.VisibleCells().size(), 4u);
    Testing::Press(list.CellAt(3)->Get<MailItemView>()->btnClaim->Owner());
    EXPECT_EQ(box.Claimed, std::vector{3});

    // A covered list keeps its scroll position.
    list.ScrollTo(700);
    Finish(screens->OpenScreen<LetterPresenter>());
    EXPECT_FALSE(list.Owner().IsActive());
    Finish(screens->CloseCurrentScreen());
    Frames(3);
    EXPECT_TRUE(list.CellAt(700));
    // Closing gives up the position that covering kept: opened again, the list starts at index 0
    // instead of 700.
    Finish(screens->CloseCurrentScreen());
    Finish(screens->OpenScreen<MailBoxPresenter>());
    Frames(3);
    EXPECT_TRUE(list.CellAt(0));
}

namespace {

// Prefab and presenter both follow from Id % 3 and must agree: 0 and 3 are big offers, 1, 2 and 4
// small ones.
struct ShopLine : MultiplePrefabsModel {
    explicit ShopLine(int id) : Id(id) {}
    int Id;
    std::string_view PrefabName() const override { return Id % 3 == 0 ? "BigOffer" : "SmallOffer"; }
    // Defined below OfferPresenter, because each needs the other: the presenter reads Id, and this
    // method names the presenter's type.
    ItemPresenterType PresenterType() const override;
};
struct OfferView final : TViewMono {
    Ref<Text> txtTitle;
    REFLECT(OfferView, txtTitle)
};
// Size makes two distinct presenter types and is also printed, so a title such as "300 3" tells
// which type has bound the cell.
template<int Size> struct OfferPresenter final : BaseUIItemPresenter<OfferView, std::shared_ptr<ShopLine>> {
    void BindData(const std::shared_ptr<ShopLine>& line) override {
        View->txtTitle->Value = Format("{0} {1}", Size, line->Id);
    }
};
ItemPresenterType ShopLine::PresenterType() const {
    return Id % 3 == 0 ? PresenterTypeOf<OfferPresenter<300>>() : PresenterTypeOf<OfferPresenter<100>>();
}
struct ShopListAdapter final : MultiplePrefabsListAdapter<ShopLine, OfferView> {};

} // namespace

TEST_F(ListsTest, ItemsOfDifferentKinds) {
    RegisterComponents<OfferView>();
    auto& list = MakeList<ShopListAdapter>();
    for (auto [name, height] : {std::pair("BigOffer", 300), std::pair("SmallOffer", 100)}) {
        Object& prefab = Object::Create(name, &list.Owner());
        prefab.Require<RectTransform>().SetSize({1000, static_cast<float>(height)});
        // The prefab lies below the list itself and serves as a pattern for cells, so it must not
        // show.
        prefab.SetActive(false);
        Object::Create("txtTitle", &prefab).Add<Text>();
        // The view is put together in code, so its reference is set by hand. The child with the
        // Text has to exist by then.
        prefab.Add<OfferView>().txtTitle = prefab.Find("txtTitle")->Get<Text>();
        list.itemPrefabs.push_back(prefab);
    }
    std::vector<std::shared_ptr<ShopLine>> lines;
    for (int id : Numbers(3000)) lines.push_back(std::make_shared<ShopLine>(id));
    list.InitItemAdapter(lines, project);
    Frame();
    // Of any three neighbours one is 300 high and two are 100, so cells of both kinds are needed
    // at these stops.
    for (int index : {0, 1000, 2999, 1}) {
        list.ScrollTo(index, 0.5f, 0.5f);
        for (ListCell* cell : list.VisibleCells()) {
            int size = cell->Index % 3 == 0 ? 300 : 100;
            EXPECT_EQ(cell->Get<OfferView>()->txtTitle->Value, Format("{0} {1}", size, cell->Index));
            EXPECT_EQ(cell->Root->Get<RectTransform>()->Height(), size);
        }
        // GetPresenters covers just the visible cells, while GetPresenterAtIndex below still finds
        // 2999 after the list has scrolled back to 1.
        EXPECT_EQ(list.GetPresenters().size(), list.VisibleCells().size());
    }
    EXPECT_LT(list.CellsMade(), 25);
    EXPECT_TRUE(list.GetPresenterAtIndex(2999)) << "it was in sight";
    EXPECT_FALSE(list.GetPresenterAtIndex(2000));
}

} // namespace Kit
