/*
 * Fills a message box from its model and turns button presses into closing plus an action. OK goes
 * through this class's CloseView, so CloseAction runs before OkAction; Cancel calls the base
 * method directly and thereby skips CloseAction. A blocking box refuses both ways of closing until
 * CompleteAndClose lifts the lock for a moment.
 */
#include "Kit/UIModule/NotificationPopup.h"

#include "Kit/Localization/TextLocalizer.h"
#include "Kit/SoundManager/AudioManager.h"

namespace Kit {

namespace {

void Run(const std::function<void()>& action) {
    if (action) action();
}

bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

void SetLabel(Button* button, std::string_view wanted, std::optional<std::string>& otherwise) {
    if (!button) return;
    Text* label = button->Label();
    if (!label) return;
    auto* text = label->Owner().Get<TextLocalizer>(); // templates may use labels without a localiser
    // Remembered once, before the first overwrite: if one model sets "Buy" and the next leaves the
    // text blank, the button gets its first text back. With a localiser the entry is kept instead
    // of the text.
    if (!otherwise) otherwise = text ? text->Entry : label->Value;
    if (text)
        IsBlank(wanted) ? text->SetEntry(*otherwise) : text->SetText(wanted);
    else
        label->Value = IsBlank(wanted) ? std::string_view(*otherwise) : wanted;
}

} // namespace

Task<> NotificationPopupPresenter::BindData(const NotificationPopupModel& model) {
    for (Button* button : {View->BtnOk.Get(), View->BtnOkNotice.Get()}) {
        if (button) subscriptions += button->OnClick.Subscribe([this] { Confirm(); });
    }
    if (View->BtnCancel) subscriptions += View->BtnCancel->OnClick.Subscribe([this] { Cancel(); });

    View->TxtTitle->Value = model.Title;
    View->TxtContent->Value = model.Content;
    SetLabel(View->BtnOk, model.OkButtonText, defaultOk);
    SetLabel(View->BtnOkNotice, model.OkButtonText, defaultOkNotice);
    SetLabel(View->BtnCancel, model.CancelButtonText, defaultCancel);
    // A blocking box matches neither type, so both button groups are switched off.
    if (View->NoticeObj) View->NoticeObj->SetActive(model.Type == NotificationType::Option);
    if (View->CloseObj) View->CloseObj->SetActive(model.Type == NotificationType::Close);
    return {};
}

// Copies the actions before running them: they may open the next message, which replaces the model.
void NotificationPopupPresenter::Confirm() {
    if (IsBlocking()) return;
    PlayClick();
    auto action = Model->OkAction;
    CloseView();
    Run(action);
}

void NotificationPopupPresenter::Cancel() {
    if (IsBlocking()) return;
    PlayClick();
    auto action = Model->CancelAction;
    BasePopupPresenter::CloseView();
    Run(action);
}

void NotificationPopupPresenter::PlayClick() const {
    if (audio) audio->PlaySound("button_click");
}

void NotificationPopupPresenter::CloseView() {
    if (IsBlocking() && !allowBlockingClose) return;
    auto action = Model ? Model->CloseAction : nullptr;
    BasePopupPresenter::CloseView();
    Run(action);
}

Task<> NotificationPopupPresenter::CloseViewAsync() {
    if (IsBlocking() && !allowBlockingClose) return {};
    return BasePopupPresenter::CloseViewAsync();
}

Task<> NotificationPopupPresenter::CompleteAndClose() {
    if (!IsBlocking()) co_return;
    // Keeps the presenter alive while the coroutine waits for the closing.
    auto self = shared_from_this();
    // Copied now, because the model may be another one after the wait.
    auto action = Model->CloseAction;
    allowBlockingClose = true;
    Task<> closing = CloseViewAsync(); // already past the lock when the call returns
    allowBlockingClose = false;
    co_await closing;
    Run(action);
}

} // namespace Kit
