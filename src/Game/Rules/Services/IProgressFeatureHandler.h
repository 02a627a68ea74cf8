#pragma once
// Handler that applies one `FeatureType` of the table "PlayerLevelProgress", such as an offer, a region or the newbie
// event. Bind it beside the manager of what it unlocks:
//
//     class InterstitialOfferUnlock final : public IProgressFeatureHandler {
//     public:
//         InterstitialOfferUnlock(InterstitialManager& offers, SignalBus& signals);
//         std::string_view FeatureType() const override { return "UnlockInterstitialOffer"; }
//         void Apply(const std::string& offerId) override;         // once for each row and player
//     };
//     project.BindInterfacesAndSelf<InterstitialOfferUnlock, IProgressFeatureHandler>();
//
// Features without a handler stay pending until a version of the game has one.

namespace Game {

class IProgressFeatureHandler {
public:
    virtual ~IProgressFeatureHandler() = default;
    virtual std::string_view FeatureType() const = 0;
    virtual void Apply(const std::string& featureValue) = 0;
};

} // namespace Game
