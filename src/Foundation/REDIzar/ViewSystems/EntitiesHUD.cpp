/*
 * HUD objects are moved under one persistent object and follow their holder through the batched
 * position sync, while billboards turn with the main camera in LateUpdate.
 */
#include "Foundation/REDIzar/ViewSystems/EntitiesHUD.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Camera.h"

namespace Foundation {

EntitiesHUDManager& EntitiesHUDManager::Instance() {
    static Ref<EntitiesHUDManager> instance;
    if (!instance) {
        Object& object = Object::Create("EntitiesHUD");
        object.KeepThroughLoads();
        instance = object.Add<EntitiesHUDManager>();
    }
    return *instance;
}

void EntitiesHUDManager::RegisterEntityHUD(Object& holder, Object& hud) {
    const Vector3 scale = hud.Scale(); // keep the size, but not the rotation
    hud.SetParent(&Owner());
    hud.SetLocalScale(scale);
    hud.SetPosition(holder.Position());
    // The HUD object is both the key and the target, so DestroyEntityHUD can remove the entry
    // without knowing the holder.
    followers.AddOrUpdatePositionSync(&hud, &holder, &hud);
}

void EntitiesHUDManager::DestroyEntityHUD(Object* hud) {
    if (!hud || !hud->IsAlive()) return Log::Warning("Trying to destroy an EntityHUD that is already null.");
    followers.Remove(hud);
    hud->Destroy();
}

void BillBoard::LateUpdate() {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    // The initial rotation is applied within the camera's space; without a main camera the object
    // keeps its last rotation.
    Quaternion rotation = camera->Owner().Rotation() * originalRotation;
    if (Owner().Rotation() != rotation) Owner().SetRotation(rotation);
}

} // namespace Foundation
