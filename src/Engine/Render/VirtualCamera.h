#pragma once
// Virtual cameras: the one with the highest `Priority` drives the real camera, with blending.
// The CameraBrain beside the real Camera does this.
//
//     virtualCamera.Follow = hero;
//     virtualCamera.Priority = 1;             // the brain blends to it
//     virtualCamera.ForcePlace(position, rotation);     // without damping
//     virtualCamera.Noise.Amplitude = 0.3f;   // shakes until it is 0 again

#include "Engine/Scene/Camera.h"

namespace Engine {

// The weighted middle of several objects, to be followed by a virtual camera. Its own object moves there.
class TargetGroup final : public Component {
public:
    struct Member {
        Ref<Object> Target;
        float Weight = 1, Radius = 0;
        REFLECT(Member, Target, Weight, Radius)
    };
    std::vector<Member> Members;
    REFLECT(TargetGroup, Members)

    void Add(Object& target, float weight = 1, float radius = 0);
    void Remove(const Object& target);
    // The members' largest distance from a point, horizontally and vertically as seen with that rotation.
    Vector2 Reach(Vector3 from, Quaternion rotation) const;
    Vector3 Middle() const; // the object's own place when there are no members
    float Radius() const;   // of the sphere around the middle that contains all members
    void LateUpdate() override { Owner().SetPosition(Middle()); }
};

class VirtualCamera final : public Component {
public:
    struct LensSettings {
        bool Orthographic = true;
        float OrthographicSize = 5, FieldOfView = 60; // as in Camera
        REFLECT(LensSettings, Orthographic, OrthographicSize, FieldOfView)
    };
    struct NoiseSettings {
        float Amplitude = 0, Frequency = 1; // metres; multiplier of a fast tremble
        REFLECT(NoiseSettings, Amplitude, Frequency)
    };
    int Priority = 0;           // the highest is live; among equals the one that reached its priority last
    Engine::Ref<Object> Follow; // empty: the camera stays where it is
    float Distance = 20;        // metres from the target, against the viewing direction
    Vector3 Offset;             // from the target's place to the point that is followed
    Vector2 ScreenOffset;       // where that point appears: share of the screen from its middle, right and up
    float Damping = 0.3f;       // seconds until most of the distance is covered; 0: none
    LensSettings Lens;
    NoiseSettings Noise;
    // Keeps all members of a TargetGroup visible: zooms out, or moves back, when they need more than Lens shows.
    bool FitsGroup = false;
    float GroupShare = 0.8f; // share of the screen that the members may fill
    float MostSize = 30;     // largest half height of the view, in metres
    REFLECT(VirtualCamera, Priority, Follow, Distance, Offset, ScreenOffset, Damping, Lens, Noise, FitsGroup,
            GroupShare, MostSize)

    // Moves there at once, without damping.
    void ForcePlace(Vector3 position, Quaternion rotation);

    void OnEnable() override;
    void OnDisable() override;
    static VirtualCamera* Highest();
    static Vector3 FollowedPlace(); // of the highest camera's target, the hero; far away without one

private:
    friend class CameraBrain;
    void Move(float delta);    // follows the target; INFINITY jumps to it
    float HalfHeight() const { // half the height of the view at the target, by the lens alone
        return Lens.Orthographic ? Lens.OrthographicSize : Distance * std::tan(Lens.FieldOfView / 2 * DegToRad);
    }
    float HalfHeightForGroup() const;
    float size = 0; // current half height of the view
    int lastPriority = 0, since = 0;
};

class CameraBrain final : public Component {
public:
    float BlendTime = 0.5f; // seconds from one camera to the next
    bool ByHand = false;    // UpdateView is called by other code, once a frame
    bool Unscaled = false;
    REFLECT(CameraBrain, BlendTime, ByHand, Unscaled)

    VirtualCamera* Live() const { return live; }
    bool IsBlending() const { return blend < 1; }
    void UpdateView(float delta);
    void UpdateView(); // with the frame's duration

    void LateUpdate() override {
        if (!ByHand) UpdateView();
    }

private:
    struct View {
        Vector3 Position;
        Quaternion Rotation;
        float OrthographicSize = 5, FieldOfView = 60;
    };
    Ref<VirtualCamera> live;
    View from;
    float blend = 1, time = 0;
};

} // namespace Engine
