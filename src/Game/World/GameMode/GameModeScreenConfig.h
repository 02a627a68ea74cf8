#pragma once
// Interface for the screens, popups and camera target of a game mode. The defaults are those of a dungeon. Modes with
// an entry screen implement it there (Game/Play/GameModes/GameModeScreens.h).

#include "Game/Rules/Services/IRewardService.h"
#include "Game/World/GameMode/Signals.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class IGameModeScreenConfig {
public:
    virtual ~IGameModeScreenConfig() = default;
    virtual EGameMode GameMode() const = 0;

    // ---- Screen classes
    virtual const ScreenClass* TargetScreenMode() const { return ScreenClass::Find("DungeonScreenPresenter"); }
    virtual const ScreenClass* TargetResultPopupMode() const {
        return ScreenClass::Find("DungeonResultPopupPresenter");
    }
    virtual const ScreenClass* TargetPausePopupMode() const { return ScreenClass::Find("ConfirmExitDungeonPresenter"); }
    // Null: the popup only asks whether to leave.
    virtual std::shared_ptr<IScreenModel> CreatePausePopupModel(const OpenDungeonPauseSignal&) { return nullptr; }
    // Null: no result is shown.
    virtual std::shared_ptr<ClaimRewardPopupModel> CreateResultPopupModel(const OpenDungeonResultPopupSignal& end) {
        return std::make_shared<DungeonResultPopupModel>(end.Assets, end.OnClaimComplete);
    }

    // ---- Runs
    virtual void SetOpenGameModeSignal(const OpenGameModeSignal&) {} // called before its screen opens
    virtual void OnCompleteDungeon() {}                              // a run was won
    virtual bool SkipTeleportOnBossClear() const { return false; }   // true: the hero stays until the reward is claimed
    virtual Object* CameraFocusTarget() { return nullptr; }          // null: the hero
};

class IGameModeScreens {
public:
    virtual ~IGameModeScreens() = default;
    virtual IGameModeScreenConfig* GetConfig(EGameMode mode) = 0; // null in the open world
};

} // namespace Game
