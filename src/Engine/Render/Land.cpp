#include "Engine/Render/Land.h"

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Base/Log.h"
#include "Engine/Render/Art.h"
#include "Engine/Render/Country.h"
#include "Engine/Render/DangerSign.h"
#include "Engine/Render/Dim.h"
#include "Engine/Render/VirtualCamera.h"
#include "Engine/Render/WorldPainter.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"

#include <filesystem>

namespace Engine {

namespace {

constexpr float Foot = 0.04f; // share of a picture's height below the point at which it stands

Vector3 On(Vector2 at, float height = 0) { return {at.x, height, at.y}; }
// Figures and attacks that press the grass down in this frame.
struct Step {
    Vector2 At;
    float Reach;
};
std::vector<Step> steps;

void FindSteps(const Rect& seen) {
    steps.clear();
    auto add = [&](Vector3 at, float reach) {
        if (seen.Contains({at.x, at.z})) steps.push_back({{at.x, at.z}, reach});
    };
    for (SkeletonView* figure : SkeletonView::Shown()) add(figure->Owner().Position(), 0.75f);
    for (WorldGraphic* graphic : WorldGraphic::Shown()) {
        if (typeid(*graphic) != typeid(DangerSign)) continue; // faster than a dynamic_cast
        const auto* sign = static_cast<DangerSign*>(graphic);
        const Vector3 at = sign->Owner().Position(), ahead = sign->Owner().Rotation() * Vector3{0, 0, 1};
        if (sign->Shape == EDangerShape::Ring) {
            add(at, sign->Reach);
        } else if (sign->Shape == EDangerShape::Cone) {
            add(at + ahead * (sign->Reach * 0.55f), sign->Reach * 0.55f);
        } else {
            const float wide = std::max(sign->Width, 0.5f);
            for (float far = wide / 2; far < sign->Reach; far += wide) add(at + ahead * far, wide * 0.75f);
        }
    }
}

// The file's modification time, or 0.
int64_t WrittenAt(const std::string& file) {
    std::error_code failure;
    auto time = std::filesystem::last_write_time(Assets::Folder() + "/" + file, failure);
    return failure ? 0 : static_cast<int64_t>(time.time_since_epoch().count());
}

} // namespace

float Land::Distance(Vector2 point) const {
    return std::max(std::abs(point.x - middle.x) - plan->Size.x / 2, std::abs(point.y - middle.y) - plan->Size.y / 2);
}

void Land::Read() {
    if (auto read = Assets::Load<LandPlan>(Address()).Result()) plan = read;
    written.clear();
    for (const std::string& file : plan->Files) written.push_back(WrittenAt(file));
    unpainted.clear();
    std::unordered_set<Name> found;
    for (const LandThing& thing : plan->Things) {
        if (found.insert(thing.Picture).second) unpainted.push_back(thing);
    }
    std::sort(unpainted.begin(), unpainted.end(), [](const LandThing& a, const LandThing& b) {
        return Art::SizeOf(a.Picture).y < Art::SizeOf(b.Picture).y;
    });
    Country::Change();
}

void Land::Awake() { Read(); }

void Land::OnEnable() {
    WorldGraphic::OnEnable();
    Vector3 at = Owner().Position();
    middle = {at.x, at.z};
    Country::Add(*this);
}

void Land::OnDisable() {
    Country::Remove(*this);
    WorldGraphic::OnDisable();
}

void Land::Update() {
    if (Country::IsFirst(*this)) Country::Advance(Scene::Delta());
    sinceLook += Scene::UnscaledDelta();
    if (sinceLook < 0.5f) return;
    sinceLook = 0;
    for (size_t i = 0; i < written.size(); ++i) {
        if (written[i] == WrittenAt(plan->Files[i])) continue;
        Assets::Release<LandPlan>(Address());
        return Read();
    }
}

void Land::Paint(WorldPainter& painter) {
    if (!Country::IsFirst(*this)) return;
    Country::PaintGround(painter);
    if (++sincePrepared >= 10 && PrepareSurroundings(painter)) sincePrepared = 0; // ten frames: it takes 0.15 ms
    // Preloads pictures for lands that come into view later, one at a time while no other is being rasterised. The
    // highest come first, since they need the largest free place in the texture.
    if (!painter.textures.IsIdle()) return;
    Land* next = nullptr;
    float highest = 0;
    for (Land* land : Country::Lands()) {
        float high = land->unpainted.empty() ? 0 : Art::SizeOf(land->unpainted.back().Picture).y;
        if (high > highest) highest = high, next = land;
    }
    if (!next) return;
    const LandThing& thing = next->unpainted.back();
    painter.textures.Prepare(thing.Picture, next->PaintedSize(painter, thing));
    next->unpainted.pop_back();
}

// Above its memory budget, the atlas drops preloaded pictures that have not been visible for long: those close to the
// screen are used or ordered again. False when one was ordered; the next frame continues, so that none takes long.
bool Land::PrepareSurroundings(WorldPainter& painter) {
    constexpr float ahead = 10; // metres: a hero's way in a second, and the ground that is painted beyond the screen
    Rect near = painter.SeenGround(0);
    near = {near.x - ahead, near.y - ahead, near.width + 2 * ahead, near.height + 2 * ahead};
    const int ordered = painter.textures.LastOrder();
    for (const Land* land : Country::Lands()) {
        land->ForEachThing(near, [&](const LandThing& thing) {
            if (painter.textures.LastOrder() == ordered)
                painter.textures.Prepare(thing.Picture, land->PaintedSize(painter, thing));
        });
    }
    return painter.textures.LastOrder() == ordered;
}

void Land::AddParts(WorldPainter& painter) {
    const Rect seen = painter.SeenGround(0);
    if (Country::IsFirst(*this)) FindSteps(seen);
    const Vector3 hero = VirtualCamera::FollowedPlace();
    ForEachThing(seen, [&](const LandThing& thing) {
        // Deep in the fog nothing is visible, except around the hero.
        Vector2 at = middle + thing.At;
        if (!thing.Lies && (Dim::Distance(at) > -6 || Length(at - Vector2{hero.x, hero.z}) < 7))
            painter.AddPart(*this, On(at), static_cast<int>(&thing - plan->Things.data()));
    });
}

void Land::PaintPart(WorldPainter& painter, int part) { PaintThing(painter, plan->Things[static_cast<size_t>(part)]); }

bool Land::IsSeen(const LandThing& thing, const Rect& seen) const {
    Vector2 at = middle + thing.At;
    float wide = std::max(thing.Size.x / 2, 1.f) + 1,
          high = thing.Lies ? thing.Size.y / 2 + 1 : (thing.Size.y + thing.Up) * 1.5f + 1;
    if (thing.Lies) wide = std::max(wide, high);
    return at.x > seen.x - wide && at.x < seen.Right() + wide && at.y < seen.Bottom() + wide && at.y > seen.y - high;
}

// Of all things with this picture: one size is rasterised and scaled.
Vector2 Land::PaintedSize(const WorldPainter& painter, const LandThing& thing) const {
    return Art::SizeOf(thing.Picture) * (painter.ScaleAt(On(middle + thing.At)) / 100);
}

const CachedPicture& Land::PictureOf(WorldPainter& painter, const LandThing& thing) const {
    return painter.textures.LandPicture(thing.Picture, PaintedSize(painter, thing));
}

std::array<Vector2, 4> Land::PlaceOf(const WorldPainter& painter, const LandThing& thing) const {
    const Vector2 at = middle + thing.At, size = thing.Size;
    if (thing.Lies) {
        Vector2 x = thing.Along * (size.x / 2), z = Vector2{-thing.Along.y, thing.Along.x} * (size.y / 2);
        return {painter.ToScreen(On(at - x + z)), painter.ToScreen(On(at + x + z)), painter.ToScreen(On(at + x - z)),
                painter.ToScreen(On(at - x - z))};
    }
    const float scale = painter.ScaleAt(On(at)), time = Country::Time();
    Vector2 wide{size.x * scale / 2, 0}, high{0, size.y * scale}, lean;
    Vector2 foot = painter.ToScreen(On(at, thing.Up)) + high * Foot;
    if (thing.Sway > 0) {
        float wind = std::sin(time * 1.7f * plan->Wind - at.x * 0.35f + thing.Phase * 0.4f) +
                     0.4f * std::sin(time * 4.1f * plan->Wind + thing.Phase);
        lean.x = thing.Sway * high.y * wind;
    }
    if (size.y < 0.8f) {
        for (const Step& step : steps) {
            Vector2 off = at - step.At;
            if (std::abs(off.x) >= step.Reach || std::abs(off.y) >= step.Reach) continue;
            float press = 1 - Length(off * Vector2{1, 1.4f}) / step.Reach;
            if (press <= 0) continue;
            press = std::min(press, 1.f);
            lean.x += (off.x < 0 ? -1.f : 1.f) * press * high.y * 0.9f;
            high = high * (1 - 0.65f * press);
        }
    }
    return {foot - wide - high + lean, foot + wide - high + lean, foot + wide, foot - wide};
}

void Land::PaintThing(WorldPainter& painter, const LandThing& thing) const {
    Engine::Color tint = thing.Tint;
    if (tint.a <= 0) return;
    // Tall things fade while the hero is behind them.
    if (!thing.Lies && thing.Size.y >= 1.6f) {
        const Vector3 hero = VirtualCamera::FollowedPlace();
        float behind = hero.z - middle.y - thing.At.y, aside = std::abs(hero.x - middle.x - thing.At.x);
        // Pictures stand upright on the screen: with a camera tilted by 45°, 1 m of height covers 1.41 m of ground.
        const float covered = thing.Size.y * 1.41f;
        tint.a *= 1 - 0.6f * Smooth(-0.2f, 0.1f, behind) * Smooth(covered * 0.95f, covered * 0.75f, behind) *
                          Smooth(thing.Size.x * 0.55f, thing.Size.x * 0.35f, aside);
    }
    std::array<Vector2, 4> corners = PlaceOf(painter, thing);
    if (thing.Flip) corners = {corners[1], corners[0], corners[3], corners[2]};
    painter.AddCutout(PictureOf(painter, thing), corners, tint);
    if (LandThing lights = thing; !(lights.Picture = Art::GlowOf(thing.Picture)).Empty())
        painter.Shine([&] { painter.AddCutout(PictureOf(painter, lights), corners, tint); });
}

void Land::PaintShadowOf(WorldPainter& painter, const LandThing& thing) const {
    if (thing.Tint.a <= 0) return;
    if (thing.Joined > 0) { // the pieces of a wall throw one common shadow
        const Vector2 way = plan->Shadow * (thing.Size.y * 0.8f), next{0, thing.Joined / 2};
        const Vector2 foot = middle + thing.At + Vector2{std::copysign(thing.Size.x * 0.45f, way.x), 0};
        auto across = [&](Vector2 from) {
            const Vector2 edge = painter.ToScreen(On(from));
            return WorldPainter::BandPoint{edge, edge, painter.ToScreen(On(from + way * 0.9f)),
                                           painter.ToScreen(On(from + way))};
        };
        const WorldPainter::BandPoint band[] = {across(foot - next), across(foot + next)};
        return painter.AddBand(band, painter.ShadowColor);
    }
    painter.Shadow = plan->Shadow;
    painter.AddShadow(PictureOf(painter, thing).Patch, On(middle + thing.At), thing.Size, Foot, thing.Flip);
}

} // namespace Engine
