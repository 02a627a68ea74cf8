/*
 * Builds the backpack grid, redraws its cells and zooms it to the unlocked area. SpawnMapGrid
 * fills the shared runtime map with one entry per cell; SetUnLockStatus, UpdateSlotsImage and
 * FitIntoFrame then work from that map. A tap on an unlock button changes the selection in the
 * backpack service and fires a signal, whose handler runs SetUnLockStatus before FitIntoFrame,
 * because the zoom depends on isChoosing. Map, item list and callback outlive the grid in the
 * runtime data, so ClearData empties them before a new grid is made.
 */
#include "Game/Screens/InventoryScreens/BackpackTab.h"

#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/InventoryModule/BonusStatsEffectServices.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Game/Screens/InventoryModule/ItemHolderViewController.h"

namespace Game {

void InventoryBackpackSlotView::ChangeSlotImageToFitItemRarity(Rarity rarity) {
    switch (rarity) {
    case Rarity::Common: slotImg->Sprite = uncommon; break;
    case Rarity::Rare: slotImg->Sprite = rare; break;
    case Rarity::Epic: slotImg->Sprite = epic; break;
    case Rarity::Legendary: slotImg->Sprite = legendary; break;
    case Rarity::Mythic: slotImg->Sprite = mythic; break;
    case Rarity::None: break;
    }
}

void BackpackTabPresenter::BindData() {
    // Each handler takes its own copy, because this local lambda is gone when BindData returns.
    auto refresh = [this](bool choosing) {
        SetUnLockStatus(choosing);
        FitIntoFrame(0.3f);
    };
    subscriptions += signals.Subscribe<RefreshSlotPresenterSignal>([this, refresh] { refresh(isChoosing); });
    subscriptions += signals.Subscribe<UnlockSlotSignal>([this, refresh] { refresh(isChoosing); });
    subscriptions += signals.Subscribe<OnUpgradeBackpackSignal>([this, refresh](OnUpgradeBackpackSignal news) {
        // Which cells can be opened is worked out again only when the selection begins; when it
        // ends, the redraw with false is enough.
        if (news.state) backpack.RefreshCanOpenSlot();
        refresh(news.state);
    });
}

namespace {

// Factor between the grid's units and those of its holder. Cell positions are stored unscaled, so
// FitIntoFrame multiplies them by it.
constexpr float gridScale = 192;

// Computes the layout now: positions are needed before the first layout pass.
void SyncWithParents(RectTransform& rect) {
    // Parents go first, since a child's rectangle is computed from its parent's.
    if (RectTransform* parent = rect.Parent()) SyncWithParents(*parent);
    rect.Sync();
}

} // namespace

void BackpackTabPresenter::SpawnMapGrid(bool isShowingLocked) {
    ClearData();
    showLocked = isShowingLocked;
    const Backpack& owned = user.GetBackpack();
    const int columns = ToInt(owned.BackpackMaxSize.x), rows = ToInt(owned.BackpackMaxSize.y);
    const Vector2 pitch = Vector2{1, 1} / params.GridPositionRatio + params.BagDeltaSize;

    grid = Object::Create("InventoryGrid", View->backPackHolder);
    SyncWithParents(grid->Require<RectTransform>());
    grid->SetLocalScale({gridScale, gridScale, 1});
    if (runtime.BackpackGridTransform) SyncWithParents(runtime.BackpackGridTransform->Require<RectTransform>());
    runtime.Columns = columns;
    for (int index = 0; index < rows * columns; ++index) {
        // Cells are numbered row by row: with 5 columns, index 7 is row 1, column 2.
        const int row = index / columns, column = index % columns;
        auto& slot = Instantiate<InventoryBackpackSlotView>(params.InventoryMapAddress, grid);
        slot.Owner().Name = Format("Map_{0}_{1}_{2}", row, column, index);
        slot.grip->Name = Format("Grip_{0}_{1}_{2}", row, column, index);
        // Centres the grid on its origin: 5 columns run from -2 to 2, 4 columns from -1.5 to 1.5.
        const Vector2 place{static_cast<float>(column) - static_cast<float>(columns - 1) / 2,
                            static_cast<float>(row) - static_cast<float>(rows - 1) / 2};
        auto& rect = slot.Owner().Require<RectTransform>();
        rect.AnchoredPosition = place * pitch;
        rect.Sync();
        const BackPackCellData cell{index, row, column, Contains(owned.CurrentBackpackSize, index)};
        runtime.InventoryMap.push_back({cell, Ref(&rect)});
        // Captures the index and looks the cell up at the tap, so no reference into the growing
        // map is kept.
        slot.btnUnlock->OnClick.Add([this, index] { OnClickSlot(runtime.InventoryMap[index].Data); });
    }
    runtime.OnResetSlotImage = [this] { UpdateSlotsImage(); };
    runtime.Frame = *View->frame->Get<RectTransform>();
    SetUnLockStatus(false);
    // Zero seconds sets scale and position at once, before any item is placed on the grid.
    FitIntoFrame(0);
}

// Finds the box around the unlocked cells, widens it during a selection, derives a zoom from it
// and applies that zoom to the cell layer and the item layer. All measures are in the holder's
// units at scale 1.
void BackpackTabPresenter::FitIntoFrame(float seconds) {
    if (!grid) return;
    Vector2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY}; // centres of the outermost cells
    for (const BackpackCell& cell : runtime.InventoryMap) {
        if (!cell.Data.IsUnlocked) continue;
        const Vector2 middle = cell.View->AnchoredPosition * gridScale;
        low = {std::min(low.x, middle.x), std::min(low.y, middle.y)};
        high = {std::max(high.x, middle.x), std::max(high.y, middle.y)};
    }
    // Without an unlocked cell the limits are still infinite and the zoom stays as it is. Past
    // this point the map has at least one cell, which front() and back() below rely on.
    if (low.x > high.x) return;
    // Half a cell stays visible around them. While cells are being selected, all that the player could select are visible
    // from the start: the grid must not move between two taps.
    const Vector2 pitch = (Vector2{1, 1} / params.GridPositionRatio + params.BagDeltaSize) * gridScale;
    if (isChoosing) {
        // With 3 cells left to unlock the box grows by 3 cells to each side, but not beyond the
        // first and last cell of the grid. The minimum of 1 keeps the neighbouring cells in view
        // when the count is 0.
        const Vector2 reach = pitch * static_cast<float>(std::max(backpack.GetUnlockableSlotCount(), 1));
        const Vector2 first = runtime.InventoryMap.front().View->AnchoredPosition * gridScale;
        const Vector2 last = runtime.InventoryMap.back().View->AnchoredPosition * gridScale;
        low = {std::max(low.x - reach.x, first.x), std::max(low.y - reach.y, first.y)};
        high = {std::min(high.x + reach.x, last.x), std::min(high.y + reach.y, last.y)};
    }
    // The limits are cell centres, so one pitch is needed to reach the outer edges and a second
    // one adds the half cell on both sides. Three unlocked columns have centres 2 pitches apart
    // and show 4 pitches, or 3 while selecting.
    const Vector2 shown = high - low + pitch * (isChoosing ? 1.f : 2.f), frame = runtime.Frame->Size();
    // The tighter axis decides, so that the whole box fits. The scale never drops below 1, even if
    // the box is larger than the frame.
    const float scale = std::max(std::min(frame.x / shown.x, frame.y / shown.y), 1.f);
    // Limits the offset so that the grid's edge never comes into the frame.
    const Vector2 middle = (low + high) / 2 * scale, most = frame * ((scale - 1) / 2);
    // A frame 1000 wide at scale 1.5 allows an offset of up to 250 either way; at scale 1 nothing
    // may move.
    const Vector2 place{std::clamp(-middle.x, -most.x, most.x), std::clamp(-middle.y, -most.y, most.y)};
    // Both layers get the same scale and place, otherwise the items would drift off their cells.
    for (Object* layer : {View->backPackHolder.Get(), runtime.BackpackGridTransform.Get()}) {
        if (!layer) continue;
        // Stops a zoom that is still running, so that two tweens don't write to the same layer;
        // the new one starts from wherever the layer is now.
        Tweens::Kill(layer);
        auto& rect = layer->Require<RectTransform>();
        const Vector2 from = rect.AnchoredPosition;
        const float before = layer->LocalScale().x;
        auto set = [&rect, from, place, before, scale](float share) {
            const float now = Lerp(before, scale, share);
            rect.Owner().SetLocalScale({now, now, 1});
            rect.AnchoredPosition = Lerp(from, place, share);
            rect.Sync();
        };
        seconds > 0 ? void(Tween::Float(0, 1, seconds, set).SetUnscaled().SetOwner(Ref(*layer))) : set(1);
    }
}

bool BackpackTabPresenter::LetGo() {
    // Read before the loop, since letting go can change what is selected.
    const bool isHeld = runtime.CurrentSelectItemView != nullptr;
    // Walks over a copy, so the loop stays valid if a holder changes the list.
    for (const auto& holder : std::vector(runtime.BackPackItemsList)) {
        if (holder) holder->LetGo();
    }
    return isHeld;
}

void BackpackTabPresenter::ClearData() {
    LetGo();
    runtime.ClearBackpackMap();
    runtime.ClearBackpackItems();
    runtime.OnResetSlotImage = nullptr;
    // SetUnLockStatus hangs the overlay under the grid. It has to move back to the view first, or
    // it would be destroyed together with the grid.
    if (View && View->backpackDarkOverlay) View->backpackDarkOverlay->SetParent(&View->Owner());
    if (grid) grid->Destroy();
    grid = {};
}

// Switches the selection mode on or off and redraws every cell for it. The mode is stored even
// without a grid.
void BackpackTabPresenter::SetUnLockStatus(bool choosing) {
    isChoosing = choosing;
    if (!grid) return;
    for (const BackpackCell& cell : runtime.InventoryMap) {
        InventoryBackpackSlotView& slot = ViewOf(cell);
        const bool isOpen = cell.Data.IsUnlocked, isChosen = backpack.IsSelected(cell.Data);
        // A chosen cell stays tappable so that it can be given back, even when no further cell may
        // be chosen.
        const bool isOffered = choosing && !isOpen &&
                               (isChosen || (backpack.IsContains(cell.Data) && backpack.HasAvailableSlotToChoose()));
        slot.Owner().SetActive(isOpen || showLocked);
        slot.slotImg->Owner().SetActive(isOpen);
        slot.isLockImg->SetActive(!isOpen);
        slot.btnUnlock->Owner().SetActive(isOffered);
        slot.unlockFuncImg->Sprite = isChosen ? slot.isChooseImg : slot.isUnlockable;
        slot.upgradeCostAdapter->Owner().SetActive(!isChosen);
        // All offered cells show the same price, that of the next cell, whichever one it will be.
        if (isOffered && !isChosen) slot.upgradeCostAdapter->Show(backpack.GetNextSlotCost(), transactions);
    }
    // Selectable cells are drawn above the dark overlay.
    if (Object* shade = View->backpackDarkOverlay) {
        shade->SetActive(choosing);
        shade->SetParent(grid.Get());
        shade->Get<RectTransform>()->Pin({0.5f, 0.5f}, {}, View->backPackHolder->Get<RectTransform>()->Size());
        // Undoes the grid's own scale, so that the size taken from the holder is right.
        shade->SetLocalScale({1 / grid->LocalScale().x, 1 / grid->LocalScale().y, 1});
        shade->SetAsLast();
        for (const BackpackCell& cell : runtime.InventoryMap) {
            if (choosing && ViewOf(cell).btnUnlock->Owner().IsSetActive()) cell.View->Owner().SetAsLast();
        }
    }
    UpdateSlotsImage();
}

// Resets all cells first, then paints those under items. The rarity changes the sprite and the
// bonus changes the colour, so a cell can show both.
void BackpackTabPresenter::UpdateSlotsImage() {
    for (const BackpackCell& cell : runtime.InventoryMap) {
        ViewOf(cell).slotImg->Sprite = ViewOf(cell).normal;
        ViewOf(cell).slotImg->Color = {1, 1, 1, 1};
    }
    for (const auto& holder : runtime.BackPackItemsList) {
        // An item may have left the inventory while its holder is still listed; its record must
        // not be read then.
        if (!holder || !inventory.HaveItem(holder->ItemData.Id)) continue;
        holder->ShowBonuses();
        if (holder->State() == EItemState::BackpackSettingState) {
            for (int cell : BonusCellsOf(inventory.GetItemRecord(holder->ItemData.BlueprintId), rules))
                ViewOf(runtime.InventoryMap.at(cell)).slotImg->Color = {1, 0.85f, 0.3f, 1};
        }
        const Rarity rarity = inventory.GetSpecificItem(holder->ItemData.Id)->Rarity;
        for (int cell : holder->OverLay()) ViewOf(runtime.InventoryMap[cell]).ChangeSlotImageToFitItemRarity(rarity);
    }
}

void BackpackTabPresenter::OnClickSlot(const BackPackCellData& cell) {
    if (backpack.IsSelected(cell)) {
        backpack.UnChooseSlot(cell);
    } else if (!backpack.HasAvailableSlotToChoose()) {
        return toasts.ShowText(Texts::ToastMesLevelRequired, user.PlayerLevelValue() + 1);
    } else {
        // The player must be able to pay for the cells chosen so far plus this one: with 100 and
        // 150 already chosen and 200 for the next, 450 is checked. Nothing is paid here.
        std::vector<CostRecord> total = backpack.GetCurrentListCostRecord();
        InventoryRuntimeDataManager::AddCost(total, backpack.GetNextSlotCost());
        if (!pay.VerifyCosts(total)) return pay.TellMissing(total);
        backpack.ChooseSlot(cell, backpack.GetNextSlotCost());
    }
    // Has to come before the signal, whose handler draws the cells from the refreshed state.
    backpack.RefreshCanOpenSlot();
    signals.Fire<RefreshSlotPresenterSignal>();
}

} // namespace Game
