#pragma once
// The top of a tree of the interface. It fits the screen, whatever its size: inside, a portrait screen is about 1080
// units wide or 1920 high, a landscape one the other way round.

#include "Engine/UI/Control.h"

namespace Engine {

// Over the screen, or on a plane before a camera: then its objects have places in the world, and overlays cover it.
// In the world it is a board of its own size that stands, turns and scales with its object: a health bar, a number.
// It is seen by the main camera and lies behind all others.
enum class ECanvasMode : uint8_t { Overlay, Camera, World };
REFLECT_ENUM(ECanvasMode, Overlay, Camera, World)

class Canvas final : public Control {
public:
    ECanvasMode Mode = ECanvasMode::Overlay;
    int SortingOrder = 0; // higher ones cover lower ones
    // A canvas inside another one: has it a sorting order of its own, or is it drawn with its parents?
    bool OverrideSorting = false;
    Vector2 Reference{1080, 1920};
    float Match = -1;         // 0 fits the reference width, 1 the height; -1 chooses by the screen's proportions
    float PlaneDistance = 10; // from the camera
    Ref<Object> Camera;       // the object that has it
    REFLECT(Canvas, Mode, SortingOrder, OverrideSorting, Reference, Match, PlaneDistance, Camera)

    bool IsRoot() const;
    float ScaleFactor() const; // pixels for each unit
    void Fit();                // to the screen as it is now; done before each layout, too; not those in the world
    Placement ToScreen() const;

    void OnAdded() override;
    void OnEnable() override { Fit(); }
    ~Canvas() override;

    // All that are drawn on their own, from back to front.
    static std::span<Canvas* const> InDrawingOrder();
    // 0 or 1: narrow screens fit the width, wide ones the height.
    static float MatchFor(Vector2 screen);

    static Placement LocalPlacement(const Object& object, Vector2 position);
    static Rect Surround(const Placement& place, const Rect& area); // the upright pixels around a turned area
};

} // namespace Engine
