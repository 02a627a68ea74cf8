#pragma once
// Creates the item views on the backpack grid and gives them their services.

#include "Engine/Inject/SignalBus.h"
#include "Game/Screens/InventoryModule/ItemHolderViewController.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class AssetService;
class GameSoundServices;
class InventoryManager;
class InventoryRuntimeDataManager;
class MiscParam;
class ToastMessageService;
class UserDataManager;
class VibrateServices;
struct Item;

class InventoryMapController {
public:
    InventoryMapController(const MiscParam& params, AssetService& assets, InventoryRuntimeDataManager& runtime,
                           InventoryManager& inventory, UserDataManager& user, SignalBus& signals,
                           GameSoundServices& sounds, VibrateServices& vibration, ToastMessageService& toasts,
                           ScreenManager& screens)
        : Params(params), Assets(assets), Runtime(runtime), Inventory(inventory), User(user), Signals(signals),
          Sounds(sounds), Vibration(vibration), Toasts(toasts), Screens(screens) {}

    // Distance between neighbouring cells, in screen units.
    Vector2 CellPitch() const;
    ItemHolderViewController& CreateHolderView(const BackpackItemData& placement, Object* parent);
    void CreateDisPlay(ItemHolderViewController& holder); // builds blocks and picture; again after each rotation

    void ShowPreset(); // places all items of the current preset
    ItemHolderViewController& TakeFromStorage(const Item& item);
    void PutOn(const Item& item); // into free cells; held by the player if there are none
    void TakeOff(const Item& item);

    // Called for a tap on an item in the backpack.
    std::function<void(const std::string& itemId)> OpenDetailPopup;

    const MiscParam& Params;
    AssetService& Assets;
    InventoryRuntimeDataManager& Runtime;
    InventoryManager& Inventory;
    UserDataManager& User;
    SignalBus& Signals;
    GameSoundServices& Sounds;
    VibrateServices& Vibration;
    ToastMessageService& Toasts;
    ScreenManager& Screens;
};

} // namespace Game
