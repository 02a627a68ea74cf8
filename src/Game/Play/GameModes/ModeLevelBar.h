#pragma once
// Level and experience bar within a game mode. Hidden in modes without levels.

#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Game/World/GameMode/ModeLevel.h"
#include "Kit/UIModule/ItemPresenter.h"

namespace Game {

class ModeLevelBarView final : public TViewMono {
public:
    Ref<Object> Root;
    Ref<Image> ExpFill;
    Ref<Text> LevelText;
    REFLECT(ModeLevelBarView, Root, ExpFill, LevelText)
};

class ModeLevelBarPresenter final : public BaseUIItemPresenter<ModeLevelBarView> {
public:
    explicit ModeLevelBarPresenter(SignalBus& signals) : signals(signals) {}
    void BindData() override;

private:
    void OnExpChanged(const ModeExpChangedSignal& now);

    SignalBus& signals;
};

} // namespace Game
