#pragma once
// Birds and butterflies that fly away when the hero comes near, and return at least 12 s later.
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
    void Fly(float share); // share of the way up

    Vector3 home, away; // local position at rest; direction of flight on the ground
    float flown = 0;    // share of the flight, 0 to 1
    float hidden = 0;   // seconds since it took off
    bool isGone = false;
};

void RegisterTimidLife(SystemList& systems);

} // namespace Game
