/*
 * Flies reward icons from their source objects to the registered counters and tells the counters
 * when to freeze, count up and follow their value again. PlayRewardAnimation makes one cloud per
 * asset and awaits them all; SpawnAssetCloud picks the target, creates the pictures and waits for
 * their flights; Fly moves a single picture, and the first one to arrive makes the target react.
 * Targets are raw pointers in a shared list, so a flight looks its holder up there again before
 * using it.
 */
#include "Game/Rules/Services/RewardVfxCollectServices.h"

#include "Engine/Animation/Tween.h"
#include "Engine/Async/Loop.h"
#include "Engine/Base/Random.h"
#include "Engine/UI/Image.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/Services/AssetService.h"
#include "Kit/SoundManager/AudioManager.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {
constexpr int MostPictures = 20;
constexpr float CloudRadius = 200; // units
} // namespace

// ---- Targets

Subscription RewardVfxCollectServices::RegisterAssetFlyingTarget(std::string type, std::string id,
                                                                 IAssetUIHolder& holder) {
    targets->push_back({std::move(type), std::move(id), &holder});
    // The subscription shares ownership of the list, so it can still be ended after this service
    // is gone. Type and id are read back from the list because the parameters were moved into it.
    return Subscription([targets = targets, type = targets->back().Type, id = targets->back().Id, holder = &holder] {
        std::erase_if(*targets, [&](const Target& target) {
            return target.Holder == holder && target.Type == type && target.Id == id;
        });
    });
}

// Visible targets are preferred to hidden ones.
IAssetUIHolder* RewardVfxCollectServices::TryGetAssetFlyingTarget(const std::string& type,
                                                                  const std::string& id) const {
    IAssetUIHolder* best = nullptr;
    int bestRank = -1;
    // Runs from the newest to the oldest, and only a higher rank replaces the best, so the latest
    // registration wins a tie.
    for (auto target = targets->rbegin(); target != targets->rend(); ++target) {
        if (target->Type != type || (target->Id != id && !target->Id.empty())) continue;
        // Visibility adds 2 and an exact id adds 1: a visible target for the whole type (2) beats
        // a hidden one for this very asset (1).
        const int rank = 2 * (target->Holder->GetFlyTargetTransform() != nullptr) + (target->Id == id);
        if (rank > bestRank) bestRank = rank, best = target->Holder;
    }
    return best;
}

// Compares addresses only, so it can be asked about a holder that has already been destroyed.
bool RewardVfxCollectServices::IsThere(const IAssetUIHolder& holder) const {
    return std::ranges::find(*targets, &holder, &Target::Holder) != targets->end();
}

// Tells all targets of the asset, since another one may be visible by then.
void RewardVfxCollectServices::Tell(const Asset& asset, void (IAssetUIHolder::*news)()) const {
    // Iterates over a copy, since a holder may register or remove targets in its callback, which
    // would invalidate the iterators.
    for (const Target& target : std::vector(*targets)) {
        if (target.Type == asset.AssetType && (target.Id == asset.AssetId || target.Id.empty()))
            (target.Holder->*news)();
    }
}

void RewardVfxCollectServices::MarkAssetUIHolderPrepare(const AssetList& rewards) const {
    for (const auto& asset : rewards) Tell(*asset, &IAssetUIHolder::OnAssetFlyingPrepare);
}

void RewardVfxCollectServices::Release(const AssetList& rewards) const {
    for (const auto& asset : rewards) Tell(*asset, &IAssetUIHolder::OnAssetFlyingComplete);
}

// ---- Animation

Task<> RewardVfxCollectServices::PlayRewardAnimation(AssetList rewards, Object& source) {
    OrderedMap<std::string, Ref<Object>> sources;
    for (const auto& asset : rewards) sources[asset->AssetId] = &source;
    return PlayRewardAnimation(std::move(rewards), std::move(sources));
}

Task<> RewardVfxCollectServices::PlayRewardAnimation(AssetList rewards, OrderedMap<std::string, Ref<Object>> sources) {
    std::vector<Task<>> clouds;
    for (const auto& asset : rewards) {
        auto source = sources.find(asset->AssetId);
        const bool isQuiet = std::ranges::find(params.IgnorePayoutIdsInRewardPopup, asset->AssetId) !=
                             params.IgnorePayoutIdsInRewardPopup.end();
        // An amount below 1 would give no picture at all, so it takes the other branch.
        if (source != sources.end() && source->second && !isQuiet && asset->Amount >= 1) {
            clouds.push_back(SpawnAssetCloud(asset, PlaceOf(*source->second)));
        } else {
            // Nothing flies for this asset, so its counters are released at once; after a prepare
            // they would otherwise stay frozen.
            Tell(*asset, &IAssetUIHolder::OnAssetFlyingComplete);
        }
    }
    for (Task<>& cloud : clouds) co_await cloud;
}

// Position on the root canvas, in front of the object. Signs over buildings are boards in the world.
Vector3 RewardVfxCollectServices::PlaceOf(const Object& source) const {
    const auto* rect = source.Get<RectTransform>();
    // Without a RectTransform the object stands in the world, and its own position serves as the
    // start.
    if (!rect || !screens.RootUICanvas) return source.Position();
    Object& root = screens.RootUICanvas->Owner();
    // Goes through screen coordinates, because the source may lie on another canvas or on a board
    // in the world; the local z of 0 then puts the point on the plane of the root canvas.
    const Vector2 place = root.Require<RectTransform>().ScreenToLocal(rect->ToScreen().Point({}));
    return root.WorldMatrix().Point({place.x, place.y, 0});
}

Task<> RewardVfxCollectServices::SpawnAssetCloud(std::shared_ptr<Asset> asset, Vector3 from) {
    IAssetUIHolder* holder = TryGetAssetFlyingTarget(asset->AssetType, asset->AssetId);
    if (!holder) co_return;
    const RectTransform* target = holder->GetFlyTargetTransform();
    if (!target || !screens.RootUICanvas) {
        Tell(*asset, &IAssetUIHolder::OnAssetFlyingComplete);
        co_return;
    }
    audio.PlaySound("coin_appear");
    // Shared by all flights of this cloud, so that only the first arrival triggers the target.
    auto hasHit = std::make_shared<bool>(false);
    std::vector<Task<>> flights;
    // One picture per whole unit up to the limit: 7.9 gives 7, and 500 gives 20.
    const int count = static_cast<int>(std::min<float>(asset->Amount, MostPictures));
    for (int i = 0; i < count; ++i) {
        Object& picture = Instantiate("CommonFloatingAsset", &screens.RootUICanvas->Owner());
        picture.SetAsLast();
        picture.SetPosition(from);
        picture.Get<Image>()->Sprite = assets.GetIcon(asset->AssetId, asset->AssetType);
        // The target position is copied now, so the pictures don't follow a counter that moves
        // later.
        flights.push_back(Fly(picture, target->Owner().Position(), hasHit, *holder));
    }
    try {
        co_await DelayReal(0.8f,
                           screens.RootUICanvas->Owner().WhileActive()); // they have spread, and fly to the target now
        audio.PlaySound("reward_fly");
        for (Task<>& flight : flights) co_await flight;
    } catch (const Cancelled&) {} // the scene was unloaded
    // Also reached after a cancellation, so that the counters don't stay frozen.
    Tell(*asset, &IAssetUIHolder::OnAssetFlyingComplete);
}

Task<> RewardVfxCollectServices::Fly(Object& picture, Vector3 to, std::shared_ptr<bool> hasHit,
                                     IAssetUIHolder& holder) {
    const Ref<Object> self = &picture;
    const CancelToken token = picture.WhileActive();
    auto& rect = *picture.Get<RectTransform>();
    Random& chance = Random::Shared();
    // The square root spreads the pictures evenly over the disc; without it they would crowd in
    // the centre. A draw of 0.25 gives half the radius, 100 units.
    const float angle = chance.NextFloat(0, 2 * Pi), far = CloudRadius * std::sqrt(chance.NextFloat(0, 1));
    const Vector2 away{far * std::cos(angle), far * std::sin(angle)};
    const Vector3 aside{rect.AnchoredPosition.x + away.x, rect.AnchoredPosition.y + away.y, 0};
    Tween::Fade(picture, 1, 0.2f).SetUnscaled();
    co_await Tween::LocalMove(picture, aside, chance.NextFloat(0.6f, 0.8f))
        .SetEase(Ease::OutCubic)
        .SetUnscaled()
        .Wait(token);
    // With the spread of 0.6 to 0.8 s before it, this pause lets the pictures leave 0.8 to 1 s
    // after their start.
    co_await DelayReal(0.2f, token);
    // Not awaited: the picture shrinks while the move below, equally long, carries it to the
    // target.
    Tween::Scale(picture, {0.3f, 0.3f, 1}, 0.5f).SetEase(Ease::InExpo).SetUnscaled();
    co_await Tween::Move(picture, to, 0.5f).SetEase(Ease::InSine).SetUnscaled().Wait(token);
    // About half of the arrivals are heard, so 20 pictures make some 10 sounds.
    if (chance.NextFloat(0, 1) < 0.5f) audio.PlaySound("claim_reward");
    // The flag is set even if the holder has unregistered during the flight; later pictures then
    // skip the check.
    if (!std::exchange(*hasHit, true) && IsThere(holder)) {
        holder.OnAssetFlyingHittedTarget();
        if (RectTransform* target = holder.GetFlyTargetTransform()) {
            Tweens::Kill(target, true); // restores its size first, so that pulses don't add up
            // SetTarget ties the pulse to the transform, by which the Kill above finds it at the
            // next hit.
            Tween::PunchScale(target->Owner(), {0.5f, 0.5f, 0}, 0.5f).SetUnscaled().SetTarget(target);
        }
    }
    // The picture may already have been destroyed during the waits, hence the check through the
    // Ref.
    if (self) self->Destroy();
}

} // namespace Game
