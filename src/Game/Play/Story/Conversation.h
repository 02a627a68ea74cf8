#pragma once
// Conversation popup of two speakers. At its end it fires `FTUETriggerBySignal` with its id.
//
//     {"$type": "ShowConversationTag", "ConversationModel": {"ConversationId": "nan_hello", "ConversationContent": [
//         {"IsPlayer": false, "TableId": "Default Table", "Content": "tut_nan_1"}, …]}}

#include "Engine/UI/Button.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

struct ConversationCharacterModel {
    bool IsPlayer = false; // speaker: on the player's side, or the other one
    std::string TableId, Content;
    REFLECT(ConversationCharacterModel, IsPlayer, TableId, Content)
};
struct PopupConversationModel {
    std::string ConversationId;
    std::vector<ConversationCharacterModel> ConversationContent;
    REFLECT(PopupConversationModel, ConversationId, ConversationContent)
};

class PopupConversationView final : public BaseView {
public:
    Ref<Object> boardConversation, objCharacter, objGuide;
    Ref<Text> txtContent;
    Ref<Button> btnNextConversation;
    REFLECT_DERIVED(PopupConversationView, BaseView, boardConversation, txtContent, btnNextConversation, objCharacter,
                    objGuide)
};

class PopupConversationPresenter final : public BasePopupPresenter<PopupConversationView, PopupConversationModel> {
public:
    // A tap outside would skip the conversation.
    static constexpr PopupInfo Info{
        .Address = "PopupConversationView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false};

    void OnViewReady() override;
    Task<> BindData(const PopupConversationModel& model) override;
    void Dispose() override;

private:
    void ShowConversation();
    void OnNextConversation();
    void End();

    size_t currentIndexAnimation = 0; // index of the displayed sentence
    bool isTalking = false;
};

void InstallConversations(Container& project);

} // namespace Game
