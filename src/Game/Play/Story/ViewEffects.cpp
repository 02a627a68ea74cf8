/*
 * Applies visual effects to UI objects for tutorial steps and ends them again. Animation
 * descriptions each build a tween for a target; TweenAnimationEffect collects these, in one
 * sequence or side by side, and keeps the handles that its cleanup kills. The other effects use
 * the same pair of calls, Initialize and Cleanup, for a tooltip, a tint or the drawing order of a
 * popup. Effects that keep state between the two calls begin Initialize with Cleanup, so a
 * repeated start doesn't stack.
 */
#include "Game/Play/Story/ViewEffects.h"

#include "Engine/Base/Log.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/Slider.h"
#include "Foundation/TutorialSystem/TutorialObjectCollection.h"
#include "Game/Play/Story/StorySteps.h"
#include "Game/Screens/InventoryScreens/ItemDetail.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// ---- Tweens

Tween BaseTweenAnimationInfo::CreateTween(Object& target) const {
    Tween tween = Make(target);
    // Make has found no component or object to animate. The empty tween goes back without
    // settings, and TweenAnimationEffect skips it.
    if (!tween) return tween;
    tween.SetDelay(delay).SetEase(easeType).SetLoops(loops, loopType);
    // For isFrom, Make has aimed the tween at the start value, and From() turns it round: with
    // startAlpha 0 and a group at alpha 1, it runs from 0 to 1.
    return isFrom ? tween.From() : tween;
}

// A CanvasGroup that was added for the tween is removed with it.
Tween FadeTweenAnimationInfo::Make(Object& target) const {
    Ref<CanvasGroup> group = target.Get<CanvasGroup>();
    const bool isNew = !group;
    if (isNew) group = target.Add<CanvasGroup>();
    // The group may be gone while the tween still exists; 1 then stands for fully opaque.
    auto get = [group] { return group ? group->Alpha : 1; };
    auto set = [group](float alpha) {
        if (group) group->Alpha = alpha;
    };
    return Tween::To<float>(get, isFrom ? startAlpha : endAlpha, duration, set).SetOwner(group).OnKill([group, isNew] {
        if (isNew && group) group->Owner().Remove(*group);
    });
}

Tween ScaleTweenAnimationInfo::Make(Object& target) const {
    return Tween::Scale(target, isFrom ? startScale : endScale, duration);
}

Tween SliderValueTweenAnimationInfo::Make(Object& target) const {
    Ref<Slider> slider = target.Get<Slider>();
    if (!slider) {
        Log::Error("SliderValueTweenAnimationInfo requires a Slider component on the target object.");
        return {};
    }
    auto get = [slider] { return slider->Value; };
    auto set = [slider](float value) { slider->Value = value; };
    return Tween::To<float>(get, isFrom ? startValue : endValue, duration, set).SetOwner(slider);
}

Tween MoveTweenAnimationInfo::Make(Object& target) const {
    return Tween::Move(target, isFrom ? startPosition : endPosition, duration);
}

Tween MoveTargetTweenAnimationInfo::Make(Object& target) const {
    const std::string& path = isFrom ? StartObjectPath : EndObjectPath;
    // The lookup stays silent (false), because the error below also tells which end was missing.
    const Object* other = TutorialObjectCollection::GetObjectInstanceByPath(path, false);
    // The other object's position is read once, here. If it moves later, the tween still goes to
    // the old place.
    if (other) return Tween::Move(target, other->Position(), duration);
    Log::Error("MoveTargetTweenAnimationInfo: {0} target not found at path {1}", isFrom ? "Start" : "End", path);
    return {};
}

Tween CustomTweenAnimationEffect::CreateTween(Object& target) const {
    // Searches by interface, so that each component that implements it will do. Delay, ease and
    // loops come from the component, as this type has no such fields.
    auto* custom = target.Get<ICustomTweenAnimation>();
    return custom ? custom->GetTween() : Tween();
}

Tween EquipItemStepTween::GetTween() {
    const Ref<Object> hand = handObj, ghost = itemGhostObj;
    // The layout gives the place where the hand ends and the ghost starts. The ghost then grows to
    // twice this scale and rises by 80, so these values must be read before the tween moves
    // anything.
    const Vector3 handPlace = hand->LocalPosition(), ghostPlace = ghost->LocalPosition(),
                  ghostScale = ghost->LocalScale();
    const auto moveHand = [hand](Vector3 place) { hand->SetLocalPosition(place); };
    // The hand arrives after 0.5 s; 0.25 s later the ghost appears and takes another 0.25 s to
    // rise.
    return Sequence::Create()
        .AppendCallback([hand, ghost] {
            ghost->SetActive(false);
            hand->SetActive(true);
        })
        .Append(Tween::Value<Vector3>({30, 0, -30}, handPlace, 0.5f, moveHand).SetEase(Ease::OutBack).SetOwner(hand))
        .Join(Tween::Rotate(*hand, {-20, 0, 20}, 0.5f).SetEase(Ease::OutBack))
        .AppendInterval(0.25f)
        .AppendCallback([ghost] { ghost->SetActive(true); })
        .Append(Tween::Scale(*ghost, ghostScale * 2, 0.25f).SetEase(Ease::OutBack))
        .Join(Tween::LocalMove(*ghost, ghostPlace + Vector3{0, 80, 0}, 0.25f).SetEase(Ease::OutBack))
        .AppendInterval(0.25f)
        .Join(Tween::Rotate(*hand, {0, 0, -5}, 0.15f).SetEase(Ease::Linear).SetDelay(0.2f));
}

Task<> TweenAnimationEffect::Initialize(Object& target) {
    // Tweens of an earlier start would otherwise go on driving the same properties beside the new
    // ones.
    Cleanup();
    const Sequence sequence = PlayInSequence ? Sequence::Create() : Sequence();
    if (PlayInSequence) {
        sequence.SetLoops(loops, loopType);
        // Only the sequence is stored, since Cleanup ends the appended tweens through it.
        currentTweens.push_back(sequence);
    }
    for (const auto& animation : Animations) {
        const Tween tween = animation ? animation->CreateTween(target) : Tween();
        if (!tween) continue;
        PlayInSequence ? void(sequence.Append(tween)) : currentTweens.push_back(tween);
    }
    return {};
}

void TweenAnimationEffect::Cleanup() {
    // The list is emptied before the first Kill, so a callback that runs on a kill can't disturb
    // the loop, and a second Cleanup finds nothing to do.
    for (const Tween& tween : std::exchange(currentTweens, {})) tween.Kill();
}

// ---- Other effects

namespace {

// Looks the service up at each call instead of keeping a pointer. The result is null without a
// current container or registration, and the effects then do nothing.
template<class T> T* FindService() {
    Container* services = InjectionUtils::FindCurrentContainer();
    return services ? services->TryResolve<T>() : nullptr;
}

} // namespace

Task<> TooltipEffect::Initialize(Object& target) {
    if (auto* tooltips = FindService<TooltipControllerView>())
        tooltips->ShowToolTip({DefaultTable, Content}, target, PositionType, tapToClose);
    return {};
}

void TooltipEffect::Cleanup() {
    if (auto* tooltips = FindService<TooltipControllerView>()) tooltips->HideToolTip();
}

Task<> UIEffectInfo::Initialize(Object& target) {
    Cleanup();
    const auto light = ParseColor(EffectPreset);
    // Throws before a graphic is touched, so a bad preset leaves no partial tint behind.
    if (!light) throw Error("\"{0}\" is no colour", EffectPreset);
    auto graphics = IsApplyToChildren ? target.GetAllInChildren<Graphic>(true) : std::vector{target.Get<Graphic>()};
    for (Graphic* graphic : graphics) {
        // The exchange sets the tint and hands the old colour to the list in one step. The check
        // is needed because a target without a Graphic gives a list with one null.
        if (graphic) own.emplace_back(graphic, std::exchange(graphic->Color, *light));
    }
    return {};
}

void UIEffectInfo::Cleanup() {
    for (auto& [graphic, color] : std::exchange(own, {})) {
        if (graphic) graphic->Color = color;
    }
}

Task<> CustomEquipArmorStepScript::Initialize(Object&) {
    Cleanup();
    auto* screens = FindService<ScreenManager>();
    if (!screens) return {};
    screenChangeDisposable = screens->CurrentActiveScreen.Subscribe([this](const ScreenManager::AnyScreen& screen) {
        // Only the first item popup is raised; while it is remembered, further screen changes are
        // ignored until Cleanup.
        if (inventoryItemDetailPopup || !dynamic_cast<InventoryItemDetailPresenter*>(screen.get())) return;
        Object& popup = screen->CurrentView()->Owner();
        auto& canvas = popup.Require<Canvas>();
        canvas.OverrideSorting = true;
        canvas.SortingOrder = 15;
        inventoryItemDetailPopup = popup;
    });
    return {};
}

void CustomEquipArmorStepScript::Cleanup() {
    screenChangeDisposable.End();
    // The subscription has ended by now, so no screen change can store a new popup during the
    // removal. Clearing the field lets the next Initialize pick up a popup again.
    if (Object* popup = std::exchange(inventoryItemDetailPopup, {})) popup->Remove(*popup->Get<Canvas>());
}

void RegisterViewEffects() {
    RegisterComponents<EquipItemStepTween>();
    // These strings are the "$type" values in the step data. Renaming one breaks the steps that
    // use it.
    Implementations<ITweenAnimationInfo>()
        .Add<CustomTweenAnimationEffect>("CustomTweenAnimationEffect")
        .Add<FadeTweenAnimationInfo>("FadeTweenAnimationInfo")
        .Add<MoveTargetTweenAnimationInfo>("MoveTargetTweenAnimationInfo")
        .Add<MoveTweenAnimationInfo>("MoveTweenAnimationInfo")
        .Add<ScaleTweenAnimationInfo>("ScaleTweenAnimationInfo")
        .Add<SliderValueTweenAnimationInfo>("SliderValueTweenAnimationInfo");
    Implementations<IFtueEffect>()
        .Add<CustomEquipArmorStepScript>("CustomEquipArmorStepScript")
        .Add<TooltipEffect>("TooltipEffect")
        .Add<TweenAnimationEffect>("TweenAnimationEffect")
        .Add<UIEffectInfo>("UIEffectInfo");
}

} // namespace Game
