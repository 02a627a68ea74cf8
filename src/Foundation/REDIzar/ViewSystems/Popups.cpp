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

Text& TextPopupView::Spawn(float value, Color color) const {
    auto within = [](float most) { return Random::Shared().NextFloat(-most, most); };
    const float x = within(RandomPositionOffset.x), y = within(RandomPositionOffset.y),
                z = within(RandomPositionOffset.z);
    Object& object =
        Kit::Spawn(model->Root(), nullptr, Owner().Position() + Vector3{x, 1.5f + y, z}, Quaternion::Euler({45, 0, 0}));
    object.SetParent(nullptr, Keep::World);           // it goes with the scene
    object.SetLocalScale(model->Root().LocalScale()); // the last one had grown
    Text& text = object.Require<Text>();
    text.Value = Format("{0:N0}", value);
    text.Color = color;
    return text;
}

Tween TextPopupView::Rise(Text& text) const {
    Object& object = text.Owner();
    Tween::Scale(object, object.LocalScale() * TextScale, FadeInTime);
    return Tween::LocalMove(object, object.LocalPosition() + Vector3::Up(), FadeInTime);
}

void TextPopupView::UpdateStatView(const StatDataElement& stat, float changedValue) {
    if (!model) return;
    Text& text = Spawn(changedValue, GetColor(stat, changedValue));
    Rise(text).OnComplete([&text] { Kit::Recycle(text); });
}

void DamagePopupView::Awake() {
    TextPopupView::Awake();
    ListExtensions::Init(Colors);
}

void DoAddCoinAffect::UpdateStatView(const StatDataElement& stat, float) {
    if (!model || !IsActive || stat.BaseValue > 0) return;
    Text& text = Spawn(static_cast<float>(Value), GetColor(stat, static_cast<float>(Value)));
    Object& object = text.Owner();
    Rise(text);
    auto coming = Tween::Fade(object, 1, FadeInTime), going = Tween::Fade(object, 0, FadeOutTime);
    Sequence::Create().Append(coming).Append(going).SetOwner(Ref(object)).OnComplete([&text] { Kit::Recycle(text); });
}

Task<> FlashView::FlashHit() {
    SkeletonView* figure = Figure ? Figure.Get() : Owner().GetInParents<SkeletonView>();
    if (!figure || !IsActiveAndEnabled()) co_return;
    Figure = figure;
    if (flashes++ == 0) original = figure->Tint;
    figure->Tint = Lerp(original, FlashColor, FlashValue);
    co_await Delay(Duration, Owner().WhileActive());
    if (--flashes == 0 && Figure) Figure->Tint = original;
}

void FlashView::OnDisable() {
    if (flashes && Figure) Figure->Tint = original;
    flashes = 0;
}

} // namespace Foundation
