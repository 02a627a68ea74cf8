/*
 * Joins a message model, a view with a label and a button, and the presenter that connects them:
 * it writes the message into the label and closes the view on a click.
 */
#pragma once
// Popup with one message and an OK button.
//
//     screens.OpenScreen<NoticePopupPresenter>(NoticePopupModel{"The bridge is broken."}).Forget();

#include "Engine/UI/Button.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

struct NoticePopupModel {
    std::string Message; // localised text
    REFLECT(NoticePopupModel, Message)
};

class NoticePopupView final : public BaseView {
public:
    Ref<Button> btnOk;
    Ref<Text> txtMss;
    REFLECT_DERIVED(NoticePopupView, BaseView, btnOk, txtMss)
};

class NoticePopupPresenter final : public BasePopupPresenter<NoticePopupView, NoticePopupModel> {
public:
    static constexpr PopupInfo Info{"NoticePopupView", false, false, false};
    void OnViewReady() override {
        // The handler captures `this`, so the presenter holds the subscription itself.
        subscriptions += View->btnOk->OnClick.Subscribe([this] { CloseView(); });
    }
    Task<> BindData(const NoticePopupModel& model) override {
        View->txtMss->Value = model.Message;
        // Nothing here has to be awaited.
        return {};
    }
};

} // namespace Game
