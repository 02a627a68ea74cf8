#pragma once
// Asks the player for a few stars after a good moment: a boss has fallen, something legendary was found, a purchase went
// well. Three times at most, with days between them, and never again once he has gone to the store.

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
    int ShowCount = 0;             // how often he has said "later"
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

    bool IsEligibleToShow() const;
    void OpenRatingPopupForced(); // for the cheats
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
    IBrowser* browser;
    bool isShowingPopup = false; // or it waits for its turn
    CancelSource lifetime;
};

class RatingPopupView final : public BaseView {
public:
    Ref<Button> btnRateUs, btnLater;
    REFLECT_DERIVED(RatingPopupView, BaseView, btnRateUs, btnLater)
};
class RatingPopupPresenter final : public BasePopupPresenter<RatingPopupView> {
public:
    static constexpr PopupInfo Info{
        .Address = "RatingPopupView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false};
    explicit RatingPopupPresenter(RatingManager& rating) : rating(rating) {}
    void OnViewReady() override;
    Task<> BindData() override { return {}; }

private:
    RatingManager& rating;
};

} // namespace Game
