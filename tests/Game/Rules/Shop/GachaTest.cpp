// Gacha draws follow their rates, and pity rewards come in time.

#include "Engine/Data/JsonObjects.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/Rules/Shop/GachaItem.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

struct GachaTest : GameScreensTest {
    GachaTest() {
        InstallShop(project);
        Start();
    }
    // Opening happens inside FlattenPayoutAssets: the chest goes in as a single asset whose amount
    // is the number of draws, and the drawn items come out.
    AssetList Draw(int count, const char* chest = "weapon_box") {
        return project.Resolve<TransactionManager>().FlattenPayoutAssets(
            {std::make_shared<Asset>(chest, count, "Gacha")});
    }
    ShopManager& shop() { return project.Resolve<ShopManager>(); }
};

GachaRecord Chest(std::vector<GachaRarityRecord> rows) { return {.GachaId = "box", .RarityRecords = std::move(rows)}; }

// Two rules are checked on the same draws. The raw rolls must match the weights of the table, and
// the results after pity must not leave a guaranteed rarity out for too long.
TEST_F(GachaTest, AHundredThousandDrawsAreWhatTheTableSays) {
    for (const char* id : {"weapon_box", "gear_box"}) {
        const GachaRecord& chest = *shop().TryGetGachaRecord(id);
        int total = 0;
        for (const auto& row : chest.RarityRecords) total += row.Weight;
        constexpr int draws = 100'000;
        std::map<Rarity, int> rolled, without;
        const auto count = [&](const GachaRarityRecord& roll) {
            // Counted before CheckPullResult, because a guarantee can replace the roll and would
            // shift the shares away from the weights.
            ++rolled[roll.Rarity];
            const GachaRarityRecord result = shop().CheckPullResult(id, roll);
            for (const auto& row : chest.RarityRecords) {
                // A better result also ends the wait for lower rarities, so an Epic sets the
                // counter of Rare back to 0. With a PityCount of 10, at most 9 draws in a row may
                // miss.
                without[row.Rarity] = result.Rarity >= row.Rarity ? 0 : without[row.Rarity] + 1;
                EXPECT_LT(without[row.Rarity], row.PityCount > 0 ? row.PityCount : draws) << EnumText(row.Rarity);
            }
            return result;
        };
        project.Resolve<DropTableService>().RollGacha(chest.RarityRecords, draws, count);
        for (const auto& row : chest.RarityRecords) {
            const double share = double(row.Weight) / total;
            // The margin is about five standard deviations. For a share of 0.02 it is 5 *
            // sqrt(0.02 / 100000), about 0.0022, so a chance failure is very unlikely.
            EXPECT_NEAR(double(rolled[row.Rarity]) / draws, share, 5 * std::sqrt(share / draws))
                << EnumText(row.Rarity);
        }
    }
}

TEST_F(GachaTest, DrawsAreItemsOfTheirRarity) {
    int items = 0;
    for (const auto& asset : Draw(10)) {
        const auto* item = dynamic_cast<const ItemAsset*>(asset.get());
        ASSERT_TRUE(item) << asset->AssetType;
        EXPECT_GE(item->Rarity, Rarity::Common);
        EXPECT_TRUE(item->ForceAddToInventory);
        // Adds up amounts instead of counting entries, so the check also holds if one asset stands
        // for several equal items.
        items += ToInt(item->Amount);
    }
    EXPECT_EQ(items, 10);
    // An unknown chest gives an empty list and no exception.
    EXPECT_TRUE(Draw(3, "no such chest").empty());
    // Each draw counts for every guarantee, and the counters are saved.
    const auto saved = ReadJson<ShopData>(JsonText(*shop().Data));
    EXPECT_EQ(saved.GachaItems.find("weapon_box")->second.PityCounters.size(), 3u);
}

// Draws that follow an exclusive item count for the next one, also within one purchase.
TEST_F(GachaTest, TenDrawsCountLikeTenSingleOnes) {
    auto services = project.ResolveAll<IPayoutService>();
    auto gacha = std::ranges::find(services, "Gacha", &IPayoutService::AssetType);
    ASSERT_NE(gacha, services.end());
    const std::set<std::string> exclusive{"W_Egg", "W_Toothpick", "E_Scale", "E_Nightcap"};
    // Declared outside the purchase loop, because the wait for an exclusive item goes on from one
    // purchase to the next.
    int since = 0;
    for (int purchase = 0; purchase < 30; ++purchase) {
        for (const auto& item : dynamic_cast<IRandomGeneratePayoutService&>(**gacha).GenerateRandomPayout(
                 Asset("dragon_box", 10, "Gacha"))) {
            since = exclusive.contains(item->AssetId) ? 0 : since + 1;
            EXPECT_LT(since, 15);
        }
        // The shop's own counter must agree after each purchase: four draws since the last
        // exclusive item leave 15 - 4 = 11.
        EXPECT_EQ(shop().GetUniqueGachaPityInfo("dragon_box")->find(Rarity::Epic)->second, 15 - since);
    }
}

TEST(GachaPity, GuaranteesComeWhenTheyAreDue) {
    const GachaRecord chest =
        Chest({{Rarity::Common, 80, 0, "a"}, {Rarity::Rare, 18, 10, "a"}, {Rarity::Legendary, 2, 50, "a"}});
    const auto& rows = chest.RarityRecords;
    GachaItemData item("box", rows);
    // Nine misses take the Rare counter from 10 to 1. The tenth common roll is then replaced by a
    // Rare, and the counter starts again at 10.
    for (int i = 0; i < 9; ++i) EXPECT_EQ(item.CheckPullResult(rows[0], chest).Rarity, Rarity::Common);
    EXPECT_EQ(item.CheckPullResult(rows[0], chest).Rarity, Rarity::Rare);
    // Common has no guarantee and gets no counter, so the first one belongs to Rare.
    EXPECT_EQ(item.PityCounters[0].RemainPityCount, 10);
    for (int i = 0; i < 3; ++i) item.CheckPullResult(rows[0], chest);
    // After three misses the counter stands at 7. A Rare that comes by luck resets it just like a
    // guaranteed one.
    item.CheckPullResult(rows[1], chest); // a lucky draw
    EXPECT_EQ(item.PityCounters[0].RemainPityCount, 10);
    // Makes Rare due again. The Legendary roll must be kept and not lowered to the Rare that is
    // owed, and it resets its own counter to 50.
    for (int i = 0; i < 9; ++i) item.CheckPullResult(rows[0], chest);
    EXPECT_EQ(item.CheckPullResult(rows[2], chest).Rarity, Rarity::Legendary) << "better than what was due";
    EXPECT_EQ(item.GetRarityPityInfo(chest).find(Rarity::Legendary)->second, 50);

    // A table update that removes a guarantee, and one that restores it.
    const GachaRecord less = Chest({{Rarity::Common, 80, 0, "a"}, {Rarity::Rare, 18, 0, "a"}});
    item.UpdateInitialPityCount(less.RarityRecords);
    EXPECT_FALSE(item.HasPity);
    // Sixty draws are more than both old limits, 10 and 50, so a counter that outlived the update
    // would show here.
    for (int i = 0; i < 60; ++i) EXPECT_EQ(item.CheckPullResult(less.RarityRecords[0], less).Rarity, Rarity::Common);
    item.UpdateInitialPityCount(rows);
    EXPECT_TRUE(item.HasPity);
}

// Two rows share the rarity Legendary and the limit 3, so both fall due on the third draw, and the
// row with the "dragon" pool wins. That draw resets both kinds of counter, and the next miss takes
// each from 3 to 2.
TEST(GachaPity, TheSpecialThingsOfAChestGoFirst) {
    const GachaRecord chest =
        Chest({{Rarity::Common, 90, 0, "a"}, {Rarity::Legendary, 5, 3, "a"}, {Rarity::Legendary, 5, 3, "dragon"}});
    const auto& rows = chest.RarityRecords;
    GachaItemData item("box", rows);
    item.CheckPullResult(rows[0], chest);
    item.CheckPullResult(rows[0], chest);
    EXPECT_EQ(item.CheckPullResult(rows[0], chest).DropPoolId, "dragon") << "both are due";
    item.CheckPullResult(rows[0], chest);
    EXPECT_EQ(item.GetUniqueRarityPityInfo(chest).find(Rarity::Legendary)->second, 2);
    // Only the unique counter returns to 3; the one for the rarity as a whole stays at 2.
    item.ResetUniquePityForDropPool("dragon", chest);
    EXPECT_EQ(item.GetUniqueRarityPityInfo(chest).find(Rarity::Legendary)->second, 3);
    EXPECT_EQ(item.GetRarityPityInfo(chest).find(Rarity::Legendary)->second, 2);
}

} // namespace
} // namespace Game
