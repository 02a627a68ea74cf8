#pragma once
// Dungeon minimap: visited rooms and their neighbours. Uncleared neighbours blink when the current room is cleared.

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Image.h"
#include "Game/World/GameMode/DungeonGameState.h"

namespace Game {

struct DungeonRoomGroup;

enum class NoteData { Unlock, Boss, Clear, Current };

// Icon of one room.
class MapNoteItemView final : public Component {
public:
    std::string unlockSprite, bossSprite, clearSprite, currentSprite;
    Ref<Image> imgIcon;
    REFLECT(MapNoteItemView, unlockSprite, bossSprite, clearSprite, currentSprite, imgIcon)

    void SetState(NoteData state);
    void SetBlink(bool isOn);
    RectTransform& Rec() const { return *Owner().Get<RectTransform>(); }
    void OnDisable() override { SetBlink(false); }

private:
    static constexpr float BlinkScaleAmplitude = 0.25f;
    Tween blinkTween;
    Vector3 defaultScale;
};

class DungeonMinimap final : public Component {
public:
    Ref<Object> mapContainer, connectParent;
    Ref<MapNoteItemView> roomPrefab;
    Ref<RectTransform> connectionPrefab; // line between the centres of two rooms
    REFLECT(DungeonMinimap, mapContainer, connectParent, roomPrefab, connectionPrefab)

    // Another layout than before clears the map.
    void InitDungeonData(const LayoutRecord& layout, const DungeonGameState& dungeon);
    void EnterRoom(const std::string& roomId); // redraws the map around this room
    void ExitRoom();                           // clears the map and the visited rooms

private:
    void DestroyAllRoom();
    MapNoteItemView& AddIcon(const std::string& roomId);
    void DrawMap(const DungeonRoomGroup& room);
    void Connect(const DungeonRoomGroup& from, const std::string& to);
    const DungeonRoomGroup* GetRoom(const std::string& roomId) const;
    Vector2 Step(const MapNoteItemView& icon) const; // distance between neighbouring icons

    const LayoutRecord* layout = nullptr;
    const DungeonGameState* dungeon = nullptr;
    const DungeonRoomGroup* current = nullptr;
    std::unordered_set<std::string> discoveredRooms;
    std::unordered_map<std::string, Ref<MapNoteItemView>> roomIcons;
    std::unordered_map<std::string, Ref<Object>> connections; // by the ids of both rooms
};

} // namespace Game
