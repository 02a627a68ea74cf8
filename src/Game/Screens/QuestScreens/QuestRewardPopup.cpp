/*
 * Fills the quest popup: one card for the main quest still in progress and a list of cards for
 * completed main quests. Both kinds of card go through the same item presenter, and a flag in the
 * model decides whether a card may offer a claim. A claim goes to the quest manager and then calls
 * back into the popup, which refreshes the visible list cells and the current card.
 */
#include "Game/Screens/QuestScreens/QuestRewardPopup.h"

#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Screens/QuestScreens/NewQuestPopup.h"
#include "Game/Screens/Widgets/Widgets.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

void QuestRewardItemPresenter::BindData(const QuestRewardItemModel& model) {
    const QuestLog* quest = model.QuestLog.get();
    View->imgIcon->Owner().SetActive(quest != nullptr);
    View->txtProgress->Owner().SetActive(quest != nullptr);
    // The current-quest card is built with the flag false, so it never shows this button.
    View->btnClaim->Owner().SetActive(quest && quest->QuestStatus == QuestStatus::Completed &&
                                      model.CanActiveButtonClaim);
    if (!quest) return Localize(View->txtDes, DefaultTable, Texts::QuestNoQuest);

    // The handler holds its own copy of the model, so quest and callback stay alive with the
    // subscription.
    subscriptions += View->btnClaim->OnClick.Subscribe([this, model] {
        quests.CheckShowPopupCallAllRewardOfTaskAndQuest(model.QuestLog);
        if (model.OnClaimed) model.OnClaimed();
    });
    if (!quest->BaseQuestRecord->QuestIcon.empty()) View->imgIcon->Sprite = quest->BaseQuestRecord->QuestIcon;
    // Needs at least one task. With three tasks, the third supplies both text and progress.
    const TaskLog& last = quest->TaskProgress.back();
    Localize(View->txtDes, DefaultTable, last.TaskRecord->Description);
    View->txtProgress->Value = last.ShownShare().Text();
}

void QuestRewardPopupPresenter::OnViewReady() { current.SetView(*View->currentMainQuest); }

Task<> QuestRewardPopupPresenter::BindData() {
    std::vector<QuestRewardItemModel> done;
    for (const QuestManager::Quest& quest : quests.GetAllQuestsType(QuestProviderType::Main)) {
        if (quest->QuestStatus == QuestStatus::Completed) done.push_back({quest, true, [this] { RefreshView(); }});
    }
    View->questListRewardAdapter->InitItemAdapter(std::move(done));
    current.Show({quests.GetCurrentMainQuestNotFinish(), false});
    return {};
}

void QuestRewardPopupPresenter::RefreshView() {
    // The list keeps the items collected in BindData; only the current quest is looked up again.
    View->questListRewardAdapter->ForceUpdateFullVisibleItems();
    current.Show({quests.GetCurrentMainQuestNotFinish(), false});
}

void InstallQuestSounds(Container& project);

void InstallQuestScreens(Container& project) {
    RegisterWidgets();
    RegisterComponents<QuestRewardItemView, QuestListRewardAdapter, QuestRewardPopupView>();
    RegisterScreens<QuestRewardPopupPresenter>();
    InstallNewQuestPopup(project);
    InstallQuestSounds(project);
}

} // namespace Game
