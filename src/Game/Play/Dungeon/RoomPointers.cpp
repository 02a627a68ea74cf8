// Off-screen pointers in a dungeon: to the last enemies of a room, then to portals that lead to rooms not cleared yet.

#include "Game/Play/Dungeon/Rooms.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/POISpawnerSystem/Components.h"

namespace Game {

namespace {

// `Mark` is the tag that tells these pointers from those of other systems.
template<class Mark> void Point(World& world, Entity target, PointerTargetType type, bool isWanted) {
    // `Mark` also records whether the pointer is already there, so entities change only when the
    // wish changes. The two general pointer tags are removed only from a target that has `Mark`,
    // which leaves alone those that other systems put on a target without it.
    if (isWanted == world.Has<Mark>(target)) return;
    if (isWanted) {
        world.Add(target, Mark{}, PointerTargetTag{}, PointerTargetTypeComponent{type});
    } else {
        world.Remove<Mark>(target);
        world.Remove<PointerTargetTag>(target);
        world.Remove<PointerTargetTypeComponent>(target);
    }
}

// Id of the current room. Empty outside of dungeons.
const std::string& CurrentRoom(const DungeonGameState& dungeon) {
    // The function returns a reference, so the empty id needs an object that outlives the call.
    static const std::string none;
    return dungeon.IsOnDungeon && dungeon.CachedRequestRoom ? dungeon.CachedRequestRoom->RoomId : none;
}

class DungeonClearRoomPortalPointerSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    explicit DungeonClearRoomPortalPointerSystem(const DungeonGameState& dungeon) : dungeon(dungeon) {}
    void OnCreate() override { Require<PortalElementComponent>(); }

    void OnUpdate() override {
        const std::string& here = CurrentRoom(dungeon);
        const bool isQuiet = !here.empty() && dungeon.IsFinishRoom(here);
        const Name room = here;
        // Locked portals are passed over: here they neither get a pointer nor lose one.
        ForEach<Without<PortalLockComponent>>([&](Entity who, const PortalElementComponent& portal) {
            // Once the hero is in another room, `portal.RoomId == room` fails for the portals left
            // behind, and their pointers are removed.
            const bool isWanted = isQuiet && portal.RoomId == room && !portal.IsOut &&
                                  !dungeon.IsFinishRoom(portal.TargetRoomId.ToString());
            Point<DungeonPortalPointerTag>(world, who, PointerTargetType::DungeonPortal, isWanted);
        });
    }

private:
    const DungeonGameState& dungeon;
};

class DungeonLowEnemyPoiPointerSystem final : public System {
public:
    // `EntitiesClearSystem` records this frame's kills, so running after it drops the pointers in
    // the frame in which the last enemy falls.
    static constexpr auto Order = In<WayfarSimulationGroup>.Last().After<EntitiesClearSystem>();
    static constexpr float REMAINING_ENEMY_THRESHOLD = 0.1f; // share of the room's enemies

    explicit DungeonLowEnemyPoiPointerSystem(const DungeonGameState& dungeon) : dungeon(dungeon) {}
    void OnCreate() override { Require<DungeonEntitySpawner>(); }

    void OnUpdate() override {
        const std::string& here = CurrentRoom(dungeon);
        const bool areFew = !here.empty() && ShouldTrack(here);
        const Name room = here;
        // The pointer sits on the spawner, not on an enemy. The loop also runs when `areFew` is
        // false, since that is how earlier pointers are removed.
        ForEach<IncludeDisabled>(
            [&](Entity who, const DungeonEntitySpawner& spawner, const SpawnerStateComponent& state) {
                Point<DungeonEnemyPoiPointerTag>(world, who, PointerTargetType::DungeonEnemyPoi,
                                                 areFew && spawner.OwnerRoomId == room && !state.IsCleared);
            });
    }

private:
    bool ShouldTrack(const std::string& room) const {
        const int total = dungeon.GetTotalEnemyCount(room), left = total - dungeon.GetCurrentEnemyKillCount(room);
        // Of 20 enemies, 2 left give 0.1 and are shown, 3 left give 0.15 and are not. In a room of
        // 9 or fewer even the last one is a share above 0.1, so no pointer appears. Checking
        // `left` first avoids dividing by a total of zero.
        return left > 0 && static_cast<float>(left) / static_cast<float>(total) <= REMAINING_ENEMY_THRESHOLD;
    }

    const DungeonGameState& dungeon;
};

} // namespace

void RegisterRoomPointers(SystemList& systems) {
    systems.Add<DungeonClearRoomPortalPointerSystem, DungeonLowEnemyPoiPointerSystem>();
}

} // namespace Game
