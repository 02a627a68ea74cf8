/*
 * Splits the prompt into a saved record, a manager that decides, and a popup that only reports the
 * player's answer. The manager queues the popup and the popup holds a reference to the manager, so
 * the limits are kept in one place. A prompt counts against the limit when it is answered with
 * "later", not when it appears.
 */
#pragma once
// Rating prompt, shown after a success (boss defeated, legendary item, purchase). At most 3 times, 2 days apart, and
// never after "rate".

#include "Engine/UI/Button.h"
#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Kit/DataManager/BaseDataManager.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Engine {
class IBrowser;
}
namespace Kit {
class GameQueueActionContext;
class SceneDirector;
} // namespace Kit

namespace Game {

struct RatingData {
    bool HasRated = false;
    int ShowCount = 0;             // number of "later" answers
    // The initial 0 lies in the past, so a new player can be asked at the first success.
    int64_t NextShowTimeTicks = 0; // UTC
    REFLECT(RatingData, HasRated, ShowCount, NextShowTimeTicks)
};

class RatingManager final : public BaseDataManager<RatingData> {
public:
    static constexpr int MaxShowCount = 3, ReShowDelayDays = 2;

    RatingManager(SignalBus& signals, ScreenManager& screens, const MiscParam& params, GameQueueActionContext& queue,
                  SceneDirector& director, IBrowser* browser)
        : signals(signals), screens(screens), params(params), queue(queue), director(director), browser(browser) {}
    void OnDataInitialized() override;

    // Checks the saved limits alone; whether a popup is already pending is checked in
    // TryShowPopup.
    bool IsEligibleToShow() const;
    void OpenRatingPopupForced(); // ignores all conditions; for the developers' console
    void HandleRateUsTapped();
    void HandleLaterTapped();

private:
    void TryShowPopup(float delay);
    Task<> AskAfter(float seconds);

    SignalBus& signals;
    ScreenManager& screens;
    const MiscParam& params;
    GameQueueActionContext& queue;
    SceneDirector& director;
    // May be null; tapping "rate" then still records the answer but opens nothing.
    IBrowser* browser;
    // Lowered by either answer, or when the data is initialised again.
    bool isShowingPopup = false; // open, or queued
    CancelSource lifetime;
};

class RatingPopupView final : public BaseView {
public:
    Ref<Button> btnRateUs, btnLater;
    REFLECT_DERIVED(RatingPopupView, BaseView, btnRateUs, btnLater)
};
class RatingPopupPresenter final : public BasePopupPresenter<RatingPopupView> {
public:
    // A tap outside must not close the popup: without an answer isShowingPopup would stay true and
    // block later prompts.
    static constexpr PopupInfo Info{
        .Address = "RatingPopupView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false};
    explicit RatingPopupPresenter(RatingManager& rating) : rating(rating) {}
    void OnViewReady() override;
    Task<> BindData() override { return {}; }

private:
    RatingManager& rating;
};

} // namespace Game
