/*
 * Fades the glow of each enabled lamp in and out, and lists these lamps for Shown().
 */
#include "Engine/Render/Lamp.h"

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Scene/Scene.h"

namespace Engine {

static std::vector<Lamp*> shown;

// Invalid once a lamp is enabled or disabled, as the list may move.
std::span<Lamp* const> Lamp::Shown() { return shown; }

void Lamp::OnEnable() {
    shown.push_back(this);
    glow = 0;
}
void Lamp::OnDisable() { std::erase(shown, this); }

bool Lamp::ShouldGlow() const {
    SkeletonView* figure = DarkWhile.empty() ? nullptr : Owner().Get<SkeletonView>();
    if (!figure) return IsLit;
    auto playing = figure->Animation().Current(0);
    if (!playing || !playing->Animation) return IsLit;
    const auto& events = playing->Animation->Events;
    // With `light` at 0.5 s, it's dark at 0.4 and lit from 0.5; without such an event, lit at
    // once.
    return playing->Name != DarkWhile && std::none_of(events.begin(), events.end(), [&](const auto& event) {
               return event.Name == "light" && event.Time > playing->AnimationTime();
           });
}

// The bool becomes the target, 0 or 1; a delta of 0.07 moves glow by 0.2.
void Lamp::Update() { glow = MoveTowards(glow, ShouldGlow(), Scene::Delta() / Seconds); }

} // namespace Engine
