/*
 * Declares the view side of the pointer arrows: a list of world positions with target types goes
 * into the tracker view together with the camera, while a single arrow takes an icon name, a place
 * and an angle in degrees. The view deactivates its template arrow on waking, so that the template
 * does not appear as a stray arrow.
 */
#pragma once
// Off-screen indicators: arrows with icons at the edge of the screen, for entities with a `PointerTargetTag`.

#include "Engine/UI/Image.h"
#include "Game/World/CommonSystems/Components.h"

namespace Engine {
// A forward declaration is enough, since the camera is passed by reference here.
class Camera;
}

namespace Game {

struct PointerTrackerRenderData {
    Vector3 WorldPosition;
    PointerTargetType Type = PointerTargetType::Default;
};

class PointerTrackerArrowView final : public Component {
public:
    Ref<Image> iconImage;
    Ref<RectTransform> arrowTransform;
    float orbitRadius = 66; // distance of the arrow from the icon
    REFLECT(PointerTrackerArrowView, iconImage, arrowTransform, orbitRadius)

    void Render(const std::string& icon, Vector2 place, float degrees);
};

class PointerTrackerView final : public Component {
public:
    struct PointerTrackerVisualConfig {
        PointerTargetType Type = PointerTargetType::Default;
        std::string IconSprite;
        REFLECT(PointerTrackerVisualConfig, Type, IconSprite)
    };
    Ref<PointerTrackerArrowView> templateArrow;
    std::vector<PointerTrackerVisualConfig> visualConfigs;
    float edgePadding = 70;
    REFLECT(PointerTrackerView, templateArrow, visualConfigs, edgePadding)

    void Awake() override { templateArrow->Owner().SetActive(false); }
    void RenderTargets(const std::vector<PointerTrackerRenderData>& targets, const Camera& camera);

private:
    std::vector<Ref<PointerTrackerArrowView>> arrows;
};

void RegisterPointerTracker(SystemList& systems);

} // namespace Game
