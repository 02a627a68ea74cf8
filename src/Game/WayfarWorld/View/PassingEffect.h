#pragma once
// Something that is only there for a moment: sparks, a glow, a red edge of the screen.

#include "Engine/Animation/Tween.h"
#include "Engine/Scene/Template.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Game {

// Standing at that place, below the parent or on its own. One that cannot be read is left out.
inline void ShowPassingEffect(std::string_view address, float seconds, Object* parent = nullptr, Vector3 place = {}) {
    if (!Assets::Load<Template>(address).Succeeded()) return;
    Object& effect = ObjectPoolManager::Instance().Spawn(address, parent, place);
    Tween::Timer(seconds).OnComplete([effect = Ref<Object>(effect)] {
        if (effect) Recycle(*effect);
    });
}

} // namespace Game
