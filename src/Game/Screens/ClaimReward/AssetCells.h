#pragma once
// Something given, wherever rewards, prices or contents are listed: its picture on the card of its rarity, how much of
// it, and a tap that tells what it is.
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

// One of the player's own things: it opens as it is.
struct PlayerOwnerItemAsset final : ItemAsset {
    explicit PlayerOwnerItemAsset(std::shared_ptr<Item> item)
        : ItemAsset(item->BlueprintId, 1, AssetDefaultType::Item), ItemData(std::move(item)) {
        Rarity = ItemData->Rarity;
        InitialLevel = ItemData->InitialLevel;
    }
    std::shared_ptr<Item> ItemData;
};
// In a list that also tells what was taken already.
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

// What may come: nobody knows how much.
class RewardPoolItemPresenter final : public CommonAssetItemPresenter {
public:
    using CommonAssetItemPresenter::CommonAssetItemPresenter;
    void BindData(const std::shared_ptr<Asset>& asset) override {
        CommonAssetItemPresenter::BindData(asset);
        View->assetValue->Owner().SetActive(false);
    }
};

// Its picture and its words stand in the view; a tap tells what it is.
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

// ---- What it is

struct AssetInfoPopupModel {
    std::string Name, Type, LongDescription; // keys of the texts; of the type what follows "asset_type_"
    TextArguments LongDescriptionArgs{};
    std::string AssetId{}, AssetType{}; // its picture,
    int Level = 0;                      // on a picture that is put together; below 1: none
    std::string IconPath{};             // or another one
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

// An item opens in all its detail, everything else with a few words.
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
