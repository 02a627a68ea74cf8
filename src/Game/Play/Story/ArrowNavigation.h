#pragma once
// Off-screen indicator of the main screen: an arrow at its edge that points to an object outside it.
//
//     arrow->InitTarget("Gates/sign");

#include "Engine/Base/Subscription.h"
#include "Engine/UI/RectTransform.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class ArrowNavigation final : public Component {
public:
    Ref<RectTransform> arrow, arrowIcon; // the whole indicator, and the part that points
    REFLECT(ArrowNavigation, arrow, arrowIcon)

    void InitTarget(std::string_view targetPath); // keeps the previous target if the path leads to no object

    void OnConstructed(ScreenManager& screens);
    void Update() override;
    void OnDisable() override { target = nullptr; }

private:
    Ref<Object> target;
    Subscription screenChanged;
};

} // namespace Game
