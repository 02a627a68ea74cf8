#pragma once
// Toasts: short messages that rise over the current screen and disappear by themselves.
//
//     toasts.ShowText("toast_mes_insufficient_asset", resourceName);     // toasts: a ToastMessageService&

#include "Engine/Base/Ordered.h"
#include "Engine/Inject/Container.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Kit {
class ObjectPoolManager;
class ScreenManager;
} // namespace Kit

namespace Game {

enum class ToastType { Dialogue, Text, Button };

// Root component of each toast template.
class TextOnlyToastView final : public Component {
public:
    static constexpr auto DefaultLocation = "Default";

    Ref<TextLocalizer> text;
    Ref<RectTransform> ItemRectTransform; // the part that moves
    Ref<Button> button;                   // of ToastType::Button
    float tweenTime = 2;
    // Start height by screen id, or by name of an overlay object that toasts must not cover: a tutorial's dialogue.
    OrderedMap<std::string, float> locationToOffsetY{{DefaultLocation, 200.0f}};
    REFLECT(TextOnlyToastView, text, ItemRectTransform, button, tweenTime, locationToOffsetY)

    // `outwards` moves the start position away from the middle.
    void DoAnimation(std::string_view key, std::string_view location, float outwards, TextArguments arguments);
    void Refresh();
};

class ToastMessageService {
public:
    ToastMessageService(ScreenManager& screens, ObjectPoolManager& pools) : screens(screens), pools(pools) {}

    template<class... Args> void ShowText(std::string_view message, const Args&... args) {
        Show(message, ToastType::Text, {TextArgument(args)...});
    }
    // Text toasts overlap; each of the other types replaces its previous toast.
    void Show(std::string_view message, ToastType type, TextArguments arguments = {});
    // The toast disappears when its button is tapped.
    void ShowWithButton(std::string_view message, TextArguments arguments, std::function<void()> onTap);

private:
    void Show(std::string_view message, ToastType type, TextArguments arguments, std::function<void()> onTap);
    TextOnlyToastView& GetToastInstance(ToastType type);

    ScreenManager& screens;
    ObjectPoolManager& pools;
};

void InstallToasts(Container& project);

} // namespace Game
