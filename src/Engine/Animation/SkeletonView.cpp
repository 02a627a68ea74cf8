/*
 * Connects an animation and its pose to an object in the scene. Update advances the tracks and
 * merely marks the pose as outdated; Parts, PlaceOf and Uprightness compute it when asked, so a
 * figure that nobody looks at costs no posing.
 */
#include "Engine/Animation/SkeletonView.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"

namespace Engine {

namespace {
// Not owned: views enter on enable and leave on disable.
std::vector<SkeletonView*> shown;
}

std::span<SkeletonView* const> SkeletonView::Shown() { return shown; }

SkeletonAnimation& SkeletonView::Animation() {
    if (!animation.Data())
        animation.SetData(Assets::Load<SkeletonData>(Address.empty() ? Owner().Name : Address).Wait());
    return animation;
}

const SkeletonData& SkeletonView::Data() { return *Animation().Data(); }

void SkeletonView::SetData(std::shared_ptr<const SkeletonData> data, std::string_view skin) {
    if (!data) return;
    // The name has to be read before data is moved away.
    Address = data->Name;
    Skin = skin;
    animation.SetData(std::move(data));
    posed = false;
}

void SkeletonView::OnEnable() {
    shown.push_back(this);
    Animation().ResetPose(); // a pooled figure must not blend from where the last one fell
    posed = false;
    // Restarts when the track is empty or still plays the previous start entry. An animation set
    // by other code is left alone.
    if (const auto current = animation.Current(0); !StartAnimation.empty() && (!current || current == start))
        start = animation.Set(0, StartAnimation, StartLoops);
}

void SkeletonView::OnDisable() {
    std::erase(shown, this);
    // Marks the blow as over, so that it doesn't go on after the next enable.
    blowAge = Blow::Length;
}

void SkeletonView::Strike(const Blow& newBlow) {
    blow = newBlow;
    blowAge = 0;
    posed = false;
}

void SkeletonView::Update() {
    const float delta = Unscaled ? Scene::UnscaledDelta() : Scene::Delta();
    Animation().Update(delta);
    blowAge = std::min(blowAge + delta, Blow::Length);
    posed = false;
}

void SkeletonView::Pose() {
    const float white = blow.WhiteAt(blowAge);
    const Color flash = white > Flash.a ? Color::White().WithAlpha(white) : Flash;
    const Vector2 scale = Scale * blow.ScaleAt(blowAge);
    // Public fields can change without notice, so they are compared with what the last pose used.
    if (posed && pose.Tint == Tint && pose.Flash == flash && pose.Scale == scale && pose.Skin == Skin &&
        pose.OutlineColor == OutlineColor && pose.OutlineWidth == OutlineWidth)
        return;
    // Set before Posed fires: a listener that asks for Parts then gets the finished pose instead
    // of starting another one.
    posed = true;
    pose.Tint = Tint;
    pose.Flash = flash;
    pose.Scale = scale;
    pose.Skin = Skin;
    pose.OutlineColor = OutlineColor;
    pose.OutlineWidth = OutlineWidth;
    pose.Update(Animation());
    Posed.Fire();
}

std::span<const PosedPart> SkeletonView::Parts() {
    Pose();
    return pose.Parts();
}

std::optional<Vector2> SkeletonView::PlaceOf(std::string_view bone) {
    Pose();
    return pose.PlaceOf(bone);
}

float SkeletonView::Extent() {
    constexpr float shadow = 2, blow = 1; // a shadow is shorter than its figure; a blow shifts it by less than a metre
    return Data().Extent * shadow * std::max(std::abs(Scale.x), std::abs(Scale.y)) + OutlineWidth + blow;
}

float SkeletonView::Uprightness() {
    Pose();
    return pose.Uprightness();
}

} // namespace Engine
