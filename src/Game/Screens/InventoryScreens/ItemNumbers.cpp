/*
 * Turns an item into the stat rows and modifier rows of its details popup, and animates the stats
 * after the item has changed. Binding stores a value in the StatValue of each row; the count-up
 * later compares these stored values with the item's current ones, so the rows must be bound
 * before it runs. Toggling a modifier's lock shows the item again, which works out the price and
 * the reroll buttons from the new set of locks.
 */
#include "Game/Screens/InventoryScreens/ItemNumbers.h"

#include "Engine/Async/Loop.h"
#include "Engine/Entities/Worlds.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Rules/UserData/Collectibles.h"
#include "Game/Screens/InventoryModule/ItemUpgradeServices.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

void ItemStatsPresenter::BindData(const std::shared_ptr<Item>& item) {
    std::vector<StatsItemModel> rows;
    auto add = [&](Name name, int priority, bool isPercentage, float value, float bonus = 0) {
        StatsItemModel row{.Priority = priority, .StatName = name, .IsPercentage = isPercentage, .StatBonus = bonus};
        row.StatValue->Set(value);
        rows.push_back(std::move(row));
    };
    // Leaves out stats that are unknown, hidden, or zero in both value and bonus. A stat with
    // value 0 and bonus 5 still gets a row.
    auto addOfWeapon = [&](Name name, float value, float bonus) {
        const StatRecord* stat = stats.TryGetValue(name.ToString());
        if (stat && !stat->IsHidden && (value != 0 || bonus != 0))
            add(name, stat->Priority, stat->IsPercentageStatWeapon, value, bonus);
    };
    const World* world = DefaultWorld();
    const StatDictionary& now = item->GetCurrentStatsDict();
    if (item->StaticData->ItemType == Blueprints::ItemType::Weapon) {
        // An equipped item shows its real stats, with the hero's bonuses.
        const auto* inHand = world && item->IsEquipped ? world->Find<StatHashMap>(item->ItemEntity) : nullptr;
        // Null without a world, for an unequipped item, or when no stats are found on its entity;
        // then the item's own stats are shown with a bonus of 0.
        if (inHand) {
            for (const auto& [name, stat] : inHand->Value) addOfWeapon(name, stat.BaseValue, stat.BonusValue());
        } else {
            for (const auto& [name, value] : now) addOfWeapon(name, value, 0);
        }
    } else {
        // Missing stats count as 0. Unlike for weapons, such a row is still shown.
        auto valueOf = [&](Name name) { return now.contains(name) ? now.at(name) : 0; };
        const Name main = item->StaticData->MainStat;
        add(main, 10, stats.GetDataById(item->StaticData->MainStat).IsPercentageStatCharacter, valueOf(main));
        // Just the names are taken from the base sub stats; the numbers come from the current
        // stats.
        for (const auto& [name, base] : item->BaseSubStats) {
            const StatRecord& stat = stats.GetDataById(name.ToString());
            add(name, stat.Priority, stat.IsPercentageStatCharacter, valueOf(name));
        }
    }
    // Highest priority first. Being stable, the sort keeps the main stat, added first with 10,
    // ahead of a sub stat that also has 10.
    std::ranges::stable_sort(rows, std::greater(), &StatsItemModel::Priority);
    View->InitItemAdapter(std::move(rows));
}

// The item is taken by value so that it stays alive across the pauses. Unchanged stats cost no
// time: with a pause of 0.1 and three changed stats, this takes 3 x 0.1 + 0.3 = 0.6 seconds.
Task<> ItemStatsPresenter::CountUp(std::shared_ptr<Item> item, float pause) {
    const std::vector<StatsItemModel> rows = View->Models(); // copied: the view may show another item meanwhile
    bool isChanged = false;
    for (const StatsItemModel& row : rows) {
        // Looked up again in each round, because the item's stats may change during a pause.
        const auto& now = item->GetCurrentStatsDict();
        auto value = now.find(row.StatName);
        if (value == now.end() || std::abs(value->second - row.StatValue->Get()) < 0.001f) continue;
        row.StatValue->Set(value->second);
        isChanged = true;
        co_await Delay(pause);
    }
    if (isChanged) co_await Delay(pause + 0.2f);
}

void ItemExtrasPresenter::BindData(const std::shared_ptr<Item>& item) {
    const int count = static_cast<int>(item->Modifiers.size());
    // Locks are positions, not modifier ids. For an item with two modifiers, a kept lock on index
    // 2 is dropped while locks on 0 and 1 carry over.
    std::erase_if(Locked, [count](int index) { return index >= count; });
    auto lock = [this, item](int index) {
        // Nothing erased means the index wasn't locked, so it is added; this keeps the list free
        // of duplicates, which the size check below relies on.
        if (std::erase(Locked, index) == 0) Locked.push_back(index);
        Show(item);
    };
    std::vector<ModifierStatItemModel> rows;
    for (int i = 0; i < count; ++i) {
        const BonusStatRecord& rolled = item->Modifiers[i];
        const ItemModifierRecord& record = modifiers.GetDataById(rolled.Id);
        rows.push_back({.Index = i,
                        .Level = rolled.PoolLevel,
                        .Record = &record,
                        .StateValue = record.GetLevelValue(rolled.Level),
                        .IsLock = Contains(Locked, i),
                        .OnLockModifier = lock});
    }
    View->InitItemAdapter(std::move(rows));
    Price->Show(count > 0 ? rerolls.GetCost(*item, Locked) : std::vector<CostRecord>(), transactions);
    // Also disables the buttons for an item without modifiers, as 0 < 0 is false.
    for (const Ref<Button>& reroll : Rerolls) reroll->Interactable = static_cast<int>(Locked.size()) < count;
}

} // namespace Game
