/*
 * Redraws the map of rooms from scratch for the room the hero is in. InitDungeonData has to come
 * first, since it supplies the layout and the run state that drawing reads. EnterRoom then marks
 * the room as discovered, and DrawMap spreads from it along the links between rooms. Icons and
 * lines are thrown away at each redraw, while the discovered rooms stay until ExitRoom.
 */
#include "Game/Play/Dungeon/DungeonMinimap.h"

#include "Game/Data/Blueprints/Places.h"

namespace Game {

// ---- Room icon

void MapNoteItemView::SetState(NoteData state) {
    switch (state) {
    case NoteData::Unlock: imgIcon->Sprite = unlockSprite; break;
    case NoteData::Boss: imgIcon->Sprite = bossSprite; break;
    case NoteData::Clear: imgIcon->Sprite = clearSprite; break;
    case NoteData::Current: imgIcon->Sprite = currentSprite; break;
    }
}

void MapNoteItemView::SetBlink(bool isOn) {
    // A second start would save the scale of a half-shrunk icon as the default, and a stop without
    // a running tween would set a scale that was never saved.
    if (isOn == blinkTween.IsActive()) return;
    if (isOn) {
        defaultScale = Owner().LocalScale();
        blinkTween = Tween::Scale(Owner(), defaultScale * (1 - BlinkScaleAmplitude), 0.45f)
                         .SetEase(Ease::InOutSine)
                         .SetLoops(-1, ELoop::Yoyo);
    } else {
        blinkTween.Kill();
        Owner().SetLocalScale(defaultScale);
    }
}

// ---- Map

void DungeonMinimap::InitDungeonData(const LayoutRecord& layout, const DungeonGameState& dungeon) {
    // Compares addresses, and before the new one is stored; the same layout keeps its discovered
    // rooms.
    if (this->layout != &layout) ExitRoom();
    this->layout = &layout;
    this->dungeon = &dungeon;
}

void DungeonMinimap::ExitRoom() {
    discoveredRooms.clear();
    DestroyAllRoom();
}

void DungeonMinimap::DestroyAllRoom() {
    for (auto& [id, icon] : roomIcons) {
        if (icon) icon->Owner().Destroy();
    }
    for (auto& [name, line] : connections) {
        if (line) line->Destroy();
    }
    roomIcons.clear();
    connections.clear();
}

void DungeonMinimap::EnterRoom(const std::string& roomId) {
    if (!layout) return;
    current = GetRoom(roomId);
    discoveredRooms.insert(roomId);
    DestroyAllRoom();
    // DrawMap looks up the icon of the room it is given, so this one has to exist first.
    MapNoteItemView& icon = AddIcon(roomId);
    icon.SetState(NoteData::Current);
    // A room that the layout doesn't list gets its icon but no neighbours.
    if (!current) return;
    icon.Rec().AnchoredPosition += current->StartOffset * Step(icon);
    DrawMap(*current);
}

const DungeonRoomGroup* DungeonMinimap::GetRoom(const std::string& roomId) const {
    auto room = std::ranges::find(layout->DungeonRooms, roomId, &DungeonRoomGroup::RoomId);
    return room == layout->DungeonRooms.end() ? nullptr : &*room;
}

Vector2 DungeonMinimap::Step(const MapNoteItemView& icon) const {
    return icon.Rec().Size() + layout->MinimapSizePadding;
}

MapNoteItemView& DungeonMinimap::AddIcon(const std::string& roomId) {
    Object& icon = roomPrefab->Owner().Copy(mapContainer);
    icon.Name = "Room_" + roomId;
    return *(roomIcons[roomId] = icon.Get<MapNoteItemView>());
}

// Recursively from the current room, through visited rooms to their neighbours.
void DungeonMinimap::DrawMap(const DungeonRoomGroup& room) {
    // An undiscovered room has its icon by now, but what lies behind it stays hidden.
    if (!discoveredRooms.contains(room.RoomId)) return;
    const MapNoteItemView& here = *roomIcons[room.RoomId];
    const bool showsTheWay = &room == current && dungeon->IsFinishRoom(room.RoomId);
    for (const PortraitRecord& portal : room.Portraits) {
        const DungeonRoomGroup* next = portal.RoomLink.empty() ? nullptr : GetRoom(portal.RoomLink);
        if (!next) continue;
        // Ends the recursion where rooms link back to each other. Connect stays outside, so that a
        // loop still gets its closing line.
        if (!roomIcons.contains(next->RoomId)) {
            MapNoteItemView& icon = AddIcon(next->RoomId);
            // With icons 40 wide and a padding of 10, a room one cell to the right lands 50
            // further right.
            icon.Rec().AnchoredPosition = here.Rec().AnchoredPosition + (next->Position - room.Position) * Step(here);
            const bool isQuiet = dungeon->IsFinishRoom(next->RoomId);
            icon.SetState(isQuiet ? NoteData::Clear : next->HasBoss ? NoteData::Boss : NoteData::Unlock);
            icon.SetBlink(showsTheWay && !isQuiet);
            DrawMap(*next);
        }
        Connect(room, next->RoomId);
    }
}

// One line for both directions.
void DungeonMinimap::Connect(const DungeonRoomGroup& from, const std::string& to) {
    // Sorted, so that "a" to "b" and "b" to "a" both give "Conn_a_b".
    const auto& [first, second] = std::minmax(from.RoomId, to);
    const std::string name = "Conn_" + first + "_" + second;
    if (connections.contains(name)) return;
    Object& line = connectionPrefab->Owner().Copy(connectParent);
    line.Name = name;
    const Vector2 start = roomIcons[from.RoomId]->Rec().AnchoredPosition, end = roomIcons[to]->Rec().AnchoredPosition;
    const Vector2 way = end - start;
    auto& rect = *line.Get<RectTransform>();
    rect.SetWidth(Length(way));
    rect.AnchoredPosition = (start + end) / 2;
    line.SetLocalEuler({0, 0, std::atan2(way.y, way.x) * RadToDeg});
    connections[name] = &line;
}

} // namespace Game
