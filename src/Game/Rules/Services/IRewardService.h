#pragma once
// Grants what the player has won, and makes a moment of it.
//
//     rewards.ClaimAndShowPopup(TransactionResult("mail", won), [this] { ShowNext(); }, true).Forget();
//     rewards.ClaimAndPlayVfx(TransactionResult("poi", won), chest->Owner()).Forget();     // without a popup
//     rewards.ShowPreviewPopup(dungeon.Rewards).Forget();                                  // grants nothing
//     IRewardService::Claim(rewards, transactions, result);                                // where there may be no popup

#include "Engine/Base/Ordered.h"
#include "Engine/Scene/Object.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Kit/UIModule/ScreenModel.h"

namespace Kit {
struct ScreenClass;
}

namespace Game {

// What a popup with rewards shows.
struct ClaimRewardPopupModel : IScreenModel {
    ClaimRewardPopupModel() = default;
    explicit ClaimRewardPopupModel(AssetList assets, std::function<void()> onClaimComplete = {})
        : Assets(std::move(assets)), OnClaimComplete(std::move(onClaimComplete)) {}

    AssetList Assets;
    std::function<void()> OnClaimComplete; // the player has taken them
    bool PlayVfxOnClose = true;            // and they fly to their counters
    REFLECT(ClaimRewardPopupModel, Assets, PlayVfxOnClose)
};
struct MineClaimRewardPopupModel final : ClaimRewardPopupModel {
    using ClaimRewardPopupModel::ClaimRewardPopupModel;
    REFLECT_DERIVED(MineClaimRewardPopupModel, ClaimRewardPopupModel)
};

// What a run has brought; OnClaimComplete leaves it.
struct DungeonResultPopupModel : ClaimRewardPopupModel {
    using ClaimRewardPopupModel::ClaimRewardPopupModel;
    REFLECT_DERIVED(DungeonResultPopupModel, ClaimRewardPopupModel)
};
struct TowerResultPopupModel : DungeonResultPopupModel {
    using DungeonResultPopupModel::DungeonResultPopupModel;
    std::function<bool()> OnNextFloor; // goes on there; false when that was not possible
    std::string PackageId;             // what sells the key for it
    bool HasNextFloor = false, NextFloorWithoutKey = false;
    REFLECT_DERIVED(TowerResultPopupModel, DungeonResultPopupModel, PackageId, HasNextFloor, NextFloorWithoutKey)
};
struct DefenderResultPopupModel final : TowerResultPopupModel {
    using TowerResultPopupModel::TowerResultPopupModel;
};

class IRewardService {
public:
    using Done = std::function<void()>; // the player has closed the popup with its button

    virtual ~IRewardService() = default;

    // ---- Granted now. Done when the popup is open, or when everything has arrived.
    virtual Task<> ClaimAndShowPopup(TransactionResult result, Done onTaken, bool playEffectOnClose) = 0;
    virtual Task<> ClaimMineAndShowPopup(TransactionResult result, Done onTaken, bool playEffectOnClose) = 0;
    virtual Task<> ClaimAndPlayVfx(TransactionResult result, Ref<Object> source) = 0;
    // Each asset, by its id, from a place of its own; those without one do not fly.
    virtual Task<> ClaimAndPlayVfx(TransactionResult result, OrderedMap<std::string, Ref<Object>> sources) = 0;

    // ---- Only shown
    // What was granted already. With a screen's id it waits until that is in front.
    virtual Task<> ShowClaimedRewardPopup(AssetList assets, Done onClose, bool playEffectOnClose,
                                          std::string queueToLocation = {}) = 0;
    virtual Task<> ShowPreviewPopup(AssetList assets, Done onClose = nullptr) = 0;
    virtual Task<> ShowConfirmExitDungeonPopup(AssetList assets, Done onExit) = 0;
    // The popup of the mode that is played, with the model that it wants.
    virtual Task<> ShowGameModeResultPopup(const ScreenClass& popup, std::shared_ptr<ClaimRewardPopupModel> model) = 0;

    // Where there may be no popup: what was won is granted all the same. Nobody waits for it.
    static void Claim(IRewardService* rewards, TransactionManager& transactions, TransactionResult result,
                      Done onTaken = nullptr) {
        if (rewards) return rewards->ClaimAndShowPopup(std::move(result), std::move(onTaken), true).Forget();
        Grant(transactions, std::move(result), std::move(onTaken)).Forget();
    }

private:
    static Task<> Grant(TransactionManager& transactions, TransactionResult result, Done onTaken) {
        co_await transactions.ReceivePayouts(result);
        if (onTaken) onTaken();
    }
};

} // namespace Game
