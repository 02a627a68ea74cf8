/*
 * Drives a unit's figure from state that the methods share: a gate that holds back new states
 * while a one-shot or a sequence runs, colour layers (base, condition tint, opacity) that are
 * joined before they reach the skeleton, and the template's look, recorded on waking. A state name
 * is looked up as a table entry, which yields an animation name for track 0. Disabling undoes the
 * changes and returns to the default state, so that a pooled view starts afresh; a new field that
 * alters the look has to be reset there too.
 */
#include "Game/World/View/VisualController.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"
#include "Engine/Scene/Assets.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Game {

namespace {
constexpr float mixDuration = 0.2f;

// The result points into `table`, so it lasts as long as that element stays in place. Of duplicate
// names the first counts.
template<class Table> const SpineAnimationStateInfo::StateInfo* FindState(const Table& table, std::string_view name) {
    auto state = std::ranges::find(table, name, &SpineAnimationStateInfo::StateInfo::StateName);
    return state == table.end() ? nullptr : &*state;
}
} // namespace

// ---- States and their animations

const std::vector<SpineAnimationStateInfo::StateInfo>* SpineAnimationStateInfo::Table() const {
    // The default name is tested first, so an entry of that name in `transformToStateInfos` is not
    // consulted. An unknown transform has no table, and states then fall back to animations of the
    // same name.
    if (currentTransformName == defaultTransformName) return &stateInfos;
    auto table = std::ranges::find(transformToStateInfos, currentTransformName, &TransformToStateInfo::transformName);
    return table == transformToStateInfos.end() ? nullptr : &table->stateInfoList;
}

const SpineAnimationStateInfo::StateInfo* SpineAnimationStateInfo::TryGetStateInfo(std::string_view state) const {
    auto* table = Table();
    return table ? FindState(*table, state) : nullptr;
}

const SpineAnimationStateInfo::StateInfo& SpineAnimationStateInfo::GetStateInfo(std::string_view state) const {
    if (auto* info = TryGetStateInfo(state)) return *info;
    throw Error("State {0} not found in MappingStateAnimation for transform {1}", state, currentTransformName);
}

std::string SpineAnimationStateInfo::GetDefaultState() const {
    if (auto* table = Table()) {
        auto state = std::ranges::find(*table, true, &StateInfo::IsDefaultState);
        if (state != table->end()) return state->StateName;
    }
    return VisualController::Idle;
}

// ---- Life cycle

void VisualController::Awake() {
    const SkeletonView& body = *skeletonAnimation;
    originalColor = baseColor = body.Tint;
    originalSkin = body.Skin;
    // The sign of the scale goes into `facing` and the size stays positive: x = -2 is kept as 2
    // with facing -1.
    originalScale = {std::abs(body.Scale.x), body.Scale.y};
    facing = body.Scale.x < 0 ? -1.f : 1.f;
    bodyPlace = body.Owner().LocalPosition();
    // Kept relative to the body, so that the bar can follow it when it is lifted.
    if (healthBarView) barOffset = healthBarView->Owner().LocalPosition() - bodyPlace;
    if (!shadowTransform) return;
    shadowPlace = shadowTransform->LocalPosition();
    shadowScale = shadowTransform->LocalScale();
    shadowShown = shadowTransform->IsSetActive();
}

void VisualController::OnEnable() {
    // Taken once, before any transformation, since OnDisable compares the current body with it.
    if (!originalData) originalData = skeletonAnimation->Animation().Data();
    ResetToDefaultState();
}

// Restores the template's look for the next unit that uses this view.
void VisualController::OnDisable() {
    // The tweens stop before the colours are reset, as a running one would write its own colour
    // over them.
    flash.Kill();
    fade.Kill();
    flash = fade = {};
    while (!conditions.empty()) ShowCondition(std::string(conditions.back().View), false);
    for (Rim rim : {Rim::Aimed, Rim::Power, Rim::Strikes}) ShowRim(rim, 0);
    baseColor = originalColor;
    opacity = 1;
    // -1 differs from every speed from 0 up, so the next SetSpeed takes effect.
    lastSpeed = -1;
    lastFlash = -1;
    StopSequenceState();
    if (!skeletonAnimation) return;
    skeletonAnimation->Flash.a = 0;
    // Comes before the reset to the default state, which is read from the table of the current
    // transform.
    spineAnimationStateInfo.ResetCurrentTransform();
    if (originalData && skeletonAnimation->Animation().Data() != originalData)
        skeletonAnimation->SetData(originalData, originalSkin);
    skeletonAnimation->Skin = originalSkin;
    skeletonAnimation->Scale = originalScale;
    // The remembered places may include a lift that was active at the time, so the offset is set
    // to zero afterwards.
    RestoreFigures();
    MoveVisualOffset(0, 0);
    // `originalScale` has no sign; this puts the current direction back.
    Turn();
    ResetToDefaultState();
}

void VisualController::BindEntity(World& world, Entity entity) {
    LinkView(world, entity, *this);
    world.Add(entity, KeepsUprightTag{});
    SetForceHiddenHealthBar(false); // as the last unit with this view may have left it
}

void VisualController::ResetToDefaultState() {
    // Unsubscribes before the tracks are cleared, so that the old one-shot's handler does not run
    // during the reset.
    ForgetOneShot();
    SkeletonAnimation& animation = skeletonAnimation->Animation();
    animation.ClearAll();
    animation.ResetPose();
    Show(BodyColor());
    currentState = spineAnimationStateInfo.GetDefaultState();
    gateClosed = false;
    TrySetAnimation(currentState);
}

// ---- Animation states

const VisualController::StateInfo* VisualController::TryFind(std::string_view state) {
    // The table goes first. Otherwise an animation of the same name becomes a state of its own,
    // not looping and with default speed 1. `ownStates` is a deque because adding at its end
    // leaves earlier elements in place, and callers hold pointers to them.
    if (const StateInfo* info = spineAnimationStateInfo.TryGetStateInfo(state)) return info;
    if (!skeletonAnimation->Data().Has(state)) return nullptr;
    if (const StateInfo* known = FindState(ownStates, state)) return known;
    return &ownStates.emplace_back(StateInfo{std::string(state), {std::string(state)}});
}

const VisualController::StateInfo& VisualController::Find(std::string_view state) {
    const StateInfo* info = TryFind(state);
    return info ? *info : spineAnimationStateInfo.GetStateInfo(state); // throws
}

const std::string& VisualController::Pick(const StateInfo& state) {
    // An empty list would leave nothing to pick from. With RandomAnimation each call draws again,
    // so a caller that needs the same animation twice must keep the result.
    if (state.AnimationName.empty()) throw Error("The state {0} has no animation", state.StateName);
    return state.RandomAnimation ? Random::Shared().Pick(state.AnimationName) : state.AnimationName.front();
}

float VisualController::DurationOf(const std::string& name) const {
    if (auto* animation = skeletonAnimation->Data().Find(name)) return animation->Duration;
    // A missing animation counts as 0 seconds, so the timeline goes on without it.
    Log::Error("Animation {0} not found in skeleton {1}", name, skeletonAnimation->Owner().Name);
    return 0;
}

void VisualController::ForgetOneShot() {
    // Leaves the gate as it is; callers open or close it themselves.
    oneShotEnd.End();
    oneShot.reset();
}

std::shared_ptr<TrackEntry> VisualController::SetAnimation(std::string_view state, float speed,
                                                           float transitionDuration) {
    const StateInfo& info = Find(state);
    auto entry = skeletonAnimation->Animation().Set(0, Pick(info), info.Loop);
    entry->MixDuration = transitionDuration;
    // With a default speed of 5, as for "Walk", a unit moving at 10 plays at scale 2. The default
    // speed must not be 0.
    entry->TimeScale = speed / info.DefaultAnimationSpeed;
    return entry;
}

std::shared_ptr<TrackEntry> VisualController::AddAnimation(std::string_view state, float timeScale, float delay) {
    const StateInfo& info = Find(state);
    auto entry = skeletonAnimation->Animation().Queue(0, Pick(info), info.Loop, delay);
    entry->TimeScale = timeScale / info.DefaultAnimationSpeed;
    return entry;
}

std::shared_ptr<TrackEntry> VisualController::TrySetAnimation(std::string_view state, float speed) {
    // The test comes first because SetAnimation throws for an unknown state.
    return TryFind(state) ? SetAnimation(state, speed, mixDuration) : nullptr;
}

void VisualController::SetState(std::string_view state, float speed, float, bool resetOnTrigger) {
    const StateInfo* info = TryFind(state);
    if (!info) return;
    // A reset opens the gate and drops the old handler, whose late end could otherwise open the
    // gate of the new animation. Without a reset, a closed gate or a loop that is already the
    // current state ends the call, so walking does not restart each frame.
    if (resetOnTrigger) {
        StopSequenceState();
        ForgetOneShot();
    } else if (gateClosed || (info->Loop && currentState == state)) {
        return;
    }
    currentState = info->StateName;
    if (info->Loop) {
        SetAnimation(currentState, speed == 0 ? 1 : speed, mixDuration);
        return;
    }
    oneShot = SetAnimation(currentState, speed, mixDuration);
    // Closed until the animation ends or is replaced, or a reset or sequence stop opens it.
    gateClosed = true;
    oneShotEnd = oneShot->Ended.Subscribe([this] { // also when it is replaced
        gateClosed = false;
        ForgetOneShot();
    });
}

void VisualController::SetTimeLineState(std::string_view intro, std::string_view outro, std::string_view middle,
                                        float totalTime, float speed) {
    // `currentState` stays at `intro` throughout the timeline, so repeated calls do not restart
    // it.
    if (currentState == intro) return;
    StopSequenceState();
    ForgetOneShot();
    currentState = intro;
    // Picked once and kept, since a second random pick could differ from the animation whose
    // length is measured.
    const std::string& first = Pick(Find(intro));
    const std::string& last = Pick(Find(outro));
    const float begins = DurationOf(first), ends = DurationOf(last);
    SkeletonAnimation& animation = skeletonAnimation->Animation();
    animation.Set(0, first, false)->TimeScale = speed;
    animation.Queue(0, Pick(Find(middle)), true, begins);
    // For a total of 3 s with an intro of 0.5 s and an outro of 0.7 s, the delay is 1.8 s, the
    // share of the middle. The lower limit keeps it positive when the two fill the whole time.
    animation.Queue(0, last, false, std::max(totalTime - begins - ends, 0.01f));
}

void VisualController::SetSequenceState(std::string_view intro, std::string_view loop, float totalTime, float speed) {
    if (currentState == intro) return;
    StopSequenceState();
    ForgetOneShot();
    const StateInfo& first = Find(intro);
    const StateInfo& then = Find(loop);
    SkeletonAnimation& animation = skeletonAnimation->Animation();
    animation.ClearAll();
    animation.TimeScale = 1;
    currentState = first.StateName;
    // Holds back SetState calls without a reset until the timer below fires; the loop then
    // continues until another state replaces it.
    gateClosed = true;
    auto entry = animation.Set(0, Pick(first), false);
    entry->TimeScale = speed / first.DefaultAnimationSpeed;
    // `then` is captured by reference and must outlive the intro, so the state tables may not be
    // altered meanwhile.
    introEnd = entry->Completed.Subscribe([this, &then, speed] {
        currentState = then.StateName;
        skeletonAnimation->Animation().Queue(0, Pick(then), true)->TimeScale = speed / then.DefaultAnimationSpeed;
    });
    sequenceEnd = Tween::Timer(totalTime, [this] { gateClosed = false; }).SetOwner(Ref(this));
}

void VisualController::StopSequenceState() {
    // Without this, the end of an abandoned intro would still queue its loop. One-shots share the
    // gate, so a call during one opens it as well.
    introEnd.End();
    sequenceEnd.Kill();
    gateClosed = false;
}

void VisualController::SetSpeed(float speed) {
    // A relative tolerance: near speed 5, changes up to 0.000005 are skipped.
    if (std::abs(speed - lastSpeed) <= 1e-6f * std::max(std::abs(speed), std::abs(lastSpeed))) return;
    lastSpeed = speed;
    if (auto playing = skeletonAnimation->Animation().Current(0))
        playing->TimeScale = speed / Find(currentState).DefaultAnimationSpeed;
}

// ---- Direction and height

void VisualController::SetDirection(Vector3 direction) {
    // Small sideways parts keep the direction, so a unit moving almost straight up or down does
    // not flicker. Facing right, x = -0.1 changes nothing and x = -0.5 turns it.
    if (isStaticVisual || std::abs(direction.x) <= FlipThreshold || (direction.x > 0) == (facing > 0)) return;
    facing = -facing;
    Turn();
}

void VisualController::Turn() { skeletonAnimation->Scale.x = std::abs(skeletonAnimation->Scale.x) * facing; }

void VisualController::MoveVisualOffset(float height, float forward, float lerpSpeed) {
    auto move = [&](Object& object, Vector3 to) {
        // An earlier move would otherwise go on pulling the object to its old target.
        Tweens::Kill(&object);
        lerpSpeed > 0 ? void(Tween::LocalMove(object, to, lerpSpeed)) : object.SetLocalPosition(to);
    };
    // Measured from the template's place, so repeated calls do not add up. Forward 0.5 while
    // facing left gives x = -0.5.
    const Vector3 offset{forward * facing, height, 0};
    move(skeletonAnimation->Owner(), bodyPlace + offset);
    if (healthBarView) move(healthBarView->Owner(), bodyPlace + barOffset + offset);
    if (!shadowTransform) return;
    // The shadow follows forward but not upward.
    move(*shadowTransform, shadowPlace + Vector3{offset.x, 0, 0});
    // With the default values, height 9 gives (9 - 4) * 0.1 + 1 = 1.5, so the shadow shrinks to
    // two thirds; up to height 4 it keeps its full size.
    const Vector3 size = shadowScale / (std::max(0.f, height - shadowBaseHeight) * shadowScaleMultiplier + 1);
    lerpSpeed > 0 ? void(Tween::Scale(*shadowTransform, size, lerpSpeed)) : shadowTransform->SetLocalScale(size);
}

Vector2 VisualController::VisualOffset() const {
    const Vector3 offset = skeletonAnimation->Owner().LocalPosition() - bodyPlace;
    return {offset.x * facing, offset.y};
}

// ---- Colours

void VisualController::Show(Color color) { skeletonAnimation->Tint = color; }

Color VisualController::BodyColor() const {
    // The earliest condition with a tint wins; when it ends, the next one takes over.
    auto tinted = std::ranges::find_if(conditions, [](auto& one) { return one.Tint != Color::White(); });
    return (tinted != conditions.end() ? baseColor * tinted->Tint : baseColor) * Color{1, 1, 1, opacity};
}

void VisualController::SetOpacity(float value) {
    if (std::exchange(opacity, value) == value) return;
    Show(BodyColor());
    // The outline carries the opacity in its own colour, so it has to be refreshed separately.
    ShowOutline();
}

void VisualController::SetBaseSkeletonColor(Color color) {
    baseColor = color;
    if (skeletonAnimation) Show(BodyColor());
}

// Flashes the figure in `hitColor`; a further hit restarts the flash. Full strength at most every 0.4 s, since more
// than three flashes a second can harm players.
void VisualController::ReceiveDamageEffect(Color hitColor, float flashDuration, int flashCount) {
    constexpr double pause = 0.4;
    const double now = Loop::Current().Time();
    // A weak flash does not move `lastFlash`, so steady hits still get full ones: hits at 1.0, 1.2
    // and 1.5 s give full, weak, full.
    now < lastFlash + pause ? void(hitColor.a *= 0.3f) : void(lastFlash = now);
    flash.Kill();
    auto cover = [this, hitColor](float strength) {
        skeletonAnimation->Flash = {hitColor.r, hitColor.g, hitColor.b, hitColor.a * strength};
    };
    // Each flash takes two loops, up and back, so it ends at strength 0. Duration 0.2 with count 2
    // makes four loops of 0.1 s.
    flash = Tween::Float(0, 1, flashDuration / 2, cover)
                .SetLoops(2 * flashCount, ELoop::Yoyo)
                .SetEase(Ease::OutExpo)
                .SetOwner(Ref(this));
}

void VisualController::ShowCondition(std::string_view view, bool isOn, bool isAtHead, Color tint) {
    if (isOn) {
        const Vector3 place = isAtHead ? barOffset - Vector3{0, 0.2f, 0} : Vector3();
        Object& effect = ObjectPoolManager::Instance().Spawn(view, &Owner());
        effect.SetLocalPosition(effect.LocalPosition() + place);
        // Switching the same view on twice adds two effects; switching it off once removes both.
        conditions.push_back({std::string(view), effect, tint});
    } else {
        // `view` must not point into `conditions`, as erasing moves or destroys those strings;
        // OnDisable therefore passes a copy.
        std::erase_if(conditions, [view](const ShownCondition& one) {
            if (one.View != view) return false;
            if (one.Effect) Recycle(*one.Effect);
            return true;
        });
    }
    if (skeletonAnimation) Show(BodyColor());
}

void VisualController::ShowRim(Rim rim, float width, Color color) {
    rims[static_cast<size_t>(rim)] = {width, color};
    ShowOutline();
}

void VisualController::ShowOutline() {
    if (!skeletonAnimation) return;
    // Searched from the back, so Strikes covers Power and Power covers Aimed. When the upper one
    // drops to width 0, the lower one reappears.
    const auto seen = std::ranges::find_if(rims.rbegin(), rims.rend(), [](const Line& line) { return line.Width > 0; });
    skeletonAnimation->OutlineWidth = seen != rims.rend() ? seen->Width : 0;
    if (seen != rims.rend()) skeletonAnimation->OutlineColor = seen->Color * Color{1, 1, 1, opacity};
}

void VisualController::FadeInOut(bool isFadeIn, float duration, std::function<void()> onComplete) {
    fade.Kill();
    // The share is not stored in `opacity`, so the next change that shows BodyColor() replaces it.
    auto show = [this](float share) { Show(BodyColor() * Color{1, 1, 1, share}); };
    fade = Tween::Float(isFadeIn ? 0 : 1, isFadeIn ? 1 : 0, duration, show)
               .SetEase(Ease::InOutQuad)
               .SetOwner(Ref(this))
               .OnComplete([done = std::move(onComplete)] {
                   if (done) done();
               });
}

void VisualController::VisualTransform(std::string transformName, std::string skeletonAddress, std::string skin,
                                       float scale, Vector3 position) {
    auto data = Assets::Load<SkeletonData>(skeletonAddress).Result();
    // A failed load leaves the view as it was, since nothing has been changed yet.
    if (!data) return;
    // Set before the reset below, which takes the default state from the new table.
    spineAnimationStateInfo.SetCurrentTransform(transformName);
    const bool isSameBody = data == skeletonAnimation->Animation().Data();
    if (isSameBody)
        skeletonAnimation->Skin = skin; // keeps its animation
    else
        skeletonAnimation->SetData(std::move(data), skin);
    skeletonAnimation->Scale = {scale, scale};
    skeletonAnimation->Owner().SetLocalPosition(position);
    // The scale was just overwritten without a sign, so the direction is applied again.
    Turn();
    if (!isSameBody) ResetToDefaultState();
}

void VisualController::RememberFigures() {
    // The first call counts: hiding figures after moving them must not record the moved places as
    // the ones to restore.
    if (!changedFigures.empty()) return;
    for (const SkeletonView* figure : Owner().GetAllInChildren<SkeletonView>())
        changedFigures.push_back({figure->Owner(), figure->Owner().LocalPosition()});
}

void VisualController::RestoreFigures() {
    // Emptying the list lets the next use of the view record its figures anew.
    for (const auto& [figure, place] : std::exchange(changedFigures, {})) {
        if (!figure) continue;
        // A move still running would carry the figure away from the restored place.
        Tweens::Kill(figure.Get());
        figure->SetLocalPosition(place);
        figure->SetActive(true);
    }
}

void VisualController::HideFigures() {
    RememberFigures();
    for (const ChangedFigure& one : changedFigures)
        if (one.Figure) one.Figure->SetActive(false);
}

void VisualController::MoveFigures(Vector3 distance, float seconds) {
    RememberFigures();
    // Starts from the current world position, so successive moves add up.
    for (const ChangedFigure& one : changedFigures)
        if (one.Figure) Tween::Move(*one.Figure, one.Figure->Position() + distance, seconds);
}

void VisualController::ShowHealthBar(bool isShow) {
    if (healthBarView) healthBarView->ShowHealthBar(isShow);
}

void VisualController::SetForceHiddenHealthBar(bool isForceHidden) {
    if (healthBarView) healthBarView->SetForceHidden(isForceHidden);
}

void VisualController::SetModifierShadowHidden(bool isHidden) {
    // A shadow that was off in the template stays off when the modifier ends.
    if (shadowTransform) shadowTransform->SetActive(shadowShown && !isHidden);
}

} // namespace Game
