/*
 * Turns drags, pinches and the wheel into movement of the town's orthographic camera. Look has to
 * come first: until it has found a camera, Zoom and Move return at once. A drag moves the camera
 * immediately and leaves its last step in speed, which Update then repeats with damping until it
 * falls below the threshold or a finger is down.
 */
#include "Game/Play/Main/TownCameraInput.h"

#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Interface.h"
#include "Game/Play/Map/MapMover.h"
#include "Game/World/CommonSystems/Components.h"

namespace Game {

void TownCameraInputHandler::Look(World& world, CameraController& camera) {
    townCam = camera.CameraOfState(StaticValue::CameraController::StateTown);
    speed = {};
    world.ForEach([&](const TownComponent& town) { middle = town.Position; });
}

void TownCameraInputHandler::Zoom(float factor) {
    if (!townCam) return;
    float& size = townCam->Lens.OrthographicSize;
    size = std::clamp(size * factor, minZoom, maxZoom);
}

void TownCameraInputHandler::OnDrag(PointerEvent& event) {
    // Inverse, because a smaller orthographic size magnifies: fingers spread by 1.25 shrink the
    // size to 0.8 of its value.
    if (const auto pinch = PinchOf(event)) return Zoom(1 / *pinch);
    if (!townCam) return;
    isHeld = true;
    const float metres = 2 * townCam->Lens.OrthographicSize / Interface::ScreenSize().y; // per pixel
    const float tilt = -(townCam->Owner().Rotation() * Vector3::Forward()).y;            // foreshortening of the ground
    speed = {-event.Delta.x * metres, event.Delta.y * metres / std::max(tilt, 0.1f)};
    Move(speed);
}

void TownCameraInputHandler::Move(Vector2 way) {
    if (!townCam) return;
    Object& eye = townCam->Owner();
    const Vector3 place = eye.Position(), ahead = eye.Rotation() * Vector3::Forward();
    // The border limits this point instead of the camera itself, whose place is offset by height
    // and tilt.
    const Vector3 seen = place + ahead * (place.y / std::max(-ahead.y, 0.1f)); // ground position at the screen's centre
    const float x = std::clamp(seen.x + way.x, middle.x - border, middle.x + border);
    const float z = std::clamp(seen.z + way.y, middle.z - border, middle.z + border);
    eye.SetPosition(place + Vector3{x - seen.x, 0, z - seen.z});
}

void TownCameraInputHandler::Update() {
    if (std::exchange(isHeld, false) || speed == Vector2()) return;
    speed = speed * dragDamp;
    // A finger resting without a drag event also clears the speed, so letting go after a pause
    // starts no glide.
    if (EventSystem::Current().IsTouched() || Length(speed) < stopThreshold)
        speed = {};
    else
        Move(speed);
}

} // namespace Game
