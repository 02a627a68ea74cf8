#pragma once
// Opens one kind of thing to the player when he has come so far: an offer, a region, his first week. Rows of the table
// "PlayerLevelProgress" name the kind in FeatureType. Whoever owns such things binds a handler beside them:
//
//     class InterstitialOfferUnlock final : public IProgressFeatureHandler {
//     public:
//         InterstitialOfferUnlock(InterstitialManager& offers, SignalBus& signals);
//         std::string_view FeatureType() const override { return "UnlockInterstitialOffer"; }
//         void Apply(const std::string& offerId) override;         // once for each row and player
//     };
//     project.BindInterfacesAndSelf<InterstitialOfferUnlock, IProgressFeatureHandler>();
//
// A kind that nobody handles waits for the version of the game that can.

namespace Game {

class IProgressFeatureHandler {
public:
    virtual ~IProgressFeatureHandler() = default;
    virtual std::string_view FeatureType() const = 0;
    virtual void Apply(const std::string& featureValue) = 0;
};

} // namespace Game
