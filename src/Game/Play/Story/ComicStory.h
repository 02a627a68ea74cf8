#pragma once
// A comic, panel by panel: each one appears, then its words are written, then it waits for a tap or goes on by itself. A
// tap shows at once what is still on its way.
//
//     comic->SetUpAndShow({{0, "He had three weapons."}, {1, "Had."}}, [this] { CloseView(); });

#include "Engine/Animation/Timeline.h"
#include "Engine/Animation/Tween.h"
#include "Engine/UI/Text.h"

namespace Game {

struct ComicStep {
    Ref<TimelinePlayer> playableDirector; // what moves on the panel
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
    float typeSpeed = 0.03f, fadeduration = 1; // seconds: for each character, and until a panel is there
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
    Subscription typing, goingOn; // a tap takes the place of the second
};

} // namespace Game
