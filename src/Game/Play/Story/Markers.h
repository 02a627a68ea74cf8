#pragma once
// What steps put beside the things that they speak of: an arrow over a button, the arrow at the hero's feet, a picture in
// the world.

#include "Foundation/EntityCore/ViewEvents.h"
#include "Foundation/TutorialSystem/UIUtilities.h"

namespace Game {

// On an object that stands for somebody in the world, so that steps can name him by the object's path.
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
    bool IsUIObj = false;                             // it hangs on the screen; else it stands in the world
    AnchorPreset Anchor = AnchorPreset::MiddleCenter; // on the screen
    Vector3 Position;                                 // from there, or in the world
    std::string TargetGameObjectPath;                 // what it points at while that is out of sight
    REFLECT(SpawnArrowComponent, AddressablePath, IsUIObj, Anchor, Position, TargetGameObjectPath)
};

enum class TrackingTargetType { GameObject, Poi };
REFLECT_ENUM(TrackingTargetType, GameObject, Poi)

struct ActivateTrackingIndicatorTargetTag {
    TrackingTargetType TargetType = TrackingTargetType::Poi;
    std::string Target;        // a point of the map, or the path of an object
    float DistanceDisable = 3; // metres: nearer than this the hero needs no arrow
    bool IsCleanupOnComplete = false;
    REFLECT(ActivateTrackingIndicatorTargetTag, TargetType, Target, DistanceDisable, IsCleanupOnComplete)
};
// When the step is completed, the hero no longer follows what an earlier one has named.
struct CleanupTrackingIndicatorTargetTag {
    std::string Target;
    REFLECT(CleanupTrackingIndicatorTargetTag, Target)
};

struct SpawnGameObjectTag {
    std::string ObjectAddress, Parent; // the second is the path of an object
    Vector3 LocalPosition;
    REFLECT(SpawnGameObjectTag, ObjectAddress, Parent, LocalPosition)
};

} // namespace Game
