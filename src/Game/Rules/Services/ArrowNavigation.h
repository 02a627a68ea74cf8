#pragma once
// On the main screen, an arrow at its edge to something that is out of sight.
//
//     arrow->InitTarget("Gates/sign");

#include "Engine/Base/Subscription.h"
#include "Engine/UI/RectTransform.h"

namespace Game {

class ArrowNavigation final : public Component {
public:
    Ref<RectTransform> arrow, arrowIcon; // all of it, and what points there
    REFLECT(ArrowNavigation, arrow, arrowIcon)

    void InitTarget(std::string_view targetPath); // without such an object the last one stays

    void Awake() override;
    void Update() override;
    void OnDisable() override { target = nullptr; }

private:
    Ref<Object> target;
    Subscription screenChanged;
};

} // namespace Game
