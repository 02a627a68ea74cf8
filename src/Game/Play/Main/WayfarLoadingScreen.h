#pragma once
// What the player sees while the world is made: his hero on the way from one lamp to the next.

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

// Nobody knows how long it takes: it counts up to 99 % by itself, and goes when the world is there.
class WayfarLoadingScreenPresenter final : public BaseScreenPresenter<WayfarLoadingScreenView> {
public:
    explicit WayfarLoadingScreenPresenter(GameSoundServices& sounds) : sounds(sounds) {}
    Task<> BindData() override;
    void Dispose() override; // with it goes the music of the menu

private:
    GameSoundServices& sounds;
    Tween counting;
};

} // namespace Game
