// Unlockable backpack cells, sorting, rarity upgrades, and bonuses of neighbouring items.

#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/InventoryModule/BackpackService.h"
#include "Game/Screens/InventoryModule/InventoryItemFilterService.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Game/Screens/InventoryModule/ItemUpgradeServices.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Checks the rules behind the backpack screens without opening a screen: which closed cells can be
// chosen and at what price, which items a list shows and in what order, and what an upgrade costs
// and promises. MakeMap fills the runtime data that BackpackService works on, and NewItem gives
// each item a chosen age, so the order by time is in the test's hands.
struct InventoryModuleTest : WorldsTest {
    InventoryRuntimeDataManager& Runtime = Get<InventoryRuntimeDataManager>();
    BackpackService& Cells = Get<BackpackService>();

    // Makes 8 rows of 9 cells. Cell 10, for example, is in row 1 and column 1, both counted from
    // 0. Cells are appended, so this is called once per test.
    void MakeMap(std::initializer_list<int> open) {
        Runtime.Columns = 9;
        for (int i = 0; i < 72; ++i)
            Runtime.InventoryMap.push_back(
                {{i, i / 9, i % 9, std::find(open.begin(), open.end(), i) != open.end()}, {}});
    }
    const BackPackCellData& Cell(int index) { return Runtime.InventoryMap[index].Data; }
    // The minute goes into both the id and the time of adding: W_Sword, level 3, minute 3 becomes
    // "W_Sword_3_3". Two items of the same kind, level and minute would share an id.
    std::shared_ptr<Item> NewItem(const std::string& id, int level, Rarity rarity, int minute = 0) {
        auto item = Get<AssetService>().GetItemModel(id, rarity, level, level);
        item->Id = Format("{0}_{1}_{2}", id, level, minute);
        item->AddTime = DateTime(2026, 1, 1) + TimeSpan::Minutes(minute);
        return item;
    }
};

} // namespace

TEST_F(InventoryModuleTest, CellsAreChosenFromTheOpenOnesOutwards) {
    MakeMap({0, 1});
    Cells.RefreshCanOpenSlot();
    auto reach = Runtime.ListSlotCanUnlock;
    std::ranges::sort(reach);
    // Cell 2 is beside 1, cell 9 below 0 and cell 10 below 1. Cell 11 touches an open cell only at
    // a corner and does not count.
    EXPECT_EQ(reach, (std::vector{2, 9, 10}));

    const std::vector<CostRecord> forty{{"gold", 40, "Currency"}};
    // The order matters: 3 can be reached only once 2 is chosen. Three cells at 40 make 120.
    for (int cell : {2, 3, 9}) Cells.ChooseSlot(Cell(cell), forty);
    EXPECT_EQ(Cells.GetCurrentListCostRecord().at(0).CostAmount, 120);
    Cells.UnChooseSlot(Cell(2));
    EXPECT_FALSE(Cells.IsSelected(Cell(3))) << "nothing leads there any more";
    EXPECT_TRUE(Cells.IsSelected(Cell(9)));
    EXPECT_EQ(Cells.GetCurrentListCostRecord().at(0).CostAmount, 40);
}

TEST_F(InventoryModuleTest, ListsAreFilteredAndOrdered) {
    auto& service = Get<InventoryItemFilterService>();
    // The null at the end must be dropped by the service, as the lambda below reads every item it
    // gets back.
    const InventoryItemFilterService::Items all{NewItem("W_Sword", 3, Rarity::Common, 3),
                                                NewItem("W_Bow", 9, Rarity::Rare, 1),
                                                NewItem("E_Coin", 1, Rarity::Epic, 2), nullptr};
    auto ids = [&](const InventoryItemFilterState& state) {
        std::string text;
        for (const auto& item : service.FilterItems(all, state)) text += item->BlueprintId + " ";
        return text;
    };
    // Without a chosen sorting the newest comes first: minutes 3, 2 and 1.
    EXPECT_EQ(ids({}), "W_Sword E_Coin W_Bow ");
    EXPECT_EQ(ids({.SortingType = ItemSortingType::Level}), "W_Bow W_Sword E_Coin ");
    EXPECT_EQ(ids({.SortingType = ItemSortingType::Slot}), "W_Bow W_Sword E_Coin ");
    EXPECT_EQ(ids({.ItemTypeFilter = ItemTypeFilterType::Equipment}), "E_Coin ");
    EXPECT_EQ(ids({.SelectedSynergyIds = {"Steel"}}), "W_Sword W_Bow ");
    EXPECT_EQ(ids({.SelectedRarities = {Rarity::Rare}}), "W_Bow ");
}

TEST_F(InventoryModuleTest, MoreMaterialIsABetterChanceUpToItsCap) {
    const auto item = NewItem("W_Sword", 1, Rarity::Common);
    // The plan is dereferenced unchecked, so this serves only items that can still rise. A Mythic
    // one gets no plan and is asked about separately below.
    auto plan = [&](int fragments, int stars) {
        return *Get<ItemRarityUpgradeService>().TryCreateUpgradePlan(
            *item, {{"evolution_fragment", fragments}, {"star_fragment", stars}});
    };
    EXPECT_FLOAT_EQ(plan(3, 0).TotalChance, 30);
    EXPECT_TRUE(plan(3, 0).IsSelectionWithinCaps);
    // Three fragments give 30 and the stars no more than another 30. The seventh star is not
    // charged, so the cost says 6, but the selection is still reported as beyond its caps.
    EXPECT_FLOAT_EQ(plan(3, 7).TotalChance, 60) << "stars give 30 at most";
    EXPECT_FALSE(plan(3, 7).IsSelectionWithinCaps);
    EXPECT_EQ(plan(3, 7).CostRecords.at(1).CostAmount, 6);
    EXPECT_FLOAT_EQ(plan(9, 2).TotalChance, 90);
    EXPECT_FALSE(plan(0, 0).CanUpgrade());
    EXPECT_FALSE(Get<ItemRarityUpgradeService>().TryCreateUpgradePlan(*NewItem("W_Sword", 1, Rarity::Mythic), {}));
}

TEST_F(InventoryModuleTest, AStarEatsItemsOfTheSameTraitTheOldestFirst) {
    auto& inventory = Get<InventoryManager>();
    auto target = NewItem("W_Sword", 1, Rarity::Common, 9);
    for (auto& item : {target, NewItem("W_Axe", 2, Rarity::Common, 5), NewItem("W_Dagger", 3, Rarity::Common, 4),
                       NewItem("W_Hammer", 2, Rarity::Common, 1), NewItem("W_Bow", 7, Rarity::Common, 2)})
        inventory.AddItemToStorage(item, "dungeon", true);
    auto& stars = Get<ItemStarUpgradeService>();
    const auto offered = stars.GetEligibleMaterialItems(*target, 1);
    EXPECT_EQ(offered.size(), 2u) << "steel, and with one star";
    auto plan = stars.TryCreateUpgradePlan(*target);
    // The sword's initial level would go from 1 to 6. A plan is made even when the gold is
    // missing; it only says so.
    EXPECT_EQ(plan->TargetInitialLevel, 6);
    EXPECT_FALSE(plan->HasEnoughCosts) << "he has no gold";
    // The preview has to be an item of its own. If it changed the target, both sides could show
    // the same damage.
    EXPECT_GT(stars.CreatePreviewAfterUpgrade(*target)->GetCurrentStatsDict()["Damage"],
              target->GetCurrentStatsDict()["Damage"]);
}

} // namespace Game
