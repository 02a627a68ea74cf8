/*
 * Moves two cloud banks into place, then sends single clouds across at random intervals through a
 * timer that renews itself. The tweens carry this component as their target, so Stop can end them
 * together with the timer. A cloud's active flag is the only record that it is drifting.
 */
#include "Game/Play/Tower/TowerClouds.h"

#include "Engine/Async/Timers.h"
#include "Engine/Base/Random.h"

namespace Game {

namespace {
constexpr float outside = 80; // distance beyond the visible edge
constexpr int mostDrifting = 2;
} // namespace

void TowerClouds::CloseIn() {
    Stop();
    // Read once, since a later call may find the banks in mid-flight.
    if (places.empty()) places = {cloudTop->AnchoredPosition, cloudBottom->AnchoredPosition};
    Owner().SetActive(true);
    auto close = [this](RectTransform& bank, Vector2 place, float from) {
        // A bank 200 high starts 280 away from its place.
        bank.AnchoredPosition = place + Vector2{0, from * (bank.Height() + outside)};
        return Tween::Value<Vector2>(bank.AnchoredPosition, place, 0.45f,
                                     [&bank](Vector2 now) { bank.AnchoredPosition = now; })
            .SetEase(Ease::OutCubic)
            .SetTarget(this);
    };
    close(*cloudTop, places[0], 1);
    // Both banks take equally long, so one callback is enough; two would start two timers.
    close(*cloudBottom, places[1], -1).OnComplete([this] { WaitForNext(); });
}

void TowerClouds::Stop() {
    next.End();
    Tweens::Kill(this);
    for (const Ref<RectTransform>& cloud : cloudFlyItems) cloud->Owner().SetActive(false);
}

void TowerClouds::WaitForNext() {
    next = Timer::Once(Random::Shared().NextFloat(1.1f, 2.4f), [this] {
        Drift();
        WaitForNext();
    });
}

void TowerClouds::Drift() {
    std::vector<RectTransform*> resting;
    for (const Ref<RectTransform>& cloud : cloudFlyItems) {
        if (!cloud->Owner().IsSetActive()) resting.push_back(cloud.Get());
    }
    const auto drifting = static_cast<int>(cloudFlyItems.size() - resting.size());
    if (!resting.empty() && drifting < mostDrifting) Cross(*Random::Shared().Pick(resting));
}

// Moves a cloud from right to left at a random height.
void TowerClouds::Cross(RectTransform& cloud) {
    const Rect sky = cloudRoot->Area();
    const Vector2 half = cloud.Size() / 2;
    const float low = sky.y + half.y, high = sky.Bottom() - half.y;
    // A cloud as high as the sky or higher has no range to choose from and is centred.
    const float y = low < high ? Random::Shared().NextFloat(low, high) : sky.Center().y;
    cloud.Owner().SetActive(true);
    cloud.Owner().SetAsLast();
    // With the sky from -500 to 500 and a cloud 200 wide, x runs from 680 to -680.
    Tween::Float(sky.Right() + half.x + outside, sky.x - half.x - outside, Random::Shared().NextFloat(6.5f, 10),
                 [&cloud, y](float x) {
                     cloud.AnchoredPosition = {x, y};
                 })
        .SetEase(Ease::Linear)
        .SetTarget(this)
        .OnComplete([&cloud] { cloud.Owner().SetActive(false); });
}

} // namespace Game
