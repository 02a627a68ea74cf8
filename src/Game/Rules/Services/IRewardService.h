#pragma once
// Grants rewards and shows them, in a popup or as icons that fly to their counters.
//
//     rewards.ClaimAndShowPopup(TransactionResult("mail", won), [this] { ShowNext(); }, true).Forget();
//     rewards.ClaimAndPlayVfx(TransactionResult("poi", won), chest->Owner()).Forget();     // without a popup
//     rewards.ShowPreviewPopup(dungeon.GetListRewardAssets(true)).Forget();                // grants nothing
//     IRewardService::Claim(&rewards, transactions, result);                               // null: without a popup

#include "Engine/Base/Ordered.h"
#include "Engine/Scene/Object.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Kit/UIModule/ScreenModel.h"

namespace Kit {
struct ScreenClass;
}

namespace Game {

// Model of popups that show rewards.
struct ClaimRewardPopupModel : IScreenModel {
    ClaimRewardPopupModel() = default;
    explicit ClaimRewardPopupModel(AssetList assets, std::function<void()> onClaimComplete = {})
        : Assets(std::move(assets)), OnClaimComplete(std::move(onClaimComplete)) {}

    AssetList Assets;
    std::function<void()> OnClaimComplete; // the player has closed the popup with its button
    bool PlayVfxOnClose = true;            // afterwards the icons fly to their counters
    std::string Note;                      // text of the question before leaving a run; empty: the dungeons' one
    REFLECT(ClaimRewardPopupModel, Assets, PlayVfxOnClose)
};
struct MineClaimRewardPopupModel final : ClaimRewardPopupModel {
    using ClaimRewardPopupModel::ClaimRewardPopupModel;
    REFLECT_DERIVED(MineClaimRewardPopupModel, ClaimRewardPopupModel)
};

// Result of a run; OnClaimComplete leaves the run.
struct DungeonResultPopupModel : ClaimRewardPopupModel {
    using ClaimRewardPopupModel::ClaimRewardPopupModel;
    REFLECT_DERIVED(DungeonResultPopupModel, ClaimRewardPopupModel)
};
struct TowerResultPopupModel : DungeonResultPopupModel {
    using DungeonResultPopupModel::DungeonResultPopupModel;
    std::function<bool()> OnNextFloor; // starts the next floor; false: not possible
    std::string PackageId;             // package that sells the key
    bool HasNextFloor = false, NextFloorWithoutKey = false;
    REFLECT_DERIVED(TowerResultPopupModel, DungeonResultPopupModel, PackageId, HasNextFloor, NextFloorWithoutKey)
};
struct DefenderResultPopupModel final : TowerResultPopupModel {
    using TowerResultPopupModel::TowerResultPopupModel;
};

class IRewardService {
public:
    using Done = std::function<void()>; // the popup was closed with its button

    virtual ~IRewardService() = default;

    // ---- Granting. The task ends when the popup is open, or when all icons have arrived.
    virtual Task<> ClaimAndShowPopup(TransactionResult result, Done onTaken, bool playEffectOnClose) = 0;
    virtual Task<> ClaimMineAndShowPopup(TransactionResult result, Done onTaken, bool playEffectOnClose) = 0;
    virtual Task<> ClaimAndPlayVfx(TransactionResult result, Ref<Object> source) = 0;
    // Icons start at the object given for their asset id; others don't fly.
    virtual Task<> ClaimAndPlayVfx(TransactionResult result, OrderedMap<std::string, Ref<Object>> sources) = 0;

    // ---- Display only
    // For rewards that were granted before. With a screen's id the popup waits until that screen is in front.
    virtual Task<> ShowClaimedRewardPopup(AssetList assets, Done onClose, bool playEffectOnClose,
                                          std::string queueToLocation = {}) = 0;
    virtual Task<> ShowPreviewPopup(AssetList assets, Done onClose = nullptr) = 0;
    virtual Task<> ShowConfirmExitDungeonPopup(AssetList assets, Done onExit) = 0;
    // Result popup of the current game mode.
    virtual Task<> ShowGameModeResultPopup(const ScreenClass& popup, std::shared_ptr<ClaimRewardPopupModel> model) = 0;

    // Grants the rewards even where no popup can open. Fire and forget.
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
