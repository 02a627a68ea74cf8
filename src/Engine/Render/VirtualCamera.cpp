#include "Engine/Render/VirtualCamera.h"

#include "Engine/Scene/Scene.h"

namespace Engine {

namespace {

std::vector<VirtualCamera*> cameras;
int changes = 0;

// A smooth tremble between -1 and 1 that does not repeat itself soon.
float Tremble(float time, float seed) {
    return (std::sin(time * 23.1f + seed) + std::sin(time * 37.7f + seed * 1.7f) +
            std::sin(time * 11.3f + seed * 2.9f)) /
           3;
}

} // namespace

void TargetGroup::Add(Object& target, float weight, float radius) { Members.push_back({target, weight, radius}); }

void TargetGroup::Remove(const Object& target) {
    std::erase_if(Members, [&](const Member& member) { return member.Target == &target; });
}

Vector3 TargetGroup::Middle() const {
    Vector3 sum;
    float weights = 0;
    for (const Member& member : Members) {
        if (!member.Target || member.Weight <= 0) continue;
        sum += member.Target->Position() * member.Weight;
        weights += member.Weight;
    }
    return weights > 0 ? sum / weights : Owner().Position();
}

float TargetGroup::Radius() const {
    float radius = 0;
    Vector3 middle = Middle();
    for (const Member& member : Members) {
        if (member.Target && member.Weight > 0)
            radius = std::max(radius, Distance(middle, member.Target->Position()) + member.Radius);
    }
    return radius;
}

void VirtualCamera::OnEnable() {
    cameras.push_back(this);
    since = ++changes;
    lastPriority = Priority;
}
void VirtualCamera::OnDisable() { std::erase(cameras, this); }

VirtualCamera* VirtualCamera::Highest() {
    VirtualCamera* highest = nullptr;
    for (VirtualCamera* camera : cameras) {
        if (std::exchange(camera->lastPriority, camera->Priority) != camera->Priority) camera->since = ++changes;
        bool above =
            !highest || std::tie(camera->Priority, camera->since) > std::tie(highest->Priority, highest->since);
        if (above) highest = camera;
    }
    return highest;
}

void VirtualCamera::ForcePlace(Vector3 position, Quaternion rotation) {
    Owner().SetPosition(position);
    Owner().SetRotation(rotation);
}

void VirtualCamera::Move(float delta) {
    if (!Follow) return;
    Object& object = Owner();
    Quaternion turn = object.Rotation();
    Vector3 forward = turn * Vector3::Forward(), place = object.Position();
    float half = Lens.Orthographic ? Lens.OrthographicSize : Distance * std::tan(Lens.FieldOfView / 2 * DegToRad);
    Vector2 screen = Camera::Screen(),
            shift = Vector2{ScreenOffset.x * screen.x / screen.y, ScreenOffset.y} * (2 * half);
    Vector3 way = Follow->Position() + Offset - forward * Distance - turn * Vector3{shift.x, shift.y, 0} - place;
    // The right distance is kept at all times; only what moves across the screen is soft.
    Vector3 deep = forward * Dot(way, forward);
    float share = Damping > 0 ? 1 - std::exp(-4 * delta / Damping) : 1;
    object.SetPosition(place + deep + (way - deep) * share);
}

void CameraBrain::UpdateView() { UpdateView(Unscaled ? Scene::UnscaledDelta() : Scene::Delta()); }

void CameraBrain::UpdateView(float delta) {
    Camera* camera = Owner().Get<Camera>();
    VirtualCamera* highest = VirtualCamera::Highest();
    if (!camera || !highest) return;
    if (live.Get() != highest) {
        from = {Owner().Position(), Owner().Rotation(), camera->OrthographicSize, camera->FieldOfView};
        blend = live && BlendTime > 0 ? 0.f : 1.f;
        live = highest;
        highest->Move(INFINITY); // it may have waited far away
    } else {
        highest->Move(delta);
    }
    time += delta;
    if (blend < 1) blend = std::min(blend + delta / BlendTime, 1.f);

    const auto& lens = highest->Lens;
    const Object& object = highest->Owner();
    View view{object.Position(), object.Rotation(), lens.OrthographicSize, lens.FieldOfView};
    if (blend < 1) {
        float t = blend * blend * (3 - 2 * blend);
        view = {Lerp(from.Position, view.Position, t), Slerp(from.Rotation, view.Rotation, t),
                Lerp(from.OrthographicSize, view.OrthographicSize, t), Lerp(from.FieldOfView, view.FieldOfView, t)};
    }
    if (highest->Noise.Amplitude > 0) {
        float at = time * highest->Noise.Frequency;
        view.Position += view.Rotation * Vector3{Tremble(at, 1), Tremble(at, 5), 0} * highest->Noise.Amplitude;
    }
    Owner().SetPosition(view.Position);
    Owner().SetRotation(view.Rotation);
    camera->Orthographic = lens.Orthographic;
    camera->OrthographicSize = view.OrthographicSize;
    camera->FieldOfView = view.FieldOfView;
}

} // namespace Engine
