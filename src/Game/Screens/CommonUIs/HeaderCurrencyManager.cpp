/*
 * Shows the player's level, power and currencies above the screens and decides which of them each
 * screen gets. A change of screen or a manual signal leads to ShowCells, which creates, shows or
 * hides currency cells, and then to ShowWayToShop, which sets their shop buttons. Each cell
 * follows its balance in the wallet by itself. While a reward is flying, a cell can hold back the
 * new balance and count up to it on arrival.
 */
#include "Game/Screens/CommonUIs/HeaderCurrencyManager.h"

#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/CurrenciesHelper.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Screens/HeroScreens/HeroScreens.h"
#include "Game/Screens/PlayerProfile/PlayerProfileScreen.h"
#include "Kit/UIModule/OpensScreen.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {
// Used both to open the shop and to recognise it as the current screen.
constexpr std::string_view Shop = "ShopScreenPresenter";
}

// ---- Currency cell

void CurrencyPresenter::OnViewReady() {
    subscriptions += View->openShopBtn->OnClick.Subscribe([this] {
        if (View->more->IsSetActive()) OpenScreenByName(screens, Shop);
    });
}

void CurrencyPresenter::BindData(const std::string& currency) {
    // Creates a missing currency with 0, so that there is something to subscribe to before the
    // player first earns it.
    if (!wallet.HasCurrency(currency)) wallet.Add(currency, 0);
    View->imgIcon->Sprite = wallet.GetStaticData(currency).Icon;
    if (Currency* mine = wallet.Get(currency))
        subscriptions += mine->Subscribe([this](const Currency& now) {
            // The balance is recorded even while a reward is on its way, but the number changes
            // then only if none has been shown yet.
            balance = now.Get();
            if (!isWaiting || !shown) Count(balance);
        });
    // Registered once and kept when the cell is hidden, so showing it again does not register a
    // second target.
    if (!target) target = flights.RegisterAssetFlyingTarget(AssetDefaultType::Currency, currency, *this);
}

RectTransform* CurrencyPresenter::GetFlyTargetTransform() const {
    // Null unless the cell is visible, as a hidden icon is no place to fly to.
    return View && View->Owner().IsActive() ? &View->imgIcon->Transform() : nullptr;
}

void CurrencyPresenter::OnAssetFlyingComplete() {
    isWaiting = false;
    // With 100 shown and a balance of 150, the count from 100 to 150 starts here.
    if (shown && *shown != balance) Count(balance);
}

void CurrencyPresenter::Count(int value) {
    // `shown` becomes the new value at once, before the animation gets there. On the first call it
    // was empty, so `before` equals `value` and the number is written without counting.
    const int before = std::exchange(shown, value).value_or(value);
    counting.Kill(true); // completes the punch: stopped halfway, the number would stay enlarged
    if (before == value)
        View->currencyValue->Value = CurrenciesHelper::NumberFormat(value);
    else
        counting = DoCounting(*View->currencyValue, before, value, View->countAnimationParameter);
}

// A cell that is hidden while a reward flies to it keeps its old value until the reward arrives.
void CurrencyPresenter::Dispose() {
    // Has to come before Kill, which ends the count that is tested here. After a reset, the next
    // binding writes the balance directly.
    if (!isWaiting || counting.IsActive()) shown.reset();
    counting.Kill(true);
    BaseUIItemPresenter::Dispose();
}

void CurrencyTextPresenter::BindData(const std::string& currency) {
    if (!wallet.HasCurrency(currency)) wallet.Add(currency, 0);
    if (Currency* mine = wallet.Get(currency))
        subscriptions += mine->Subscribe([this](const Currency& now) {
            // Written at each change; unlike the cell above, this text does not wait for flying
            // rewards.
            View->txtValue->Value = Format("<sprite name=\"{0}\"> {1}", now.Id, CurrenciesHelper::ValueFormatted(now));
        });
}

// ---- Header bar

void HeaderCurrencyManager::OnConstructed(Container& services, UserDataManager& user, const UnlockManager& unlocks,
                                          ScreenManager& screens, const CurrencyHeaderBlueprint& table,
                                          const ResourceBlueprint& resources) {
    // Start uses these pointers without checking them, so this has to run first, and the objects
    // have to outlive the header.
    this->services = &services;
    this->user = &user;
    this->unlocks = &unlocks;
    this->screens = &screens;
    this->table = &table;
    this->resources = &resources;
}

void HeaderCurrencyManager::Start() {
    SignalBus& signals = services->Signals();
    subscriptions +=
        screens->CurrentActiveScreen.Subscribe([this](const auto& screen) { OnScreenChanged(screen.get()); });
    subscriptions += signals.Subscribe<HandleManuallyCurrencyHeaderSignal>(
        [this](const HandleManuallyCurrencyHeaderSignal& signal) { OnShowCurrencySignal(signal); });
    subscriptions += signals.Subscribe<ExpGainSignal>([this] { OnExpGain(); });
    // Passes earned and spent currency on as quest progress: earning 50 of a currency fires
    // EarnCurrency with its id and 50.
    subscriptions += signals.Subscribe<EarnCurrencySignal>([&signals](const EarnCurrencySignal& earned) {
        signals.Fire(
            TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::EarnCurrency, {earned.Id}, earned.Value});
    });
    subscriptions += signals.Subscribe<SpendCurrencySignal>([&signals](const SpendCurrencySignal& spent) {
        signals.Fire(
            TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::SpendCurrency, {spent.Id}, spent.Value});
    });
    subscriptions += user->UserName().Subscribe([this](const std::string& name) { TextUserName->Value = name; });
    subscriptions +=
        user->PlayerPower().Subscribe([this](int power) { TextPowerPoint->Value = std::to_string(power); });
    BtnProfile->OnClick.Add([this] { screens->OpenScreen<PlayerProfileScreenPresenter>().Forget(); });
    // Fills level and progress bar now, as the signal comes only with the next gain.
    OnExpGain();
}

void HeaderCurrencyManager::OnDestroy() {
    // Cleared first, so that no change of screen reaches the cells after they have left their
    // views.
    subscriptions.Clear();
    for (const auto& [id, cell] : cells) cell->LeaveView();
    for (const auto& [id, cell] : textCells) cell->LeaveView();
}

void HeaderCurrencyManager::OnScreenChanged(const IScreenPresenter* screen) {
    // A row in the table takes precedence over currencies set by signal; a screen with neither
    // gets no cells.
    const CurrencyHeaderRecord* row = screen ? table->TryGetValue(std::string(screen->Class().Name)) : nullptr;
    TopRectProfile->SetActive(row && (row->IsShowExp || row->IsShowPowerPoint));
    if (TopRectProfile->IsSetActive()) ShowSelectedHero(*portrait, *user);
    if (row) {
        ExpRoot->SetActive(row->IsShowExp);
        PowerRoot->SetActive(row->IsShowPowerPoint);
        ShowCells(cells, row->CurrencyNames);
        ShowCells(textCells, row->TextCurrencyNames);
    } else if (auto manual = manualLocations.find(screen ? screen->ScreenId() : ""); manual != manualLocations.end()) {
        ShowCells(cells, manual->second); // a screen above may have shown others, or none
    } else {
        ShowCells(cells, {});
        ShowCells(textCells, {});
    }
    ShowWayToShop();
}

void HeaderCurrencyManager::OnShowCurrencySignal(const HandleManuallyCurrencyHeaderSignal& signal) {
    if (signal.IsReturnToCurrentLocation) return OnScreenChanged(screens->CurrentActiveScreen.Get().get());
    // Remembered by location, so OnScreenChanged can restore the cells when the player comes back
    // to that screen.
    manualLocations[signal.Location] = signal.CurrencyNames;
    // An empty list asks for an empty header, so the profile and the text cells go too.
    if (signal.CurrencyNames.empty()) {
        TopRectProfile->SetActive(false);
        ShowCells(textCells, {});
    }
    ShowCells(cells, signal.CurrencyNames);
    ShowWayToShop();
}

// The way to the shop is offered on full screens only, and once the shop is unlocked.
void HeaderCurrencyManager::ShowWayToShop() const {
    const auto screen = screens->CurrentActiveScreen.Get();
    const bool isOpen = screen && !screen->Class().IsPopup && screen->Class().Name != Shop;
    // Runs after ShowCells, so that cells created there get the right button state as well.
    for (const auto& [id, cell] : cells) cell->View->more->SetActive(isOpen && unlocks->IsFeatureUnlocked("shop"));
}

// Brings the cells in line with `ids`. If gold and gems are shown and gems and wood are wanted,
// gold is hidden, gems stay untouched and wood is created and shown. Hidden cells stay in the map
// for reuse.
template<class P> void HeaderCurrencyManager::ShowCells(Cells<P>& cells, const std::vector<std::string>& ids) {
    for (const std::string& id : ids) {
        // Ids that the resource table does not know are skipped and get no cell.
        if (cells.contains(id) || !resources->ContainsKey(id)) continue;
        auto cell = services->Create<P>();
        cell->SetView(currencyParent);
        // Starts hidden, so that the loop below sees a difference and calls Show; a cell that is
        // already active would be passed over unbound.
        cell->SetActiveView(false);
        cells[id] = std::move(cell);
    }
    for (const auto& [id, cell] : cells) {
        const bool isWanted = std::ranges::find(ids, id) != ids.end();
        // A cell already in the wanted state is left alone, which avoids binding it, and so
        // subscribing to the wallet, a second time.
        if (cell->View->Owner().IsSetActive() == isWanted) continue;
        cell->SetActiveView(isWanted);
        isWanted ? cell->Show(id) : cell->Dispose();
    }
}

void HeaderCurrencyManager::OnExpGain() const {
    ExpProgressBar->FillAmount = user->GetCurrentExpPercentValue();
    TextLevel->Value = std::to_string(user->PlayerLevelValue());
}

void InstallCommonUIs(Container&) { RegisterComponents<CurrencyTextView, CurrencyView, HeaderCurrencyManager>(); }

} // namespace Game
