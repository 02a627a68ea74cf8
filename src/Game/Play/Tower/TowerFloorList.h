#pragma once
// List of tower floors on the tower screen, each with its boss. A tap on the boss plays its attack animation.

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/SkeletonGraphic.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Blueprints/Units.h"
#include "Kit/UIModule/Lists/ListAdapter.h"

namespace Game {

struct TowerFloorViewModel {
    int Floor = 0;
    std::string ElementId;     // its boss; empty: unknown
    bool IsElite = false;      // drawn like an elite floor
    bool IsComingSoon = false; // all floors are won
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
    std::string idle, attack; // animations of the boss
    Subscription attackEnd;
};

class TowerFloorAdapter final
    : public BasicListAdapter<TowerFloorViewModel, TowerFloorItemView, TowerFloorItemPresenter> {};

// Enemy id of the rooms' boss, or else of their first enemy. Empty when they have none.
std::string FindBossElementId(const DungeonRoomBlueprint& rooms, const POISpawnerBlueprint& spawners,
                              const EnemyBlueprint& enemies, const std::string& roomId);

} // namespace Game
