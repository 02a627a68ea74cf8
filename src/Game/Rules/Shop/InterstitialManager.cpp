/*
 * Leads special offers from unlocking to purchase or expiry and decides when their popups appear.
 * OnDataInitialized must run first, because it links saved offers to their table rows, which later
 * methods read. Verified activates an offer, MarkPurchasedOffer and RefreshInterstitialOffers end
 * it, and the shop is asked which of its packages can still be bought. Automatic popups pass
 * through ShowWhenQuiet, which waits for the end of a fight, and then AddOfferViewToQueue; a click
 * opens the screen directly.
 */
#include "Game/Rules/Shop/InterstitialManager.h"

#include "Engine/Async/Timers.h"
#include "Engine/Base/Log.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Game/Rules/Services/IProgressFeatureHandler.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Kit/UIModule/SceneDirector.h"

namespace Game {

SAVED_RECORD(InterstitialData)

namespace {

constexpr TimeSpan NoEnd{std::numeric_limits<int64_t>::max()};

// The result is a view into the same text, so it lives no longer than its source. Only spaces are
// cut, not tabs.
std::string_view WithoutSpaces(std::string_view text) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    return text;
}

} // namespace

void InterstitialManager::OnDataInitialized() {
    auto& offers = Data->InterstitialOffers;
    for (const auto& [id, row] : table) {
        // Creates an empty entry for an offer that is new in the table; a saved one keeps its
        // state and only gets its row.
        Offer& offer = offers[id];
        if (!offer) offer = std::make_shared<InterstitialOffer>();
        offer->StaticData = &row;
    }
    // An offer that still has no row is dropped, since other methods read StaticData without
    // checking. The loop advances by hand because erase already returns the next position.
    for (auto offer = offers.begin(); offer != offers.end();) {
        if (offer->second && offer->second->StaticData)
            ++offer;
        else
            offer = offers.erase(offer);
    }
    waiting.clear();
}

void InterstitialManager::Verified(const std::string& offerId) {
    if (auto found = Data->InterstitialOffers.find(offerId); found != Data->InterstitialOffers.end()) {
        // A copy of the shared pointer, which the timer's callback also captures, so the offer
        // stays alive until the popup is handled.
        const Offer offer = found->second;
        offer->State = InterstitialOfferState::Active;
        for (const std::string& id : offer->StaticData->ExchangePackageName) {
            const auto package = shop.QueryExchangePackage(id);
            // Packages that are not unlocked by default stay locked here. This must precede the
            // check below, which counts only unlocked packages.
            if (package && package->Record->DefaultUnlock) shop.UnlockExchangePackage(id);
        }
        // Behind the level-up popup that comes with the unlock.
        if (IsAnyPackageAvailable(*offer))
            waiting[offerId] = Timer::NextFrame([this, offer] { ShowWhenQuiet(offer, 0); });
    }
    // Runs even for an unknown id. An offer activated above whose packages are all over expires at
    // once.
    RefreshInterstitialOffers();
}

void InterstitialManager::MarkPurchasedOffer(const std::string& offerId) {
    auto found = Data->InterstitialOffers.find(offerId);
    if (found == Data->InterstitialOffers.end()) return;
    InterstitialOffer& offer = *found->second;
    // Counts purchases, not different packages: with 3 packages in the offer, the third purchase
    // closes it.
    if (++offer.PurchasedAmount == static_cast<int>(offer.StaticData->ExchangePackageName.size()))
        offer.State = InterstitialOfferState::Purchased;
}

void InterstitialManager::RefreshInterstitialOffers() {
    for (auto& [id, offer] : Data->InterstitialOffers) {
        // Only active offers can expire; the other states are left alone.
        if (offer->State == InterstitialOfferState::Active && AreAllPackagesExpired(*offer))
            offer->State = InterstitialOfferState::Expired;
    }
}

std::vector<Offer> InterstitialManager::ActiveInterstitialOffers() const {
    std::vector<Offer> active;
    for (const auto& [id, offer] : Data->InterstitialOffers) {
        // The state alone is not enough: an offer can be active while its packages are sold out or
        // locked.
        if (offer->State == InterstitialOfferState::Active && IsAnyPackageAvailable(*offer)) active.push_back(offer);
    }
    return active;
}

// ---- Popups

// One popup a day: the offer that was not shown for the longest time.
void InterstitialManager::ShowActiveInterstitialOfferInQueue(float delay) {
    // Expired offers must leave the active state before the list is made.
    RefreshInterstitialOffers();
    const auto isOfToday = [today = Clock::Now().Date()](const auto& known) {
        return known.second->LastAutoShow.Date() == today;
    };
    const std::vector<Offer> offers = ActiveInterstitialOffers();
    // Looks at all offers, not just active ones, so a popup queued by Verified also uses up the
    // day.
    if (offers.empty() || std::ranges::any_of(Data->InterstitialOffers, isOfToday)) return;
    // The earliest LastAutoShow wins; of equal ones, the first in the list.
    ShowWhenQuiet(*std::ranges::min_element(offers, {}, &InterstitialOffer::LastAutoShow), delay);
}

void InterstitialManager::ShowWhenQuiet(Offer offer, float delay) {
    const std::string id = offer->StaticData->Id;
    // Without an IsFighting callback the game counts as quiet.
    if (!IsFighting || !IsFighting()) {
        AddOfferViewToQueue(offer, delay);
        return;
    }
    // Asks again each second: true keeps the timer going, false ends it once the popup is queued.
    // The entry is keyed by offer, so a new wait replaces the old one.
    waiting[id] = Timer::Every(1, [this, offer, delay] {
        if (IsFighting && IsFighting()) return true;
        AddOfferViewToQueue(offer, delay);
        return false;
    });
}

// Returns null if nothing was queued.
QueueAction InterstitialManager::AddOfferViewToQueue(const Offer& offer, float delay) {
    if (!offer || !offer->StaticData) {
        Log::Warning("AddOfferViewToQueue: offer or StaticData is null, skipping");
        return nullptr;
    }
    const InterstitialRecord& row = *offer->StaticData;
    if (row.ExchangePackageName.empty()) {
        Log::Warning("AddOfferViewToQueue: ExchangePackageName is null or empty, skipping");
        return nullptr;
    }
    // Checked again here, because packages may have been bought or run out during the wait.
    if (!IsAnyPackageAvailable(*offer)) return nullptr;
    // Set when the popup is queued, not when it is seen. The daily limit and the choice of the
    // next offer both read it.
    offer->LastAutoShow = Clock::Now();
    signals.Fire(ShowInterstitialOfferSignal{offer.get(), row.ExchangePackageName.front(),
                                             ShowInterstitialOfferSignal::AutoShow});
    return queue.AddScreenToQueueActionCustom(GetPresenterType(*offer), ShopSpecialOfferModel{offer},
                                              row.PrefabAddressablePath, row.Id,
                                              SceneDirector::CurrentSceneName + "/MainScreenView", delay);
}

void InterstitialManager::ShowInterstitialOffer(const Offer& offer) {
    // If nothing is left to buy, no screen opens; the states are updated first, then the signal
    // lets the button follow.
    if (!IsAnyPackageAvailable(*offer)) {
        RefreshInterstitialOffers();
        return signals.Fire(RefreshInterstitialOfferButtonSignal{});
    }
    const InterstitialRecord& row = *offer->StaticData;
    // Taking the first package is valid, because an available package means the list is not empty.
    // LastAutoShow stays as it is, so a click does not use up the daily popup.
    signals.Fire(ShowInterstitialOfferSignal{offer.get(), row.ExchangePackageName.front(),
                                             ShowInterstitialOfferSignal::ClickOpen});
    screens.OpenScreen(GetPresenterType(*offer), ShopSpecialOfferModel{offer}, row.PrefabAddressablePath).Forget();
}

const ScreenClass& InterstitialManager::GetPresenterType(const InterstitialOffer& offer) const {
    // Spaces around the name in the table would otherwise make the lookup fail.
    const std::string_view name = WithoutSpaces(offer.StaticData->PresenterType);
    if (name.empty())
        Log::Warning("GetPresenterType: PresenterType is empty for offer {0}", offer.StaticData->Id);
    else if (const ScreenClass* screen = ScreenClass::Find(name))
        return *screen;
    else
        Log::Error("GetPresenterType: Failed to find type {0} for offer {1}", name, offer.StaticData->Id);
    // Reached with an empty or unknown name. A screen class with this name must exist, since the
    // result is returned by reference.
    return *ScreenClass::Find("ShopSpecialOfferPresenter");
}

// ---- Remaining packages

bool InterstitialManager::IsPackageAvailable(const std::string& packageId) const {
    const auto package = shop.QueryExchangePackage(packageId);
    // Must be known to the shop, unlocked and not over.
    return package && package->IsUnlocked && !shop.IsOver(*package);
}

int InterstitialManager::GetActivePackageCount(const InterstitialOffer& offer) const {
    if (!offer.StaticData) return 0;
    return static_cast<int>(std::ranges::count_if(offer.StaticData->ExchangePackageName,
                                                  [&](const std::string& id) { return IsPackageAvailable(id); }));
}

// A locked package keeps the offer alive, as it may still be unlocked, while an unknown one does
// not count. With one package expired and one locked, the answer is false.
bool InterstitialManager::AreAllPackagesExpired(const InterstitialOffer& offer) const {
    return std::ranges::none_of(offer.StaticData->ExchangePackageName, [&](const std::string& id) {
        const auto package = shop.QueryExchangePackage(id);
        return package && (!package->IsUnlocked || !package->IsExpired());
    });
}

TimeSpan InterstitialManager::GetDisplayRemainingTime(const InterstitialOffer& offer) const {
    if (!offer.StaticData) return NoEnd;
    std::optional<TimeSpan> longest;
    for (const std::string& id : offer.StaticData->ExchangePackageName) {
        if (!IsPackageAvailable(id)) continue;
        const auto package = shop.QueryExchangePackage(id);
        const TimeSpan left = GetPackageDisplayRemainingTime(package->RemainingTime(), package->Record->PackageId);
        // The offer lasts as long as its longest available package: 2 and 5 hours left show 5.
        if (!longest || left > *longest) longest = left;
    }
    return longest.value_or(NoEnd);
}

// The calendar can only shorten the time. With 10 hours left and a display end in 3, the result is
// 3 hours; if that end has passed, it stays 10.
TimeSpan InterstitialManager::GetPackageDisplayRemainingTime(TimeSpan remaining, const std::string& packageId) const {
    if (!calendar || !calendar->HasEvent(packageId)) return remaining;
    const EventTimelineState state = calendar->GetState(packageId);
    if (!state.IsDisplayable || !state.CurrentDisplayEndUtc) return remaining;
    // Uses the calendar's own clock, so both times are UTC and from one source.
    const TimeSpan shown = *state.CurrentDisplayEndUtc - calendar->UtcNow();
    return shown.Ticks > 0 ? std::min(shown, remaining) : remaining;
}

// ---- Unlocking by player level

namespace {

// Lets player progress activate an offer: the id it is given goes straight to Verified.
class InterstitialOfferUnlock final : public IProgressFeatureHandler {
public:
    InterstitialOfferUnlock(InterstitialManager& offers, SignalBus& signals) : offers(offers), signals(signals) {}
    std::string_view FeatureType() const override { return "UnlockInterstitialOffer"; }
    void Apply(const std::string& offerId) override {
        offers.Verified(offerId);
        // Fired after Verified, so listeners find the new state.
        signals.Fire(RefreshInterstitialOfferButtonSignal{});
    }

private:
    InterstitialManager& offers;
    SignalBus& signals;
};

} // namespace

void InstallOffers(Container& project) {
    project.DeclareSignal<ShowInterstitialOfferSignal, RefreshInterstitialOfferButtonSignal>();
    // NonLazy creates the manager without waiting for something to request it.
    project.Bind<InterstitialManager>().NonLazy();
    project.BindInterfacesAndSelf<InterstitialOfferUnlock, IProgressFeatureHandler>();
}

} // namespace Game
