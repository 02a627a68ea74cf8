/*
 * Fills asset cells and opens the matching details when one is tapped. A cell first turns its
 * asset into the form to display, keeps that in shown, and passes it to the IAssetInfo on a tap.
 * AssetInfo then chooses between an item details screen and the general info popup, whose
 * presenter fills in texts and icon from the model built here. The concrete class of an asset
 * matters as much as its AssetType: dynamic casts decide on the claimed mark, the owned item and
 * the levels.
 */
#include "Game/Screens/ClaimReward/AssetCells.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/CurrenciesHelper.h"
#include "Game/Rules/Services/IconLoadService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/InventoryScreens/ItemDetail.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

// Shows an asset that describes an item in its id (JSON) as that item. Unreadable ones are shown unchanged.
std::shared_ptr<Asset> DisplayAsset(const std::shared_ptr<Asset>& asset) {
    if (asset->AssetType != StaticValue::AssetDefaultType::ItemSpecificAsset) return asset;
    try {
        auto told = ReadJson<ItemSpecificAsset>(asset->AssetId);
        if (told.BlueprintId.empty()) return asset;
        // The new object is an ItemLevelAsset, so ShowItem can later read CurrentLevel from it.
        // The incoming asset stays unchanged, as others may share it.
        auto item = std::make_shared<ItemLevelAsset>(told.BlueprintId, asset->Amount, AssetDefaultType::Item);
        item->InitialLevel = told.InitialLevel;
        item->CurrentLevel = told.CurrentLevel;
        // Raises a rarity below Common to Common.
        item->Rarity = std::max(told.Rarity, Rarity::Common);
        return item;
    } catch (const Error& error) {
        Log::Warning("Shown as it came: {0}", error.what());
        return asset;
    }
}

} // namespace

void CommonAssetItemPresenter::OnViewReady() {
    // Subscribed once per view. The handler reads shown at the time of the tap, so a cell that is
    // bound again opens its latest asset. BindData must have run before a tap.
    subscriptions += View->btnShowInfo->OnClick.Subscribe([this] { info.ShowInfo(*shown); });
}

void CommonAssetItemPresenter::BindData(const std::shared_ptr<Asset>& asset) {
    shown = DisplayAsset(asset);
    icons.Show(shown->AssetId, shown->AssetType, *View->assetIcon, View->iconContainer);
    if (View->bgImage) View->bgImage->Sprite = assets.GetAssetRarityBg(*shown);
    View->assetValue->Value = CurrenciesHelper::NumberFormat(asset->Amount);
    // Tests the incoming asset, not shown: DisplayAsset may have replaced it with an
    // ItemLevelAsset, which would lose the claimed state.
    const auto* claimed = dynamic_cast<const ClaimedAsset*>(asset.get());
    if (View->claimedMark) View->claimedMark->SetActive(claimed && claimed->IsClaimed);
}

void AssetInfo::ShowInfo(const Asset& asset, int level) {
    // Items leave here, so the level argument affects only the info popup.
    if (asset.AssetType == AssetDefaultType::Item) return ShowItem(asset);
    AssetInfoPopupModel model{assets.GetName(asset.AssetId, asset.AssetType), asset.AssetType,
                              assets.GetDescription(asset.AssetId, asset.AssetType)};
    model.AssetId = asset.AssetId;
    model.AssetType = asset.AssetType;
    model.Level = level;
    screens.OpenScreen<AssetInfoPopupPresenter>(std::move(model)).Forget();
}

void AssetInfo::ShowItem(const Asset& asset) {
    // An owned item brings its own data, so no model with assumed levels is built for it.
    if (const auto* owned = dynamic_cast<const PlayerOwnerItemAsset*>(&asset)) {
        screens.OpenScreen<InventoryItemDetailPresenter>(InventoryItemDetailModel{owned->ItemData, true}).Forget();
        return;
    }
    // With the level and stars that the player would get.
    const auto* made = dynamic_cast<const ItemAsset*>(&asset);
    const auto* leveled = dynamic_cast<const ItemLevelAsset*>(&asset);
    const int initial = user.ResolveRewardInitialLevel(made ? made->InitialLevel : 0);
    // An asset without level data counts as level 1. With level data, a CurrentLevel of 0 means
    // the player's own level, and 12 stays 12.
    const int level = !leveled ? 1 : leveled->CurrentLevel < 1 ? user.PlayerLevelValue() : leveled->CurrentLevel;
    auto item = assets.GetItemModel(asset, initial, level);
    screens.OpenScreen<ShowItemDetailViewPresenter>(InventoryItemDetailModel{std::move(item)}).Forget();
}

Task<> AssetInfoPopupPresenter::BindData(const AssetInfoPopupModel& model) {
    View->txtLongDescription->Owner().Require<TextLocalizer>().SetEntry(model.LongDescription,
                                                                        model.LongDescriptionArgs);
    Localize(View->txtName, DefaultTable, model.Name);
    Localize(View->txtType, DefaultTable, Format(Texts::AssetType, model.Type));
    // An asset takes precedence over IconPath. Level 5 is passed as "5", level 0 as an empty text.
    // With neither asset nor path, the icon isn't touched.
    if (!model.AssetId.empty() && !model.AssetType.empty())
        icons.Show(model.AssetId, model.AssetType, *View->imgIcon, View->iconContainer,
                   model.Level < 1 ? "" : std::to_string(model.Level));
    else if (!model.IconPath.empty())
        icons.Show(model.IconPath, "", *View->imgIcon, View->iconContainer);
    return {};
}

} // namespace Game
