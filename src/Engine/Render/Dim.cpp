#include "Engine/Render/Dim.h"

#include "Engine/Render/Art.h"
#include "Engine/Render/Country.h"
#include "Engine/Render/VirtualCamera.h"
#include "Engine/Render/WorldPainter.h"
#include "Engine/Scene/Camera.h"
#include "Engine/Scene/Scene.h"

namespace Engine {

namespace {

std::vector<Dim*> shown;

constexpr float Soft = 10;             // metres on both sides of an edge over which neighbouring fogs blend
constexpr float Retreat = 2;           // metres between the border of the zone and the edge of the fog
constexpr float Light = 6;             // metres around a lamp that stay free
constexpr float Seconds = 1, Way = 20; // duration of the retreat, and metres it covers: more than the screen shows

// From 1 deep inside to 0 far outside. The shares of two neighbours add up to 1.
float Share(float outside) { return Clamp01(0.5f - outside / (2 * Soft)); }

// Density of the fog near the hero, 0..1. He may walk on the strip around a lamp, and has to stay visible there.
float Clouded(Vector2 at, Vector3 hero) { return Smooth(1.8f, 4.2f, Length(at - Vector2{hero.x, hero.z + 0.8f})); }

} // namespace

void Dim::OnEnable() { shown.push_back(this); }
void Dim::OnDisable() { std::erase(shown, this); }

void Dim::OpenFrom(Vector3 lamp, float wait) {
    from = Vector2{lamp.x, lamp.z};
    since = -wait;
}

void Dim::Close() {
    from.reset();
    Owner().SetActive(true);
}

void Dim::Update() {
    if (!from) return;
    since += Scene::Delta();
    if (since >= Seconds) Owner().SetActive(false);
}

float Dim::Cover(Vector2 point) const {
    Vector3 at = Owner().Position();
    Vector2 off = point - Vector2{at.x, at.z};
    float cover = Share(std::abs(off.x) - Size.x / 2) * Share(std::abs(off.y) - Size.y / 2);
    for (Vector2 lamp : Lamps) cover = std::min(cover, Share(Light - Retreat - Length(off - lamp)));
    if (from && since >= 0) {
        float run = since / Seconds;
        cover = std::min(cover, Share(Way * run * run * (3 - 2 * run) - Length(point - *from)));
    }
    return cover;
}

float Dim::Distance(Vector2 point) {
    if (shown.empty()) return INFINITY;
    float cover = 0;
    for (const Dim* dim : shown) cover += dim->Cover(point);
    return cover <= 0 ? INFINITY : Soft * (1 - 2 * cover) + Retreat;
}

// A translucent mesh over the screen, with small clouds along the edge of the fog.
void Dim::PaintAll(WorldPainter& painter) {
    const Rect seen = painter.SeenGround(0);
    bool any = std::any_of(shown.begin(), shown.end(), [&](const Dim* dim) {
        Vector3 at = dim->Owner().Position();
        Vector2 half = dim->Size / 2 + Vector2{1, 1};
        return Rect{at.x - half.x, at.z - half.y, half.x * 2, half.y * 2}.Overlaps(seen);
    });
    if (!any) return;
    const float time = Country::Time();
    const Vector3 hero = VirtualCamera::FollowedPlace();
    WorldPainter::Mesh mesh(painter, 14, 24);
    mesh.Cover([&](Vector2 at, Vector2) {
        float cloud = Noise(at * 0.35f + Vector2{time * 0.12f, 0});
        float thick = Smooth(0.6f, -3.5f, Distance(at) + cloud * 1.2f);
        return Lerp({0.45f, 0.57f, 0.80f, 1}, {0.66f, 0.76f, 0.93f, 1}, cloud)
            .WithAlpha(0.9f * thick * Clouded(at, hero));
    });
    mesh.Finish(EBlend::Over);

    constexpr float cell = 1.5f;
    const Name picture = "dim_puff";
    const Vector2 natural = Art::SizeOf(picture) / 100;
    auto line = [](float at) { return static_cast<int>(std::floor(at / cell)); };
    for (int z = line(seen.Bottom()) + 1; z >= line(seen.y) - 1; --z) {
        for (int x = line(seen.x) - 1; x <= line(seen.Right()) + 1; ++x) {
            float phase = HashAt(x, z, 5) * 2 * Pi;
            Vector2 at{(x + HashAt(x, z, 1)) * cell + 0.25f * std::sin(time * 0.4f + phase),
                       (z + HashAt(x, z, 2)) * cell};
            float far = Distance(at), alpha = Smooth(-9, -3, far) * Clouded(at, hero), swell = Smooth(0.7f, -0.8f, far);
            if (alpha < 0.02f || swell < 0.05f) continue;
            float scale = painter.ScaleAt({at.x, 0, at.y});
            float grown = swell * (1.0f + 0.7f * HashAt(x, z, 3)) * (1 + 0.04f * std::sin(time * 0.7f + phase));
            Vector2 half = natural * (scale * grown / 2), middle = painter.ToScreen({at.x, 0.5f, at.y});
            float tone = 0.9f + 0.1f * HashAt(x, z, 4);
            painter.AddCutout(
                painter.textures.LandPicture(picture, natural * (scale * 1.2f)),
                {middle - half, middle + Vector2{half.x, -half.y}, middle + half, middle + Vector2{-half.x, half.y}},
                {tone, tone, 1, alpha});
        }
    }
}

void HiddenByDim::Frame(DrawState& state) {
    const Camera* eye = Camera::Main();
    if (!eye) return;
    // The fog is painted on the ground that the camera sees behind the canvas.
    const Vector3 way = eye->Owner().Rotation() * Vector3::Forward(), place = Owner().Position();
    const Vector3 behind = way.y < -0.02f ? place - way * (place.y / way.y) : place;
    const Vector2 at{behind.x, behind.z};
    state.Alpha *= 1 - Smooth(0.7f, -0.8f, Dim::Distance(at)) * Clouded(at, VirtualCamera::FollowedPlace());
}

} // namespace Engine
