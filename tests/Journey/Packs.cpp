/*
 * Makes a repeatable set of finds for a level and packs it into a grid of 9 columns and 8 rows,
 * where a cell's number is row * 9 + column. PackingTable takes a snapshot of the stored items and
 * works out beforehand where each can lie; Fill turns an order of things into a layout, and Reckon
 * estimates the strength of a layout. The careful search changes that order and keeps what Worth
 * rates higher. Outfit uses the careless packing to find out how far the finds must be improved,
 * and Pack writes the chosen layout into the game's backpack. Layouts point into the table that
 * made them, so the table has to outlive them.
 */
#include "Journey/Packs.h"

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/Data/Constants/StaticValue.h"
#include "Game/Rules/UserData/BackpackShapes.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/SynergyManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Kit/Utilities/Extensions.h"

#include <bitset>
#include <numeric>

using namespace Game;

namespace {

using Cells = std::bitset<72>;

struct Way { // in which a thing can lie
    ItemRotation Rotation = ItemRotation::Up;
    // The top left cell of the rotated shape's box, which need not be a covered cell itself.
    int Start = 0;
    // Covered cells are taken from other things; favoured ones stay free for them, and bonuses
    // count what lies there.
    Cells Covered, Favoured;
};

struct Thing {
    std::string Id;
    const ItemRecord* Kind = nullptr;
    bool IsWeapon = false;
    float Power = 0;      // the number that is written on it
    // Stays 0 for things that are no weapons, so Reckon can add it up without asking.
    float Damage = 0;     // a second, before anything helps it
    StatDictionary Gives; // to the hero
    int Size = 0;         // cells that it needs, those it favours too
    std::vector<Way> Ways;
};

// Both pointers lead into PackingTable::things and are owned there.
struct Placed {
    const Thing* What;
    const Way* Lies;
};
using Layout = std::vector<Placed>;

// What the rules for places give, as their descriptions say.
struct Gift {
    std::string_view Rule;
    Name Stat;
    float Value;
};
// Value is given once for each time that Count returns. The name must match an entry of the item's
// InventoryAbilities; abilities that are not listed here add nothing to the estimate.
const Gift gifts[] = {{"warm_neighbours", StatName::Armor, 0.04f},
                      {"full_table", StatName::MaxHealth, 0.08f}, // of all health
                      {"top_shelf", StatName::CriticalStrikeChance, 0.03f},
                      {"handy_side", StatName::AttackSpeed, 0.05f},
                      {"lamplight", StatName::Damage, 0.03f},
                      {"powder_trail", StatName::CriticalStrikeDamage, 0.05f},
                      {"deep_pocket", StatName::MaxHealth, 15},
                      {"corner_seat", StatName::MaxHealth, 16},
                      {"in_step", StatName::AttackSpeed, 0.04f}};

// Finds the place of everything, and reckons what that makes of him.
class PackingTable {
public:
    PackingTable(Player& player)
        : user(player.Get<UserDataManager>()), inventory(player.Get<InventoryManager>()),
          synergies(player.Get<SynergyBlueprint>()), rules(player.Get<InventoryRuleBlueprint>()) {
        // The open cells must be known before the things are looked at, because Look drops the
        // ways that cover a closed cell.
        for (int cell : user.GetBackpack().CurrentBackpackSize) open.set(cell);
        for (auto& [id, item] : inventory.GetStorageItems()) things.push_back(Look(*item));
    }

    Layout PackCarelessly() const {
        std::vector<int> order(things.size());
        std::iota(order.begin(), order.end(), 0);
        // The sort is stable, so things of equal power keep the order of the storage and the
        // result can be repeated.
        std::ranges::stable_sort(order, std::greater(), [&](int i) { return things[i].Power; });
        return Fill(order, false);
    }

    // Moves things to the front and the back until nothing has helped for long.
    Layout PackWell() const {
        // A fixed index gives the same search for the same things.
        RandomStream chance = RandomStream::FromIndex(7);
        std::vector<int> order(things.size()), best;
        std::iota(order.begin(), order.end(), 0);
        std::ranges::stable_sort(order, std::greater(), [&](int i) { return things[i].Damage; });
        // The marker starts behind everything, so that at first nothing is left out on purpose.
        // Being moved like a thing, it lets the search try layouts that leave weak things in the
        // bag.
        order.push_back(Enough);
        Layout found = Fill(best = order, true);
        // Ends after 6000 tries, or sooner when about 2500 in a row have brought nothing better.
        for (int tries = 0, idle = 0; tries < 6000 && idle < 2500; ++tries, ++idle) {
            order = best;
            const int count = static_cast<int>(order.size());
            for (int moves = chance.NextInt(1, 4); moves > 0; --moves) {
                const int thing = order[chance.NextInt(count)];
                std::erase(order, thing);
                // The erased thing is unique in the order, so one place has become free and even
                // the last position drawn is valid. What is moved lands among the first 16, where
                // it still finds room; the others slide back.
                order.insert(order.begin() + chance.NextInt(std::min(count, 16)), thing);
            }
            Layout layout = Fill(order, true);
            // A layout that is merely as good is dropped too, and the next try starts again from
            // the best order.
            if (Worth(layout) <= Worth(found)) continue;
            found = std::move(layout), best = order, idle = 0;
        }
        return found;
    }

    // Sums up what the things give, then the rules for places, then the synergies. The order
    // matters: synergies need the finished counts of traits and cells.
    PackStrength Reckon(const Layout& layout) const {
        const StatDictionary& hero = user.GetSelectedCharacter()->CurrentStats;
        auto of = [&](Name stat) { return hero.contains(stat) ? hero.at(stat) : 0; };
        StatDictionary flat, share; // added, and in per cent of it
        // Stats listed here are multiplied at the end, and synergies raise their share; for other
        // stats a synergy's value is simply added.
        for (Name stat : {StatName::Damage, StatName::AttackSpeed, StatName::MaxHealth}) share[stat] = 1;
        float damage = 0;
        Cells covered;
        int used = 0;
        std::map<std::string_view, int> traits;
        std::string names;
        for (const auto& [thing, way] : layout) {
            // Drops the first two characters of the id, so an id needs at least two.
            names += (names.empty() ? "" : " ") + thing->Kind->Id.substr(2);
            damage += thing->Damage;
            covered |= way->Covered;
            used += thing->Size;
            for (const auto& [stat, value] : thing->Gives) flat[stat] += value;
            for (const std::string& trait : thing->Kind->Traits) ++traits[trait];
        }
        for (const Placed& one : layout) {
            for (const std::string& rule : one.What->Kind->InventoryAbilities) {
                const Gift* gift = std::ranges::find(gifts, std::string_view(rule), &Gift::Rule);
                if (gift == std::end(gifts)) continue;
                // Shares from places add up before synergies multiply them: two things that each
                // meet full_table once make 1 + 0.08 + 0.08 = 1.16.
                const float times = static_cast<float>(Count(one, rules.GetDataById(rule), layout));
                (rule == "full_table" ? share : flat)[gift->Stat] += times * gift->Value;
            }
        }
        // Returns the last level whose requirement is met, or null. This is the highest one as
        // long as the record lists its levels in rising order.
        auto reached = [&](const SynergyRecord& synergy) {
            const SynergyLevel* level = nullptr;
            for (const SynergyLevel& next : synergy.SynergyLevels) {
                if (traits[synergy.Id] >= next.Requirement.RequirementValue) level = &next;
            }
            return level;
        };
        // Counted in a pass of its own, since a payout by SynergyAmount needs the final number,
        // whichever synergy comes first.
        int active = 0;
        for (const auto& [id, synergy] : synergies) active += reached(synergy) != nullptr;
        for (const auto& [id, synergy] : synergies) {
            const SynergyLevel* level = reached(synergy);
            if (!level) continue;
            const SynergyCalculate& what = level->SynergyCalculate;
            // Empty slots are the open cells less the Size of what is laid, favoured cells
            // included. Where favoured areas overlap this can fall below zero, and then the loop
            // below pays nothing.
            const int count = what.CalculateType == SynergyPayout::ItemTypeAmount  ? traits[what.CalculateId]
                              : what.CalculateType == SynergyPayout::SynergyAmount ? active
                              : what.CalculateType == SynergyPayout::EmptySlotAmount
                                  ? static_cast<int>(open.count()) - used
                                  : static_cast<int>(of(StatName::MaxHealth));
            const Name stat = level->BonusSynergy.ModifierId;
            // Whole payouts only: a count of 7 with a CalculateValue of 3 pays twice. With a
            // modifier of 0.1 a shared stat then grows by 1.1 * 1.1 = 1.21. The lower bound of 1
            // prevents a division by zero.
            for (int times = count / std::max(what.CalculateValue, 1); times > 0; --times) {
                if (share.contains(stat))
                    share[stat] *= 1 + level->BonusSynergy.ModifierValue;
                else
                    flat[stat] += level->BonusSynergy.ModifierValue;
            }
        }
        auto value = [&](Name stat) { return (of(stat) + flat[stat]) * (share.contains(stat) ? share[stat] : 1); };
        // The average over many blows: a chance of 0.25 with a critical damage of 0.6 gives 1.15.
        // Chance above 1 is worth nothing more.
        const float critical =
            1 + std::min(value(StatName::CriticalStrikeChance), 1.f) * value(StatName::CriticalStrikeDamage);
        // Armour is the part of a blow that is held off: 0.5 doubles the health. The cap of 0.6
        // limits this to 2.5 times and keeps the divisor above zero.
        return {damage * value(StatName::Damage) * value(StatName::AttackSpeed) * critical / 1.025f,
                value(StatName::MaxHealth) / (1 - std::min(value(StatName::Armor), 0.6f)), std::move(names)};
    }

private:
    static constexpr int Enough = -1; // what stands behind it in an order stays in the bag

    Thing Look(const Item& item) const {
        const ItemRecord& kind = *item.StaticData;
        Thing thing{item.Id, &kind, kind.ItemType == Blueprints::ItemType::Weapon, item.CurrentPower};
        // A shape holds 1 for a covered cell, 2 for a favoured one and 0 for neither. The shape 1,
        // 1, 2, 0 has 2 cells here and a Size of 3.
        const auto cells = std::ranges::count(kind.Shape, 1);
        thing.Size = static_cast<int>(kind.Shape.size() - std::ranges::count(kind.Shape, 0));
        const auto& now = item.CurrentStatsDictionary;
        if (thing.IsWeapon) { // each covered cell of weapon is worth the same, at the same level
            // How far the main stat has grown beyond the record's value. Three covered cells at a
            // growth of 1.5 make 5.6 * 3 * 1.5 = 25.2 damage.
            const float growth = now.at(kind.MainStat) / kind.GetStatDictionary().at(kind.MainStat);
            thing.Damage = 5.6f * static_cast<float>(cells) * growth;
        } else {
            thing.Gives = now;
        }
        // The order of the ways matters: Fill keeps the first of equally good ones, so unrotated
        // places and low cells win a tie.
        for (ItemRotation rotation : {ItemRotation::Up, ItemRotation::Right, ItemRotation::Down, ItemRotation::Left}) {
            for (int start = 0; start < 72; ++start) {
                Way way{rotation, start};
                const ItemShape shape = RotateShape(kind.Shape, kind.Size, rotation);
                // The whole box must lie in the grid, or cells would run over into the next row:
                // three columns from column 7 would need 10.
                if (start % 9 + shape.Columns > 9 || start / 9 + shape.Rows > 8) continue;
                for (int i = 0; i < shape.Columns * shape.Rows; ++i) {
                    // For example, with start 10 and two columns, i = 3 is the second row and
                    // second column: 10 + 9 + 1 = 20.
                    const int cell = start + i / shape.Columns * 9 + i % shape.Columns;
                    if (shape.Cells[i] == 1) way.Covered.set(cell);
                    if (shape.Cells[i] == 2) way.Favoured.set(cell);
                }
                // Favoured cells may lie on closed ones; covered cells may not.
                if ((way.Covered & ~open).none()) thing.Ways.push_back(way);
            }
        }
        return thing;
    }

    // One after the other, where there is room; who takes care lays them close together.
    Layout Fill(const std::vector<int>& order, bool isCareful) const {
        Layout layout;
        Cells free = open;
        for (int index : order) {
            // The marker ends the filling here; a thing that merely finds no room is passed over,
            // and later ones may still fit.
            if (index == Enough) break;
            const Way* best = nullptr;
            size_t most = 0;
            for (const Way& way : things[index].Ways) {
                if ((way.Covered & ~free).any()) continue;
                // Neighbouring cells that are taken or closed count 4, favoured cells with
                // something on them 9. Three of the former and two of the latter make 1 + 12 + 18
                // = 31. The 1 lets a place without neighbours still beat having none. Careless
                // packing rates every place 1 and so takes the first that fits.
                const size_t beside = isCareful ? 1 + (Around(way.Covered) & ~free).count() * 4 +
                                                      (way.Favoured & open & ~free).count() * 9
                                                : 1;
                if (beside > most) most = beside, best = &way;
            }
            if (!best) continue;
            layout.push_back({&things[index], best});
            free &= ~best->Covered;
        }
        return layout;
    }

    // The cells that share a side with the given ones, without diagonals and without the cells
    // themselves.
    static Cells Around(const Cells& cells) {
        static const Cells left = [] {
            Cells column;
            for (int row = 0; row < 8; ++row) column.set(row * 9);
            return column;
        }();
        // Cells are numbered on through the rows, so a step sideways could leave one row and enter
        // the next: 8 moved right becomes 9, the start of the second row. Masking the left column,
        // after the step right and before the step left, prevents it. Steps up and down fall off
        // the ends of the bitset.
        return ((cells << 9) | (cells >> 9) | ((cells << 1) & ~left) | ((cells & ~left) >> 1)) & ~cells;
    }

    // How many times the rule's gift is due: 0 or 1 for the first two conditions, otherwise the
    // number of favoured cells that others cover.
    int Count(const Placed& caster, const InventoryRuleRecord& rule, const Layout& layout) const {
        if (rule.Condition == StaticValue::InventoryCondition::CountItem)
            return static_cast<int>(layout.size()) >= ParseInt(rule.SubConditionNumber).value_or(0);
        if (rule.Condition == StaticValue::InventoryCondition::FilledSlot) {
            for (int cell = 0; cell < 72; ++cell) {
                // The commas on both sides keep cell 7 from being found in "17,27".
                if (caster.Lies->Covered[cell] &&
                    Format(",{0},", rule.SubCondition).find(Format(",{0},", cell)) != std::string::npos)
                    return 1;
            }
            return 0;
        }
        int count = 0;
        for (const Placed& other : layout) {
            // The caster is recognised by its address, so it must be the element of this layout
            // and not a copy.
            if (&other != &caster && (rule.TargetItemType.empty() || other.What->IsWeapon))
                count += static_cast<int>((other.Lies->Covered & caster.Lies->Favoured).count());
        }
        return count;
    }

    // The root makes damage weigh more: doubling it is worth as much as four times the health. 100
    // damage and 400 health make 2000.
    float Worth(const Layout& layout) const {
        const PackStrength strength = Reckon(layout);
        return strength.Damage * std::sqrt(strength.Health);
    }

    UserDataManager& user;
    InventoryManager& inventory;
    const SynergyBlueprint& synergies;
    const InventoryRuleBlueprint& rules;
    Cells open;
    // Filled once by the constructor. Layouts point to its elements, so it must not change
    // afterwards.
    std::vector<Thing> things;
};

// What docs/game.md says of a player of a level.
struct Growth {
    float Level, Minutes, Cells, Damage;
};
// Must rise by level, since At takes the first row that reaches the level and the one before it.
constexpr Growth growth[] = {{1, 5, 6, 12},      {3, 9, 9, 34},      {5, 19, 12, 49},
                             {7, 35, 14, 73},    {9, 55, 17, 117},   {12, 85, 21, 208},
                             {16, 153, 27, 371}, {20, 246, 33, 603}, {24, 360, 39, 900}};

// Draws a straight line between the two rows around the level. Level 10 lies a third of the way
// from 9 to 12, so it gets 17 + 4 / 3, about 18.3 cells. The search leaves out the first row and
// falls back on the last, so next[-1] exists, and levels beyond the table continue its last line.
Growth At(float level) {
    const Growth* next =
        std::ranges::find_if(growth + 1, std::end(growth) - 1, [&](auto& row) { return row.Level >= level; });
    const Growth& last = next[-1];
    const float share = (level - last.Level) / (next->Level - last.Level);
    auto between = [&](float Growth::*of) { return last.*of + (next->*of - last.*of) * share; };
    return {level, between(&Growth::Minutes), between(&Growth::Cells), between(&Growth::Damage)};
}

} // namespace

void Packs::Outfit(int level) {
    player.Get<UserDataManager>().PlayerLevel() = level;
    player.Get<UserDataManager>().GetSelectedCharacter()->CurrentLevel = std::clamp(2 * level - 15, 1, level - 2);
    player.Start(); // the hero's own numbers follow from that

    // Fetched only now, because Start has replaced the whole game and references from before it
    // would dangle.
    auto& user = player.Get<UserDataManager>();
    auto& inventory = player.Get<InventoryManager>();
    const Growth meant = At(static_cast<float>(level));

    auto& cells = user.GetBackpack().CurrentBackpackSize;
    cells = user.GetBackpack().FinalBackpackSize;
    // Opens the bag from the middle outwards: cell 40, row 4 and column 4, is 0.4 away, and cell
    // 31 above it 0.6.
    std::ranges::stable_sort(cells, {}, [](int cell) { return std::abs(cell / 9 - 3.6f) + std::abs(cell % 9 - 4.f); });
    cells.resize(static_cast<size_t>(meant.Cells));

    // A thing every two and a half minutes, as long as there is room for them.
    user.ClearAllBackPack();
    inventory.RemoveAll();
    std::vector<std::string> kinds;
    for (auto type : {Blueprints::ItemType::Weapon, Blueprints::ItemType::Helmet, Blueprints::ItemType::Armor,
                      Blueprints::ItemType::Shoes, Blueprints::ItemType::Gloves, Blueprints::ItemType::Accessory}) {
        for (const ItemRecord* kind : inventory.GetAllItemRecords(type)) kinds.push_back(kind->Id);
    }
    // The level picks the stream, so a level finds the same things again. One more or one fewer
    // draw in the loop would change all later finds.
    RandomStream chance = RandomStream::FromIndex(static_cast<uint32_t>(level));
    // Level 12 has 85 minutes and so 34 finds; level 16 would have 61 and is held at 45.
    const int finds = std::min(static_cast<int>(meant.Minutes / 2.5f), 45);
    for (int i = 0; i < finds; ++i) {
        const float luck = chance.NextFloat();
        const Rarity rarity = luck < 0.7f     ? Rarity::Common
                              : luck < 0.92f  ? Rarity::Rare
                              : luck < 0.985f ? Rarity::Epic
                                              : Rarity::Legendary;
        const std::string& kind = kinds[chance.NextInt(static_cast<int>(kinds.size()))];
        // The item level given here does not last, as the loop below sets its own.
        inventory.AddItemToStorage(Format("found{0}", 100 + i), kind, 1, std::max(1, level - chance.NextInt(5)), rarity,
                                   "dungeon", true, true);
    }
    // What he has earned is in his things: as much as it takes to be as strong as others of his level.
    auto& numbers = player.Get<ItemService>();
    // Raises all things together, one level at a time, and stops at the first that reaches 85 per
    // cent of the meant damage: 176.8 of 208 at level 12. If none does, they stay at the player's
    // level.
    for (int improved = 1; improved <= level; ++improved) {
        for (auto& [id, item] : inventory.GetStorageItems()) {
            item->CurrentLevel = improved;
            numbers.GenerateMainStats(*item);
            numbers.ReCalculateSubStat(*item);
            numbers.CalculatePower(*item);
        }
        // A new table each round, because it copies power and stats from the items when it is
        // built.
        const PackingTable table(player);
        if (table.Reckon(table.PackCarelessly()).Damage >= 0.85f * meant.Damage) break;
    }
}

PackStrength Packs::Pack(bool isCareful) {
    const PackingTable table(player);
    const Layout layout = isCareful ? table.PackWell() : table.PackCarelessly();
    auto& user = player.Get<UserDataManager>();
    auto& inventory = player.Get<InventoryManager>();
    // Everything comes out first, so that no earlier place collides with the new ones and what is
    // not laid stays in the bag.
    for (const auto& [id, item] : inventory.GetStorageItems()) {
        user.RemoveItemFromBackpack(id);
        inventory.ChangeItemEquipState(id, false);
    }
    for (const auto& [thing, way] : layout) {
        ItemOverlay overlay = LayOutItem(*thing->Kind, way->Start, way->Rotation, user.GetBackpack().BackpackMaxSize);
        inventory.ChangeItemEquipState(thing->Id, true);
        user.AddItemToBackpack(thing->Id,
                               {thing->Id, thing->Kind->Id, way->Rotation, way->Start, overlay.Item, overlay.Bonus});
    }
    // The estimate of the table, not something measured in play.
    return table.Reckon(layout);
}
