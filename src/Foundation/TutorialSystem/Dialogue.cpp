/*
 * Types out a tutorial text letter by letter and lets a step wait until its dialogue is closed.
 * ShowDialogueSystem queues the dialogues of running steps, spawns a box for the first whose
 * screen is in front and passes it the content key; an IPostAction on the box then fills the text,
 * which starts the typing. Closing the box by tap or timer runs Complete, whose callback puts
 * DialogueCompleted on the step. That marker takes the dialogue out of the queue and meets the
 * WaitCompleteDialogue goal of the same step.
 */
#include "Foundation/TutorialSystem/Dialogue.h"

#include "Engine/Async/Timers.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/EventSystem.h"
#include "Foundation/TutorialSystem/GoalSystem.h"
#include "Foundation/TutorialSystem/StepHolds.h"
#include "Foundation/TutorialSystem/Steps.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Foundation {

// ---- Typewriter effect

void AnimationTextAppear::Awake() {
    if (skipButton) skipping = skipButton->OnClick.Subscribe([this] { ShowFullText(); });
}

void AnimationTextAppear::OnEnable() {
    reveal = Waiting;
    // Hides the letters until typing starts, so a text that is set later doesn't flash up in full.
    if (uiText) uiText->MaxVisibleCharacters = 0;
    if (skipButton) skipButton->Owner().SetActive(true);
}

void AnimationTextAppear::Update() {
    if (!uiText || reveal == Told) return;
    if (reveal == Waiting) {
        if (uiText->Value.empty()) return;
        if (showImmediately) return ShowFullText();
        reveal = Typing;
        passed = 0;
        letters = uiText->CharacterCount();
    }
    // With a delay of 0.1 and 0.35 seconds passed, shown is 3.5 and 4 letters are visible. A delay
    // of 0 or less counts as finished at once.
    const float shown = delay > 0 ? passed / delay : static_cast<float>(letters);
    // Unscaled, so the text goes on while game time is stopped.
    passed += Scene::UnscaledDelta();
    if (shown < static_cast<float>(letters)) {
        uiText->MaxVisibleCharacters = static_cast<int>(shown) + 1;
    } else {
        ShowFullText();
        // Reached by typing only: a text completed by a tap or by showImmediately starts no timer
        // for closing.
        OnTypedToTheEnd();
    }
}

void AnimationTextAppear::ShowFullText() {
    reveal = Told;
    if (uiText) uiText->MaxVisibleCharacters = -1;
    if (skipButton) skipButton->Owner().SetActive(false);
}

void AnimationTextAppear::OnDisable() {
    if (!uiText) return;
    uiText->MaxVisibleCharacters = -1;
    // Left in place, the old text would start typing again as soon as the box is enabled.
    uiText->Value.clear();
}

// ---- Dialogue box

void TutorialDialogueUI::SetContent(std::string_view content, float seconds) {
    if (uiText) uiText->Value.clear();
    autoCloseAfterDuration = seconds;
    // Without an IPostAction the text stays empty and the typewriter keeps waiting.
    if (auto* postAction = Owner().Get<IPostAction>()) postAction->OnPostAction(content);
}

void TutorialDialogueUI::OnEnable() {
    isNew = true;
    AnimationTextAppear::OnEnable();
}

void TutorialDialogueUI::Update() {
    // The exchange comes first, so the first update clears the flag whatever the input is. Taps
    // are also ignored while there is no text yet.
    if (!std::exchange(isNew, false) && Reveal() != Waiting && EventSystem::Current().PressedThisFrame())
        CheckSkipDialogue();
    else
        AnimationTextAppear::Update();
}

void TutorialDialogueUI::CheckSkipDialogue() {
    if (Reveal() == Told)
        Complete();
    else
        ShowFullText();
}

void TutorialDialogueUI::OnTypedToTheEnd() {
    if (autoCloseAfterDuration > 0) autoCloseObservable = Timer::Once(autoCloseAfterDuration, [this] { Complete(); });
}

void TutorialDialogueUI::Complete() {
    // The callback is taken out before the call, so it runs once even if Complete is called again.
    if (auto completed = std::exchange(onDialogueComplete, nullptr)) completed();
    Owner().SetActive(false);
}

void TutorialDialogueUI::OnDisable() {
    // A tap may close the box before the timer fires; the timer would then complete the next
    // dialogue shown in it.
    autoCloseObservable.End();
    AnimationTextAppear::OnDisable();
}

void CustomTutorialDialog::OnPostAction(std::string_view content) { Localize(txtContent, DefaultTable, content); }

// ---- Tutorial step

namespace {

struct DialogueCompleted {};

class ShowDialogueSystem final : public ShowingSystem {
public:
    static constexpr auto Order = In<TaskSimulationSystemGroup>;

    explicit ShowDialogueSystem(ScreenManager& screens) : screens(screens) {}

    // Dialogues are shown one after the other, each while its screen is in front. One that is covered by another screen
    // begins again when its own returns.
    void OnUpdate() override {
        WhenShown<Dialogue>([&](Entity step, const Dialogue&) {
            world.Remove<DialogueCompleted>(step); // left from an earlier run of the step
            speeches.push_back({step, {}});
        });
        // Runs before the loop: a box that was just closed is inactive and would otherwise be
        // opened again, and an ended step may no longer have its Dialogue.
        std::erase_if(speeches, [&](const Speech& speech) {
            return !IsRunning(world, speech.Step) || world.Has<DialogueCompleted>(speech.Step);
        });
        bool isSaid = false;
        for (Speech& speech : speeches) {
            const Dialogue& said = world.Get<Dialogue>(speech.Step);
            if (isSaid || !IsInFront(said.ScreenId)) {
                if (speech.Box) speech.Box->Owner().SetActive(false);
                continue;
            }
            isSaid = true;
            if (!speech.Box || !speech.Box->Owner().IsSetActive()) Say(speech, said);
        }
    }

private:
    struct Speech {
        Entity Step;
        Ref<TutorialDialogueUI> Box; // null until the dialogue is shown for the first time
    };

    bool IsInFront(std::string_view screenId) const {
        const auto& front = screens.CurrentActiveScreen.Get();
        return screenId.empty() || (front && front->ScreenId().ends_with(screenId));
    }
    void Complete(Entity step) {
        if (world.Exists(step)) world.Add(step, DialogueCompleted{});
    }
    void Say(Speech& speech, const Dialogue& said) {
        if (!speech.Box) speech.Box = Spawn(speech.Step, said);
        if (!speech.Box) return Complete(speech.Step); // no dialogue box can be shown: don't wait for it
        speech.Box->Owner().SetActive(true);
        speech.Box->SetContent(said.Content, said.AutoCloseAfterDuration);
    }
    TutorialDialogueUI* Spawn(Entity step, const Dialogue& said) {
        Object* shown = screens.CurrentOverlayRoot ? said.Spawn(*screens.CurrentOverlayRoot) : nullptr;
        auto* box = shown ? shown->Get<TutorialDialogueUI>() : nullptr;
        if (!box) return nullptr;
        box->onDialogueComplete = [this, step] { Complete(step); };
        for (const auto& effect : said.Effects) effect->Initialize(*shown).Forget();

        // Holds copies of the effect pointers, because the step and its Dialogue may be gone when
        // this runs.
        auto close = [box = Ref(box), effects = said.Effects] {
            for (const auto& effect : effects) effect->Cleanup();
            if (!box) return;
            // Cleared before the box returns to the pool, or its next use could complete this
            // step.
            box->onDialogueComplete = nullptr;
            Recycle(*box);
        };
        HoldForStep(world, step, Subscription(close));
        return box;
    }

    ScreenManager& screens;
    std::vector<Speech> speeches; // of running steps, in the order of their beginning
};

struct WaitOnCompletedDialogueSystem final : GoalSystem {
    void OnUpdate() override {
        CompleteWhen<const WaitCompleteDialogue>(
            [&](Entity step, const WaitCompleteDialogue&) { return world.Has<DialogueCompleted>(step); });
    }
};

} // namespace

void RegisterDialogues(SystemList& systems) {
    RegisterComponents<CustomTutorialDialog, TutorialDialogueUI>();
    AddTaskWord<Dialogue, ITaskActiveActionComponentConverter>("Dialogue");
    AddTaskWord<WaitCompleteDialogue, ITaskGoalComponentConverter>("WaitCompleteDialogue");
    systems.Add<ShowDialogueSystem, WaitOnCompletedDialogueSystem>();
}

} // namespace Foundation
