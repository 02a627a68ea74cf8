#pragma once
// Interstitial offers: several packages sold in one popup that opens by itself.

#include "Engine/Base/Clock.h"
#include "Game/Data/Blueprints/Shop.h"

namespace Game {

enum class InterstitialOfferState { InActive, Active, Expired, Purchased };
REFLECT_ENUM(InterstitialOfferState, InActive, Active, Expired, Purchased)

struct InterstitialOffer {
    InterstitialOfferState State = InterstitialOfferState::InActive;
    int PurchasedAmount = 0;
    DateTime LastAutoShow; // local
    REFLECT(InterstitialOffer, State, PurchasedAmount, LastAutoShow)

    const InterstitialRecord* StaticData = nullptr;
};

struct ShowInterstitialOfferSignal {
    static constexpr auto AutoShow = "auto_show", ClickOpen = "click_open", ClickNext = "click_next";
    const InterstitialOffer* Offer = nullptr;
    std::string PackageId, ActionType;
};
struct RefreshInterstitialOfferButtonSignal {}; // the offers' buttons have to be updated

} // namespace Game
