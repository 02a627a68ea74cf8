/*
 * Shows a conversation line by line and announces its end by signal. A tutorial step opens the
 * popup with its model, BindData shows the first line, and each press of the button moves the
 * index on until the lines run out. The flag isTalking is shared by all ways of closing, so that
 * one conversation is announced once.
 */
#include "Game/Play/Story/Conversation.h"

#include "Foundation/TaskModule/StepSystem.h"
#include "Game/Play/Story/Signals.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

void PopupConversationPresenter::OnViewReady() {
    subscriptions += View->btnNextConversation->OnClick.Subscribe([this] { OnNextConversation(); });
}

Task<> PopupConversationPresenter::BindData(const PopupConversationModel& model) {
    currentIndexAnimation = 0;
    // Set before the check for an empty conversation, so that Dispose still fires the signal when
    // the popup closes without having shown a line.
    isTalking = true;
    if (model.ConversationContent.empty())
        CloseView();
    else
        ShowConversation();
    return {};
}

void PopupConversationPresenter::ShowConversation() {
    const ConversationCharacterModel& line = Model->ConversationContent[currentIndexAnimation];
    if (currentIndexAnimation > 0) View->boardConversation->SetActive(false); // restarts its opening animation
    View->objCharacter->SetActive(!line.IsPlayer);
    View->objGuide->SetActive(line.IsPlayer);
    Localize(View->txtContent, line.TableId, line.Content);
    View->boardConversation->SetActive(true);
}

void PopupConversationPresenter::OnNextConversation() {
    // After the last line the index equals the number of lines; a further press must not reach
    // ShowConversation.
    if (!isTalking) return;
    // With two lines, the first press gives 1 and shows the second line; the next gives 2 and
    // closes.
    if (++currentIndexAnimation < Model->ConversationContent.size()) return ShowConversation();
    CloseView();
    End();
}

// Signals the end however the popup was closed. A conversation that another screen covers continues.
void PopupConversationPresenter::Dispose() {
    if (ScreenStatus() == ScreenStatus::Closed || ScreenStatus() == ScreenStatus::Destroyed) End();
}

void PopupConversationPresenter::End() {
    // The exchange clears the flag while reading it, so when both OnNextConversation and Dispose
    // get here, the second call does nothing.
    if (std::exchange(isTalking, false)) Signals().Fire(FTUETriggerBySignal{Model->ConversationId});
}

namespace {

struct ShowConversationTag {
    PopupConversationModel ConversationModel;
    REFLECT(ShowConversationTag, ConversationModel)
};

class ShowConversationSystem final : public StepSystem {
public:
    explicit ShowConversationSystem(ScreenManager& screens) : screens(screens) {}
    void OnUpdate() override {
        WhenActivated<ShowConversationTag>([&](Entity, const ShowConversationTag& step) {
            screens.OpenScreen<PopupConversationPresenter>(step.ConversationModel).Forget();
        });
    }

private:
    ScreenManager& screens;
};

} // namespace

void InstallConversations(Container& project) {
    RegisterScreens<PopupConversationPresenter>();
    AddTaskWord<ShowConversationTag, ITaskActiveActionComponentConverter>("ShowConversationTag");
    project.Resolve<SystemList>().Add<ShowConversationSystem>();
}

} // namespace Game
