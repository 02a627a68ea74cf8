// Toasts above the screens of a scene.

#include "Game/Rules/Toasts/ToastMessageService.h"

#include "Engine/Animation/Tween.h"
#include "Engine/Base/Log.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/RectTransform.h"
#include "Engine/UI/Register.h"
#include "Kit/Localization/LocalizationService.h"
#include "Kit/UIModule/ScreenFlow.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/ObjectPoolManager.h"
#include "Support/Screens.h"

namespace Game {

namespace {
// The smallest screen that can be opened: an empty view, and a presenter whose BindData returns a
// default task.
struct HudView final : BaseView {};
struct HudPresenter final : BaseScreenPresenter<HudView> {
    Task<> BindData() override { return {}; }
};
} // namespace

TEST(Toasts, RiseOverEachOtherAndCallsReplaceOneAnother) {
    RegisterInterface();
    Container services;
    InstallScreenFlow(services);
    InstallLocalization(services);
    auto& screens = services.Resolve<ScreenManager>();
    RegisterComponents<TextOnlyToastView>();
    Object& layer = Object::Create("overlay");
    layer.Add<RectTransform>();
    ToastMessageService toasts(screens, ObjectPoolManager::Instance());
    // The counter may already hold errors from earlier tests, so only its growth is compared.
    const int errors = Log::ErrorCount();
    toasts.ShowText("toast_mes_power_up", 12, 2);
    EXPECT_EQ(Log::ErrorCount(), errors + 1) << "there is no place for it yet";

    screens.CurrentOverlayRoot = Ref(&layer);
    toasts.ShowText("toast_mes_power_up", 12, 2);
    toasts.ShowText("toast_mes_power_up", 15, 3);
    // Lists the visible toasts in the order of the layer's children, so front is the oldest and
    // back the newest. Inactive children are skipped, because a toast that has ended must not
    // count.
    auto shown = [&] {
        std::vector<TextOnlyToastView*> found;
        for (Object* child : layer.Children()) {
            if (child->IsActive()) found.push_back(child->Get<TextOnlyToastView>());
        }
        return found;
    };
    ASSERT_EQ(shown().size(), 2u);
    EXPECT_EQ(shown().back()->text->text->Value, "Power 15 (+3)") << "the newest is on top";
    // The older toast still stands at its starting height of 200. One second later it must have
    // passed 250.
    EXPECT_EQ(shown()[0]->ItemRectTransform->AnchoredPosition.y, 200);
    Tweens::Update(1, 1);
    EXPECT_GT(shown()[0]->ItemRectTransform->AnchoredPosition.y, 250);

    // Two calls of type Dialogue leave one toast, since the second replaces the first. With the
    // two text toasts, which do not replace each other, that makes three.
    toasts.Show("toast_mes_coming_soon", ToastType::Dialogue);
    toasts.Show("toast_mes_coming_soon", ToastType::Dialogue);
    EXPECT_EQ(shown().size(), 3u);
    // The text toasts have now lived 2.1 seconds and are gone, while the dialogue toast, at 1.1
    // seconds, remains. The last step brings it to 3.1 seconds and ends it as well.
    Tweens::Update(1.1f, 1.1f);
    EXPECT_EQ(shown().size(), 1u);
    Tweens::Update(2, 2);
    EXPECT_TRUE(shown().empty());
}

// On a tall phone they are as far from the upper edge, where the controls are, and never over a tutorial's dialogue.
TEST_F(ScreensTest, ToastsLeaveTheControlsFree) {
    InstallToasts(project);
    RegisterComponents<HudView>();
    Open<HudPresenter>();
    auto& toasts = project.Resolve<ToastMessageService>();
    // Shows a new toast on each call and measures that one, which is the last child of the
    // overlay. The position counts from the middle, so it is taken from half the height: on a
    // layer 1920 high, a toast at 200 is 760 below the upper edge.
    auto distance = [&] {
        toasts.ShowText("toast_mes_coming_soon");
        const Object& toast = *screens->CurrentOverlayRoot->Children().back();
        const float fromMiddle = toast.Get<TextOnlyToastView>()->ItemRectTransform->AnchoredPosition.y;
        return screens->CurrentOverlayRoot->Get<RectTransform>()->Height() / 2 - fromMiddle;
    };
    const float usual = distance();
    Interface::SetScreen({1080, 2400});
    // The new screen size has to pass through a frame before the layout is measured.
    Frame();
    // An equal distance means that the position follows the height: a layer that is 480 higher
    // needs a toast 240 further from the middle.
    EXPECT_EQ(distance(), usual);
    // An object of this name under the overlay is enough to move later toasts down; it needs no
    // components.
    Object::Create("TutorialDialogueUI", screens->CurrentOverlayRoot);
    EXPECT_GT(distance(), 1200);
    // The screen size outlives this test, so it is put back for those that follow.
    Interface::SetScreen({1080, 1920});
}

} // namespace Game
