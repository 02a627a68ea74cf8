#pragma once
// Offers that come for a time: a few packages of the shop, sold together in a popup.

#include "Engine/Base/Reflect.h"

namespace Game {

struct InterstitialRecord { // a row of the table "Interstitial"
    std::string Id;
    std::vector<std::string> ExchangePackageName; // the first one leads
    REFLECT(InterstitialRecord, Id, ExchangePackageName)
};
struct InterstitialOffer {
    const InterstitialRecord* StaticData = nullptr;
};
struct ShowInterstitialOfferSignal {
    static constexpr auto AutoShow = "auto_show", ClickOpen = "click_open", ClickNext = "click_next";
    const InterstitialOffer* Offer = nullptr;
    std::string PackageId, ActionType;
};

} // namespace Game
