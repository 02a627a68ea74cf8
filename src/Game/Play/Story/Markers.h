#pragma once
// Markers of tutorial steps: arrow at a button, arrow at the hero's feet, object in the world.

#include "Foundation/EntityCore/ViewEvents.h"
#include "Foundation/TutorialSystem/UIUtilities.h"

namespace Game {

// On an object that represents an entity, so that steps can name the entity by the object's path.
struct ITrackingTag {
    virtual ~ITrackingTag() = default;
    virtual Entity GetEntity() const = 0;
};
class TrackingMono final : public Component, public IEntityViewMono, public ITrackingTag {
public:
    REFLECT(TrackingMono)
    void BindEntity(World&, Entity who) override { entity = who; }
    Entity GetEntity() const override { return entity; }

private:
    Entity entity;
};

struct SpawnArrowComponent {
    std::string AddressablePath = "ArrowFTUE";
    bool IsUIObj = false;                             // true: on the screen, else in the world
    AnchorPreset Anchor = AnchorPreset::MiddleCenter; // on the screen
    Vector3 Position;                                 // relative to Anchor, or in the world
    std::string TargetGameObjectPath;                 // the arrow points at this object while it is off-screen
    REFLECT(SpawnArrowComponent, AddressablePath, IsUIObj, Anchor, Position, TargetGameObjectPath)
};

enum class TrackingTargetType { GameObject, Poi };
REFLECT_ENUM(TrackingTargetType, GameObject, Poi)

struct ActivateTrackingIndicatorTargetTag {
    TrackingTargetType TargetType = TrackingTargetType::Poi;
    std::string Target;        // id of a map point, or path of an object
    float DistanceDisable = 3; // metres: hides the arrow when the hero is nearer
    bool IsCleanupOnComplete = false;
    REFLECT(ActivateTrackingIndicatorTargetTag, TargetType, Target, DistanceDisable, IsCleanupOnComplete)
};
// When the step is completed, removes the arrow to a target that an earlier step has set.
struct CleanupTrackingIndicatorTargetTag {
    std::string Target;
    REFLECT(CleanupTrackingIndicatorTargetTag, Target)
};

struct SpawnGameObjectTag {
    std::string ObjectAddress, Parent; // a template; path of the parent object
    Vector3 LocalPosition;
    REFLECT(SpawnGameObjectTag, ObjectAddress, Parent, LocalPosition)
};

} // namespace Game
