#pragma once
// Somebody says a sentence, letter by letter. A tap shows all of it, the next one closes it, and so does time.
//
//     {"$type": "Dialogue", "ObjectAddressablePath": "TutorialDialogueUI", "Content": "tut_walk", "AutoCloseAfterDuration": 4}

#include "Engine/UI/Button.h"
#include "Engine/UI/Text.h"
#include "Foundation/TutorialSystem/ObjectStates.h"

namespace Foundation {

struct Dialogue : UIObjectSpawnerInfo {
    std::string Content;               // an entry of the default table
    float AutoCloseAfterDuration = -1; // seconds after the last letter; nothing or less: it waits for a tap
    REFLECT_DERIVED(Dialogue, UIObjectSpawnerInfo, Content, AutoCloseAfterDuration)
};
struct WaitCompleteDialogue { // the step is done when its sentence has been closed
    REFLECT(WaitCompleteDialogue)
};

// Shows its text letter by letter as soon as there is one.
class AnimationTextAppear : public Component {
public:
    Ref<Text> uiText;
    Ref<Button> skipButton; // none is needed
    float delay = 0.1f;     // seconds for each letter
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

// What gives a sentence to its box, in its own way.
struct IPostAction {
    virtual ~IPostAction() = default;
    virtual void OnPostAction(std::string_view content) = 0;
};

class TutorialDialogueUI final : public AnimationTextAppear {
public:
    REFLECT_DERIVED(TutorialDialogueUI, AnimationTextAppear)

    std::function<void()> onDialogueComplete;

    void SetContent(std::string_view content, float autoCloseAfterDuration);
    void CheckSkipDialogue(); // as a tap does
    void Complete();
    void OnEnable() override;
    void Update() override;
    void OnDisable() override;

private:
    void OnTypedToTheEnd() override;

    float autoCloseAfterDuration = -1;
    bool isNew = true; // the tap that has led here is none for the box
    Subscription autoCloseObservable;
};

// The sentence in the player's language.
class CustomTutorialDialog final : public Component, public IPostAction {
public:
    Ref<Text> txtContent;
    REFLECT(CustomTutorialDialog, txtContent)
    void OnPostAction(std::string_view content) override;
};

} // namespace Foundation
