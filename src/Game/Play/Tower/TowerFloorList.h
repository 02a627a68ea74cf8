#pragma once
// The tower as its screen shows it: one floor over the other, and on each the guest who waits there. Who taps him sees
// how he strikes.

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/SkeletonGraphic.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Blueprints/Units.h"
#include "Kit/UIModule/Lists/ListAdapter.h"

namespace Game {

struct TowerFloorViewModel {
    int Floor = 0;
    std::string ElementId;     // the guest; empty: nobody knows
    bool IsElite = false;      // it is built like an elite floor
    bool IsComingSoon = false; // all floors are done
};

class TowerFloorItemView final : public TViewMono {
public:
    Ref<Object> bossHolder, comingSoonHolder;
    Ref<Image> towerImage;
    Name normalTowerSprite, eliteTowerSprite;
    Ref<SkeletonGraphic> skeletonGraphic;
    Ref<Button> btnBoss;
    REFLECT(TowerFloorItemView, bossHolder, comingSoonHolder, towerImage, normalTowerSprite, eliteTowerSprite,
            skeletonGraphic, btnBoss)
};

class TowerFloorItemPresenter final : public BaseUIItemPresenter<TowerFloorItemView, TowerFloorViewModel> {
public:
    explicit TowerFloorItemPresenter(const EnemyBlueprint& enemies) : enemies(enemies) {}
    void BindData(const TowerFloorViewModel& floor) override;

private:
    bool ShowGuest(const std::string& enemyId);
    void PlayAttack();

    const EnemyBlueprint& enemies;
    std::string idle, attack; // his animations
    Subscription attackEnd;
};

class TowerFloorAdapter final
    : public BasicListAdapter<TowerFloorViewModel, TowerFloorItemView, TowerFloorItemPresenter> {};

// Who waits in a set of rooms: its boss, or else the first one who stands there. Empty when nobody does.
std::string FindBossElementId(const DungeonRoomBlueprint& rooms, const POISpawnerBlueprint& spawners,
                              const EnemyBlueprint& enemies, const std::string& roomId);

} // namespace Game
