/*
 * Declares the tab's view, its presenter and the component for one synergy group. BindData fills
 * everything, while ShowPurse can also run by itself when resources change. The groups are not
 * fields of ProfileTabView: the presenter finds them among the view's children, so a new group
 * needs an object with the right name and no new field.
 */
#pragma once
// Profile tab: name, level, power, currencies, and items grouped by synergy.

#include "Engine/Animation/SkeletonView.h"
#include "Game/Screens/ClaimReward/RewardService.h"
#include "Game/Screens/InventoryScreens/StorageTab.h"

namespace Game {

class UserDataManager;

// The player's items of one synergy. The object's name is the synergy's id.
class ItemTypeToSynergy final : public TViewMono {
public:
    // Size of the list in `adapter`; the two are set together.
    Ref<Text> quantity;
    Ref<ClaimRewardAdapter> adapter;
    REFLECT(ItemTypeToSynergy, quantity, adapter)
};

class ProfileTabView final : public TViewMono {
public:
    Ref<Text> nameTxt, levelTxt, powerTxt, heroGradeTxt;
    Ref<StorageItemAdapter> storageItemAdapter;
    Ref<Button> inviteBtn, couponBtn, openBonus;
    Ref<SkeletonView> hero;
    REFLECT(ProfileTabView, nameTxt, levelTxt, powerTxt, heroGradeTxt, storageItemAdapter, inviteBtn, couponBtn,
            openBonus, hero)
};

class ProfileTabPresenter final : public BaseUIItemPresenter<ProfileTabView> {
public:
    ProfileTabPresenter(WalletManager& wallet, ScreenManager& screens, UserDataManager& user,
                        InventoryManager& inventory, SignalBus& signals, IAssetInfo& info)
        : wallet(wallet), screens(screens), user(user), inventory(inventory), signals(signals), info(info) {}
    void BindData() override;

private:
    void OnViewReady() override;
    void ShowPurse();
    void ShowItemsBySynergy();

    // References only: the services must outlive the tab.
    WalletManager& wallet;
    ScreenManager& screens;
    UserDataManager& user;
    InventoryManager& inventory;
    SignalBus& signals;
    IAssetInfo& info;
};

} // namespace Game
