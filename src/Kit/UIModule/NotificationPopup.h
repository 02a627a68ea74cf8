#pragma once
// Message box for all features:
//
//     NotificationPopupModel model{"Save conflict", "Which one do you want to keep?", NotificationType::Option};
//     model.OkAction = [this] { KeepMine(); };
//     screens.OpenScreen<NotificationPopupPresenter>(model).Forget();
//
// A blocking message box has no buttons and stays until its owner closes it:
//
//     auto box = co_await screens.OpenScreen<NotificationPopupPresenter>(model);
//     co_await PrepareSeason();
//     co_await box->CompleteAndClose();

#include "Engine/UI/Button.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Kit {

class AudioManager;

enum class NotificationType { Close, Option, Blocking }; // one button, two, none
REFLECT_ENUM(NotificationType, Close, Option, Blocking)

struct NotificationPopupModel {
    std::string Title, Content;
    NotificationType Type = NotificationType::Close;
    std::string OkButtonText{}, CancelButtonText{}; // empty: the texts of the view's file
    std::function<void()> OkAction{}, CancelAction{};
    std::function<void()> CloseAction{}; // called however it closes, except by the cancel button
    bool MustChoose = false;             // the phone's Back button doesn't count as Cancel
};

class NotificationPopupUIView : public BaseView {
public:
    Ref<Text> TxtTitle, TxtContent;
    Ref<Button> BtnOk, BtnOkNotice, BtnCancel;
    Ref<Object> NoticeObj, CloseObj; // buttons of a question; button of a message
    REFLECT_DERIVED(NotificationPopupUIView, BaseView, TxtTitle, TxtContent, BtnOk, BtnOkNotice, BtnCancel, NoticeObj,
                    CloseObj)
};

class NotificationPopupPresenter final : public BasePopupPresenter<NotificationPopupUIView, NotificationPopupModel> {
public:
    static constexpr PopupInfo Info{
        .Address = "UIPopupNotice", .IsEnableBlur = false, .IsCloseWhenTapOutside = false, .IsOverlay = true};

    explicit NotificationPopupPresenter(AudioManager* audio) : audio(audio) {}

    bool IsBlocking() const { return Model && Model->Type == NotificationType::Blocking; }
    bool ClosePanel() override { return IsBlocking() || (Model && Model->MustChoose); } // ignores Back
    // The only way to close a blocking message box; does nothing for the others.
    Task<> CompleteAndClose();

    Task<> BindData(const NotificationPopupModel& model) override;
    void CloseView() override;
    Task<> CloseViewAsync() override;

private:
    void Confirm();
    void Cancel();

    void PlayClick() const;

    AudioManager* audio; // null in programs without sound
    std::optional<std::string> defaultOk, defaultOkNotice, defaultCancel;
    bool allowBlockingClose = false;
};

} // namespace Kit
