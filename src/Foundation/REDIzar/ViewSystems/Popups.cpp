/*
 * Turns stat changes into short effects on the unit. The number popups load their template in
 * Awake, take a copy from its pool for each change, let it rise and give it back when their tween
 * completes; without a template they do nothing. The flash tints the figure directly and counts
 * overlapping hits.
 */
#include "Foundation/REDIzar/ViewSystems/Popups.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Random.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Foundation {

void TextPopupView::Awake() {
    model = Assets::Load<Template>(TextPrefab).Result();
    if (!model) throw Error("There are no numbers over {0}: \"{1}\" cannot be read", Owner().Path(), TextPrefab);
    Kit::ObjectPoolManager::Instance().CreatePool(model->Root(), 10);
}

Object& TextPopupView::Spawn(float value, Color color) const {
    auto within = [](float most) { return Random::Shared().NextFloat(-most, most); };
    const float x = within(RandomPositionOffset.x), y = within(RandomPositionOffset.y),
                z = within(RandomPositionOffset.z);
    Object& object =
        Kit::Spawn(model->Root(), nullptr, Owner().Position() + Vector3{x, 1.5f + y, z}, Quaternion::Euler({45, 0, 0}));
    object.SetParent(nullptr, Keep::World);           // destroyed with the scene
    object.SetLocalScale(model->Root().LocalScale()); // the last use has scaled it
    Text* found = object.GetInChildren<Text>();
    Text& text = found ? *found : object.Require<Text>();
    text.Value = Format("{0:N0}", value);
    text.Color = color;
    return object;
}

Tween TextPopupView::Rise(Object& number) const {
    Tween::Scale(number, number.LocalScale() * TextScale, FadeInTime);
    // Both tweens last FadeInTime, so the caller can use the end of the returned one to recycle
    // the number.
    return Tween::LocalMove(number, number.LocalPosition() + Vector3::Up(), FadeInTime);
}

void TextPopupView::UpdateStatView(const StatDataElement& stat, float changedValue) {
    if (!model) return;
    // Damage arrives as a negative value, and both the text and the choice of colour use it with
    // its sign.
    Object& number = Spawn(changedValue, GetColor(stat, changedValue));
    Rise(number).OnComplete([&number] { Kit::Recycle(number); });
}

void DamagePopupView::Awake() {
    TextPopupView::Awake();
    // Get takes the first threshold that is reached, so it needs the list in descending order.
    ListExtensions::Init(Colors);
}

void DoAddCoinAffect::UpdateStatView(const StatDataElement& stat, float) {
    // The coins appear only on a change that leaves the base value of Health at 0 or below.
    if (!model || !IsActive || stat.BaseValue > 0) return;
    Object& number = Spawn(static_cast<float>(Value), GetColor(stat, static_cast<float>(Value)));
    Rise(number);
    // GetColor returns alpha 0, so the text starts invisible. With the default times it fades in
    // for 0.25 s and out for 0.5 s, then is recycled.
    auto coming = Tween::Fade(number, 1, FadeInTime), going = Tween::Fade(number, 0, FadeOutTime);
    Sequence::Create().Append(coming).Append(going).SetOwner(Ref(number)).OnComplete([&number] {
        Kit::Recycle(number);
    });
}

Task<> FlashView::FlashHit() {
    SkeletonView* figure = Figure ? Figure.Get() : Owner().GetInParents<SkeletonView>();
    if (!figure || !IsActiveAndEnabled()) co_return;
    Figure = figure;
    ++flashes;
    figure->Flash = FlashColor.WithAlpha(FlashValue);
    co_await Delay(Duration, Owner().WhileActive());
    // With the default duration, a second hit after 0.05 s keeps the colour until 0.17 s; the
    // first flash ends at 0.12 s without clearing it.
    if (--flashes == 0 && Figure) Figure->Flash.a = 0;
}

void FlashView::OnDisable() {
    if (flashes && Figure) Figure->Flash.a = 0;
    flashes = 0;
}

} // namespace Foundation
