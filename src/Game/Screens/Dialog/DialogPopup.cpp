/*
 * Shows one line of dialogue and reports it as completed when the popup is closed. The close
 * button and the back key share one path, so the callback and the quest signal are handled in a
 * single place.
 */
#include "Game/Screens/Dialog/DialogPopup.h"

#include "Engine/UI/EventSystem.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

void DialogPopupPresenter::OnViewReady() {
    subscriptions += View->btnClose->OnClick.Subscribe([this] {
        // Without this check a second tap would run OnClose and count the dialog again.
        if (!IsOpened()) return; // ignore taps while closing
        CloseView();
        if (Model->OnClose) Model->OnClose();
        Signals().Fire(
            TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::CompleteDialog, {std::string()}, 1});
    });
}

Task<> DialogPopupPresenter::BindData(const DialogPopupModel& model) {
    Localize(View->txtDes, DefaultTable, model.Description);
    View->face->Owner().Parent()->SetActive(!model.Speaker.empty());
    // The speaker Nan, for example, gives the sprite Avatar/Nan|round.
    if (!model.Speaker.empty()) View->face->Sprite = Format("Avatar/{0}|round", model.Speaker);
    subscriptions += EventSystem::Current().BackPressed.Subscribe([this] { View->btnClose->Press(); });
    return {};
}

void InstallDialog(Container&) {
    RegisterComponents<DialogPopupView>();
    RegisterScreens<DialogPopupPresenter>();
}

} // namespace Game
