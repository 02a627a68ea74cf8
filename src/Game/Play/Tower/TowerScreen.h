#pragma once
// The Windy Tower from outside: the floor that the player has reached, who waits there, how strong he is, and what he has
// brought along. Whoever has a key goes up; after a fight that was won he may go on to the next floor.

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
    Ref<Object> disableOnComingSoon, allDone; // seen while there is a floor to play, and afterwards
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
    void OnViewReady() override;
    Task<> BindData() override;
    void Dispose() override;

    const ScreenClass* TargetScreenMode() const override;
    const ScreenClass* TargetResultPopupMode() const override;
    std::shared_ptr<ClaimRewardPopupModel> CreateResultPopupModel(const OpenDungeonResultPopupSignal& end) override;
    bool SkipTeleportOnBossClear() const override { return true; }

private:
    std::string OverridePackageId() const override;
    bool EnterChallenge(bool isFirstTime) override;
    void OnRunCompleted() override;

    const TowerRecord* Tower() const; // there is one; none in an empty table
    const TowerFloorRecord* NextFloor() const;
    Task<> ClimbTo(int floor, int from, bool isAllDone);
    void ShowNumbers(int floor);

    TowerUserDataService& progress;
    TowerGameState& playing;
    const TowerBlueprint& towers;
    const DungeonRoomBlueprint& rooms;
    const POISpawnerBlueprint& spawners;
    const EnemyBlueprint& enemies;
    PoolSampler& pools;
    const EnemyPowerService& powers;

    int lastFloor = 0; // that was shown when the screen was open before
    float displayedFloor = 0, displayedPower = 0;
    Tween floorTween, powerTween, badgeTween;
    CancelSource showing;
};

void InstallTower(Container& project);

} // namespace Game
