/*
 * Converts points by way of the camera's own space: the inverse rotation gives the distances
 * sideways, upwards and in depth, and HalfView tells how much of them fills half the picture at
 * that depth. The screen methods build on the viewport ones, flipping y and scaling by the one
 * screen size that all cameras share. Enabled cameras are kept in a list that All sorts by Order.
 */
#include "Engine/Scene/Camera.h"

namespace Engine {

namespace {
std::vector<Camera*> cameras;
Vector2 screen{1080, 1920};
} // namespace

std::optional<Vector3> Ray::AtHeight(float y) const {
    float way = y - Origin.y;
    if (way == 0) return Origin;
    // A negative quotient means that the height lies behind the origin. From y = 10 with
    // Direction.y = -0.5, height 0 is reached at -10 / -0.5 = 20.
    if (Direction.y == 0 || way / Direction.y < 0) return std::nullopt;
    return At(way / Direction.y);
}

void Camera::OnEnable() { cameras.push_back(this); }
void Camera::OnDisable() { std::erase(cameras, this); }

// Sorted on each call, since Order may have changed.
const std::vector<Camera*>& Camera::All() {
    auto earlier = [](Camera* a, Camera* b) { return a->Order < b->Order; };
    // Stable, so cameras of equal Order don't swap places from one call to the next.
    if (!std::is_sorted(cameras.begin(), cameras.end(), earlier))
        std::stable_sort(cameras.begin(), cameras.end(), earlier);
    return cameras;
}

Camera* Camera::Main() {
    for (Camera* camera : All()) {
        if (!camera->Overlay) return camera;
    }
    return nullptr;
}

void Camera::SetScreen(Vector2 pixels) { screen = {std::max(pixels.x, 1.f), std::max(pixels.y, 1.f)}; }
Vector2 Camera::Screen() { return screen; }
// At 1080 x 2400 this is 0.5625 * 2400 / 1080 = 1.25: a half height of 5 becomes 6.25, and the
// half width stays 2.8125, as at 1080 x 1920.
float Camera::VerticalScale() { return std::max(LeastAspect * screen.y / screen.x, 1.f); }

Vector2 Camera::HalfView(float depth) const {
    float height = Orthographic ? OrthographicSize : depth * std::tan(FieldOfView / 2 * DegToRad);
    if (std::abs(height) < 1e-6f) height = 1e-6f; // avoids a division by zero for points at the camera itself
    height *= VerticalScale();
    return {height * screen.x / screen.y, height};
}

Vector3 Camera::WorldToViewport(Vector3 point) const {
    Vector3 seen = Inverse(Owner().Rotation()) * (point - Owner().Position());
    Vector2 half = HalfView(seen.z);
    return {seen.x / half.x / 2 + 0.5f, seen.y / half.y / 2 + 0.5f, seen.z};
}

Vector3 Camera::ViewportToWorld(Vector3 point) const {
    Vector2 half = HalfView(point.z);
    return Owner().Position() +
           Owner().Rotation() * Vector3{(point.x * 2 - 1) * half.x, (point.y * 2 - 1) * half.y, point.z};
}

Vector3 Camera::WorldToScreen(Vector3 point) const {
    Vector3 seen = WorldToViewport(point);
    return {seen.x * screen.x, (1 - seen.y) * screen.y, seen.z};
}

Vector3 Camera::ScreenToWorld(Vector3 point) const {
    return ViewportToWorld({point.x / screen.x, 1 - point.y / screen.y, point.z});
}

Ray Camera::ScreenToRay(Vector2 pixels) const {
    Vector3 near = ScreenToWorld({pixels.x, pixels.y, Near});
    // The second point is one unit deeper at the same pixel, which gives parallel rays in an
    // orthographic view and spreading ones in perspective.
    return {near, Normalize(ScreenToWorld({pixels.x, pixels.y, Near + 1}) - near)};
}

} // namespace Engine
