/*
 * Declares the offer as a popup around a single item. The popup's presenter owns an item
 * presenter, gives it its view in OnViewReady and fills it in BindData, so the view must be ready
 * before the model arrives. The model carries the texts, icons and callbacks together, which keeps
 * the popup free of any knowledge of quests.
 */
#pragma once
// Popup in which an NPC offers a side quest. The player accepts or declines.

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/ItemPresenter.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

struct AskNewQuestItemModel {
    std::string QuestName, QuestDescription; // localisation keys
    // Asset paths for the two icons and a finished text for the amount; any of them may be empty.
    std::string QuestReward, QuestRewardValue, QuestIcon;
    // Either may be empty, and is tested before the call. They are left out of REFLECT below.
    std::function<void()> OnAccept, OnDecline;
    REFLECT(AskNewQuestItemModel, QuestName, QuestDescription, QuestReward, QuestRewardValue, QuestIcon)
};
class AskNewQuestItemView final : public TViewMono {
public:
    Ref<Text> txtQuestName, txtQuestDescription, txtQuestReward, txtQuestRewardValue;
    Ref<Button> btnAccept, btnDecline;
    Ref<Image> imgQuestIcon, imgRewardIcon;
    REFLECT(AskNewQuestItemView, txtQuestName, txtQuestDescription, txtQuestReward, txtQuestRewardValue, btnAccept,
            btnDecline, imgQuestIcon, imgRewardIcon)
};
class AskNewQuestItemPresenter final : public BaseUIItemPresenter<AskNewQuestItemView, AskNewQuestItemModel> {
public:
    void BindData(const AskNewQuestItemModel& model) override;
};

class NewQuestPopupView final : public BaseView {
public:
    Ref<AskNewQuestItemView> offer;
    REFLECT_DERIVED(NewQuestPopupView, BaseView, offer)
};
class NewQuestPopupPresenter final : public BasePopupPresenter<NewQuestPopupView, AskNewQuestItemModel> {
public:
    static constexpr PopupInfo Info{.Address = "NewQuestPopupView", .IsEnableBlur = false};

    void OnViewReady() override { offer.SetView(*View->offer); }
    Task<> BindData(const AskNewQuestItemModel& model) override;

private:
    // Held by value, so it lives exactly as long as the popup's presenter.
    AskNewQuestItemPresenter offer;
};

void InstallNewQuestPopup(Container& project); // opens for each ShowQuestInfoPopupSignal

} // namespace Game
