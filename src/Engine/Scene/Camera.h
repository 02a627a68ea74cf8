#pragma once
// Camera: converts between positions in the scene and on the screen. It draws nothing itself.
//
// Viewport points are shares of the picture, from its lower left corner; screen points are pixels from the upper left
// corner. Both have the depth as z, which is negative behind the camera.

#include "Engine/Scene/Object.h"

namespace Engine {

struct Ray {
    Vector3 Origin, Direction; // Direction is a unit vector

    Vector3 At(float distance) const { return Origin + Direction * distance; }
    std::optional<Vector3> AtHeight(float y) const; // none if the ray doesn't reach that height
};

class Camera : public Component {
public:
    bool Orthographic = true;
    float OrthographicSize = 5; // half of the visible height
    float FieldOfView = 60;     // vertical, in degrees
    float Near = 0.3f, Far = 1000;
    int Order = 0;        // cameras with a higher order draw later
    bool Overlay = false; // draws over its base camera without clearing
    Color Background{0.1f, 0.12f, 0.16f, 1};
    std::vector<Ref<Camera>> Stack; // overlays of a base camera
    REFLECT(Camera, Orthographic, OrthographicSize, FieldOfView, Near, Far, Order, Overlay, Background, Stack)

    Vector3 WorldToViewport(Vector3 point) const;
    Vector3 ViewportToWorld(Vector3 point) const;
    Vector3 WorldToScreen(Vector3 point) const;
    Vector3 ScreenToWorld(Vector3 point) const;
    Ray ScreenToRay(Vector2 pixels) const;

    // Distances from the centre of the view to its side and top edge, at that depth.
    Vector2 HalfView(float depth) const;

    static Camera* Main();                    // the first active camera that is no overlay; null in an empty scene
    static const std::vector<Camera*>& All(); // active ones, in drawing order
    static void SetScreen(Vector2 pixels);
    // On narrower screens the visible width stays the same, and the height grows.
    static constexpr float LeastAspect = 9 / 16.f;
    static float VerticalScale();
    static Vector2 Screen();

    void OnEnable() override;
    void OnDisable() override;
};

} // namespace Engine
