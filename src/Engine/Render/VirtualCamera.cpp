/*
 * Lets the enabled virtual camera with the highest priority steer the real one. Virtual cameras
 * enter a shared list while they are enabled, and `CameraBrain::UpdateView` picks one through
 * `Highest`, moves it, blends from the former view, adds the shake and writes the result to its
 * own object and `Camera`. Only the chosen camera is moved, so the others keep their last place
 * until their turn comes. A `TargetGroup` supplies the extent from which the chosen camera derives
 * its zoom.
 */
#include "Engine/Render/VirtualCamera.h"

#include "Engine/Scene/Scene.h"

namespace Engine {

namespace {

std::vector<VirtualCamera*> cameras;
// Running number that orders cameras of equal priority by their latest change.
int changes = 0;

// Camera-shake noise, -1 to 1.
float Tremble(float time, float seed) {
    // Three sines whose speeds share no simple ratio hide the repetition; dividing by 3 keeps the
    // sum in range. The seed shifts them, so that two axes don't move alike.
    return (std::sin(time * 23.1f + seed) + std::sin(time * 37.7f + seed * 1.7f) +
            std::sin(time * 11.3f + seed * 2.9f)) /
           3;
}

} // namespace

void TargetGroup::Add(Object& target, float weight, float radius) { Members.push_back({target, weight, radius}); }

void TargetGroup::Remove(const Object& target) {
    std::erase_if(Members, [&](const Member& member) { return member.Target == &target; });
}

// Weighted mean: weight 1 at x = 0 and 3 at x = 4 give 3. Without a living member of positive
// weight the group's own place is used, which also avoids dividing by zero.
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

// Here the weight only decides whether a member counts; it doesn't scale the distance.
float TargetGroup::Radius() const {
    float radius = 0;
    Vector3 middle = Middle();
    for (const Member& member : Members) {
        if (member.Target && member.Weight > 0)
            radius = std::max(radius, Distance(middle, member.Target->Position()) + member.Radius);
    }
    return radius;
}

Vector2 TargetGroup::Reach(Vector3 from, Quaternion rotation) const {
    Vector2 reach;
    for (const Member& member : Members) {
        if (!member.Target || member.Weight <= 0) continue;
        // Turned into the axes of the view, x is sideways and y upwards; depth is ignored. The
        // result is symmetric about `from`: members at -3 and 5 with radius 1 give 6.
        const Vector3 seen = Inverse(rotation) * (member.Target->Position() - from);
        reach.x = std::max(reach.x, std::abs(seen.x) + member.Radius);
        reach.y = std::max(reach.y, std::abs(seen.y) + member.Radius);
    }
    return reach;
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
        // A changed priority counts like enabling anew, so among equals the latest change wins.
        // The change is noticed only here, when the list is next examined.
        if (std::exchange(camera->lastPriority, camera->Priority) != camera->Priority) camera->since = ++changes;
        bool above =
            !highest || std::tie(camera->Priority, camera->since) > std::tie(highest->Priority, highest->since);
        if (above) highest = camera;
    }
    return highest;
}

Vector3 VirtualCamera::FollowedPlace() {
    const VirtualCamera* camera = Highest();
    return camera && camera->Follow ? camera->Follow->Position() : Vector3{1e6f, 0, 1e6f};
}

void VirtualCamera::ForcePlace(Vector3 position, Quaternion rotation) {
    Owner().SetPosition(position);
    Owner().SetRotation(rotation);
}

float VirtualCamera::HalfHeightForGroup() const {
    // The group can only widen the view. MostSize limits that, but not the camera's own size.
    const float least = HalfHeight();
    const auto* group = FitsGroup && Follow ? Follow->Get<TargetGroup>() : nullptr;
    if (!group) return least;
    const Vector2 screen = Camera::Screen();
    // Off-centre, less of the view is left on one side of the target.
    const Vector2 share = Vector2{1 - 2 * std::abs(ScreenOffset.x), 1 - 2 * std::abs(ScreenOffset.y)} * GroupShare;
    const Vector2 reach = group->Reach(Follow->Position() + Offset, Owner().Rotation());
    // The sideways reach is converted to a height: 16 on a 16:9 screen needs 9. The 0.1 keeps the
    // divisor positive when the offset nears half the screen.
    const float needed =
        std::max(reach.x * screen.y / screen.x / std::max(share.x, 0.1f), reach.y / std::max(share.y, 0.1f));
    return std::max(least, std::min(needed / Camera::VerticalScale(), MostSize));
}

void VirtualCamera::Move(float delta) {
    // After Damping seconds about 98 % of the way is done, whatever the frame rate, since the
    // remainders of successive frames multiply. An infinite delta gives a factor of 1, a jump.
    const float wanted = HalfHeightForGroup(),
                softly = Damping > 0 && FitsGroup ? 1 - std::exp(-4 * delta / Damping) : 1;
    size = softly < 1 ? Lerp(size, wanted, softly) : wanted;
    if (!Follow) return;
    Object& object = Owner();
    Quaternion turn = object.Rotation();
    Vector3 forward = turn * Vector3::Forward(), place = object.Position();
    // ScreenOffset is a fraction of the view, whose height is 2 * size * VerticalScale; x is
    // multiplied by the aspect ratio.
    Vector2 screen = Camera::Screen(), shift = Vector2{ScreenOffset.x * screen.x / screen.y, ScreenOffset.y} *
                                               (2 * size * Camera::VerticalScale());
    // Perspective has no size to change, so the camera backs away in proportion instead.
    const float away = Lens.Orthographic ? Distance : Distance * size / HalfHeight();
    Vector3 way = Follow->Position() + Offset - forward * away - turn * Vector3{shift.x, shift.y, 0} - place;
    // The distance to the target is exact; damping applies to movement across the screen only.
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
        // Takes the view as shown at this moment, even in the middle of a blend, so the next blend
        // starts without a jump.
        from = {Owner().Position(), Owner().Rotation(), camera->OrthographicSize, camera->FieldOfView};
        // Must be read before `live` is replaced: with no former camera there is nothing to blend
        // from.
        blend = live && BlendTime > 0 ? 0.f : 1.f;
        live = highest;
        highest->Move(INFINITY); // its last place may be far away
    } else {
        highest->Move(delta);
    }
    time += delta;
    if (blend < 1) blend = std::min(blend + delta / BlendTime, 1.f);

    const auto& lens = highest->Lens;
    const Object& object = highest->Owner();
    // The target is read afresh in each frame, so a blend ends on the camera even if it moves
    // meanwhile.
    View view{object.Position(), object.Rotation(), lens.Orthographic ? highest->size : lens.OrthographicSize,
              lens.FieldOfView};
    if (blend < 1) {
        // Eases in and out: a quarter of the time covers about 16 % of the way, half of it 50 %.
        float t = blend * blend * (3 - 2 * blend);
        view = {Lerp(from.Position, view.Position, t), Slerp(from.Rotation, view.Rotation, t),
                Lerp(from.OrthographicSize, view.OrthographicSize, t), Lerp(from.FieldOfView, view.FieldOfView, t)};
    }
    if (highest->Noise.Amplitude > 0) {
        float at = time * highest->Noise.Frequency;
        // The shake goes into the local view only, along its right and up axes. Stored in the
        // virtual camera's place it would feed back into the damping.
        view.Position += view.Rotation * Vector3{Tremble(at, 1), Tremble(at, 5), 0} * highest->Noise.Amplitude;
    }
    Owner().SetPosition(view.Position);
    Owner().SetRotation(view.Rotation);
    // The projection can't be blended and switches at once.
    camera->Orthographic = lens.Orthographic;
    camera->OrthographicSize = view.OrthographicSize;
    camera->FieldOfView = view.FieldOfView;
}

} // namespace Engine
