#include "Game/Play/Bosses/Bosses.h"

#include "Engine/Animation/Tween.h"
#include "Engine/Navigation/Ground.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/Play/Bosses/Systems.h"
#include "Game/World/CommonSystems/HeroTrigger.h"

namespace Game {

void LockerWall::BindEntity(World& world, Entity entity) {
    LinkView(world, entity, *this);
    this->world = &world;
    wall = entity;
    Grow(0, 0);
}

void LockerWall::LockWall() {
    const float x = Size.x / 2, z = Size.y / 2;
    world->Add(wall, GroundPiece{{}, {{{-x, 0, -z}, {x, 0, -z}, {x, 0, z}, {-x, 0, z}}}});
    Grow(1, 0.4f);
}

void LockerWall::UnlockWall() {
    if (world->Exists(wall)) world->Remove<GroundPiece>(wall);
    Grow(0, 0.6f);
}

void LockerWall::Grow(float size, float seconds) {
    for (Object* piece : Owner().Children()) {
        Tweens::Kill(piece);
        if (seconds <= 0) {
            piece->SetLocalScale({1, size, 1});
            piece->SetActive(size > 0);
            continue;
        }
        piece->SetActive(true);
        Tween::Scale(*piece, {1, size, 1}, seconds)
            .SetDelay(std::abs(piece->LocalPosition().x) * 0.08f)
            .SetEase(size > 0 ? Ease::OutBack : Ease::InBack)
            .OnComplete([piece, size] { piece->SetActive(size > 0); });
    }
}

void InstallBosses(Container& project) {
    RegisterComponents<LockerWall>();
    AddConverter<BossAreaAuthoring>([](const BossAreaAuthoring& gate, Conversion& to) {
        to.Add(BossAreaComponent{});
        AddHeroTrigger(to.Into, to.Self, PhysicsCollider::Box({}, {gate.Size.x, 4, gate.Size.y}));
    });
    AddConverter<BossEntryPositionAuthoring>([](const BossEntryPositionAuthoring& entry, Conversion& to) {
        to.Add(BossEntryPositionComponent{entry.position});
    });
    AddConverter<BossWallAuthoring>([](const BossWallAuthoring& wall, Conversion& to) {
        to.Add(BossAreaComponent{}, AddressablePathComponent{wall.View});
    });
    auto& systems = project.Resolve<SystemList>();
    RegisterBossPhase(systems);
    RegisterBossCleanup(systems);
    RegisterBossAbilities(systems);
    RegisterPlacedEnemies(systems);
    RegisterSwoop(systems);
    RegisterThornWall(systems);
    RegisterWeaponViews(systems);
}

} // namespace Game
