#pragma once
// Cards of drawn or offered items: stars, name, glow for high rarities.

#include "Engine/Animation/SkeletonView.h"
#include "Game/Screens/ClaimReward/AssetCells.h"
#include "Game/Screens/InventoryScreens/ItemWidgets.h"

namespace Game {

class InventoryManager;

class GachaAssetItemView final : public AssetItemView {
public:
    Ref<Object> assetStatus; // "New!": the player has never owned one
    Ref<Text> assetName;
    Ref<Image> itemTypeIcon; // its synergy
    Ref<SkeletonView> vfx;
    Ref<StarMonoController> starMonoController;
    REFLECT_DERIVED(GachaAssetItemView, AssetItemView, assetStatus, assetName, itemTypeIcon, vfx, starMonoController)
};
class GachaAssetItemPresenter final : public BaseUIItemPresenter<GachaAssetItemView, std::shared_ptr<ItemAsset>> {
public:
    GachaAssetItemPresenter(const AssetService& assets, const IconLoadService& icons, IAssetInfo& info,
                            const InventoryManager& inventory, const UserDataManager& user,
                            const SynergyBlueprint& synergies)
        : assets(assets), icons(icons), info(info), inventory(inventory), user(user), synergies(synergies) {}
    void BindData(const std::shared_ptr<ItemAsset>& item) override;

private:
    const AssetService& assets;
    const IconLoadService& icons;
    IAssetInfo& info;
    const InventoryManager& inventory;
    const UserDataManager& user;
    const SynergyBlueprint& synergies;
};

// The reward as an item; null if it is none, such as a currency.
std::shared_ptr<ItemAsset> TryCreateItemAsset(const std::shared_ptr<Asset>& asset);

// Cell of any asset, with its name below.
class AssetItemWithNameView final : public AssetItemView {
public:
    Ref<Text> assetName;
    REFLECT_DERIVED(AssetItemWithNameView, AssetItemView, assetName)
};
class AssetItemWithNamePresenter final : public BaseUIItemPresenter<AssetItemWithNameView, std::shared_ptr<Asset>> {
public:
    AssetItemWithNamePresenter(Container& services, const AssetService& assets) : services(services), assets(assets) {}
    void BindData(const std::shared_ptr<Asset>& asset) override;

private:
    Container& services;
    const AssetService& assets;
    std::shared_ptr<CommonAssetItemPresenter> cell;
};

} // namespace Game
