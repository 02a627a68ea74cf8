#pragma once
// Canvas: root of an interface tree. It scales to any screen: inside, a portrait screen is about 1080 units wide or
// 1920 high, a landscape one the other way round.

#include "Engine/UI/Control.h"

namespace Engine {

// Overlay: fills the screen. Camera: fills a plane in front of a camera, so its objects have positions in the world;
// overlays cover it. World: a board of its own size that moves, turns and scales with its object, such as a health bar.
// It is seen by the main camera and drawn behind all others.
enum class ECanvasMode : uint8_t { Overlay, Camera, World };
REFLECT_ENUM(ECanvasMode, Overlay, Camera, World)

class Canvas final : public Control {
public:
    ECanvasMode Mode = ECanvasMode::Overlay;
    int SortingOrder = 0; // canvases with a higher order cover those with a lower one
    // For nested canvases: true if SortingOrder applies, false if it is drawn with its parent.
    bool OverrideSorting = false;
    Vector2 Reference{1080, 1920};
    float Match = -1;         // scales by width (0) or height (1) of the screen; -1: depends on its proportions
    float PlaneDistance = 10; // from the camera
    Ref<Object> Camera;       // the object with the camera component
    REFLECT(Canvas, Mode, SortingOrder, OverrideSorting, Reference, Match, PlaneDistance, Camera)

    bool IsRoot() const;
    float ScaleFactor() const; // pixels per unit
    void Fit();                // adapts to the current screen size; also done before each layout. Not for World
    Placement ToScreen() const;

    void OnAdded() override;
    void OnEnable() override { Fit(); }
    ~Canvas() override;

    // All canvases with an order of their own, from back to front, without idle boards in the world.
    static std::span<Canvas* const> InDrawingOrder();
    // 0 (width) for narrow screens, 1 (height) for wide ones.
    static float MatchFor(Vector2 screen);

    static Placement LocalPlacement(const Object& object, Vector2 position);
    static Rect Surround(const Placement& place, const Rect& area); // bounding box of a rotated area, in pixels
};

} // namespace Engine
