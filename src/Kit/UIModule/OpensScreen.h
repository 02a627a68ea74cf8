#pragma once
// Button component that opens a screen by name, without a model:
//
//     BtnShop < RoundButton  OpensScreen Screen=ShopScreenPresenter  FeatureItemMono FeatureId=shop
//         news < NotificationBagItemView  NotificationBagItemView Id=Shop

#include "Engine/Scene/Component.h"

namespace Kit {

class ScreenManager;

class OpensScreen final : public Component {
public:
    std::string Screen; // class name of the presenter
    REFLECT(OpensScreen, Screen)

    void OnConstructed(ScreenManager& screens);
};

bool OpenScreenByName(ScreenManager& screens, std::string_view name); // false when there is no such screen

} // namespace Kit
