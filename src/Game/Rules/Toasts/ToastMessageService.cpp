/*
 * Shows short messages that rise over the current screen and go back to an object pool when their
 * animation ends. Show gets a toast from GetToastInstance, connects its button, picks the start
 * height from the active screen or an overlay object, and hands over to DoAnimation. A toast goes
 * back to the pool either when its tween completes or when its button is tapped, so each path must
 * rule out the other. The two small listeners at the end turn signals into text toasts.
 */
#include "Game/Rules/Toasts/ToastMessageService.h"

#include "Engine/Animation/Tween.h"
#include "Engine/Base/Log.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/Signals.h"
#include "Kit/DataManager/ApplicationService.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Game {

namespace {
// GetToastInstance uses the enum's number as the index, so ToastType::Text, number 1, gives
// "TextOnlyToastView". A new type needs an entry at the same position, or the lookup reads past
// the end.
constexpr std::string_view addresses[] = {"DialogueToastView", "TextOnlyToastView", "ButtonToastView"}; // by ToastType
constexpr float rise = 100;
constexpr float usualHeight = 1920; // of a screen in portrait; tall phones have more
} // namespace

void TextOnlyToastView::DoAnimation(std::string_view key, std::string_view location, float outwards,
                                    TextArguments arguments) {
    text->SetEntry(key, std::move(arguments));
    auto height = locationToOffsetY.find(std::string(location));
    // A location without its own height uses the default one; if the template lacks that too, the
    // toast starts from 0.
    if (height == locationToOffsetY.end()) height = locationToOffsetY.find(DefaultLocation);
    const float wanted = height == locationToOffsetY.end() ? 0 : height->second;
    // Takes the sign of the wanted height, so the shift leads away from the middle on both sides:
    // with outwards 240, a height of 200 becomes 440 and -200 becomes -440.
    const float start = wanted + std::copysign(outwards, wanted);
    auto climb = [this](float y) { ItemRectTransform->AnchoredPosition = {0, y}; };
    // Sets the start position at once, so the toast doesn't appear where its previous use ended.
    climb(start);
    // Moves the toast up by 100 units within tweenTime. The view is the tween's target, which is
    // how Tweens::Kill finds it in Refresh and in the button's listener.
    Tween::Float(start, start + rise, tweenTime, climb)
        .SetEase(Ease::OutSine)
        .SetTarget(this)
        .SetOwner(Ref(this))
        .OnComplete([this] { ObjectPoolManager::Instance().Recycle(&Owner()); });
    Owner().SetAsLast(); // draws the newest toast on top
}

// Resets a toast that comes from the pool. The old tween has to be stopped first, since its
// completion would recycle the toast while it shows the new message.
void TextOnlyToastView::Refresh() {
    Tweens::Kill(this);
    Owner().SetLocalPosition({});
    Owner().SetLocalScale({1, 1, 1});
}

void ToastMessageService::Show(std::string_view message, ToastType type, TextArguments arguments) {
    Show(message, type, std::move(arguments), nullptr);
}

void ToastMessageService::ShowWithButton(std::string_view message, TextArguments arguments,
                                         std::function<void()> onTap) {
    Show(message, ToastType::Button, std::move(arguments), std::move(onTap));
}

void ToastMessageService::Show(std::string_view message, ToastType type, TextArguments arguments,
                               std::function<void()> onTap) {
    // A toast is never worth stopping the caller for, so standard exceptions end in the log,
    // including the missing layer reported by GetToastInstance.
    try {
        TextOnlyToastView& toast = GetToastInstance(type);
        if (toast.button) {
            // Replaces the listener instead of adding one, because a pooled toast may still hold
            // the action of an earlier message.
            toast.button->OnClick.Replace([&toast, onTap = std::move(onTap)] {
                const auto action = onTap; // recycling the toast may end this listener
                // Stops the tween before recycling; otherwise its completion would recycle the
                // same object a second time, perhaps when it already shows another message.
                Tweens::Kill(&toast);
                ObjectPoolManager::Instance().Recycle(&toast.Owner());
                // Runs last, when the toast is already back in the pool, so the action may show a
                // new toast itself.
                action();
            });
        }
        const ScreenManager::AnyScreen& screen = screens.CurrentActiveScreen.Get();
        // Without an active screen the location is empty, and DoAnimation normally falls back to
        // the default height.
        std::string location = screen ? screen->ScreenId() : "";
        // An active overlay object that has its own height takes precedence over the screen. If
        // several match, the last child wins.
        for (const Object* other : screens.CurrentOverlayRoot->Children()) {
            if (other->IsActive() && toast.locationToOffsetY.contains(other->Name)) location = other->Name;
        }
        // Popups are in the middle, but the controls of whole screens keep their distance from its edges.
        const bool isWhole = screen && !screen->Class().IsPopup;
        // A height of 2400 gives 480 more than usual, and a whole screen moves the toast outwards
        // by half of it, 240. Heights up to 1920 give no shift, and popups get none at all.
        const float more = screens.CurrentOverlayRoot->Require<RectTransform>().Height() - usualHeight;
        toast.DoAnimation(message, location, isWhole ? std::max(more / 2, 0.f) : 0, std::move(arguments));
    } catch (const std::exception& error) { Log::Error("No toast \"{0}\": {1}", message, error.what()); }
}

TextOnlyToastView& ToastMessageService::GetToastInstance(ToastType type) {
    Object* layer = screens.CurrentOverlayRoot.Get();
    if (!layer) throw Error("this scene has no place for toasts");
    const std::string_view address = addresses[static_cast<int>(type)];
    // Has to come before Spawn, or it would take back the new toast as well. Text toasts skip it
    // and may overlap.
    if (type != ToastType::Text) pools.RecycleAll(address);
    auto& toast = pools.Spawn<TextOnlyToastView>(address, layer);
    toast.Refresh();
    return toast;
}

namespace {
// Tells the player when saving fails, such as on a full disk, and when it works again.
struct SaveTroubleToast {
    SaveTroubleToast(ToastMessageService& toasts, SignalBus& bus)
        : following(bus.Subscribe<SaveTroubleSignal>([&toasts](const SaveTroubleSignal& trouble) {
              toasts.ShowText(trouble.IsFailing ? "toast_mes_cannot_save" : "toast_mes_saved_again");
          })) {}
    Subscription following;
};
struct PowerToast {
    PowerToast(ToastMessageService& toasts, SignalBus& bus)
        : following(bus.Subscribe<UpdatePowerSignal>([&toasts](const UpdatePowerSignal& news) {
              // Power going from 1000 to 1200 shows the upward message with 1200 and 200; going
              // from 1000 to 900 shows the downward one with 900 and 100.
              const int more = news.Power - news.Before;
              toasts.ShowText(more > 0 ? Texts::ToastMesPowerUp : Texts::ToastMesPowerDown, news.Power, std::abs(more));
          })) {}
    Subscription following;
};
} // namespace

void InstallToasts(Container& project) {
    RegisterComponents<TextOnlyToastView>();
    project.Bind<ToastMessageService>().NonLazy();
    project.Bind<SaveTroubleToast>().NonLazy();
    // Declared before PowerToast is bound, since that listener subscribes to the signal as soon as
    // it is constructed.
    project.DeclareSignal<UpdatePowerSignal>();
    project.Bind<PowerToast>().NonLazy();
}

} // namespace Game
