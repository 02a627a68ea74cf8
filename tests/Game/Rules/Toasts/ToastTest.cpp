// Toasts above the screens of a scene.

#include "Game/Rules/Toasts/ToastMessageService.h"

#include "Engine/Animation/Tween.h"
#include "Engine/Base/Log.h"
#include "Engine/UI/RectTransform.h"
#include "Engine/UI/Register.h"
#include "Kit/Localization/LocalizationService.h"
#include "Kit/UIModule/ScreenFlow.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/ObjectPoolManager.h"

#include <gtest/gtest.h>

namespace Game {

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
    const int errors = Log::ErrorCount();
    toasts.ShowText("toast_mes_power_up", 12, 2);
    EXPECT_EQ(Log::ErrorCount(), errors + 1) << "there is no place for it yet";

    screens.CurrentOverlayRoot = Ref(&layer);
    toasts.ShowText("toast_mes_power_up", 12, 2);
    toasts.ShowText("toast_mes_power_up", 15, 3);
    auto shown = [&] {
        std::vector<TextOnlyToastView*> found;
        for (Object* child : layer.Children()) {
            if (child->IsActive()) found.push_back(child->Get<TextOnlyToastView>());
        }
        return found;
    };
    ASSERT_EQ(shown().size(), 2u);
    EXPECT_EQ(shown().back()->text->text->Value, "Power 15 (+3)") << "the newest is on top";
    EXPECT_EQ(shown()[0]->ItemRectTransform->AnchoredPosition.y, 200);
    Tweens::Update(1, 1);
    EXPECT_GT(shown()[0]->ItemRectTransform->AnchoredPosition.y, 250);

    toasts.Show("toast_mes_coming_soon", ToastType::Dialogue);
    toasts.Show("toast_mes_coming_soon", ToastType::Dialogue);
    EXPECT_EQ(shown().size(), 3u);
    Tweens::Update(1.1f, 1.1f);
    EXPECT_EQ(shown().size(), 1u);
    Tweens::Update(2, 2);
    EXPECT_TRUE(shown().empty());
}

} // namespace Game
