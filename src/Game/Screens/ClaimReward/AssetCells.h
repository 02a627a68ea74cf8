#pragma once
// Cells of assets in reward, price and content lists: icon, rarity card, amount. A tap opens the asset's info.
//
//     View->rewards->InitItemAdapter(assets);             // rewards: a GridAssetAdapter or ListAssetAdapter

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/IAssetInfo.h"
#include "Game/Rules/UserData/Types.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/Lists/ListAdapter.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class AssetService;
class IconLoadService;
class UserDataManager;

// An item that the player owns: its info shows the item's real state.
struct PlayerOwnerItemAsset final : ItemAsset {
    explicit PlayerOwnerItemAsset(std::shared_ptr<Item> item)
        : ItemAsset(item->BlueprintId, 1, AssetDefaultType::Item), ItemData(std::move(item)) {
        Rarity = ItemData->Rarity;
        InitialLevel = ItemData->InitialLevel;
    }
    std::shared_ptr<Item> ItemData;
};
// For lists that mark claimed rewards.
struct ClaimedAsset : Asset {
    ClaimedAsset(const Asset& asset, bool isClaimed) : Asset(asset), IsClaimed(isClaimed) {}
    bool IsClaimed = false;
};

class AssetItemView : public TViewMono {
public:
    Ref<Button> btnShowInfo;
    Ref<Image> assetIcon, bgImage;
    Ref<Text> assetValue;
    Ref<Object> claimedMark, iconContainer;
    REFLECT(AssetItemView, btnShowInfo, assetIcon, bgImage, assetValue, claimedMark, iconContainer)
};

class CommonAssetItemPresenter : public BaseUIItemPresenter<AssetItemView, std::shared_ptr<Asset>> {
public:
    CommonAssetItemPresenter(const AssetService& assets, const IconLoadService& icons, IAssetInfo& info)
        : assets(assets), icons(icons), info(info) {}
    void BindData(const std::shared_ptr<Asset>& asset) override;

private:
    void OnViewReady() override;

    const AssetService& assets;
    const IconLoadService& icons;
    IAssetInfo& info;
    std::shared_ptr<Asset> shown;
};

// Cell of a possible reward; shows no amount.
class RewardPoolItemPresenter final : public CommonAssetItemPresenter {
public:
    using CommonAssetItemPresenter::CommonAssetItemPresenter;
    void BindData(const std::shared_ptr<Asset>& asset) override {
        CommonAssetItemPresenter::BindData(asset);
        View->assetValue->Owner().SetActive(false);
    }
};

// Cell whose icon and text are fixed in the template; a tap opens the asset's info.
class FixedAssetItemView final : public AssetItemView {
public:
    REFLECT_DERIVED(FixedAssetItemView, AssetItemView)
};
class FixedAssetItemPresenter final : public BaseUIItemPresenter<FixedAssetItemView, std::shared_ptr<Asset>> {
public:
    explicit FixedAssetItemPresenter(IAssetInfo& info) : info(info) {}
    void BindData(const std::shared_ptr<Asset>& asset) override {
        subscriptions += View->btnShowInfo->OnClick.Subscribe([this, asset] { info.ShowInfo(*asset); });
    }

private:
    IAssetInfo& info;
};

class GridAssetAdapter : public BasicGridAdapter<std::shared_ptr<Asset>, AssetItemView, CommonAssetItemPresenter> {};
class ListAssetAdapter : public BasicListAdapter<std::shared_ptr<Asset>, AssetItemView, CommonAssetItemPresenter> {};

class ListRewardPoolAdapter final
    : public BasicListAdapter<std::shared_ptr<Asset>, AssetItemView, RewardPoolItemPresenter> {};

// ---- Info popup

struct AssetInfoPopupModel {
    std::string Name, Type, LongDescription; // localisation keys; Type without its prefix "asset_type_"
    TextArguments LongDescriptionArgs{};
    std::string AssetId{}, AssetType{}; // selects the icon
    int Level = 0;                      // shown on composed icons; below 1: hidden
    std::string IconPath{};             // used when there is no asset
    REFLECT(AssetInfoPopupModel, Name, Type, LongDescription, AssetId, AssetType, Level, IconPath)
};
class AssetInfoPopupView final : public BaseView {
public:
    Ref<Text> txtName, txtType, txtLongDescription;
    Ref<Image> imgIcon;
    Ref<Object> iconContainer;
    REFLECT_DERIVED(AssetInfoPopupView, BaseView, txtName, txtType, txtLongDescription, imgIcon, iconContainer)
};
class AssetInfoPopupPresenter final : public BasePopupPresenter<AssetInfoPopupView, AssetInfoPopupModel> {
public:
    static constexpr PopupInfo Info{"AssetInfoPopupView", false, true, true};
    explicit AssetInfoPopupPresenter(const IconLoadService& icons) : icons(icons) {}
    Task<> BindData(const AssetInfoPopupModel& model) override;

private:
    const IconLoadService& icons;
};

// Opens the details popup for items, and the info popup for all other assets.
class AssetInfo final : public IAssetInfo {
public:
    AssetInfo(const AssetService& assets, const UserDataManager& user, ScreenManager& screens)
        : assets(assets), user(user), screens(screens) {}
    void ShowInfo(const Asset& asset, int level) override;

private:
    void ShowItem(const Asset& asset);

    const AssetService& assets;
    const UserDataManager& user;
    ScreenManager& screens;
};

} // namespace Game
