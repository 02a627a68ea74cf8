// Expeditions: choice of map ticket and modifiers, modified enemies, and the fence before they are unlocked.

#include "Game/Play/Expedition/ExpeditionScreen.h"

#include "Engine/UI/Testing.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/POIModule/PoiViews.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

using namespace Engine::Testing;

// Open and Tap let frames pass after they act, so the checks that follow read a screen that has
// had time to build or change.
struct ExpeditionTest : SeenWorldsTest {
    // The id tells single tickets apart, while kind and level may repeat. Two tickets that differ
    // only in id share one cell of the map grid, as the count "x2" shows below.
    void AddMap(const std::string& id, const std::string& kind, int level) {
        auto map = std::make_shared<Ticket>();
        map->Id = id;
        map->BlueprintId = kind;
        map->CurrentLevel = level;
        Get<InventoryManager>().AddExpeditionTicket(map);
    }
    void Open() {
        Get<ScreenManager>().OpenScreen<ExpeditionScreenPresenter>().Forget();
        Frames(60);
    }
    void Tap(std::string_view control) {
        Press(control);
        Frames(40);
    }
};

} // namespace

TEST_F(ExpeditionTest, TheChosenMapIsGivenAwayWithItsPromises) {
    AddMap("a", "Map_HollowOak", 13);
    AddMap("b", "Map_HollowOak", 13);
    // This ticket comes as a payout rather than through AddMap, so the test also covers that a won
    // map ends up among the tickets. With it there are three tickets of two kinds.
    const AssetList won{std::make_shared<Asset>("Map_QuarryBelow", 1.f, "Ticket")};
    Get<TransactionManager>().ReceivePayouts(TransactionResult("tower", won)).Forget();
    Open();
    EXPECT_EQ(TextOf("txtMapLevel"), "Level 13");
    EXPECT_EQ(TextOf("txtModifiersLabel"), "Promises (0/2)");

    // The ticket has two modifier slots: a third choice is ignored.
    Tap("modifierSlotsContainer/btnSlot");
    auto& promises = Find<ExpeditionModifierGridAdapter>("modifierGridAdapter");
    // Presses three different cells although the label promised two slots. The label must then
    // read 2/2, and the bonuses below belong to the choices that were accepted.
    for (int i = 0; i < 3; ++i) {
        Press(promises.CellAt(i)->Get<ExpeditionModifierItemView>()->btnRow->Owner());
        Frames(2);
    }
    Tap("btnChooseModifierConfirm");
    EXPECT_EQ(TextOf("txtModifiersLabel"), "Promises (2/2)");
    EXPECT_EQ(TextOf("txtGoldBonusValue"), "+50%");
    EXPECT_EQ(TextOf("txtXpBonusValue"), "+20%");

    // A ticket with one slot drops the last modifier and has its own bonuses, also when the list is left by Back.
    Tap("btnChooseMap");
    auto& maps = Find<ExpeditionMapTicketGridAdapter>("mapGridAdapter");
    // Three tickets fill two cells, because the two of Map_HollowOak are stacked. The assertion
    // also guards the access to cell 1 below.
    ASSERT_EQ(maps.Count(), 2);
    EXPECT_EQ(maps.CellAt(0)->Get<ExpeditionMapTicketView>()->txtCount->Value, "x2");
    Press(maps.CellAt(1)->Get<ExpeditionMapTicketView>()->btnRow->Owner());
    // Leaves the list without a confirming button. The pressed ticket must already count as
    // chosen, which the changed label and gold bonus prove.
    Get<ScreenManager>().GoBack();
    Frames(40);
    EXPECT_EQ(TextOf("txtModifiersLabel"), "Promises (1/1)");
    EXPECT_EQ(TextOf("txtGoldBonusValue"), "+15%");

    // The signals are copied into a list, so that a second one from the same press would be
    // noticed as well as a missing one.
    std::vector<ConfirmExpeditionSignal> confirmed;
    auto heard =
        Get<SignalBus>().Subscribe<ConfirmExpeditionSignal>([&](auto& signal) { confirmed.push_back(signal); });
    Press("btnEnter");
    ASSERT_EQ(confirmed.size(), 1u);
    EXPECT_EQ(confirmed[0].TicketBlueprintId, "Map_QuarryBelow");
    // Of the two modifiers chosen for the first ticket, this one stays when the single slot of the
    // second ticket leaves no room for both.
    EXPECT_EQ(confirmed[0].SelectedModifierIds, std::vector<std::string>{"wool"});
    // The signal carries a fraction where the screen shows a percentage: 0.15 here is the "+15%"
    // read above.
    EXPECT_FLOAT_EQ(confirmed[0].GoldBonus, 0.15f);
    // Three tickets were owned before entering and two are left, so entering uses up exactly one.
    EXPECT_EQ(Get<InventoryManager>().GetExpeditionTickets().size(), 2u);
}

TEST_F(ExpeditionTest, EnemiesAreStrongerAndMore) {
    // This wolf is created before there are modifiers and gives the base values. It has the same
    // name, level and place as the later one, so that a difference can come only from the
    // modifiers. It is destroyed once its stats are read.
    const Entity before = AddEnemy("Wolf", 3, {40, 0, 40});
    const float health = Stat(before, "MaxHealth"), exp = Stat(before, "ExpDrop"), armor = Stat(before, "Armor");
    World().Destroy(before);

    const Entity mode = World().Single<Present<GameModeStateData>>();
    World().Edit<TravelStateData>(mode) = {.XpBonusPercent = 0.5f, .ExpDeductionPercent = 0.2f};
    // With true the value is a share of the base, with false it is added as it is: health is
    // multiplied by 1.2, armor grows by 0.1. PackSize stands here twice, and both entries must
    // count: 0.5 alone would make 3 * 1.5 = 4.5 wolves, too few for the 6 expected below.
    World().Edit<EnterModeEnemyModifier>(mode) = {
        {"MaxHealth", true, 0.2f}, {"Armor", false, 0.1f}, {"PackSize", true, 0.25f}, {"PackSize", true, 0.5f}};
    const Entity wolf = AddEnemy("Wolf", 3, {40, 0, 40});
    // Three wolves, a boss and a chest: four enemies are counted.
    Get<DungeonGameState>().CountingEnemyInDungeon("Den", 4);
    const Entity spawner = World().Create(
        DungeonEntitySpawner{"Den", true}, Buffer<ElementInfoBuffer>{{.Id = "Wolf", .MinCount = 2, .MaxCount = 3}},
        Buffer<CachedElementCountBuffer>{{"Wolf", 3}, {"ElderYew", 1}, {"Oak_Pantry_Chest", 1}});
    Frames(5);
    EXPECT_NEAR(Stat(wolf, "MaxHealth"), health * 1.2f, 0.01f);
    // Current health has to rise together with the maximum, or the wolf would start wounded.
    EXPECT_NEAR(Stat(wolf, "Health"), health * 1.2f, 0.01f);
    EXPECT_NEAR(Stat(wolf, "Armor"), armor + 0.1f, 0.001f);
    // The bonus and the deduction are multiplied, not summed: 100 experience would become 100 *
    // 1.5 * 0.8 = 120, not 130.
    EXPECT_NEAR(Stat(wolf, "ExpDrop"), exp * 1.5f * 0.8f, 0.01f);
    const auto& settled = World().Get<CachedElementCountBuffer>(spawner);
    EXPECT_EQ(settled[0].Count, 6);
    // The pack size leaves the boss and the chest single. Just the wolves grow in number.
    EXPECT_EQ(settled[1].Count, 1);
    EXPECT_EQ(settled[2].Count, 1);
    // The limit of the spawner is raised together with the cached count, from 3 to 6.
    EXPECT_EQ(World().Get<ElementInfoBuffer>(spawner)[0].MaxCount, 6);
    // The total was registered as 4 before the spawner existed. The three additional wolves are
    // added to it: 4 + 3 = 7.
    EXPECT_EQ(Get<DungeonGameState>().GetTotalEnemyCount("Den"), 7);
}

TEST_F(ExpeditionTest, AFenceStandsInTheWayUntilThereAreTrials) {
    const Entity fence = World().Create(LocalTransform{}, WorldTransform{}, LockExpeditionComponent{},
                                        AddressablePathComponent{"LockExpedition"});
    AddHeroTrigger(World(), fence, PhysicsCollider::Box({}, {3, 4, 2}));
    const Entity hero = AddHero({20, 0, 0});
    Frames(3);
    // Looks the view up again at each call, so it must be called while the fence still has one.
    auto speaks = [&] { return FindView<UIChatBoxDecor>(World(), fence)->chatBoxObj->IsSetActive(); };
    // Goes out to 20 first and then into the box at 0, so that every call is a new entry. Without
    // the frames between the two positions the step outside could pass unnoticed.
    auto walkInto = [&] {
        for (float x : {20.f, 0.f}) {
            World().Edit<LocalTransform>(hero).Position = {x, 0, 0};
            Frames(3);
        }
    };
    EXPECT_FALSE(speaks());
    walkInto();
    EXPECT_TRUE(speaks());
    EXPECT_TRUE(Comes([&] { return !speaks(); }, 2.5f));
    walkInto();
    // The second entry follows soon after the message has gone, and the fence stays silent instead
    // of repeating itself.
    EXPECT_FALSE(speaks()) << "it has just said so";

    Get<UnlockManager>().TryAddNewUnlockFeature("game_mode");
    Frames(3);
    // The unlock removes the entity itself, not just its message or its trigger.
    EXPECT_FALSE(World().Exists(fence));
}

} // namespace Game
