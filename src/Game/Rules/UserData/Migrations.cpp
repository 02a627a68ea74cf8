/*
 * Brings saved player data from older versions into the current layout. Each migration handles one
 * type of saved data between two versions, edits the loaded object in place and reports through
 * the context. Some build on earlier ones: zone names become numbers in 0.2.0, move into region
 * records in 0.2.2, and are read from there for quest tracking in 0.2.3. Two of the 0.5.0 steps
 * also need the built-in tables; one skips its work without them, the other uses a fixed number.
 * `BindSaveMigrations` registers them all.
 */
#include "Game/Rules/UserData/Migrations.h"

#include "Engine/Base/IgnoreCase.h"
#include "Engine/Base/Random.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/Drops.h"
#include "Game/Data/Blueprints/Quests.h"
#include "Game/Rules/UserData/Progress.h"
#include "Game/Rules/UserData/UserProfile.h"
#include "Kit/DataManager/Blueprints.h"
#include "Kit/DataManager/DataMigration.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

namespace {

template<class... Args> void Tell(IMigrationContext& context, std::string_view format, const Args&... args) {
    context.Log(Format(format, args...));
}

// ---- 0.2.0

// There was one shard currency for all heroes; it becomes Arthur's.
struct Migration_0_2_0_CurrencyRemap final : BaseDataMigration<WalletData> {
    Migration_0_2_0_CurrencyRemap()
        : BaseDataMigration("0.1.0", "0.2.0", "Remap legacy hero shard currency IDs to arthur_heroshard") {}

    // Amounts of the old currencies add up on top of what the new one already holds: 30
    // `hero_shard` and 20 `hero2_shard` with 5 of the new currency give 55.
    Task<> Migrate(WalletData& wallet, std::string_view, IMigrationContext& context) override {
        static const std::string now = "arthur_heroshard";
        int removed = 0;
        for (std::string id :
             {"testhero_shard", "hero_shard", "hero2_shard", "hero3_shard", "hero4_shard", "hero5_shard"}) {
            auto old = wallet.Balances.find(id);
            if (old == wallet.Balances.end()) continue;
            // Read before the erase, which makes `old` invalid. An entry without a currency object
            // counts as 0.
            int amount = old->second ? old->second->Get() : 0;
            wallet.Balances.erase(id);
            ++removed;
            // An empty or negative balance is removed and counted, but not carried over, so it
            // can't reduce the new one.
            if (amount <= 0) continue;
            // The lookup itself creates a null entry when the currency is new; it must be filled
            // before `Add` is called on it.
            if (!wallet.Balances[now]) wallet.Balances[now] = std::make_shared<Currency>(now, 0);
            wallet.Balances[now]->Add(amount);
            Tell(context, "Remapped {0} ({1}) → {2}", id, amount, now);
        }
        if (removed) Tell(context, "Currency remap complete: {0} legacy IDs migrated.", removed);
        co_return;
    }
};

// Zones had names; now they have a number within their region.
struct Migration_0_2_0_ZoneUnlock final : BaseDataMigration<UserCommonData> {
    Migration_0_2_0_ZoneUnlock()
        : BaseDataMigration("0.1.0", "0.2.0", "Migrate old Zone unlock data to Region-Zone format") {}

    using Zone = std::pair<std::string, std::string>; // region and zone

    // "Zone_3" gives "3", and the three special zones follow the ten ordinary ones as 11 to 13.
    // Null for other names, including zones that are already numbers. The pointer stays valid
    // because the table is static.
    static const std::string* NumberOf(const std::string& name) {
        static const OrderedMap<std::string, std::string> numbers = [] {
            OrderedMap<std::string, std::string> map;
            for (int i = 1; i <= 10; ++i) map["Zone_" + std::to_string(i)] = std::to_string(i);
            map["Zone_EliteMonster"] = "11";
            map["Zone_MiniBoss"] = "12";
            map["Zone_RegionBoss"] = "13";
            return map;
        }();
        auto found = numbers.find(name);
        return found == numbers.end() ? nullptr : &found->second;
    }
    // Keeps the order of the list. The result is also used as a number, so that only zones that
    // were really added are counted.
    static bool AddOnce(std::vector<Zone>& zones, const Zone& zone) {
        if (std::ranges::find(zones, zone) != zones.end()) return false;
        zones.push_back(zone);
        return true;
    }

    Task<> Migrate(UserCommonData& common, std::string_view, IMigrationContext& context) override {
        // The flat list knew no regions, so its zones go to region 1. It is cleared afterwards,
        // and a second run finds nothing to move.
        if (!common.UnlockedZone.empty()) {
            int added = 0;
            for (const std::string& name : common.UnlockedZone) {
                if (const std::string* number = NumberOf(name))
                    added += AddOnce(common.UnlockedRegionId_Zone, {"1", *number});
            }
            common.UnlockedZone.clear();
            Tell(context, "Migrated {0} zones from flat list to region-zone format.", added);
        }
        std::vector<Zone> normalized;
        int changed = 0;
        for (const Zone& zone : common.UnlockedRegionId_Zone) {
            // Handles pairs that still carry a name: ("1", "Zone_3") becomes ("1", "3"). Pairs of
            // other regions, and zones that are already numbers, are copied as they are.
            const std::string* number = zone.first == "1" ? NumberOf(zone.second) : nullptr;
            bool added = AddOnce(normalized, number ? Zone("1", *number) : zone);
            changed += number && added;
        }
        if (changed) {
            common.UnlockedRegionId_Zone = std::move(normalized);
            Tell(context, "Normalized {0} zone IDs to numeric format.", changed);
        }
        co_return;
    }
};

// ---- 0.2.2

// Collects the data of each region in one record.
struct Migration_0_2_2_RegionProgression final : BaseDataMigration<UserCommonData> {
    Migration_0_2_2_RegionProgression()
        : BaseDataMigration("0.2.0", "0.2.2", "Migrate obsolete region data to RegionIdToProgressionData") {}

    // Used for regions known from the old unlock statuses. Regions other than these two get an
    // empty point.
    static Vector3s FirstSpawnPoint(std::string_view region) {
        if (region == "1") return Vector3{97.07f, 0, 94.97f};
        if (region == "2") return Vector3{935.72f, 0, -14.67f};
        return {};
    }

    Task<> Migrate(UserCommonData& common, std::string_view, IMigrationContext& context) override {
        auto& regions = common.RegionIdToProgressionData;
        OrderedSet<std::string> touched;
        // Finds or creates the record of a region. `spawnPoint` counts only on creation, so an
        // existing record keeps its own. `touched` is a set, so a region used by several steps
        // below is counted once.
        auto regionOf = [&](const std::string& id, Vector3s spawnPoint) -> RegionProgressionData& {
            touched.insert(id);
            if (!regions.contains(id)) regions[id] = {.RegionId = id, .LastSpawnPoint = spawnPoint};
            return regions[id];
        };

        if (!common.RegionIdToUnlockStatus.empty()) {
            for (const auto& [id, unlocked] : common.RegionIdToUnlockStatus) regionOf(id, FirstSpawnPoint(id));
            common.RegionIdToUnlockStatus.clear();
            Tell(context, "Migrated {0} region unlock statuses to RegionIdToProgressionData", touched.size());
        }
        // Comes after the unlock statuses, so a region listed in both keeps the spawn point given
        // there. One known only from its zones starts with an empty point.
        if (!common.UnlockedRegionId_Zone.empty()) {
            int added = 0;
            for (const auto& [region, zone] : common.UnlockedRegionId_Zone) {
                // Pairs with an empty half are skipped. `insert` reports whether the zone was new,
                // so one that the region already has isn't counted again.
                if (!region.empty() && !zone.empty()) added += regionOf(region, {}).UnlockedZone.insert(zone).second;
            }
            common.UnlockedRegionId_Zone.clear();
            Tell(context, "Migrated {0} zone unlocks to RegionIdToProgressionData", added);
        }

        // A player who has reached the second region starts from that region's own points.
        bool reachedSecond = regions.contains("2");
        // An empty point means that none was saved. This has to follow the two steps above, since
        // either of them may have created region 2.
        if (!common.LastSavePoint.Equals({})) {
            if (!reachedSecond) {
                std::string region = common.CurrentRegionId.Get().empty() ? "1" : common.CurrentRegionId.Get();
                // The player's own point replaces the first spawn point that may have been set
                // above. Without a current region it goes to region 1.
                regionOf(region, {}).LastSpawnPoint = common.LastSavePoint;
                Tell(context, "Migrated LastSavePoint to region '{0}'", region);
            }
            // Cleared even when the point was not used, so that it can't be applied later.
            common.LastSavePoint = {};
        }
        // `insert` is reached only for players with region 2, and its result keeps the message
        // from appearing when the point was already there.
        if (reachedSecond && common.UnlockPoint.insert("[Region1] TransitGate").second)
            context.Log("Added missing unlock point for region transition gate: [Region1] TransitGate");
        if (!touched.empty()) {
            Tell(context,
                 "Region progression migration complete: {0} regions consolidated into RegionIdToProgressionData",
                 touched.size());
        }
        co_return;
    }
};

// ---- 0.2.3

// Quests that count unlocked zones include those unlocked before.
struct Migration_0_2_3_TrackingQuestData final : BaseDataMigration<TrackingQuestData> {
    Migration_0_2_3_TrackingQuestData()
        : BaseDataMigration("0.2.2", "0.2.3", "Fix TrackingQuestData unlock_zone for users already migrated") {}

    Task<> Migrate(TrackingQuestData& tracking, std::string_view, IMigrationContext& context) override {
        // Reads a second kind of saved data, which must already have its region records from the
        // 0.2.2 step; from older data the list would come out empty.
        std::shared_ptr<UserCommonData> common = context.DataServices().LoadData<UserCommonData>();
        if (!common) {
            // Returns before anything is cleared, so the existing tracking data stays.
            context.Log("UserCommonData not found, cannot migrate TrackingQuestData.");
            co_return;
        }
        auto& unlocked = tracking.TrackingCached["unlock_zone"];
        // Rebuilt from nothing rather than added to, so entries in another form don't remain. Zone
        // 3 of region 1 becomes the key "1_3" with the value 1.
        unlocked.clear();
        for (const auto& [region, progress] : common->RegionIdToProgressionData) {
            for (const std::string& zone : progress.UnlockedZone) {
                if (!region.empty() && !zone.empty()) unlocked[region + "_" + zone] = 1;
            }
        }
        Tell(context, "[0.2.3] Populated unlock_zone tracking with {0} entries from UserCommonData.", unlocked.size());
    }
};

// ---- 0.4.4

// Version 0.4.3 lost the luck stat of equipment.
struct Migration_0_4_4_BackpackLuckSubStat final : BaseDataMigration<UserInventory> {
    Migration_0_4_4_BackpackLuckSubStat()
        : BaseDataMigration("0.4.3", "0.4.4", "Restore zero Luck sub-stats on storage items") {}

    // The range depends on the kind of equipment: the first group has the lowest, gloves come
    // next, and jewelry has the highest. Null for an item that is not listed.
    static const Vector2* LuckRangeOf(const std::string& item) {
        static const OrderedMap<std::string, Vector2> ranges = [] {
            OrderedMap<std::string, Vector2> map;
            for (auto id :
                 {"E_SlashHat", "E_SlashArmor", "E_SlashShoes", "E_ImpactHelm", "E_ImpactArmor", "E_ImpactShoes",
                  "E_BlastHelmet", "E_BlastArmor", "E_BlastShoes", "E_MagicHat", "E_MagicRobe", "E_MagicBoots"})
                map[id] = {0.1f, 0.3f};
            for (auto id : {"E_SlashGloves", "E_ImpactGloves", "E_BlastGloves", "E_MagicGloves"})
                map[id] = {0.2f, 0.5f};
            for (auto id : {"E_SlashRing", "E_SlashRing2", "E_SlashCharm", "E_SlashCharm2", "E_ImpactRing",
                            "E_ImpactNecklace", "E_BlastCharm", "E_BlastRing2", "E_BlastNecklace", "E_BlastRing",
                            "E_MagicRing", "E_MagicEarrings", "E_MagicNecklace"})
                map[id] = {0.3f, 0.6f};
            return map;
        }();
        auto found = ranges.find(item);
        return found == ranges.end() ? nullptr : &found->second;
    }

    Task<> Migrate(UserInventory& inventory, std::string_view, IMigrationContext& context) override {
        int restored = 0, skipped = 0;
        for (auto& [id, item] : inventory.Storage) {
            // Only items that have the stat at all are looked at; no item gains luck that it
            // didn't have.
            if (!item || !item->BaseSubStats.contains("Luck")) continue;
            auto current = item->CurrentStatsDictionary.find("Luck");
            // A missing current value and one of about zero both count as lost. Another value is
            // kept, so intact items are not rolled again.
            if (current != item->CurrentStatsDictionary.end() && !Approximately(current->second, 0)) continue;
            if (const Vector2* range = LuckRangeOf(item->BlueprintId)) {
                // This is a new roll, not the old value: an `E_SlashRing` gets something between
                // 0.3 and 0.6. `CurrentStatsDictionary` is not touched here.
                item->BaseSubStats["Luck"] = Random::Shared().NextFloat(range->x, range->y);
                ++restored;
            } else {
                ++skipped;
            }
        }
        Tell(context, "[0.4.4] Restored Luck sub-stats for {0} storage items. Missing Luck range skips: {1}.", restored,
             skipped);
        co_return;
    }
};

// ---- 0.5.0

// Reads the built-in tables, even if newer ones were downloaded.
template<class Reader> std::unique_ptr<Reader> LoadBlueprint(IMigrationContext& context) {
    // The reader is created first because it knows the name of its table. Null when the text is
    // missing, so callers must check before use.
    auto table = std::make_unique<Reader>();
    std::optional<std::string> text = ReadBuiltInBlueprint(table->Table);
    if (!text) {
        Tell(context, "[0.5.0] Missing BlueprintData/{0}.csv", table->Table);
        return nullptr;
    }
    table->DeserializeFromCsv(*text);
    return table;
}

// Equipment from dungeons had no sub-stats; rolls them now.
struct Migration_0_5_0_RestoreDungeonEquipmentSubStats final : BaseDataMigration<UserInventory> {
    Migration_0_5_0_RestoreDungeonEquipmentSubStats()
        : BaseDataMigration("0.4.5", "0.5.0", "Restore missing dungeon equipment sub-stats") {}

    // For whole-number stats the limits lose their fraction before the roll: 2.7 counts as 2.
    static float RollValue(const DropTableElement& element) {
        if (!element.IsInteger) return Random::Shared().NextFloat(element.MinValue, element.MaxValue);
        return static_cast<float>(
            Random::Shared().NextInt(static_cast<int>(element.MinValue), static_cast<int>(element.MaxValue)));
    }

    // The first guaranteed stat that the item lacks, else a weighted random one. Null when none is left.
    static const DropTableElement* RollSubStat(const DropPoolTables& pool, const OrderedSet<std::string>& excluded) {
        std::vector<const DropTableElement*> eligible;
        float total = 0;
        for (const DropTableElement& element : pool.DropPoolItems) {
            if (!IsSameWord(element.AssetType, "stat") || excluded.contains(element.ElementId)) continue;
            // A negative weight marks a guaranteed stat. It is returned at once, so it never
            // enters the total or the random choice.
            if (element.Weight < 0) return &element;
            total += element.Weight;
            eligible.push_back(&element);
        }
        // Covers both an empty list and one whose weights are all 0. After this the list has at
        // least one element, which `back` below needs.
        if (total <= 0) return nullptr;
        // Walks the running sum until it reaches the roll. With weights 1 and 3 the total is 4: a
        // roll of 0.8 takes the first stat, and 2.5 takes the second, whose sum is 4.
        float roll = Random::Shared().NextFloat(0, total), sum = 0;
        for (const DropTableElement* element : eligible) {
            sum += element->Weight;
            if (roll <= sum) return element;
        }
        return eligible.back();
    }

    Task<> Migrate(UserInventory& inventory, std::string_view, IMigrationContext& context) override {
        auto rarities = LoadBlueprint<RarityToAttributeBlueprint>(context);
        auto equipment = LoadBlueprint<EquipmentBlueprint>(context);
        auto pools = LoadBlueprint<ItemTypeToPoolsBlueprint>(context);
        auto loot = LoadBlueprint<LootPoolTablesBlueprint>(context);
        // All four tables are needed, and an empty one counts as missing. The check comes before
        // the loop, so items are never repaired with half the data.
        if (!rarities || !equipment || !pools || !loot || !rarities->Count() || !equipment->Count() ||
            !pools->Count() || !loot->Count()) {
            context.Log("[0.5.0] Missing blueprint data; skipped dungeon equipment sub-stat repair.");
            co_return;
        }
        int scanned = 0, repaired = 0, added = 0, complete = 0, notDungeon = 0, notEquipment = 0, noBlueprint = 0;
        int noPool = 0, noStat = 0;
        for (auto& [id, item] : inventory.Storage) {
            if (!item) continue;
            ++scanned;
            // Each lookup from the record on needs the one before it, and a null is passed down
            // the chain. The branches below use this to count where it ended.
            const RarityToAttributeRecord* rarity = rarities->TryGetValue(item->Rarity);
            const EquipmentRecord* record = equipment->TryGetValue(item->BlueprintId);
            const ItemTypePoolRecord* type = record ? pools->TryGetValue(record->ItemType) : nullptr;
            const DropPoolTables* pool = type ? loot->TryGetValue(type->SubStatPoolId) : nullptr;
            // The number of stats still to roll: a rarity with 4 and an item with 1 give 3. Zero
            // or less means that there is nothing to add.
            int missing = rarity ? rarity->AdditionalStatsCount - static_cast<int>(item->BaseSubStats.size()) : 0;
            // Exactly one branch applies to an item. The source is tested first, so items from
            // elsewhere are counted and left alone, whatever else they lack.
            if (item->FromSource != "dungeon") {
                ++notDungeon;
            } else if (!rarity || rarity->AdditionalStatsCount < 1) {
                ++complete;
            } else if (!record) {
                ++notEquipment;
            } else if (!type || type->SubStatPoolId.empty()) {
                ++noBlueprint;
            } else if (!pool || pool->DropPoolItems.empty()) {
                ++noPool;
            } else if (missing < 1) {
                ++complete;
            } else {
                // A new stat must differ from the sub-stats the item has and from its main stat.
                OrderedSet<std::string> excluded;
                for (auto& [stat, value] : item->BaseSubStats) excluded.insert(stat.ToString());
                if (!record->MainStat.empty()) excluded.insert(record->MainStat);
                int before = added;
                for (; missing > 0; --missing) {
                    const DropTableElement* element = RollSubStat(*pool, excluded);
                    // The pool has run out of different stats. The item keeps those added so far,
                    // even if it still has fewer than its rarity allows.
                    if (!element) {
                        ++noStat;
                        break;
                    }
                    item->BaseSubStats[element->ElementId] = RollValue(*element);
                    // Without this the next round could draw the same stat again and overwrite it,
                    // while `missing` would still go down.
                    excluded.insert(element->ElementId);
                    ++added;
                }
                // Counts the item once, however many stats it got, and not at all if none could be
                // added.
                repaired += added > before;
            }
        }
        Tell(context,
             "[0.5.0] Restored dungeon equipment sub-stats. Scanned={0}, repairedItems={1}, addedSubStats={2}, "
             "alreadyComplete={3}, notDungeon={4}, notEquipment={5}, missingBlueprint={6}, missingPool={7}, "
             "noAvailableStat={8}.",
             scanned, repaired, added, complete, notDungeon, notEquipment, noBlueprint, noPool, noStat);
    }
};

// Lowers `InitialLevel` alone: 63 becomes 50, while 50 and below stay. `CurrentLevel` and the
// stats are not changed here.
struct Migration_0_5_0_CapLegacyItemInitialLevels final : BaseDataMigration<UserInventory> {
    Migration_0_5_0_CapLegacyItemInitialLevels()
        : BaseDataMigration("0.4.5", "0.5.0", "Cap legacy owned item initial levels at 50", 10) {}

    Task<> Migrate(UserInventory& inventory, std::string_view, IMigrationContext& context) override {
        constexpr int most = 50;
        int scanned = 0, capped = 0;
        for (auto& [id, item] : inventory.Storage) {
            if (!item) continue;
            ++scanned;
            if (item->InitialLevel <= most) continue;
            item->InitialLevel = most;
            ++capped;
        }
        Tell(context, "[0.5.0] Capped legacy item initial levels at {0}. Scanned={1}, capped={2}.", most, scanned,
             capped);
        co_return;
    }
};

// Players above level 51 are set back to it with full experience, and those at 51 lose what
// exceeds the limit. Below 51 the level and experience stay, but `PreviousLevel` is still checked.
struct Migration_0_5_0_CapLegacyPlayerLevel final : BaseDataMigration<UserProfile> {
    Migration_0_5_0_CapLegacyPlayerLevel()
        : BaseDataMigration("0.4.5", "0.5.0", "Cap legacy player level at 51 with EXP only up to level 52", 20) {}

    static constexpr int MaxLegacyPlayerLevel = 51;
    static constexpr float FallbackExpToLevel52 = 26640;

    // Takes the first requirement of the first task in the row for that level. A missing table,
    // row or requirement, or a value below 1, gives the fallback, so the result is always
    // positive.
    static float LoadExpRequiredForLevel(int level, IMigrationContext& context) {
        auto table = LoadBlueprint<PlayerLevelAchievementBlueprint>(context);
        if (!table) return FallbackExpToLevel52;
        // The table is keyed by id, not by level, so the row has to be searched for.
        for (const auto& [id, record] : *table) {
            if (record.LevelPlayer != level) continue;
            // Leaves the loop for the message about a missing level below.
            if (record.TaskRecords.empty() || record.TaskRecords[0].Requirements.empty()) break;
            int exp = record.TaskRecords[0].Requirements[0].RequirementValue;
            if (exp >= 1) return static_cast<float>(exp);
            Tell(context, "[0.5.0] Invalid PlayerLevelAchievement level {0} EXP; using fallback EXP {1}.", level,
                 FallbackExpToLevel52);
            return FallbackExpToLevel52;
        }
        Tell(context, "[0.5.0] Missing PlayerLevelAchievement level {0}; using fallback EXP {1}.", level,
             FallbackExpToLevel52);
        return FallbackExpToLevel52;
    }

    Task<> Migrate(UserProfile& profile, std::string_view, IMigrationContext& context) override {
        PlayerLevel& player = profile.PlayerLevel;
        // Kept from before the changes: the conditions below test the old values, and the log
        // shows both.
        int oldLevel = player.CurrentLevel, oldPrevious = player.PreviousLevel;
        float oldExp = player.CurrentExp;
        float needed = LoadExpRequiredForLevel(MaxLegacyPlayerLevel, context);

        bool levelCapped = oldLevel > MaxLegacyPlayerLevel, expCapped = false;
        if (levelCapped) player.CurrentLevel = MaxLegacyPlayerLevel;
        // With 26640 needed, level 60 with 100 experience becomes level 51 with 26640. Level 51
        // with 30000 is cut to 26640, and level 51 with 20000 keeps its experience.
        if (levelCapped || (oldLevel == MaxLegacyPlayerLevel && oldExp > needed)) {
            player.CurrentExp = needed;
            // Tells the log whether the experience really changed, which it may not have if it was
            // already at the limit.
            expCapped = !Approximately(oldExp, needed);
        }
        // Tests the new level, so it covers players who were just capped as well as those who were
        // already at 51.
        if (player.CurrentLevel == MaxLegacyPlayerLevel) player.NextLevelExp = needed;
        // At most one below the current level, and not below 0: a previous level of 59 becomes 50
        // when the level is capped at 51. A lower one is kept.
        player.PreviousLevel = std::min(oldPrevious, std::max(0, player.CurrentLevel - 1));
        Tell(context,
             "[0.5.0] Capped legacy player level. OldLevel={0}, NewLevel={1}, OldExp={2}, NewExp={3}, "
             "OldPreviousLevel={4}, NewPreviousLevel={5}, levelCapped={6}, expCapped={7}, previousLevelCapped={8}.",
             oldLevel, player.CurrentLevel.Get(), oldExp, player.CurrentExp, oldPrevious, player.PreviousLevel,
             levelCapped, expCapped, player.PreviousLevel != oldPrevious);
        co_return;
    }
};

} // namespace

// A new migration must be added to this list as well; defining its struct does not register it.
void BindSaveMigrations(Container& container) {
    InjectionUtils::BindAll<IDataMigration, Migration_0_2_0_CurrencyRemap, Migration_0_2_0_ZoneUnlock,
                            Migration_0_2_2_RegionProgression, Migration_0_2_3_TrackingQuestData,
                            Migration_0_4_4_BackpackLuckSubStat, Migration_0_5_0_RestoreDungeonEquipmentSubStats,
                            Migration_0_5_0_CapLegacyItemInitialLevels, Migration_0_5_0_CapLegacyPlayerLevel>(
        container);
}

} // namespace Game
