#pragma once
// Visuals of monster modifiers: particles, a barrier, or another look of the body. Each stands in the monster's
// template under the modifier's id; abilities switch it on and off.
//
//     + MonsterModifierVisualController
//     barrier  BarrierModifierVisual ModifierId=MonsterBarrierAbility activeVisual=dome closingVisual=crack

#include "Foundation/EntityCore/ViewEvents.h"
#include "Game/World/View/VisualController.h"

namespace Game {

class MonsterModifierVisualBase : public Component {
public:
    std::string ModifierId;
    REFLECT(MonsterModifierVisualBase, ModifierId)

    void SetVisualActive(bool isActive) {
        if (IsVisualActive != isActive) (IsVisualActive = isActive) ? OnActivated() : OnDeactivated();
    }
    void ResetVisual() {
        IsVisualActive = false;
        OnDeactivated();
    }
    virtual void OnActivated() = 0;
    virtual void OnDeactivated() = 0;

    bool IsVisualActive = false;
    World* world = nullptr;
    Entity monster;

protected:
    float Stat(Name name) const;
};

// An object around the monster.
class ParticleModifierVisual final : public MonsterModifierVisualBase {
public:
    Ref<Object> visual;
    REFLECT_DERIVED(ParticleModifierVisual, MonsterModifierVisualBase, visual)

    void OnActivated() override { visual->SetActive(true); }
    void OnDeactivated() override { visual->SetActive(false); }
};

// Dome with the barrier's radius. It cracks before it disappears.
class BarrierModifierVisual final : public MonsterModifierVisualBase {
public:
    Ref<Object> activeVisual, closingVisual;
    float radiusMultiplier = 1.3f; // size of the drawing per metre of the barrier's radius
    float warningLeadTime = 1;     // seconds
    REFLECT_DERIVED(BarrierModifierVisual, MonsterModifierVisualBase, activeVisual, closingVisual, radiusMultiplier,
                    warningLeadTime)

    void BeginClosing();
    void OnActivated() override;
    void OnDeactivated() override;
    void Update() override;

private:
    void ShowClosing();
    bool closingStarted = false;
    float remainingTimeBeforeWarning = 0;
};

// Tint, outline or hidden shadow. Of several active ones the highest priority counts.
class BodyModifierVisual final : public MonsterModifierVisualBase {
public:
    int priority = 0;
    float outlineWidth = 0; // metres; 0: none
    Color outlineColor;
    bool skeletonColorEnabled = false, hideShadow = false;
    Color skeletonColor;
    REFLECT_DERIVED(BodyModifierVisual, MonsterModifierVisualBase, priority, outlineWidth, outlineColor,
                    skeletonColorEnabled, hideShadow, skeletonColor)

    void OnActivated() override { Refresh(); }
    void OnDeactivated() override { Refresh(); }

private:
    void Refresh() const;
};

// Switches visuals by modifier id. Reference-counted: a visual stays on while any ability needs it.
class MonsterModifierVisualController final : public Component, public IEntityViewMono {
public:
    REFLECT(MonsterModifierVisualController)

    void SetModifierActive(std::string_view modifierId, bool isActive);
    template<class T> T* TryGetVisual() const { return Owner().GetInChildren<T>(true); }

    void BindEntity(World& world, Entity entity) override;

private:
    std::map<std::string, int, std::less<>> activeModifierCounts;
};

} // namespace Game
