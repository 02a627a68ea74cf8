/*
 * Answers a tap on a ComingSoonButton with a toast, and registers the shared widgets as components
 * and the notice popup as a screen.
 */
#include "Game/UIFeatures/CommonUIs/Widgets/Widgets.h"

#include "Game/Constants/LocalizeKeys.h"
#include "Game/UIFeatures/CommonUIs/Widgets/ComingSoonButton.h"
#include "Game/UIFeatures/CommonUIs/Widgets/CurvedText.h"
#include "Game/UIFeatures/CommonUIs/Widgets/NoticePopup.h"
#include "Game/UIFeatures/CommonUIs/Widgets/PaggingController.h"
#include "Game/UIFeatures/CommonUIs/Widgets/Tabs.h"
#include "Game/UIFeatures/CommonUIs/Widgets/ToggleSwitch.h"
#include "Game/UIFeatures/Toasts/ToastMessageService.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

void ComingSoonButton::OnPointerClick(PointerEvent&) {
    // The toast service is looked up at each click in the container current at that time, so the
    // button keeps no reference to it.
    InjectionUtils::GetCurrentContainer().Resolve<ToastMessageService>().ShowText(
        StaticValue::Localize::ToastMesComingSoon);
}

void RegisterWidgets() {
    RegisterComponents<ComingSoonButton, CurvedText, NoticePopupView, PaggingController, Tab, TabGroup, TabTransition,
                       ToggleSwitch>();
    RegisterScreens<NoticePopupPresenter>();
}

} // namespace Game
