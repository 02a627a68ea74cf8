#pragma once
// The console as one sees it: what was said, a line to type into, and below it the commands that fit.

#include "Engine/Base/Log.h"
#include "Engine/UI/InputField.h"
#include "Engine/UI/ScrollView.h"
#include "Engine/UI/Text.h"

#include <deque>
#include <mutex>

namespace Debug {

class CommandLine final : public InputField {
public:
    REFLECT_DERIVED(CommandLine, InputField)
    void OnKey(EKey key) override; // Enter does what stands there, and the line stays open for the next one

    Listeners<> OnEnter, OnEscape;
};

class ConsoleView final : public Component {
public:
    REFLECT(ConsoleView)
    static ConsoleView& Create(); // in front of everything, in every scene

    void Awake() override;
    void OnEnable() override;
    void Update() override;
    void Complete();          // the name, or the argument, as far as it is certain
    void Recall(int forward); // what was typed before

private:
    void Enter();
    void ShowHelp() const;

    Ref<CommandLine> line;
    Ref<ScrollView> scroll;
    Ref<Text> said, help;
    std::vector<std::string> typed;
    size_t recalled = 0;
    std::mutex mutex; // others log, too
    std::deque<std::string> lines;
    bool isNew = false, isGrown = false;
    Subscription log;
};

} // namespace Debug
