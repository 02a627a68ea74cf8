/*
 * Dims the canvas groups of the direct children while enemies are near the hero, and brings them
 * back afterwards.
 */
#include "Game/Play/Main/QuietInFights.h"

#include "Engine/Entities/Worlds.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Groups.h"
#include "Game/World/CommonSystems/Components.h"

namespace Game {

void QuietInFights::Update() {
    constexpr float quiet = 0.3f, fading = 0.25f, coming = 0.6f; // seconds
    World* world = DefaultWorld();
    const Entity hero = world ? world->SingleOrNone<With<CharacterTag>>() : NoEntity;
    const bool isFighting = hero && world->IsOn<EnemyNearCharacterTag>(hero);
    // From 1 down to 0.3 takes 0.7 × 0.25 = 0.175 seconds, and back up 0.7 × 0.6 = 0.42.
    const float next =
        isFighting ? std::max(quiet, shown - Scene::Delta() / fading) : std::min(1.f, shown + Scene::Delta() / coming);
    if (next == std::exchange(shown, next)) return;
    for (Object* child : Owner().Children()) {
        if (auto* group = child->Get<CanvasGroup>()) group->Alpha = shown;
    }
}

} // namespace Game
