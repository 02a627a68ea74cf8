#pragma once
// Errands: what today asks for, and below it, while a season runs, what the season asks for. New ones come as time goes
// by; who cannot wait buys some.
//
//     screens.OpenScreen<DailyAndBattlePassScreenPresenter>().Forget();

#include "Game/Screens/DailyAndBattlePass/QuestCells.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class DailyAndBattlePassScreenView final : public BaseView {
public:
    Ref<Button> BtnClose, BtnDailyQuest, BtnBattlePass;
    Ref<Game::DailyQuestAndBattlePassAdapter> DailyQuestAndBattlePassAdapter;
    Ref<RectTransform> RectCheckHighlight;                                          // what begins above it is read now
    Ref<Object> HighlightObj, DailyQuestHighlightParent, BattlePassHighlightParent; // the mark, and where it lies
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
    int SeasonIndex() const; // of its first cell; -1 between two seasons
    void JumpTo(int index, Object& tab);
    void CheckToChangeHighlightButton();
    void SetHighlight(Object& parent);

    QuestManager& quests;
    const BattlePassManager& passes;
};

// Sells more of them, and tells how many were bought.
void OpenQuestRefill(ScreenManager& screens, std::function<void(int count)> onCompleted);

void InstallDailyAndBattlePass(Container& project);

} // namespace Game
