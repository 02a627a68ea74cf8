/*
 * Shows a simulated percentage on slider and text, and lowers the menu music's priority to 0 when
 * the screen is disposed.
 */
#include "Game/Play/Main/WayfarLoadingScreen.h"

#include "Game/Rules/Sound/GameSoundServices.h"

namespace Game {

Task<> WayfarLoadingScreenPresenter::BindData() {
    auto show = [view = View](float percent) {
        view->sldLoading->Set(std::floor(percent) / 100);
        view->txtPercent->Value = Format("{0}%", static_cast<int>(percent));
    };
    // A repeated BindData would otherwise have two tweens writing to the same slider.
    counting.Kill();
    show(0);
    counting = Tween::Float(0, 99, 1, show).SetEase(Ease::Linear).SetOwner(View);
    return {};
}

void WayfarLoadingScreenPresenter::Dispose() {
    counting.Kill();
    sounds.ChangeBgmPriority(StaticValue::SoundString::UIBGM, 0);
}

} // namespace Game
