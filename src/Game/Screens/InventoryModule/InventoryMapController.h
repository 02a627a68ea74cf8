#pragma once
// Makes the items of the backpack screens, and knows everybody whom they need.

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

    // From cell to cell, in units of the screen.
    Vector2 CellPitch() const;
    ItemHolderViewController& CreateHolderView(const BackpackItemData& placement, Object* parent);
    void CreateDisPlay(ItemHolderViewController& holder); // its blocks and its picture, anew when it was turned

    void ShowPreset(); // everything lies in the backpack as he has left it
    ItemHolderViewController& TakeFromStorage(const Item& item);
    void PutOn(const Item& item); // where there is room, or into the player's hand
    void TakeOff(const Item& item);

    // What a tap on a lying item opens.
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
