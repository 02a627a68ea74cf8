#pragma once
// The player's own page: his name, level and power, everything in his purse, and his things by the set they belong to.

#include "Game/Screens/ClaimReward/RewardService.h"
#include "Game/Screens/InventoryScreens/StorageTab.h"

namespace Game {

class UserDataManager;

// What he has of a set. The object is called after it.
class ItemTypeToSynergy final : public TViewMono {
public:
    Ref<Text> quantity;
    Ref<ClaimRewardAdapter> adapter;
    REFLECT(ItemTypeToSynergy, quantity, adapter)
};

class ProfileTabView final : public TViewMono {
public:
    Ref<Text> nameTxt, levelTxt, powerTxt, heroGradeTxt;
    Ref<StorageItemAdapter> storageItemAdapter;
    Ref<Button> inviteBtn, couponBtn, openBonus;
    REFLECT(ProfileTabView, nameTxt, levelTxt, powerTxt, heroGradeTxt, storageItemAdapter, inviteBtn, couponBtn,
            openBonus)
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

    WalletManager& wallet;
    ScreenManager& screens;
    UserDataManager& user;
    InventoryManager& inventory;
    SignalBus& signals;
    IAssetInfo& info;
};

} // namespace Game
