// Stats, modifiers, power and costs of items.
#include "Game/Rules/UserData/Player.h"
#include "Game/Rules/UserData/SynergyManager.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// Each test gets a fresh Player with the tables loaded. Items come from Make and land in the real
// storage, so the service under test sees them as it would in play.
struct ItemServiceTest : testing::Test, Player {
    ItemServiceTest() { Load(); }
    // The running number keeps ids apart (W_Bow0, then E_SlashHat1), because adding an id that is
    // already stored throws.
    std::shared_ptr<Item> Make(const std::string& kind, Rarity rarity, int level = 1) {
        std::string id = kind + std::to_string(count++);
        inventory().AddItemToStorage(id, kind, level, 1, rarity, "", true, true);
        return inventory().GetSpecificItem(id);
    }
    // Sorted, so that a comparison doesn't depend on the order in which the modifiers were rolled.
    static std::vector<int> TiersOf(const Item& item) {
        std::vector<int> tiers;
        for (auto& modifier : item.Modifiers) tiers.push_back(modifier.PoolLevel);
        std::ranges::sort(tiers);
        return tiers;
    }
    // Resolved before the constructor's body calls Load. That works because the Player base has
    // made all its bindings by then.
    ItemService& items = services.Resolve<ItemService>();
    int count = 0;
};

} // namespace

TEST_F(ItemServiceTest, RarityDecidesHowManyPowersAnItemHas) {
    auto bow = Make("W_Bow", Rarity::Mythic, 57), hat = Make("E_SlashHat", Rarity::Legendary);
    EXPECT_EQ(TiersOf(*bow), (std::vector<int>{1, 2, 3, 4}));
    EXPECT_EQ(items.GetTotalModifierCount(*bow), 4);
    EXPECT_EQ(bow->Modifiers[0].Level, 5);
    EXPECT_TRUE(bow->BaseSubStats.empty()) << "only equipment has sub-stats";
    EXPECT_EQ(hat->BaseSubStats.size(), 3u);
    EXPECT_FALSE(hat->BaseSubStats.contains("MaxHealth")) << "its main stat";

    auto kept = bow->Modifiers[2];
    // The roll is random, so it is repeated. The list names slots to keep: slot 2 must hold its
    // modifier, while the second 2 and the 99, far past the four slots, do no harm. The other
    // slots still end up with one modifier of each tier.
    for (int i = 0; i < 20; ++i) {
        items.ModifierRoll(*bow, {2, 2, 99}, false);
        EXPECT_EQ(bow->Modifiers[2].Id, kept.Id);
        EXPECT_EQ(TiersOf(*bow), (std::vector<int>{1, 2, 3, 4}));
    }
}

TEST_F(ItemServiceTest, AQuickRerollPaysOnlyForWhatCanCome) {
    auto& wallet = services.Resolve<WalletManager>();
    // Adds the difference, so the purse holds exactly 1000 whatever a new player starts with.
    wallet.Add("gold", 1000 - wallet.Get("gold")->Get());
    auto bow = Make("W_Bow", Rarity::Mythic);
    std::vector<CostRecord> price{{"gold", 10, "Currency"}};
    // Two requests that can't succeed: the first keeps all four slots, so nothing is left to roll,
    // and the second asks for 5 where the tiers end at 4. Both must fail before gold is taken.
    EXPECT_FALSE(items.ModifierQuickReroll(bow, {0, 1, 2, 3}, 4, price).Result());
    EXPECT_FALSE(items.ModifierQuickReroll(bow, {}, 5, price).Result());
    EXPECT_EQ(wallet.Get("gold")->Get(), 1000);
    EXPECT_TRUE(items.ModifierQuickReroll(bow, {0}, 4, price).Result());
    // Looks for a drop and not for a fixed sum, so it holds however often the price of 10 is
    // charged.
    EXPECT_LT(wallet.Get("gold")->Get(), 1000);
}

TEST_F(ItemServiceTest, SalvagingGivesBackAShareOfWhatLevelsHaveCost) {
    // Chance 1 makes the payout certain, and the rate of 0.5 is what the halving further down
    // mirrors.
    services.Resolve<ItemSalvagePayoutBlueprint>().DeserializeFromCsv(
        "Rarity,SalvageRefundRate,PayoutAssetId,Chance,AssetType,PayoutAmount\nRare,0.5,shard_type,1,Currency,5\n");
    const std::string shard = services.Resolve<ItemCounterTypeToShardBlueprint>().GetDataById("Slash").Shard;
    auto fresh = Make("W_Bow", Rarity::Rare), old = Make("W_Bow", Rarity::Rare, 3);
    // The row pays 5, and 5 * 1.5 = 7.5 is cut to 7. The "shard_type" of the row comes back as the
    // shard of the bow's own type.
    auto alone = items.GetSalvagePayout(*fresh, 1.5f);
    ASSERT_EQ(alone.size(), 1u);
    EXPECT_EQ(alone[0].PayoutAssetId, shard);
    EXPECT_EQ(alone[0].PayoutAmount, 7);
    float paid = 0, back = 0;
    for (int level : {2, 3}) {
        // Each cost is halved and cut on its own: two costs of 15 would give 7 + 7 = 14, not 15.
        // Only levels 2 and 3 count, as an item starts at level 1.
        for (auto& cost : items.GetUpgradeCost("Slash", level, "weapon")) paid += std::trunc(cost.CostAmount / 2);
    }
    // The factor 0 removes the row's own 5 shards and leaves just the refund for levels.
    for (auto& payout : items.GetSalvagePayout(*old, 0)) back += static_cast<float>(payout.PayoutAmount);
    EXPECT_GT(paid, 0);
    EXPECT_EQ(back, paid);
    EXPECT_FALSE(items.CheckCanUpgrade("Slash", 100'000, "weapon"));
}

TEST_F(ItemServiceTest, SetsPayForEachFullCount) {
    EnterWorld();
    auto& payouts = services.Resolve<SynergyPayoutManager>();
    Place("hat", "E_SlashHat", 9); // with the sword: two of "Steel"
    const int open = static_cast<int>(user().GetBackpack().CurrentBackpackSize.size());
    const int maxHealth = ToInt(Stat("MaxHealth"));
    StatHashMap& stats = world.Edit<StatHashMap>(user().GetSelectedCharacter()->CharacterEntity);
    stats.Find("MaxHealth")->AddBonusRunTimeFlatValue(-50); // a running effect doesn't count
    // Times is how often the asked amount fits in whole: two "Steel" items fit 1 twice and 3 not
    // at all. An amount of 0 and an unknown type give 0. The sword and the hat together cover the
    // four cells taken off the open ones.
    struct {
        SynergyCalculate Calculate;
        int Times;
    } cases[] = {{{"ItemTypeAmount", "Steel", 1}, 2},
                 {{"ItemTypeAmount", "Steel", 3}, 0},
                 {{"ItemTypeAmount", "Steel", 0}, 0},
                 {{"EmptySlotAmount", "", 1}, open - 4},
                 {{"StatAmount", "MaxHealth", 1'000'000}, 0},
                 {{"StatAmount", "MaxHealth", 1}, maxHealth},
                 {{"Nothing", "", 1}, 0}};
    for (auto& one : cases)
        EXPECT_EQ(payouts.GetPayoutMultiplier(one.Calculate), one.Times) << one.Calculate.CalculateType;
    SynergyAsset health{SyneryModifierType::SpecificStat, "MaxHealth", 0.1f};
    // Two full counts give two separate bonuses, not one of double size.
    auto bonuses = payouts.GetSynergyBonusStat({"ItemTypeAmount", "Steel", 1}, health);
    ASSERT_EQ(bonuses.size(), 2u);
    EXPECT_TRUE(bonuses[0].IsDynamicPercent) << "health is no percentage itself";
}

} // namespace Game
