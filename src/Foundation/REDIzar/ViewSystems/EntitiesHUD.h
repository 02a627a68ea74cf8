#pragma once
// World-space HUD of units, such as health bars. HUD objects are not children of the figures, which turn, shrink and
// fall, but follow a holder on their unit.

#include "Foundation/REDIzar/ViewSystems/TransformSync.h"

namespace Foundation {

class HUDTransformSyncManager final : public TransformPositionSyncBatchManagerBase {
public:
    using TransformPositionSyncBatchManagerBase::AddOrUpdatePositionSync, TransformPositionSyncBatchManagerBase::Remove;
};

// Singleton. It outlives scenes, like the pooled figures whose HUD objects it holds.
class EntitiesHUDManager : public Component {
public:
    static EntitiesHUDManager& Instance();

    void RegisterEntityHUD(Object& holder, Object& hud); // `hud` becomes a child of this object and follows `holder`
    void DestroyEntityHUD(Object* hud);

    void LateUpdate() override { followers.LateTick(); }
    REFLECT(EntitiesHUDManager)

private:
    HUDTransformSyncManager followers;
};

// Billboard: keeps its initial rotation relative to the main camera.
class BillBoard : public Component {
public:
    void Start() override { originalRotation = Owner().LocalRotation(); }
    void LateUpdate() override;
    REFLECT(BillBoard)

private:
    Quaternion originalRotation;
};

} // namespace Foundation
