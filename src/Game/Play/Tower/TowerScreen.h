/*
 * Declares the view and the presenter of the tower's entry screen. The presenter plugs into the
 * general game mode screen through overrides: that base asks it for the package, the fight screen,
 * the popups and the start of a challenge. Everything about the current floor is derived from the
 * stored progress and the first tower of the table, so no copy of the floor record is kept.
 */
#pragma once
// Entry screen of the tower: current floor, its boss and his power, rewards, key. After a won fight the player may continue
// with the next floor.

#include "Engine/UI/Groups.h"
#include "Game/Play/GameModes/GameModeScreens.h"
#include "Game/Play/Tower/TowerClouds.h"
#include "Game/Play/Tower/TowerFloorList.h"
#include "Game/World/GameMode/TowerGameState.h"

namespace Game {

class EnemyPowerService;
class PoolSampler;

class TowerScreenView final : public BaseGameModeScreenView {
public:
    Ref<Object> disableOnComingSoon, allDone; // visible until all floors are won, and from then on
    Ref<Button> btnClose;
    Ref<Text> txtTitle, txtPower, txtCurrentFloor;
    Ref<Image> ribbonImage;
    Name normalRibbonSprite, eliteRibbonSprite;
    Ref<TowerClouds> cloudContainer;
    Ref<RectTransform> powerRect;
    Ref<TowerFloorAdapter> floorAdapter;
    REFLECT_DERIVED(TowerScreenView, BaseGameModeScreenView, disableOnComingSoon, allDone, btnClose, txtTitle, txtPower,
                    txtCurrentFloor, ribbonImage, normalRibbonSprite, eliteRibbonSprite, cloudContainer, powerRect,
                    floorAdapter)
};

class TowerScreenPresenter final : public BaseGameModeScreenPresenter<TowerScreenView, EGameMode::Tower> {
public:
    TowerScreenPresenter(const GameModeServices& services, TowerUserDataService& progress, TowerGameState& playing,
                         const TowerBlueprint& towers, const DungeonRoomBlueprint& rooms,
                         const POISpawnerBlueprint& spawners, const EnemyBlueprint& enemies, PoolSampler& pools,
                         const EnemyPowerService& powers)
        : BaseGameModeScreenPresenter(services), progress(progress), playing(playing), towers(towers), rooms(rooms),
          spawners(spawners), enemies(enemies), pools(pools), powers(powers) {}
    Task<> BindData() override;
    void Dispose() override;

    const ScreenClass* TargetScreenMode() const override;
    const ScreenClass* TargetResultPopupMode() const override;
    std::shared_ptr<IScreenModel> CreatePausePopupModel(const OpenDungeonPauseSignal& pause) override {
        return CreateExitQuestion(pause, "dungeon_exit_note_key");
    }
    std::shared_ptr<ClaimRewardPopupModel> CreateResultPopupModel(const OpenDungeonResultPopupSignal& end) override;
    bool SkipTeleportOnBossClear() const override { return true; }

private:
    std::string OverridePackageId() const override;
    bool EnterChallenge(bool isFirstTime) override;
    void OnRunCompleted() override;

    const TowerRecord* Tower() const; // the table's first row; null when it is empty
    // Null without a tower and also when the current floor has no row, as after the last one.
    const TowerFloorRecord* NextFloor() const;
    // A `from` below 1 means that no floor was displayed before. The waits in it end when
    // `showing` is cancelled.
    Task<> ClimbTo(int floor, int from, bool isAllDone);
    // Needs a tower in the table.
    void ShowNumbers(int floor);

    // Decides which floor is next; OnRunCompleted advances it.
    TowerUserDataService& progress;
    // Carries the chosen tower and floor to the fight screen.
    TowerGameState& playing;
    const TowerBlueprint& towers;
    const DungeonRoomBlueprint& rooms;
    const POISpawnerBlueprint& spawners;
    const EnemyBlueprint& enemies;
    PoolSampler& pools;
    const EnemyPowerService& powers;

    int lastFloor = 0; // displayed when the screen was last open
    // The counting of the numbers starts from these values, so a new floor counts on from what the
    // texts showed before.
    float displayedFloor = 0, displayedPower = 0;
    Tween floorTween, powerTween, badgeTween;
    // Renewed by each ClimbTo, cancelled in Dispose.
    CancelSource showing;
};

void InstallTower(Container& project);

} // namespace Game
