/*
 * Finds mistakes in the design tables: ids that no table has, gaps in level columns, empty texts,
 * missing scene files, ability data that can't be read, and units that cannot die. ReadTableTexts
 * collects the CSV texts, and Checker goes through them, guided by the constant lists at the top.
 * Its pass over the tables also gathers the dungeon and region scenes, which the scene checks
 * need, so these come afterwards. A Checker keeps state from row to row and gives its result away
 * at the end, so each run needs a new one.
 */
#include "Game/Start/Installers/TableCheck.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Csv.h"
#include "Engine/Data/Json.h"
#include "Engine/Scene/Assets.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/REDIzar/Converters.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Start/Installers/SceneCheck.h"
#include "Kit/DataManager/Blueprints.h"

#include <charconv>

namespace Game {

namespace {

// This is also the key of the texts in TableTexts. Run does not check the entry itself; it only
// serves to look up ids.
constexpr char textTable[] = "Texts"; // localised texts, as if they were a design table

// ---- References between tables. A column that exists in one table only is written "Table.Column".

struct Reference {
    // Both are lists with spaces between the words. If several tables are named, an id needs to be
    // in one of them only.
    std::string_view Columns, Tables; // Tables: ids are in the first column of one of these, or in "Table.Column"
};
// CheckCell applies each entry that lists the column. An entry can also demand a matching row
// elsewhere: "Weapon.Id" with "ItemDrop" means that each weapon needs a row in ItemDrop.
constexpr Reference references[] = {
    {"AbilityName WeaponAbilityName PassiveAbilityName AbilityIds BonusIds RegenFullHealthAbility "
     "MonsterModifierAbilityStat.Id AbilityDefender.Id",
     "Ability"},
    {"InventoryAbilities", "InventoryRule"},
    {"StartItemId WeaponId ItemIdOnStartGame MainStoryItem", "Weapon Equipment"},
    {"AscendBonusId", "ItemModifier"},
    {"UpgradeShardId Shard ReferenceResourceId SpeedUpResourceId PointResourceId CurrencyNames TextCurrencyNames "
     "DefaultCurrency CurrencyToPurchaseParticlePrefab",
     "Resource"},
    {"FavoriteStat MainStat ItemModifier.StatName ExpeditionModifier.StatName ModifierId AllStatSynergy", "Stats"},
    {"Character.LevelModType", "CharacterLevelModifier"},
    {"Enemy.LevelModType", "EnemyLevelModifier"},
    {"Enemy.EnemyType CounterTable.EnemyType", "EnemyType"},
    {"Weapon.CounterType Equipment.CounterType ItemCounterTypeToShard.Type", "CounterTable"},
    {"UpgradeId", "ItemLevelToAttribute"},
    {"Weapon.Id Equipment.Id ExpeditionMapTicket.Id", "ItemDrop"}, // look on the ground
    {"Traits", "Synergy"},
    {"CalculateId", "Synergy Stats"},
    {"MonsterModifierPoolId SubStatPoolId ModifierPoolIds RewardPool RewardPoolId StageRewardPoolId CommonPoolId "
     "RarePoolId EpicPoolId LegendaryPoolId MythicPoolId",
     "LootPoolTables"},
    {"DungeonRoomBlueprintId", "DungeonRoom"},
    {"GateId", "DungeonRoom.LayoutId"},
    {"EnemyId OnlyEnemyIds DummyEnemyId", "Enemy"},
    {"WaveSpawnerId", "WaveSpawner"},
    {"POISpawner.ElementId", "Enemy MapEventPoi Dungeon"},
    {"PreloadZone DefaultUnlockZone", "ZoneBP.ZoneId"},
    {"ContentId", "ExpeditionContent"},
    {"DefaultCharacter MainStoryCharacterId", "Character"},
    {"RestrictBuildingId", "Building"},
    {"HapticPresetReceiveDamage", "HapticPreset"},
    {"GoToTaskDeepLink GotoQuestDeepLink DeeplinkId", "DeepLink"},
    {"POISpawner.QuestId", "MainQuest SideQuest"},
    {"PackageId PremiumPackageId PremiumPlusPackageId UnlockNextMileStonePackageId SpeedUpExchangePackageId "
     "SpeedUpAdsExchangePackageId OverridePackageId RefillExchangePackageId SpeedUpBuildingPackageId "
     "SpeedUpBuildingAdsPackageId RevivePackageId SpeedUpSalvagePackageId SpeedUpSalvageAdsPackageId "
     "RerollModifierAdsPackageId TowerDoubleRewardPackageId DefenderDoubleRewardPackageId DefenderRerollPackageId "
     "MineDoubleRewardPackageId",
     "ExchangePackage"},
    {"IdleFeatureId ExpeditionFeatureId GameModeFeatureId", "Feature"},
    {"Name ShortName Description ShortDescription Title RegionName ZoneName PackageName PackageDescription SectionName "
     "TaskName QuestDescription NoQuestText FeatureName TooltipDes",
     textTable},
};

// Columns that must not be empty, since the player sees them.
constexpr Reference shown[] = {{"Name Description Icon", "Resource Weapon Equipment Ability ExpeditionMapTicket"},
                               {"Name Icon", "ItemModifier"}};

// Ids whose table depends on a type in another column of the row.
struct Typed {
    std::string_view Id, Type;
};
// With CostAssetId "Gold" and PaymentType "Currency" in one row, `kinds` leads from "Currency" to
// "Resource", and "Gold" must be an id there.
constexpr Typed typedIds[] = {{"CostAssetId", "PaymentType"},
                              {"PayoutAssetId", "AssetType"},
                              {"ElementId", "AssetType"},
                              {"TaskRewardId", "TaskRewardType"},
                              {"QuestRewardId", "QuestRewardType"},
                              {"AssetId", "AssetType"},
                              {"RequirementId", "RequirementType"},
                              {"ItemDrop.Id", "AssetType"},
                              {"RequirementConditionData", "RequirementConditionId"}};
// The first part holds values of the type column here, not names of columns. The first entry with
// the type decides, and the id of a type without an entry is not checked.
constexpr Reference kinds[] = {
    {"Currency earn_currency spend_currency claim_item_shard produce_resource", "Resource"},
    {"Item", "Weapon Equipment"},
    {"collect_item own_item equip_inventory_item", "Weapon Equipment Weapon.ItemType Equipment.ItemType"},
    {"Pool", "LootPoolTables"},
    {"Ability", "Ability"},
    {"Stat", "Stats"},
    {"Modifier", "ItemModifier"},
    {"Ticket", "ExpeditionMapTicket"},
    {"Gacha", "Gacha"},
    {"kill_enemy", "Enemy"},
    {"building_level", "Building"},
    {"complete_dungeon", "Dungeon ExpeditionContent"},
    {"item_amount", "Synergy"},
    {"character_level upgrade_hero", "Character"},
    {"complete_side_quest", "SideQuest"},
    {"check_quest_done", "MainQuest"},
};

// Quest requirements that the game reports. Any other one would make its quest impossible to complete. SourceRulesTest
// compares this list with the sources.
namespace Deed = StaticValue::RequirementQuestStaticValue;
constexpr std::string_view toldDeeds[] = {
    Deed::AssignJobForWorker, Deed::AssignSpecificJobForWorker,
    Deed::BuildBuilding,      Deed::BuildTownCenter,
    Deed::ClaimItemShard,     Deed::ClaimMiner,
    Deed::CollectItem,        Deed::CompleteASideQuest,
    Deed::CompleteDialog,     Deed::CompleteDungeon,
    Deed::CompleteEventPoi,   Deed::DestroyTotem,
    Deed::EarnCurrency,       Deed::EnterPlace,
    Deed::EquipInventoryItem, Deed::EquipWorkerOnMining,
    Deed::FastForward,        Deed::KillEnemy,
    Deed::LevelUpPlayer,      Deed::LocateArea,
    Deed::OwnBuilding,        Deed::OwnWorker,
    Deed::OwnerItem,          Deed::ProduceResource,
    Deed::ProvideAssets,      Deed::ReRollWeaponModifier,
    Deed::SalvageItem,        Deed::SaveWorker,
    Deed::SpendCurrency,      Deed::StartMiningMiner,
    Deed::UnlockZone,         Deed::UpgradeBackPack,
    Deed::UpgradeBuilding,    Deed::UpgradeHero,
    Deed::UpgradeItem,        Deed::UpgradeItemToLevel,
    Deed::UpgradeTowerCenter,
};

// Level columns, which count 1, 2, 3 …: `levels` within each record, `numbers` from record to record.
constexpr std::string_view levels =
    "Ability.LevelIndex Character.Level CharacterLevelModifier.Level Enemy.Level EnemyLevelModifier.Level "
    "MonsterModifierAbilityStat.Level ItemLevelToAttribute.Level Synergy.Level Building.Level ExpeditionContent.Level "
    "ExpeditionModifier.Tier ModeLevel.Level Defender.Stage Tower.Floor";
// These columns count on through the whole table, even where a new id begins.
constexpr std::string_view numbers =
    "UpgradeBackpack.Level ExpandInventory.Level Worker.Level PlayerLevelAchievement.LevelPlayer";

// Addresses that need a file. Missing pictures and sounds are replaced by placeholders, and not reported.
constexpr Reference addresses[] = {{"RegionSceneName DungeonSceneId", "scene"}, {"MapImageAddressable", "template"}};

template<class F> void ForEachWord(std::string_view list, char separator, F&& f) {
    // Empty words are skipped: "a,,b" gives "a" and "b", and an empty list gives nothing. Spaces
    // around a word are kept. After the last word `find` gives npos, which std::min turns into the
    // end of the list.
    for (size_t begin = 0; begin < list.size();) {
        size_t end = std::min(list.find(separator, begin), list.size());
        if (end > begin) f(list.substr(begin, end - begin));
        begin = end + 1;
    }
}
// A plain word fits the column in any table, while "Table.Column" needs both to fit. So `levels`
// lists the column Level of "Enemy", but not that of "Worker". Callers whose lists hold plain
// words only pass an empty table.
bool Lists(std::string_view list, std::string_view table, std::string_view column) {
    bool found = false;
    ForEachWord(list, ' ', [&](std::string_view word) {
        size_t point = word.find('.');
        found |=
            point == word.npos ? word == column : word.substr(0, point) == table && word.substr(point + 1) == column;
    });
    return found;
}

// ---- The check

class Checker {
public:
    explicit Checker(const TableTexts& tables) : tables(tables) {}

    std::vector<std::string> Run() {
        for (const auto& [name, text] : tables) {
            if (name != textTable) CheckTable(name, text);
        }
        CheckDeaths();
        if (auto rooms = tables.find("DungeonRoom"); rooms != tables.end()) {
            CheckDungeonRooms(rooms->second, dungeons, [this](int row, std::string_view column, const auto& what) {
                // `what` is passed as an argument, not as the format, since it may contain names
                // from the table with braces in them.
                Mistake({"DungeonRoom", row, column}, "{0}", what);
            });
        }
        const OrderedSet<std::string>* spawners = IdsOf("POISpawner");
        // Without the table POISpawner there is nothing to compare with. The empty set then skips
        // the loop, and the null pointer is not used.
        for (const std::string& scene : spawners ? regions : OrderedSet<std::string>()) {
            for (const std::string& name : FindUnknownSpawners(scene, *spawners))
                mistakes.push_back(
                    Format("Table \"POISpawner\": \"{0}\" of the scene \"{1}\" is missing", name, scene));
        }
        // A member is not moved by a plain return, so this saves a copy of the list.
        return std::move(mistakes);
    }

private:
    struct Place {
        std::string_view Table;
        int Row;
        std::string_view Column;
    };
    template<class... Args> void Mistake(const Place& place, std::string_view text, const Args&... args) {
        mistakes.push_back(Format("Table \"{0}\", row {1}, column {2}: {3}", place.Table, place.Row, place.Column,
                                  Format(text, args...)));
    }

    void CheckTable(const std::string& name, const std::string& text) {
        CsvReader reader(text);
        std::vector<std::string_view> cells;
        // A text without a single row has no header, and nothing to check.
        if (!reader.NextRow(cells)) return;
        std::vector<std::string> header(cells.begin(), cells.end());
        bool named = header.size() == 2 && header[0] == "Param"; // a table of names and values
        // The last level seen in each column. It begins with 0, so the first level has to be 1.
        std::vector<int> counted(header.size(), 0);
        while (reader.NextRow(cells)) {
            if (named) {
                // The name in the first cell takes the place of the column: the row
                // "DefaultCurrency,Gold" is checked like a cell "Gold" in a column
                // DefaultCurrency. The checks for types, levels and empty cells don't apply to
                // such tables.
                if (cells.size() > 1) CheckCell({name, reader.Row(), cells[0]}, cells[1]);
                continue;
            }
            // Makes each column of the header a valid index, also in rows that end early.
            // CheckPrice relies on this too.
            cells.resize(header.size());
            // A column that the table lacks reads like an empty cell, so the checks below can ask
            // any table for any column.
            auto cellOf = [&](std::string_view column) {
                auto found = std::ranges::find(header, column);
                return found == header.end() ? std::string_view() : cells[found - header.begin()];
            };
            for (size_t i = 0; i < header.size(); ++i) {
                if (cells[i].empty()) {
                    // Only a row with a filled first cell starts a record. Rows that continue one
                    // may leave its name or icon empty.
                    if (!cells[0].empty() && IsShown(name, header[i]))
                        Mistake({name, reader.Row(), header[i]}, "\"{0}\" has none", cells[0]);
                    continue;
                }
                Place place{name, reader.Row(), header[i]};
                CheckCell(place, cells[i]);
                for (const Typed& typed : typedIds) {
                    // The type is taken from the same row. If its cell is empty, the id is not
                    // checked.
                    if (Lists(typed.Id, name, header[i])) CheckTyped(place, cells[i], cellOf(typed.Type));
                }
                bool inRecord = Lists(levels, name, header[i]);
                // A new record begins, so its levels count from 1 again: 1, 2, 3 for one id may be
                // followed by 1, 2 for the next.
                if (inRecord && !cells[0].empty()) counted[i] = 0;
                if (inRecord || Lists(numbers, name, header[i])) CheckLevel(place, cells[i], counted[i]);
            }
            // These three see a row as a whole and remember things from the rows above, so they
            // must get all rows in the order of the table.
            if (name == "Ability") CheckEffects(reader.Row(), cellOf);
            if (name == "ZoneBP") CheckMap(reader.Row(), cellOf);
            CheckPrice(header, cells, {name, reader.Row(), "PaymentType"}, cellOf("PaymentType"));
        }
        // A level is judged when the next one begins, and the last level has no next one.
        if (name == "Ability") ReportEffects();
    }

    static bool IsShown(std::string_view table, std::string_view column) {
        // Table and column must stand in the same entry: ItemModifier needs a Name and an Icon,
        // but no Description.
        return std::ranges::any_of(shown, [&](const Reference& one) {
            return Lists(one.Tables, "", table) && Lists(one.Columns, "", column);
        });
    }

    // Each zone has its part of the region's map, as soon as the region has a scene.
    template<class Cells> void CheckMap(int row, const Cells& cellOf) {
        // Only a row with a RegionId changes the flag. The zones in the rows below belong to the
        // same region and keep it.
        if (!cellOf("RegionId").empty()) hasScene = !cellOf("RegionSceneName").empty();
        if (hasScene && !cellOf("ZoneId").empty() && cellOf("MapImageAddressable").empty())
            Mistake({"ZoneBP", row, "MapImageAddressable"}, "the zone has none");
    }

    // A cell is one id, a list of ids, or a map with ids as keys.
    void CheckCell(const Place& place, std::string_view cell) {
        for (const Reference& reference : references) {
            if (!Lists(reference.Columns, place.Table, place.Column)) continue;
            // A deep link is a path, and each of its parts is looked up by itself.
            char separator = reference.Tables == "DeepLink" ? '/' : ',';
            // What follows a colon is a value of the map, not an id: "Gold:5,Gem:2" looks up
            // "Gold" and "Gem".
            ForEachWord(cell, separator,
                        [&](std::string_view id) { CheckId(place, id.substr(0, id.find(':')), reference.Tables); });
        }
        // Holds only for tables whose names end in "Quest". The same column elsewhere may have
        // other types.
        if (place.Column == "RequirementType" && place.Table.ends_with("Quest") &&
            std::ranges::find(toldDeeds, cell) == std::end(toldDeeds))
            Mistake(place, "nobody tells the deed \"{0}\", so the quest never ends", cell);
        // CheckDungeonRooms looks for the first half of each pair in the scene, and this looks up
        // the second. A pair without a colon is looked up whole, since npos + 1 is 0.
        if (place.Column == "PoiLinked") {
            ForEachWord(cell, ',', [&](std::string_view pair) {
                CheckId(place, pair.substr(pair.find(':') + 1), "POISpawner WaveSpawner MapEventPoi");
            });
        }
        // The second part of these entries holds file endings, not tables. A scene is remembered
        // only if its file exists, so the scene checks in Run don't open a missing one.
        for (const Reference& address : addresses) {
            if (!Lists(address.Columns, place.Table, place.Column)) continue;
            if (!HasFile(cell, address.Tables))
                Mistake(place, "there is no {0} \"{1}\"", address.Tables, cell);
            else if (place.Column == "DungeonSceneId")
                dungeons.insert(std::string(cell));
            else if (place.Column == "RegionSceneName")
                regions.insert(std::string(cell));
        }
        if (Lists("Ability.AbilityActivateCondition Ability.AbilityTimeline Ability.EffectData", place.Table,
                  place.Column))
            CheckComponents(place, cell);
    }

    // Payment with items can't be undone. So two parts of a price must never take the same items: the second would fail
    // after the first was paid.
    void CheckPrice(const std::vector<std::string>& header, const std::vector<std::string_view>& cells,
                    const Place& place, std::string_view type) {
        // Without the column this is the number of all columns, which is still a valid end for the
        // range below.
        auto cost = std::ranges::find(header, "CostAssetId") - header.begin();
        // A filled cell to the left of CostAssetId starts a new price. A row that has only empty
        // cells there adds another part to the price above.
        bool isNew =
            std::any_of(cells.begin(), cells.begin() + cost, [](std::string_view cell) { return !cell.empty(); });
        if (isNew) takers.clear();
        // Other types take no items, so they can stand beside any part.
        if (type != "Item" && type != "item_salvage" && type != "item_star_upgrade_material") return;
        // Any number of "Item" parts may stand together. "Item" followed by "item_salvage" is a
        // mistake, and so is "item_salvage" twice. The first part passes, since `takers` is empty
        // then; so `takers` has a last element whenever a mistake is told.
        bool isSafe =
            std::ranges::all_of(takers, [&](const std::string& other) { return type == "Item" && other == type; });
        if (!isSafe) Mistake(place, "\"{0}\" may take the same items as \"{1}\" of this price", type, takers.back());
        takers.emplace_back(type);
    }

    void CheckTyped(const Place& place, std::string_view id, std::string_view type) {
        if (id == "any" || id == "shard_type") return; // any id, and the shards of the item's own type
        for (const Reference& kind : kinds) {
            if (Lists(kind.Columns, "", type)) return CheckId(place, id, kind.Tables);
        }
    }

    void CheckId(const Place& place, std::string_view id, std::string_view where) {
        if (place.Table == "ExpeditionModifier" && id == "PackSize") return; // not a stat, but the number of enemies
        bool known = false;
        // One table with the id is enough. A table that is not there knows no ids, so a reference
        // to it alone is told as a mistake.
        ForEachWord(where, ' ', [&](std::string_view table) {
            const OrderedSet<std::string>* ids = IdsOf(table);
            known |= ids && ids->contains(id);
        });
        // The message names the localisation file as ReadTableTexts looks for it, because no table
        // is called by the key used here.
        if (!known)
            Mistake(place, "\"{0}\" is not in the table \"{1}\"", id, where == textTable ? "Default Table" : where);
    }

    // The ids of "Table", or the filled cells of "Table.Column"; null without such a table.
    const OrderedSet<std::string>* IdsOf(std::string_view which) {
        std::string_view table = which.substr(0, which.find('.'));
        auto text = tables.find(table);
        if (text == tables.end()) return nullptr;
        // Each set is read once and kept under the full name, so "Weapon" and "Weapon.ItemType"
        // are two sets. The returned pointers stay valid when more sets are added, since a
        // std::map does not move its entries.
        auto [found, isNew] = idSets.try_emplace(std::string(which));
        if (!isNew) return &found->second;
        CsvReader reader(text->second);
        std::vector<std::string_view> cells;
        reader.NextRow(cells);
        size_t column = 0;
        // The 1 skips the point. For a column that the header lacks, the index lies just behind
        // its end, and the size test below keeps it from being read in rows of the header's
        // length.
        if (table != which) column = std::ranges::find(cells, which.substr(table.size() + 1)) - cells.begin();
        while (reader.NextRow(cells)) {
            if (column < cells.size() && !cells[column].empty()) found->second.insert(std::string(cells[column]));
        }
        return &found->second;
    }

    void CheckLevel(const Place& place, std::string_view cell, int& before) {
        int level = 0;
        // Text that doesn't start with a number leaves `level` at 0. After level 2 this gives the
        // mistake "0 stands where 3 is next".
        std::from_chars(cell.data(), cell.data() + cell.size(), level);
        if (level != before + 1) Mistake(place, "{0} stands where {1} is next", level, before + 1);
        // Goes on from the number as it stands, so a gap is told once: in 1, 2, 4, 5 only the 4 is
        // a mistake.
        before = level;
    }

    bool HasFile(std::string_view address, std::string_view endings) {
        bool found = false;
        ForEachWord(endings, ' ',
                    [&](std::string_view ending) { found |= !Assets::FindFile(address, {ending}).empty(); });
        return found;
    }

    // ---- Abilities

    void CheckComponents(const Place& place, std::string_view cell) {
        // The result is dropped. The converters are called only because they throw on data that
        // they can't read, and their message becomes the mistake.
        try {
            if (place.Column == "AbilityActivateCondition")
                EntityConverter::ConvertJsonToComponentsData(cell);
            else
                EntityConverter::ConvertJsonToEntitiesData(cell);
        } catch (const std::exception& error) { Mistake(place, "{0}", error.what()); }
    }

    // An effect that a level's timeline names must exist in that level.
    template<class CellOf> void CheckEffects(int row, CellOf&& cellOf) {
        // A filled LevelIndex starts a new level, so the one before is judged first and its lists
        // are emptied. The rows below may add effects to the level, so its timeline can't be
        // judged at once.
        if (!cellOf("LevelIndex").empty()) {
            ReportEffects();
            try {
                std::string_view timeline = cellOf("AbilityTimeline");
                if (!timeline.empty()) Gather(Json::Parse(timeline), row);
            } catch (const std::exception&) { return; } // reported by CheckComponents
        }
        if (!cellOf("EffectId").empty()) made.insert(std::string(cellOf("EffectId")));
    }
    // Effects may be named at any depth of the timeline, so lists and objects are searched down to
    // the end. The two members with ids are read directly. `row` is kept with each id for the
    // message.
    void Gather(const Json& json, int row) {
        if (json.IsList()) {
            for (const Json& item : json.Items()) Gather(item, row);
        } else if (json.IsObject()) {
            for (const JsonMember& member : json.Members()) {
                if (member.Name == "AbilityEffectIds")
                    for (const Json& id : member.Value.Items()) asked.emplace_back(id.AsText(), row);
                else if (member.Name == "FromAbilityEffectId")
                    asked.emplace_back(member.Value.AsText(), row);
                else
                    Gather(member.Value, row);
            }
        }
    }
    void ReportEffects() {
        for (auto& [effect, row] : asked) {
            if (!made.contains(effect))
                Mistake({"Ability", row, "AbilityTimeline"}, "this level has no effect \"{0}\"", effect);
        }
        // Effects count for their own level only. If "Burn" exists in level 1 and the timeline of
        // level 2 names it, level 2 must have it too.
        asked.clear();
        made.clear();
    }

    // ---- Units: only an ability can make them die

    void CheckDeaths() {
        // Without the table Ability this stays empty, and each level of each unit is told as one
        // that cannot die.
        AbilityBlueprint abilities;
        if (auto text = tables.find("Ability"); text != tables.end()) abilities.DeserializeFromCsv(text->second);
        CheckDeathsOf<CharacterBlueprint>("Character", abilities);
        CheckDeathsOf<EnemyBlueprint>("Enemy", abilities);
    }
    template<class Reader> void CheckDeathsOf(std::string_view table, const AbilityBlueprint& abilities) {
        auto text = tables.find(table);
        if (text == tables.end()) return;
        Reader units;
        units.DeserializeFromCsv(text->second);
        // Searches the raw text of the effects for the component's name. An effect at any level of
        // the ability is enough; the unit's own level is not compared. An ability that the table
        // lacks does not count.
        auto kills = [&](const Blueprints::AbilityRecord& known) {
            const AbilityRecord* ability = abilities.TryGetValue(known.AbilityName);
            return ability && std::ranges::any_of(ability->LevelRecords, [](const AbilityLevelRecord& level) {
                       return std::ranges::any_of(level.AbilityEffectPool, [](const AbilityEffect& effect) {
                           return effect.EffectData.find("AttachDeathTagComponent") != std::string::npos;
                       });
                   });
        };
        for (const auto& [id, unit] : units) {
            for (const auto& level : unit.Levels) {
                // Also true for a level without abilities, since none_of holds for an empty list.
                if (std::ranges::none_of(level.Abilities, kills))
                    Mistake({table, RowOf(text->second, id), "AbilityName"}, "{0} cannot die at level {1}", id,
                            level.Level);
            }
            // The loop above has nothing to look at in such a unit, so it would pass unnoticed.
            if (unit.Levels.empty()) Mistake({table, RowOf(text->second, id), "Level"}, "{0} has no levels", id);
        }
    }
    // Reads the text again to find the first row with the id, which is done only for a mistake. 0
    // means that no row starts with it.
    static int RowOf(std::string_view text, std::string_view id) {
        CsvReader reader(text);
        std::vector<std::string_view> cells;
        while (reader.NextRow(cells)) {
            if (cells[0] == id) return reader.Row();
        }
        return 0;
    }

    // Only a reference, so the texts must outlive the checker.
    const TableTexts& tables;
    std::vector<std::string> mistakes;
    std::map<std::string, OrderedSet<std::string>, std::less<>> idSets;
    OrderedSet<std::string> dungeons, regions;      // addresses of their scenes
    std::vector<std::pair<std::string, int>> asked; // effects named by the current level, and their rows
    // Effects that the rows of the current level define, to be compared with `asked`.
    OrderedSet<std::string> made;
    bool hasScene = false;           // the region of the current row has a scene
    std::vector<std::string> takers; // parts of the current price that take items
};

} // namespace

TableTexts ReadTableTexts(Container& container) {
    TableTexts texts;
    for (auto& reader : container.ResolveAll<IGenericBlueprintReader>()) {
        // A table without a built-in text is left out. Ids that refer to it are then told as
        // unknown.
        if (auto text = ReadBuiltInBlueprint(reader->Table)) texts[reader->Table] = std::move(*text);
    }
    std::string file = Assets::FindFile("localization/Default Table", {"csv"});
    // If the file is missing, there is no entry, and each text id in the tables is told as
    // unknown.
    if (!file.empty()) texts[textTable] = Assets::ReadText(file);
    return texts;
}

std::vector<std::string> CheckTables(const TableTexts& tables) { return Checker(tables).Run(); }

void LogTableCheck(Container& container) {
    TableTexts tables = ReadTableTexts(container);
    // Newer texts take the place of the built-in ones before the check, so a mistake that exists
    // only in a replaced text is not logged.
    for (const auto& [table, text] : container.Resolve<BlueprintService>().NewerTexts()) tables[table] = text;
    for (const std::string& mistake : CheckTables(tables)) Log::Error("{0}", mistake);
}

} // namespace Game
