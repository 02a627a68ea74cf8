#pragma once
// Deep links: "rucktrail://open?to_wolf/wait_two" runs the actions of these rows in the table "DeepLink", in order. Links
// come from mails, web pages and the game's own "go there" buttons:
//
//     signals.Fire(DeepLinkSignal{"rucktrail://open?to_wolf"});
//
// To add an action, bind an ActionHandler. Its argument is read from the row's Value:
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
struct NextTargetSignal {}; // moves the quest arrow on to the next target of the last link

struct IActionHandle {
    virtual ~IActionHandle() = default;
    virtual std::string_view Type() const = 0; // name of the action in the table
    virtual Task<> Process(std::string value) = 0;
};

template<class T> class ActionHandler : public IActionHandle {
public:
    Task<> Process(std::string value) final {
        if (std::is_class_v<T> && !std::is_same_v<T, std::string> && value.empty()) return {}; // no argument
        return ProcessInternal(DeserializeData(value));
    }
    virtual Task<> ProcessInternal(T data) = 0;

    static T DeserializeData(const std::string& text) {
        if constexpr (std::is_same_v<T, std::string>) {
            return text;
        } else {
            return ReadJson<T>(text); // also reads numbers
        }
    }
};

} // namespace Game
