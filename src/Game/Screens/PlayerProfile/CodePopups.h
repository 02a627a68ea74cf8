/*
 * Both popups run on one presenter template: cancel closes the popup, confirm hands the input
 * field to RefuseCode and then closes it too. The concrete views add no widgets to CodePopupView;
 * they exist as separate types.
 */
#pragma once
// Popups to enter a gift code or a friend's code. No valid codes exist yet, so every code is rejected.

#include "Engine/UI/InputField.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class ToastMessageService;

class CodePopupView : public BaseView {
public:
    Ref<Button> cancelBtn, confirmBtn;
    Ref<InputField> inputField;
    REFLECT_DERIVED(CodePopupView, BaseView, cancelBtn, confirmBtn, inputField)
};
class RedemCodePopupView final : public CodePopupView {
public:
    REFLECT_DERIVED(RedemCodePopupView, CodePopupView)
};
class InviteFriendPopupView final : public CodePopupView {
public:
    REFLECT_DERIVED(InviteFriendPopupView, CodePopupView)
};

void RefuseCode(ToastMessageService& toasts, InputField& input);

template<class TView> class CodePopupPresenter : public BasePopupPresenter<TView> {
public:
    // The address comes from the name of the view type, so renaming a view class also changes the
    // address under which its popup is looked up.
    static constexpr PopupInfo Info{.Address = TypeName<TView>(), .IsEnableBlur = false, .IsOverlay = true};
    explicit CodePopupPresenter(ToastMessageService& toasts) : toasts(toasts) {}
    void OnViewReady() override {
        // The base class depends on TView, so its members are found only through this->.
        this->View->cancelBtn->OnClick.Add([this] { this->CloseView(); });
        this->View->confirmBtn->OnClick.Add([this] { EnterCode(); });
    }
    // Nothing to load: the popup starts with an empty task.
    Task<> BindData() override { return {}; }

private:
    void EnterCode() {
        if (!this->IsOpened()) return; // ignore taps while closing
        RefuseCode(toasts, *this->View->inputField);
        this->CloseView();
    }

    ToastMessageService& toasts;
};
class RedemCodePopupPresenter final : public CodePopupPresenter<RedemCodePopupView> {
    using CodePopupPresenter::CodePopupPresenter;
};
class InviteFriendPopupPresenter final : public CodePopupPresenter<InviteFriendPopupView> {
    using CodePopupPresenter::CodePopupPresenter;
};

} // namespace Game
