#pragma once
// Tutorial dialogue with a typewriter effect. A tap completes the text, the next one closes it;
// it may also close after a delay.
//
//     {"$type": "Dialogue", "ObjectAddressablePath": "TutorialDialogueUI", "Content": "tut_walk", "AutoCloseAfterDuration": 4}

#include "Engine/UI/Button.h"
#include "Engine/UI/Text.h"
#include "Foundation/TutorialSystem/ObjectStates.h"

namespace Foundation {

struct Dialogue : UIObjectSpawnerInfo {
    std::string Content;               // key in the default localisation table
    float AutoCloseAfterDuration = -1; // seconds after the last letter; 0 or less: closed by a tap only
    // Visible only while this screen is in front: end of the screen's id, as in `WaitOnEnterScreen`. Empty: any screen.
    std::string ScreenId = "MainScreenView";
    REFLECT_DERIVED(Dialogue, UIObjectSpawnerInfo, Content, AutoCloseAfterDuration, ScreenId)
};
struct WaitCompleteDialogue { // goal: completes when the dialogue of the step was closed
    REFLECT(WaitCompleteDialogue)
};

// Typewriter effect; starts when the text is set.
class AnimationTextAppear : public Component {
public:
    Ref<Text> uiText;
    Ref<Button> skipButton; // optional
    float delay = 0.1f;     // seconds per letter
    bool showImmediately = false;
    REFLECT(AnimationTextAppear, uiText, skipButton, delay, showImmediately)

    void ShowFullText();
    void Awake() override;
    void OnEnable() override;
    void Update() override;
    void OnDisable() override;

protected:
    enum EReveal { Waiting, Typing, Told };
    EReveal Reveal() const { return reveal; }
    virtual void OnTypedToTheEnd() {}

private:
    EReveal reveal = Waiting;
    float passed = 0;
    int letters = 0;
    Subscription skipping;
};

// Component of a dialogue box that displays the text in its own way.
struct IPostAction {
    virtual ~IPostAction() = default;
    virtual void OnPostAction(std::string_view content) = 0;
};

class TutorialDialogueUI final : public AnimationTextAppear {
public:
    REFLECT_DERIVED(TutorialDialogueUI, AnimationTextAppear)

    std::function<void()> onDialogueComplete;

    void SetContent(std::string_view content, float autoCloseAfterDuration);
    void CheckSkipDialogue(); // same effect as a tap
    void Complete();
    void OnEnable() override;
    void Update() override;
    void OnDisable() override;

private:
    void OnTypedToTheEnd() override;

    float autoCloseAfterDuration = -1;
    bool isNew = true; // ignores the tap that has opened the dialogue
    Subscription autoCloseObservable;
};

// Shows the localised text.
class CustomTutorialDialog final : public Component, public IPostAction {
public:
    Ref<Text> txtContent;
    REFLECT(CustomTutorialDialog, txtContent)
    void OnPostAction(std::string_view content) override;
};

} // namespace Foundation
