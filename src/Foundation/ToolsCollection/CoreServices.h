#pragma once
// The everyday ways to pay and to earn: currency from the wallet, real money, advertisements, and nothing at all.

#include "Engine/Inject/Container.h"
#include "Foundation/ToolsCollection/Requirements.h"

namespace Foundation {

class WalletManager;

// What prices need of the advertising network.
class IRewardedAds {
public:
    virtual ~IRewardedAds() = default;
    virtual bool IsAdsInitialized() const = 0;
    virtual bool IsRewardedAdReady(const std::string& placement) const = 0;
    // One of the two is called when it closes: the reward was earned, or it was not.
    virtual void ShowRewardedAd(const std::string& placement, std::function<void()> onCompleted,
                                std::function<void()> onFailed) = 0;
};

// What prices need of the phone's store.
class IProductStore {
public:
    virtual ~IProductStore() = default;
    virtual bool IsProductAvailable(const std::string& productId) const = 0;
    virtual Task<> PurchaseProduct(std::string productId) = 0; // throws when it was not bought
    // He has his goods. Until then the store keeps the order open, and a later run of the game can go on with it.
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

// Without a store nothing can be bought. The amount is only the price on the label: one payment buys the product once,
// and of several purchases in a row some could fail when the others have cost money.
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

// A price of 3 is three advertisements, and each payment is one of them.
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

// The same for what was dug out of the ground; of a mineral that nobody has yet there is 0.
class GatherRequirementValidator : public WalletRequirementValidator {
public:
    using WalletRequirementValidator::WalletRequirementValidator;
    std::string_view Type() const override { return "gather_mine"; }
    bool IsMet(const RequirementsRecord& record) const override { return IRequirementValidator::IsMet(record); }
};

void BindCoreServices(Container& container);

} // namespace Foundation
