// Complete dungeon runs: gate, rooms, return with the loot, and every way to leave early.

#include "Engine/Base/Clock.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Scene/Scene.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Play/Dungeon/DungeonMinimap.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/Hits.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/LootDropLogic/LootDropLogic.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Plays whole dungeon runs in a living world, from the entry request through the rooms and back to
// the place where the hero stood. A typical run goes through Ask, ComesInto, Clear and StepInto
// for each room, then RequestOutDungeon and ComesHome; the helpers wait for conditions, because
// loading, screen wipes and spawning take many frames. GateTest replaces Ask with a real gate that
// the hero has to stand in. The first constant is where the hero starts and must return to, the
// second is where he arrives in the first room.
constexpr Vector3 outside{5, 0, 3}, roots{0, 0, 1995};

struct RunTest : SeenWorldsTest {
    RunTest() : run(Get<DungeonGameState>()) {
        AddHero(outside);
        // The camera's view: its trigger activates spawners.
        sight =
            World().Create(CameraTag{}, LocalTransform{}, WorldTransform{}, PhysicsBody{},
                           PhysicsCollider::Box({}, {10, 10, 10})
                               .With(CollisionResponse::Collide, PhysicLayerMask::Camera, PhysicLayerMask::Everything));
    }

    // Looked up anew on each call, because several tests destroy the hero and add another. In
    // between there may be none, which is why IsAt asks for him before reading his position.
    Entity Hero() { return World().SingleOrNone<With<CharacterTag>>(); }
    Vector3 Place() { return World().Get<LocalTransform>(Hero()).Position; }
    bool IsAt(Vector3 place) { return Hero() && Length(Place() - place) < 1; }
    bool IsPlayed() { return World().GetSingle<CurrentGameState>().Value == "InBattle"; }

    void Ask(const char* layout = "HollowOak_Path", const char* scene = "DungeonHolder") {
        World().Create(EnterDungeonRequest{.DungeonId = "HollowOak",
                                           .LayoutId = layout,
                                           .SceneId = scene,
                                           .RewardPoolId = "hollow_oak_reward",
                                           .DungeonBlueprintMapping = "HollowOak_Rooms",
                                           .FromEGameMode = EGameMode::Dungeon,
                                           .FromSpawnerId = "Spawner_Wood_HollowOak"});
    }
    // Waits until the hero is in that room and the world is running.
    bool ComesInto(const std::string& room, Vector3 place) {
        // The sight moves first: without the camera's trigger in the new room its spawners would
        // stay inactive, and the room could not be cleared.
        World().Edit<LocalTransform>(sight).Position = place;
        const bool isThere = Comes([&] {
            // The room, the position, the game state and the wipe change at different moments.
            // Only together do they mean that the hero can act.
            return run.CachedRequestRoom && run.CachedRequestRoom->RoomId == room && IsAt(place) && IsPlayed() &&
                   !transitions.IsCovering();
        });
        Frames(100); // end of the screen wipe
        return isThere;
    }
    bool ComesHome() {
        return Comes([&] {
            const auto screen = Get<ScreenManager>().CurrentActiveScreen.Get(); // an offer or a rating popup may open
            // A popup could keep the world paused, and the return would never finish. It is closed
            // during the wait, since it may open at any point of it.
            if (screen && screen->Class().IsPopup) Get<ScreenManager>().CloseCurrentScreen().Forget();
            // Does not ask whether the world is running again; tests that depend on this check
            // IsPlayed themselves. It also holds before a run has begun.
            return !run.IsOnDungeon && IsAt(outside) && GameModeManager::IsOpenWorld(World()) &&
                   GameModeManager::CurrentGameMode == EGameMode::Normal;
        });
    }
    // The condition does the work, too: each time it is asked it kills whoever has spawned since,
    // so rooms with several waves come to an end.
    void Clear(const std::string& room) {
        Comes(
            [&] {
                // Enemies already marked as dead are left out, so that repeated checks do not kill
                // them twice.
                World().ForEach<With<EnemyInDungeonTag>, Without<DeathTag>>(
                    [&](Entity who) { World().CommandsAt<EndFixedStep>().AddSwitched(who, DeathTag{}, true); });
                World().Edit<StatHashMap>(Hero()).SetStatValue(StatName::Health, 1000); // keeps the hero alive
                // A finished room may still be locked, as during a captive's scene, so both are
                // awaited.
                return run.IsFinishRoom(room) && !World().Any<With<PortalLockComponent>>();
            },
            90);
        EXPECT_TRUE(run.IsFinishRoom(room)) << room;
        Frames(5);
    }
    // Puts the hero right onto the portal and leaves the rest to the world. If no portal has this
    // id, nothing moves.
    void StepInto(const char* portalId) {
        World().ForEach([&](const PortalElementComponent& portal, const WorldTransform& place) {
            if (portal.PortalId == Name(portalId)) World().Edit<LocalTransform>(Hero()).Position = place.Position();
        });
    }
    // Reports a find as if it had been picked up, without a drop on the ground. There is no item,
    // only an amount of currency.
    void Find(const std::string& currency, float amount) {
        Get<SignalBus>().Fire(CollectItemSignal{nullptr, std::make_shared<Asset>(currency, amount, "Currency")});
    }
    // Number of active objects by name, without pools, sounds and screens.
    static std::map<std::string, int> Shown() {
        std::map<std::string, int> shown;
        // A named function object, because the visit calls itself for the children.
        std::function<void(const Object&)> visit = [&](const Object& object) {
            // Returning here skips the whole branch: the children of an inactive object or of a
            // pool are not counted either.
            if (!object.IsActive() || object.Name.starts_with("[Pool]") || object.Name == "Sound" ||
                object.Name == "Canvas")
                return;
            ++shown[object.Name];
            for (const Object* child : object.Children()) visit(*child);
        };
        for (const Scene* scene : Scene::All()) {
            for (const Object* root : scene->Roots()) visit(*root);
        }
        return shown;
    }
    int Owned(const char* currency) { return Get<WalletManager>().Get(currency)->Get(); }

    DungeonGameState& run;
    Entity sight;
    TransitionServices& transitions = Get<TransitionServices>();
};

} // namespace

TEST_F(RunTest, RoomByRoomAndHomeAgain) {
    int won = 0;
    auto hears = Get<SignalBus>().Subscribe<TrackingQuestSignal>([&](const TrackingQuestSignal& deed) {
        // The type is compared first, so the list of ids is read only for signals about dungeons.
        won += deed.RequirementType == "complete_dungeon" && deed.RequirementIds.back() == "HollowOak";
    });
    size_t entities = 0; // after the first run
    std::map<std::string, int> objects;
    World().Ensure<RequestAddOrUpgradeAbility>(Hero()).emplace_back(
        "PickupHeartAbility", 1); // granted before counting, since it is permanent
    // Four runs: the first is left early, the second frees the captive and sets the baseline, and
    // the last two must leave nothing more behind than that one.
    for (int time = 0; time <= 3; ++time) {
        Ask();
        const double begin = World().Time().Elapsed;
        // Waits without moving the sight, so this measures the way into the dungeon alone.
        // ComesInto follows and brings the camera's trigger.
        ASSERT_TRUE(Comes([&] { return IsAt(roots) && IsPlayed() && !transitions.IsCovering(); })) << time;
        EXPECT_LT(World().Time().Elapsed - begin, 3.5) << "seconds until he can walk there";
        ASSERT_TRUE(ComesInto("Roots", roots));
        EXPECT_FALSE(GameModeManager::IsOpenWorld(World()));
        StepInto("Roots_Up"); // still locked
        Frames(30);
        EXPECT_EQ(run.CachedRequestRoom->RoomId, "Roots");
        // The hero steps off the portal before the room is cleared. Otherwise it would take him
        // along the moment it opened, before StepInto is tested.
        World().Edit<LocalTransform>(Hero()).Position = roots;
        Clear("Roots");
        StepInto("Roots_Up");
        ASSERT_TRUE(ComesInto("Trunk", {100.6f, 0, 1995.4f}));
        Clear("Trunk");
        StepInto("Trunk_Up");
        ASSERT_TRUE(ComesInto("Crown", {200.6f, 0, 1995.4f}));
        // The boss room has a captive until it was freed once. The first run is left before the boss is defeated.
        EXPECT_EQ(World().Any<With<ResecureWorkerTag>>(), time <= 1) << time;
        if (time == 0) {
            run.RequestOutDungeon(false);
            ASSERT_TRUE(ComesHome());
            EXPECT_EQ(won, 0);
            continue;
        }
        Clear("Crown");
        EXPECT_TRUE(run.IsKilledBoss());
        // Leaves time for what follows the boss's death, such as the captive's scene.
        Frames(500);

        const int before = Owned("gold");
        // Read before leaving, while the loot still belongs to the run. The captive appears as a
        // worker among the rewards once, in the run that frees him.
        const AssetList reward = run.GetListRewardAssets(true);
        EXPECT_EQ(std::ranges::count(reward, StaticValue::AssetDefaultType::Worker, &Asset::AssetType), time == 1);
        EXPECT_TRUE(IsPlayed());
        // The second run leaves with false and the later ones with true, and each must count as
        // won because the boss is dead.
        run.RequestOutDungeon(time > 1); // a hero who dies with the boss and gives up has won, too
        ASSERT_TRUE(ComesHome());
        Frames(200);
        // Only the run with time 0 was not won, so the number of wins equals the loop counter.
        EXPECT_EQ(won, time);
        EXPECT_GT(Owned("gold"), before);
        // Taken after a complete run and not before the first, so that pools and permanent objects
        // created along the way are part of the baseline.
        if (time == 1) entities = World().Count(), objects = Shown();
        constexpr size_t Heart = 10; // entities of the permanent ability of the first heart
        EXPECT_LE(World().Count(), entities + Heart) << "something stays behind";
        // A name that was not there after the baseline run reads as 0, so a new kind of leftover
        // fails as well.
        for (const auto& [name, count] : Shown()) EXPECT_LE(count, objects[name]) << name;
    }
}

TEST_F(RunTest, WhoeverLeavesHalfWayKeepsWhatHeHasFound) {
    // The hero dies and wakes at another place in the open world. The respawn signal alone has to
    // end the run.
    auto wakesOutside = [&] {
        World().Destroy(Hero());
        AddHero({30, 0, 30});
        Get<SignalBus>().Fire(PlayerRespawnSingal{"Arthur", {30, 0, 30}});
    };
    const std::function<void()> ways[] = {[&] { run.RequestOutDungeon(false); }, wakesOutside,
                                          [&] { // two requests in one frame
                                              run.RequestOutDungeon(true);
                                              run.RequestOutDungeon(false);
                                          }};
    for (const auto& leave : ways) {
        // The index of the case. It works because the loop variable refers to the array's own
        // element.
        SCOPED_TRACE(&leave - ways);
        Ask();
        ASSERT_TRUE(ComesInto("Roots", roots));
        const int before = Owned("gold");
        Find("gold", 20.4f);
        Find("gold", 5.3f);
        // 20.4 and 5.3 are added up to 25.7 in one entry, and the fraction is dropped. Rounding
        // each find or the sum would hide this: the sum would round to 26.
        EXPECT_EQ(run.GetListRewardAssets(true).at(0)->Amount, 25);
        // Finds stay with the run until the hero is out, so the wallet must not have moved yet.
        EXPECT_EQ(Owned("gold"), before);
        leave();
        ASSERT_TRUE(ComesHome());
        // The same 25 for each way out. With two requests in one frame, this also shows that the
        // loot is paid once.
        EXPECT_EQ(Owned("gold"), before + 25);
        // Long enough for a second, delayed return to show itself by moving him or pausing the
        // world.
        Frames(200);
        EXPECT_TRUE(IsAt(outside)) << "nobody fetches him once more";
        EXPECT_TRUE(IsPlayed());
    }
}

// The bonuses of level and items reach the new hero in the frame in which he leaves, and later.
TEST_F(RunTest, WhoeverLeavesAfterADefeatHasFullHealth) {
    for (bool isRevived : {false, true}) { // true: "Back outside" in the dungeon's revive popup
        Ask();
        ASSERT_TRUE(ComesInto("Roots", roots));
        // Doubles the maximum but not the current health, as a late bonus does. The hero is at
        // full health at the end only if he is healed after the last call.
        auto grow = [&] {
            World().Edit<StatHashMap>(Hero()).SetStatValue(StatName::MaxHealth, 2 * Stat(Hero(), "MaxHealth"));
        };
        World().Destroy(Hero());
        AddHero({30, 0, 30});
        grow();
        Get<SignalBus>().Fire(PlayerRespawnSingal{"Arthur", {30, 0, 30}, false, isRevived});
        // A hero who wakes outside leaves the run by the signal itself. A revived one is still in
        // the dungeon and has to ask.
        if (isRevived) run.RequestOutDungeon(false);
        ASSERT_TRUE(Comes([&] { return !run.IsOnDungeon; }));
        // The second bonus arrives between the end of the run and the arrival at home, so a single
        // healing at the moment of leaving would be too early.
        grow();
        ASSERT_TRUE(ComesHome());
        Frames(5);
        EXPECT_EQ(Stat(Hero(), "Health"), Stat(Hero(), "MaxHealth")) << isRevived;
    }
}

// The world already runs behind the screen wipe, and his weapons meet whoever stands there.
TEST_F(RunTest, WhatFallsWhileHeReturnsIsHis) {
    Ask();
    ASSERT_TRUE(ComesInto("Roots", roots));
    const int before = Owned("gold");
    run.RequestOutDungeon(false);
    // From here on the run is over, but the hero is not yet home.
    ASSERT_TRUE(Comes([&] { return !run.IsOnDungeon; }));
    // Lies where the hero will arrive. It must go straight to the wallet, although it fell when no
    // run was left to collect it.
    World().Create(DropTag{"gold", outside, 1, 0, 7});
    ASSERT_TRUE(ComesHome());
    EXPECT_TRUE(Comes([&] { return Owned("gold") == before + 7; }, 2));
}

// The hit lands when he is already leaving, and the world is paused before he could die.
TEST_F(RunTest, ALethalHitInTheLastFrameDoesNotKillAtHome) {
    // The hit lands in the same frame as the request to leave, or one or two frames after it, to
    // meet different steps of the return.
    for (int late : {0, 1, 2}) { // frames
        Ask();
        ASSERT_TRUE(ComesInto("Roots", roots));
        run.RequestOutDungeon(false);
        Frames(late);
        // A finished hit with its caster, target and an amount far beyond any health here, so that
        // no fight is needed to deliver it.
        World().Create(CasterComponent{AddEnemy("Wolf", 1, roots)}, AffectedTargetComponent{Hero()}, InstantEffect{},
                       DealDamageTag{}, BackPackDealDamageTag{},
                       Buffer<ModifierAggregatorData>{{StatName::CalculateDamage, 1e6f}});
        ASSERT_TRUE(ComesHome()) << late;
        // A death that was only postponed by the pause would happen within these frames.
        Frames(300);
        EXPECT_GT(Stat(Hero(), "Health"), 0) << late;
        EXPECT_TRUE(IsPlayed()) << late;
    }
}

// Input was disabled in the dungeon, and what would enable it again was destroyed with it.
TEST_F(RunTest, ThePlayerHasControlAtHome) {
    Ask();
    ASSERT_TRUE(ComesInto("Roots", roots));
    bool hasControl = true;
    auto hears = Get<SignalBus>().Subscribe<PlayerInputStateSignal>(
        [&](const PlayerInputStateSignal& input) { hasControl = input.Enable; });
    // This signal reaches the subscriber above and sets the flag to false. Only a later signal
    // that enables input can make it true again.
    Get<SignalBus>().Fire(PlayerInputStateSignal{false});
    run.RequestOutDungeon(false);
    ASSERT_TRUE(ComesHome());
    EXPECT_TRUE(hasControl);
}

// A screen that the run has covered would otherwise stay in the list of open screens forever.
TEST_F(RunTest, AtHomeOnlyTheMainScreenIsOpen) {
    auto& screens = Get<ScreenManager>();
    screens.OpenScreen(*ScreenClass::Find("GameModeScreenPresenter")).Forget();
    Frames(30);
    Ask();
    ASSERT_TRUE(ComesInto("Roots", roots));
    // The screen opened before the run is still in the list, covered by the one of the dungeon.
    EXPECT_EQ(screens.ActiveScreens().size(), 2u);
    // Watches each change of the active screen during the return: the main screen must not appear
    // while the run still counts as going on.
    auto opens = screens.CurrentActiveScreen.Subscribe([&](const ScreenManager::AnyScreen& screen) {
        EXPECT_FALSE(run.IsOnDungeon && dynamic_cast<IMainPlayScreen*>(screen.get()));
    });
    run.RequestOutDungeon(false);
    ASSERT_TRUE(ComesHome());
    Frames(60);
    ASSERT_EQ(screens.ActiveScreens().size(), 1u);
    EXPECT_TRUE(dynamic_cast<IMainPlayScreen*>(screens.ActiveScreens().front().get()));
    EXPECT_TRUE(canvas->GetInChildren<DungeonMinimap>(true)->mapContainer->Children().empty()) << "of the last run";
}

TEST_F(RunTest, ItsMusicEndsWithTheScene) {
    Ask();
    ASSERT_TRUE(ComesInto("Roots", roots));
    EXPECT_TRUE(IsHeard("BGM/dungeon_bgm.wav"));
    UnloadScene();
    // Gives the music time to fade out.
    Frames(120);
    EXPECT_FALSE(IsHeard("BGM/dungeon_bgm.wav"));
}

// As for the next tower floor or Defender stage.
TEST_F(RunTest, ARunGoesOnInItsNextPart) {
    Ask();
    ASSERT_TRUE(ComesInto("Roots", roots));
    const int before = Owned("gold");
    Find("gold", 7);
    // Asks for the next part from inside a run. The swap flag marks it as a continuation and not
    // as a new entry from the open world.
    World().Create(EnterDungeonRequest{.DungeonId = "HollowOakDeep",
                                       .SceneId = "DungeonHolder",
                                       .DungeonBlueprintMapping = "HollowOakDeep_Rooms",
                                       .FromEGameMode = EGameMode::Dungeon,
                                       .IsRoomSwap = true});
    ASSERT_TRUE(ComesInto("RootsDeep", {0, 0, 2095}));
    // The loot of the first part is paid at the change, while the run continues.
    EXPECT_EQ(Owned("gold"), before + 7);
    EXPECT_TRUE(run.IsOnDungeon);
    run.RequestOutDungeon(false);
    ASSERT_TRUE(ComesHome()) << "where the first part has begun";
    // Unchanged since the swap: leaving must not pay the first part's loot a second time.
    EXPECT_EQ(Owned("gold"), before + 7);
}

// A popup has opened by itself after the return, and the next run is started from there: the world was paused since.
TEST_F(RunTest, ARunBeginsWhenTheLastOneIsOver) {
    Ask();
    ASSERT_TRUE(ComesInto("Roots", roots));
    run.RequestOutDungeon(false);
    ASSERT_TRUE(Comes([&] { return !run.IsOnDungeon; }));
    // The screen pauses the world while the old run still waits to be unloaded, which is the state
    // the next wait confirms.
    Get<ScreenManager>().OpenScreen(*ScreenClass::Find("GameModeScreenPresenter")).Forget();
    ASSERT_TRUE(Comes([&] { return World().Any<Present<PendingUnloadDungeonRequest>>(); }));
    // The new request now meets the pending unload. It has to wait, and the old run's cleanup must
    // not erase what the new one sets.
    Ask();
    Frames(3);
    Get<ScreenManager>().CloseCurrentScreen().Forget();
    ASSERT_TRUE(ComesInto("Roots", roots));
    // These three values would be back to those of the open world if the old run were cleaned up
    // after the new one had begun.
    EXPECT_EQ(GameModeManager::CurrentGameMode, EGameMode::Dungeon);
    EXPECT_FALSE(GameModeManager::IsOpenWorld(World()));
    EXPECT_EQ(World().GetSingle<TravelStateData>().RewardPoolId, "hollow_oak_reward");
    run.RequestOutDungeon(false);
    EXPECT_TRUE(ComesHome());
}

TEST_F(RunTest, ANextPartThatDoesNotExistLeadsHome) {
    Ask();
    ASSERT_TRUE(ComesInto("Roots", roots));
    // Collects what is logged from here on, so that the test can demand exactly one error and not
    // a series of them.
    Log::Capture errors;
    World().Create(EnterDungeonRequest{.SceneId = "Nowhere", .FromEGameMode = EGameMode::Dungeon, .IsRoomSwap = true});
    ASSERT_TRUE(ComesHome());
    EXPECT_TRUE(Comes([&] { return IsPlayed() && !transitions.IsCovering(); }));
    EXPECT_EQ(errors.Count(Log::Level::Error), 1u);
}

TEST_F(RunTest, ALayoutThatDoesNotExistLeadsHome) {
    Log::Capture errors;
    Ask("Nowhere");
    // Right after the request the hero is still outside in the open world, so ComesHome would
    // succeed before anything had happened.
    Frames(10);
    ASSERT_TRUE(ComesHome());
    EXPECT_EQ(errors.Count(Log::Level::Error), 1u);
}

// The program is closed during a run. The loot is restored from the save.
TEST_F(RunTest, AClosedProgramLosesNothing) {
    int won = 0;
    auto hears = Get<SignalBus>().Subscribe<TrackingQuestSignal>(
        [&](const TrackingQuestSignal& deed) { won += deed.RequirementType == "complete_dungeon"; });
    // The run is set up by hand, without scene or rooms, because only its loot and its outcome
    // matter here.
    run.SetDungeonState(true);
    World().EditSingle<TravelStateData>().RewardPoolId = "hollow_oak_reward";
    Find("gold", 20);
    auto axe = Get<AssetService>().GetItemModel("W_Axe", Rarity::Rare, 3, 1);
    // A fixed id, so that this very axe can be found again after loading.
    axe->Id = "that axe";
    Get<SignalBus>().Fire(CollectItemSignal{axe});
    // Marks the run as won before the snapshot is taken. The restored run therefore has to pay the
    // reward and report the quest, too.
    run.OnComplete();
    const std::string save = JsonText(run.GetCachedLootSnapshot());

    auto& loot = Get<DungeonLootManager>();
    *loot.Data = ReadJson<DungeonLoot>(save);
    const int before = Owned("gold");
    run.Initialize();
    Frames(3);
    // 20 gold were found, and at least 120 more come from the reward pool named above.
    EXPECT_GE(Owned("gold"), before + 20 + 120) << "with the reward of the oak";
    ASSERT_TRUE(Get<InventoryManager>().HaveItem("that axe"));
    // The power has to be calculated again after loading; an axe that was merely copied into the
    // bag could have none.
    EXPECT_GT(Get<InventoryManager>().GetSpecificItem("that axe")->CurrentPower, 0);
    EXPECT_EQ(won, 1);
    // The first call has used up the saved loot, so a second start must not pay or report it
    // again.
    run.Initialize();
    EXPECT_EQ(won, 1) << "once";
}

namespace {
// Adds a gate to the world and lets the hero walk in and out of its ring. The gate can be loaded
// again within a test, as happens when its region is left and entered.
struct GateTest : RunTest {
    GateTest() { LoadGate(); }
    void LoadGate() {
        // Finds the factory by asking each one whether it handles this id, the same way for the
        // first gate and for a reloaded one.
        for (auto& factory : InjectionUtils::GetCurrentContainer().ResolveAll<IPOIElementEntityFactory>()) {
            if (factory->CanHandle("HollowOak"))
                gate = World().Instantiate(factory->CreateEntity(World(), {"HollowOak"}, {}, {}));
        }
        Frames(10);
    }
    // Inside is one step from the middle of the ring; outside is the usual starting point, almost
    // 6 away.
    void Stand(bool inside) { World().Edit<LocalTransform>(Hero()).Position = inside ? Vector3{1, 0, 0} : outside; }
    Entity gate;
};
} // namespace

TEST_F(GateTest, HoldsNobodyWhenItHasGone) {
    Stand(true);
    // While the gate counts down, the hero carries this tag. The test needs it on him before the
    // gate disappears.
    ASSERT_TRUE(Comes([&] { return World().IsOn<InitAccessingZoneTag>(Hero()); }, 3));
    World().Destroy(gate); // the region is unloaded
    Frames(3);
    EXPECT_FALSE(World().IsOn<InitAccessingZoneTag>(Hero())) << "he could touch nothing any more";
}

// The hero returns to where he has left, which may be the ring of a gate that is open again.
TEST_F(GateTest, WaitsUntilAReturnedHeroHasSteppedOut) {
    auto enters = [] { return GameModeManager::CurrentGameMode == EGameMode::Dungeon; };
    Stand(true);
    ASSERT_TRUE(Comes(enters, 3));
    ASSERT_TRUE(ComesInto("Roots", roots));
    World().Destroy(gate); // unloaded with its region
    // The new gate knows nothing of the earlier visit. It has to notice by itself that the hero
    // was already in its ring when he arrived.
    LoadGate();
    run.RequestOutDungeon(false);
    // ComesHome does not fit here, as it expects the usual starting point. This hero returns into
    // the ring from which he left.
    ASSERT_TRUE(Comes([&] { return !run.IsOnDungeon && IsAt({1, 0, 0}) && GameModeManager::IsOpenWorld(World()); }));
    // Ends the cooldown, so that the hero's unbroken stay in the ring is the one thing left to
    // hold the gate back.
    Clock::Advance(301);
    EXPECT_FALSE(Comes(enters, 5));
    Stand(false);
    Frames(10);
    Stand(true);
    EXPECT_TRUE(Comes(enters, 3));
}

TEST_F(GateTest, TakesWhoStandsInItUndisturbed) {
    Stand(true);
    Frames(60);
    Stand(false);
    Frames(10);
    Stand(true);
    // 60 frames and 90 frames would be enough together, but not each for itself. Stepping out has
    // to reset the wait.
    Frames(90);
    EXPECT_EQ(GameModeManager::CurrentGameMode, EGameMode::Normal) << "he has to begin anew";

    const Entity wolf = AddEnemy("Wolf", 1, {2, 0, 0});
    // He has now stood there for 150 frames without a break, so only the wolf can be what keeps
    // the gate from taking him.
    Frames(60);
    EXPECT_EQ(GameModeManager::CurrentGameMode, EGameMode::Normal) << "not while enemies are around";
    World().Destroy(wolf);
    ASSERT_TRUE(Comes([&] { return GameModeManager::CurrentGameMode == EGameMode::Dungeon; }, 3));
    ASSERT_TRUE(ComesInto("Roots", roots));
    run.RequestOutDungeon(false);
    ASSERT_TRUE(Comes([&] { return !run.IsOnDungeon && IsAt({1, 0, 0}) && GameModeManager::IsOpenWorld(World()); }));

    // The cooldown runs now. A hero who waits in the ring enters when it is over.
    EXPECT_FALSE(World().IsOn<ActivedPOIComponent>(gate));
    EXPECT_TRUE(Get<UserCommonManager>().TryGetSpawnerTime("HollowOak"));
    Stand(false);
    Frames(10);
    Stand(true);
    // More than twice the 90 frames of before and with no enemy near, so it is the cooldown that
    // holds him back.
    Frames(200);
    EXPECT_EQ(GameModeManager::CurrentGameMode, EGameMode::Normal);
    // The hero does not move. The gate has to notice the end of the cooldown while he is standing
    // in it.
    Clock::Advance(301);
    EXPECT_TRUE(Comes([&] { return GameModeManager::CurrentGameMode == EGameMode::Dungeon; }, 3)) << "and once more";
}

} // namespace Game
