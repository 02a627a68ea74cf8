/*
 * Points an arrow from the middle of the screen towards a target that is out of sight. InitTarget
 * looks the target up once, and Update then places the arrow every frame. Two switches work apart:
 * the active screen shows or hides `arrow`, the target's visibility `arrowIcon`.
 */
#include "Game/Play/Story/ArrowNavigation.h"

#include "Engine/Scene/Camera.h"
#include "Foundation/TutorialSystem/TutorialObjectCollection.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

// Position as a share of the screen, from its lower left corner. Objects of a screen need no camera.
std::optional<Vector2> PlaceOnScreen(const Object& object) {
    if (const auto* rect = object.Get<RectTransform>()) {
        const Vector2 place = rect->ScreenRect().Center(), screen = Camera::Screen();
        // The rectangle's y grows downwards, so it is flipped: 270 of 1080 becomes 0.75.
        return Vector2{place.x / screen.x, 1 - place.y / screen.y};
    }
    if (!Camera::Main()) return std::nullopt;
    const Vector3 place = Camera::Main()->WorldToViewport(object.Position());
    return Vector2{place.x, place.y};
}

} // namespace

void ArrowNavigation::OnConstructed(ScreenManager& screens) {
    screenChanged = screens.CurrentActiveScreen.Subscribe([this](const auto& screen) {
        if (screen && arrow) arrow->Owner().SetActive(screen->Class().Name == "MainScreenPresenter");
    });
}

void ArrowNavigation::InitTarget(std::string_view targetPath) {
    arrowIcon->Owner().SetActive(false);
    if (Object* found = TutorialObjectCollection::GetObjectInstanceByPath(targetPath)) target = found;
}

void ArrowNavigation::Update() {
    const auto place = target ? PlaceOnScreen(*target) : std::nullopt;
    if (!place) return;
    const bool isOutOfSight = std::min(place->x, place->y) < 0 || std::max(place->x, place->y) > 1;
    arrowIcon->Owner().SetActive(isOutOfSight);
    if (!isOutOfSight) return;
    const Vector2 way = *place - Vector2{0.5f, 0.5f};
    // A target at (1.5, 0.5) gives a direction of (1, 0), so the angle is 0. The clamp makes it
    // 0.5, and the arrow sits 0.5 * 0.8 = 0.4 of the width right of its anchor.
    const Vector2 bounds = (arrow->Parent() ? arrow->Parent()->Size() : Camera::Screen()) * Vector2{0.8f, 0.4f};
    arrow->Owner().SetLocalEuler({0, 0, std::atan2(way.y, way.x) / DegToRad});
    arrow->AnchoredPosition = Vector2{std::clamp(way.x, -0.5f, 0.5f), std::clamp(way.y, -0.5f, 0.5f)} * bounds;
}

} // namespace Game
