#pragma once
// A link leads the player somewhere: "rucktrail://open?to_wolf/wait_two" names rows of the table "DeepLink", whose
// actions are done one after the other. Messages and web pages bring links, and so do the game's own "go there" buttons:
//
//     signals.Fire(DeepLinkSignal{"rucktrail://open?to_wolf"});
//
// A new action is a class that is bound as an IActionHandle; what its cell says it gets as the type it asks for.
//
//     struct WaitTimeHandle final : ActionHandler<float> {
//         std::string_view Type() const override { return "wait_time"; }
//         Task<> ProcessInternal(float seconds) override { co_await Delay(seconds); }
//     };
//     container.BindInterfacesAndSelf<WaitTimeHandle, IActionHandle>();

#include "Engine/Async/Task.h"
#include "Engine/Data/JsonObjects.h"

namespace Game {

struct DeepLinkSignal {
    std::string DeeplinkUri;
};

struct IActionHandle {
    virtual ~IActionHandle() = default;
    virtual std::string_view Type() const = 0; // as the table calls it
    virtual Task<> Process(std::string value) = 0;
};

template<class T> class ActionHandler : public IActionHandle {
public:
    Task<> Process(std::string value) final {
        if (std::is_class_v<T> && !std::is_same_v<T, std::string> && value.empty()) return {}; // it says nothing to do
        return ProcessInternal(DeserializeData(value));
    }
    virtual Task<> ProcessInternal(T data) = 0;

    static T DeserializeData(const std::string& text) {
        if constexpr (std::is_same_v<T, std::string>) {
            return text;
        } else {
            return ReadJson<T>(text); // numbers, too
        }
    }
};

} // namespace Game
