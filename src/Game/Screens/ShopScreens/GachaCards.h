#pragma once
// Things that were drawn or are offered, on cards of their own: with stars, a name, and light for the rarest.

#include "Engine/Animation/SkeletonView.h"
#include "Game/Screens/ClaimReward/AssetCells.h"
#include "Game/Screens/InventoryScreens/ItemWidgets.h"

namespace Game {

class InventoryManager;

class GachaAssetItemView final : public AssetItemView {
public:
    Ref<Object> assetStatus; // he has never had one
    Ref<Text> assetName;
    Ref<Image> itemTypeIcon; // its set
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

// What a card can show of a reward; null for money and the like.
std::shared_ptr<ItemAsset> TryCreateItemAsset(const std::shared_ptr<Asset>& asset);

// Anything, with its name below.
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
