/*
 * Implements small, independent scene components: looping scale and position animations, the
 * departure of a rescued worker, template spawning, sibling ordering and tile swapping. The two
 * looping animations store a rest pose before they tween; on disable they kill the tween first and
 * then write that pose back. Tweens are tagged with their component, so one kill call finds them.
 */
#include "Game/Screens/Widgets/Behaviours.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/Template.h"
#include "Engine/UI/RectTransform.h"
#include "Game/Screens/Widgets/TweenExtension.h"

namespace Game {

// ---- ArrowAnimation

void ArrowAnimation::OnEnable() {
    // Read before a tween starts, because OnDisable writes this value back.
    scaleAtRest = Shown().LocalScale();
    Pulse().Forget();
}

void ArrowAnimation::OnDisable() {
    Tweens::Kill(this);
    Shown().SetLocalScale(scaleAtRest);
}

Task<> ArrowAnimation::Pulse() {
    // The component may be enabled before its owner sets IsReady, so the pulse waits, bound to the
    // time the object is active. With scaleDuration 1 each loop then lasts 0.5 seconds.
    co_await Until([this] { return IsReady; }, Owner().WhileActive());
    ScaleTo(scaleUpValue, scaleDuration / 2).SetEase(Ease::Linear).SetLoops(-1);
}

Tween ArrowAnimation::ScaleTo(float size, float seconds) const {
    // The pulse, ScaleUp and ScaleDown drive the same scale, so a new one replaces the one before.
    Tweens::Kill(this);
    return Tween::Scale(Shown(), Vector3{1, 1, 1} * size, seconds).SetTarget(this).SetUnscaled();
}

void ArrowAnimation::ScaleUp() { ScaleTo(scaleUpValue, scaleDuration).SetEase(Ease::OutBack); }
void ArrowAnimation::ScaleDown() { ScaleTo(1, scaleDuration).SetEase(Ease::InBack); }

// ---- UpDownAnimation

void UpDownAnimation::Awake() {
    if (auto* rect = Owner().Get<RectTransform>()) rect->Sync(); // not laid out yet
    // Stored once, after the sync; each enable and disable returns to it, so the object doesn't
    // drift.
    originPos = Owner().LocalPosition();
}

void UpDownAnimation::OnEnable() {
    Owner().SetLocalPosition(originPos);
    // `target` is added to the origin: from (0, 2, 0) with (0, 0.15, 0) the object moves between y
    // 2 and y 2.15.
    Tween::LocalMove(Owner(), originPos + target, time).SetLoops(-1, ELoop::Yoyo).SetTarget(this);
}

void UpDownAnimation::OnDisable() {
    Tweens::Kill(this);
    Owner().SetLocalPosition(originPos);
}

// ---- WorkerVisual

void WorkerVisual::OnEnable() {
    if (!skeletonAnimation) return;
    // A fade left from an earlier departure would keep lowering the alpha and finally hide the
    // skeleton again.
    fading.Kill();
    SetAlpha(1);
    skeletonAnimation->Owner().SetActive(true);
    skeletonAnimation->Animation().Set(0, "Idle", true);
}

void WorkerVisual::OnSaveWorker(std::function<void()> onComplete) { Leave(std::move(onComplete)).Forget(); }

Task<> WorkerVisual::Leave(std::function<void()> onComplete) {
    constexpr float seconds = 1.5f;
    const CancelToken here = Owner().WhileActive();
    if (skeletonAnimation) {
        Object& worker = skeletonAnimation->Owner();
        auto joy = skeletonAnimation->Animation().Set(0, "Win", false);
        co_await Until([&joy] { return joy->HasEnded; }, here);
        // Not awaited: moving, walking and fading run side by side, and the delay below spans the
        // same 1.5 seconds.
        Tween::Move(worker, worker.Position() + Vector3{2, 0, 0}, seconds);
        skeletonAnimation->Animation().Set(0, "Walk", true);
        FadeTo(0, seconds);
        co_await DelayReal(seconds, here);
    }
    // Without a skeleton the steps above are skipped and the callback runs at once.
    if (onComplete) onComplete();
}

void WorkerVisual::FadeTo(float targetAlpha, float duration) {
    fading.Kill();
    // Starts from the alpha last set, so a fade that interrupts another one doesn't jump.
    fading = Tween::Float(currentAlpha, targetAlpha, duration, [this](float alpha) { SetAlpha(alpha); })
                 .SetOwner(Ref(this))
                 .OnComplete([this] {
                     if (skeletonAnimation) skeletonAnimation->Owner().SetActive(false);
                 });
}

void WorkerVisual::SetAlpha(float alpha) {
    currentAlpha = alpha;
    if (skeletonAnimation) skeletonAnimation->Tint = {1, 1, 1, alpha};
}

// ---- GameAssetInstantiator

void GameAssetInstantiator::Awake() {
    if (instantiateOnAwake) InstantiatePrefab();
}

void GameAssetInstantiator::InstantiatePrefab() {
    const auto prefab = Assets::Load<Template>(prefabReference);
    // Checked before the old instance is destroyed, so a failed load keeps it.
    if (!prefab.Succeeded() || prefab->IsStandIn())
        return Log::Error("Failed to instantiate prefab: {0}", prefabReference);
    if (made) made->Destroy();
    made = &prefab->Instantiate(setParentToThis ? &Owner() : parentTransform.Get());
}

void GameAssetInstantiator::OnDestroy() {
    if (made) made->Destroy();
}

// ---- SetViewSiblingOrder

void SetViewSiblingOrder::UpdateSiblingIndex() {
    // An object that moves back leaves a gap that shifts `afterObject` down by one. From 5 to
    // behind 2 gives 2 + 1 = 3; from 1 to behind 4 gives 4 + 0 = 4.
    if (orderType == OrderType::Custom)
        Owner().SetSiblingIndex(Order);
    else if (afterObject)
        Owner().SetSiblingIndex(afterObject->SiblingIndex() + (afterObject->SiblingIndex() < Owner().SiblingIndex()));
}

// ---- SwapTileTool

void SwapTileTool::RefreshUsedTiles() {
    const TileMap* map = Owner().Get<TileMap>();
    // Without a tile map the list is empty, and SwapTiles then rejects every index.
    usedTiles = map ? map->UsedTiles() : std::vector<Name>();
}

void SwapTileTool::SwapTiles(int index, Name newTile) {
    if (index < 0 || index >= static_cast<int>(usedTiles.size()))
        return Log::Error("Invalid index or usedTiles not initialized. Please refresh used tiles first.");
    Owner().Get<TileMap>()->Swap(usedTiles[index], newTile);
}

} // namespace Game
