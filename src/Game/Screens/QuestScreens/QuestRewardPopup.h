/*
 * Declares the popup, its list and the card that both the list and the fixed slot use. The popup
 * presenter builds item models from the quest manager and hands them to the adapter, whose cells
 * each get an item presenter. The card for the current quest sits outside the list, so the popup
 * holds a presenter for it directly.
 */
#pragma once
// Quest log popup: the current main quest, and completed main quests with unclaimed rewards.

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Kit/UIModule/Lists/ListAdapter.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

struct QuestRewardItemModel {
    std::shared_ptr<Game::QuestLog> QuestLog; // null: "no quest"
    // A further condition only: the quest must also be completed before the button appears.
    bool CanActiveButtonClaim = true;
    // Runs after the claim call; may be empty.
    std::function<void()> OnClaimed;
};
class QuestRewardItemView final : public TViewMono {
public:
    Ref<Image> imgIcon;
    Ref<Text> txtDes, txtProgress;
    Ref<Button> btnClaim;
    REFLECT(QuestRewardItemView, imgIcon, txtDes, txtProgress, btnClaim)
};
class QuestRewardItemPresenter final : public BaseUIItemPresenter<QuestRewardItemView, QuestRewardItemModel> {
public:
    explicit QuestRewardItemPresenter(QuestManager& quests) : quests(quests) {}
    void BindData(const QuestRewardItemModel& model) override;

private:
    QuestManager& quests;
};
class QuestListRewardAdapter final
    : public BasicListAdapter<QuestRewardItemModel, QuestRewardItemView, QuestRewardItemPresenter> {};

class QuestRewardPopupView final : public BaseView {
public:
    Ref<QuestListRewardAdapter> questListRewardAdapter;
    Ref<Button> btnClose;
    Ref<QuestRewardItemView> currentMainQuest;
    REFLECT_DERIVED(QuestRewardPopupView, BaseView, questListRewardAdapter, btnClose, currentMainQuest)
};
class QuestRewardPopupPresenter final : public BasePopupPresenter<QuestRewardPopupView> {
public:
    static constexpr PopupInfo Info{.Address = "QuestRewardPopupView", .IsEnableBlur = false};

    explicit QuestRewardPopupPresenter(QuestManager& quests) : quests(quests), current(quests) {}
    void OnViewReady() override;
    Task<> BindData() override;

private:
    void RefreshView();

    QuestManager& quests;
    // Gets its view in OnViewReady, which therefore has to come before the first Show.
    QuestRewardItemPresenter current;
};

void InstallQuestScreens(Container& project);

} // namespace Game
