#pragma once
// Which offers the player has, and when they open by themselves: after he has come to a new level, then at most once a
// day each, when he comes to the world and nobody fights.
//
//     offers.Verified("offer_traveller");                     // he may have it from now on
//     for (const auto& offer : offers.ActiveInterstitialOffers()) …
//
// An offer is over when all its packages are. The popups are named in the table "Interstitial".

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

struct ShopSpecialOfferModel { // of every offer's popup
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
    void RefreshInterstitialOffers(); // those whose packages are all over expire
    std::vector<Offer> ActiveInterstitialOffers() const;

    // ---- Their popups
    void ShowActiveInterstitialOfferInQueue(float delay); // one of them, unless he has seen one today
    void ShowInterstitialOfferAfterRespawn(bool isRevive) {
        if (!isRevive) ShowActiveInterstitialOfferInQueue(1);
    }
    QueueAction AddOfferViewToQueue(const Offer& offer, float delay); // null when there is nothing to sell
    void ShowInterstitialOffer(const Offer& offer);
    const ScreenClass& GetPresenterType(const InterstitialOffer& offer) const;
    std::function<bool()> IsFighting; // then no offer opens; set by whoever knows

    // ---- What is left of them
    bool IsPackageAvailable(const std::string& packageId) const;
    bool IsAnyPackageAvailable(const InterstitialOffer& offer) const { return GetActivePackageCount(offer) > 0; }
    int GetActivePackageCount(const InterstitialOffer& offer) const;
    bool AreAllPackagesExpired(const InterstitialOffer& offer) const;
    // Of the package that lasts longest; the greatest of all spans when one has no end.
    TimeSpan GetDisplayRemainingTime(const InterstitialOffer& offer) const;

private:
    bool IsPackageTimelineDisplayable(const std::string& packageId) const;
    TimeSpan GetPackageDisplayRemainingTime(TimeSpan remaining, const std::string& packageId) const;
    void ShowWhenQuiet(Offer offer, float delay);

    const InterstitialBlueprint& table;
    SignalBus& signals;
    GameQueueActionContext& queue;
    ScreenManager& screens;
    ShopManager& shop;
    IEventTimelineService* calendar;
    std::map<std::string, Subscription> waiting; // for the end of a fight
};

void InstallOffers(Container& project);

} // namespace Game
