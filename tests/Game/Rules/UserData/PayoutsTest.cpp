// Items as prices and rewards, experience and hero bonuses, through the transaction manager.
#include "Engine/Base/Log.h"
#include "Foundation/ToolsCollection/Requirements.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/UserData/Player.h"
#include "Game/Rules/UserData/StarUpgrade.h"

#include <gtest/gtest.h>
#include <set>

namespace Game {
namespace {

// Stores six items whose stars and dates differ, so that a test can tell from the missing ids
// which ones a payment chose. sword_2 is equipped and must not be spent. The snapshot is taken
// last, so Gone() counts from this state.
struct PayoutsTest : testing::Test, Player {
    PayoutsTest() {
        Load();
        struct {
            const char *id, *blueprintId;
            int star, day;
        } items[] = {
            {"sword_1", "W_Sword", 1, 9}, {"sword_2", "W_Sword", 3, 5}, {"sword_3", "W_Sword", 3, 4},
            {"bow_1", "W_Bow", 3, 3},     {"pan_1", "W_Pan", 3, 2},     {"sword_4", "W_Sword", 3, 1},
        };
        for (auto& [id, blueprintId, star, day] : items) {
            // The star is turned into a level: 1 gives 5 and 3 gives 15.
            inventory().AddItemToStorage(id, blueprintId, 1, star * 5, Rarity::Common, "", true, false);
            // The items are added at nearly the same moment, so the day is written over it to give
            // them a clear order of age: sword_4 is the oldest and sword_1 the newest.
            inventory().GetSpecificItem(id)->AddTime = DateTime(2026, 1, day);
        }
        inventory().ChangeItemEquipState("sword_2", true);
        owned = Ids();
    }
    // A set is sorted, so Gone() lists ids by name and not in the order of removal.
    std::set<std::string> Ids() {
        std::set<std::string> ids;
        for (auto& [id, item] : inventory().GetStorageItems()) ids.insert(id);
        return ids;
    }
    // Ids of the items that are gone since the last call.
    std::string Gone() {
        std::string gone;
        const auto now = Ids();
        // Replaces the snapshot while going through the former one, so an id is reported once.
        for (auto& id : std::exchange(owned, now)) {
            if (!now.contains(id)) gone += id + " ";
        }
        return gone;
    }

    TransactionManager& transactions = services.Resolve<TransactionManager>();
    std::set<std::string> owned;
};

} // namespace

TEST_F(PayoutsTest, PaysWithTheOldestFreeItems) {
    EXPECT_FALSE(transactions.VerifyCost({"W_Sword", 4, "Item"})); // one is equipped
    // 2.9 is cut to 2. By age, sword_4 (day 1) and sword_3 (day 4) go; sword_2 (day 5) is skipped
    // as equipped, and sword_1 (day 9) is too new.
    transactions.MakePayments({{"W_Sword", 2.9f, "Item"}}, "craft").Result();
    EXPECT_EQ(Gone(), "sword_3 sword_4 ");
}

TEST_F(PayoutsTest, UpgradesStarsWithItemsOfTheSameTrait) {
    std::string location;
    // The handler writes to a local string, which is declared first so that it outlives the
    // subscription.
    auto removing = services.Signals().Subscribe<InventoryManager::ItemChangeStateSignal>(
        [&](auto& change) { location = change.Location; });
    // An id reads "item|star", with chosen items after ">". For sword_1 and star 3 the fitting
    // items are sword_3, sword_4 and bow_1: sword_2 is equipped and pan_1 lacks the trait. A
    // choice lowers what can be paid but not what is eligible: of bow_1, a blank, pan_1 and bow_1
    // again, one counts. No item has star 2, and malformed ids fit nothing.
    struct {
        std::string id;
        int payable, eligible;
    } cases[] = {
        {StarUpgradeCost::BuildCostAssetId("sword_1", 3), 3, 3},
        {StarUpgradeCost::BuildCostAssetId("sword_1", 3, {"bow_1", "", "pan_1", "bow_1"}), 1, 3},
        {"sword_1|2", 0, 0},
        {"sword_1|0", 0, 0},
        {"|3", 0, 0},
        {"sword_1|", 0, 0},
        {"sword_1", 0, 0},
        {"sword_1|3x", 0, 0},
        {"", 0, 0},
        {"gone_1|3", 0, 0},
    };
    for (auto& c : cases) {
        auto can = [&](float count) { return transactions.VerifyCost({c.id, count, StarUpgradeCost::Type}); };
        // A count of 0 can be paid even with a malformed id, while 0.5 is refused and not cut as
        // it is for the "Item" type.
        EXPECT_TRUE(can(0)) << c.id;
        EXPECT_TRUE(can(static_cast<float>(c.payable))) << c.id;
        EXPECT_FALSE(can(c.payable + 1.f)) << c.id;
        EXPECT_FALSE(can(0.5f)) << c.id;
        const auto info =
            services.Resolve<RequirementService>().GenerateRequirementInfo({c.id, 1, StarUpgradeCost::Type});
        EXPECT_EQ(info->CurrentValue, c.eligible) << c.id;
    }
    // sword_3 goes although bow_1 is a day older, so age doesn't decide between chosen items.
    // Without a choice, the next payment takes sword_4, the oldest that fits.
    transactions.MakePayments({{"sword_1|3>sword_3,bow_1", 1, StarUpgradeCost::Type}}, "").Result();
    EXPECT_EQ(Gone(), "sword_3 ");
    transactions.MakePayments({{"sword_1|3", 1, StarUpgradeCost::Type}}, "").Result();
    EXPECT_EQ(Gone(), "sword_4 ");
    // The removal names its own reason, though the payment was made with an empty one.
    EXPECT_EQ(location, "upgrade_item_star");
}

TEST_F(PayoutsTest, GrantsItems) {
    // Becomes the InitialLevel of granted items that don't bring their own: the bows and the axe
    // get 7, the pan keeps its 3.
    user().PlayerLevel() = 7;
    auto forced = std::make_shared<ItemAsset>("W_Pan", 1.f, "Item");
    forced->Rarity = Rarity::Epic;
    forced->InitialLevel = 3;
    // An item told as JSON keeps its own level and source, so "mail" stays and "chest" is not
    // used. The rarity it leaves out becomes Common.
    const std::string told = R"({"BlueprintId":"W_Axe","CurrentLevel":2,"FromSource":"mail"})";
    // A reward of 2.5 gives three bows, where a price of 2.9 takes only two.
    TransactionResult result("chest", {std::make_shared<Asset>("W_Bow", 2.5f, "Item"), forced,
                                       std::make_shared<Asset>(told, 1.f, "ItemSpecificAsset")});
    transactions.ReceivePayouts(result).Result();
    std::string items;
    // The expected text relies on storage listing items in the order they were granted, with the
    // axe last.
    for (auto& [id, item] : inventory().GetStorageItems()) {
        if (owned.contains(id)) continue;
        EXPECT_TRUE(id.starts_with(item->BlueprintId + "_"));
        const bool isRolled = item->BlueprintId == "W_Bow"; // its rarity is random
        items += Format("{0} {1} {2} {3} {4};", item->BlueprintId, item->CurrentLevel, item->InitialLevel,
                        isRolled ? "" : EnumText(item->Rarity), item->FromSource);
    }
    EXPECT_EQ(items, "W_Bow 1 7  chest;W_Bow 1 7  chest;W_Bow 1 7  chest;W_Pan 1 3 Epic chest;W_Axe 2 7 Common mail;");
}

// A map of a lower level leads to an easier dungeon with smaller rewards.
TEST_F(PayoutsTest, GrantsMapsOfThePlayersLevel) {
    // Sorted and free to hold equal levels, so the order of the ticket ids doesn't matter.
    std::multiset<int> levels;
    for (int level : {1, 14, 60}) { // the highest map has level 20
        user().PlayerLevel() = level;
        transactions.ReceivePayout(std::make_shared<Asset>("Map_DrownedFair", 1.f, "Ticket"), "dungeon").Result();
    }
    for (auto& [id, map] : inventory().GetExpeditionTickets()) levels.insert(map->CurrentLevel);
    EXPECT_EQ(levels, (std::multiset{1, 14, 20}));
}

TEST_F(PayoutsTest, GrantsExperienceAndBonuses) {
    const std::string hero = user().GetSelectedCharacterId();
    const std::string modifier = "keen"; // 6% at level 1
    // Asks for level 9, while the modifier ends at 5.
    auto ascension = std::make_shared<AscendAsset>(modifier, 9.f, "ascend_bonus_modifier");
    ascension->HeroId = hero;
    // The third asset has the ascension type but is a plain Asset without a hero. It is logged and
    // skipped, and the experience after it must still arrive.
    TransactionResult result("", {ascension, std::make_shared<Asset>(modifier, 1.f, "bonus_modifier"),
                                  std::make_shared<Asset>(modifier, 1.f, "ascend_bonus_modifier"),
                                  std::make_shared<Asset>("", 12.f, "Exp")});
    const int exp = user().GetCurrentExp();
    Log::Capture log;
    transactions.ReceivePayouts(result).Result();
    EXPECT_TRUE(log.Contains("[AscendBonusModifierService] Asset is not AscendAsset"));
    EXPECT_EQ(user().GetCurrentExp(), exp + 12);
    std::vector<int> levels;
    for (auto& bonus : user().GetHeroBonuses(hero)) levels.push_back(bonus.Level);
    EXPECT_EQ(levels, std::vector<int>{5}) << "limited to the highest level";
    EXPECT_EQ(std::ranges::count(user().Data->Modifiers, modifier, &BonusStatRecord::Id), 2);
    // The lines keep the order of the assets: 1 is the plain bonus and 3 the experience.
    const auto lines = transactions.GeneratePayoutDescription(result.Assets);
    EXPECT_NE(lines[1].find("6%"), std::string::npos) << lines[1];
    EXPECT_NE(lines[3].find("12"), std::string::npos) << lines[3];
}

} // namespace Game
