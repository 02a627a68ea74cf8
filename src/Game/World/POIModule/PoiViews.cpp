/*
 * Puts the state of POIs on screen and takes the player's tap on their button. Most views attach
 * themselves to an entity with LinkView in BindEntity, and systems then reach them through
 * FindView and push values into them. Poi4Controller goes further: it creates one entity for each
 * stone it finds, so that the plate system can drive every stone separately. The two destroy
 * components play a fade first and recycle the object at its end. Their delayed callbacks hold a
 * Ref and test it, because the object may be gone when the tween ends.
 */
#include "Game/World/POIModule/PoiViews.h"
#include "Game/World/CommonSystems/HeroTrigger.h"

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/World/InteractivePoint/GroundLoader.h"
#include "Game/World/POIModule/POIModule.h"
#include "Game/World/View/VisualController.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Game {

void BasePoiVisualController::SetState(std::string_view state, float speed, float delay) {
    for (VisualController* part : Owner().GetAllInChildren<VisualController>()) part->SetState(state, speed, delay);
}

void SetupPoiSkinMono::Awake() {
    if (!randomSkin || !skeletonAnimation || !skeletonAnimation->Owner().IsActive()) return;
    const std::vector<std::string> skins = skeletonAnimation->Data().Skins();
    // The size is the upper bound, which must be exclusive: three skins give the indices 0 to 2.
    if (!skins.empty()) skeletonAnimation->Skin = skins[GlobalRandom::Range(0, static_cast<int>(skins.size()))];
}

void PoiDestroyController::DestroyGameObject() {
    // Both paths below end here, at once or after the fade. The ring is reset before the object is
    // recycled.
    auto leave = [self = Ref(*this)] {
        if (!self) return;
        if (auto* ring = self->Owner().GetInChildren<GroundLoader>(true)) ring->Reset();
        Recycle(*self);
    };
    if (auto* figure = Owner().GetInChildren<VisualController>()) {
        figure->FadeInOut(false, 1, leave);
    } else {
        leave();
    }
}

void Poi_7_Npc_Destroy::DestroyGameObject() {
    auto* figure = Owner().GetInChildren<VisualController>();
    if (!figure) return Recycle(*this);
    // Stays 0 if the figure cannot walk: then it fades where it stands. Otherwise it covers 3 m in
    // 1.5 s, a steady 2 m/s because of the linear ease.
    float seconds = 0;
    if (auto run = figure->TrySetAnimation(VisualController::Walk)) {
        seconds = 1.5f;
        figure->SetDirection({1, 0, 0});
        Tween::Move(Owner(), Owner().Position() + Vector3{3, 0, 0}, seconds).SetEase(Ease::Linear);
    }
    Tween::Timer(seconds, [self = Ref(*this), body = Ref(*figure)] {
        if (self && body)
            body->FadeInOut(false, 1, [self] {
                if (self) Recycle(*self);
            });
    }).SetOwner(Ref(*this));
}

void PlateVisualController::OnPlateTrigger(float share) {
    if (!skeletonAnimation) return;
    SkeletonAnimation& figure = skeletonAnimation->Animation();
    if (share <= 0) {
        figure.Set(0, "Idle", true);
    } else if (share >= 1) {
        figure.Set(0, "Lit", true);
    } else {
        // Only the first step away from dark starts the animation. With a time scale of 0 it does
        // not advance by itself, so the line below alone sets its position: a share of 0.4 in a 2
        // s animation gives 0.8 s.
        if (shown <= 0) figure.Set(0, "Lighting", false)->TimeScale = 0;
        // The animation follows the plate's progress, whatever its own duration is.
        if (auto entry = figure.Current(0)) entry->TrackTime = share * entry->Duration();
    }
    shown = share;
}

void Poi4Controller::BindEntity(World& world, Entity place) {
    LinkView(world, place, *this);
    const auto* data = world.Find<PoiCommonComponent>(place);
    // Without POI data the place keeps its link but gets no plates.
    if (!data) return;
    auto& stones = world.Ensure<PlateEntity>(place);
    for (PlateVisualController* stone : Owner().GetAllInChildren<PlateVisualController>()) {
        const Entity plate = world.Create(LocalTransform{stone->Owner().Position()}, WorldTransform{},
                                          TriggerCircleTag{}, PlateComponent{TimeToTrigger, 0, false, data->Type});
        AddHeroTrigger(world, plate, PhysicsCollider::Sphere({}, Radius));
        // The link is on the plate's entity, not on the place, so each stone shows the timer of
        // its own plate.
        LinkView(world, plate, *stone);
        stone->OnPlateTrigger(0);
        stones.push_back({plate});
    }
}

// Changes the look only: the timers and IsTrigger of the plate entities stay as they are.
void Poi4Controller::OnCompletePoi() {
    for (PlateVisualController* stone : Owner().GetAllInChildren<PlateVisualController>()) stone->OnPlateTrigger(1);
}

bool ActivePoiHandler::BindEntityInternal(World& place, Entity who) { return place.Has<PoiCommonComponent>(who); }

bool ActivePoiHandler::CanShowButton() const {
    // The hero's arrival moves the POI from InActiveState to TriggerPhase, so the button has to
    // accept both.
    return !IsEnemyAround && (world->IsOn<InActiveState>(entity) || world->IsOn<TriggerPhase>(entity));
}

void ActivePoiHandler::OnInteract() {
    if (!InteractCondition()) return;
    // This only marks the entity. PoiTriggerPhaseSystem reads the mark while the hero stands in
    // the ring and removes it on activation.
    world->Add(entity, RequestActivePoi{});
    OnExitFocus();
}

void UIChatBoxDecor::BindEntity(World& world, Entity entity) {
    LinkView(world, entity, *this);
    if (chatBoxObj) chatBoxObj->SetActive(false);
}

void UIChatBoxDecor::Show(std::vector<std::string> lines, float duration, float frequency, bool isLoop, bool isRandom) {
    // Comes before the checks, so that the loop of an earlier call ends even if this one shows
    // nothing.
    next.Kill();
    if (!text || !chatBoxObj) return;
    // An empty list keeps the text that is already there.
    if (!lines.empty()) text->SetEntry(lines[isRandom ? GlobalRandom::Range(0, static_cast<int>(lines.size())) : 0]);
    chatBoxObj->SetActive(true);
    // Copies the arguments, which no longer exist when the timer fires. With a duration of 1 and a
    // frequency of 0.5 a loop repeats every 1.5 s, and picks a new random line each time.
    auto fallSilent = [=, this] {
        chatBoxObj->SetActive(false);
        if (isLoop) next = Tween::Timer(frequency, [=, this] { Show(lines, duration, frequency, isLoop, isRandom); });
    };
    next = Tween::Timer(duration, fallSilent);
}

void IndicatorObjectView::BindEntity(World& world, Entity entity) {
    LinkView(world, entity, *this);
    SetActiveIndicator(false);
}

void IndicatorObjectView::SetActiveIndicator(bool isActive) {
    if (indicatorObject && indicatorObject->IsSetActive() != isActive) indicatorObject->SetActive(isActive);
}

void IndicatorObjectView::OnTracking(Vector3 target, Vector3 hero, std::string seconds, float hiddenWithin) {
    if (!indicatorObject) return;
    const Vector3 way = target - hero;
    const float distance = Length(way);
    SetActiveIndicator(distance > hiddenWithin);
    if (text) text->Value = std::move(seconds);
    // Too short to give a direction: dividing by it could yield NaN. The arrow keeps its last
    // pose.
    if (distance <= 1e-5f) return;
    // Farther away behind the hero: there his figure and its health bar would be under the arrow.
    const Vector3 direction = way / distance;
    // With a radius of 2 the arrow is 2 m away sideways or towards negative z, and up to 3.8 m
    // away straight along positive z.
    indicatorObject->SetPosition(hero + direction * (radius * (1 + 0.9f * std::max(0.f, direction.z))));
    indicatorObject->SetRotation(Quaternion::LookRotation(way));
}

} // namespace Game
