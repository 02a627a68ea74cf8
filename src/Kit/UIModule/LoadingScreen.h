#pragma once
// Loading screen at program start: progress bar, current step, version.
//
//     auto loading = co_await screens.OpenScreen<LoadingScreenPresenter>();
//     loading->SetProgressTarget(0.25f, 0.4f, "Awakening");

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Slider.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Kit {

class LoadingScreenView : public BaseView {
public:
    Ref<Slider> sldLoading;
    Ref<Text> txtDescription, txtGameVersion;
    std::string formatLoadingDesc = "{0}<bounce a=0.2>...";
    REFLECT_DERIVED(LoadingScreenView, BaseView, sldLoading, txtDescription, txtGameVersion, formatLoadingDesc)
};

class LoadingScreenPresenter : public BaseScreenPresenter<LoadingScreenView> {
public:
    // Moves the bar to `target` (0 to 1) within `duration` seconds.
    void SetProgressTarget(float target, float duration, std::string_view loadingDesc);
    void SetGameVersion(std::string_view version);
    void SetUserId(std::string_view id);

    Task<> BindData() override;

private:
    void RefreshFooterText() const;

    std::string gameVersion, userId;
    Tween activeTween;
};

} // namespace Kit
