/*
 * Shows a popup with one localized text; closing it runs the model's callback and then fires a
 * quest signal for a completed dialog. A separate coroutine holds an input lock for a given time.
 */
#include "Game/UIFeatures/Dialog/DialogPopup.h"

#include "Engine/Async/Loop.h"
#include "Engine/UI/EventSystem.h"
#include "Game/Constants/StaticValue.h"
#include "Game/QuestModule/Signals.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

void DialogPopupPresenter::OnViewReady() {
    subscriptions += View->btnClose->OnClick.Subscribe([this] {
        if (!IsOpened()) return; // a second tap while it closes
        CloseView();
        if (Model->OnClose) Model->OnClose();
        Signals().Fire(
            TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::CompleteDialog, {std::string()}, 1});
    });
}

Task<> DialogPopupPresenter::BindData(const DialogPopupModel& model) {
    Localize(View->txtDes, DefaultTable, model.Description);
    return {};
}

Task<> BlockTouches(float seconds) {
    // Held in the coroutine's frame, so the lock lasts until the delay is over or the coroutine is
    // destroyed.
    Subscription lock = EventSystem::Current().Lock();
    co_await DelayReal(seconds);
}

void InstallDialog(Container&) {
    RegisterComponents<DialogPopupView>();
    RegisterScreens<DialogPopupPresenter>();
}

} // namespace Game
