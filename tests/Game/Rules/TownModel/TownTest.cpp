// Building, production and salvage with the game's tables and a controlled clock.
#include "Engine/Data/JsonObjects.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/TownModel/MinerManager.h"
#include "Game/Rules/TownModel/ResourceGeneratorManager.h"
#include "Game/Rules/TownModel/Signals.h"
#include "Game/Rules/TownModel/TownModel.h"
#include "Game/Rules/UserData/Player.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// The fixture is itself a Player and so brings the services, the inventory and Load. The clock is
// set before anything is loaded so that all times start from a known moment, and the town model is
// installed before Load so that its data is there to be filled.
struct TownTest : testing::Test, Player {
    TownTest() {
        Clock::Set({2026, 5, 1, 8, 0, 0, DateKind::Utc});
        InstallTownModel(services);
        services.DeclareSignal<SetMinerCoolDownSignal>();
        Load();
        town().AddTown("1", true);
        wallet().Add("gold", 100000);
    }
    // The clock is shared by the whole program, so a later test would otherwise inherit the time
    // set here.
    ~TownTest() override { Clock::Reset(); }

    TownManager& town() { return services.Resolve<TownManager>(); }
    ResourceGeneratorManager& production() { return services.Resolve<ResourceGeneratorManager>(); }
    WorkerManager& workers() { return services.Resolve<WorkerManager>(); }
    WalletManager& wallet() { return services.Resolve<WalletManager>(); }
    int Has(const char* id) { return wallet().Get(id)->Get(); }
    // Gives a reference to the live data, so tests can change rates in place. The id must be
    // known, as the result is dereferenced unchecked.
    ResourceCrafterData& Crafter(const std::string& id) { return *production().GetResourceCrafterData(id); }
    // Refreshes first, because elapsed time only becomes a payout when production is brought up to
    // date. It looks at the first payout alone, gives 0 if there is none, and claims nothing.
    int Waiting(const std::string& id) {
        production().RefreshAll();
        const auto payouts = production().GetResourceCrafterPayout(id);
        return payouts.empty() ? 0 : payouts.front().PayoutAmount;
    }
    // Starts and finishes a building without moving the clock, so raising one costs its price but
    // no time. Buildings that need the town centre can only be raised after it.
    void Raise(int plot, const std::string& building, int level = 1) {
        town().StartBuildBuilding("1", plot, building, level).Result();
        EXPECT_TRUE(town().FinishBuildBuilding("1", plot));
    }
};

} // namespace

TEST_F(TownTest, AHouseIsPaidOnceAndWorksOnce) {
    const int before = Has("gold");
    town().StartBuildBuilding("1", 1, "Mining_Building", 1).Result(); // requires the town centre
    EXPECT_EQ(town().GetBuildingSlotFromTown("1", 1)->SlotState, SlotState::OpenSlot);
    town().StartBuildBuilding("1", 0, "Town_Center", 1).Result();
    // The repeated start must be ignored while the first is running: the gold falls by 50 once,
    // not by 100.
    town().StartBuildBuilding("1", 0, "Town_Center", 1).Result();
    EXPECT_EQ(Has("gold"), before - 50);
    EXPECT_TRUE(town().FinishBuildBuilding("1", 0));
    // Finishing twice must not raise the level twice, so the second call reports false.
    EXPECT_FALSE(town().FinishBuildBuilding("1", 0));
    EXPECT_EQ(workers().GetMaxWorkerCount(ResourceBuildingType::Mining), 1);
    EXPECT_EQ(town().GetTownCenterLevel(), 1);

    town().StartBuildBuilding("1", 1, "Mining_Building", 1).Result();
    // The remaining time at the moment of the start serves as the upper bound after the clock has
    // changed.
    const int64_t takes = town().GetBuildingSlotFromTown("1", 1)->buildFinishTime - Clock::UtcNow().Ticks;
    // Without a correction, seven hours would be added to the wait. The finish time has to move
    // back with the clock, with ten million ticks of tolerance.
    Clock::Set(Clock::UtcNow() - TimeSpan::Hours(7));
    EXPECT_LE(town().GetBuildingSlotFromTown("1", 1)->buildFinishTime - Clock::UtcNow().Ticks, takes + 10'000'000);
    // Cancelling returns the full price, so only the 50 gold for the town centre are still gone.
    town().CancelBuildBuilding("1", 1).Result();
    EXPECT_EQ(Has("gold"), before - 50);
}

// Inputs are whole numbers: a tenth less of what is already small may be no less at all.
TEST_F(TownTest, EachLevelOfTheSmelterIsWorthItsPrice) {
    for (const char* id : {"stone", "iron_ore"}) wallet().Add(id, 1000);
    // The town centre is brought to level 3 first so that it does not hold back the smelter's
    // levels.
    for (int level = 1; level <= 3; ++level) Raise(0, "Town_Center", level);
    // This reference stays in use while the building is raised, so each round sees the rates of
    // the new level.
    const ResourceCrafterData& kits = Crafter("item_upgrade_mat");
    float before = 0; // kits for each piece of material
    for (int level = 1; level <= 3; ++level) {
        Raise(1, "Smelting_Building", level);
        int materials = 0;
        for (const CostRecord& input : kits.StaticData->Input)
            materials += ResourceGenerateService::GetInputAmount(ToInt(input.CostAmount), kits);
        // Compares the yield per piece of material. With 10 pieces, for example, an output rate of
        // 0.1 gives 0.11 and a rate of 0.2 gives 0.12. If rounding leaves the inputs unchanged,
        // the output rate alone has to make the level better.
        const float now = (1 + kits.IncreaseOutputRate) / static_cast<float>(materials);
        EXPECT_GT(now, before) << "level " << level;
        before = now;
    }
}

TEST_F(TownTest, TheMineGoesOnWhileNobodyLooks) {
    Raise(0, "Town_Center");
    workers().AddRandomWorker();
    ResourceCrafterData& stone = Crafter("stone");
    const std::string who = workers().GetInactiveWorkers().front()->Id;
    production().AssignWorkerToTask(who, "stone", ResourceBuildingType::Mining);
    // Set after the assignment, so that the random worker's skill cannot alter the exact amounts
    // expected below.
    stone.IncreaseOutputRate = stone.DecreaseInputRate = 0; // whatever the worker's skill is
    stone.SpeedRate = 1;
    stone.IsAutoCrafting = true;
    // Starts the first cycle and pays for it, so the gold read next already lacks that payment.
    production().RefreshAll();
    const int gold = Has("gold");
    float told = 0;
    // Adds up the first cost of each signal. The returned subscription is held in a variable for
    // as long as the test needs to listen.
    auto following = services.Signals().Subscribe<WorkersPaidSignal>(
        [&](const WorkersPaidSignal& work) { told += work.Costs.at(0).CostAmount; });
    int counted = 0;
    auto counting = services.Signals().Subscribe<TrackingQuestSignal>([&](const TrackingQuestSignal& deed) {
        if (deed.RequirementType == "produce_resource") counted += deed.RequirementValue;
    });
    // Eight hours are 28800 seconds, or 960 cycles of 30 seconds. Each yields 2 stone and costs 1
    // gold, which gives 1920 and 960.
    Clock::Advance(8 * 3600);
    production().RefreshAll();
    EXPECT_EQ(counted, 1920) << "quests count the night's work";
    EXPECT_EQ(told, 960) << "he hears where his gold has gone";
    // 960 cycles of half a minute; the inputs of the next one are paid.
    EXPECT_EQ(Has("stone"), 1920);
    // The first cycle was paid before the gold was read. The other 959 and the one now running
    // make up the 960.
    EXPECT_EQ(Has("gold"), gold - 960);
    // A second refresh at the same moment must find no time left to count.
    production().RefreshAll();
    EXPECT_EQ(Has("stone"), 1920);
}

// Automatic production that lacks material goes on when some is claimed, and not only when its building is visited.
TEST_F(TownTest, TakenOreGoesToWorkersWhoWaitForIt) {
    Raise(0, "Town_Center");
    workers().AddRandomWorker();
    production().AssignWorkerToTask(workers().GetInactiveWorkers().front()->Id, "iron_ore",
                                    ResourceBuildingType::Mining);
    ResourceCrafterData& iron = Crafter("iron_ore");
    iron.IsAutoCrafting = true;
    // Ten cycles of stone give the 20 pieces that the iron worker lacks.
    production().CreateNewCraftRequest(10, "stone", ResourceBuildingType::Mining);
    Clock::Advance(3600);
    // This also refreshes production, yet the iron worker stays idle: stone that waits as a payout
    // is not in the wallet and cannot be used as input.
    EXPECT_EQ(Waiting("stone"), 20);
    EXPECT_EQ(iron.CraftState.Get(), CraftState::Idle);
    // Claiming alone has to wake the idle worker, since nothing is refreshed before the state is
    // checked.
    production().ClaimAll(ResourceBuildingType::Mining, nullptr);
    EXPECT_EQ(iron.CraftState.Get(), CraftState::Crafting);
}

TEST_F(TownTest, AJobGivesWhatItWasPaidForWhateverTheClockSays) {
    production().CreateNewCraftRequest(10, "stone", ResourceBuildingType::Mining);
    // The second request queues behind the first: 10 cycles of 30 seconds take 300 seconds, and
    // these 5 another 150.
    production().CreateNewCraftRequest(5, "stone", ResourceBuildingType::Mining);
    Clock::Advance(299);
    EXPECT_EQ(Waiting("stone"), 0);
    // The clock jumps back a year, one second before the first job would end. The job must neither
    // finish now nor wait a year.
    Clock::Advance(-365 * 86400);
    EXPECT_EQ(Waiting("stone"), 0);
    Clock::Advance(300);
    // Exactly 20 shows that the first job began anew after the jump. Had the 299 seconds counted,
    // it would have ended after one second and the second job 150 seconds later, giving 30 by now.
    EXPECT_EQ(Waiting("stone"), 20);
    Clock::Advance(2 * 365 * 86400);
    // Two years bring no more than the 15 paid cycles, at 2 stone each.
    EXPECT_EQ(Waiting("stone"), 30);
    int claimed = 0;
    auto following = services.Signals().Subscribe<TrackingQuestSignal>([&](const TrackingQuestSignal& deed) {
        if (deed.RequirementType == "claim_item_shard") claimed += deed.RequirementValue;
    });
    production().ClaimResourceCrafterPayout("stone", nullptr);
    EXPECT_EQ(Has("stone"), 30);
    // The amounts of the signals are added up, so the total must match what was claimed.
    EXPECT_EQ(claimed, 30) << "quests ask for it";
    EXPECT_EQ(Waiting("stone"), 0);
}

TEST_F(TownTest, OldThingsGoOneAfterTheOther) {
    wallet().Add("stone", 100);
    Raise(0, "Town_Center");
    Raise(3, "Salvage_Building");
    EXPECT_EQ(production().GetItemSalvageCap(), 2);
    for (const char* id : {"a", "b"}) {
        inventory().AddItemToStorage(id, "W_Bow", 1, 1, Rarity::Common, "", true, false);
        const auto item = inventory().GetSpecificItem(id);
        item->IsSalvaging = true;
        production().AppendItemSequenceResourceGenerator(item);
    }
    // Both items are alike and are salvaged in turn, so each takes half of this total.
    const double both = production().GetItemSalvageTotalTimeLeft(Clock::UtcNow());
    // One second past the first half: "a" is finished and "b" has been worked on for one second,
    // which leaves half the total less 1.
    Clock::Advance(both / 2 + 1);
    production().RefreshAll();
    EXPECT_FALSE(inventory().HaveItem("a"));
    EXPECT_TRUE(inventory().HaveItem("b"));
    EXPECT_NEAR(production().GetItemSalvageTotalTimeLeft(Clock::UtcNow()), both / 2 - 1, 0.01);
    Clock::Advance(both);
    production().RefreshAll();
    EXPECT_FALSE(inventory().HaveItem("b"));
    EXPECT_TRUE(production().GetItemSalvaging().empty());
    // The queue is empty, but what the items yielded still waits to be claimed.
    EXPECT_FALSE(production().GetPayouts(ResourceBuildingType::Salvage).empty());
}

// Salvage without a duration must be finished explicitly.
TEST_F(TownTest, SalvageThatTakesNoTimeWaits) {
    // A reduction by 1 takes away the whole duration.
    production().ReducePeriod(1);
    inventory().AddItemToStorage("a", "W_Bow", 1, 1, Rarity::Common, "", true, false);
    production().AppendItemSequenceResourceGenerator(inventory().GetSpecificItem("a"));
    // A refresh must not complete the item although no time is left; it stays in the queue until
    // its time is reduced by hand.
    production().RefreshAll();
    EXPECT_EQ(production().GetItemSalvaging().size(), 1u);
    EXPECT_TRUE(production().ReduceActiveItemSalvageTime(1));
    EXPECT_FALSE(production().GetPayouts(ResourceBuildingType::Salvage).empty());
}

// Reading the cooldown must not restart it.
TEST_F(TownTest, OreGrowsThoughTheClockWasSetBack) {
    Raise(0, "Town_Center");
    auto& ore = services.Resolve<MinerManager>();
    ore.StartMinerCooldown("stone", "Quarry", true, false);
    Clock::Advance(-3 * 86400);
    // The first reading after the clock went back may correct the start, so this value is the one
    // to compare with.
    const DateTime start = ore.GetStartCooldownTime("stone", "Quarry");
    Clock::Advance(300);
    // If each reading took the present as the new start, this one would be 300 seconds later and
    // the cooldown would not come to an end.
    EXPECT_EQ(ore.GetStartCooldownTime("stone", "Quarry").Ticks, start.Ticks);
}

TEST_F(TownTest, RatesAndCapsArePricesAndRewards) {
    Raise(0, "Town_Center");
    auto& transactions = services.Resolve<TransactionManager>();
    const auto rates = production().GetAllResourceGenerator(ResourceBuildingType::Mining);
    ASSERT_GT(rates.size(), 1u);
    for (GeneratorRates* rate : rates) rate->IncreaseOutputRate = 0.5f;
    // The first generator differs from the others, to show that a reward is added to each rate and
    // does not replace it.
    rates[0]->IncreaseOutputRate = 2;
    auto miner = std::make_shared<PoiRewardAsset>("iron_ore", 5.5f, "Miner");
    // Names the place whose miner gave the ore, so that receiving the payout also marks that miner
    // as depleted.
    miner->PoiId = "mine_3";
    TransactionResult result("", {std::make_shared<Asset>("Mining", 2.f, "worker_cap"),
                                  std::make_shared<Asset>("Mining", 1.f, "generate_resource_increase_output"), miner});
    transactions.ReceivePayouts(result).Result();
    // The town centre allows one worker and the reward adds 2. In the same way the rates go from 2
    // to 3 and from 0.5 to 1.5, while 5.5 ore are credited as 5.
    EXPECT_EQ(workers().GetMaxWorkerCount(ResourceBuildingType::Mining), 3);
    EXPECT_EQ(rates[0]->IncreaseOutputRate, 3);
    EXPECT_EQ(rates[1]->IncreaseOutputRate, 1.5f);
    EXPECT_EQ(Has("iron_ore"), 5);
    EXPECT_TRUE(services.Resolve<MinerManager>().HasDepletedMiner("iron_ore", "mine_3"));

    for (int i = 0; i < 3; ++i) workers().AddRandomWorker();
    production().AutoAssignWorkerToTask(ResourceBuildingType::Mining);
    EXPECT_EQ(workers().GetTotalActiveWorkersCount(ResourceBuildingType::Mining), 3);
    // A payment takes from the cap and from each generator's rate. As the cap falls from 3 to 1,
    // two of the three active workers must leave their tasks.
    transactions.MakePayments({{"Mining", 2, "worker_cap"}, {"Mining", 1.5f, "generate_resource_increase_output"}}, "")
        .Result();
    EXPECT_EQ(workers().GetMaxWorkerCount(ResourceBuildingType::Mining), 1);
    EXPECT_EQ(workers().GetTotalActiveWorkersCount(ResourceBuildingType::Mining), 1);
    EXPECT_EQ(rates[1]->IncreaseOutputRate, 0);
    // The first mining generator still has a rate of 1.5, but the others are at 0. A cost is
    // accepted only if each generator can bear it.
    for (const char* type : {"Mining", "Bakery"}) // a generator without that rate, no generator
        EXPECT_FALSE(transactions.VerifyCost({type, 0.1f, "generate_resource_increase_output"}));
    // Even a cost of 0 needs a generator to pay it; an empty list must not pass as one where all
    // can pay.
    EXPECT_FALSE(transactions.VerifyCost({"Bakery", 0, "generate_resource_increase_output"}));
}

TEST_F(TownTest, AllOfItIsSaved) {
    wallet().Add("stone", 100);
    Raise(0, "Town_Center");
    production().CreateNewCraftRequest(10, "stone", ResourceBuildingType::Mining);
    services.Resolve<MinerManager>().CompleteMinerAndStartCooldown("iron_ore", 3, "Quarry_Iron");
    const std::string saved = JsonText(*town().Data);
    // The text must carry the type name, because the reader needs it to tell which kind of
    // building to create.
    EXPECT_NE(saved.find(R"("$type":"WayfarWorld.BaseBuilding.Model.ExcavationHubBuilding, Game.Scripts")"),
              std::string::npos);
    *town().Data = ReadJson<UserTown>(saved, {});
    // Has to follow the replacement of the data, as after loading a save, so that the managers
    // work with what was read back.
    town().OnDataInitialized();
    Clock::Advance(300);
    // The job was half a save away from its end: its start and its 10 cycles must both have
    // survived for the 20 stone to be ready after 300 seconds.
    EXPECT_EQ(Waiting("stone"), 20);
    EXPECT_EQ(town().GetTownCenterLevel(), 1);
    EXPECT_TRUE(services.Resolve<MinerManager>().HasDepletedMiner("iron_ore", "Quarry_Iron"));
}

} // namespace Game
