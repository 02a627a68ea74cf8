#pragma once
// View of the console: log, input line, suggestions.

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
    void OnKey(EKey key) override; // Enter runs the line, and keeps the input open

    Listeners<> OnEnter, OnEscape;
};

class ConsoleView final : public Component {
public:
    REFLECT(ConsoleView)
    static ConsoleView& Create(); // in front of all scenes

    void Awake() override;
    void OnEnable() override;
    void Update() override;
    void Complete();          // completes the name or argument as far as it is unambiguous
    void Recall(int forward); // input history

private:
    void Enter();
    void ShowHelp() const;

    Ref<CommandLine> line;
    Ref<ScrollView> scroll;
    Ref<Text> said, help;
    std::vector<std::string> typed;
    size_t recalled = 0;
    std::mutex mutex; // other threads log, too
    std::deque<std::string> lines;
    bool isNew = false, isGrown = false;
    Subscription log;
};

} // namespace Debug
