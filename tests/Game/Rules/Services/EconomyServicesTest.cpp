// Payment and payout services for items, heroes and the town, through the transaction manager.
#include "Foundation/ToolsCollection/Economy.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Services/StarUpgrade.h"

#include <set>

namespace Game {
namespace {

struct Bag : IItemStorage {
    std::vector<StoredItem> GetStoredItems() const override { return Items; }
    bool HaveItem(const std::string& itemId) const override { return Names().find(itemId) != std::string::npos; }
    void RemoveItemFromStorage(const std::string& itemId, const std::string& location) override {
        std::erase_if(Items, [&](auto& item) { return item.Id == itemId; });
        Location = location;
    }
    void AddItemToStorage(const NewItem& item) override { Added.push_back(item); }
    void SetUnlockCollections(bool isUnlocked) override { HasCollections = isUnlocked; }
    // Lists the ids in the order of the bag, each followed by a space, so one comparison shows
    // what was taken and what is left.
    std::string Names() const {
        std::string names;
        for (auto& item : Items) names += item.Id + " ";
        return names;
    }
    std::vector<StoredItem> Items;
    std::vector<NewItem> Added;
    std::string Location;
    bool HasCollections = false;
};

struct Heroes : IHeroProgress {
    int PlayerLevel() const override { return 7; }
    // A level below 1 means that none was configured, and the player's level of 7 takes its place.
    int ResolveRewardInitialLevel(int configured) const override { return configured < 1 ? 7 : configured; }
    void ReceiveExp(int amount) override { Exp += amount; }
    // The prefix "selected" sets a bonus for the current hero apart from one for a named hero,
    // which is recorded with its level as well.
    void AppendBonusStat(const BonusStatRecord& bonus) override { Bonuses.push_back("selected " + bonus.Id); }
    void CheckApplyHeroBonuses(const std::string& heroId, const BonusStatRecord& bonus) override {
        Bonuses.push_back(heroId + " " + bonus.Id + " " + std::to_string(bonus.Level));
    }
    int Exp = 0;
    std::vector<std::string> Bonuses;
};

struct Town : ITownEconomy {
    // Hands out pointers to the town's own mines, so changes made by a service show up here. Other
    // types have no generators.
    std::vector<GeneratorRates*> GetAllResourceGenerator(const std::string& type) override {
        if (type == "Mining") return {&Mines[0], &Mines[1]};
        return {};
    }
    void UnlockResourceGenerator(const std::string&) override {}
    void ReducePeriod(float) override {}
    void IncreaseScrap(float) override {}
    int GetItemSalvageCap() const override { return 3; }
    void IncreaseItemSalvageCap(int) override {}
    void DequeueItemSalvageQueue(const std::string&) override {}
    int GetMaxWorkerCount(const std::string&) const override { return WorkerCap; }
    // Also called with negative amounts: a payment of 2 lowers the cap from 4 to 2.
    void IncreaseWorkerCap(const std::string&, int amount) override { WorkerCap += amount; }
    void RemoveWorkerWhenDestroyBuilding(const std::string&, int count) override { Released += count; }
    void AddRandomWorker() override {}
    void CompleteMinerAndStartCooldown(const std::string& id, int amount, const std::string& miner) override {
        Mined = Format("{0} {1} {2}", id, amount, miner);
    }
    int GetMaxLevelOfBuilding(const std::string& id) const override { return id == "Armory" ? 2 : 0; }
    // The second number is IncreaseOutputRate. The mines differ in it on purpose, so that one runs
    // out before the other.
    GeneratorRates Mines[2] = {{1, 1}, {2, 0.5f}};
    int WorkerCap = 4, Released = 0;
    std::string Mined;
};

struct Toasts : IPaymentToasts {
    void TellMissing(const CostRecord& cost) override { Shown.push_back("no " + cost.CostAssetId); }
    void ShowText(const std::string& key, const std::string& argument) override {
        Shown.push_back(key + " " + argument);
    }
    std::vector<std::string> Shown;
};

struct NoTablesUsed : IOneTimeDropTracker {
    bool IsDropTableUsed(const std::string&) const override { return false; }
    void MarkDropTableUsed(const std::string&) override {}
};

struct GameEconomy : Economy {
    GameEconomy() {
        // The modifier is known up to level 5, where it is 0.1.
        modifiers.DeserializeFromCsv("Id,StatName,IsMultiply,Level1,Level5\nstrength,Damage,TRUE,0.02,0.1\n");
        stats.DeserializeFromCsv("Id,ShortName\nDamage,dmg\n");
        // Rare is the only rarity with a weight, so an item without a rarity of its own always
        // becomes Rare.
        tables.DeserializeFromCsv("Id,Option,Rare\nBasePlayerLevelDrop,1,1\nLuckModifier,1,0\nLevelGapModifier,1,0\n");
        container.Bind<IItemStorage>().FromInstance(bag);
        container.Bind<IHeroProgress>().FromInstance(heroes);
        container.Bind<ITownEconomy>().FromInstance(town);
        container.Bind<IPaymentToasts>().FromInstance(toasts);
        container.Bind<IOneTimeDropTracker>().To<NoTablesUsed>();
        container.Bind<ItemModifierBlueprint>().FromInstance(modifiers);
        container.Bind<StatBlueprint>().FromInstance(stats);
        container.Bind<ItemDropRateTableBlueprint>().FromInstance(tables);
        container.Bind<LootPoolTablesBlueprint>();
        container.Bind<MiscParam>();
        InstallRandomRewards(container);
        InstallItemEconomy(container);
        InstallHeroEconomy(container);
        InstallTownEconomy(container);
        container.Bind<PayServices>();
        // The part of the id before the underscore is the blueprint, and day sets the age. The
        // items are added out of order of age, so taking the first of the bag is not the same as
        // taking the oldest.
        auto item = [&](std::string id, int star, std::string trait, int day, bool busy = false) {
            bag.Items.push_back({id, id.substr(0, id.find('_')), star, trait, DateTime(2026, 1, day), busy});
        };
        item("sword_1", 1, "Fire", 9);
        item("sword_2", 3, "Fire", 5, true);
        item("sword_3", 3, "Fire", 4);
        item("axe_1", 3, "Fire", 3);
        item("axe_2", 3, "Ice", 2);
        item("sword_4", 3, "Fire", 1);
    }
    ItemModifierBlueprint modifiers;
    StatBlueprint stats;
    ItemDropRateTableBlueprint tables;
    Bag bag;
    Heroes heroes;
    Town town;
    Toasts toasts;
};

TEST_F(GameEconomy, PaysWithTheOldestFreeItems) {
    auto& transactions = Start();
    EXPECT_FALSE(transactions.VerifyCost({"sword", 4, "Item"})); // one is equipped
    // A fraction is cut off, so 2.9 takes two swords. The oldest free ones go: sword_4 of day 1
    // and sword_3 of day 4. sword_2 is busy and stays.
    transactions.MakePayments({{"sword", 2.9f, "Item"}}, "craft").Result();
    EXPECT_EQ(bag.Names(), "sword_1 sword_2 axe_1 axe_2 ");
    // Salvage names one particular item by its full id, not a blueprint.
    transactions.MakePayments({{"axe_2", 1, "item_salvage"}}, "salvage").Result();
    EXPECT_EQ(bag.Names(), "sword_1 sword_2 axe_1 ");
}

TEST_F(GameEconomy, UpgradesStarsWithItemsOfTheSameTrait) {
    auto& transactions = Start();
    auto& requirements = container.Resolve<RequirementService>();
    // The id holds the item to upgrade and the stars its material must have. For sword_1 and 3
    // stars that is sword_3, sword_4 and axe_1: sword_2 is busy and axe_2 is Ice. In the second
    // row only axe_1 of the chosen ones fits, and naming it twice counts once; the eligible number
    // ignores the choice. Ids that are broken or name no item offer nothing.
    struct {
        std::string id;
        int payable, eligible;
    } cases[] = {
        {StarUpgradeCost::BuildCostAssetId("sword_1", 3), 3, 3},
        {StarUpgradeCost::BuildCostAssetId("sword_1", 3, {"axe_1", "", "axe_2", "axe_1"}), 1, 3},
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
        // A cost of zero can be paid even with a broken id.
        EXPECT_TRUE(can(0)) << c.id;
        EXPECT_TRUE(can(static_cast<float>(c.payable))) << c.id;
        EXPECT_FALSE(can(c.payable + 1.f)) << c.id;
        // Half an item is refused here, not rounded down.
        EXPECT_FALSE(can(0.5f)) << c.id;
        EXPECT_EQ(requirements.GenerateRequirementInfo({c.id, 1, StarUpgradeCost::Type})->CurrentValue, c.eligible);
    }
    // Chosen items go first: sword_3 is taken although axe_1 is older. The second payment names
    // none and takes the oldest, sword_4.
    transactions.MakePayments({{"sword_1|3>sword_3,axe_1", 1, StarUpgradeCost::Type}}, "").Result();
    transactions.MakePayments({{"sword_1|3", 1, StarUpgradeCost::Type}}, "").Result();
    EXPECT_EQ(bag.Names(), "sword_1 sword_2 axe_1 axe_2 ");
    EXPECT_EQ(bag.Location, "upgrade_item_star");
}

TEST_F(GameEconomy, GrantsItems) {
    auto& transactions = Start();
    // Carries its own rarity and starting level, and these must survive where a plain asset gets
    // rolled and default ones.
    auto forced = std::make_shared<ItemAsset>("crown", 1.f, "Item");
    forced->Rarity = Rarity::Epic;
    forced->InitialLevel = 3;
    forced->ForceAddToInventory = true;
    // The item is described by JSON. Its own source "mail" wins over the "chest" of the
    // transaction, and the missing starting level becomes 7.
    std::string told = R"({"BlueprintId":"ring","CurrentLevel":2,"FromSource":"mail"})";
    TransactionResult result("chest", {std::make_shared<Asset>("bone", 2.5f, "Item"), forced,
                                       std::make_shared<Asset>(told, 1.f, "ItemSpecificAsset")});
    transactions.ReceivePayouts(result).Result();
    std::set<std::string> ids;
    std::string items;
    for (auto& item : bag.Added) {
        ids.insert(item.Id);
        EXPECT_TRUE(item.Id.starts_with(item.BlueprintId + "_"));
        items += Format("{0} {1} {2} {3} {4} {5};", item.BlueprintId, item.CurrentLevel, item.InitialLevel,
                        EnumText(item.Rarity), item.Source, item.ForceAdd);
    }
    // 2.5 bones become three separate items, and with crown and ring that makes five different
    // ids.
    EXPECT_EQ(ids.size(), 5u);
    EXPECT_EQ(items, "bone 1 7 Rare chest True;bone 1 7 Rare chest True;bone 1 7 Rare chest True;"
                     "crown 1 3 Epic chest True;ring 2 7 Common mail True;");
}

TEST_F(GameEconomy, ChangesTheTownAndTheHeroes) {
    auto& transactions = Start();
    // The cap falls from 4 to 2 and two workers are released. The output payment is taken from
    // each mine, so the second goes from 0.5 to 0.
    transactions.MakePayments({{"Mining", 2, "worker_cap"}, {"Mining", 0.5f, "generate_resource_increase_output"}}, "")
        .Result();
    EXPECT_EQ(town.WorkerCap, 2);
    EXPECT_EQ(town.Released, 2);
    EXPECT_EQ(town.Mines[1].IncreaseOutputRate, 0);
    // The first mine still has 0.5 left, but each one has to cover the cost. Where there are no
    // generators, even a cost of 0 is refused.
    EXPECT_FALSE(transactions.VerifyCost({"Mining", 0.1f, "generate_resource_increase_output"}));
    EXPECT_FALSE(transactions.VerifyCost({"Bakery", 0, "generate_resource_increase_output"}));

    auto miner = std::make_shared<PoiRewardAsset>("iron_ore", 5.5f, "Miner");
    miner->PoiId = "mine_3";
    // Level 9 is beyond the table and is held at 5, which gives the 10% in the description.
    auto ascension = std::make_shared<AscendAsset>("strength", 9.f, "ascend_bonus_modifier");
    ascension->HeroId = "Arthur";
    TransactionResult result("", {miner, ascension, std::make_shared<Asset>("strength", 1.f, "bonus_modifier"),
                                  std::make_shared<Asset>("strength", 1.f, "ascend_bonus_modifier"),
                                  std::make_shared<Asset>("", 12.f, "Exp")});
    Log::Capture log;
    transactions.ReceivePayouts(result).Result();
    EXPECT_TRUE(log.Contains("[AscendBonusModifierService] Asset is not AscendAsset"));
    // The amount 5.5 is passed on as the whole number 5.
    EXPECT_EQ(town.Mined, "iron_ore 5 mine_3");
    EXPECT_EQ(heroes.Exp, 12);
    EXPECT_EQ(heroes.Bonuses, (std::vector<std::string>{"Arthur strength 5", "selected strength"}));
    auto lines = transactions.GeneratePayoutDescription(result.Assets);
    // There is one line per asset in the same order; the miner's is empty, so the others keep
    // their index.
    EXPECT_EQ(lines[0], "");
    EXPECT_TRUE(lines[1].find("10%") != std::string::npos) << lines[1];
    EXPECT_TRUE(lines[4].find("12") != std::string::npos) << lines[4];
    EXPECT_TRUE(container.Resolve<RequirementService>().ValidateRequirement({"Armory", 2, "building_level"}));
}

TEST_F(GameEconomy, TellsThePlayerWhyAPaymentFailed) {
    // Has to be added before Start. Throwing and silent purses cause the failures that the
    // ordinary ones cannot.
    auto torn = AddPurse("torn");
    torn->Mood = Purse::Throws;
    Start();
    auto& pay = container.Resolve<PayServices>();
    Log::Capture log;
    // Each kind of failure is told in its own way and still thrown to the caller: too little gem
    // names the asset, a type without a service names the type, and other errors get a general
    // text.
    EXPECT_THROW(pay.MakePayments({{"gem", 99, "Currency"}}, "shop").Result(), InsufficientAssetException);
    EXPECT_THROW(pay.MakePayments({{"gem", 1, "Gems"}}, "shop").Result(), PaymentServiceException);
    EXPECT_THROW(pay.MakePayments({{"", 1, "torn"}}, "shop").Result(), Error);
    torn->Mood = Purse::NeverAnswers;
    auto paying = pay.MakePayments({{"", 1, "torn"}}, "shop");
    // A cancelled payment reaches the caller as well but shows no message, as the list below has
    // no entry for it.
    torn->Answer.Cancel();
    EXPECT_THROW(paying.Result(), Cancelled);
    // Only what cannot be afforded is told: the gold is there, 50 keys are not.
    pay.TellMissing({{"gold", 1, "Currency"}, {"key", 50, "Currency"}});
    EXPECT_EQ(toasts.Shown, (std::vector<std::string>{"no gem", "toast_mes_payment_error Gems",
                                                      "toast_mes_transaction_failed ", "no key"}));

    // Only requirements that are costs get paid: 30 of 100 gold. The building level takes nothing
    // and does not stop the payment, although the Armory has only level 2.
    std::vector<RequirementsRecord> needs{{"gold", 30, "Currency"}, {"Armory", 9, "building_level"}};
    PayServices::PayOnRequirement(needs, container.Resolve<TransactionManager>(), "building").Result();
    EXPECT_EQ(Gold(), 70);
}

} // namespace
} // namespace Game
