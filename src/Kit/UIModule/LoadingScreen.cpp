/*
 * Tweens the progress bar from wherever the slider stands, and rebuilds one footer text from
 * version and user id whenever either is set.
 */
#include "Kit/UIModule/LoadingScreen.h"

namespace Kit {

Task<> LoadingScreenPresenter::BindData() {
    gameVersion.clear();
    SetUserId("");
    return {};
}

void LoadingScreenPresenter::SetProgressTarget(float target, float duration, std::string_view loadingDesc) {
    // Otherwise two tweens would write the same slider.
    activeTween.Kill();
    activeTween = Tween::Float(View->sldLoading->Value, target, duration, [slider = View->sldLoading](float value) {
                      slider->Set(value);
                  }).SetOwner(View->sldLoading);
    View->txtDescription->Value = Format(View->formatLoadingDesc, loadingDesc);
}

void LoadingScreenPresenter::SetGameVersion(std::string_view version) {
    gameVersion = version;
    RefreshFooterText();
}

void LoadingScreenPresenter::SetUserId(std::string_view id) {
    userId = id;
    RefreshFooterText();
}

void LoadingScreenPresenter::RefreshFooterText() const {
    if (!View->txtGameVersion) return;
    std::string& footer = View->txtGameVersion->Value;
    footer = gameVersion;
    // Version "1.2" and id "7" give "1.2" and "UID: 7" on two lines; without a version the line
    // break is dropped.
    if (!userId.empty()) footer += Format("{0}UID: {1}", footer.empty() ? "" : "\n", userId);
}

} // namespace Kit
