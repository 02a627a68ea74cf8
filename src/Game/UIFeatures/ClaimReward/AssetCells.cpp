/*
 * Fills the cells that show an asset and opens its details. A tap on a cell's info button hands
 * the asset bound last to AssetInfo::ShowInfo, which opens the item screen when an item model can
 * be made and AssetInfoPopupPresenter otherwise.
 */
#include "Game/UIFeatures/ClaimReward/AssetCells.h"

#include "Game/InventoryModule/UIs/ItemDetail.h"
#include "Game/Services/AssetKinds.h"
#include "Game/Services/AssetService.h"
#include "Game/Services/CurrenciesHelper.h"
#include "Game/Services/IconLoadService.h"
#include "Game/UserData/UserDataManager.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

void CommonAssetItemPresenter::OnViewReady() {
    // The handler reads shown at the time of the tap, so one subscription serves every later
    // BindData, and BindData must have run before the first tap.
    subscriptions += View->btnShowInfo->OnClick.Subscribe([this] { info.ShowInfo(*shown); });
}

void CommonAssetItemPresenter::BindData(const std::shared_ptr<Asset>& asset) {
    shown = asset;
    icons.Show(asset->AssetId, asset->AssetType, *View->assetIcon, View->iconContainer);
    if (View->bgImage) View->bgImage->Sprite = assets.GetAssetRarityBg(*asset);
    View->assetValue->Value = CurrenciesHelper::NumberFormat(asset->Amount);
    const auto* claimed = dynamic_cast<const ClaimedAsset*>(asset.get());
    // Set in both directions, so that a cell bound again loses the mark of its former asset. A
    // plain Asset counts as not claimed.
    if (View->claimedMark) View->claimedMark->SetActive(claimed && claimed->IsClaimed);
}

void AssetInfo::ShowInfo(const Asset& asset) {
    if (asset.AssetType == AssetDefaultType::Item) {
        // As it would come to him.
        const auto* made = dynamic_cast<const ItemAsset*>(&asset);
        const int level = user.ResolveRewardInitialLevel(made ? made->InitialLevel : 0);
        // An item without a model falls through to the general popup below.
        if (auto item = assets.GetItemModel(asset, level, 1)) {
            screens.OpenScreen<ShowItemDetailViewPresenter>(InventoryItemDetailModel{item}).Forget();
            return;
        }
    }
    AssetInfoPopupModel model{assets.GetName(asset.AssetId, asset.AssetType), asset.AssetType,
                              assets.GetDescription(asset.AssetId, asset.AssetType)};
    model.AssetId = asset.AssetId;
    model.AssetType = asset.AssetType;
    screens.OpenScreen<AssetInfoPopupPresenter>(std::move(model)).Forget();
}

Task<> AssetInfoPopupPresenter::BindData(const AssetInfoPopupModel& model) {
    View->txtLongDescription->Owner().Require<TextLocalizer>().SetEntry(model.LongDescription,
                                                                        model.LongDescriptionArgs);
    Localize(View->txtName, DefaultTable, model.Name);
    Localize(View->txtType, DefaultTable, Format("asset_type_{0}", model.Type));
    // The icon lookup needs both id and type. Failing that IconPath is used, and with neither the
    // image keeps its sprite.
    const bool isAsset = !model.AssetId.empty() && !model.AssetType.empty();
    if (isAsset)
        View->imgIcon->Sprite = assets.GetIcon(model.AssetId, model.AssetType);
    else if (!model.IconPath.empty())
        View->imgIcon->Sprite = model.IconPath;
    return {};
}

} // namespace Game
