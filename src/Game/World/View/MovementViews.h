#pragma once
// Walking animation, and the dust trail of the hero outside fights.

#include "Engine/Scene/Object.h"
#include "Foundation/EntityCore/ViewEvents.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

// While present, movement does not choose the unit's animation.
struct InActiveAgent {};

// Dust trail behind the hero, shown while no enemy is in weapon range.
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
