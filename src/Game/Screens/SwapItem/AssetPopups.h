/*
 * Declares the data, widgets and control code of two overlay popups. Each presenter gets one model
 * through BindData; the first can also run a payment and holds the callbacks for it, while the
 * second has only a list and a close button.
 */
#pragma once
// Two list popups: assets that a quest asks for, and possible drops.
//
//     screens.OpenScreen<ProvidePopupPresenter>(ProvidePopupModel{costs, 1, [quest] { quest->GoOn(); }}).Forget();

#include "Game/Rules/Services/PayServices.h"
#include "Game/Screens/ClaimReward/RewardService.h"

namespace Game {

// An aggregate that the example above fills by position, so a new field belongs at the end. A
// callback that is left out stays empty, and calling an empty std::function throws, so test it
// first.
struct ProvidePopupModel {
    std::vector<CostRecord> CostRecords;
    float RewardMultiplier = 1;
    std::function<void()> DefaultAction; // called when everything was paid
    std::function<void()> OpenPopupAction;
};
class ProvidePopupView final : public BaseView {
public:
    Ref<ClaimRewardAdapter> requiredItemsAdapter;
    Ref<Button> submitBtn, closeBtn;
    REFLECT_DERIVED(ProvidePopupView, BaseView, requiredItemsAdapter, submitBtn, closeBtn)
};
class ProvidePopupPresenter final : public BasePopupPresenter<ProvidePopupView, ProvidePopupModel> {
public:
    static constexpr PopupInfo Info{.Address = "ProvidePopupView", .IsEnableBlur = false, .IsOverlay = true};

    // Only a reference is kept, so the PayServices object must outlive the popup.
    explicit ProvidePopupPresenter(PayServices& pay) : pay(pay) {}
    void OnViewReady() override;
    Task<> BindData(const ProvidePopupModel& model) override;

private:
    Task<> OnProvide();

    PayServices& pay;
    bool isPaying = false;
};

struct ShowPossibleDropPopupModel {
    AssetList PossibleDropList;
};
class ShowPossibleDropPopupView final : public BaseView {
public:
    Ref<Button> closeBtn;
    Ref<ClaimRewardAdapter> possibleDropAdapter;
    REFLECT_DERIVED(ShowPossibleDropPopupView, BaseView, closeBtn, possibleDropAdapter)
};
class ShowPossibleDropPopupPresenter final
    : public BasePopupPresenter<ShowPossibleDropPopupView, ShowPossibleDropPopupModel> {
public:
    static constexpr PopupInfo Info{.Address = "ShowPossibleDropPopupView", .IsEnableBlur = false, .IsOverlay = true};

    Task<> BindData(const ShowPossibleDropPopupModel& model) override;
};

void RegisterAssetPopups();

} // namespace Game
