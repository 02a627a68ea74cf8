// Each step that POI scripts can use, at an active POI.

#include "Engine/Inject/SignalBus.h"
#include "Engine/Scene/Template.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/POIModule/POIModule.h"
#include "Game/World/POIModule/PoiViews.h"
#include "Game/World/POIModule/Signals.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/View/VisualController.h"
#include "Support/Worlds.h"

#include <set>

namespace Game {
namespace {

using State = PoiCommonComponent::State;

// Tries script steps one at a time by writing a small POI record as JSON and playing it. Place
// stores the record and creates the POI, Begin moves the hero into the ring so that the
// OnActiveActions run, and the test then looks at enemies, views or components. Initial actions
// have already run when Place returns, which lets a test compare the state before and after Begin.
// Steps find their targets by tag, mostly "here", the same word that the goals use to count kills.
struct StepsTest : WorldsTest {
    StepsTest() {
        hero = AddHero({60, 0, 0});
        heard = Get<SignalBus>().Subscribe<PoiEncounterSignal>(
            [this](const PoiEncounterSignal& signal) { results.push_back(signal.Result); });
    }

    // A POI with one step. `words`: JSON of the step; `first`: JSON of the initial actions.
    Entity Place(const std::string& words, const std::string& first = "",
                 std::vector<Blueprints::TaskInfo> changes = {}) {
        // Each call replaces the record "here", so it must be written before the factory reads it
        // a few lines below.
        Get<POIBlueprint>().PoiRecords["here"] =
            ReadJson<PoiRecord>(R"({"InitialActions": [)" + first + R"(], "Tasks": [{"TaskEntity": [{
                "$type": "TaskOverrideInfoAuthoring", "TaskRequirement": {"$type": "AutoActiveOnStartTag"},)" +
                                words + "}]}]}");
        const PoiBlueprintRecord row{.Id = "Poi_here",
                                     .ActiveRange = 12,
                                     .TriggerRange = 3,
                                     .CancelTime = 8,
                                     .Type = "here",
                                     .ModelAssetPath = "Poi_Trick",
                                     .TaskInfos = std::move(changes)};
        spawner = World().Create(LocalTransform{}, WorldTransform{});
        const Entity made = World().Instantiate(Get<MapEventPoiFactory>().CreateEntity(World(), row, "1"));
        World().Add(made, PoiOwnerComponent{spawner, 0});
        Frames(8);
        return made;
    }
    // Overrides one value of one step, found by the name of its type. Step -1 means the initial
    // actions and 0 the first task: Change(0, "CreateEnemy", "4") turns the level 1 of the script
    // into 4.
    static Blueprints::TaskInfo Change(int step, const std::string& word, const std::string& value) {
        Blueprints::TaskInfo info{.TaskId = step};
        info.OverrideProperties[word] = {word, value};
        return info;
    }
    void Go(float x) {
        World().Edit<LocalTransform>(hero).Position = {x, 0, 0};
        Frames(2);
    }
    // An ASSERT needs a void function and leaves only this one, so a POI that doesn't begin is
    // reported but the calling test goes on. The last frames give the steps time to act.
    void Begin(Entity place) {
        Go(1);
        ASSERT_TRUE(Comes([&] { return World().IsOn<ActivatedState>(place); }, 2));
        Frames(5);
    }
    void Fall(Entity who) {
        World().CommandsAt<EndFixedStep>().AddSwitched(who, DeathTag{}, true);
        Frames(3);
    }
    // Collects the entities first, so that the caller can kill or destroy them without changing
    // the world in the middle of a query.
    template<class... Terms> std::vector<Entity> All() {
        std::vector<Entity> all;
        World().ForEach<Terms...>([&](Entity who) { all.push_back(who); });
        return all;
    }

    Entity hero, spawner;
    std::vector<State> results;
    Subscription heard;
};

// A goal that no test fulfils, since none creates an enemy called Nobody. The POI stays active for
// as long as the test looks at it.
constexpr char Never[] = R"("TaskGoal": {"$type": "KillRequireEnemyTag", "SpecificContextTagIfNotCheckTotal": "here",
                                         "KillEnemyRequirements": [{"EnemyName": "Nobody", "KillCount": 1}]})";

} // namespace

TEST_F(StepsTest, GuardsWakeWhenTheHeroBegins) {
    Entity place =
        Place(std::string(R"("OnActiveActions": [{"$type": "AddEnemyAggro", "TargetTag": "here"}], )") + Never,
              R"({"$type": "InitializeEnemiesWithoutAggro", "TargetTag": "here", "EnemySpawnerId": "x"})",
              {Change(-1, "InitializeEnemiesWithoutAggro", "Spawner_Mill_3")});
    auto guards = All<With<EnemyTag, DisableAggroTag>>();
    // The script names the spawner "x"; that two guards stand here shows that the change to
    // Spawner_Mill_3 was used.
    ASSERT_EQ(guards.size(), 2u);
    EXPECT_EQ(World().Get<PoiOwnerComponent>(guards[1]).Owner, place);
    Begin(place);
    EXPECT_EQ(All<With<DisableAggroTag>>().size(), 0u);
    // The same two guards are still there: waking them removes a tag and doesn't create them anew.
    EXPECT_EQ(All<With<EnemyTag>>().size(), 2u);
    World().Destroy(place);
    Frames(3);
    // The guards belong to the POI, so destroying it must take them along even though nobody has
    // killed them.
    EXPECT_EQ(All<With<EnemyTag>>().size(), 0u);
}

TEST_F(StepsTest, OneWhoComesAloneIsCountedForThePlace) {
    Entity place = Place(R"("OnActiveActions": [{"$type": "CreateEnemy", "EnemyStatId": "HumPost", "EnemyLevel": 1,
                                                 "TargetTag": "here"}],
        "TaskGoal": {"$type": "KillRequireEnemyTag", "SpecificContextTagIfNotCheckTotal": "here",
                     "KillEnemyRequirements": [{"EnemyName": "HumPost", "KillCount": 1}]})",
                         "", {Change(0, "CreateEnemy", "4")});
    Begin(place);
    auto enemies = All<With<EnemyTag>>();
    ASSERT_EQ(enemies.size(), 1u);
    // The script says 1, the row's change says 4, and the change wins.
    EXPECT_EQ(World().Get<EnemyTag>(enemies[0]).Level, 4);
    EXPECT_EQ((All<With<ColumnTag, Poi4TotemTag>>()), enemies) << "it is a totem, for quests and for abilities";
    Fall(enemies[0]);
    ASSERT_TRUE(Comes([&] { return !results.empty(); }, 1));
    EXPECT_EQ(results.back(), State::Complete);
}

TEST_F(StepsTest, WavesComeAndGoWithThePlace) {
    Entity place =
        Place(R"("OnActiveActions": [{"$type": "CreateSpawner", "SpawnerId": "Wave_Wagon", "TargetTag": "here",
                                                 "IsWaveSpawner": true}],
                            "TaskGoal": {"$type": "ClearEnemyTag"})");
    Begin(place);
    // The enemies come from a spawner that the step creates, so they appear some time after the
    // POI has begun.
    ASSERT_TRUE(Comes([&] { return All<With<EnemyTag>>().size() == 2; }));
    Log::Capture log; // no screen for the toast in this test
    Get<SignalBus>().Fire(ChangeEntrySignal{ChangeEntrySignal::Teleport});
    ASSERT_TRUE(Comes([&] { return !results.empty(); }, 1));
    EXPECT_EQ(results.back(), State::Cancel);
    Frames(5);
    // Failing must remove the enemies of the wave too, or the next try would begin with them.
    EXPECT_EQ(All<With<EnemyTag>>().size(), 0u);

    // Leaves the ring first, so that Begin enters it again and starts a second try.
    Go(60);
    Begin(place);
    Get<SignalBus>().Fire(PlayerRespawnSingal{.heroId = "Arthur", .isRevive = true});
    Frames(5);
    // The one result is the Cancel from the teleport. A respawn that is a revival must not add
    // another.
    EXPECT_EQ(results.size(), 1u) << "he goes on where he fell";
}

TEST_F(StepsTest, OreIsLocked) {
    Entity place =
        Place(std::string(R"("OnActiveActions": [{"$type": "SetupEnemyTagForMinerLock", "TargetTag": "here"}],
        "TaskGoal": {"$type": "KillRequireEnemyTag", "SpecificContextTagIfNotCheckTotal": "here",
                     "KillEnemyRequirements": [{"EnemyName": "miner_lock", "KillCount": 3}]})"),
              R"({"$type": "CreateMinerLockContext", "TargetTag": "here", "HpValue": 1})",
              {Change(-1, "CreateMinerLockContext", "500")});
    auto locks = All<With<EnemyTag>>();
    ASSERT_EQ(locks.size(), 3u);
    // The locks exist from the start, but without a team. The step that runs when the POI begins
    // gives them team 2, which is checked below.
    EXPECT_FALSE(World().Has<TeamOwnerId>(locks[0])) << "nobody can hit it";
    Begin(place);
    for (Entity lock : locks) {
        // 500 comes from the row's change; the script itself says 1.
        EXPECT_EQ(Stat(lock, "Health"), 500);
        EXPECT_EQ(World().Get<TeamOwnerId>(lock).Value, 2);
        // The three locks stand in a circle of radius 4 around the POI.
        EXPECT_NEAR(Length(World().Get<LocalTransform>(lock).Position), 4, 0.01f);
        Fall(lock);
    }
    ASSERT_TRUE(Comes([&] { return !results.empty(); }, 1));
    EXPECT_EQ(results.back(), State::Complete);
}

TEST_F(StepsTest, AStepIsSeenAndHeard) {
    Entity place = Place(std::string(R"("OnActiveActions": [
        {"$type": "PlayAnimation", "AnimationName": "Call", "TargetTag": "here"},
        {"$type": "ShowChatBox", "Message": ["chat_trick_ha"], "Duration": 1, "IsLoop": false, "TargetTag": "here"},
        {"$type": "ResizeCollider", "Range": 5, "ShapeType": 1, "TargetTag": "here"},
        {"$type": "PlayVfxFromTargetToTarget", "VfxPath": "spawnvfx", "FromTargetTag": "here", "ToTargetTag": "there"},
        {"$type": "ChangeAutoFarm", "IsAutoFarm": false}], )") +
                         Never);
    World().Create(LocalTransform{{8, 0, 0}}, WorldTransform{}, TagComponent{"there"}); // neither POI nor collider
    // Shares the tag with the POI but has no view, so the steps for animation, chat box and
    // collider meet a target that lacks what they work on and must pass over it.
    World().Create(LocalTransform{}, WorldTransform{}, TagComponent{"here"});
    Begin(place);
    auto* words = World().Get<GameObjectHybridLink>(place).Value->GetInChildren<UIChatBoxDecor>(true);
    ASSERT_TRUE(words);
    EXPECT_TRUE(words->chatBoxObj->IsSetActive());
    EXPECT_EQ(words->text->text->Value, "Ha! It was only me.");
    EXPECT_TRUE(World().IsOn<DisableIdleModeTag>(hero));
    Frames(70);
    // The chat box has a Duration of 1 and doesn't loop, so after 70 frames, a little over a
    // second, it is hidden.
    EXPECT_FALSE(words->chatBoxObj->IsSetActive());
}

// Both halves of the cage and whoever is in it; the next POI with this view finds it as it was.
TEST_F(StepsTest, AllFiguresOfAViewAreHiddenOrMoved) {
    // Places are measured from the view itself, so two POIs can be compared wherever they stand.
    // The sum shows whether all figures moved: one left behind would make it too small by its
    // share.
    auto figures = [&](Entity place) { // that are shown, and the sum of their places
        const auto& view = World().Get<GameObjectHybridLink>(place).Value;
        std::pair<size_t, float> seen;
        for (const SkeletonView* one : view->GetAllInChildren<SkeletonView>()) {
            ++seen.first;
            seen.second += one->Owner().Position().x - view->Position().x;
        }
        return seen;
    };
    auto script = [](const char* step) {
        return std::string(R"("OnActiveActions": [{"$type": )") + step + R"(, "TargetTag": "here"}], )" + Never;
    };
    Entity place = Place(script(R"("TweenMoveVisualController", "Distance": 2, "Duration": 0.2)"));
    const auto before = figures(place);
    ASSERT_EQ(before.first, 3u);
    Begin(place);
    // The move takes 0.2 seconds, 12 frames; together with the 5 in Begin, these 15 let it finish.
    Frames(15);
    // Three figures move 2 each, so the sum grows by 6.
    EXPECT_NEAR(figures(place).second, before.second + 3 * 2, 0.01f);

    World().Destroy(place);
    Frames(90); // it fades out
    // Takes the hero out of the ring before the next POI is created, so that its figures can be
    // measured before its step runs.
    Go(60);
    place = Place(script(R"("HideEntityView")"));
    // The view was left with its figures moved by 2. Equal values mean that this was undone before
    // the view was used again.
    EXPECT_EQ(figures(place), before);
    Begin(place);
    EXPECT_EQ(figures(place).first, 0u);
}

TEST_F(StepsTest, OneChestIsOpenedAndTheOthersStayClosed) {
    const std::string script =
        std::string(
            R"("OnActiveActions": [{"$type": "PlayAnimation", "AnimationName": "Open", "TargetTag": "here"}], )") +
        Never;
    auto state = [&](Entity place) {
        return World().Get<GameObjectHybridLink>(place).Value->GetInChildren<VisualController>(true)->CurrentState();
    };
    const Entity other = Place(script);
    // Both chests have the same script and the same tag. This one is moved out of the hero's
    // reach, so only the other begins, and its step must not open every chest tagged "here".
    World().Edit<LocalTransform>(other).Position = {-40, 0, 0};
    // Read before anything begins, so the test doesn't need to know the name of the closed state.
    const std::string closed = state(other);
    const Entity place = Place(script);
    Begin(place);
    EXPECT_EQ(state(place), "Open");
    EXPECT_EQ(state(other), closed);
}

TEST_F(StepsTest, FiguresOfOneKindMayDiffer) {
    auto model = Template::Parse(
        "Jar  SetupPoiSkinMono randomSkin=true\n    skeletonAnimation  SkeletonView Address=Chest", "Jar");
    std::set<std::string> worn;
    // The skin is drawn at random for each copy. With three equally likely skins, the chance that
    // 50 draws miss one of them is about 5 in a billion.
    for (int i = 0; i < 50; ++i) worn.insert(model->Instantiate().GetInChildren<SkeletonView>()->Skin);
    EXPECT_EQ(worn, (std::set<std::string>{"chest", "crate", "jar"}));
}

} // namespace Game
