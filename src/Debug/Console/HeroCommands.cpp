/*
 * Commands that act on the hero, the camera and the dungeon in the current world. They resolve
 * services and entities when they run, and throw a readable error if the world, hero or camera is
 * absent. Most changes are requests, either components or entities put into the world, which its
 * systems carry out later, so a command can end before its effect is visible. Commands that return
 * a task hold up the next command until it is done.
 */
#include "Debug/Console/CheatToolServices.h"
#include "Debug/Console/Commands.h"
#include "Engine/Async/Loop.h"
#include "Engine/Scene/EntityScene.h"
#include "Engine/UI/EventSystem.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Play/Story/OpeningStory.h"
#include "Game/Rules/Services/RewardVfxCollectServices.h"
#include "Game/World/CommonSystems/EnemyPrefabFactory.h"
#include "Game/World/GameMode/Components.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/TeleportFlow/Components.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/WorldController/WayfarWorldController.h"

namespace Debug {

namespace {

CameraController& Eye() {
    if (auto* camera = SingleView<CameraController>(PlayedWorld())) return *camera;
    throw Error("There is no camera yet");
}

// Throws for a hero without health. The dungeon commands call it before they change anything.
void RequireStandingHero() {
    if (PlayedWorld().Get<StatHashMap>(PlayedHero()).Current(StatName::Health) <= 0) throw Error("The hero has fallen");
}

// Moves the hero after a second, when the ground there has loaded. The camera goes ahead.
void MoveHeroLater(Vector3 place) {
    World& world = PlayedWorld();
    const Entity hero = PlayedHero();
    // Fetched before the request is added, so without a camera the command fails and the hero
    // stays where he is.
    CameraController& eye = Eye();
    world.Add(hero, RequestMovePlayerAfterDelay{place, world.Time().Elapsed, 1});
    // Looks up the hero's figure when it is called, not now, since the link may have changed or
    // gone while the camera was under way.
    auto follow = [&eye, &world, hero] {
        const auto* figure = world.Find<GameObjectHybridLink>(hero);
        if (figure && figure->Value) eye.SetTrackingTarget(*figure->Value, false);
    };
    eye.LookAtPosition(place, follow, 0.5f).Forget();
}

// Besides making the delayed request, writes the position at once. MoveToPracticeRoom doesn't; it
// starts loading the room's scene instead.
void MoveHero(float x, float y, float z) {
    MoveHeroLater({x, y, z});
    PlayedWorld().Edit<LocalTransform>(PlayedHero()).Position = {x, y, z};
}

void MoveToPracticeRoom() {
    MoveHeroLater({-72, 0, 380});
    LoadEntityScene(PlayedWorld(), SceneId::Of("PracticeScene"));
}

// Moves the camera until the screen is touched.
Task<> MoveCamera(float x, float y, float z) {
    // Held as a Ref, because the camera can vanish during the wait; it is tested again before the
    // way back.
    Ref<CameraController> eye = Eye();
    eye->FreeMoveToPosition({x, y, z}, 1).Forget();
    auto isTouched = [] { return EventSystem::Current().PressedThisFrame(); };
    // Skips the current frame, so that a press already under way doesn't end the view immediately.
    co_await NextFrame();
    co_await Until(isTouched);
    if (eye) eye->TransitToPrevious();
}

// Joins one text member of each record with ", ", for error messages that list the valid ids.
template<class Records>
std::string Names(const Records& records, std::string std::ranges::range_value_t<Records>::*id) {
    std::string names;
    for (const auto& record : records) names += (names.empty() ? "" : ", ") + record.*id;
    return names;
}

// Row, layout and start room are all looked up before anything is changed, so a wrong id leaves
// table and world as they were. Without a start room the layout is used as loaded.
void EnterDungeonRoom(const std::string& rowId, const std::string& layoutId, const std::string& startRoomId) {
    RequireStandingHero();
    const DungeonRoomRecord* row = Get<DungeonRoomBlueprint>().TryGetValue(rowId);
    if (!row) throw Error("[CheatTool] DungeonRoomBlueprintId '{0}' not found.", rowId);
    const auto found = row->Layouts.find(layoutId);
    if (found == row->Layouts.end()) {
        std::string known;
        for (const auto& [id, layout] : row->Layouts) known += (known.empty() ? "" : ", ") + id;
        throw Error("[CheatTool] LayoutId '{0}' not found in '{1}'. Available: {2}", layoutId, rowId, known);
    }
    if (!startRoomId.empty()) {
        auto& layout = const_cast<LayoutRecord&>(found->second); // changes the loaded table until it is read again
        const auto start = std::ranges::find(layout.DungeonRooms, startRoomId, &DungeonRoomGroup::RoomId);
        if (start == layout.DungeonRooms.end())
            throw Error("[CheatTool] RoomId '{0}' not found in layout '{1}'. Available: {2}", startRoomId, layoutId,
                        Names(layout.DungeonRooms, &DungeonRoomGroup::RoomId));
        // Compares addresses, so exactly one room becomes the centre even if an id occurs twice,
        // and the former centre is cleared in the same pass.
        for (DungeonRoomGroup& room : layout.DungeonRooms) room.IsCenter = &room == &*start;
        // A start room without portals leaves the layout's first portal as it was.
        if (!start->Portraits.empty()) layout.FirstPortal = start->Portraits.front().PortalId;
        Log::Info("[CheatTool] Overriding start room to '{0}'", startRoomId);
    }
    // The scene is that of the first dungeon record, whatever room was asked for, so that table
    // must not be empty.
    PlayedWorld().Create(EnterDungeonRequest{.DungeonId = rowId,
                                             .LayoutId = layoutId,
                                             .SceneId = Get<DungeonBlueprint>().begin()->second.DungeonSceneId,
                                             .DungeonBlueprintMapping = rowId,
                                             .FromEGameMode = EGameMode::Dungeon});
    Log::Info("[CheatTool] Loading dungeon room: {0} / {1}", rowId, layoutId);
}

// Both conditions are checked first, so a refused command closes no screens.
Task<> LeaveDungeon() {
    auto& dungeon = Get<DungeonGameState>();
    if (!dungeon.IsOnDungeon) throw Error("The hero is in no dungeon");
    RequireStandingHero();
    // A paused world can't be left. Closed transitions open by themselves, a screen may not.
    if (PlayedWorld().GetSingle<CurrentGameState>().Value != GameStates::InGame &&
        EventSystem::Current().IsListening()) {
        // Awaited, so that the screens are gone before the game resumes and the request to leave
        // is made.
        co_await Get<ScreenManager>().CloseAllScreenAsync();
        Get<WayfarWorldController>().ResumeGame();
    }
    dungeon.RequestOutDungeon(false);
}

// Places enemies in a row that leads away from the hero, one unit apart. With the hero at x = 0,
// "Right", distance 10 and amount 3, they stand at x = 10, 11 and 12. An unknown direction gives a
// zero step, which puts them all on the hero's own position.
void SpawnEnemies(const std::string& id, int amount, const std::string& direction, float distance) {
    World& world = PlayedWorld();
    const EnemyRecord& record = Get<EnemyBlueprint>().GetDataById(id);
    const Vector3 step = direction == "Left"     ? Vector3{-1, 0, 0}
                         : direction == "Right"  ? Vector3{1, 0, 0}
                         : direction == "Top"    ? Vector3{0, 0, -1}
                         : direction == "Bottom" ? Vector3{0, 0, 1}
                                                 : Vector3();
    Vector3 place = world.Get<LocalTransform>(PlayedHero()).Position + step * distance;
    for (int i = 0; i < amount; ++i, place += step) {
        const Entity enemy =
            Get<EnemyPrefabFactory>().CreateEntity(world, {record, 1}, {"practiceSpawner", place, "practiceEnemy", 30});
        world.Edit<LocalTransform>(enemy).Position = place;
    }
}

// Takes the id by value, since the console's copy is gone once the task has been returned. The
// temporary object marks where the reward flies from.
Task<> FlyReward(std::string assetId, int amount) {
    Ref<Object> source = Object::Create("Source", Get<ScreenManager>().CurrentOverlayRoot);
    source->Add<RectTransform>();
    AssetList assets{std::make_shared<Asset>(assetId, static_cast<float>(amount), "Currency")};
    co_await Get<RewardVfxCollectServices>().PlayRewardAnimation(assets, *source);
    // The object may have been destroyed with its overlay during the animation.
    if (source) source->Destroy();
}

} // namespace

// MoveCameraToPos forgets its task, so commands after it run while the camera is still away.
// OutCurrentDungeon and SpawnVFxCollectReward return theirs and are awaited.
Commands HeroCommands() {
    return {
        {"PlayerDeathMainStory", "",
         [] {
             // Tested first, so that outside the opening story the player reads a clear message
             // and nothing is fired.
             if (!Get<SignalBus>().IsDeclared<PlayerDeathOnMainStorySignal>())
                 throw Error("This is not the opening story");
             Fire<PlayerDeathOnMainStorySignal>();
         }},
        {"SetPlayerHealth", "health",
         [](float health) {
             StatDataElement* stat = PlayedWorld().Edit<StatHashMap>(PlayedHero()).Find(StatName::Health);
             if (stat) stat->SetOverrideValue(health); // a negative value ends the override
         }},
        {"PlayerImmortal", "enabled=true", [](bool enabled) { Get<CheatToolServices>().PlayerImmortal(enabled); }},
        {"OutCurrentDungeon", "", LeaveDungeon},
        {"SetGameStatus", "status",
         [](bool status) {
             auto& worlds = Get<WayfarWorldController>();
             // True resumes the game, false pauses it.
             status ? worlds.ResumeGame() : worlds.PauseGame();
         }},
        {"MovePlayerToPos", "x y z", MoveHero},
        {"MoveCameraToPos", "x y z", [](float x, float y, float z) { MoveCamera(x, y, z).Forget(); }},
        {"MoveToPracticeRoom", "", MoveToPracticeRoom},
        {"MoveToDungeonRoom", "dungeonRoomBlueprintId layoutId startRoomId=", EnterDungeonRoom},
        {"SpawnEnemy", "id:Enemy amount:1..200 direction=Right distance=10", SpawnEnemies},
        {"CreateTelepost", "", [] { Get<TeleportManager>().OpenPortal(); }},
        {"SpawnVFxCollectReward", "assetId:Resource amount", FlyReward},
    };
}

} // namespace Debug
