#pragma once
// The eye through which a scene is seen: what lies where on the screen, and what lies under a finger. It draws nothing.
//
// A viewport point is a share of the picture from its lower left corner; a screen point is in pixels from the upper
// left one. Both have the depth as their z, which is negative behind the camera.

#include "Engine/Scene/Object.h"

namespace Engine {

struct Ray {
    Vector3 Origin, Direction; // of length 1

    Vector3 At(float distance) const { return Origin + Direction * distance; }
    std::optional<Vector3> AtHeight(float y) const; // none when it never gets there
};

class Camera : public Component {
public:
    bool Orthographic = true;
    float OrthographicSize = 5; // half of the height that is seen
    float FieldOfView = 60;     // of the height, in degrees
    float Near = 0.3f, Far = 1000;
    int Order = 0;        // later ones are drawn over earlier ones
    bool Overlay = false; // draws over its base camera and keeps its picture
    Color Background{0.1f, 0.12f, 0.16f, 1};
    std::vector<Ref<Camera>> Stack; // the overlays of a base camera
    REFLECT(Camera, Orthographic, OrthographicSize, FieldOfView, Near, Far, Order, Overlay, Background, Stack)

    Vector3 WorldToViewport(Vector3 point) const;
    Vector3 ViewportToWorld(Vector3 point) const;
    Vector3 WorldToScreen(Vector3 point) const;
    Vector3 ScreenToWorld(Vector3 point) const;
    Ray ScreenToRay(Vector2 pixels) const;

    // From the middle of the picture to its side and to its top, at that depth.
    Vector2 HalfView(float depth) const;

    static Camera* Main();                    // the first active one that is no overlay; none in an empty scene
    static const std::vector<Camera*>& All(); // active ones, in the order in which they draw
    static void SetScreen(Vector2 pixels);
    // A screen narrower than this one shows as much from side to side, and so many times as much from top to bottom.
    static constexpr float LeastAspect = 9 / 16.f;
    static float VerticalScale();
    static Vector2 Screen();

    void OnEnable() override;
    void OnDisable() override;
};

} // namespace Engine
