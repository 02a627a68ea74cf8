// Authoring components of dungeon scenes. A room is a section of the scene:
//
//     Room_Roots section=1  DungeonRoomSectionAuthoring roomId=Roots
//         arrivals  PortalAuthoringBuffer             # arrival points: a child for each portal, with its name,
//             Roots_Up                                # and in it the position where the hero lands
//                 spot position=0,0,5.8
//         Roots_Up position=0,0,8  PortalElementAuthoring  ViewAssetPath AddressablePath=Portal
//         points  DungeonPoiBufferAuthoring           # spawn points

#include "Engine/Base/Log.h"
#include "Engine/Scene/EntityScene.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Game/Play/Dungeon/Run.h"
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/GameMode/Components.h"

namespace Game {

namespace {

struct DungeonMarkAuthoring : Component {
    REFLECT(DungeonMarkAuthoring)
};
struct DungeonRoomSectionAuthoring : Component {
    std::string roomId;
    REFLECT(DungeonRoomSectionAuthoring, roomId)
};
struct PortalAuthoringBuffer : Component {
    REFLECT(PortalAuthoringBuffer)
};
struct PortalElementAuthoring : Component {
    REFLECT(PortalElementAuthoring)
};
struct DungeonPoiBufferAuthoring : Component {
    REFLECT(DungeonPoiBufferAuthoring)
};

constexpr float portalRadius = 0.9f;

} // namespace

void RegisterRoomAuthoring() {
    AddConverter<DungeonMarkAuthoring>(
        [](const DungeonMarkAuthoring&, Conversion& to) { to.Add(TagComponent{"Dungeon"}); });
    AddSectionConverter<DungeonRoomSectionAuthoring>(
        [](const auto& room, World& world, Entity section) { world.Add(section, DungeonRoomTag{room.roomId}); });
    AddConverter<DungeonRoomSectionAuthoring>(
        [](const auto& room, Conversion& to) { to.Add(DungeonRoomTag{room.roomId}); });
    AddConverter<PortalAuthoringBuffer>([](const PortalAuthoringBuffer&, Conversion& to) {
        Buffer<PortalComponent> points;
        for (const Object* point : to.Source.Children()) {
            if (point->Children().empty()) {
                Log::Error("{0} does not say where one lands", point->Path());
                continue;
            }
            points.push_back({Name(point->Name), point->Children().front()->Position()});
        }
        to.Add(std::move(points));
    });
    AddConverter<PortalElementAuthoring>([](const PortalElementAuthoring&, Conversion& to) {
        to.Add(PortalElementComponent{.PortalId = to.Source.Name});
        AddHeroTrigger(to.Into, to.Self, PhysicsCollider::Sphere({}, portalRadius));
    });
    AddConverter<DungeonPoiBufferAuthoring>([](const DungeonPoiBufferAuthoring&, Conversion& to) {
        Buffer<DungeonPoiComponent> places;
        for (const Object* place : to.Source.Children()) places.push_back({Name(place->Name), place->Position()});
        to.Add(std::move(places));
    });
}

} // namespace Game
