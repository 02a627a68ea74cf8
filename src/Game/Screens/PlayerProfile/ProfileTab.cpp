/*
 * Fills the profile tab from the wallet, the inventory and the user data, and opens a popup for
 * each of its three buttons. BindData writes the texts and the hero once, then relies on
 * RefreshResourceSignal to redraw the purse while the tab is bound. The synergy groups are drawn
 * by BindData and not by that signal, so a change of resources leaves them as they are.
 */
#include "Game/Screens/PlayerProfile/ProfileTab.h"

#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/HeroScreens/HeroScreens.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Game/Screens/PlayerProfile/CodePopups.h"
#include "Game/Screens/PlayerProfile/LevelBonusPopup.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

void ProfileTabPresenter::OnViewReady() {
    subscriptions +=
        View->inviteBtn->OnClick.Subscribe([this] { screens.OpenScreen<InviteFriendPopupPresenter>().Forget(); });
    subscriptions +=
        View->couponBtn->OnClick.Subscribe([this] { screens.OpenScreen<RedemCodePopupPresenter>().Forget(); });
    subscriptions +=
        View->openBonus->OnClick.Subscribe([this] { screens.OpenScreen<LevelBonusPopupPresenter>().Forget(); });
}

void ProfileTabPresenter::BindData() {
    subscriptions += signals.Subscribe<RefreshResourceSignal>([this] { ShowPurse(); });
    ShowPurse();
    View->nameTxt->Value = user.UserName().Get();
    // Can be null when no hero is selected; the grade then reads 0.
    const Character* hero = user.GetSelectedCharacter();
    ShowSelectedHero(*View->hero, user);
    View->heroGradeTxt->Value = std::to_string(hero ? static_cast<int>(hero->CurrentLevel) : 0);
    Localize(View->levelTxt, DefaultTable, Texts::ProfileLevel, user.PlayerLevelValue());
    View->powerTxt->Value = Format("<sprite name=\"power\"><space=0.25em>{0}", user.PlayerPower().Get());
    ShowItemsBySynergy();
}

// Rebuilds the whole list on each call: currencies first, then ticket groups. Nothing is patched
// in place, so it can be called at any time after the view is set.
void ProfileTabPresenter::ShowPurse() {
    const auto tell = TellWith(&info);
    std::vector<StorageItemModel> owned;
    for (const auto& [id, currency] : wallet.GetAllBalances()) {
        // A currency with a zero balance gets no cell.
        if (currency->Get() != 0) owned.push_back({.Id = id, .Value = currency->Get(), .OnShowInfo = tell});
    }
    for (const TicketGroupInfo& tickets : inventory.GetTicketGroupCounts())
        owned.push_back({.Id = tickets.BlueprintId,
                         .AssetType = StaticValue::AssetDefaultType::Ticket,
                         .Value = tickets.Count,
                         .Level = tickets.Level,
                         .OnShowInfo = tell});
    View->storageItemAdapter->InitItemAdapter(std::move(owned));
}

// Sorted by rarity, then in storage order.
void ProfileTabPresenter::ShowItemsBySynergy() {
    std::vector<std::shared_ptr<Item>> items;
    for (const auto& [id, item] : inventory.GetStorageItems()) items.push_back(item);
    // Highest rarity first. The sort must be stable to keep storage order among equals: rarities
    // A1, B3, C1, D3 come out as B, D, A, C.
    std::ranges::stable_sort(items, std::greater(), &Item::Rarity);
    // The groups come from the layout, and each one picks its items by its object's name. An item
    // with two traits is listed and counted in both groups; one whose traits match no group is not
    // shown.
    for (ItemTypeToSynergy* set : View->Owner().GetAllInChildren<ItemTypeToSynergy>(true)) {
        AssetList mine;
        for (const auto& item : items) {
            // An item without static data has no traits to test, so it is skipped.
            if (!item->StaticData || !Contains(item->StaticData->Traits, set->Owner().Name)) continue;
            mine.push_back(std::make_shared<PlayerOwnerItemAsset>(item));
        }
        // Must come before the move below, which leaves the list unspecified.
        set->quantity->Value = std::to_string(mine.size());
        set->adapter->InitItemAdapter(std::move(mine));
    }
}

} // namespace Game
