/*
 * Registers the widgets of this folder with the engine and answers the click on the coming-soon
 * button.
 */
#include "Game/Screens/Widgets/Widgets.h"

#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Screens/Widgets/Behaviours.h"
#include "Game/Screens/Widgets/ComingSoonButton.h"
#include "Game/Screens/Widgets/CurvedText.h"
#include "Game/Screens/Widgets/LoadingOverlay.h"
#include "Game/Screens/Widgets/NoticePopup.h"
#include "Game/Screens/Widgets/PaggingController.h"
#include "Game/Screens/Widgets/RenderExistingMesh.h"
#include "Game/Screens/Widgets/Tabs.h"
#include "Game/Screens/Widgets/ToggleSwitch.h"
#include "Game/Screens/Widgets/WhenEmpty.h"

namespace Game {

void ComingSoonButton::OnPointerClick(PointerEvent&) {
    // Without a toast service the click does nothing.
    if (toasts) toasts->ShowText(Texts::ToastMesComingSoon);
}

void RegisterWidgets() {
    // The notice popup needs both calls: its view is registered here among the components, its
    // presenter below among the screens. A new widget of this folder has to be added to this list,
    // and its header included above.
    RegisterComponents<ArrowAnimation, ComingSoonButton, CurvedText, GameAssetInstantiator, MaterialReplacement,
                       MonoLifecycleEvent, NoticePopupView, PaggingController, RenderExistingMesh, SetViewSiblingOrder,
                       SwapTileTool, Tab, TabGroup, TabTransition, ToggleSwitch, UILoadingOverlayView, UILoadingSpinner,
                       UpDownAnimation, WhenEmpty, WorkerVisual>();
    RegisterScreens<NoticePopupPresenter>();
}

} // namespace Game
