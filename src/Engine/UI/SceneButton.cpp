/*
 * A click on the owner's button starts loading the scene in `To`.
 */
#include "Engine/UI/SceneButton.h"

#include "Engine/Scene/SceneManager.h"
#include "Engine/UI/Button.h"

namespace Engine {

void SceneButton::Awake() {
    Owner().Require<Button>().OnClick.Add([this] { SceneManager::Load(To).Forget(); });
}

} // namespace Engine
