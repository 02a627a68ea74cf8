#pragma once
// Short messages that rise over whatever screen is in front and go by themselves. Nobody waits for them.
//
//     toasts.ShowText("toast_mes_not_enough_resource", resourceName);     // toasts: a ToastMessageService&

#include "Engine/Base/Ordered.h"
#include "Engine/Inject/Container.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Kit {
class ObjectPoolManager;
class ScreenManager;
} // namespace Kit

namespace Game {

enum class ToastType { Dialogue, Text };

// Stands at the root of every toast's template.
class TextOnlyToastView final : public Component {
public:
    static constexpr auto DefaultLocation = "Default";

    Ref<TextLocalizer> text;
    Ref<RectTransform> ItemRectTransform; // what moves
    float tweenTime = 2;
    OrderedMap<std::string, float> locationToOffsetY{{DefaultLocation, 200.0f}}; // where it starts, by screen
    REFLECT(TextOnlyToastView, text, ItemRectTransform, tweenTime, locationToOffsetY)

    void DoAnimation(std::string_view key, std::string_view location, TextArguments arguments);
    void Refresh();
};

class ToastMessageService {
public:
    ToastMessageService(ScreenManager& screens, ObjectPoolManager& pools) : screens(screens), pools(pools) {}

    template<class... Args> void ShowText(std::string_view message, const Args&... args) {
        Show(message, ToastType::Text, {TextArgument(args)...});
    }
    // A dialogue toast takes the place of the one before it; the others lie over one another.
    void Show(std::string_view message, ToastType type, TextArguments arguments = {});

private:
    TextOnlyToastView& GetToastInstance(ToastType type);

    ScreenManager& screens;
    ObjectPoolManager& pools;
};

void InstallToasts(Container& project);

} // namespace Game
