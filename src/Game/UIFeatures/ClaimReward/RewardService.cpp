/*
 * Grants rewards and shows them in a popup or as a flight. RewardService marks the announced
 * assets with the flight service, then receives the payouts, then opens the popup or starts the
 * flight. Each mark has to end in a flight or in Release: the popup flies the assets when they are
 * claimed and releases them when it is closed otherwise, while the service releases them if
 * granting or showing throws.
 */
#include "Game/UIFeatures/ClaimReward/RewardService.h"

#include "Game/Blueprints/MiscParam.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// ---- The popup

void ClaimRewardPopupPresenter::OnViewReady() {
    subscriptions += View->btnClaim->OnClick.Subscribe([this] { OnClaimAndExit(); });
}

Task<> ClaimRewardPopupPresenter::BindData(const ClaimRewardPopupModel& model) {
    // Cleared at each binding, so that the claim button works again for the new model.
    isTaken = false;
    AssetList shown = model.Assets;
    // Only the copy for the grid is filtered. Model->Assets keeps the hidden types, so they still
    // take part in the flight or the release.
    std::erase_if(shown, [&](const auto& asset) {
        return std::ranges::find(params.IgnorePayoutIdsInRewardPopup, asset->AssetType) !=
               params.IgnorePayoutIdsInRewardPopup.end();
    });
    View->claimRewardAdapter->InitItemAdapter(std::move(shown));
    return {};
}

void ClaimRewardPopupPresenter::OnClaimAndExit() {
    // A second tap before the popup is gone ends here, so the flight and OnClaimComplete happen
    // once for each binding.
    if (std::exchange(isTaken, true)) return;
    // Held here because the callback is read from the model after CloseView.
    const std::shared_ptr<ClaimRewardPopupModel> model = Model;
    if (model->PlayVfxOnClose) {
        // Each from its own cell; one that was scrolled away from the whole list.
        OrderedMap<std::string, Ref<Object>> sources;
        ClaimRewardAdapter& grid = *View->claimRewardAdapter;
        for (size_t i = 0; i < grid.Models().size(); ++i) {
            const ListCell* cell = grid.CellAt(static_cast<int>(i));
            // The key is the asset id: of two cells with the same id, the later one gives the
            // source.
            sources[grid.Models()[i]->AssetId] = cell && cell->Root ? cell->Root : Ref<Object>(&grid.Owner());
        }
        flights.PlayRewardAnimation(model->Assets, std::move(sources)).Forget();
    }
    CloseView();
    if (model->OnClaimComplete) model->OnClaimComplete();
}

// Closed by a tap beside it: nothing flies, and the counters show what there is.
void ClaimRewardPopupPresenter::Dispose() {
    if (!isTaken && Model && Model->PlayVfxOnClose) flights.Release(Model->Assets);
}

// ---- The service

Task<> RewardService::Claim(TransactionResult result) { co_await Receive(std::move(result)); }

Task<AssetList> RewardService::Receive(TransactionResult result) {
    // The flattened list replaces the given one, so what is received is also what the popup or the
    // flight gets.
    result.Assets = transactions.FlattenPayoutAssets(result.Assets);
    co_await transactions.ReceivePayouts(result);
    co_return result.Assets;
}

Task<> RewardService::ClaimAndShowPopup(TransactionResult result, std::function<void()> onClaimComplete,
                                        bool playVfxOnClose) {
    // Copied before result is moved away, since the catch block must release the same assets that
    // were marked.
    const AssetList announced = result.Assets;
    if (playVfxOnClose) flights.MarkAssetUIHolderPrepare(announced);
    try {
        ClaimRewardPopupModel model(co_await Receive(std::move(result)), std::move(onClaimComplete));
        model.PlayVfxOnClose = playVfxOnClose;
        co_await screens.OpenScreen<ClaimRewardPopupPresenter>(std::move(model));
    } catch (...) {
        flights.Release(announced);
        throw;
    }
}

Task<> RewardService::ClaimAndPlayVfx(TransactionResult result, Ref<Object> source) {
    const AssetList announced = result.Assets;
    flights.MarkAssetUIHolderPrepare(announced);
    try {
        AssetList won = co_await Receive(std::move(result));
        // With a source the flight takes over the marked assets and the method returns early;
        // without one they are released at the end.
        if (source) {
            co_await flights.PlayRewardAnimation(std::move(won), *source);
            co_return;
        }
    } catch (...) {
        flights.Release(announced);
        throw;
    }
    flights.Release(announced);
}

Task<> RewardService::ShowClaimedRewardPopup(AssetList assets, std::function<void()> onClose, bool playVfxOnClose,
                                             std::string queueToLocation) {
    if (playVfxOnClose) flights.MarkAssetUIHolderPrepare(assets);
    ClaimRewardPopupModel model(std::move(assets), std::move(onClose));
    model.PlayVfxOnClose = playVfxOnClose;
    // With no location this waits for OpenScreen; with one it returns as soon as the popup is
    // queued.
    if (queueToLocation.empty())
        co_await screens.OpenScreen<ClaimRewardPopupPresenter>(std::move(model));
    else
        queue.AddScreenToQueueAction<ClaimRewardPopupPresenter>(std::move(model), {}, std::move(queueToLocation));
}

void InstallClaimReward(Container& project) {
    RegisterComponents<AssetInfoPopupView, AssetItemView, ClaimRewardAdapter, ClaimRewardPopupView, GridAssetAdapter,
                       ListAssetAdapter>();
    RegisterScreens<AssetInfoPopupPresenter>();
    project.BindInterfacesAndSelf<AssetInfo, IAssetInfo>();
    project.Bind<RewardVfxCollectServices>();
    project.BindInterfacesAndSelf<RewardService, IRewardService>();
}

} // namespace Game
