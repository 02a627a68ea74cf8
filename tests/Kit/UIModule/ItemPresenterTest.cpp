// Presenters of cells, tabs and icons: creating a view, changing it, ending its bindings.

#include "Kit/UIModule/ItemPresenter.h"

#include "Engine/UI/Button.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/Scenes.h"

namespace Kit {

namespace {

// Follows one item presenter as it creates a view, moves to another and outlives a destroyed one.
// Each press of the buy button records the price held at that moment, so the list of payments
// shows which view is still connected.
struct PriceItemView final : BaseUIItemView {
    Ref<Text> txtPrice;
    Ref<Button> btnBuy;
    REFLECT(PriceItemView, txtPrice, btnBuy)
};
struct PriceItemPresenter final : BaseUIItemPresenter<PriceItemView, int, std::string> {
    int Price = 0;
    std::vector<int> Paid;

    void OnViewReady() override {
        subscriptions += View->btnBuy->OnClick.Subscribe([this] { Paid.push_back(Price); });
    }
    void BindData(const int& price, const std::string& currency) override {
        // Kept for the click handler, which is subscribed once per view and reads the price only
        // when pressed.
        Price = price;
        View->txtPrice->Value = Format("{0} {1}", price, currency);
    }
};

TEST_F(ScenesTest, AnItemPresenterMovesFromViewToView) {
    PriceItemPresenter item;
    item.SetActiveView(false); // there is none yet
    item.SetView(screens->CurrentRootScreen);
    Ref<PriceItemView> first = item.View;
    item.SetView(screens->CurrentRootScreen); // it has one
    EXPECT_EQ(item.View, first);
    item.Show(5, "gold");
    // Showing again replaces the values without subscribing again, so the press below pays 7 once.
    item.Show(7, "gems");
    EXPECT_EQ(first->txtPrice->Value, "7 gems");
    first->btnBuy->Press();

    auto& second = Instantiate<PriceItemView>(item.PrefabPath, screens->CurrentRootScreen);
    // Moving to another view ends the subscriptions on the old one, so only the second button pays
    // 9.
    item.SetView(second);
    item.Show(9, "gems");
    first->btnBuy->Press(); // belongs to somebody else now
    second.btnBuy->Press();
    EXPECT_EQ(item.Paid, (std::vector{7, 9}));

    int hidden = 0;
    auto hearing = second.OnDisabled.Subscribe([&] { ++hidden; });
    item.SetActiveView(false);
    EXPECT_EQ(hidden, 1);
    second.Owner().DestroyNow();
    // The old view is destroyed, so a new one is created and connected. Its press is the third
    // payment, even without another Show.
    item.SetView(screens->CurrentRootScreen);
    item.View->btnBuy->Press();
    EXPECT_EQ(item.Paid.size(), 3u);
}

} // namespace

} // namespace Kit
