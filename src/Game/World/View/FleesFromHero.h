#pragma once
// Birds and butterflies that fly up and away when the hero comes too near, and are back some time after he has gone.
//
//     wings  FleesFromHero  SpriteRenderer sprite=Life/butterfly size=0.34,0.3

#include "Engine/Entities/System.h"
#include "Engine/Scene/Object.h"

namespace Game {

class FleesFromHero final : public Component {
public:
    REFLECT(FleesFromHero)

    void Look(Vector3 hero, float delta);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Fly(float share); // of its way up

    Vector3 home, away; // where it sits below its parent, and the way that it takes on the ground
    float flown = 0;    // of that way, from 0 to 1
    float hidden = 0;   // seconds since it was startled
    bool isGone = false;
};

void RegisterTimidLife(SystemList& systems);

} // namespace Game
