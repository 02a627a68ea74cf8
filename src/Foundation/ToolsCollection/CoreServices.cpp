/*
 * Connects payments, payouts and requirement checks to the wallet, the store and rewarded ads.
 * Prices and rewards arrive as floats and are converted to whole numbers before they reach a
 * balance. Each group of services is bound to its common interface at the end.
 */
#include "Foundation/ToolsCollection/CoreServices.h"

#include "Engine/Base/Math.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Foundation {

bool WalletPaymentService::VerifyCost(const std::string& currencyId, float value) const {
    constexpr float TooMuch = 2147483648.f; // beyond the range of a balance (int)
    // The range is tested first, so that ToInt never gets a value too large for an int. 2147483648
    // itself is already refused.
    return value < TooMuch && wallet.CanPay(currencyId, ToInt(value));
}
Task<float> WalletPaymentService::MakePayment(std::string currencyId, float value) {
    co_return static_cast<float>(wallet.TryPay(currencyId, ToInt(value)));
}
void WalletPaymentService::GiveBack(const std::string& currencyId, float value) {
    if (Currency* currency = wallet.Get(currencyId)) currency->GiveBack(ToInt(value));
}

Task<float> IAPPaymentService::MakePayment(std::string productId, float) {
    co_await store->PurchaseProduct(productId);
    // Reached only if the purchase hasn't thrown; an exception passes on to the caller.
    co_return 0;
}

Task<float> AdsPaymentService::MakePayment(std::string placement, float value) {
    CompletionSource<float> watched;
    // Both callbacks hold a copy of the source, because the ad can end after this function has
    // returned. One view lowers the value by 1, so 3 gives 2.
    ads->ShowRewardedAd(
        placement, [watched, value]() mutable { watched.Set(value - 1); },
        [watched]() mutable { watched.Fail(std::make_exception_ptr(AdsRewardedFailedException())); });
    return watched.AsTask();
}

Task<> WalletPayoutService::ReceivePayout(std::shared_ptr<Asset> asset, std::string) {
    wallet.Add(asset->AssetId, ToInt(asset->Amount));
    co_return;
}

int WalletRequirementValidator::CurrentValue(const RequirementsRecord& record) const {
    Currency* currency = wallet.Get(record.RequirementId);
    // A currency that the wallet doesn't have counts as 0.
    return currency ? currency->Get() : 0;
}
bool WalletRequirementValidator::IsMet(const RequirementsRecord& record) const {
    return wallet.CanPay(record.RequirementId, record.RequirementValue);
}

void BindCoreServices(Container& container) {
    InjectionUtils::BindAll<IPaymentService, WalletPaymentService, IAPPaymentService, AdsPaymentService,
                            FreePaymentService>(container);
    InjectionUtils::BindAll<IPayoutService, WalletPayoutService>(container);
    InjectionUtils::BindAll<IRequirementValidator, WalletRequirementValidator, GatherRequirementValidator>(container);
}

} // namespace Foundation
