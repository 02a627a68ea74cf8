#pragma once
// Changes the screen around the player: an object is shown, hidden, lifted above the dark, or cannot be pressed, and
// effects make it stand out.
//
//     {"$type": "ObjectStateContainer", "ListObjectStates": [
//         {"GameObjectPath": "btnRotate", "State": 64, "IsResetOnComplete": true, "Effects": […]}]}

#include "Engine/Animation/Tween.h"
#include "Foundation/TutorialSystem/FtueEffects.h"
#include "Foundation/TutorialSystem/UIUtilities.h"

namespace Foundation {

namespace ObjectStateType { // may be added up
enum : int {
    Normal = 1, // in sight
    Activate = 2,
    Deactivate = 4,
    Force = 8,          // above a dark that covers everything else
    Block = 16,         // its buttons cannot be pressed
    ForceSoftMask = 32, // the rest is dark, with a soft edge
    None = 64           // as it is
};
} // namespace ObjectStateType

struct ObjectStateInfo {
    std::string GameObjectPath;
    int State = ObjectStateType::Normal;
    bool IsResetOnComplete = false; // when the step ends; else it stays so
    float DelayApplyTime = 0;       // seconds before the effects
    FtueEffects Effects;
    REFLECT(ObjectStateInfo, GameObjectPath, State, IsResetOnComplete, DelayApplyTime, Effects)
};
struct ObjectStateContainer {
    std::vector<ObjectStateInfo> ListObjectStates;
    REFLECT(ObjectStateContainer, ListObjectStates)
};

// On a hand that hangs on a button and taps it. Nobody sees it while the button cannot be pressed.
class TapHandController final : public Component {
public:
    REFLECT(TapHandController)
    void Update() override;
};

// Something from the pool, such as a hand, on the object that is meant.
struct UIObjectSpawnerInfo : IFtueEffect {
    std::string ObjectAddressablePath;
    bool IsFistSiblingInTransform = false; // behind the object's own children
    AnchorPreset Anchor = AnchorPreset::MiddleCenter;
    Vector2 Offset;
    Vector3 Rotation; // degrees
    Vector2 ScaleFactor{1, 1};
    FtueEffects Effects; // on what is put there
    REFLECT(UIObjectSpawnerInfo, ObjectAddressablePath, IsFistSiblingInTransform, Anchor, Offset, Rotation, ScaleFactor,
            Effects)

    Task<> Initialize(Object& target) override;
    void Cleanup() override;

    Object* Spawn(Object& target) const; // none, with a line in the log, when there is no such template
    Ref<Object> LoadedObject;
};

// Something that was taken out of its place, and knows the way back. A group that arranged it keeps the gap.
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

// Keeps its rectangle over another one, wherever that is.
class RectTransformFitter final : public Component {
public:
    Ref<RectTransform> target;
    REFLECT(RectTransformFitter, target)
    void LateUpdate() override;
};

// Everything is dark but one thing. The dark closes in on it, and nobody can press anything until it has.
class TutorialSoftMask final : public Component {
public:
    Ref<RectTransform> rectTransformFitter;
    Ref<Object> blockInputCanvas;
    bool useAnimation = true; // else it follows the thing, and nothing can be pressed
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
