// Animations of dropped loot.

#include "Engine/Animation/Tween.h"
#include "Engine/Audio/AudioDevice.h"
#include "Engine/Scene/Assets.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/ViewSystems/FightEffects.h"
#include "Game/World/CommonSystems/NavMeshUtils.h"
#include "Game/World/LootDropLogic/LootDropLogic.h"
#include "Game/World/View/SlowMotion.h"
#include "Kit/SoundManager/AudioManager.h"

namespace Game {

namespace {

// Effect and sound when loot reaches the hero. The pitch rises with each item of a quick series.
void ShowArrival(const World& world, Vector3 place) {
    // Both statics outlive the world, whose `Elapsed` may start anew; the check `now >= last` then
    // begins a new series.
    static double last = 0;
    static size_t note = 0;
    constexpr float Pitches[] = {1, 1.12f, 1.26f, 1.5f, 1.68f, 2};
    const double now = world.Time().Elapsed;
    // Arrivals less than 0.4 s apart climb one step each and stay on the last pitch: 1, 1.12, 1.26
    // and so on up to 2. A longer gap returns to 1.
    note = now >= last && now < last + 0.4 ? std::min(note + 1, std::size(Pitches) - 1) : 0;
    last = now;
    ShowEffect("Fx_Pick", place, 0.6f);
    if (AudioManager* audio = AudioManager::Instance())
        audio->PlaySound(Assets::Load<AudioClip>("coin").Result(), Pitches[note]);
}

} // namespace

void ItemDropEntityBehaviour::BindEntity(World& world, Entity entity) {
    LinkView(world, entity, *this);
    // Marks the loot for `ItemDropInitSystem`, which starts the throw in its own update, after
    // `LayDown` has filled in the components.
    world.Add(entity, ItemDropInitComponent{});
}

// The tweens below name this view as their target, so this stops them all. Otherwise an old tween
// could still move the object after it was taken from the pool again.
void ItemDropEntityBehaviour::OnDisableInternal() { Tweens::Kill(this); }

void ItemDropEntityBehaviour::Show(const ItemDropRecord& record, Rarity rarity, bool isItem) {
    spriteRenderer->Sprite = record.SpriteAddress;
    // Set from a scale of one rather than multiplied, as a pooled object still has the scale of
    // its last use.
    spriteRenderer->Owner().SetLocalScale(Vector3{1, 1, 1} * record.SpriteScale);
    if (!skeletonAnimation) return;
    skeletonAnimation->Owner().SetActive(isItem);
    const std::string beam = EnumText(rarity);
    // The beam's animation is looked up by the rarity's text. If the skeleton has none of that
    // name, its animation is left as it is.
    if (isItem && skeletonAnimation->Data().Has(beam)) skeletonAnimation->Animation().Set(0, beam, true);
}

void ItemDropEntityBehaviour::JumpTo(Vector3 place, std::function<void()> onLanded) {
    const Vector3 from = Owner().Position();
    Tween::Float(0, 1, dropDuration,
                 [this, from, place](float t) {
                     Vector3 now = from + (place - from) * t;
                     // A parabola that is 0 at both ends and reaches `riseHeight` at t = 0.5. With
                     // a height of 2, t = 0.25 gives 2 * 4 * 0.25 * 0.75 = 1.5.
                     now.y += riseHeight * 4 * t * (1 - t);
                     Owner().SetPosition(now);
                 })
        .SetEase(Ease::Linear)
        .SetTarget(this)
        .SetOwner(Ref(this))
        .OnComplete(std::move(onLanded));
}

void ItemDropEntityBehaviour::PlayDropEffect() {
    World* world = ValidateWorld();
    if (!world) return;
    // Keeps `PickUpItemDropSystem` away from the loot until it has landed; the callback below
    // removes it.
    world->Add(LinkedEntity, ItemDropWaitAnimationComponent{});
    const Vector3 place = NavMeshUtils::GetValidPositionAround(*world, Owner().Position(), minRadius, maxRadius,
                                                               {.MaxTries = 10, .MinEdgeDistance = 1.5f});
    JumpTo(place, [this] {
        World* now = ValidateWorld();
        if (!now) return;
        now->Remove<ItemDropWaitAnimationComponent>(LinkedEntity);
        // `LayDown` gives a rarity to items only, so coins and hearts land without slow motion or
        // sound.
        const auto* rarity = now->Find<ItemRarityComponent>(LinkedEntity);
        if (rarity && rarity->Value >= Rarity::Epic) SlowMoment(0.35f, 0.3f).Forget();
        AudioManager* audio = rarity ? AudioManager::Instance() : nullptr;
        if (!audio) return;
        audio->PlaySound(rarity->Value >= Rarity::Mythic      ? "found_mythic"
                         : rarity->Value == Rarity::Legendary ? "found_legendary"
                         : rarity->Value == Rarity::Epic      ? "found_epic"
                         : rarity->Value == Rarity::Rare      ? "found_rare"
                                                              : "found_common");
    });
}

void ItemDropEntityBehaviour::PlayCollectEffect(Entity hero, std::function<void(World&)> onArrived, float wait) {
    const World* world = ValidateWorld();
    const auto* target = world ? world->Find<WorldTransform>(hero) : nullptr;
    Vector3 away = target ? Owner().Position() - target->Value.T : Vector3();
    // Without a hero, or with the loot right on top of him, there is no direction to normalize.
    // The vector stays zero and the loot waits in place instead of being pushed.
    away = LengthSquared(away) > 1e-6f ? Normalize(away) : Vector3{};
    away = Quaternion::Euler({0, GlobalRandom::Range(-45.f, 45.f), 0}) * away;
    const Vector3 from = Owner().Position(), pushed = from + away * pushDistance;
    auto arrive = [this, hero, onArrived = std::move(onArrived)] {
        // The world is fetched before the cleanup releases the view, because the effect and
        // `onArrived` still need it afterwards.
        World* now = ValidateWorld();
        CleanupEntityBehaviour();
        if (!now || !now->Exists(hero)) return;
        if (const auto* him = now->Find<WorldTransform>(hero)) ShowArrival(*now, him->Value.T + Vector3{0, 0.9f, 0});
        if (onArrived) onArrived(*now);
    };
    auto fly = [this, hero, pushed, arrive = std::move(arrive)] {
        Tween::Float(0, 1, flyDuration,
                     [this, hero, pushed](float t) {
                         // The hero is looked up in each step, so the loot follows him while he
                         // runs. If he is gone, it stays where it is, but the tween still
                         // completes and `arrive` releases the view.
                         World* now = ValidateWorld();
                         const auto* him = now ? now->Find<WorldTransform>(hero) : nullptr;
                         if (him) Owner().SetPosition(pushed + (him->Value.T + Vector3{0, 0.5f, 0} - pushed) * t);
                     })
            .SetEase(Ease::InQuad)
            .SetTarget(this)
            .SetOwner(Ref(this))
            .OnComplete(arrive);
    };
    // Loot without a delay isn't staggered. A coin with index 8 and a wait of 1 s starts after 1 +
    // 0.06 * 2 = 1.12 s.
    if (wait > 0) wait += 0.06f * static_cast<float>(LinkedEntity.Index % 6); // staggers coins
    Tween::Float(0, 1, pushDuration, [this, from, pushed](float t) { Owner().SetPosition(from + (pushed - from) * t); })
        .SetEase(Ease::OutQuad)
        .SetDelay(wait)
        .SetTarget(this)
        .SetOwner(Ref(this))
        .OnComplete(std::move(fly));
}

} // namespace Game
