#pragma once
// Built-in payment and payout services: wallet currency, real money (IAP), rewarded advertisements, free.

#include "Engine/Inject/Container.h"
#include "Foundation/ToolsCollection/Requirements.h"

namespace Foundation {

class WalletManager;

// Interface to the advertising network.
class IRewardedAds {
public:
    virtual ~IRewardedAds() = default;
    virtual bool IsAdsInitialized() const = 0;
    virtual bool IsRewardedAdReady(const std::string& placement) const = 0;
    // When the advertisement closes, one callback is called: onCompleted if the reward was earned, else onFailed.
    virtual void ShowRewardedAd(const std::string& placement, std::function<void()> onCompleted,
                                std::function<void()> onFailed) = 0;
};

// Interface to the phone's store.
class IProductStore {
public:
    virtual ~IProductStore() = default;
    virtual bool IsProductAvailable(const std::string& productId) const = 0;
    virtual Task<> PurchaseProduct(std::string productId) = 0; // throws if the purchase fails or is cancelled
    // Called when the goods have been granted and saved. Until then the store keeps the order open,
    // so that it can be completed in a later run.
    virtual void ConfirmPurchase(const std::string&) {}
};

struct AdsRewardedFailedException : Error {
    AdsRewardedFailedException() : Error("The advertisement was closed without its reward") {}
};

class WalletPaymentService : public IPaymentService {
public:
    explicit WalletPaymentService(WalletManager& wallet) : wallet(wallet) {}
    std::string_view PaymentType() const override { return PaymentTypes::Currency; }
    bool VerifyCost(const std::string& currencyId, float value) const override;
    Task<float> MakePayment(std::string currencyId, float value) override;
    bool CanGiveBack() const override { return true; }
    void GiveBack(const std::string& currencyId, float value) override;

private:
    WalletManager& wallet;
};

// Pays with real money; unavailable without a store. The amount is only the displayed price: one payment buys the
// product once. No repeated purchases, because some could fail after others have been charged.
class IAPPaymentService : public IPaymentService {
public:
    explicit IAPPaymentService(IProductStore* store) : store(store) {}
    std::string_view PaymentType() const override { return PaymentTypes::IAP; }
    bool VerifyCost(const std::string& productId, float) const override {
        return store && store->IsProductAvailable(productId);
    }
    Task<float> MakePayment(std::string productId, float value) override;
    void Settle(const std::string& productId) override { store->ConfirmPurchase(productId); }
    bool CanRepeat() const override { return false; }

private:
    IProductStore* store;
};

// Pays by watching rewarded advertisements: a price of 3 takes three, one per payment.
class AdsPaymentService : public IPaymentService {
public:
    explicit AdsPaymentService(IRewardedAds* ads) : ads(ads) {}
    std::string_view PaymentType() const override { return PaymentTypes::Ads; }
    bool Available(const std::string& placement) const override {
        return ads && ads->IsAdsInitialized() && ads->IsRewardedAdReady(placement);
    }
    bool VerifyCost(const std::string& placement, float) const override {
        return ads && ads->IsRewardedAdReady(placement);
    }
    Task<float> MakePayment(std::string placement, float value) override;

private:
    IRewardedAds* ads;
};

class FreePaymentService : public IPaymentService {
public:
    std::string_view PaymentType() const override { return PaymentTypes::Free; }
    bool VerifyCost(const std::string&, float) const override { return true; }
    Task<float> MakePayment(std::string, float) override { co_return 0; }
    bool CanGiveBack() const override { return true; }
};

class WalletPayoutService : public IPayoutService {
public:
    explicit WalletPayoutService(WalletManager& wallet) : wallet(wallet) {}
    std::string_view AssetType() const override { return AssetDefaultType::Currency; }
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string location) override;

private:
    WalletManager& wallet;
};

class WalletRequirementValidator : public IRequirementValidator {
public:
    explicit WalletRequirementValidator(WalletManager& wallet) : wallet(wallet) {}
    std::string_view Type() const override { return PaymentTypes::Currency; }
    int CurrentValue(const RequirementsRecord& record) const override;
    bool IsMet(const RequirementsRecord& record) const override;

private:
    WalletManager& wallet;
};

// Requirement for minerals that were mined. Checks the balance as a number, so an unknown mineral counts as 0.
class GatherRequirementValidator : public WalletRequirementValidator {
public:
    using WalletRequirementValidator::WalletRequirementValidator;
    std::string_view Type() const override { return "gather_mine"; }
    bool IsMet(const RequirementsRecord& record) const override { return IRequirementValidator::IsMet(record); }
};

void BindCoreServices(Container& container);

} // namespace Foundation
