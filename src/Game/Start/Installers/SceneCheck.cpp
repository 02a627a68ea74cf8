/*
 * Compares design tables with the scene files that they name. ReadRooms loads each dungeon scene,
 * and Gather notes the object names found in each room. CheckDungeonRooms reads the table against
 * these names row by row, and follows the links between rooms only afterwards, since a link may
 * point to a room further down. FindUnknownSpawners walks a region's scene in the same way, but
 * returns names instead of calling back.
 */
#include "Game/Start/Installers/SceneCheck.h"

#include "Engine/Base/LineReader.h"
#include "Engine/Data/Csv.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/EntityScene.h"
#include "Engine/Scene/SleepingTree.h"

#include <set>

namespace Game {

namespace {

// What a room of a scene contains (Game/Play/Dungeon/RoomAuthoring.cpp).
struct Room {
    OrderedSet<std::string> Portals, Arrivals, Points;
    std::string SameSection; // another room with the same section number
};
using Rooms = std::map<std::string, Room, std::less<>>;

// Compares class names as text, so the authoring components need no include here. The first match
// counts; null means that the object has none.
Component* Find(const Object& object, std::string_view type) {
    for (Component* component : object.Components()) {
        if (component->Class().Name == type) return component;
    }
    return nullptr;
}

// Reads the field by reflection, and gives an empty text if the class has no such field.
std::string TextOf(Component& component, std::string_view field) {
    const ComponentClass& type = component.Class();
    const FieldInfo* info = type.Fields().FindField(field);
    return info ? std::string(info->Type().GetText(info->In(type.FieldsOf(component)))) : "";
}

// `room` is the nearest section above the object, handed down through the recursion; a section
// further down takes over for its own children. While it is null, portals and points belong to no
// room and are passed over.
void Gather(const Object& object, Rooms& rooms, Room* room) {
    // Sections with the same roomId share one entry, also across scenes. The pointer stays valid
    // while further rooms are added, since a std::map does not move its entries.
    if (Component* section = Find(object, "DungeonRoomSectionAuthoring")) room = &rooms[TextOf(*section, "roomId")];
    auto nameChildren = [&](OrderedSet<std::string>& names) {
        for (const Object* child : object.Children()) names.insert(child->Name);
    };
    if (room && Find(object, "PortalElementAuthoring")) room->Portals.insert(object.Name);
    if (room && Find(object, "PortalAuthoringBuffer")) nameChildren(room->Arrivals);
    if (room && Find(object, "DungeonPoiBufferAuthoring")) nameChildren(room->Points);
    for (const Object* child : object.Children()) Gather(*child, rooms, room);
}

template<class F> void ForEachObject(const Object& object, F&& f) {
    f(object);
    for (const Object* child : object.Children()) ForEachObject(*child, f);
}

Rooms ReadRooms(const OrderedSet<std::string>& scenes) {
    Rooms rooms;
    for (const std::string& scene : scenes) {
        SleepingTree tree(scene);
        ReadSceneFile(tree.Root(), Assets::FindFile(scene, {"scene"}));
        Gather(tree.Root(), rooms, nullptr);
        // Starts empty for each scene, so equal section numbers in different scenes are no
        // mistake.
        std::map<int, std::string> sections;
        ForEachObject(tree.Root(), [&](const Object& object) {
            Component* section = Find(object, "DungeonRoomSectionAuthoring");
            const auto* number = section ? object.Get<SectionNumber>() : nullptr;
            if (!number) return;
            const std::string id = TextOf(*section, "roomId");
            // emplace keeps the first room of a number. If "A" and then "B" have section 3, "B" is
            // marked with "A", and "A" stays unmarked.
            const auto [first, isNew] = sections.emplace(number->Value, id);
            if (!isNew) rooms[id].SameSection = first->second;
        });
    }
    return rooms;
}

struct Portal {
    int Row = 0;
    std::string Layout, Room, Id, Target, Link;
};

} // namespace

void CheckDungeonRooms(std::string_view table, const OrderedSet<std::string>& scenes, const DungeonMistake& tell) {
    const Rooms rooms = ReadRooms(scenes);
    std::vector<Portal> portals;
    std::set<std::pair<std::string, std::string>> used; // rooms by layout
    // These and `room` are kept from row to row: a row with an empty LayoutId or RoomId continues
    // the layout or room above it.
    std::string layout, firstPortal;
    const Room* room = nullptr;

    CsvReader reader(table);
    std::vector<std::string_view> cells;
    reader.NextRow(cells);
    // Copied as text, because `cells` is filled anew for each row.
    const std::vector<std::string> header(cells.begin(), cells.end());
    while (reader.NextRow(cells)) {
        // A row may end early; its missing cells then count as empty.
        cells.resize(header.size());
        auto cell = [&](std::string_view column) {
            return std::string(cells[std::ranges::find(header, column) - header.begin()]);
        };
        const int row = reader.Row();
        auto expect = [&](const OrderedSet<std::string>& names, std::string_view column, const std::string& name) {
            if (!names.contains(name)) tell(row, column, Format("the room's scene has no \"{0}\"", name));
        };
        if (!cell("LayoutId").empty()) {
            layout = cell("LayoutId");
            firstPortal = cell("FirstPortal");
        }
        const std::string roomId = cell("RoomId");
        if (!roomId.empty()) {
            auto found = rooms.find(roomId);
            // An unknown room is told once. `room` stays null, and the rows that continue it are
            // skipped below.
            room = found == rooms.end() ? nullptr : &found->second;
            if (!room) tell(row, "RoomId", Format("no scene has the room \"{0}\"", roomId));
            if (room && !room->SameSection.empty())
                tell(row, "RoomId", Format("the room has the same section number as \"{0}\"", room->SameSection));
            // Entered even if no scene has the room, so that a link to it is not told as missing
            // from the layout.
            used.emplace(layout, roomId);
            if (room && cell("IsCenter") == "TRUE") expect(room->Arrivals, "FirstPortal", firstPortal);
        }
        if (!room) continue;
        // A row without RoomId takes the room of the portal before it. There is one: `room` is set
        // only by a row with a RoomId, and that row was added itself.
        const Portal portal{row,
                            layout,
                            roomId.empty() ? portals.back().Room : roomId,
                            cell("PortalId"),
                            cell("TargetPortal"),
                            cell("RoomLink")};
        if (!portal.Link.empty()) expect(room->Portals, "PortalId", portal.Id);
        portals.push_back(portal);
        const std::string points = cell("PoiLinked");
        // Each pair is written "point:id", and only the point is in the scene: "Camp:Wolf" looks
        // for "Camp". The id is checked with the other table references.
        SplitText(points, ',', [&](std::string_view pair) {
            expect(room->Points, "PoiLinked", std::string(pair.substr(0, pair.find(':'))));
        });
    }

    for (const Portal& portal : portals) {
        if (portal.Link.empty()) continue;
        const auto target = rooms.find(portal.Link);
        if (!used.contains({portal.Layout, portal.Link})) {
            tell(portal.Row, "RoomLink", Format("the layout has no room \"{0}\"", portal.Link));
        } else if (target != rooms.end() && !target->second.Arrivals.contains(portal.Target)) {
            tell(portal.Row, "TargetPortal",
                 Format("\"{0}\" has no arrival point \"{1}\"", portal.Link, portal.Target));
        } else {
            // If a portal of room "A" links to "B", some portal of "B" in the same layout must
            // link to "A". Which of its portals does so is not compared.
            const bool leadsBack = std::ranges::any_of(portals, [&](const Portal& other) {
                return other.Layout == portal.Layout && other.Room == portal.Link && other.Link == portal.Room;
            });
            if (!leadsBack)
                tell(portal.Row, "RoomLink", Format("no portal leads from \"{0}\" back to here", portal.Link));
        }
    }
}

std::vector<std::string> FindUnknownSpawners(const std::string& scene, const OrderedSet<std::string>& known) {
    std::vector<std::string> unknown;
    SleepingTree tree(scene);
    ReadSceneFile(tree.Root(), Assets::FindFile(scene, {"scene"}));
    ForEachObject(tree.Root(), [&](const Object& object) {
        if (Find(object, "SpawnerAuthoring") && !known.contains(object.Name)) unknown.push_back(object.Name);
    });
    return unknown;
}

} // namespace Game
