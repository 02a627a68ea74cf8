/*
 * Grants rewards and controls when their popups appear. The claiming methods first tell the
 * counters to wait, then pay out through Claim, and finally open a popup or start the flight; if a
 * step throws, they release the counters and pass the error on. Popups of one class are chained
 * through `turns`, where each new one waits for the end of the one before it. Popups meant for a
 * certain location go through the action queue first and join the same chain when they open.
 */
#include "Game/Screens/ClaimReward/RewardService.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Game/Screens/ClaimReward/ResultPopups.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

Task<AssetList> RewardService::Claim(TransactionResult result) {
    // Flattened before the payout, so that the granted list is also the one that callers show or
    // fly.
    result.Assets = transactions.FlattenPayoutAssets(result.Assets);
    co_await transactions.ReceivePayouts(result);
    co_return result.Assets;
}

// ---- Queue of popups

// Ends the turn when the last owner releases it, also after an exception.
struct RewardService::Turn {
    CompletionSource<> Over;
    ~Turn() { Over.Set(); }
};

// Rewards that arrive together share one popup: the next is shown when the previous was claimed.
template<class P> Task<> RewardService::OpenInTurn(typename P::ModelType model) {
    // Its own turn goes into the map before the first wait, so a third popup waits for the second
    // and not for the first. With popups A, B and C, B holds A's task and C holds B's. If this
    // coroutine is cancelled or throws, its pointer is released, the turn ends and the chain goes
    // on.
    auto turn = std::make_shared<Turn>();
    Task<> before = std::exchange(turns[&ScreenClassOf<P>()], turn->Over.AsTask());
    const CancelToken token = lifetime.Token();
    co_await WithCancel(before, token);
    token.ThrowIfCancelled(); // the wait may have ended because of the cancellation
    auto popup = co_await screens.OpenScreen<P>(std::move(model));
    // The captured `turn` keeps the turn open after this coroutine has returned, until the popup
    // is closed or destroyed. Callers therefore continue as soon as the popup is open and don't
    // wait for the claim.
    auto untilTaken = [turn, popup, token]() -> Task<> {
        auto isTaken = [&] {
            return popup->ScreenStatus() == ScreenStatus::Closed || popup->ScreenStatus() == ScreenStatus::Destroyed;
        };
        co_await Until(isTaken, token);
    };
    RunTask(untilTaken).Forget();
}

// Opens the popup when `location` is in front and no other reward is shown.
void RewardService::OpenLater(ClaimRewardPopupModel model, std::string location) {
    // The callback passes a copy of the model, and OpenQueued takes its parameters by value,
    // because the coroutine may still be running when the callback's arguments are gone.
    auto open = [this, model = std::move(model)](const QueueAction& action) { OpenQueued(action, model).Forget(); };
    queue.AddCommonActionToQueueAction(open, Format("won_{0}", ++queued), std::move(location), false);
}

Task<> RewardService::OpenQueued(QueueAction action, ClaimRewardPopupModel model) {
    const CancelToken token = lifetime.Token();
    try {
        // Waits for the current turn without taking one, so that the location is checked after the
        // wait and not before it. If the player has left by then, the model is queued again for
        // the same location under a new id. If another popup took a turn in the meantime,
        // OpenInTurn waits once more.
        co_await WithCancel(turns[&ScreenClassOf<ClaimRewardPopupPresenter>()], token);
        token.ThrowIfCancelled();
        if (queue.GetCurrentLocation() == action->location)
            co_await OpenInTurn<ClaimRewardPopupPresenter>(std::move(model));
        else // the player has gone on to another screen
            OpenLater(std::move(model), action->location);
    } catch (const Cancelled&) {
        if (token.IsCancelled()) co_return; // otherwise only the scene was unloaded
    } catch (const std::exception& error) { Log::Error("A reward popup does not open: {0}", error.what()); }
    action->Complete();
}

// ---- Grant and show

// The counters keep their old value from before the payout until the reward arrives there; Release frees them after an
// error.
template<class P> Task<> RewardService::ClaimAndShow(TransactionResult result, Done onTaken, bool playEffectOnClose) {
    // Copied because `result` is moved into Claim, while the handler below still needs the list.
    const AssetList announced = result.Assets;
    if (playEffectOnClose) flights.MarkAssetUIHolderPrepare(announced);
    try {
        typename P::ModelType model(co_await Claim(std::move(result)), std::move(onTaken));
        // Decides who frees the counters after success: with true, the popup starts the flight on
        // a claim or releases them when it is disposed of unclaimed.
        model.PlayVfxOnClose = playEffectOnClose;
        co_await OpenInTurn<P>(std::move(model));
    } catch (...) {
        flights.Release(announced);
        throw;
    }
}

Task<> RewardService::ClaimAndShowPopup(TransactionResult result, Done onTaken, bool playEffectOnClose) {
    return ClaimAndShow<ClaimRewardPopupPresenter>(std::move(result), std::move(onTaken), playEffectOnClose);
}

Task<> RewardService::ClaimMineAndShowPopup(TransactionResult result, Done onTaken, bool playEffectOnClose) {
    return ClaimAndShow<MineClaimRewardPopupPresenter>(std::move(result), std::move(onTaken), playEffectOnClose);
}

Task<> RewardService::ClaimAndFly(TransactionResult result, SourceOf sourceOf) {
    const AssetList announced = result.Assets;
    flights.MarkAssetUIHolderPrepare(announced);
    try {
        AssetList won = co_await Claim(std::move(result));
        OrderedMap<std::string, Ref<Object>> sources;
        // Asks for each source after the payout and before `won` is moved into the animation. An
        // AssetId that occurs twice has one source.
        for (const auto& asset : won) sources[asset->AssetId] = sourceOf(asset->AssetId);
        // Awaited inside the try block, so an error during the flight also releases the counters.
        co_await flights.PlayRewardAnimation(std::move(won), std::move(sources));
    } catch (...) {
        flights.Release(announced);
        throw;
    }
}

Task<> RewardService::ClaimAndPlayVfx(TransactionResult result, Ref<Object> source) {
    return ClaimAndFly(std::move(result), [source](const std::string&) { return source; });
}

Task<> RewardService::ClaimAndPlayVfx(TransactionResult result, OrderedMap<std::string, Ref<Object>> sources) {
    return ClaimAndFly(std::move(result), [sources = std::move(sources)](const std::string& id) {
        auto source = sources.find(id);
        // A reward without an entry in the map gets an empty source.
        return source == sources.end() ? Ref<Object>() : source->second;
    });
}

// ---- Show only

Task<> RewardService::ShowClaimedRewardPopup(AssetList assets, Done onClose, bool playEffectOnClose,
                                             std::string queueToLocation) {
    // Grants nothing, as the assets are already claimed. The counters have to be marked before the
    // list is moved into the model.
    if (playEffectOnClose) flights.MarkAssetUIHolderPrepare(assets);
    ClaimRewardPopupModel model(std::move(assets), std::move(onClose));
    model.PlayVfxOnClose = playEffectOnClose;
    if (queueToLocation.empty())
        co_await OpenInTurn<ClaimRewardPopupPresenter>(std::move(model));
    else
        OpenLater(std::move(model), std::move(queueToLocation));
}

// Opens at once, outside the chain of turns. Without the effect, the popup neither starts a flight
// nor releases counters when it closes.
template<class P> Task<> RewardService::ShowOnly(AssetList assets, Done onClose) {
    ClaimRewardPopupModel model(std::move(assets), std::move(onClose));
    model.PlayVfxOnClose = false;
    co_await screens.OpenScreen<P>(std::move(model));
}

Task<> RewardService::ShowPreviewPopup(AssetList assets, Done onClose) {
    return ShowOnly<PreviewRewardPopupPresenter>(std::move(assets), std::move(onClose));
}

Task<> RewardService::ShowConfirmExitDungeonPopup(AssetList assets, Done onExit) {
    return ShowOnly<ConfirmExitDungeonPresenter>(std::move(assets), std::move(onExit));
}

// Changes the caller's shared model, which must not be null. The coroutine keeps only a reference
// to `popup`, so that class has to outlive it.
Task<> RewardService::ShowGameModeResultPopup(const ScreenClass& popup, std::shared_ptr<ClaimRewardPopupModel> model) {
    model->PlayVfxOnClose = false;
    co_await screens.OpenScreen(popup, std::move(model));
}

void InstallClaimReward(Container& project) {
    RegisterComponents<AssetInfoPopupView, AssetItemView, ButtonAnimation, ClaimRewardAdapter, ClaimRewardPopupView,
                       ConfirmExitDungeonView, DungeonPreviewRewardPopupView, FixedAssetItemView, GridAssetAdapter,
                       ListAssetAdapter, ListRewardPoolAdapter>();
    RegisterScreens<AssetInfoPopupPresenter, ClaimRewardPopupPresenter, ConfirmExitDungeonPresenter,
                    PreviewRewardPopupPresenter>();
    RegisterResultPopups();
    project.BindInterfacesAndSelf<AssetInfo, IAssetInfo>();
    project.Bind<RewardVfxCollectServices>();
    project.BindInterfacesAndSelf<RewardService, IRewardService>();
}

} // namespace Game
