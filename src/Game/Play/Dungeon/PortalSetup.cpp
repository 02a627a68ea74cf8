// Links the portals of the room that the hero enters. Waits until the room is loaded.

#include "Engine/Base/Log.h"
#include "Engine/Scene/EntityScene.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Play/Dungeon/PortalView.h"
#include "Game/Play/Dungeon/Rooms.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/TeleportFlow/Components.h"

namespace Game {

// Once the arrival point and the views of the room's portals are there, `SetupPortalSystem` writes
// the layout's targets into the portals, moves the hero and hands the room's spawner links on in a
// `DungeonPoiMappingData` entity. Until then it returns before touching portals or hero, and the
// request stays for the next update. The `PortalViewMono` methods only show or hide a portal and
// play its animations.
void PortalViewMono::SetData(bool isThere) {
    skeletonAnimation->Owner().SetActive(isThere);
    txtInfo->Owner().SetActive(isThere);
    txtInfo->Value.clear();
}

// `change` plays once and `rest` then loops. Both use track 0, so the loop waits for the change to
// end.
void PortalViewMono::Play(std::string_view change, std::string_view rest) {
    skeletonAnimation->Animation().Set(0, change, false);
    skeletonAnimation->Animation().Queue(0, rest, true);
}

class SetupPortalSystem final : public System {
public:
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>.After<PlayerEnterRoom>();

    explicit SetupPortalSystem(DungeonGameState& dungeon) : dungeon(dungeon) {}

    void OnCreate() override {
        // `OnUpdate` relies on both: it uses the request and the hero without testing whether they
        // exist.
        Require<CharacterTag>();
        Require<PlayerEnterRoomRequest>();
    }

    void OnUpdate() override {
        std::shared_ptr<PlayerEnterRoomRequest> request; // the latest one
        ForEach<With<PlayerEnterRoomRequest>>([&](Entity who) { request = world.Share<PlayerEnterRoomRequest>(who); });
        const Arrival arrival = FindArrival(*request);
        if (!arrival.Section) return;
        const Name roomId = world.Get<DungeonRoomTag>(arrival.Section).RoomId;
        const auto& rooms = request->LayoutRecord->DungeonRooms;
        auto room = std::ranges::find_if(rooms, [&](const auto& one) { return roomId == Name(one.RoomId); });
        // `FindPortals` also fills `portals`, which the steps below use, so it has to run before
        // them. On either failure the request is kept.
        if (room == rooms.end() || !FindPortals(arrival.Section)) return;

        // A room without linked spawners has none whose defeat could finish it, so it counts as
        // finished on arrival.
        if (room->PoiLinked.empty()) dungeon.ForceFinishRoom(room->RoomId);
        // All are hidden first and `Lead` then shows the active ones. A portal that the layout
        // does not mention therefore stays hidden.
        for (Entity portal : portals) Show(portal, false);
        for (const PortraitRecord& row : room->Portraits) Lead(row, roomId, *request, arrival.Section);
        Place(*request, arrival.Place);
        // Older requests are dropped as well, or they would set up their rooms in the next update.
        // The shared pointer keeps the used one alive until the method ends.
        ForEach<With<PlayerEnterRoomRequest>>([&](Entity served) { world.Destroy(served); });

        Buffer<DungeonPoiLinkElement> links;
        for (const auto& [place, spawner] : room->PoiLinked) links.push_back({place, spawner});
        world.Create(DungeonPoiMappingData{roomId, room->HasBoss, arrival.Section, arrival.Place}, std::move(links));
    }

private:
    struct Arrival {
        Entity Section; // none: not loaded yet
        Vector3 Place;
    };
    // When a run continues (`IsRoomSwap`) within this distance in metres, the hero stays where he is.
    static constexpr float roomSize = 30;

    // Needs both the number of the subscene and the portal's id to match, and the first match
    // wins. Without one, `Section` stays empty and the caller waits.
    Arrival FindArrival(const PlayerEnterRoomRequest& request) {
        Arrival found;
        ForEach([&](const SceneSection& from, const Buffer<PortalComponent>& points) {
            if (found.Section || from.Number != request.SubSceneIndex) return;
            auto point = std::ranges::find(points, Name(request.PortalId), &PortalComponent::PortalId);
            if (point != points.end()) found = {from.Section, point->Position};
        });
        return found;
    }

    // False while one of them has no view yet.
    bool FindPortals(Entity section) {
        portals.clear();
        bool areSeen = true;
        ForEach<With<PortalElementComponent>>([&](Entity portal, const SceneSection& from) {
            if (from.Section != section) return;
            portals.push_back(portal);
            // A portal marked as having no view counts as ready; otherwise the room would wait for
            // it forever. A section without portals is ready too.
            areSeen &= world.Has<GameObjectHybridLink>(portal) || world.Has<MissingViewTag>(portal);
        });
        return areSeen;
    }

    void Show(Entity portal, bool isThere) {
        if (auto* view = FindView<PortalViewMono>(world, portal)) view->SetData(isThere);
    }

    void Lead(const PortraitRecord& row, Name roomId, const PlayerEnterRoomRequest& request, Entity section) {
        auto portal = std::ranges::find_if(
            portals, [&](Entity one) { return world.Get<PortalElementComponent>(one).PortalId == Name(row.PortalId); });
        if (portal == portals.end()) return;
        const bool isOut = row.TargetPortal == "out";
        // "out" needs no linked room. Any other target needs one: target "b" with room "r2" is
        // active, while "b" without a room is not.
        const bool isActive = isOut || (!row.TargetPortal.empty() && !row.RoomLink.empty());
        // Filled in for inactive portals as well. `PortalTriggerSystem` later takes the target and
        // the section to unload from here, and the lock systems compare the room id.
        world.Edit<PortalElementComponent>(*portal) = {request.DungeonBlueprintId,
                                                       request.LayoutRecord->LayoutId,
                                                       row.PortalId,
                                                       roomId,
                                                       row.RoomLink,
                                                       row.TargetPortal,
                                                       isOut,
                                                       section};
        if (!isActive) Commands<EndSimulation>().SetEnabled(*portal, false);
        Show(*portal, isActive);
    }

    void Place(const PlayerEnterRoomRequest& request, Vector3 place) {
        const Entity hero = world.SingleOrNone<With<CharacterTag>>();
        // In a continued run a hero 12 m from the arrival point stays, and one 45 m away is moved.
        // Without `IsRoomSwap` he is moved at any distance.
        if (request.IsRoomSwap && Distance(world.Get<LocalTransform>(hero).Position, place) < roomSize) return;
        world.Add(hero, RequestMovePlayerAfterDelay{place, Time().Elapsed, 0.5f});
    }

    DungeonGameState& dungeon;
    std::vector<Entity> portals; // of the current room
};

void RegisterPortalSetup(SystemList& systems) {
    RegisterComponents<PortalViewMono>();
    systems.Add<SetupPortalSystem>();
}

} // namespace Game
