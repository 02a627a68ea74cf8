#pragma once
// What shows that a unit is on its way.

#include "Engine/Scene/Object.h"
#include "Foundation/EntityCore/ViewEvents.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

// On a unit: somebody else sees to its figure now.
struct InActiveAgent {};

// Dust behind the hero while he hurries from fight to fight.
class OutOfCombatTrailView final : public Component, public IEntityViewMono {
public:
    Ref<Object> trailObject;
    REFLECT(OutOfCombatTrailView, trailObject)

    void SetActive(bool isActive);
    void Awake() override { SetActive(false); }
    void OnDisable() override { SetActive(false); }
    void BindEntity(World& world, Entity entity) override;
};

struct ControlMovementAnimationStateSystem;

void RegisterMovementViews(SystemList& systems);

} // namespace Game
