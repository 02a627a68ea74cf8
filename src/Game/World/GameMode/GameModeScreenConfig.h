#pragma once
// What a game mode has of its own beside its rules: what the player sees during its runs and at their end, and what the
// camera follows. A run tells only that there is something to show; which screen that is, the mode decides. Each mode
// with a screen of its own says it there (Game/Play/GameModes/GameModeScreens.h); a plain dungeon is as written here.

#include "Game/Rules/Services/IRewardService.h"
#include "Game/World/GameMode/Signals.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class IGameModeScreenConfig {
public:
    virtual ~IGameModeScreenConfig() = default;
    virtual EGameMode GameMode() const = 0;

    // ---- The classes of its screens
    virtual const ScreenClass* TargetScreenMode() const { return ScreenClass::Find("DungeonScreenPresenter"); }
    virtual const ScreenClass* TargetResultPopupMode() const {
        return ScreenClass::Find("DungeonResultPopupPresenter");
    }
    virtual const ScreenClass* TargetPausePopupMode() const { return ScreenClass::Find("ConfirmExitDungeonPresenter"); }
    // None: the player is only asked whether he wants to leave.
    virtual std::shared_ptr<IScreenModel> CreatePausePopupModel(const OpenDungeonPauseSignal&) { return nullptr; }
    // None: there is nothing to show.
    virtual std::shared_ptr<ClaimRewardPopupModel> CreateResultPopupModel(const OpenDungeonResultPopupSignal& end) {
        return std::make_shared<DungeonResultPopupModel>(end.Assets, end.OnClaimComplete);
    }

    // ---- Its runs
    virtual void SetOpenGameModeSignal(const OpenGameModeSignal&) {} // its screen is about to open
    virtual void OnCompleteDungeon() {}                              // a run was won
    virtual bool SkipTeleportOnBossClear() const { return false; }   // the hero stays until the player has his reward
    virtual Object* CameraFocusTarget() { return nullptr; }          // none: the hero
};

class IGameModeScreens {
public:
    virtual ~IGameModeScreens() = default;
    virtual IGameModeScreenConfig* GetConfig(EGameMode mode) = 0; // none in the open world
};

} // namespace Game
