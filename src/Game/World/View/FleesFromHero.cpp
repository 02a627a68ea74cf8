/*
 * Lets small animals fly off when the hero is near and brings them back later. Active components
 * enter themselves in `all`, and the system passes the hero's position to the Look of each. Look
 * decides between leaving and returning and moves the share of the flight, which Fly turns into
 * position and transparency.
 */
#include "Game/World/View/FleesFromHero.h"

#include "Engine/Entities/Transform.h"
#include "Engine/Entities/World.h"
#include "Engine/Render/SpriteRenderer.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

namespace {

constexpr float TooNear = 2.5f, FarEnough = 6, Height = 4; // metres
constexpr float FlightTime = 0.7f, AwayTime = 12;          // seconds

std::vector<FleesFromHero*> all; // active ones

struct StartleSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnUpdate() override {
        if (all.empty()) return;
        const auto* hero = world.Find<WorldTransform>(world.SingleOrNone<With<CharacterTag>>());
        if (!hero) return;
        for (FleesFromHero* one : all) one->Look(hero->Position(), Time().Delta);
    }
};

} // namespace

void FleesFromHero::OnEnable() {
    home = Owner().LocalPosition();
    all.push_back(this);
}

void FleesFromHero::OnDisable() {
    // Leaving the list comes with a return to rest, so that the next OnEnable reads the true home
    // and not a place in the air.
    std::erase(all, this);
    isGone = false;
    Fly(0);
}

void FleesFromHero::Look(Vector3 hero, float delta) {
    if (!isGone && flown == 0) {
        Vector3 way = Owner().Position() - hero;
        way.y = 0;
        if (LengthSquared(way) > TooNear * TooNear) return;
        // If the hero stands exactly on the spot there is no direction to normalize, so a fixed
        // one is used.
        away = LengthSquared(way) > 0 ? Normalize(way) : Vector3{1, 0, 0};
        isGone = true;
        hidden = 0;
    }
    hidden += delta;
    if (isGone && hidden >= AwayTime) {
        // Taking the sideways part of the flight back gives the resting place, and the hero's
        // distance is measured from there.
        Vector3 way = Owner().Position() - away * Height - hero;
        way.y = 0;
        isGone = LengthSquared(way) < FarEnough * FarEnough;
    }
    const float next = std::clamp(flown + (isGone ? delta : -delta) / FlightTime, 0.f, 1.f);
    if (next != flown) Fly(next);
}

void FleesFromHero::Fly(float share) {
    if (share == std::exchange(flown, share) && share == 0) return;
    // The square makes the start slow: half the flight is 1 m aside and 1 m up at 0.75 opacity,
    // the end 4 m each and invisible.
    Owner().SetLocalPosition(home + (away + Vector3{0, 1, 0}) * (Height * share * share));
    if (auto* picture = Owner().Get<SpriteRenderer>()) picture->Color.a = 1 - share * share;
}

void RegisterTimidLife(SystemList& systems) { systems.Add<StartleSystem>(); }

} // namespace Game
