#include "Game/Play/Passes/PassEntries.h"

#include "Game/Rules/BattlePass/Signals.h"
#include "Game/Rules/EventPasses/ElitePassManager.h"
#include "Game/Rules/EventPasses/NewbieEventManager.h"
#include "Game/Rules/Notification/Signals.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Screens/EventPasses/NewbieEventPopup.h"
#include "Game/Screens/MailBox/MailBoxScreen.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

template<class T> T& Find() { return InjectionUtils::GetCurrentContainer().Resolve<T>(); }

} // namespace

void PassEntriesView::Awake() {
    BtnMail->OnClick.Add(
        [] { Find<ScreenManager>().OpenScreen<MailBoxScreenPresenter>(MailBoxScreenModel{}).Forget(); });
    btnBattlePassMileStone->Owner().Require<Button>().OnClick.Add(
        [] { Find<ScreenManager>().OpenScreen<BattlePassMileStoneScreenPresenter>().Forget(); });
}

void PassEntriesView::OnEnable() {
    SignalBus& signals = InjectionUtils::GetCurrentContainer().Signals();
    subscriptions += signals.Subscribe<RefreshNoticeSignal>([this] { ShowSeason(); });
    subscriptions += signals.Subscribe<BattlePassRolloverStartedSignal>([this] { ShowSeason(); });
    subscriptions += signals.Subscribe<RefreshNewbieEventButtonSignal>([this] { ShowEvents(); });
    ShowSeason();
    ShowEvents();
}

void PassEntriesView::ShowSeason() { btnBattlePassMileStone->Show(Find<BattlePassMileStoneManager>()); }

void PassEntriesView::ShowEvents() {
    const auto& events = Find<NewbieEventManager>();
    std::vector<NewbieEventButtonModel> buttons;
    for (const std::string& id : events.GetActiveEventIds()) {
        const EventPassRecord* event = events.GetRecord(id);
        if (event)
            buttons.push_back(
                {id, event->Name, event->IconAddressablePath, [](const std::string& chosen) {
                     Find<ScreenManager>().OpenScreen<NewbieEventPresenter>(NewbieEventModel{chosen}).Forget();
                 }});
    }
    newbieEventCollapsibleView->InitEvents(std::move(buttons));
}

namespace {

// Passes that were paid for in a run which ended before the player had them. The shop gives them at the next start.
class PaidPasses final : public IDataManagerLifecycle {
public:
    PaidPasses(ShopManager& shop, BattlePassMileStoneManager& seasons, const BattlePassMileStoneBlueprint& seasonTable,
               ElitePassManager& events, const ElitePassBlueprint& eventTable)
        : shop(shop), seasons(seasons), seasonTable(seasonTable), events(events), eventTable(eventTable) {}

    void OnDataInitialized() override {
        for (const auto& [id, season] : seasonTable) {
            shop.DeliverBy(season.PremiumPackageId, [this, id = id] { seasons.UnlockPremium(id, false); });
            shop.DeliverBy(season.PremiumPlusPackageId, [this, id = id] { seasons.UnlockPremium(id, true); });
        }
        for (const auto& [id, pass] : eventTable)
            shop.DeliverBy(pass.PackageId, [this, id = id] { events.Purchase(id); });
    }

private:
    ShopManager& shop;
    BattlePassMileStoneManager& seasons;
    const BattlePassMileStoneBlueprint& seasonTable;
    ElitePassManager& events;
    const ElitePassBlueprint& eventTable;
};

} // namespace

void InstallPassEntries(Container& project) {
    RegisterComponents<PassEntriesView>();
    project.Bind<PaidPasses>().NonLazy();
}

} // namespace Game
