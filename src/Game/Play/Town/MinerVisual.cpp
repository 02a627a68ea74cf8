/*
 * Shows mined ore either as a cooldown clock that runs down or as a worker who walks out and back.
 * When a view link changes, ShowMinedOreSystem chooses between the two by whether the entity
 * matches CdPhase, then calls the controller on that view. The controller keeps one tween for the
 * clock and one sequence for the worker, and disabling it stops both.
 */
#include "Game/Play/Town/MinerVisual.h"

#include "Game/Data/Constants/Assets.h"
#include "Game/Rules/TownModel/MinerManager.h"
#include "Game/World/POIModule/Components.h"
#include "Game/World/POISpawnerSystem/Components.h"

namespace Game {

void MinerVisualController::Awake() {
    // Read before any animation moves the worker, because each walk starts and ends at this place.
    door = workerVisual->Owner().LocalPosition();
    OnDisable();
}

void MinerVisualController::OnDisable() {
    ProductionPhaseEnd();
    countdown.Kill();
    clock->SetActive(false);
}

void MinerVisualController::StartCdCountdown(float share, float seconds) {
    // The old countdown goes first, so two tweens never write the same fill. With 30 of 120
    // seconds left the caller passes 0.25 and 30, and the fill falls from 0.25 to 0; with no
    // seconds left the clock is just hidden.
    countdown.Kill();
    clock->SetActive(seconds > 0);
    if (seconds <= 0) return;
    countdown = Tween::Float(share, 0, seconds, [this](float left) { cdImage->FillAmount = left; })
                    .SetEase(Ease::Linear)
                    .SetOwner(Ref(this))
                    .OnComplete([this] { clock->SetActive(false); });
}

void MinerVisualController::ProductionPhaseEnd() {
    work.Kill();
    workerVisual->Owner().SetActive(false);
    minerLight->SetActive(false);
}

// The worker walks out, is invisible for a second, and walks back.
void MinerVisualController::StartProductionPhase(bool loop) {
    // A walk in progress is not restarted, so several matching rewards on one entity still give
    // one worker.
    if (work.IsPlaying()) return;
    Object& worker = workerVisual->Owner();
    worker.SetActive(true);
    minerLight->SetActive(true);

    auto fade = [this](float from, float to) {
        return Tween::Float(from, to, 0.5f, [this](float alpha) { workerVisual->Tint.a = alpha; })
            .SetEase(Ease::InOutQuad);
    };
    auto walk = [&](Vector3 from, Vector3 to) {
        return Tween::Value<Vector3>(from, to, walkTime, [&worker](Vector3 place) { worker.SetLocalPosition(place); })
            .SetEase(Ease::Linear);
    };
    auto look = [this](float side) {
        return [this, side] {
            // The sign of the scale mirrors the figure. Taking the absolute value first keeps the
            // turn right on every loop, whichever way he faced before.
            workerVisual->Scale.x = side * std::abs(workerVisual->Scale.x);
            workerVisual->Animation().Set(0, "Walk", true);
        };
    };
    const Vector3 away = door + Vector3{walkDistance, 0, 0};
    // With walkTime 2 he walks from 0.5 to 2.5, fades out from 2 to 2.5 and reappears at 3.5,
    // which is the second out of sight.
    const float back = walkTime + 1.5f;
    work = Sequence::Create();
    work.SetLoops(loop ? -1 : 1).SetOwner(Ref(this));
    work.InsertCallback(0, look(1)).Insert(0, fade(0, 1)).Insert(0.5f, walk(door, away)).Insert(walkTime, fade(1, 0));
    work.InsertCallback(back, look(-1)).Insert(back, fade(0, 1));
    work.Insert(back + 0.5f, walk(away, door)).Insert(back + walkTime - 0.5f, fade(1, 0));
}

void ShowMinedOreSystem::OnUpdate() {
    ForEach<With<CdPhase>, Changed<ViewLink<MinerVisualController>>>(
        [&](const ViewLink<MinerVisualController>& view, const PoiOwnerComponent& by) {
            const auto* rest = world.Find<CoolDownComponent>(by.Owner);
            // A cooldown of zero length would make the share below a division by zero.
            if (!view.Value || !rest || rest->CoolDownTime <= 0) return;
            // Capped at the full length, so the share cannot exceed 1 even if the clock reports
            // more time left than the cooldown has.
            const float left = std::min(rest->SecondsLeft(Clock::UtcNow().Ticks), rest->CoolDownTime);
            view.Value->ProductionPhaseEnd();
            view.Value->StartCdCountdown(left / rest->CoolDownTime, left);
        });
    // Without a cooldown, the worker appears only for a reward of the Miner type whose ore has at
    // least one worker assigned.
    ForEach<Without<CdPhase>, Changed<ViewLink<MinerVisualController>>>(
        [&](const ViewLink<MinerVisualController>& view, const Buffer<QuestRewardBuffer>& rewards) {
            for (const QuestRewardBuffer& ore : rewards) {
                if (view.Value && ore.RewardType == Name(StaticValue::AssetDefaultType::Miner) &&
                    miners.GetWorkerCount(ore.RewardId.ToString()) > 0)
                    view.Value->StartProductionPhase(true);
            }
        });
}

} // namespace Game
