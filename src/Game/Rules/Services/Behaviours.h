#pragma once
// Small components with one job each, for templates and scenes:
//
//     sign position=0,2,0  UpDownAnimation target=0,0.15,0 time=0.8
//     arrow  Image Sprite=arrow  ArrowAnimation scaleUpValue=1.2 IsReady=true
//     light  GameAssetInstantiator prefabReference=Fx_Lamp

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Tween.h"
#include "Engine/Async/Task.h"
#include "Engine/Render/TileMap.h"

namespace Game {

// An animation that waits until its owner has put everything in its place.
struct IAnimation {
    virtual ~IAnimation() = default;
    bool IsReady = false;
};

// Grows again and again, so that nobody misses it.
class ArrowAnimation final : public Component, public IAnimation {
public:
    Ref<Object> source; // without one, this object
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

// Goes up and down, or to and fro.
class UpDownAnimation final : public Component {
public:
    Vector3 target; // how far from its place
    float time = 1; // seconds for one way
    REFLECT(UpDownAnimation, target, time)

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Vector3 originPos;
};

// Somebody who was freed: he is glad, and runs off.
class WorkerVisual final : public Component {
public:
    Ref<SkeletonView> skeletonAnimation;
    REFLECT(WorkerVisual, skeletonAnimation)

    void OnSaveWorker(std::function<void()> onComplete); // when he is out of sight
    void FadeTo(float targetAlpha, float duration);
    void SetAlpha(float alpha);

    void OnEnable() override;

private:
    Task<> Leave(std::function<void()> onComplete);

    float currentAlpha = 1;
    Tween fading;
};

// Makes something from its template when it wakes, and takes it along when it goes.
class GameAssetInstantiator final : public Component {
public:
    std::string prefabReference;
    bool instantiateOnAwake = true, setParentToThis = true;
    Ref<Object> parentTransform; // under which it is made otherwise
    REFLECT(GameAssetInstantiator, prefabReference, instantiateOnAwake, setParentToThis, parentTransform)

    void InstantiatePrefab();

    void Awake() override;
    void OnDestroy() override;

private:
    Ref<Object> made;
};

// Tells others of the steps of its object's life.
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

// Where it is drawn among its siblings: at a place of its own, or right before another one.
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

// For who builds a level: puts one tile in the place of another, all over the map of its object.
class SwapTileTool final : public Component {
public:
    REFLECT(SwapTileTool)
    const std::vector<Name>& UsedTiles() const { return usedTiles; }
    void RefreshUsedTiles();
    void SwapTiles(int index, Name newTile); // of the used ones

private:
    std::vector<Name> usedTiles;
};

void RegisterBehaviours();

} // namespace Game
