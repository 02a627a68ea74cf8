#pragma once
// Table "GameMode": the game modes besides the open world.

#include "Kit/DataManager/BlueprintReader.h"

namespace Game {

struct GameModeRecord {
    std::string Id; // name of the EGameMode
    std::string Name, Description;
    std::string TimelineEventId; // timed event during which it is open; empty: always
    std::string PackageId;       // package that sells its key; empty: no key needed
    std::string IconAddress, BackgroundAddress;
    std::string OverridePrefabView; // view of its card in the list; empty: the default
    std::vector<std::string> OverrideColorPalette;
    bool KeepScreenOnBossPhase = false; // boss fights don't open the boss screen
    bool AllowEnemyDrop = true;
    REFLECT(GameModeRecord, Id, Name, Description, TimelineEventId, PackageId, IconAddress, BackgroundAddress,
            OverridePrefabView, OverrideColorPalette, KeepScreenOnBossPhase, AllowEnemyDrop)
};
BLUEPRINT(GameModeBlueprint, "GameMode", std::string, GameModeRecord)

} // namespace Game
