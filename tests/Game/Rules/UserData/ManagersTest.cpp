// Inventory, and progress in the world.
#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/UserData/Player.h"
#include "Game/Rules/UserData/UserCommonManager.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// Writes the signals it hears into one string, in order of arrival, so a test can compare a whole
// sequence as text. It subscribes before Load, so what loading itself sends is heard too, and
// tests that need an exact text call News() once after Load to drop that.
struct ManagersTest : testing::Test, Player {
    ManagersTest() {
        heard += services.Signals().Subscribe<TrackingQuestSignal>([this](const TrackingQuestSignal& deed) {
            news += deed.RequirementType + ":" + deed.RequirementIds.at(0) + " ";
        });
        heard += services.Signals().Subscribe<InventoryManager::ItemChangeStateSignal>(
            [this](auto& change) { news += change.State + " "; });
        heard += services.Signals().Subscribe<InventoryManager::BackpackChangeSignal>(
            [this](auto& change) { news += change.Type + " "; });
    }
    // The clock is shared by the whole process, and a time set by one test would otherwise stay
    // for the next.
    ~ManagersTest() override { Clock::Reset(); }
    // Empties the string as it returns it, so each check covers only what happened since the one
    // before.
    std::string News() { return std::exchange(news, ""); }
    void Store(const std::string& id, const std::string& source, bool force = false) {
        inventory().AddItemToStorage(id, "W_Bow", 1, 1, Rarity::Common, source, force, true);
    }
    // Destroyed before the Player base, so the handlers are gone before the services that call
    // them.
    Subscriptions heard;
    std::string news;
};

} // namespace

TEST_F(ManagersTest, ItemsAreStoredWhileThereIsRoom) {
    Load();
    News();
    // The source decides what is announced: "poi" also counts for quests, "shop" gives a plain
    // ACQUIRE, and an empty source stays silent.
    Store("a", "poi");
    EXPECT_EQ(News(), "ACQUIRE collect_item:W_Bow own_item:W_Bow ");
    Store("b", "shop");
    EXPECT_EQ(News(), "ACQUIRE ");
    Store("c", "");
    EXPECT_EQ(News(), "");
    // A stored id is refused even with force, which only lifts the limit on room.
    EXPECT_THROW(Store("a", "shop", true), Error);
    inventory().ChangeItemEquipState("a", true);
    // Equipping twice is announced once. The failed Store above left no news either.
    inventory().ChangeItemEquipState("a", true);
    EXPECT_EQ(News(), "Added ");
    // Three are stored and one is equipped, which leaves two.
    EXPECT_EQ(inventory().GetAllAvailableItems().size(), 2u);

    while (inventory().CheckCanAddItem()) Store(std::to_string(inventory().Data->Storage.size()), "");
    // Storage is full now. Without force the item is dropped with no error, and with force it is
    // stored beyond the limit. The news below thus holds one ACQUIRE and one REMOVE, as the
    // refused add and the second removal say nothing.
    Store("late", "shop");
    EXPECT_FALSE(inventory().HaveItem("late"));
    Store("late", "shop", true);
    EXPECT_TRUE(inventory().TryRemove("late", "shop"));
    EXPECT_FALSE(inventory().TryRemove("late", "shop"));
    EXPECT_EQ(News(), "ACQUIRE REMOVE ");
}

TEST_F(ManagersTest, AThingWaitsForATableThatKnowsIt) {
    Load();
    Store("bow", "");
    std::shared_ptr<Item> bow = inventory().GetSpecificItem("bow");
    bow->IsEquipped = true;
    // With an id that the tables lack, the item is moved from Storage to UnknownItems instead of
    // being lost.
    bow->BlueprintId = "W_Gone";
    inventory().OnDataInitialized();
    EXPECT_FALSE(inventory().HaveItem("bow"));
    *inventory().Data = ReadJson<UserInventory>(JsonText(*inventory().Data));
    // Reading the JSON back made new objects, so the item has to be reached through Data; the
    // pointer "bow" still holds the old one.
    inventory().Data->UnknownItems.at("bow")->BlueprintId = "W_Bow";
    inventory().OnDataInitialized();
    EXPECT_TRUE(inventory().HaveItem("bow"));
    // It comes back as a free item, though it was equipped before it went.
    EXPECT_FALSE(inventory().GetSpecificItem("bow")->IsEquipped);
}

TEST_F(ManagersTest, CollectionsGrantWhatTheirSizeHasReached) {
    Load();
    std::vector<int> levels;
    heard += services.Signals().Subscribe<CollectionTriggerInventoryAbilitySignal>([&](auto& granted) {
        // An empty grant is noted as 0. Otherwise the level of the first ability found is taken.
        levels.push_back(granted.BonusAbilityIds.empty() ? 0 : granted.BonusAbilityIds.begin()->second.begin()->second);
    });
    inventory().SetUnlockCollections(true);
    const HomeCollectionBlueprint& rows = services.Resolve<HomeCollectionBlueprint>();
    auto kinds = services.Resolve<AssetService>().GetAllItemRecords();
    // The test takes the first row as the highest step, so there must be more kinds of item than
    // it asks for.
    const int largest = rows.begin()->second.OwnerItem;
    ASSERT_GT(kinds.size(), static_cast<size_t>(largest));
    // One item of each kind, with the kind as its id. They are forced in because they may not fit.
    for (auto* kind : kinds) inventory().AddItemToStorage(kind->Id, kind->Id, 1, 1, Rarity::Common, "", true, false);
    ASSERT_FALSE(levels.empty());
    EXPECT_TRUE(std::ranges::is_sorted(levels)) << "a larger collection never grants less";
    EXPECT_EQ(levels.back(), rows.begin()->second.BonusIds.begin()->second);
    // Passing false withdraws the grant, which arrives as a signal with no abilities.
    inventory().CheckCurrentCollectionLevel(false);
    EXPECT_EQ(levels.back(), 0);
}

TEST_F(ManagersTest, TicketsAreShownInGroups) {
    Load();
    // "a" and "b" share map and level and form one group, "c" differs in level, and the ticket
    // without an id is not kept. So there are two groups but three tickets to remove.
    for (auto [id, level] : {std::pair("a", 1), {"b", 1}, {"c", 2}, {"", 1}}) {
        Ticket ticket;
        ticket.Id = id, ticket.BlueprintId = "map", ticket.CurrentLevel = level;
        inventory().AddExpeditionTicket(std::make_shared<Ticket>(ticket));
    }
    auto groups = inventory().GetTicketGroupCounts();
    ASSERT_EQ(groups.size(), 2u);
    EXPECT_EQ(groups[0].Count, 2);
    EXPECT_EQ(groups[1].Count, 1);
    EXPECT_EQ(inventory().RemoveAllExpeditionTickets(), 3);
}

TEST_F(ManagersTest, TheWorldOpensZoneByZone) {
    Load();
    auto& world = services.Resolve<UserCommonManager>();
    EXPECT_TRUE(world.IsZoneUnlock("1", "1"));
    EXPECT_NE(News().find("unlock_zone:1_1"), std::string::npos);
    EXPECT_FALSE(world.CheckRegionUnlock("3"));
    // The zone comes first and the region second, while the news puts the region first: "3_9".
    // Opening a zone opens its region as well.
    world.UnlockZone("9", "3");
    EXPECT_TRUE(world.CheckRegionUnlock("3"));
    EXPECT_EQ(News(), "unlock_zone:3_9 ");
    int cleaned = 0;
    heard += services.Signals().Subscribe<CleanupRegionSceneHolderSignal>([&] { ++cleaned; });
    // Three changes, one of them to no region at all, ask for a single clean-up.
    world.SetCurrentRegionId("2");
    world.SetCurrentRegionId("");
    world.SetCurrentRegionId("1");
    EXPECT_EQ(cleaned, 1);

    Clock::Set({2026, 5, 1, 8, 0, 0, DateKind::Utc});
    // A spawner that was never used is ready at once. After use, 59 is too early and exactly 60 is
    // enough.
    EXPECT_TRUE(world.CheckSpawnerAvailable("camp", 60));
    world.UpdateSpawnerTime("camp", Clock::UtcNow().Ticks);
    Clock::Advance(59);
    EXPECT_FALSE(world.CheckSpawnerAvailable("camp", 60));
    Clock::Advance(1);
    EXPECT_TRUE(world.CheckSpawnerAvailable("camp", 60));

    for (auto name : {"Wolf", "Wolf", "Bat"}) world.AddKillCount(name);
    EXPECT_EQ(world.GetTotalKillEnemyWithName("Wolf"), 2);
    EXPECT_EQ(world.GetTotalKillEnemyWithName("Owl"), 0);
    // An empty name asks for the sum over all names: two wolves and a bat make 3.
    EXPECT_EQ(world.GetTotalKillEnemyWithName(""), 3);
}

} // namespace Game
