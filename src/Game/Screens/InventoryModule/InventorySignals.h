#pragma once
// Signals of backpack, item lists and stats.

#include "Engine/Inject/SignalBus.h"
#include "Game/Rules/Notification/Signals.h"
#include "Game/Rules/UserData/UserProfile.h"

namespace Game {

struct UnlockSlotSignal { // a backpack cell was unlocked
    BackPackCellData CellData;
    int CurrentUnlockSlotCount = 0;
};
struct OnUpgradeBackpackSignal {
    bool state = false; // selection of cells to unlock begins or ends; items can't be moved meanwhile
};
struct CreateItemViewPermissionSignal {
    bool canCreate = false; // false while an item is being placed: no other one can be dragged out of the list
};
struct RefreshSlotPresenterSignal {};
struct RefreshInventorySignal {};
struct RefreshResourceSignal {};
struct RefreshCharacterTabSignal {};
struct TriggerInventoryAbilitySignal {}; // the content of the backpack has changed

inline void DeclareInventorySignals(SignalBus& bus) {
    bus.Declare<UnlockSlotSignal, OnUpgradeBackpackSignal, CreateItemViewPermissionSignal, RefreshSlotPresenterSignal,
                RefreshInventorySignal, RefreshResourceSignal, RefreshCharacterTabSignal, RefreshNoticeSignal,
                TriggerInventoryAbilitySignal>();
}

} // namespace Game
