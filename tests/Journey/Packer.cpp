/*
 * Models the backpack outside the game, so that many layouts can be tried quickly. The constructor
 * takes a snapshot of the hero's stats, the open cells and the usable items, and works out
 * beforehand where each item can lie and what it gives. Careless and Careful build packs from
 * this, and Reckon estimates what a pack is worth. Lay puts a pack into the real game, where Look
 * reads the resulting stats and values them by the same formula, so that both figures can be
 * compared. A pack refers to items by their index in things, so it is only good for the Packer
 * that made it, and changed items or cells need a new Packer.
 */
#include "Journey/Packer.h"

#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Game/Data/Blueprints/Backpack.h"
#include "Game/Rules/UserData/BackpackShapes.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Game/World/CommonSystems/Components.h"
#include "Kit/Utilities/Extensions.h"

using namespace Game;

namespace {

// The position of a name is its stat index, so the order has to match the constants such as Damage
// and Armor. The first four are those that a weapon has in its Blow.
constexpr std::string_view Names[] = {
    "Damage",    "AttackSpeed", "CriticalStrikeChance", "CriticalStrikeDamage", "MaxHealth", "Armor", "Evasion",
    "LifeSteal", "Regen"};

bool IsWeapon(const Item& item) { return item.StaticData->ItemType == Blueprints::ItemType::Weapon; }

} // namespace

int Packer::Find(std::string_view stat) {
    return static_cast<int>(std::ranges::find(Names, stat) - std::begin(Names)); // StatCount: does not matter here
}

void Packer::Numbers::Add(const Gift& gift, float times) {
    if (gift.Stat >= StatCount) return;
    if (gift.IsFactor) {
        // Factors compound and sums add up: 1.2 given twice makes 1.44, while 5 given twice adds
        // 10. With times at 0 neither changes anything, so rules that don't apply can be passed as
        // well.
        Factor[gift.Stat] *= std::pow(gift.Value, times);
    } else {
        Sum[gift.Stat] += gift.Value * times;
    }
}

// Damage per second and health in a fight of ten seconds; healing counts as health.
Worth Packer::Of(const Numbers& hero, const std::vector<std::array<float, 4>>& weapons) {
    Worth worth;
    for (const auto& blow : weapons) {
        // Chance above 1 is worthless. A chance of 0.5 with critical damage of 1 makes the average
        // blow 1.5 times as strong.
        const float chance = std::min(blow[CritChance] + hero[CritChance], 1.f);
        worth.Damage += blow[Damage] * hero[Damage] * blow[AttackSpeed] * hero[AttackSpeed] *
                        (1 + chance * (blow[CritDamage] + hero[CritDamage]));
    }
    // Needs the finished damage, since life steal heals a share of it. Armor of 0.5 and evasion of
    // 0.2 let 0.4 of the damage through, so 1000 health counts as 2500. The caps of 0.6 keep the
    // divisor at 0.16 or more.
    worth.Health = (hero[MaxHealth] + 10 * (hero[Regen] + hero[LifeSteal] * worth.Damage)) /
                   ((1 - std::min(hero[Armor], 0.6f)) * (1 - std::min(hero[Evasion], 0.6f)));
    return worth;
}

Packer::Packer(Player& player) : player(player), user(player.Get<UserDataManager>()) {
    const Backpack& backpack = user.GetBackpack();
    for (int cell : backpack.CurrentBackpackSize) open.set(cell);
    for (auto& [name, value] : user.GetSelectedCharacter()->CurrentStats) bare.Add({Find(name.View()), value});

    auto& modifiers = player.Get<ItemModifierBlueprint>();
    for (auto& [id, item] : player.Get<InventoryManager>().GetStorageItems()) {
        // Leaves out items being salvaged, and equipped ones that aren't in the current preset.
        if (item->IsSalvaging || (item->IsEquipped && !user.GetCurrentPreset().contains(id))) continue;
        const ItemRecord& record = *item->StaticData;
        Thing thing{item};
        for (auto& [name, value] : item->GetCurrentStatsDict()) {
            const int stat = Find(name.View());
            // What other items have goes to the hero, while a weapon keeps its first four stats
            // for its own blow and the rest is dropped.
            if (!IsWeapon(*item)) {
                thing.Gifts.push_back({stat, value});
            } else if (stat <= CritDamage) {
                thing.Blow[stat] = value;
            }
        }
        // Has to follow the loop above, because a multiplying modifier of a weapon works on the
        // blow reached so far: 100 with two of 0.2 becomes 120, then 144.
        for (const BonusStatRecord& bonus : item->Modifiers) {
            const ItemModifierRecord* modifier = modifiers.TryGetValue(bonus.Id);
            const int stat = modifier ? Find(modifier->StatName) : StatCount;
            if (stat == StatCount) continue;
            const float value = modifier->GetLevelValue(bonus.Level);
            if (modifier->TargetType == Blueprints::TargetType::Character) {
                // A multiplying bonus is stored as a share, so 0.2 becomes the factor 1.2.
                thing.Gifts.push_back({stat, modifier->IsMultiply ? 1 + value : value, modifier->IsMultiply});
            } else if (stat <= CritDamage) {
                thing.Blow[stat] += modifier->IsMultiply ? value * thing.Blow[stat] : value;
            }
        }
        for (const AbilityIdToLevel& ability : item->GetAllAbilities())
            std::ranges::copy(GiftsOf(ability.AbilityId, ability.Level), std::back_inserter(thing.Gifts));
        for (const std::string& rule : record.InventoryAbilities) thing.Rules.push_back(ReadRule(rule));
        // Counts the filled fields of the shape, which is the number of cells the item takes up.
        thing.Room = static_cast<int>(record.Shape.size() - std::ranges::count(record.Shape, 0));
        // Begins with the item's own rotation, so those spots come first in the list. Careless
        // relies on this.
        for (int turn = 0; turn < 4; ++turn) {
            for (int cell = 0; cell < ToInt(backpack.BackpackMaxSize.x * backpack.BackpackMaxSize.y); ++cell) {
                Spot spot{static_cast<ItemRotation>((static_cast<int>(record.StarterRotation) + turn) % 4), cell};
                // LayOutItem throws if the item would stick out of the backpack, and such a spot
                // is skipped.
                try {
                    const ItemOverlay overlay = LayOutItem(record, cell, spot.Turn, backpack.BackpackMaxSize);
                    for (auto& own : overlay.Item.GetList) spot.Covers.set(own.Index);
                    for (auto& own : overlay.Bonus.GetList) spot.Favours.set(own.Index);
                } catch (const Error&) { continue; } // outside
                // A symmetrical item covers the same cells after a turn; keeping it once saves the
                // search from trying equal spots.
                const bool isNew = std::ranges::none_of(thing.Spots, [&](const Spot& other) {
                    return other.Covers == spot.Covers && other.Favours == spot.Favours;
                });
                // Covered cells must all be open, but favoured ones needn't be.
                if ((spot.Covers & ~open).none() && isNew) thing.Spots.push_back(spot);
            }
        }
        // Comes before the sorting below, which goes by CurrentPower.
        player.Get<ItemService>().CalculatePower(*item);
        things.push_back(std::move(thing));
    }
    // Strongest first, the order in which Careless packs. Equal items keep their order from the
    // storage.
    std::ranges::stable_sort(things, std::greater(), [](const Thing& thing) { return thing.Own->CurrentPower; });
}

// Stat bonuses of an ability. One that waits for a trigger counts a quarter.
std::vector<Packer::Gift> Packer::GiftsOf(const std::string& ability, int level) const {
    std::vector<Gift> gifts;
    const AbilityLevelRecord& record = player.Get<AbilityBlueprint>().GetDataById(ability).GetLevelRecord(level);
    const bool mustWait = record.AbilityTimeline.find("TriggerOn") != std::string::npos ||
                          record.AbilityTimeline.find("TriggerBy") != std::string::npos;
    for (const AbilityEffect& effect : record.AbilityEffectPool) {
        const std::string& data = effect.EffectData;
        // Only effects that go to the caster alone count as stats of the hero.
        if (effect.AffectedTarget != std::vector{Foundation::TargetType::Caster}) continue;
        // Cuts the raw value after a key, up to the next comma or brace. The 3 skips two quotation
        // marks and the colon. Text values keep their quotation marks, which is why Multiply is
        // compared with them and the stat's name is trimmed below.
        auto text = [&](std::string_view key, size_t from) {
            const size_t at = data.find(Format("\"{0}\":", key), from) + key.size() + 3;
            return std::string_view(data).substr(at, data.find_first_of(",}", at) - at);
        };
        // One effect can hold several stats, so the search goes on behind each hit.
        for (size_t at = 0; (at = data.find("\"Stat\":\"", at)) != data.npos; ++at) {
            if (data.find("ScalableFloat", at) == data.npos) continue;
            const std::string_view stat = text("Stat", at);
            const bool isFactor = text("ModifierOperator", at) == "\"Multiply\"";
            float value = std::strtof(std::string(text("Value", data.find("ScalableFloat", at))).c_str(), nullptr);
            // Only the part of a factor above 1 is quartered: 1.4 becomes 1.1, while a plain 8
            // becomes 2.
            if (mustWait) value = isFactor ? 1 + (value - 1) / 4 : value / 4;
            gifts.push_back({Find(stat.substr(1, stat.size() - 2)), value, isFactor});
        }
    }
    return gifts;
}

Packer::Rule Packer::ReadRule(const std::string& id) const {
    const InventoryRuleRecord& record = player.Get<InventoryRuleBlueprint>().GetDataById(id);
    Rule rule{.OnlyType = record.TargetItemType};
    if (record.Condition == "count_item") {
        rule.Least = *ParseInt(record.SubConditionNumber);
    } else if (record.Condition == "filled_slot") {
        rule.Condition = Rule::Fills;
        // Reads a list such as "12,13,21" into a set of cells. The last number has no comma, so
        // both ends are limited to what is left.
        for (std::string_view left = record.SubCondition; !left.empty();) {
            const size_t comma = std::min(left.find(','), left.size());
            rule.Where.set(*ParseInt(left.substr(0, comma)));
            left.remove_prefix(std::min(comma + 1, left.size()));
        }
    } else {
        // Any other condition is treated as one about the favoured cells.
        rule.Condition = Rule::Favours;
    }
    for (auto& [name, effect] : record.Effects) {
        for (auto& [ability, level] : effect.AbilityIds)
            std::ranges::copy(GiftsOf(ability, level), std::back_inserter(rule.Gifts));
    }
    return rule;
}

void Packer::AddSets(const Pack& pack, Numbers& hero) const {
    auto count = [&](const std::string& trait) {
        return static_cast<int>(std::ranges::count_if(
            pack, [&](const Placed& placed) { return Contains(things[placed.Thing].Own->StaticData->Traits, trait); }));
    };
    std::vector<const SynergyLevel*> active;
    for (auto& [id, synergy] : player.Get<SynergyBlueprint>()) {
        const SynergyLevel* reached = nullptr;
        // The last level whose requirement is met wins and replaces the ones before it, so the
        // levels have to be in rising order.
        for (const SynergyLevel& level : synergy.SynergyLevels) {
            if (count(level.Requirement.RequirementId) >= level.Requirement.RequirementValue) reached = &level;
        }
        if (reached) active.push_back(reached);
    }
    int empty = static_cast<int>(open.count());
    for (const Placed& placed : pack) empty -= things[placed.Thing].Room;
    // Taken once before the loop, so that bonuses to health don't feed each other and the order of
    // the sets doesn't matter.
    const int health = ToInt(hero[MaxHealth]); // as it is without sets
    for (const SynergyLevel* level : active) {
        const SynergyCalculate& by = level->SynergyCalculate;
        // Any other type counts the active sets, which is why they are all collected first.
        const int amount = by.CalculateType == "ItemTypeAmount"    ? count(by.CalculateId)
                           : by.CalculateType == "EmptySlotAmount" ? empty
                           : by.CalculateType == "StatAmount"      ? health
                                                                   : static_cast<int>(active.size());
        const SynergyAsset& bonus = level->BonusSynergy;
        const bool isFactor = !player.Get<StatBlueprint>().GetDataById(bonus.ModifierId).IsPercentageStatCharacter;
        // The division drops the rest: an amount of 7 with a CalculateValue of 2 gives the bonus
        // three times, a factor of 1.05 then being about 1.16.
        hero.Add({Find(bonus.ModifierId), isFactor ? 1 + bonus.ModifierValue : bonus.ModifierValue, isFactor},
                 static_cast<float>(std::max(amount / by.CalculateValue, 0)));
    }
}

Worth Packer::Reckon(const Pack& pack) const {
    Numbers hero = bare;
    std::vector<std::array<float, 4>> weapons;
    for (const Placed& placed : pack) {
        const Thing& thing = things[placed.Thing];
        if (IsWeapon(*thing.Own)) weapons.push_back(thing.Blow);
        for (const Gift& gift : thing.Gifts) hero.Add(gift);
        for (const Rule& rule : thing.Rules) {
            float times = 0;
            if (rule.Condition == Rule::Counts) times = pack.size() >= rule.Least;
            if (rule.Condition == Rule::Fills) times = (placed.At.Covers & rule.Where).any();
            for (size_t i = 0; rule.Condition == Rule::Favours && i < pack.size(); ++i) {
                // Counts favoured cells and not items, so a neighbour that covers two of them
                // gives the bonus twice.
                const std::string type = EnumText(things[pack[i].Thing].Own->StaticData->ItemType);
                if (rule.OnlyType.empty() || type == rule.OnlyType)
                    times += static_cast<float>((placed.At.Favours & pack[i].At.Covers).count());
            }
            for (const Gift& gift : rule.Gifts) hero.Add(gift, times);
        }
    }
    // Comes last, because sets may depend on the health that all items together give.
    AddSets(pack, hero);
    return Of(hero, weapons);
}

// Checks only for overlap; that the cells are open was settled when the spots were collected.
bool Packer::Fits(const Pack& pack, const Spot& spot) {
    return std::ranges::none_of(pack, [&](const Placed& other) { return (other.At.Covers & spot.Covers).any(); });
}

Packer::Pack Packer::Careless() const {
    Pack pack;
    for (size_t i = 0; i < things.size(); ++i) {
        for (const Spot& spot : things[i].Spots) {
            // The spots of the item's own rotation come first, so the first turned one ends the
            // search: this player doesn't turn anything.
            if (spot.Turn != things[i].Own->StaticData->StarterRotation) break;
            if (!Fits(pack, spot)) continue;
            pack.push_back({static_cast<int>(i), spot});
            break;
        }
    }
    return pack;
}

// Simulated annealing: moves a random item, removes what is in its way, and fills the gaps. Slightly worse layouts are
// accepted at first, to leave local optima.
Packer::Pack Packer::Careful() const {
    constexpr int tries = 500; // half an hour of it
    // A fixed seed, so the same items lead to the same pack.
    RandomStream random(7);
    const int count = static_cast<int>(things.size());
    Pack now = Careless(), best = now;
    float strength = Reckon(now).Strength(), strongest = strength;
    for (int i = 0; i < tries; ++i) {
        const int moved = random.Range(0, count);
        const auto& spots = things[moved].Spots;
        if (spots.empty()) continue;
        const Spot& spot = spots[random.Range(0, static_cast<int>(spots.size()))];
        Pack next = now;
        // Also removes the item from its old place, so that it isn't in the pack twice.
        std::erase_if(
            next, [&](const Placed& other) { return other.Thing == moved || (other.At.Covers & spot.Covers).any(); });
        next.push_back({moved, spot});
        // Goes once round all items from a random start. One in ten is passed over even if it
        // would fit, so that the gaps aren't filled the same way each time.
        for (int thing = random.Range(0, count), left = count; left > 0; --left, thing = (thing + 1) % count) {
            if (std::ranges::count(next, thing, &Placed::Thing) || random.NextFloat() < 0.1f) continue;
            auto free = std::ranges::find_if(things[thing].Spots, [&](const Spot& at) { return Fits(next, at); });
            if (free != things[thing].Spots.end()) next.push_back({thing, *free});
        }
        // Patience falls evenly from 0.08 to nearly 0. Halfway it is 0.04, so a layout up to 4 per
        // cent weaker than the current one may still be accepted, depending on the draw.
        const float reached = Reckon(next).Strength(), patience = 0.08f * (1 - static_cast<float>(i) / tries);
        if (reached < strength * (1 - patience * random.NextFloat())) continue;
        now = std::move(next);
        strength = reached;
        // The best pack is kept apart, since the current one may get worse again.
        if (strength > strongest) strongest = strength, best = now;
    }
    return best;
}

void Packer::Lay(const Pack& pack) const {
    auto& inventory = player.Get<InventoryManager>();
    // Empties the preset first, so the new items don't meet old ones on their cells.
    for (auto& [id, placement] : PresetItems(user.GetCurrentPreset())) {
        user.RemoveItemFromBackpack(id);
        inventory.ChangeItemEquipState(id, false);
    }
    for (const Placed& placed : pack) {
        const Item& item = *things[placed.Thing].Own;
        // Laid out again, because a spot remembers only which cells are covered or favoured, and
        // OnItemPlace wants the full lists.
        ItemOverlay cells =
            LayOutItem(*item.StaticData, placed.At.Cell, placed.At.Turn, user.GetBackpack().BackpackMaxSize);
        inventory.ChangeItemEquipState(item.Id, true);
        user.AddItemToBackpack(item.Id, placed.At.Turn, placed.At.Cell, item.BlueprintId);
        user.OnItemPlace(item.Id, std::move(cells.Item), std::move(cells.Bonus));
    }
    // Fired once after the last item, when all neighbours are in place.
    player.Get<SignalBus>().Fire<TriggerInventoryAbilitySignal>();
    user.CalculateCurrentHeroPower(false);
}

Worth Packer::Look() const {
    auto read = [](const StatHashMap& stats, int stat) { return stats.Current(Name(Names[stat])); };
    Numbers hero;
    const StatHashMap& own = player.World().Get<StatHashMap>(player.Hero());
    for (int stat : {MaxHealth, Armor, Evasion, Regen, LifeSteal}) hero.Sum[stat] = read(own, stat);
    hero.Sum[Damage] = hero.Sum[AttackSpeed] = 1; // a weapon in the world has the hero's numbers in its own
    std::vector<std::array<float, 4>> weapons;
    player.World().ForEach<With<WeaponInfo>>([&](const StatHashMap& stats) {
        // The same order as in Blow, since Of reads both by stat index.
        weapons.push_back(
            {read(stats, Damage), read(stats, AttackSpeed), read(stats, CritChance), read(stats, CritDamage)});
    });
    return Of(hero, weapons);
}

std::vector<std::string> Packer::KindsIn(const Pack& pack) const {
    std::vector<std::string> kinds;
    // One entry per item, so a kind that is packed twice appears twice.
    for (const Placed& placed : pack) kinds.push_back(things[placed.Thing].Own->BlueprintId);
    return kinds;
}

std::string Packer::Draw(const Pack& pack) const {
    std::string text;
    const int columns = ToInt(user.GetBackpack().BackpackMaxSize.x), rows = ToInt(user.GetBackpack().BackpackMaxSize.y);
    // Cell 0 is in the lowest line, so the highest row is printed first.
    for (int row = rows - 1; row >= 0; --row) {
        std::string line;
        for (int column = 0; column < columns; ++column) {
            const int cell = row * columns + column;
            // A dot is an open cell and a blank a locked one. The letter follows the item's place
            // in the pack, and the legend below uses the same letters.
            char sign = open[cell] ? '.' : ' ';
            for (size_t i = 0; i < pack.size(); ++i) {
                if (pack[i].At.Covers[cell]) sign = static_cast<char>('a' + i);
            }
            line += {' ', sign};
        }
        // Rows without any open cell are left out.
        if (line.find_first_not_of(' ') != line.npos) text += "   " + line + "\n";
    }
    for (size_t i = 0; i < pack.size(); ++i) {
        const Item& item = *things[pack[i].Thing].Own;
        text += Format("{0}{1} {2}{3}", i ? ", " : "    ", std::string(1, static_cast<char>('a' + i)), item.BlueprintId,
                       item.Rarity > Rarity::Common ? Format(" ({0})", EnumText(item.Rarity)) : "");
    }
    return text + "\n";
}
