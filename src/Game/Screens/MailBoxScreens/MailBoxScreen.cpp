/*
 * Fills the mailbox list and the popup for a single mail with the state that MailBoxManager
 * reports. Both presenters subscribe to MailInboxUpdatedSignal and draw themselves anew from the
 * manager when it arrives, so they keep no read or claimed state to update by hand. A tap on a
 * list cell goes through the model's callback to Read, which marks the mail as read and opens the
 * popup with a copy of it.
 */
#include "Game/Screens/MailBoxScreens/MailBoxScreen.h"

#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/MailBoxModule/Manager/MailBoxManager.h"
#include "Game/Rules/Services/Signals.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

// Timestamps without a time zone are UTC.
void ShowExpiry(Text& text, const Mail& mail) {
    text.Owner().SetActive(mail.EndTime.has_value());
    if (!mail.EndTime) return;
    const DateTime end = mail.EndTime->ToLocal();
    Localize(&text, DefaultTable, Texts::MailExpireIn,
             Format("{0}.{1}.{2} {3:00}:{4:00}", end.Day(), end.Month(), end.Year(), end.Hour(), end.Minute()));
}

// Ages are cut to whole units: 90 minutes show as 1 hour, 47 hours as 1 day. A start in the future
// gives a negative age and falls into the first case, "now". Zero ticks mean that the mail has no
// start time, and the text is emptied.
void ShowAge(const Ref<Text>& text, DateTime start) {
    if (start.Ticks == 0) {
        SetLocalizedText(text, "");
        return;
    }
    // Both sides must be UTC before the subtraction, or the age would be off by the player's time
    // zone.
    const TimeSpan age = Clock::UtcNow() - (start.Kind == DateKind::Local ? start.ToUtc() : start);
    if (age < TimeSpan::Minutes(1)) return Localize(text, DefaultTable, Texts::MailStartNow);
    if (age < TimeSpan::Hours(1))
        return Localize(text, DefaultTable, Texts::MailStartMinutesAgo, static_cast<int>(age.TotalMinutes()));
    if (age < TimeSpan::Days(1))
        return Localize(text, DefaultTable, Texts::MailStartHoursAgo, static_cast<int>(age.TotalHours()));
    Localize(text, DefaultTable, Texts::MailStartDaysAgo, static_cast<int>(age.TotalDays()));
}

} // namespace

// ---- List cell

void MailItemPresenter::BindData(const MailItemModel& model) {
    if (model.IsRead)
        SetLocalizedText(View->TitleText, model.Mail.Title);
    else
        Localize(View->TitleText, DefaultTable, Texts::MailUnreadTitleFormat, model.Mail.Title);
    ShowExpiry(*View->ExpireText, model.Mail);
    ShowAge(View->StartAgoText, model.Mail.StartTime);
    View->ReadImage->SetActive(model.IsRead);
    View->UnreadImage->SetActive(!model.IsRead);
    // A read mail keeps its badge as long as it has attachments to claim.
    View->UnreadBadge->SetActive(!model.IsRead || (!model.Mail.Attachments.empty() && !model.IsClaimed));
    // Captures a copy of the model, so the handler does not depend on the lifetime of the
    // parameter.
    subscriptions += View->SelectButton->OnClick.Subscribe([model] { model.OnSelected(model.Mail); });
}

// ---- List

void MailBoxScreenPresenter::OnViewReady() {
    subscriptions += View->QuickClaim->OnClick.Subscribe([this] { mailBox.ClaimAllMails().Forget(); });
    subscriptions += View->QuickDelete->OnClick.Subscribe([this] { mailBox.DeleteAllReadMails().Forget(); });
}

Task<> MailBoxScreenPresenter::BindData(const MailBoxScreenModel&) {
    subscriptions += Signals().Subscribe<MailInboxUpdatedSignal>([this] { RefreshMailList(); });
    RefreshMailList();
    // Comes after the subscription, so an update signalled from here on reaches RefreshMailList.
    mailBox.RefreshMailBoxIfDue();
    return {};
}

void MailBoxScreenPresenter::RefreshMailList() {
    std::vector<MailItemModel> letters;
    for (const Mail* mail : mailBox.GetMails())
        letters.push_back({*mail, mailBox.IsRead(mail->MessageId), mailBox.IsClaimed(mail->MessageId),
                           [this](const Mail& chosen) { Read(chosen); }});
    // Unread mails first, then by expiry: latest first; mails without expiry are last.
    std::ranges::stable_sort(letters, {}, [](const MailItemModel& letter) {
        // False sorts before true, and negated ticks put the later expiry first: ends at 500 and
        // 900 and no end give -500, -900 and 1, so the order is 900, 500, none. Equal keys stay in
        // the manager's order.
        return std::pair(letter.IsRead, letter.Mail.EndTime ? -letter.Mail.EndTime->Ticks : 1);
    });
    View->nobody->SetActive(letters.empty());
    View->MailListAdapter->InitItemAdapter(std::move(letters));
    View->QuickClaim->Interactable = mailBox.HasClaimableMails();
    View->QuickDelete->Interactable = mailBox.HasReadMailsToDelete();
}

void MailBoxScreenPresenter::Read(const Mail& mail) {
    // Not awaited: the popup opens without waiting for the mail to be marked as read.
    if (!mailBox.IsRead(mail.MessageId)) mailBox.UpdateMail(mail.MessageId, true).Forget();
    Screens().OpenScreen<MailDetailPresenter>(MailDetailModel{mail}).Forget();
}

// ---- Single mail

void MailDetailPresenter::OnViewReady() {
    subscriptions += View->ClaimButton->OnClick.Subscribe([this] {
        mailBox.ClaimMail(Model->Mail.MessageId).Forget();
        Refresh(); // the mail may have expired
    });
    subscriptions += View->DeleteButton->OnClick.Subscribe([this] { Delete().Forget(); });
}

Task<> MailDetailPresenter::BindData(const MailDetailModel& model) {
    SetLocalizedText(View->TitleText, model.Mail.Title);
    SetLocalizedText(View->ContentText, model.Mail.Content);
    ShowExpiry(*View->ExpireText, model.Mail);
    subscriptions += Signals().Subscribe<MailInboxUpdatedSignal>([this] { Refresh(); });
    Refresh();
    return {};
}

// Exactly one of the two buttons is visible. Claim needs attachments that are unclaimed and a mail
// that is still visible; in all other cases Delete takes its place, but it reacts only if the
// manager allows the deletion.
void MailDetailPresenter::Refresh() {
    const Mail& mail = Model->Mail;
    const bool isClaimed = mailBox.IsClaimed(mail.MessageId), hasPresents = mailBox.HasAttachment(mail);
    const bool canClaim = hasPresents && !isClaimed && mailBox.IsVisible(mail.MessageId);
    View->ClaimButton->Owner().SetActive(canClaim);
    View->DeleteButton->Owner().SetActive(!canClaim);
    View->DeleteButton->Interactable = mailBox.CanDeleteMail(mail.MessageId);
    View->RewardLabelRect->SetActive(hasPresents);
    View->AttachmentAdapter->Owner().SetActive(hasPresents);
    AssetList presents;
    for (const auto& present : mailBox.GetAttachmentAssets(mail))
        presents.push_back(std::make_shared<ClaimedAsset>(*present, isClaimed));
    View->AttachmentAdapter->InitItemAdapter(std::move(presents));
}

Task<> MailDetailPresenter::Delete() {
    // Blocks further taps before the wait begins.
    View->DeleteButton->Interactable = false;
    // Keeps the presenter alive until the coroutine ends, even if the popup is released during the
    // wait.
    auto self = shared_from_this();
    co_await mailBox.DeleteMail(Model->Mail.MessageId);
    // The player may have closed the popup during the wait.
    if (IsOpened()) CloseView();
}

void InstallMailBoxScreens(Container&) {
    RegisterComponents<MailBoxScreenView, MailDetailView, MailItemView, MailListAdapter>();
    RegisterScreens<MailBoxScreenPresenter, MailDetailPresenter>();
}

} // namespace Game
