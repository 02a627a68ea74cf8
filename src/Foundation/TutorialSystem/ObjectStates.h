#pragma once
// Tutorial step that changes UI objects: show, hide, raise above a dark overlay, disable, add effects.
//
//     {"$type": "ObjectStateContainer", "ListObjectStates": [
//         {"GameObjectPath": "btnRotate", "State": 64, "IsResetOnComplete": true, "Effects": […]}]}

#include "Engine/Animation/Tween.h"
#include "Foundation/TutorialSystem/FtueEffects.h"
#include "Foundation/TutorialSystem/UIUtilities.h"

namespace Foundation {

namespace ObjectStateType { // bit flags
enum : int {
    Normal = 1, // visible
    Activate = 2,
    Deactivate = 4,
    Force = 8,          // raised above a dark overlay
    Block = 16,         // its buttons are disabled
    ForceSoftMask = 32, // spotlight mask with a soft edge
    None = 64           // as it is
};
} // namespace ObjectStateType

struct ObjectStateInfo {
    std::string GameObjectPath;
    int State = ObjectStateType::Normal;
    bool IsResetOnComplete = false; // true: undone when the step ends
    float DelayApplyTime = 0;       // delay of the effects in seconds
    FtueEffects Effects;
    REFLECT(ObjectStateInfo, GameObjectPath, State, IsResetOnComplete, DelayApplyTime, Effects)
};
struct ObjectStateContainer {
    std::vector<ObjectStateInfo> ListObjectStates;
    REFLECT(ObjectStateContainer, ListObjectStates)
};

// Hand that taps the button it hangs on. Hidden while the button is disabled or covered.
class TapHandController final : public Component {
public:
    REFLECT(TapHandController)
    void LateUpdate() override; // before the backdrop of a new popup takes its picture
};

// Spawns a pooled object, such as a hand, on the target object.
struct UIObjectSpawnerInfo : IFtueEffect {
    std::string ObjectAddressablePath;
    bool IsFistSiblingInTransform = false; // drawn behind the target's children
    AnchorPreset Anchor = AnchorPreset::MiddleCenter;
    Vector2 Offset;
    Vector3 Rotation; // degrees
    Vector2 ScaleFactor{1, 1};
    FtueEffects Effects; // on the spawned object
    REFLECT(UIObjectSpawnerInfo, ObjectAddressablePath, IsFistSiblingInTransform, Anchor, Offset, Rotation, ScaleFactor,
            Effects)

    Task<> Initialize(Object& target) override;
    void Cleanup() override;

    Object* Spawn(Object& target) const; // returns null and logs an error when the template doesn't exist
    Ref<Object> LoadedObject;
};

// Moves an object to another parent and restores its old place. A layout group keeps the gap.
class GameObjectWrapper {
public:
    explicit GameObjectWrapper(Object& object);
    ~GameObjectWrapper() { SetOriginParent(); }
    GameObjectWrapper(const GameObjectWrapper&) = delete;

    void SetNewParent(Object& parent);
    void SetOriginParent();

private:
    Ref<Object> value, originParent, substitute;
    int originSiblingIndex;
    Vector3 originLocalPos, originLocalScale;
    Quaternion originLocalRot;
};

// Keeps this rectangle over another one, anywhere in the scene.
class RectTransformFitter final : public Component {
public:
    Ref<RectTransform> target;
    REFLECT(RectTransformFitter, target)
    void LateUpdate() override;
};

// Spotlight mask: darkens everything but one object, and blocks input until it has closed in.
class TutorialSoftMask final : public Component {
public:
    Ref<RectTransform> rectTransformFitter;
    Ref<Object> blockInputCanvas;
    bool useAnimation = true; // false: the mask follows the object, and input stays blocked
    float fromScale = 5, animationDuration = 0.3f;
    Ease animationEase = Ease::OutFlash;
    REFLECT(TutorialSoftMask, rectTransformFitter, blockInputCanvas, useAnimation, fromScale, animationDuration,
            animationEase)

    void ForceObject(Object& target);
    void Cleanup();
    void OnDisable() override { Cleanup(); }
    void LateUpdate() override;

private:
    void CloseIn();

    int framesToFit = 0;
    Tween fitTween;
};

} // namespace Foundation
