/*
 * Listens for quest signals and turns each into a popup with two answers. QuestOffers builds a
 * model from the quest record and opens the popup with it; the popup wraps both callbacks so that
 * it closes itself before it passes the answer on. The item presenter then writes the model to the
 * view and fires whichever callback belongs to the tapped button.
 */
#include "Game/Screens/QuestScreens/NewQuestPopup.h"

#include "Game/Rules/QuestModule/QuestProviders.h"
#include "Game/Rules/Services/AssetService.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

void AskNewQuestItemPresenter::BindData(const AskNewQuestItemModel& model) {
    // The callback is copied out of the model, which is a reference and may be gone by the time of
    // the tap.
    subscriptions += View->btnAccept->OnClick.Subscribe([onAccept = model.OnAccept] {
        if (onAccept) onAccept();
    });
    subscriptions += View->btnDecline->OnClick.Subscribe([onDecline = model.OnDecline] {
        if (onDecline) onDecline();
    });
    Localize(View->txtQuestName, DefaultTable, model.QuestName);
    Localize(View->txtQuestDescription, DefaultTable, model.QuestDescription);
    View->txtQuestRewardValue->Value = model.QuestRewardValue;
    // An empty path leaves the sprite that the layout already has.
    if (!model.QuestIcon.empty()) View->imgQuestIcon->Sprite = model.QuestIcon;
    if (!model.QuestReward.empty()) View->imgRewardIcon->Sprite = model.QuestReward;
}

Task<> NewQuestPopupPresenter::BindData(const AskNewQuestItemModel& model) {
    // A copy, because the callbacks are replaced while the caller's model is const. The original
    // callbacks live on inside the new ones.
    AskNewQuestItemModel answers = model;
    answers.OnAccept = [this, onAccept = model.OnAccept] {
        if (!IsOpened()) return; // ignore taps while closing
        CloseView();
        if (onAccept) onAccept();
    };
    answers.OnDecline = [this, onDecline = model.OnDecline] {
        CloseView();
        if (onDecline) onDecline();
    };
    offer.Show(answers);
    return {};
}

namespace {

class QuestOffers final : public IInitializable {
public:
    QuestOffers(SignalBus& signals, ScreenManager& screens, QuestProviderServices& providers,
                const AssetService& assets)
        : signals(signals), screens(screens), providers(providers), assets(assets) {}

    void Initialize() override {
        heard = signals.Subscribe<ShowQuestInfoPopupSignal>(
            [this](const ShowQuestInfoPopupSignal& news) { Offer(*news.BaseQuestRecord, news.Portrait); });
    }

private:
    void Offer(const BaseQuestRecord& quest, const std::string& portrait) {
        // The cast decides the type: a SideQuestRecord is offered as a side quest, other records
        // as a main quest.
        const auto* favour = dynamic_cast<const SideQuestRecord*>(&quest);
        const auto type = favour ? QuestProviderType::Side : QuestProviderType::Main;
        // The quest must have at least one task, since the first one supplies the description.
        const BaseTaskRecord& task = *quest.Tasks().front();
        // The title is the quest's description for a side quest and the first task's name
        // otherwise.
        AskNewQuestItemModel model{favour ? favour->QuestDescription : task.TaskName, task.Description};
        // A portrait from the signal takes precedence over the quest's icon, with "|round" added
        // to its path.
        model.QuestIcon = portrait.empty() ? quest.QuestIcon : portrait + "|round";
        // The first reward alone is shown. Without rewards both fields stay empty, which clears
        // the value and leaves the icon untouched.
        if (!quest.QuestRewardRecords.empty()) {
            const QuestRewardRecord& reward = quest.QuestRewardRecords.front();
            model.QuestReward = assets.GetIconPath(reward.QuestRewardId, reward.QuestRewardType);
            model.QuestRewardValue = std::to_string(reward.QuestRewardValue);
        }
        // The id is copied, so the record need not outlive the popup. OnDecline stays empty:
        // declining just closes the popup.
        model.OnAccept = [this, type, id = quest.Id] { providers.StartQuest(type, id); };
        screens.OpenScreen<NewQuestPopupPresenter>(model).Forget();
    }

    SignalBus& signals;
    ScreenManager& screens;
    QuestProviderServices& providers;
    const AssetService& assets;
    Subscription heard;
};

} // namespace

void InstallNewQuestPopup(Container& project) {
    RegisterComponents<AskNewQuestItemView, NewQuestPopupView>();
    RegisterScreens<NewQuestPopupPresenter>();
    // Nothing asks for QuestOffers, which is hidden in this file, so without NonLazy no one would
    // create it and the signals would go unheard.
    project.Bind<QuestOffers>().NonLazy();
}

} // namespace Game
