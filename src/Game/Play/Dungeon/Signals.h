#pragma once

#include <string>

namespace Game {

struct DungeonEnterRoomSignal { // the hero is in another room now
    std::string DungeonId, LayoutId, RoomId;
};

} // namespace Game
