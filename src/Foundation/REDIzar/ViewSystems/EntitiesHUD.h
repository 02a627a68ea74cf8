#pragma once
// What hangs over the units of a battle: health bars and other small boards. They do not live inside the figures, which
// turn, shrink and go to the pool, but under one manager of the scene, and follow a holder on their unit.

#include "Foundation/REDIzar/ViewSystems/TransformSync.h"

namespace Foundation {

class HUDTransformSyncManager final : public TransformPositionSyncBatchManagerBase {
public:
    using TransformPositionSyncBatchManagerBase::AddOrUpdatePositionSync, TransformPositionSyncBatchManagerBase::Remove;
};

// One for each scene; a second one destroys itself.
class EntitiesHUDManager : public Component {
public:
    static EntitiesHUDManager* Instance();

    void RegisterEntityHUD(Object& holder, Object& hud); // it moves here and follows the holder
    void DestroyEntityHUD(Object* hud);
    void SetHUDActive(Object& hud, bool active) { hud.SetActive(active); }

    void Awake() override;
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
