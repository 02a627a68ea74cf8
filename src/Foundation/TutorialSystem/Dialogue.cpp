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
    const float shown = delay > 0 ? passed / delay : static_cast<float>(letters);
    passed += Scene::UnscaledDelta();
    if (shown < static_cast<float>(letters)) {
        uiText->MaxVisibleCharacters = static_cast<int>(shown) + 1;
    } else {
        ShowFullText();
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
    uiText->Value.clear();
}

// ---- Dialogue box

void TutorialDialogueUI::SetContent(std::string_view content, float seconds) {
    if (uiText) uiText->Value.clear();
    autoCloseAfterDuration = seconds;
    if (auto* postAction = Owner().Get<IPostAction>()) postAction->OnPostAction(content);
}

void TutorialDialogueUI::OnEnable() {
    isNew = true;
    AnimationTextAppear::OnEnable();
}

void TutorialDialogueUI::Update() {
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
    if (auto completed = std::exchange(onDialogueComplete, nullptr)) completed();
    Owner().SetActive(false);
}

void TutorialDialogueUI::OnDisable() {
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

    // Dialogues are shown one after the other. Those of one screen are dropped when another screen opens.
    void OnUpdate() override {
        const void* front = screens.CurrentActiveScreen.Get().get();
        const bool isNew = std::exchange(heardOn, front) != front;
        if (isNew && speaking && speaking->Owner().IsActive()) speaking->Complete();
        if (isNew) {
            for (const Entity step : std::exchange(waiting, {})) Complete(step);
        }
        WhenShown<Dialogue>([&](Entity step, const Dialogue&) { waiting.push_back(step); });
        std::erase_if(waiting, [&](Entity step) { return !IsRunning(world, step); });
        if (waiting.empty() || (speaking && speaking->Owner().IsActive())) return;
        const Entity next = waiting.front();
        waiting.erase(waiting.begin());
        Say(next, world.Get<Dialogue>(next));
    }

private:
    void Complete(Entity step) {
        if (world.Exists(step)) world.Add(step, DialogueCompleted{});
    }
    void Say(Entity step, const Dialogue& said) {
        world.Remove<DialogueCompleted>(step); // left from an earlier run of the step
        Object* shown = screens.CurrentOverlayRoot ? said.Spawn(*screens.CurrentOverlayRoot) : nullptr;
        speaking = shown ? shown->Get<TutorialDialogueUI>() : nullptr;
        if (!speaking) return Complete(step); // no dialogue box can be shown: don't wait for it
        speaking->SetContent(said.Content, said.AutoCloseAfterDuration);
        speaking->onDialogueComplete = [this, step] { Complete(step); };
        for (const auto& effect : said.Effects) effect->Initialize(*shown).Forget();

        auto close = [box = speaking, effects = said.Effects] {
            for (const auto& effect : effects) effect->Cleanup();
            if (!box) return;
            box->onDialogueComplete = nullptr;
            Recycle(*box);
        };
        HoldForStep(world, step, Subscription(close));
    }

    ScreenManager& screens;
    Ref<TutorialDialogueUI> speaking;
    std::vector<Entity> waiting;   // steps whose dialogues wait
    const void* heardOn = nullptr; // the screen in front at that time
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
