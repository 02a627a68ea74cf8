/*
 * Fills the main screen's battle pass button and its list of event buttons, and tells the shop
 * what to grant for each pass package. Enabling the view subscribes it to three signals and draws
 * both parts; a later signal redraws only its own part from the managers' current state. The
 * callback stored with an event button opens the screen for that kind of pass. PaidPasses works
 * apart from the view and needs no screen.
 */
#include "Game/Play/Passes/PassEntries.h"

#include "Game/Rules/BattlePass/Signals.h"
#include "Game/Rules/EventPasses/ElitePassManager.h"
#include "Game/Rules/EventPasses/NewbieEventManager.h"
#include "Game/Rules/Notification/Signals.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Screens/EventPassScreens/NewbieEventPopup.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// Stores addresses only, so the five objects must outlive the view. OnEnable uses these pointers
// at once and therefore has to run later.
void PassEntriesView::OnConstructed(SignalBus& signals, BattlePassMileStoneManager& seasons,
                                    NewbieEventManager& newbieEvents, ElitePassManager& elitePasses,
                                    ScreenManager& screens) {
    this->signals = &signals;
    this->seasons = &seasons;
    this->newbieEvents = &newbieEvents;
    this->elitePasses = &elitePasses;
    this->screens = &screens;
}

void PassEntriesView::OnEnable() {
    subscriptions += signals->Subscribe<RefreshNoticeSignal>([this] { ShowSeason(); });
    subscriptions += signals->Subscribe<BattlePassRolloverStartedSignal>([this] { ShowSeason(); });
    subscriptions += signals->Subscribe<RefreshNewbieEventButtonSignal>([this] { ShowEvents(); });
    // The signals report later changes only; without these two calls both parts would wait for the
    // first one.
    ShowSeason();
    ShowEvents();
}

void PassEntriesView::ShowSeason() { btnBattlePassMileStone->Show(*seasons); }

// The elite pass is shown only after the newbie event has started, to keep the screen simple for new players.
void PassEntriesView::ShowEvents() {
    std::vector<NewbieEventButtonModel> buttons;
    // An id without a record adds no button. The model keeps the manager's address, not a copy.
    auto add = [&](const EventPassManager& passes, const std::string& id, const char* notice, auto open) {
        if (const EventPassRecord* event = passes.GetRecord(id))
            buttons.push_back({&passes, id, event->Name, event->IconAddressablePath, notice, open});
    };
    for (const std::string& id : newbieEvents->GetActiveEventIds()) {
        add(*newbieEvents, id, "newbieEvent", [this](const std::string& chosen) {
            screens->OpenScreen<NewbieEventPresenter>(NewbieEventModel{chosen}).Forget();
        });
    }
    for (const auto& [id, event] : elitePasses->Blueprint) {
        if (newbieEvents->GetStartedEventIds().empty() || !elitePasses->IsEventDisplayable(id)) continue;
        add(*elitePasses, id, "elitePass", [this](const std::string& chosen) {
            screens->OpenScreen<ElitePassPresenter>(ElitePassModel{chosen}).Forget();
        });
    }
    // Newbie events come first, then elite passes. The list is handed over even when it is empty.
    newbieEventCollapsibleView->InitEvents(std::move(buttons));
}

namespace {

// Delivers passes that were paid for but not granted before the game ended: the shop calls these functions at the next
// start.
class PaidPasses final : public IDataManagerLifecycle {
public:
    PaidPasses(ShopManager& shop, BattlePassMileStoneManager& seasons, const BattlePassMileStoneBlueprint& seasonTable,
               ElitePassManager& events, const ElitePassBlueprint& eventTable)
        : shop(shop), seasons(seasons), seasonTable(seasonTable), events(events), eventTable(eventTable) {}

    void OnDataInitialized() override {
        for (const auto& [id, season] : seasonTable) {
            // Both packages unlock the same season; only the flag differs. The callback may run
            // after this loop, so it holds its own copy of the id.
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

void InstallPasses(Container& project) {
    RegisterComponents<PassEntriesView>();
    // Nothing asks for PaidPasses by type, so it must be created without a request.
    project.Bind<PaidPasses>().NonLazy();
}

} // namespace Game
