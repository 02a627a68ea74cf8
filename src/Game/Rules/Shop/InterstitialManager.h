#pragma once
// Interstitial offers. An offer's popup opens when the offer is unlocked; after that at most one popup a day, for all
// offers together. Never during a fight.
//
//     offers.Verified("offer_traveller");                     // unlocks the offer
//     for (const auto& offer : offers.ActiveInterstitialOffers()) …
//
// An offer ends when all its packages have ended. The table "Interstitial" names the popups.

#include "Game/Rules/Shop/Signals.h"
#include "Kit/DataManager/BaseDataManager.h"
#include "Kit/UIModule/DeferredActions.h"

namespace Game {

class IEventTimelineService;
class ShopManager;

using Offer = std::shared_ptr<InterstitialOffer>;

struct InterstitialData {
    OrderedMap<std::string, Offer> InterstitialOffers;
    REFLECT(InterstitialData, InterstitialOffers)
};

struct ShopSpecialOfferModel { // model of every offer's popup
    Game::Offer Offer;
};

class InterstitialManager final : public BaseDataManager<InterstitialData> {
public:
    InterstitialManager(const InterstitialBlueprint& table, SignalBus& signals, GameQueueActionContext& queue,
                        ScreenManager& screens, ShopManager& shop, IEventTimelineService* calendar)
        : table(table), signals(signals), queue(queue), screens(screens), shop(shop), calendar(calendar) {}
    void OnDataInitialized() override;

    void Verified(const std::string& offerId);
    void MarkPurchasedOffer(const std::string& offerId);
    void RefreshInterstitialOffers(); // ends offers without available packages
    std::vector<Offer> ActiveInterstitialOffers() const;

    // ---- Popups
    void ShowActiveInterstitialOfferInQueue(float delay); // one offer, at most once a day
    void ShowInterstitialOfferAfterRespawn(bool isRevive) {
        if (!isRevive) ShowActiveInterstitialOfferInQueue(1);
    }
    QueueAction AddOfferViewToQueue(const Offer& offer, float delay); // null: nothing to sell
    void ShowInterstitialOffer(const Offer& offer);
    const ScreenClass& GetPresenterType(const InterstitialOffer& offer) const;
    std::function<bool()> IsFighting; // if set, no offer opens while it returns true

    // ---- Remaining packages
    bool IsPackageAvailable(const std::string& packageId) const;
    bool IsAnyPackageAvailable(const InterstitialOffer& offer) const { return GetActivePackageCount(offer) > 0; }
    int GetActivePackageCount(const InterstitialOffer& offer) const;
    bool AreAllPackagesExpired(const InterstitialOffer& offer) const;
    // Remaining time of the package that lasts longest; TimeSpan's maximum when one has no end.
    TimeSpan GetDisplayRemainingTime(const InterstitialOffer& offer) const;

private:
    TimeSpan GetPackageDisplayRemainingTime(TimeSpan remaining, const std::string& packageId) const;
    void ShowWhenQuiet(Offer offer, float delay);

    const InterstitialBlueprint& table;
    SignalBus& signals;
    GameQueueActionContext& queue;
    ScreenManager& screens;
    ShopManager& shop;
    IEventTimelineService* calendar;
    std::map<std::string, Subscription> waiting; // until the end of a fight
};

void InstallOffers(Container& project);

} // namespace Game
