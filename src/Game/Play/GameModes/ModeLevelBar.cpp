/*
 * Shows a mode's level and experience bar from the first experience signal until the dungeon is
 * unloaded.
 */
#include "Game/Play/GameModes/ModeLevelBar.h"

#include "Game/World/GameMode/Signals.h"

namespace Game {

void ModeLevelBarPresenter::BindData() {
    View->Root->SetActive(false);
    subscriptions += signals.Subscribe<ModeExpChangedSignal>([this](auto& now) { OnExpChanged(now); });
    subscriptions += signals.Subscribe<DungeonUnloadCompletedSignal>([this] { View->Root->SetActive(false); });
}

void ModeLevelBarPresenter::OnExpChanged(const ModeExpChangedSignal& now) {
    View->Root->SetActive(true);
    View->LevelText->Value = Format("Lv.{0}", now.Level);
    // Without a positive requirement the bar is full; 150 of 100 is clamped to 1.
    View->ExpFill->FillAmount = now.RequiredExp > 0 ? std::clamp(now.CurrentExp / now.RequiredExp, 0.f, 1.f) : 1;
}

} // namespace Game
