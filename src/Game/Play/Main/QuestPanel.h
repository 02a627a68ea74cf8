/*
 * Splits the tracker in two: one presenter draws a single task, the other picks the quest and
 * carries out the taps. They meet in QuestItemModel, which brings the quest down and the callbacks
 * back up, so the drawing half needs neither the quest manager nor the reward service.
 */
#pragma once
// Quest tracker of the main screen: current task of the main quest, or its unclaimed reward.

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/World/WorldMap/WorldMap.h"
#include "Kit/UIModule/ItemPresenter.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class IRewardService;

struct QuestItemModel {
    std::shared_ptr<Game::QuestLog> QuestLog; // null: no quest is left
    std::function<void()> OnClaimReward;
    std::function<void(const TaskLog&)> OnGotoQuest;
};
class QuestItemView final : public TViewMono {
public:
    // The item's presenter handles the first two buttons; btnQuestLog is connected by the tracker,
    // which can open screens.
    Ref<Button> btnClaimReward, btnGotoQuest, btnQuestLog;
    Ref<Image> imgTarget, imgProgress, imgReward;
    Ref<Text> txtDescription, txtProgress;
    Ref<Object> uiEffect;
    REFLECT(QuestItemView, btnClaimReward, btnGotoQuest, btnQuestLog, imgTarget, imgProgress, imgReward, txtDescription,
            txtProgress, uiEffect)
};
class QuestItemPresenter final : public BaseUIItemPresenter<QuestItemView, QuestItemModel> {
public:
    explicit QuestItemPresenter(const MiscParam& params) : params(params) {}
    void BindData(const QuestItemModel& model) override;

private:
    void OnViewReady() override;

    const MiscParam& params;
    // Taken from the last model bound. onGotoQuest needs no argument because its task is already
    // captured.
    std::function<void()> onClaimReward, onGotoQuest;
};

class QuestManagerItemView final : public TViewMono {
public:
    Ref<QuestItemView> questItemView;
    REFLECT(QuestManagerItemView, questItemView)
};
class QuestManagerItemPresenter final : public BaseUIItemPresenter<QuestManagerItemView> {
public:
    QuestManagerItemPresenter(QuestManager& quests, IRewardService& rewards, ScreenManager& screens, SignalBus& signals,
                              WorldMapRuntimeManager& tracking, const MiscParam& params)
        : quests(quests), rewards(rewards), screens(screens), signals(signals), tracking(tracking), item(params) {}
    void BindData() override;

private:
    void OnViewReady() override;
    void ShowCurrentQuest();
    void ClaimReward(const QuestManager::Quest& quest);
    void GotoQuest(const TaskLog& task); // follows the task's deep link
    void StopFollowing();                // removes the arrow to the task's target

    QuestManager& quests;
    IRewardService& rewards;
    ScreenManager& screens;
    SignalBus& signals;
    WorldMapRuntimeManager& tracking;
    // Id of the task whose deep link was opened last; empty while none is followed.
    std::string followedTask;
    // Held by value, so it lives as long as the tracker. It gets its view in OnViewReady, which
    // must precede ShowCurrentQuest.
    QuestItemPresenter item;
};

} // namespace Game
