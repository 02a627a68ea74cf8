#pragma once
// View components of POIs, besides the figure (VisualController) and the ring (GroundLoader).

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Tween.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Game/World/InteractivePoint/InteractiveButton.h"
#include "Game/World/POIModule/Components.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

// Several figures that show the same state, like the two halves of a cage.
class BasePoiVisualController final : public Component, public IEntityViewMono {
public:
    void SetState(std::string_view state, float speed = 1, float delay = 0);
    void BindEntity(World& world, Entity entity) override { LinkView(world, entity, *this); }
    REFLECT(BasePoiVisualController)
};

// Gives the figure a random skin when it is created.
class SetupPoiSkinMono final : public Component {
public:
    bool randomSkin = false;
    Ref<SkeletonView> skeletonAnimation;
    REFLECT(SetupPoiSkinMono, randomSkin, skeletonAnimation)

    void Awake() override;
};

// Fades out when its POI is destroyed.
class PoiDestroyController final : public Component, public IDestroyListener {
public:
    void DestroyGameObject() override;
    REFLECT(PoiDestroyController)
};

// Rescued NPC: runs 3 m, then fades out.
class Poi_7_Npc_Destroy final : public Component, public IDestroyListener {
public:
    void DestroyGameObject() override;
    REFLECT(Poi_7_Npc_Destroy)
};

// View of a pressure plate, which fills with light while the hero stands on it.
class PlateVisualController final : public Component, public IEntityViewMono {
public:
    Ref<SkeletonView> skeletonAnimation;
    REFLECT(PlateVisualController, skeletonAnimation)

    void OnPlateTrigger(float share); // 0: dark, 1: lit for good
    void OnEnable() override { OnPlateTrigger(0); }
    void BindEntity(World&, Entity) override {} // Poi4Controller links it to the plate's own entity

private:
    float shown = 0;
};

// POI with pressure plates. Creates an entity for each plate.
class Poi4Controller final : public Component, public IEntityViewMono {
public:
    float TimeToTrigger = 5, Radius = 2; // of each plate: seconds, metres
    REFLECT(Poi4Controller, TimeToTrigger, Radius)

    void BindEntity(World& world, Entity place) override;
    void OnCompletePoi(); // lights all plates
};

// On the figure of a totem: tags its entity, so that quests count its destruction and abilities can target it.
struct Poi4TotemTag {};
class EventPoi4Mono final : public Component, public IEntityViewMono {
public:
    void BindEntity(World& world, Entity totem) override { world.Add(totem, Poi4TotemTag{}, ColumnTag{}); }
    REFLECT(EventPoi4Mono)
};

// Button above a POI that is activated by a tap (PoiTriggerType::ManualClick).
class ActivePoiHandler final : public InteractHandler {
public:
    bool CanShowButton() const override;
    void OnStayFocus() override { OnEnterFocus(); }
    void OnInteract() override;
    REFLECT(ActivePoiHandler)

protected:
    bool BindEntityInternal(World& world, Entity entity) override;
};

// Speech bubble above an NPC.
class UIChatBoxDecor final : public Component, public IEntityViewMono {
public:
    Ref<TextLocalizer> text;
    Ref<Object> chatBoxObj;
    REFLECT(UIChatBoxDecor, text, chatBoxObj)

    // Shows the first line, or a random one, for `duration` seconds, then nothing for `frequency` seconds; `isLoop`
    // repeats that.
    void Show(std::vector<std::string> lines, float duration, float frequency, bool isLoop, bool isRandom);
    void BindEntity(World& world, Entity entity) override;
    void OnDisable() override { next.Kill(); }

private:
    Tween next;
};

// Arrow at the hero's feet, with a countdown: points to the entity with a `TrackingIndicatorTargetTag`, such as an
// active POI that he has left.
class IndicatorObjectView final : public Component, public IEntityViewMono {
public:
    Ref<Object> indicatorObject;
    Ref<Text> text;
    float radius = 2;
    REFLECT(IndicatorObjectView, indicatorObject, text, radius)

    void OnTracking(Vector3 target, Vector3 hero, std::string seconds, float hiddenWithin);
    void SetActiveIndicator(bool isActive);
    void BindEntity(World& world, Entity entity) override;
};

} // namespace Game
