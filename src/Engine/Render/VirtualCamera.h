#pragma once
// How the game directs its camera: every view that it may want has a virtual camera, and the one that matters most is
// shown. The brain on the real camera goes there, gently.
//
//     virtualCamera.Follow = hero;
//     virtualCamera.Priority = 1;             // the brain blends to it
//     virtualCamera.ForcePlace(position, rotation);     // without damping
//     virtualCamera.Noise.Amplitude = 0.3f;   // shakes until it is 0 again

#include "Engine/Scene/Camera.h"

namespace Engine {

// Looks at several things at once: its object moves to their middle.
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
    // How far its members reach from a point, to the sides and up or down, as seen with that rotation.
    Vector2 Reach(Vector3 from, Quaternion rotation) const;
    Vector3 Middle() const; // by weight; without members the object's own place
    float Radius() const;   // around the middle, with all members inside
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
        float Amplitude = 0, Frequency = 1; // metres; times a quick tremble
        REFLECT(NoiseSettings, Amplitude, Frequency)
    };
    int Priority = 0;           // the highest is shown; among equals the one that got there last
    Engine::Ref<Object> Follow; // none: it stays where somebody put it
    float Distance = 20;        // from what it follows, against its own direction
    Vector3 Offset;             // of the point that it follows, from the followed object's place
    Vector2 ScreenOffset;       // where that point is seen: in shares of the screen from its middle, right and up
    float Damping = 0.3f;       // seconds until most of the way is made; 0 sticks to the target
    LensSettings Lens;
    NoiseSettings Noise;
    // It follows a target group and keeps all of it in the picture: it looks at more than Lens says, or from farther
    // away, as soon as the members need that.
    bool FitsGroup = false;
    float GroupShare = 0.8f; // of the picture, that they may fill
    float MostSize = 30;     // no more than this half of the height is ever seen
    REFLECT(VirtualCamera, Priority, Follow, Distance, Offset, ScreenOffset, Damping, Lens, Noise, FitsGroup,
            GroupShare, MostSize)

    // At once, without damping.
    void ForcePlace(Vector3 position, Quaternion rotation);

    void OnEnable() override;
    void OnDisable() override;
    static VirtualCamera* Highest();

private:
    friend class CameraBrain;
    void Move(float delta);    // after what it follows; endless time is a jump
    float HalfHeight() const { // that is seen where its target is, by the lens alone
        return Lens.Orthographic ? Lens.OrthographicSize : Distance * std::tan(Lens.FieldOfView / 2 * DegToRad);
    }
    float HalfHeightForGroup() const;
    float size = 0; // half of the height that is seen now
    int lastPriority = 0, since = 0;
};

class CameraBrain final : public Component {
public:
    float BlendTime = 0.5f; // seconds from one camera to the next
    bool ByHand = false;    // somebody else calls UpdateView, once a frame
    bool Unscaled = false;
    REFLECT(CameraBrain, BlendTime, ByHand, Unscaled)

    VirtualCamera* Live() const { return live; }
    bool IsBlending() const { return blend < 1; }
    void UpdateView(float delta);
    void UpdateView(); // by the frame that is running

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
