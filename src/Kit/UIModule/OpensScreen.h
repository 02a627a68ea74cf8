#pragma once
// On a button: it opens a screen, as that is when nothing else is said. So a template alone brings a new entry:
//
//     BtnShop < RoundButton  OpensScreen Screen=ShopScreenPresenter  FeatureItemMono FeatureId=shop
//         news < NotificationBagItemView  NotificationBagItemView Id=Shop

#include "Engine/Scene/Component.h"

namespace Kit {

class ScreenManager;

class OpensScreen final : public Component {
public:
    std::string Screen; // the name of its presenter
    REFLECT(OpensScreen, Screen)

    void Awake() override;
};

bool OpenScreenByName(ScreenManager& screens, std::string_view name); // false when there is none of that name

} // namespace Kit
