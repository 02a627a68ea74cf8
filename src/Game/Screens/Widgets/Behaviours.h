#pragma once
// Small components with one task each, for templates and scenes:
//
//     sign position=0,2,0  UpDownAnimation target=0,0.15,0 time=0.8
//     arrow  Image Sprite=arrow  ArrowAnimation scaleUpValue=1.2 IsReady=true
//     light  GameAssetInstantiator prefabReference=Fx_Lamp

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Tween.h"
#include "Engine/Async/Task.h"
#include "Engine/Render/TileMap.h"

namespace Game {

// An animation that its owner starts once everything is in place.
struct IAnimation {
    virtual ~IAnimation() = default;
    bool IsReady = false;
};

// Pulsing scale, to draw attention.
class ArrowAnimation final : public Component, public IAnimation {
public:
    Ref<Object> source; // defaults to this object
    float scaleUpValue = 1.5f, scaleDuration = 1;
    REFLECT(ArrowAnimation, source, scaleUpValue, scaleDuration, IsReady)

    void ScaleUp();
    void ScaleDown();

    void OnEnable() override;
    void OnDisable() override;

private:
    Object& Shown() const { return source ? *source : Owner(); }
    Task<> Pulse();
    Tween ScaleTo(float size, float seconds) const;

    Vector3 scaleAtRest{1, 1, 1};
};

// Moves back and forth.
class UpDownAnimation final : public Component {
public:
    Vector3 target; // offset from its position
    float time = 1; // seconds in one direction
    REFLECT(UpDownAnimation, target, time)

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Vector3 originPos;
};

// Rescued worker: cheers, then runs away and fades out.
class WorkerVisual final : public Component {
public:
    Ref<SkeletonView> skeletonAnimation;
    REFLECT(WorkerVisual, skeletonAnimation)

    void OnSaveWorker(std::function<void()> onComplete); // `onComplete`: the worker has disappeared
    void FadeTo(float targetAlpha, float duration);
    void SetAlpha(float alpha);

    void OnEnable() override;

private:
    Task<> Leave(std::function<void()> onComplete);

    float currentAlpha = 1;
    Tween fading;
};

// Instantiates a template when it awakes, and destroys the instance with itself.
class GameAssetInstantiator final : public Component {
public:
    std::string prefabReference;
    bool instantiateOnAwake = true, setParentToThis = true;
    Ref<Object> parentTransform; // parent of the instance, by default this object
    REFLECT(GameAssetInstantiator, prefabReference, instantiateOnAwake, setParentToThis, parentTransform)

    void InstantiatePrefab();

    void Awake() override;
    void OnDestroy() override;

private:
    Ref<Object> made;
};

// Life-cycle events of its object.
class MonoLifecycleEvent final : public Component {
public:
    Event<> onAwakeEvent, onStartEvent, onEnableEvent, onDisableEvent, onDestroyEvent;
    REFLECT(MonoLifecycleEvent)

    void Awake() override { onAwakeEvent(); }
    void Start() override { onStartEvent(); }
    void OnEnable() override { onEnableEvent(); }
    void OnDisable() override { onDisableEvent(); }
    void OnDestroy() override { onDestroyEvent(); }
};

// Sets the sibling index (draw order): `Order`, or directly after `afterObject`.
class SetViewSiblingOrder final : public Component {
public:
    enum class OrderType { Custom, AfterObject };
    OrderType orderType = OrderType::Custom;
    int Order = 0;
    Ref<Object> afterObject;
    REFLECT(SetViewSiblingOrder, orderType, Order, afterObject)

    void UpdateSiblingIndex();
    void OnEnable() override { UpdateSiblingIndex(); }
};
REFLECT_ENUM(SetViewSiblingOrder::OrderType, Custom, AfterObject)

// Editing tool: replaces one tile by another in the whole tile map of its object.
class SwapTileTool final : public Component {
public:
    REFLECT(SwapTileTool)
    const std::vector<Name>& UsedTiles() const { return usedTiles; }
    void RefreshUsedTiles();
    void SwapTiles(int index, Name newTile); // index within the used tiles

private:
    std::vector<Name> usedTiles;
};

} // namespace Game
