#include "Foundation/REDIzar/ViewSystems/EntitiesHUD.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Camera.h"

namespace Foundation {

namespace {
Ref<EntitiesHUDManager> instance;
}

EntitiesHUDManager* EntitiesHUDManager::Instance() { return instance; }

void EntitiesHUDManager::Awake() {
    if (instance && instance.Get() != this) return Owner().Destroy();
    instance = this;
}

void EntitiesHUDManager::RegisterEntityHUD(Object& holder, Object& hud) {
    hud.SetParent(&Owner(), Keep::World);
    hud.SetPosition(holder.Position());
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
    Quaternion rotation = camera->Owner().Rotation() * originalRotation;
    if (Owner().Rotation() != rotation) Owner().SetRotation(rotation);
}

} // namespace Foundation
