#pragma once
// Loading screen of the play scene: the hero walks from one lamp to the next.

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Slider.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class GameSoundServices;

class WayfarLoadingScreenView final : public BaseView {
public:
    Ref<Slider> sldLoading;
    Ref<Text> txtPercent;
    REFLECT_DERIVED(WayfarLoadingScreenView, BaseView, sldLoading, txtPercent)
};

// The progress is simulated: it counts to 99 % in a second, and the screen closes when the world is ready.
class WayfarLoadingScreenPresenter final : public BaseScreenPresenter<WayfarLoadingScreenView> {
public:
    explicit WayfarLoadingScreenPresenter(GameSoundServices& sounds) : sounds(sounds) {}
    Task<> BindData() override;
    void Dispose() override; // also ends the menu's music

private:
    GameSoundServices& sounds;
    Tween counting;
};

} // namespace Game
