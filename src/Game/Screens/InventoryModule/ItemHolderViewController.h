#pragma once
// Drag and drop of an item: it lies in the backpack, is held above the grid, or follows the finger outside.
//
//     auto& holder = map.CreateHolderView(placement, &grid);     // map: an InventoryMapController&
//     holder.PutBack();                    // lies where its placement says
//     holder.SnapToAvailablePosition();    // or looks for a free place, and is equipped there
//
// A short tap on a placed item opens its details, a long press picks it up. Released over occupied cells, it stays held
// until a button places it (what is in the way goes to the storage), returns it or puts it away.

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
    const std::vector<int>& OverLay() const { return overlay; } // covered grid cells
    EItemState State() const { return state; }

    void PutBack();                 // at its last position and rotation; without one the view is destroyed
    void SnapToAvailablePosition(); // into the first free place; held if there is none
    void TakeIntoHand(Vector2 pointer);

    // ---- Buttons of a held item
    void OnPlaceItem(bool showToast); // items in the way go to the storage
    void RotateItem();
    void ReturnToStorage();
    void OnCloseView() { PutBack(); }

    void ShowBonuses(); // highlights bonus cells that are covered by other items
    void LetGo();       // the screen closes: the item returns to its last position, or to the storage

    void DisableActive(); // for views that only show the backpack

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

    // True if the item fits at its position. `showMask` colours its cells.
    bool CheckValid(bool showMask);
    // Cells that the item covers with its lower left corner on `corner`. None if some are locked or outside the grid.
    std::optional<std::vector<int>> UnlockedCellsBelow(int corner) const;
    bool CheckPlaceItem(Vector2 pointer); // false: it stays held
    bool IsOverGrid(Vector2 pointer) const;
    void HandleDrag(Vector2 pointer);
    void SnapToNearestSlot();
    // To the nearest position without locked cells, or if there is none, to the nearest unlocked cell. Other items may
    // lie there.
    void SnapToUnlockedCells();
    void SnapTo(int cell);
    void Place();
    void UnEquipItem();
    void PushOut(ItemHolderViewController& other);
    void Remove(); // destroys the view
    void Changed() const;

    void TransitionTo(EItemState next);
    void StartSetting();
    void Focus();
    void SwitchFocusToOtherSettingItem();
    void SetPictureScale(float scale);
    void SetActiveShake(bool active, bool isPulsing = false);

    InventoryMapController* map = nullptr;
    std::vector<Ref<Image>> blocks; // one for each cell of its rotated bounding box, from the lower left, row by row
    struct Bonus {
        Ref<Image> Star;
        int Row = 0, Column = 0; // in the rotated bounding box
    };
    std::vector<Bonus> bonuses;
    Ref<Object> picture;
    std::vector<int> overlay;
    EItemState state = EItemState::None;
    int startCell = -1; // grid cell below its lower left corner; -1 beside the grid
    bool isValid = false, isActive = true;
    double pressed = -1;   // time of the press (Clock::RealTime); -1: not pressed
    Subscription choosing; // items can't be moved while cells are being unlocked
    ItemRotation lastRotation = ItemRotation::Up;
    Vector2 pointerOffset;
    Tween shake;
};

} // namespace Game
