/*
 * Plays a comic as a chain of stages: each panel fades in, then its text is typed, then the next
 * panel follows by timer or tap. The fade's completion leads to OnPanelThere, which starts Type or
 * GoOnByItself, and these lead back to ShowNextStep. Update reads the handles fading and typing to
 * decide what a tap cuts short, so a stage has to clear its handle when it ends.
 */
#include "Game/Play/Story/ComicStory.h"

#include "Engine/Async/Timers.h"
#include "Engine/Base/Log.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Groups.h"

namespace Game {

ComicStep* ComicStoryController::Current() {
    return currentIndex >= 0 && currentIndex < static_cast<int>(steps.size()) ? &steps[currentIndex] : nullptr;
}

void ComicStoryController::SetUpAndShow(const std::map<int, std::string>& dialogues, std::function<void()> onComplete) {
    onStepFinish = std::move(onComplete);
    for (const auto& [index, text] : dialogues) {
        if (index >= 0 && index < static_cast<int>(steps.size())) SetDialogueAtStep(index, text);
    }
    Owner().SetActive(true);
    // Clears the visible text but not step.dialogue, from which Type fills the box later.
    for (const ComicStep& step : steps) {
        if (step.target) step.target->Require<CanvasGroup>().Alpha = 0;
        if (step.dialogueBox) step.dialogueBox->Value.clear();
    }
    ShowNextStep();
}

void ComicStoryController::SetDialogueAtStep(int index, std::string dialogue) {
    if (index < 0 || index >= static_cast<int>(steps.size()))
        return Log::Warning("Step index {0} out of range!", index);
    ComicStep& step = steps[index];
    step.dialogue = std::move(dialogue);
    // While text is being typed the box is left alone, because the next Type call cuts its prefix
    // from the new dialogue.
    if (index == currentIndex && step.dialogueBox && !typing) step.dialogueBox->Value = step.dialogue;
}

void ComicStoryController::Update() {
    if (!EventSystem::Current().PressedThisFrame()) return;
    if (fading)
        SkipFade();
    else if (typing)
        SkipTyping();
    else
        ShowNextStep();
}

void ComicStoryController::OnDisable() {
    fading.Kill();
    typing.End();
    goingOn.End();
}

void ComicStoryController::ShowNextStep() {
    // A tap may arrive before the automatic step; its timer must end, or it would skip the panel
    // shown now.
    goingOn.End();
    ++currentIndex;
    const ComicStep* step = Current();
    if (!step) {
        currentIndex = static_cast<int>(steps.size());
        Log::Info("Story finished!");
        if (onStepFinish) onStepFinish();
        return;
    }
    step->target->SetActive(true);
    CanvasGroup& group = step->target->Require<CanvasGroup>();
    group.Alpha = 0;
    fading = Tween::Float(0, 1, fadeduration, [&group](float alpha) { group.Alpha = alpha; })
                 .SetOwner(Ref(group))
                 .OnComplete([this] { OnPanelThere(); });
    if (step->playableDirector) step->playableDirector->Play();
}

void ComicStoryController::OnPanelThere() {
    fading = {};
    const ComicStep& step = *Current();
    if (step.dialogueBox && !step.dialogue.empty())
        Type(0);
    else
        GoOnByItself();
}

// Typewriter effect. Never splits a UTF-8 character.
void ComicStoryController::Type(size_t bytes) {
    // A byte of the form 10xxxxxx continues a character. For "é!" (C3 A9 21), Type(1) moves on to
    // 2 and shows "é", then Type(3) shows everything.
    const ComicStep& step = *Current();
    const auto isInside = [&](size_t at) { return at < step.dialogue.size() && (step.dialogue[at] & 0xC0) == 0x80; };
    while (isInside(bytes)) ++bytes;
    step.dialogueBox->Value = step.dialogue.substr(0, bytes);
    if (bytes < step.dialogue.size()) {
        typing = Timer::Once(typeSpeed, [this, bytes] { Type(bytes + 1); });
    } else {
        typing = {};
        GoOnByItself();
    }
}

void ComicStoryController::SkipFade() {
    // The fade is stopped early, so the final alpha and the call of OnPanelThere are supplied
    // here.
    fading.Kill();
    Current()->target->Require<CanvasGroup>().Alpha = 1;
    OnPanelThere();
}

void ComicStoryController::SkipTyping() {
    typing.End();
    Current()->dialogueBox->Value = Current()->dialogue;
    GoOnByItself();
}

void ComicStoryController::GoOnByItself() {
    const ComicStep& step = *Current();
    if (step.autoNext) goingOn = Timer::Once(step.autoNextDelay, [this] { ShowNextStep(); });
}

} // namespace Game
