#pragma once
// What hangs over the units of a battle: health bars and other small boards. They do not live inside the figures, which
// turn, shrink and fall, but under one object of their own, and follow a holder on their unit.

#include "Foundation/REDIzar/ViewSystems/TransformSync.h"

namespace Foundation {

class HUDTransformSyncManager final : public TransformPositionSyncBatchManagerBase {
public:
    using TransformPositionSyncBatchManagerBase::AddOrUpdatePositionSync, TransformPositionSyncBatchManagerBase::Remove;
};

// There is always one. It outlives scenes, as the pooled figures do whose boards it keeps.
class EntitiesHUDManager : public Component {
public:
    static EntitiesHUDManager& Instance();

    void RegisterEntityHUD(Object& holder, Object& hud); // it moves here and follows the holder
    void DestroyEntityHUD(Object* hud);

    void LateUpdate() override { followers.LateTick(); }
    REFLECT(EntitiesHUDManager)

private:
    HUDTransformSyncManager followers;
};

// Always looks at the main camera, turned as it was at the start.
class BillBoard : public Component {
public:
    void Start() override { originalRotation = Owner().LocalRotation(); }
    void LateUpdate() override;
    REFLECT(BillBoard)

private:
    Quaternion originalRotation;
};

} // namespace Foundation
