#pragma once
// Daily quests, and below them those of the battle pass. Daily quests are handed out over time; a refill can be bought.
//
//     screens.OpenScreen<DailyAndBattlePassScreenPresenter>().Forget();

#include "Game/Screens/DailyAndBattlePass/QuestCells.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class DailyAndBattlePassScreenView final : public BaseView {
public:
    Ref<Button> BtnClose, BtnDailyQuest, BtnBattlePass;
    Ref<Game::DailyQuestAndBattlePassAdapter> DailyQuestAndBattlePassAdapter;
    Ref<RectTransform> RectCheckHighlight;                                          // cells above it count as read
    Ref<Object> HighlightObj, DailyQuestHighlightParent, BattlePassHighlightParent; // the mark and its parents
    REFLECT_DERIVED(DailyAndBattlePassScreenView, BaseView, BtnClose, BtnDailyQuest, BtnBattlePass,
                    DailyQuestAndBattlePassAdapter, RectCheckHighlight, HighlightObj, DailyQuestHighlightParent,
                    BattlePassHighlightParent)
};

class DailyAndBattlePassScreenPresenter final : public BaseScreenPresenter<DailyAndBattlePassScreenView> {
public:
    DailyAndBattlePassScreenPresenter(QuestManager& quests, const BattlePassManager& passes)
        : quests(quests), passes(passes) {}
    void OnViewReady() override;
    Task<> BindData() override;

private:
    void InitDailyQuest();
    int SeasonIndex() const; // index of the battle pass header cell; -1 between two seasons
    void JumpTo(int index, Object& tab);
    void CheckToChangeHighlightButton();
    void SetHighlight(Object& parent);

    QuestManager& quests;
    const BattlePassManager& passes;
};

// Popup that sells more daily quests. The callback gets their number.
void OpenQuestRefill(ScreenManager& screens, std::function<void(int count)> onCompleted);

void InstallDailyAndBattlePass(Container& project);

} // namespace Game
