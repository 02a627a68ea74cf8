#pragma once
// How places look, beside their figure (VisualController) and their ring (GroundLoader).

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Tween.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Game/World/InteractivePoint/InteractiveButton.h"
#include "Game/World/POIModule/Components.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

// A place of several figures that do everything together, like the two halves of a cage.
class BasePoiVisualController final : public Component, public IEntityViewMono {
public:
    void SetState(std::string_view state, float speed = 1, float delay = 0);
    void BindEntity(World& world, Entity entity) override { LinkView(world, entity, *this); }
    REFLECT(BasePoiVisualController)
};

// Figures of one kind that differ a little: each wears any of its skins, and keeps it.
class SetupPoiSkinMono final : public Component {
public:
    bool randomSkin = false;
    Ref<SkeletonView> skeletonAnimation;
    REFLECT(SetupPoiSkinMono, randomSkin, skeletonAnimation)

    void Awake() override;
};

// Fades away when its place has gone.
class PoiDestroyController final : public Component, public IDestroyListener {
public:
    void DestroyGameObject() override;
    REFLECT(PoiDestroyController)
};

// Somebody who is free at last: he runs home, and is out of sight before he is there.
class Poi_7_Npc_Destroy final : public Component, public IDestroyListener {
public:
    void DestroyGameObject() override;
    REFLECT(Poi_7_Npc_Destroy)
};

// A stone that fills with light while the hero stands on it.
class PlateVisualController final : public Component, public IEntityViewMono {
public:
    Ref<SkeletonView> skeletonAnimation;
    REFLECT(PlateVisualController, skeletonAnimation)

    void OnPlateTrigger(float share); // 0: dark, 1: lit for good
    void OnEnable() override { OnPlateTrigger(0); }
    void BindEntity(World&, Entity) override {} // it belongs to the entity of its own stone

private:
    float shown = 0;
};

// A place with stones to stand on. Each gets an entity of its own.
class Poi4Controller final : public Component, public IEntityViewMono {
public:
    float TimeToTrigger = 5, Radius = 2; // of each stone: seconds, metres
    REFLECT(Poi4Controller, TimeToTrigger, Radius)

    void BindEntity(World& world, Entity place) override;
    void OnCompletePoi(); // all are lit
};

// On the figure of a totem: felling one is a deed that quests may ask for, and some abilities are for totems alone.
struct Poi4TotemTag {};
class EventPoi4Mono final : public Component, public IEntityViewMono {
public:
    void BindEntity(World& world, Entity totem) override { world.Add(totem, Poi4TotemTag{}, ColumnTag{}); }
    REFLECT(EventPoi4Mono)
};

// The sign over a place that waits for a tap.
class ActivePoiHandler final : public InteractHandler {
public:
    bool CanShowButton() const override;
    void OnStayFocus() override { OnEnterFocus(); }
    void OnInteract() override;
    REFLECT(ActivePoiHandler)

protected:
    bool BindEntityInternal(World& world, Entity entity) override;
};

// What somebody says, over his head.
class UIChatBoxDecor final : public Component, public IEntityViewMono {
public:
    Ref<TextLocalizer> text;
    Ref<Object> chatBoxObj;
    REFLECT(UIChatBoxDecor, text, chatBoxObj)

    // The first line, or any of them, for `duration`; then silence for `frequency`; and again.
    void Show(std::vector<std::string> lines, float duration, float frequency, bool isLoop, bool isRandom);
    void BindEntity(World& world, Entity entity) override;
    void OnDisable() override { next.Kill(); }

private:
    Tween next;
};

// At the hero's feet: the way back to a place that he has left, and the seconds that remain.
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
