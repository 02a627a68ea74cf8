/*
 * Fills one row of the floor list and finds the enemy that stands for a floor. BindData chooses
 * the pictures and asks ShowGuest for the figure; if that succeeds, a tap leads to PlayAttack,
 * which swaps the looping idle animation for a single attack and back. FindBossElementId works
 * apart from the rows: it turns a room id into the enemy id that BindData later receives in its
 * model.
 */
#include "Game/Play/Tower/TowerFloorList.h"

#include "Game/Play/GameModes/EnemyPowerService.h"
#include "Game/World/View/VisualController.h"

namespace Game {

void TowerFloorItemPresenter::BindData(const TowerFloorViewModel& floor) {
    View->towerImage->Sprite = floor.IsElite ? View->eliteTowerSprite : View->normalTowerSprite;
    View->comingSoonHolder->SetActive(floor.IsComingSoon);
    View->bossHolder->SetActive(!floor.IsComingSoon);
    // A row can be bound again while an attack still runs. Its completion must not reach the new
    // figure, and since PlayAttack locks the button until that completion, the button is unlocked
    // here by hand.
    attackEnd.End();
    View->btnBoss->Interactable = true;
    const bool isThere = !floor.IsComingSoon && ShowGuest(floor.ElementId);
    View->skeletonGraphic->Owner().SetActive(isThere);
    if (isThere) subscriptions += View->btnBoss->OnClick.Subscribe([this] { PlayAttack(); });
}

// Shows the boss with skeleton, skin and scale of its view in the world.
bool TowerFloorItemPresenter::ShowGuest(const std::string& enemyId) {
    // Each missing link on the way from enemy to skeleton gives false, and BindData then hides the
    // figure and leaves the tap without effect. The figure is changed after the last of these
    // checks.
    const EnemyRecord* guest = enemies.TryGetValue(enemyId);
    if (!guest || guest->ModelAssetPath.empty()) return false;
    const auto look = Assets::Load<Template>(guest->ModelAssetPath).Wait();
    const auto* visual = look ? look->Root().GetInChildren<VisualController>(true) : nullptr;
    if (!visual || !visual->skeletonAnimation) return false;
    const SkeletonView& body = *visual->skeletonAnimation;
    const auto data = Assets::Load<SkeletonData>(body.Address).Wait();
    if (!data) return false;
    // A view without an animation for the state falls back to the name of the state itself.
    auto animationOf = [&](const char* state) {
        auto* info = visual->spineAnimationStateInfo.TryGetStateInfo(state);
        return info && !info->AnimationName.empty() ? info->AnimationName.front() : state;
    };
    idle = animationOf(VisualController::Idle);
    attack = animationOf(VisualController::Attack);

    SkeletonView& figure = View->skeletonGraphic->Figure();
    figure.SetData(data, body.Skin);
    figure.Tint = body.Tint;
    figure.Animation().Set(0, idle, true);
    // The size comes from the record of level 1. A SpawnScale of 1.5 gives (1.5, 1.5, 1); a
    // missing record, zero or a negative value gives 1, so the figure can't vanish or flip.
    const EnemyLevelRecord* level = guest->GetLevelRecordOrNull(1);
    const float scale = level && level->SpawnScale > 0 ? level->SpawnScale : 1;
    figure.Owner().Parent()->SetLocalScale({scale, scale, 1});
    return true;
}

void TowerFloorItemPresenter::PlayAttack() {
    View->btnBoss->Interactable = false;
    SkeletonAnimation& figure = View->skeletonGraphic->Figure().Animation();
    figure.ClearAll();
    attackEnd = figure.Set(0, attack, false)->Completed.Subscribe([this] {
        View->skeletonGraphic->Figure().Animation().Set(0, idle, true);
        View->btnBoss->Interactable = true;
    });
}

std::string FindBossElementId(const DungeonRoomBlueprint& rooms, const POISpawnerBlueprint& spawners,
                              const EnemyBlueprint& enemies, const std::string& roomId) {
    const DungeonRoomRecord* row = rooms.TryGetValue(roomId);
    if (!row) return {};
    if (const ElementInfoRecord* boss = FindBoss(*row, spawners, enemies)) return boss->ElementId;
    for (const auto& [layoutId, layout] : row->Layouts) {
        for (const DungeonRoomGroup& room : layout.DungeonRooms) {
            for (const auto& [place, spawnerId] : room.PoiLinked) {
                const POISpawnerRecord* first = spawners.TryGetValue(spawnerId);
                // The first linked spawner that has a record decides. If it lists no enemies the
                // result is empty, and later rooms are not searched.
                if (first) return first->ItemRecords.empty() ? std::string() : first->ItemRecords.front().ElementId;
            }
        }
    }
    return {};
}

} // namespace Game
