/*
 * Declares the service behind the reward popups and the state it keeps between calls. The public
 * methods are thin entries to a few shared coroutines, which are templates on the presenter and
 * are defined in the source file, so they can be instantiated only there. `turns` puts popups of
 * one class in order, and `lifetime` ends their waiting when the data is dropped.
 */
#pragma once
// Implements `IRewardService`: grants rewards, then shows a popup or lets them fly from the tapped object.

#include "Game/Screens/ClaimReward/RewardPopups.h"
#include "Kit/UIModule/DeferredActions.h"

namespace Game {

class RewardService final : public IRewardService, public IDataManagerLifecycle {
public:
    RewardService(TransactionManager& transactions, ScreenManager& screens, RewardVfxCollectServices& flights,
                  GameQueueActionContext& queue)
        : transactions(transactions), screens(screens), flights(flights), queue(queue) {}

    Task<> ClaimAndShowPopup(TransactionResult result, Done onTaken, bool playEffectOnClose) override;
    Task<> ClaimMineAndShowPopup(TransactionResult result, Done onTaken, bool playEffectOnClose) override;
    Task<> ClaimAndPlayVfx(TransactionResult result, Ref<Object> source) override;
    Task<> ClaimAndPlayVfx(TransactionResult result, OrderedMap<std::string, Ref<Object>> sources) override;
    Task<> ShowClaimedRewardPopup(AssetList assets, Done onClose, bool playEffectOnClose,
                                  std::string queueToLocation = {}) override;
    Task<> ShowPreviewPopup(AssetList assets, Done onClose = nullptr) override;
    Task<> ShowConfirmExitDungeonPopup(AssetList assets, Done onExit) override;
    Task<> ShowGameModeResultPopup(const ScreenClass& popup, std::shared_ptr<ClaimRewardPopupModel> model) override;

private:
    using SourceOf = std::function<Ref<Object>(const std::string& assetId)>;
    // Only declared here: the map below stores the task of a turn and not the turn itself.
    struct Turn;
    // A coroutine takes its token at the start, so those already waiting hold one of the replaced
    // source, while later calls get one of the new source.
    void End() override { lifetime = CancelSource(); } // waiting popups refer to the old records
    template<class P> Task<> OpenInTurn(typename P::ModelType model);
    void OpenLater(ClaimRewardPopupModel model, std::string location);
    Task<> OpenQueued(QueueAction action, ClaimRewardPopupModel model);
    Task<AssetList> Claim(TransactionResult result);
    Task<> ClaimAndFly(TransactionResult result, SourceOf sourceOf);
    template<class P> Task<> ClaimAndShow(TransactionResult result, Done onTaken, bool playEffectOnClose);
    template<class P> Task<> ShowOnly(AssetList assets, Done onClose);

    TransactionManager& transactions;
    ScreenManager& screens;
    RewardVfxCollectServices& flights;
    GameQueueActionContext& queue;
    // The key is the address of the class object, so different popup classes don't wait for each
    // other. An entry is replaced by the next popup of its class and is not removed.
    std::map<const ScreenClass*, Task<>> turns; // end of the last turn, by popup class
    int queued = 0;                             // makes each queued popup's id unique
    CancelSource lifetime;
};

void InstallClaimReward(Container& project);

} // namespace Game
