/*
 * Runs two popups: one takes payment of a list of assets and then runs the caller's action, the
 * other just lists possible drops.
 */
#include "Game/Screens/SwapItem/AssetPopups.h"

#include "Engine/Base/Log.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/QuestModule/Signals.h"

namespace Game {

void ProvidePopupPresenter::OnViewReady() {
    View->submitBtn->OnClick.Add([this] { OnProvide().Forget(); });
}

Task<> ProvidePopupPresenter::BindData(const ProvidePopupModel& model) {
    AssetList wanted;
    // The list shows whole amounts, so a cost of 2.5 appears as 2.
    for (const CostRecord& cost : model.CostRecords)
        wanted.push_back(std::make_shared<Asset>(cost.CostAssetId, std::trunc(cost.CostAmount), cost.PaymentType));
    View->requiredItemsAdapter->InitItemAdapter(std::move(wanted));
    return {};
}

Task<> ProvidePopupPresenter::OnProvide() {
    // A second click during a payment would otherwise pay twice.
    if (isPaying) co_return;
    const auto self = shared_from_this(); // the scene may be reloaded meanwhile
    isPaying = true;
    const auto asked = Model; // copied: the popup may be opened again during the payment
    try {
        co_await pay.MakePayments(asked->CostRecords, StaticValue::Location::Trading);
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        isPaying = false;
        Log::Info("Nothing was handed over: {0}", error.what()); // the player has seen a toast
        co_return;
    }
    // Cleared before the action runs, so the action may open this popup again and the player can
    // submit there.
    isPaying = false;
    if (asked->DefaultAction) asked->DefaultAction();
    Signals().Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::ProvideAssets, {""}, 1});
    // If another model was bound during the payment, the popup now belongs to that request and
    // stays open.
    if (Model == asked) CloseView();
}

Task<> ShowPossibleDropPopupPresenter::BindData(const ShowPossibleDropPopupModel& model) {
    View->possibleDropAdapter->InitItemAdapter(model.PossibleDropList);
    return {};
}

void RegisterAssetPopups() {
    RegisterComponents<ProvidePopupView, ShowPossibleDropPopupView>();
    RegisterScreens<ProvidePopupPresenter, ShowPossibleDropPopupPresenter>();
}

} // namespace Game
