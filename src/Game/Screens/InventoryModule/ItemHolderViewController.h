#pragma once
// An item as the player moves it about: it lies in the backpack, is held over the grid, or hangs at his finger outside.
//
//     auto& holder = map.CreateHolderView(placement, &grid);     // map: an InventoryMapController&
//     holder.PutBack();                                          // lies where its placement says
//     holder.SnapToAvailablePosition();                          // or looks for a free place, and is equipped there
//
// A short tap on a lying item tells about it, a long one picks it up. Whatever lies where it is put down goes back to the
// storage when the player says so by the button; else the item stays in his hand.

#include "Engine/Animation/Tween.h"
#include "Engine/Base/Subscription.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Pointer.h"
#include "Game/Rules/UserData/UserProfile.h"

namespace Game {

class InventoryMapController;

enum class EItemState { None, BackpackPlacedState, BackpackSettingState, InventorySettingState };

class ItemHolderViewController final : public Component,
                                       public IPointerDown,
                                       public IPointerUp,
                                       public IPointerExit,
                                       public IPointerClick,
                                       public IBeginDrag,
                                       public IDrag,
                                       public IEndDrag {
public:
    float hoverThreshold = 0.2f, scaleMultiplier = 1.1f, scaleDuration = 0.15f, delayBetweenShakes = 0.5f;
    REFLECT(ItemHolderViewController, hoverThreshold, scaleMultiplier, scaleDuration, delayBetweenShakes)

    BackpackItemData ItemData;
    const std::vector<int>& OverLay() const { return overlay; } // cells of the grid on which it lies now
    EItemState State() const { return state; }

    void PutBack();                 // where it lay, as it lay; one that never lay anywhere goes
    void SnapToAvailablePosition(); // or into the player's hand when there is no room
    void TakeIntoHand(Vector2 pointer);

    // ---- The buttons of whoever holds it
    void OnPlaceItem(bool showToast); // what is in the way goes back to the storage
    void RotateItem();
    void ReturnToStorage();
    void OnCloseView() { PutBack(); }

    void ShowBonuses(); // the cells that it favours light up when something lies there
    void LetGo();       // the screen closes: what he held lies where he took it, or in the storage

    void DisableActive(); // only to be looked at

    void Update() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerExit(PointerEvent&) override { pressed = -1; }
    void OnPointerClick(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    friend class InventoryMapController;

    // Looks at the cells below, and colours its own if they are to be seen.
    bool CheckValid(bool showMask);
    bool CheckPlaceItem(Vector2 pointer); // false when it stays in the hand
    bool IsOverGrid(Vector2 pointer) const;
    void HandleDrag(Vector2 pointer);
    void SnapToNearestSlot();
    void SnapTo(int cell);
    void Place();
    void UnEquipItem();
    void PushOut(ItemHolderViewController& other);
    void Remove(); // from the screen
    void Changed() const;

    void TransitionTo(EItemState next);
    void StartSetting();
    void Focus();
    void SwitchFocusToOtherSettingItem();
    void SetPictureScale(float scale);
    void SetActiveShake(bool active, bool isPulsing = false);

    InventoryMapController* map = nullptr;
    std::vector<Ref<Image>> blocks; // one for each cell of its turned box, row by row from below
    struct Bonus {
        Ref<Image> Star;
        int Row = 0, Column = 0; // in its turned box
    };
    std::vector<Bonus> bonuses;
    Ref<Object> picture;
    std::vector<int> overlay;
    EItemState state = EItemState::None;
    int startCell = -1; // below its lower left corner; -1 beside the grid
    bool isValid = false, isActive = true;
    double pressed = -1;   // since when a finger is on it; below 0 there is none
    Subscription choosing; // it lies still while cells are being opened
    ItemRotation lastRotation = ItemRotation::Up;
    Vector2 pointerOffset;
    Tween shake;
};

} // namespace Game
