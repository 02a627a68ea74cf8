#pragma once
// Comic, panel by panel: a panel fades in, its text is typed, then it waits for a tap or continues by itself. A tap
// completes the fade or the text at once.
//
//     comic->SetUpAndShow({{0, "He had three weapons."}, {1, "Had."}}, [this] { CloseView(); });

#include "Engine/Animation/Timeline.h"
#include "Engine/Animation/Tween.h"
#include "Engine/UI/Text.h"

namespace Game {

struct ComicStep {
    Ref<TimelinePlayer> playableDirector; // optional animation of the panel
    Ref<Object> target;                   // the panel
    Ref<Text> dialogueBox;
    std::string dialogue;
    bool autoNext = true;
    float autoNextDelay = 0.2f; // seconds
    REFLECT(ComicStep, playableDirector, target, dialogueBox, dialogue, autoNext, autoNextDelay)
};

class ComicStoryController final : public Component {
public:
    std::vector<ComicStep> steps;
    float typeSpeed = 0.03f, fadeduration = 1; // seconds: per character; fade-in of a panel
    REFLECT(ComicStoryController, steps, typeSpeed, fadeduration)

    void SetUpAndShow(const std::map<int, std::string>& dialogues, std::function<void()> onComplete);
    void SetDialogueAtStep(int index, std::string dialogue);

    void Update() override;
    void OnDisable() override;

private:
    ComicStep* Current();
    void ShowNextStep();
    void OnPanelThere();
    void Type(size_t bytes);
    void SkipFade();
    void SkipTyping();
    void GoOnByItself();

    int currentIndex = -1;
    std::function<void()> onStepFinish;
    Tween fading;
    Subscription typing, goingOn; // timers: next character; next panel, unless a tap comes first
};

} // namespace Game
