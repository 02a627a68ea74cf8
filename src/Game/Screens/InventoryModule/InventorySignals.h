#pragma once
// News between the backpack, the lists of items and whatever shows numbers of them.

#include "Engine/Inject/SignalBus.h"
#include "Game/Rules/Notification/Signals.h"
#include "Game/Rules/UserData/UserProfile.h"

namespace Game {

struct UnlockSlotSignal { // a cell of the grid has been opened
    BackPackCellData CellData;
    int CurrentUnlockSlotCount = 0;
};
struct OnUpgradeBackpackSignal {
    bool state = false; // cells are being chosen to be opened; items lie still meanwhile
};
struct CreateItemViewPermissionSignal {
    bool canCreate = false; // false while an item is being set
};
struct RefreshSlotPresenterSignal {};
struct RefreshInventorySignal {};
struct RefreshResourceSignal {};
struct RefreshCharacterTabSignal {};
struct TriggerInventoryAbilitySignal {}; // the backpack holds something else now

inline void DeclareInventorySignals(SignalBus& bus) {
    bus.Declare<UnlockSlotSignal, OnUpgradeBackpackSignal, CreateItemViewPermissionSignal, RefreshSlotPresenterSignal,
                RefreshInventorySignal, RefreshResourceSignal, RefreshCharacterTabSignal, RefreshNoticeSignal,
                TriggerInventoryAbilitySignal>();
}

} // namespace Game
