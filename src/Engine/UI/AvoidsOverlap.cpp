/*
 * Separates overlapping numbers by sliding each one sideways as it appears and lifting the older
 * of two that overlap. Enabled components share one list, and its front entry updates them all
 * once per frame: first the lifts, then the positions.
 */
#include "Engine/UI/AvoidsOverlap.h"

#include "Engine/Animation/Ease.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/RectTransform.h"
#include "Engine/UI/Text.h"

namespace Engine {

static std::vector<AvoidsOverlap*> shown; // from the oldest to the newest

void AvoidsOverlap::OnEnable() {
    static int count = 0;
    side = ++count % 2 ? Aside : -Aside;
    lift = age = 0;
    if (auto* group = Owner().Get<CanvasGroup>()) group->Alpha = 1; // a pooled object may still be faded
    shown.push_back(this);
    Show();
}

void AvoidsOverlap::OnDisable() { std::erase(shown, this); }

// Position without the others, and how far it has been lifted already.
AvoidsOverlap::Box AvoidsOverlap::Measure() const {
    // Measured from the parent, because Show moves this object itself and its own position would
    // count the lift twice. The full sideways offset is used even while the slide is still
    // running.
    const Object* carrier = Owner().Parent() ? Owner().Parent() : &Owner();
    const Matrix4& world = carrier->WorldMatrix();
    Text* text = Owner().GetInChildren<Text>();
    Vector2 size = text ? Vector2{text->PreferredWidth(), text->Size * 1.2f} : Vector2{};
    size = size * Vector2{Length(world.X), Length(world.Y)};
    return {{Dot(world.T, Normalize(world.X)) + side, Dot(world.T, Normalize(world.Y)) + lift}, size / 2};
}

// The oldest component moves all of them, starting with the newest.
void AvoidsOverlap::LateUpdate() {
    if (shown.front() != this) return;
    // Makes the speed independent of the frame rate: at 60 frames per second, each frame closes
    // about 43% of the gap.
    const float delta = Scene::Delta(), share = 1 - std::exp(-34 * delta);
    for (size_t i = shown.size(); i-- > 0;) {
        const Box young = shown[i]->Measure();
        for (size_t k = i; k-- > 0;) {
            // Measured anew for each pair, since a newer number may have lifted this one earlier
            // in the same pass.
            const Box old = shown[k]->Measure();
            const Vector2 apart = old.Middle - young.Middle, reach = old.Half + young.Half;
            if (std::abs(apart.x) < reach.x && std::abs(apart.y) < reach.y)
                shown[k]->lift += (reach.y - apart.y) * share;
        }
    }
    for (AvoidsOverlap* one : shown) {
        one->age += delta;
        one->Show();
    }
}

void AvoidsOverlap::Show() {
    auto* rect = Owner().Get<RectTransform>();
    if (!rect) return;
    const Object* carrier = Owner().Parent() ? Owner().Parent() : &Owner();
    const float aside = side * Evaluate(Ease::OutQuad, Clamp01(age / 0.18f)), unit = carrier->Scale().x;
    // Converts metres to the parent's units; the lower bound avoids a division by zero.
    rect->AnchoredPosition = Vector2{aside, lift} / std::max(unit, 1e-4f);
    if (auto* group = Owner().Get<CanvasGroup>(); group && lift > MostLift)
        group->Alpha = std::min(group->Alpha, Clamp01(1 - (lift - MostLift) / 0.4f));
}

} // namespace Engine
