/*
 * Fills cards with an item's icon, name, rarity colours, stars and glow. A plain asset can first
 * be turned into an item, so that it fits the detailed card. The simpler cell with a name leaves
 * its drawing to a common presenter and adds only the text and its colour.
 */
#include "Game/Screens/ShopScreens/GachaCards.h"

#include "Game/Data/Blueprints/Backpack.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/IconLoadService.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {

std::shared_ptr<ItemAsset> TryCreateItemAsset(const std::shared_ptr<Asset>& asset) {
    if (auto item = std::dynamic_pointer_cast<ItemAsset>(asset)) return item;
    // Null ends up here as well, since casting a null pointer gives null.
    if (!asset || asset->AssetType != AssetDefaultType::Item) return nullptr;
    auto item = std::make_shared<ItemAsset>(asset->AssetId, asset->Amount, asset->AssetType);
    item->Rarity = Rarity::Common;
    item->ForceAddToInventory = true;
    return item;
}

void GachaAssetItemPresenter::BindData(const std::shared_ptr<ItemAsset>& item) {
    icons.Show(item->AssetId, item->AssetType, *View->assetIcon, View->iconContainer);
    if (View->bgImage) View->bgImage->Sprite = assets.GetGachaItemRarityBg(*item);
    if (View->itemTypeIcon) {
        const ItemRecord& record = assets.GetItemRecord(item->AssetId);
        const SynergyRecord* synergy = synergies.TryGetValue(AssetService::GetPrimarySynergyId(&record));
        // One card can be bound to several items in turn, so the icon must be switched off as well
        // as on.
        View->itemTypeIcon->Owner().SetActive(synergy != nullptr);
        if (synergy) View->itemTypeIcon->Sprite = synergy->Icon;
    }
    // Tells the state of the inventory at binding. A caller that binds after the item was granted
    // has to set the marker itself.
    View->assetStatus->SetActive(!inventory.HaveItemWithBlueprintId(item->AssetId));
    subscriptions += View->btnShowInfo->OnClick.Subscribe([this, item] { info.ShowInfo(*item); });
    Localize(View->assetName, DefaultTable, assets.GetName(item->AssetId, item->AssetType));
    View->assetName->Color = assets.GetAssetRarityColor(*item);
    View->starMonoController->SetupStar(user.ResolveRewardInitialLevel(item->InitialLevel));

    const Rarity rarity = AssetService::GetAssetRarity(*item);
    View->vfx->Owner().SetActive(rarity >= Rarity::Legendary);
    if (rarity < Rarity::Legendary) return;
    // Only Legendary and higher get this far; of these, Mythic has an animation of its own.
    View->vfx->Animation().Set(0, rarity == Rarity::Mythic ? "mythic" : "legend", true);
}

void AssetItemWithNamePresenter::BindData(const std::shared_ptr<Asset>& asset) {
    // Created at the first bind and kept for later ones.
    if (!cell) cell = services.Create<CommonAssetItemPresenter>();
    cell->SetView(*View);
    cell->Show(asset);
    Localize(View->assetName, DefaultTable, assets.GetName(asset->AssetId, asset->AssetType));
    View->assetName->Color = assets.GetAssetRarityColor(*asset);
}

} // namespace Game
