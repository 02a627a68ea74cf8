/*
 * Sets up a game with the inventory screens installed and a payment service whose answer the test
 * holds back, then drives the screens with pointer events. A drag is PickUp, then Carry, then
 * Drop, and these go through Finger, which feeds one event and lets a frame pass. Show opens the
 * screen in which CellOf looks for its cells, while Holder and Slot read the shared runtime data.
 * ExpectOrder then compares the stored items, the current preset and the displayed holders.
 */
#pragma once
// Fixture for the backpack's screens, with a new player's items and a finger.

#include "Engine/UI/EventSystem.h"
#include "Engine/UI/RectTransform.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Rules/Settings/SettingPopup.h"
#include "Game/Screens/InventoryModule/InventoryModule.h"
#include "Game/Screens/InventoryModule/InventoryRuntimeDataManager.h"
#include "Game/Screens/InventoryModule/ItemHolderViewController.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Support/GameScreens.h"

namespace Game {

// Completes payments when the test says so.
struct SlowBank final : IPaymentService {
    // Payments take their task from this one source, so a purchase stays pending until the test
    // completes it.
    CompletionSource<float> Answer;
    std::string_view PaymentType() const override { return "Slow"; }
    bool VerifyCost(const std::string&, float) const override { return true; }
    Task<float> MakePayment(std::string, float) override { return Answer.AsTask(); }
};

struct InventoryScreenTest : GameScreensTest {
    InventoryRuntimeDataManager* runtime = nullptr;
    // Created before the constructor's body runs, so it can be bound there, and kept here so that
    // the test can reach Answer.
    std::shared_ptr<SlowBank> bank = std::make_shared<SlowBank>();

    // Bindings and installers come before Start, and the runtime data is resolved after it.
    InventoryScreenTest() {
        project.Bind<IPaymentService>().FromInstance(bank);
        InstallSettings(project);
        InstallInventoryScreens(project);
        InstallInventoryModuleScene(project);
        Start();
        runtime = &project.Resolve<InventoryRuntimeDataManager>();
    }

    // The counter is shared by all kinds, which keeps ids unique: W_Axe_1 may be followed by
    // W_Hammer_2.
    std::string Add(const std::string& kind) {
        const std::string id = Format("{0}_{1}", kind, ++count);
        Inventory().AddItemToStorage(id, kind, 1, 1, Rarity::Common, "test", true, true);
        return id;
    }
    void Show() {
        Open<InventoryScreenPresenter>(InventoryScreenModel{});
        Frames(5);
    }
    void Close() {
        Press("InventoryScreenView/btnBack");
        Frames(30);
    }
    ItemHolderViewController* Holder(const std::string& id) {
        for (const auto& holder : runtime->BackPackItemsList) {
            if (holder && holder->ItemData.Id == id) return holder;
        }
        return nullptr;
    }
    // Models without an item are skipped. The index of a model is also that of its cell.
    Object& CellOf(const std::string& id) {
        auto& list = Find<InventoryTabAdapter>("InventoryScreenView/inventoryTabAdapter");
        for (size_t i = 0; i < list.Models().size(); ++i) {
            const auto& item = list.Models()[i].InventoryItem;
            if (item && item->Id == id) return *list.CellAt(static_cast<int>(i))->Root;
        }
        throw Error("{0} is not in the list", id);
    }
    static Vector2 PlaceOf(const Object& object) { return object.Get<RectTransform>()->ScreenRect().Center(); }
    Vector2 Slot(int index) { return runtime->InventoryMap[index].View->ScreenRect().Center(); }
    // Finger position at which the held item lies over that cell.
    Vector2 BelowSlot(int index) {
        // For a cell centred at y 300 with a height of 100 this gives y 350.
        return Slot(index) + Vector2{0, runtime->InventoryMap[index].View->ScreenRect().height / 2};
    }

    void Finger(PointerInput::EPhase phase, Vector2 at, int finger = 0) {
        EventSystem::Current().Feed({phase, finger, at, {}});
        Frame();
    }
    // Presses until the item leaves the list or its place.
    void PickUp(Object& object, int finger = 0) {
        // No Up event follows, so the finger stays down until Drop.
        Finger(PointerInput::Down, PlaceOf(object), finger);
        Frames(15);
    }
    void Carry(Vector2 from, Vector2 to, int finger = 0) {
        // The start itself is not sent, and the last step lands exactly on the target: from 0 to
        // 60 the moves go to 10, 20 and so on up to 60.
        for (int i = 1; i <= 6; ++i) Finger(PointerInput::Move, Lerp(from, to, static_cast<float>(i) / 6), finger);
    }
    void Drop(Vector2 at, int finger = 0) { Finger(PointerInput::Up, at, finger); }

    // Each item is stored and displayed once, in the backpack or in the list, and no cell is covered twice.
    void ExpectOrder() {
        const PresetItems& preset = User().GetCurrentPreset();
        std::map<int, std::string> cells;
        for (const auto& [id, item] : Inventory().GetStorageItems()) {
            EXPECT_EQ(item->IsEquipped, preset.contains(id)) << id;
            EXPECT_LE(std::ranges::count_if(runtime->BackPackItemsList,
                                            [&](const auto& holder) { return holder && holder->ItemData.Id == id; }),
                      1)
                << id;
        }
        for (const auto& [id, placement] : preset) {
            // These two checks end the function on failure, because the loop below dereferences
            // the slots.
            ASSERT_TRUE(Inventory().HaveItem(id));
            ASSERT_TRUE(placement.OverLayItemSlots);
            for (const BackPackCellData& cell : placement.OverLayItemSlots->GetList)
                EXPECT_TRUE(cells.emplace(cell.Index, id).second) << cell.Index << " is taken by " << cells[cell.Index];
        }
    }

private:
    int count = 0;
};

} // namespace Game
