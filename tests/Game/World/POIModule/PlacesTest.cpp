// POIs as the hero meets them: he enters the ring, completes the POI, or leaves it too early.

#include "Engine/Base/Clock.h"
#include "Engine/Inject/SignalBus.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/TownModel/MinerManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/InteractivePoint/GroundLoader.h"
#include "Game/World/POIModule/POIModule.h"
#include "Game/World/POIModule/Signals.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

using State = PoiCommonComponent::State;

// Plays POIs from the outside: the hero is moved in and out of the ring, enemies that belong to
// the POI are killed, and the state components, the reward and the PoiEncounterSignal results are
// checked. Most tests build a row, create the POI with Place, start it with Begins and end it
// through Fall or by walking away. Others create a spawner instead and move the clock, because
// cooldowns and saved times belong to the spawner. The hero, the clock and the list of results are
// shared by all steps of a test, so the order of moves matters.
struct PlacesTest : WorldsTest {
    // The hero starts 50 away, outside the ActiveRange of 12, so a new POI stays inactive until a
    // test moves him. The hunt record has to be in the blueprint before Place is called with a row
    // of that type; its goal is two Slimes.
    PlacesTest() {
        hero = AddHero({50, 0, 0});
        Get<POIBlueprint>().PoiRecords["hunt"] = ReadJson<PoiRecord>(R"({"Tasks": [{"TaskEntity": [{
            "$type": "TaskOverrideInfoAuthoring",
            "TaskRequirement": {"$type": "AutoActiveOnStartTag"},
            "TaskGoal": {"$type": "KillRequireEnemyTag", "SpecificContextTagIfNotCheckTotal": "hunt",
                         "KillEnemyRequirements": [{"EnemyName": "Slime", "KillCount": 2}]}}]}]})");
        subscription = Get<SignalBus>().Subscribe<PoiEncounterSignal>(
            [this](const PoiEncounterSignal& signal) { results.push_back(signal.Result); });
    }

    // The basis that tests alter: enter within 3, stay for 1.5 seconds to begin, and fail after 8
    // seconds away. A test that needs another trigger, model or type changes its own copy.
    static PoiBlueprintRecord Row() {
        return {.Id = "Poi_test",
                .ActiveRange = 12,
                .TriggerRange = 3,
                .CancelTime = 8,
                .TriggerTime = 1.5f,
                .Type = "hunt",
                .ModelAssetPath = "Poi_Hunt",
                .TaskRewardInfos = {{"gold", "Currency", 40}}};
    }
    // CreateEntity gives something to instantiate, not the POI itself. The ContextRefId matches
    // the tag that the goal of the hunt record names, and the 8 frames let the POI settle into its
    // first state.
    Entity Place(const PoiBlueprintRecord& row) {
        Entity made = World().Instantiate(Get<MapEventPoiFactory>().CreateEntity(World(), row, "1"));
        World().Add(made, ContextRefId{"hunt"});
        Frames(8);
        return made;
    }
    // The POIs of these tests stand at the origin, so x is also the hero's distance: 1 is inside
    // the ring and 50 is far outside. The two frames let the world notice the move.
    void Go(float x) {
        World().Edit<LocalTransform>(hero).Position = {x, 0, 0};
        Frames(2);
    }
    // The owner link is what makes the kill count for this POI. The enemy appears 30 away, so it
    // doesn't meddle with what happens in the ring.
    void Fall(Entity place, const char* enemy) {
        Entity who = AddEnemy(enemy, 1, {30, 0, 0});
        World().Add(who, PoiOwnerComponent{place});
        World().CommandsAt<EndFixedStep>().AddSwitched(who, DeathTag{}, true);
        Frames(3);
    }
    // States are components that are switched on and off, so a state may be present without being
    // active; Has would not tell the difference.
    template<class T> bool Is(Entity place) { return World().IsOn<T>(place); }
    // The limit of 2 leaves half a second beyond the TriggerTime of 1.5. The result is returned,
    // not asserted, so that the caller can stop its own test.
    bool Begins(Entity place) {
        Go(1);
        return Comes([&] { return Is<ActivatedState>(place); }, 2);
    }

    Entity hero;
    std::vector<State> results;
    // Declared after results and so destroyed before it: the callback writes to that list.
    Subscription subscription;
};

} // namespace

TEST_F(PlacesTest, OneIsPlayedToItsReward) {
    PoiBlueprintRecord row = Row();
    row.DestroyOnComplete = true;
    Entity place = Place(row);
    ASSERT_TRUE(Is<InActiveState>(place));
    auto& user = Get<UserDataManager>();
    user.SetEnableAfkMode(true);
    // The mode must survive the POI's mere presence; it is switched off when the POI begins.
    Frames(2);
    EXPECT_TRUE(user.IsEnableAfkMode());
    ASSERT_TRUE(Begins(place));
    EXPECT_FALSE(user.IsEnableAfkMode()) << "it wants the player himself";
    const int gold = Get<WalletManager>().Get("gold")->Get();
    Fall(place, "Slime");
    Fall(place, "Wolf");
    // One Slime of two has been counted. The Wolf belongs to the POI as well, but the goal names
    // only Slimes.
    EXPECT_TRUE(results.empty());
    Fall(place, "Slime");
    // DestroyOnComplete removes the POI, so its disappearance marks the end here; the reward still
    // arrives afterwards.
    ASSERT_TRUE(Comes([&] { return !World().Exists(place); }, 1));
    EXPECT_EQ(results, std::vector{State::Complete});
    Frames(5);
    EXPECT_EQ(Get<WalletManager>().Get("gold")->Get(), gold + 40);
}

TEST_F(PlacesTest, WhoeverLeavesMayComeBackInTime) {
    Entity place = Place(Row());
    Go(1);
    // 20 frames are a third of a second, well below the TriggerTime of 1.5.
    Frames(20);
    Go(50);
    EXPECT_TRUE(Is<InActiveState>(place)) << "he was not there long enough";
    ASSERT_TRUE(Begins(place));
    Fall(place, "Slime");
    Go(50);
    EXPECT_TRUE(World().Has<TrackingIndicatorTargetTag>(place));
    // Six seconds away stay below the CancelTime of 8, so the POI is still active and its first
    // kill still counts.
    Frames(6 * 60);
    Go(1);
    EXPECT_TRUE(Is<ActivatedState>(place));
    EXPECT_FALSE(World().Has<TrackingIndicatorTargetTag>(place));

    // Failed after `CancelTime`; it can be tried again from the beginning.
    Log::Capture log; // no screen for the toast in this test
    Go(50);
    ASSERT_TRUE(Comes([&] { return !results.empty(); }, 9));
    EXPECT_EQ(results, std::vector{State::Cancel});
    Frames(10);
    EXPECT_TRUE(Is<InActiveState>(place));
    ASSERT_TRUE(Begins(place));
    Fall(place, "Slime");
    // The Slime killed in the failed try no longer counts. If it did, this kill would be the
    // second and the POI would be complete already.
    EXPECT_EQ(results.size(), 1);
    Fall(place, "Slime");
    Frames(5);
    EXPECT_EQ(results.back(), State::Complete);
    EXPECT_TRUE(World().Has<ProductionPhase>(place));
    Go(50);
    Go(1);
    // Two seconds in the ring would be enough to begin, so an unchanged list shows that a
    // completed POI doesn't start again.
    Frames(120);
    EXPECT_EQ(results.size(), 2) << "once is enough";
}

// A POI that appears again around the hero, after its cooldown, sends no Enter event that its ring could show.
TEST_F(PlacesTest, WhoeverStaysInTheRingNeedNotLeaveIt) {
    // The hero has to stand there before the POI exists; moving him afterwards would send the
    // event that this test does without.
    Go(1);
    Entity place = Place(Row());
    EXPECT_TRUE(Comes([&] { return Is<ActivatedState>(place); }, 3));
}

TEST_F(PlacesTest, SomeWaitForATap) {
    PoiBlueprintRecord row = Row();
    row.TriggerType = PoiTriggerType::ManualClick;
    Entity place = Place(row);
    Go(1);
    // Two seconds are longer than the TriggerTime of 1.5, so a POI with an automatic trigger would
    // have begun by now.
    Frames(120);
    EXPECT_TRUE(Is<TriggerPhase>(place));
    World().Add(place, RequestActivePoi{});
    EXPECT_TRUE(Comes([&] { return Is<ActivatedState>(place); }, 1));
    // The request is used up when the POI begins; one that stayed could start it again.
    EXPECT_FALSE(World().Has<RequestActivePoi>(place));
}

// A hero who was destroyed (death, change of hero) leaves no POI waiting, and auto-play goes on.
TEST_F(PlacesTest, NobodyWaitsForAHeroWhoHasGone) {
    PoiBlueprintRecord row = Row();
    row.TriggerType = PoiTriggerType::ManualClick;
    Entity place = Place(row);
    Go(1);
    ASSERT_TRUE(Comes([&] { return Is<TriggerPhase>(place); }, 1));
    World().Destroy(hero);
    Frames(3);
    EXPECT_FALSE(Is<TriggerPhase>(place));
    EXPECT_TRUE(Is<InActiveState>(place));
    hero = AddHero({50, 0, 0});
    Get<UserDataManager>().SetEnableAfkMode(true);
    // The new hero stands far away, so only something left over from the old one could switch
    // auto-play off in these frames.
    Frames(3);
    EXPECT_TRUE(Get<UserDataManager>().IsEnableAfkMode());
}

// Everything created for a POI is destroyed with it, and the shell is removed.
TEST_F(PlacesTest, NothingIsLeftOfAPlaceThatHasGone) {
    Entity place = Place(Row());
    std::vector<Entity> made;
    // Each entity is also remembered here, because the POI's own lists are gone by the time the
    // test counts what is left.
    auto make = [&] { return made.emplace_back(World().Create(LocalTransform{})); };
    World().Ensure<LockBuffer>(place).push_back({make()});
    World().Ensure<QuestContextSpawnerRef>(place).push_back({make()});
    World().Ensure<NpcEntityRef>(place).push_back({make()});
    World().Ensure<PlateEntity>(place).push_back({make()});
    World().Ensure<EnemyRefBuffer>(place).push_back({{}, make(), ""});
    World().Add(place, EnemyReference{make()});
    auto left = [&] { return std::ranges::count_if(made, [&](Entity one) { return World().Exists(one); }); };
    Frames(3);
    EXPECT_EQ(left(), 6);

    // A failed try destroys locks and spawners only.
    World().Add(place, CheckedTag{});
    World().Switch<FailedState>(place, true);
    Frames(2);
    // Two of the six are gone, the lock and the quest spawner. The NPC, the plate and both enemies
    // stay until the POI itself is destroyed.
    EXPECT_EQ(left(), 4);
    World().Destroy(place);
    Frames(3);
    EXPECT_EQ(left(), 0);
    // Buffers like these can outlast Destroy on an otherwise empty entity, and a normal query
    // would pass over it if it were disabled; hence the wide search.
    EXPECT_FALSE((World().Any<IncludeDisabled, Present<NpcEntityRef>>()));
    EXPECT_FALSE((World().Any<IncludeDisabled, Present<EnemyRefBuffer>>()));
}

// Plates light up when the hero stands on them long enough, and stay lit.
TEST_F(PlacesTest, StonesFillWithLight) {
    PoiBlueprintRecord row = Row();
    row.ModelAssetPath = "Poi_Plates";
    Entity place = Place(row);
    const auto* stones = World().Find<PlateEntity>(place);
    ASSERT_TRUE(stones);
    ASSERT_EQ(stones->size(), 4);
    const Entity stone = stones->front().Plate;
    // Returns a copy of the component, so a result shows the plate as it was after these frames,
    // whatever happens later.
    auto stand = [&](Vector3 where, int frames) {
        World().Edit<LocalTransform>(hero).Position = where;
        Frames(frames);
        return World().Get<PlateComponent>(stone);
    };
    const Vector3 there = World().Get<LocalTransform>(stone).Position;
    EXPECT_GT(stand(there, 30).TriggerTimer, 0.4f);
    // Leaving early starts the count anew: half a second was collected, and it drops to 0 instead
    // of waiting for his return.
    EXPECT_EQ(stand({50, 0, 0}, 2).TriggerTimer, 0);
    // 65 frames are just over a second, which is enough from zero.
    EXPECT_TRUE(stand(there, 65).IsTrigger);
    EXPECT_TRUE(stand({50, 0, 0}, 2).IsTrigger);
}

// All POIs of the table with their own scripts: completing one gives its reward, leaving it fails it.
TEST_F(PlacesTest, EveryPlaceOfTheGameCanBePlayedAndLost) {
    for (const auto& [id, row] : Get<MapEventPoiBlueprint>()) {
        if (row.Type == "captive") continue; // belongs to a boss room
        SCOPED_TRACE(id);
        results.clear();
        Go(50);
        Entity place = Place(row);
        // Works for both kinds of trigger. It accepts any state past the waiting ones instead of
        // asking for ActivatedState, since a POI with a short script may already have moved on.
        auto begin = [&] {
            Go(0.5f);
            if (row.TriggerType == PoiTriggerType::ManualClick) World().Add(place, RequestActivePoi{});
            return Comes([&] { return !Is<InActiveState>(place) && !Is<TriggerPhase>(place); }, 3);
        };
        // Called at each poll, so enemies of later waves are killed as they come and all plates
        // count as lit. Enemies that already have a DeathTag are skipped, so none is killed twice.
        auto isOver = [&] {
            World().ForEach<Without<DeathTag>>([&](Entity who, const EnemyTag&, const TeamOwnerId& team) {
                if (team.Value == 2) World().CommandsAt<EndFixedStep>().AddSwitched(who, DeathTag{}, true);
            });
            World().ForEach([](PlateComponent& stone) { stone.IsTrigger = true; });
            return !results.empty();
        };
        // Only these begin by themselves, so only they go through the failed try before the real
        // one.
        if (row.TriggerType == PoiTriggerType::AutoRange) {
            ASSERT_TRUE(begin());
            Go(50);
            Log::Capture log; // no screen for the toast in this test
            ASSERT_TRUE(Comes([&] { return !results.empty(); }, 9));
            EXPECT_EQ(results, std::vector{State::Cancel});
            results.clear();
            Frames(10);
            // Such a row leaves no POI to try again, so the second try needs a new one.
            if (row.DestroyOnComplete) place = Place(row);
        }
        ASSERT_TRUE(begin());
        ASSERT_TRUE(Comes(isOver, 60));
        EXPECT_EQ(results, std::vector{State::Complete});
        Frames(5);
        // Without it the game would stay paused, and the frames below could not clean up before
        // the next row.
        Get<WayfarWorldController>().ResumeGame(); // the reward popup pauses the game
        if (World().Exists(place)) World().Destroy(place);
        Frames(10);
        // A wave spawner that outlived its POI would go on sending enemies into the next row's
        // try.
        EXPECT_EQ(World().CountOf<With<WaveSpawnerComponent>>(), 0);
    }
}

// A mine stays visible during its cooldown.
TEST_F(PlacesTest, OreGrowsAgain) {
    const Vector3 there{0, 0, 0};
    World().Create(LocalTransform{there}, WorldTransform{},
                   EntitySpawnerComponent{{"Spawner_Quarry_Stone_1", there, true}});
    // Searches again at each call, because the POI that appears after the cooldown is a different
    // entity. The result is false as long as there is none.
    auto find = [&] { return World().SingleOrNone<With<PoiCommonComponent>>(); };
    ASSERT_TRUE(Comes([&] { return find() && Is<InActiveState>(find()); }, 1));
    const Entity ore = find();
    ASSERT_EQ(World().Get<LockBuffer>(ore).size(), 3);
    ASSERT_TRUE(Begins(ore));
    // Iterates over a copy, so the loop doesn't depend on the POI's own list while its locks are
    // being killed.
    for (const LockBuffer& lock : Buffer<LockBuffer>(World().Get<LockBuffer>(ore))) {
        EXPECT_EQ(Stat(lock.LockEntity, "Health"), 200);
        World().CommandsAt<EndFixedStep>().AddSwitched(lock.LockEntity, DeathTag{}, true);
    }
    ASSERT_TRUE(Comes([&] { return World().Has<CdPhase>(ore); }, 2));
    Frames(5);
    EXPECT_EQ(Get<ScreenManager>().CurrentActiveScreen.Get()->Class().Name, "MineClaimRewardPopupPresenter");
    Get<WayfarWorldController>().ResumeGame(); // the reward popup pauses the game
    // The cooldown follows the clock, not the frames. After 290 seconds the old entity is still
    // there; 20 more make 310, and a new one has taken its place.
    Clock::Set(Clock::UtcNow() + TimeSpan::Seconds(290));
    Frames(10);
    EXPECT_EQ(find(), ore);
    // A hero within the ring would start the new POI at once, and the wait for InActiveState could
    // miss it.
    Go(50);
    Clock::Set(Clock::UtcNow() + TimeSpan::Seconds(20));
    ASSERT_TRUE(Comes([&] { return find() && find() != ore && Is<InActiveState>(find()); }, 1));
    // The clock is shared by all tests, so a shifted time must not reach the next one.
    Clock::Reset();
}

// Ore that was mined before the game was closed is still depleted, and its ring is hidden until the cooldown ends.
TEST_F(PlacesTest, DepletedOreHasNoRingAfterARestart) {
    auto& towns = Get<TownManager>();
    towns.AddTown("1", false);
    towns.StartBuildBuilding("1", 0, "Town_Center", 1, true, true).Result();
    towns.FinishBuildBuilding("1", 0);
    Get<MinerManager>().StartMinerCooldown("stone", "Poi_stone_1", true, false);
    // Both records are needed to look like an earlier session: the mine's own cooldown and the
    // time saved for its spawner. They are written before the spawner exists, so it finds them
    // when it creates the POI.
    Get<UserCommonManager>().UpdateSpawnerTime("Spawner_Quarry_Stone_1", Clock::UtcNow().Ticks);

    World().Create(LocalTransform{}, WorldTransform{}, EntitySpawnerComponent{{"Spawner_Quarry_Stone_1", {}, true}});
    auto find = [&] { return World().SingleOrNone<With<PoiCommonComponent>>(); };
    // Looks the POI up again at each call, and so may only be called while one exists.
    auto hasRing = [&] { return FindView<GroundLoader>(World(), find())->inActiveObject->IsSetActive(); };
    ASSERT_TRUE(Comes([&] { return find() && World().Has<CdPhase>(find()); }, 1));
    Frames(5);
    EXPECT_FALSE(hasRing());
    Clock::Set(Clock::UtcNow() + TimeSpan::Seconds(310));
    ASSERT_TRUE(Comes([&] { return find() && !World().Has<CdPhase>(find()) && Is<InActiveState>(find()); }, 1));
    EXPECT_TRUE(hasRing());
    Clock::Reset();
}

// A campfire heals once; another one appears after the cooldown. Closing the game before the reward popup changes
// nothing.
TEST_F(PlacesTest, AFireMustBeLitAnew) {
    World().Create(LocalTransform{}, WorldTransform{}, EntitySpawnerComponent{{"Spawner_Meadow_Campfire", {}, true}});
    auto find = [&] { return World().SingleOrNone<With<PoiCommonComponent>>(); };
    ASSERT_TRUE(Comes([&] { return find() && Is<InActiveState>(find()); }, 1));
    const Entity fire = find();
    Go(1);
    World().Add(fire, RequestActivePoi{});
    ASSERT_TRUE(Comes([&] { return World().Has<ProductionPhase>(fire); }, 2));
    Frames(5);
    auto& common = Get<UserCommonManager>();
    // Not available within 300 seconds means that the time of use has already been stored,
    // although the player hasn't closed the popup.
    EXPECT_FALSE(common.CheckSpawnerAvailable("Spawner_Meadow_Campfire", 300)) << "saved while the popup is open";
    Get<WayfarWorldController>().ResumeGame();
    Clock::Set(Clock::UtcNow() + TimeSpan::Seconds(290));
    Frames(10);
    // At 290 of 300 seconds the used fire must still be the same entity; the new one comes after
    // 310.
    EXPECT_EQ(find(), fire);
    Go(50);
    Clock::Set(Clock::UtcNow() + TimeSpan::Seconds(20));
    EXPECT_TRUE(Comes([&] { return find() && find() != fire && Is<InActiveState>(find()); }, 1));
    Clock::Reset();
}

// A hunt fails when the player goes to the mill, and its region is unloaded in the same moment.
TEST_F(PlacesTest, TheCooldownIsSavedBeforeTheSpawnerIsUnloaded) {
    const Entity spawner =
        World().Create(LocalTransform{}, WorldTransform{}, EntitySpawnerComponent{{"Spawner_Meadow_Hunt", {}, true}});
    auto find = [&] { return World().SingleOrNone<With<PoiCommonComponent>>(); };
    ASSERT_TRUE(Comes([&] { return find() && Is<InActiveState>(find()); }, 1));
    ASSERT_TRUE(Begins(find()));
    Log::Capture log; // no screen for the toast in this test
    // The teleport ends the hunt at once, without the 8 seconds that walking away would take.
    Get<SignalBus>().Fire(ChangeEntrySignal{ChangeEntrySignal::Teleport});
    ASSERT_TRUE(Comes([&] { return !results.empty(); }, 1));
    // Destroyed as soon as the result is known. A save left to a later frame would no longer find
    // the spawner, and the hunt would be available again at once.
    World().Destroy(spawner);
    Frames(5);
    EXPECT_FALSE(Get<UserCommonManager>().CheckSpawnerAvailable("Spawner_Meadow_Hunt", 600));
}

TEST_F(PlacesTest, TheWagonMustNotFall) {
    Entity place = Place(Get<MapEventPoiBlueprint>().GetDataById("Poi_wagon"));
    const Entity wagon = World().Get<NpcEntityRef>(place).front().Entity;
    const Entity wolf = AddEnemy("Wolf", 1, {1.5f, 0, 0});
    // The Wolf stands next to the wagon for more than six seconds, ample time for a bite.
    Frames(400);
    EXPECT_EQ(Stat(wagon, "Health"), 500) << "nobody attacks it before its event";
    // Removed before the event, because the wagon can be attacked from then on and should die only
    // by the line below.
    World().Destroy(wolf);
    ASSERT_TRUE(Begins(place));
    EXPECT_TRUE(World().Has<AggroableTag>(wagon));
    Log::Capture log;
    World().CommandsAt<EndFixedStep>().AddSwitched(wagon, DeathTag{}, true);
    ASSERT_TRUE(Comes([&] { return !results.empty(); }, 1));
    // The hero is still in the ring, so this failure comes from the goal and must differ from the
    // Cancel of leaving.
    EXPECT_EQ(results, std::vector{State::ObjectiveFail});
}

// Steps that no row of the table uses yet.
TEST_F(PlacesTest, ACrowdStandsAboutUntilItIsWoken) {
    // The goal names no enemy, so any two with the tag count. The enemies are created by an
    // initial action, before the hero arrives, and get their aggro only when the POI begins.
    Get<POIBlueprint>().PoiRecords["crowd"] = ReadJson<PoiRecord>(R"({
        "InitialActions": [{"$type": "InitializeEnemiesWithoutAggro", "TargetTag": "crowd",
                            "EnemySpawnerId": "Spawner_Meadow_4"}],
        "Tasks": [{"TaskEntity": [{
            "$type": "TaskOverrideInfoAuthoring",
            "TaskRequirement": {"$type": "AutoActiveOnStartTag"},
            "OnActiveActions": [{"$type": "AddEnemyAggro", "TargetTag": "crowd"},
                                {"$type": "ChangeAutoFarm", "IsAutoFarm": false},
                                {"$type": "ResizeCollider", "TargetTag": "crowd", "Range": 5, "ShapeType": 1},
                                {"$type": "SetAblePoi", "PoiId": "hunt", "Active": false}],
            "TaskGoal": {"$type": "KillRequireEnemyTag", "SpecificContextTagIfNotCheckTotal": "crowd",
                         "KillEnemyRequirements": [{"KillCount": 2}]}}]}]})");
    PoiBlueprintRecord row = Row();
    // A second POI, of type hunt, gives the SetAblePoi step something to disable.
    const Entity other = Place(row);
    row.Type = "crowd";
    Entity place = Place(row);
    auto sleepers = [&] { return World().CountOf<With<EnemyTag, DisableAggroTag>>(); };
    EXPECT_EQ(sleepers(), 2);
    ASSERT_TRUE(Begins(place));
    Frames(2);
    EXPECT_EQ(sleepers(), 0);
    EXPECT_TRUE(World().IsOn<DisableIdleModeTag>(hero));
    EXPECT_EQ(World().Get<PhysicsCollider>(place).Radius, 5);
    EXPECT_FALSE(World().IsEnabled(other));

    // Another try creates new enemies instead of the first ones.
    Log::Capture log;
    Go(50);
    ASSERT_TRUE(Comes([&] { return !results.empty(); }, 9));
    Frames(10);
    EXPECT_EQ(sleepers(), 2);
    // Two in all, not four: those of the failed try were removed before the new ones came.
    EXPECT_EQ(World().CountOf<With<EnemyTag>>(), 2);
    ASSERT_TRUE(Begins(place));
    World().ForEach<With<EnemyTag>>(
        [&](Entity who) { World().CommandsAt<EndFixedStep>().AddSwitched(who, DeathTag{}, true); });
    // The Cancel of the first try is already in the list, so waiting for any result would end at
    // once.
    EXPECT_TRUE(Comes([&] { return results.back() == State::Complete; }, 1));
}

TEST_F(PlacesTest, ATypeThatNobodyKnowsMakesNoPlace) {
    PoiBlueprintRecord row = Row();
    row.Type = "nowhere";
    // The failure must leave no half-built entity behind, so all entities are counted before and
    // after.
    const size_t before = World().Count();
    Log::Capture log;
    EXPECT_FALSE(Get<MapEventPoiFactory>().CreateEntity(World(), row, "1"));
    EXPECT_EQ(World().Count(), before);
    EXPECT_TRUE(log.Contains("nowhere"));
}

} // namespace Game
