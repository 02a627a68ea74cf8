// Screens under fast hands: whatever is opened and closed while something else comes and goes, the one in front can be
// used.

#include "Kit/UIModule/Screens.h"

#include "Engine/Base/Random.h"
#include "Engine/UI/Button.h"

namespace Kit {

namespace {

class ShopView : public BaseView {
public:
    Ref<Text> txtTitle;
    Ref<Button> btnBuy, btnClose;
    REFLECT_DERIVED(ShopView, BaseView, txtTitle, btnBuy, btnClose)
};
struct ShopModel {
    std::string Title;
    REFLECT(ShopModel, Title)
};
std::string steps; // what happened to the shop

class ShopPresenter : public BaseScreenPresenter<ShopView, ShopModel> {
public:
    int Bought = 0;
    static inline double Wait = 0;
    static inline bool Fails = false;

    Task<> BindData(const ShopModel& model) override {
        steps += "binds ";
        if (Wait > 0) co_await Delay(Wait);
        if (Fails) throw Error("The shop is empty");
        View->txtTitle->Value = model.Title;
        subscriptions += View->btnBuy->OnClick.Subscribe([this] { ++Bought; });
        subscriptions += View->btnClose->OnClick.Subscribe([this] { CloseView(); });
    }
    void OnOverlap() override { steps += "covered "; }
    void Dispose() override { steps += "disposes "; }
};

TEST_F(ScreensTest, AScreenShowsItsModelAndCloses) {
    auto shop = Finish(screens->OpenScreen<ShopPresenter>(ShopModel{"Swords"}));
    EXPECT_EQ(shop->ScreenId(), "First/ShopView");
    EXPECT_EQ(Testing::TextOf("txtTitle"), "Swords");
    Testing::Press("btnBuy");
    Finish(screens->OpenScreen<ShopPresenter>(ShopModel{"Shields"}));
    Testing::Press("btnBuy");
    EXPECT_EQ(shop->Bought, 2);
    EXPECT_EQ(Testing::TextOf("txtTitle"), "Shields");
    Testing::Press("btnClose");
    EXPECT_EQ(shop->ScreenStatus(), ScreenStatus::Closed);
    EXPECT_EQ(screens->CurrentActiveScreen.Get(), nullptr);
    EXPECT_EQ(steps, "binds binds disposes ");
}

} // namespace

} // namespace Kit
