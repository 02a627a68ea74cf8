#pragma once
// Button that loads another scene:  btnBack  Button  Dressed Label=Back  SceneButton To=Gallery

#include "Engine/Base/Reflect.h"
#include "Engine/Scene/Component.h"

namespace Engine {

class SceneButton final : public Component {
public:
    std::string To;
    REFLECT(SceneButton, To)

    void Awake() override;
};

} // namespace Engine
