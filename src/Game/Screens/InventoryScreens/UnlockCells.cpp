/*
 * Runs the panel that stays open while the player picks backpack cells to unlock. BindData opens
 * it and announces that by signals, each RefreshSlotPresenterSignal brings a new count and price,
 * and both buttons end in Dispose, which takes back what BindData announced. The selection itself
 * lives in BackpackService.
 */
#include "Game/Screens/InventoryScreens/UnlockCells.h"

#include "Engine/UI/EventSystem.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Screens/InventoryModule/BackpackService.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

void InventoryUnlockBackpackChoosePresenter::OnViewReady() {
    subscriptions += View->btnConfirm->OnClick.Subscribe([this] {
        // Started before Dispose, because Dispose clears the selection that is to be bought.
        backpack.OnUpgradeBackpack().Forget();
        Dispose();
    });
    subscriptions += View->btnClose->OnClick.Subscribe([this] { Dispose(); });
}

void InventoryUnlockBackpackChoosePresenter::BindData() {
    subscriptions += signals.Subscribe<RefreshSlotPresenterSignal>([this] { ShowCost(); });
    signals.Fire(HandleManuallyCurrencyHeaderSignal{"UnlockSlot", {StaticValue::CurrencyType::Gold}});
    signals.Fire(OnUpgradeBackpackSignal{true});
    ShowCost();
    SetActiveView(true);
}

void InventoryUnlockBackpackChoosePresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    backpack.Clear();
    // Dispose can run again or before the panel was opened; the closing signals go out only if the
    // panel is visible.
    if (!View || !View->Owner().IsSetActive()) return;
    SetActiveView(false);
    EventSystem::Current().IgnoreDoubleTap();
    signals.Fire(OnUpgradeBackpackSignal{false});
    signals.Fire(HandleManuallyCurrencyHeaderSignal{.IsReturnToCurrentLocation = true});
}

void InventoryUnlockBackpackChoosePresenter::ShowCost() {
    // With 2 cells chosen and a count of 5 this reads "2/5"; a count of 0 switches to the text
    // about levelling up.
    if (const int more = backpack.GetUnlockableSlotCount()) {
        Localize(View->currentSelect, DefaultTable, Texts::UnlockSlotsFormat,
                 Format("{0}/{1}", backpack.GetChooseCount(), more));
    } else {
        Localize(View->currentSelect, DefaultTable, Texts::LevelUpToGetMore);
    }
    View->costAdapter->Show(backpack.GetCurrentListCostRecord(), transactions);
    View->btnConfirm->Interactable = backpack.GetChooseCount() > 0;
}

} // namespace Game
