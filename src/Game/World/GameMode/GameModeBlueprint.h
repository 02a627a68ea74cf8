#pragma once
// The table of the game modes besides the open world.

#include "Kit/DataManager/BlueprintReader.h"

namespace Game {

struct GameModeRecord {
    std::string Id; // as EGameMode calls it
    std::string Name, Description;
    std::string TimelineEventId; // when it is open; empty: always
    std::string PackageId;       // that sells its key; empty: it needs none
    std::string IconAddress, BackgroundAddress;
    std::string OverridePrefabView; // of its card in the list; empty: as all others
    std::vector<std::string> OverrideColorPalette;
    bool KeepScreenOnBossPhase = false; // a boss fight opens no screen of its own
    bool AllowEnemyDrop = true;
    REFLECT(GameModeRecord, Id, Name, Description, TimelineEventId, PackageId, IconAddress, BackgroundAddress,
            OverridePrefabView, OverrideColorPalette, KeepScreenOnBossPhase, AllowEnemyDrop)
};
BLUEPRINT(GameModeBlueprint, "GameMode", std::string, GameModeRecord)

} // namespace Game
