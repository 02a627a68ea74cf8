/*
 * Declares the models, views and presenters of a mail list and of a popup for one mail. The list
 * presenter gives each cell its own copy of the mail, two state flags and a callback, through
 * which a tap returns to the presenter. That opens the popup with another copy. Both presenters
 * refer to a MailBoxManager that they do not own and that must outlive them.
 */
#pragma once
// Mailbox: list of mails, and a single mail.
//
//     screens.OpenScreen<MailBoxScreenPresenter>(MailBoxScreenModel{}).Forget();

#include "Game/Rules/MailBoxModule/Manager/Mail.h"
#include "Game/Screens/ClaimReward/AssetCells.h"

namespace Game {

class MailBoxManager;

// ---- List cell

struct MailItemModel {
    // The field is named like its type, so the type needs its namespace here.
    Game::Mail Mail;
    // State at the time the list was built; a change shows up only through a rebuild of the list.
    bool IsRead = false, IsClaimed = false;
    std::function<void(const Game::Mail&)> OnSelected;
};
class MailItemView final : public TViewMono {
public:
    Ref<Button> SelectButton;
    Ref<Text> TitleText, ExpireText, StartAgoText;
    // Of the two images one is shown at a time. The badge also appears on read mails with
    // unclaimed attachments.
    Ref<Object> ReadImage, UnreadImage, UnreadBadge;
    REFLECT(MailItemView, SelectButton, TitleText, ExpireText, StartAgoText, ReadImage, UnreadImage, UnreadBadge)
};
class MailItemPresenter final : public BaseUIItemPresenter<MailItemView, MailItemModel> {
public:
    void BindData(const MailItemModel& model) override;
};
class MailListAdapter final : public BasicListAdapter<MailItemModel, MailItemView, MailItemPresenter> {};

// ---- List

struct MailBoxScreenModel {
    REFLECT(MailBoxScreenModel)
};
class MailBoxScreenView final : public BaseView {
public:
    Ref<Game::MailListAdapter> MailListAdapter;
    Ref<Button> QuickDelete, QuickClaim, CloseButton;
    Ref<Object> nobody; // shown when there are no mails
    REFLECT_DERIVED(MailBoxScreenView, BaseView, MailListAdapter, QuickDelete, QuickClaim, CloseButton, nobody)
};
class MailBoxScreenPresenter final : public BaseScreenPresenter<MailBoxScreenView, MailBoxScreenModel> {
public:
    explicit MailBoxScreenPresenter(MailBoxManager& mailBox) : mailBox(mailBox) {}
    void OnViewReady() override;
    Task<> BindData(const MailBoxScreenModel& model) override;

private:
    // Replaces all cells and sets the state of both quick buttons.
    void RefreshMailList();
    void Read(const Mail& mail);

    MailBoxManager& mailBox;
};

// ---- Single mail

struct MailDetailModel {
    // A copy, so title and content stay available when the inbox changes. Whether it is claimed or
    // can be deleted is asked of the manager by MessageId.
    Game::Mail Mail;
};
class MailDetailView final : public BaseView {
public:
    Ref<Text> TitleText, ContentText, ExpireText;
    Ref<Object> RewardLabelRect;
    Ref<ListAssetAdapter> AttachmentAdapter;
    // ClaimButton and DeleteButton replace each other.
    Ref<Button> ClaimButton, DeleteButton, CloseButton;
    REFLECT_DERIVED(MailDetailView, BaseView, TitleText, ContentText, ExpireText, RewardLabelRect, AttachmentAdapter,
                    ClaimButton, DeleteButton, CloseButton)
};
class MailDetailPresenter final : public BasePopupPresenter<MailDetailView, MailDetailModel> {
public:
    static constexpr PopupInfo Info{.Address = "MailDetailView", .IsEnableBlur = false};

    explicit MailDetailPresenter(MailBoxManager& mailBox) : mailBox(mailBox) {}
    void OnViewReady() override;
    Task<> BindData(const MailDetailModel& model) override;

private:
    void Refresh();
    // Closes the popup only after the deletion has finished.
    Task<> Delete();

    MailBoxManager& mailBox;
};

void InstallMailBoxScreens(Container& project);

} // namespace Game
