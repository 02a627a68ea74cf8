// The item picker is a virtualised list: its cost doesn't depend on the size of the collection.

#include "Engine/UI/Canvas.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Screens/InventoryScreens/ItemPicker.h"
#include "Ratio.h"
#include "Session.h"

namespace Game {
namespace {

// Compares scrolling through a grid of 2,000 items with scrolling through one of 20, over 100
// frames each. The constructor stores the items in the shared inventory, shows them, runs one
// frame and hides the canvas; Scroll shows it again only for its own duration. This matters
// because one program frame updates both canvases.
struct Picker {
    Object& Screen = Object::Create("Canvas").Add<Canvas>().Owner();
    ItemSalvageArrangeGridAdapter* Grid;
    int Rows;

    // Four matches CellsPerRow below. The count must be at least 4, as Scroll divides by the
    // number of rows.
    explicit Picker(int count) : Rows(count / 4) {
        auto& inventory = Session::Get().Scene->Resolve<InventoryManager>();
        Object& object = Object::Create("picker", &Screen);
        object.Require<RectTransform>().SetSize({900, 800});
        Grid = &object.Add<ItemSalvageArrangeGridAdapter>();
        Grid->CellsPerRow = 4;
        Grid->CellWidth = 196;
        Grid->ItemSize = 212;
        Grid->Content = &Object::Create("content", &object).Require<RectTransform>();
        ItemSalvageArrangeGridAdapter::Items items;
        for (int i = 0; i < count; ++i) {
            // The count is part of the id because both lists share one inventory: picked_20_3 and
            // picked_2000_3 stay separate items.
            const std::string id = Format("picked_{0}_{1}", count, i);
            inventory.AddItemToStorage(id, i % 2 ? "W_Dagger" : "W_Axe", 1, 1, Rarity::Common, "bench", true, false);
            items.push_back(inventory.GetSpecificItem(id));
        }
        Grid->ShowItems(items, {[](const Item&) { return false; }, [](const auto&) {}});
        Session::Get().Program.Frame(0.02f);
        Screen.SetActive(false);
    }
    // Scrolls past the same number of rows in both lists. The other list is disabled meanwhile.
    void Scroll() const {
        Screen.SetActive(true);
        for (int step = 0; step < 100; ++step) {
            const int turn = step % (2 * Rows);
            // The target row runs down and back up: five rows give 0 1 2 3 4 4 3 2 1 0.
            // Multiplying by 4 turns a row into the index of its first item.
            Grid->ScrollTo(4 * (turn < Rows ? turn : 2 * Rows - 1 - turn));
            Session::Get().Program.Frame(0.016f);
        }
        Screen.SetActive(false);
    }
};

} // namespace

RATIO("Pick from 2,000 things, against 20", 1.5, [] {
    auto many = std::make_shared<Picker>(2000), few = std::make_shared<Picker>(20);
    return Ratio{[many] { many->Scroll(); }, [few] { few->Scroll(); }};
});

} // namespace Game
