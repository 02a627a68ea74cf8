/*
 * Charges prices and hands out rewards through services found by payment or asset type, so
 * `Initialize` must have filled both maps first. `BeginTransaction` charges the merged price,
 * draws the rewards and returns them ungranted; `ReceivePayouts` grants them later and then
 * settles real-money orders. The wallet also holds credit, which counts towards a price before its
 * service is asked. A failed payment is undone here before the exception reaches the caller.
 */
#include "Foundation/ToolsCollection/TransactionManager.h"

#include "Engine/Base/Clock.h"
#include "Engine/Base/Random.h"
#include "Foundation/ToolsCollection/Announce.h"
#include "Foundation/ToolsCollection/CoreServices.h"
#include "Foundation/ToolsCollection/Registry.h"
#include "Foundation/ToolsCollection/Requirements.h"
#include "Foundation/ToolsCollection/Wallet.h"

namespace Foundation {

namespace {

// Recursion limit: a random reward that contains itself would never end.
constexpr int MostDraws = 10'000;

// Merges costs with the same asset and payment type.
std::vector<CostRecord> Flatten(const std::vector<CostRecord>& costs, int quantity) {
    // Merging comes before any check, because rows are verified one by one: with a balance of 40,
    // costs of 30 and 20 would each pass although 50 is owed. With a quantity of 3 they become one
    // cost of 150.
    std::vector<CostRecord> flat;
    // No costs at all, rather than costs of 0, which would still need a service that accepts them.
    if (quantity == 0) return flat;
    for (const CostRecord& cost : costs) {
        auto same = std::find_if(flat.begin(), flat.end(), [&](const CostRecord& other) {
            return other.CostAssetId == cost.CostAssetId && other.PaymentType == cost.PaymentType;
        });
        if (same == flat.end()) {
            flat.push_back(cost);
        } else {
            same->CostAmount += cost.CostAmount;
        }
    }
    for (CostRecord& cost : flat) cost.CostAmount *= static_cast<float>(quantity);
    return flat;
}

// Credit is kept per payment type and asset, so an advertisement watched for one placement doesn't
// pay for another.
std::string CreditOf(const CostRecord& cost) { return cost.PaymentType + "/" + cost.CostAssetId; }

// Rejects invalid amounts, so that a mistake in a table doesn't make something free.
bool IsAmount(float amount) { return std::isfinite(amount) && amount >= 0; }

// The result shares its assets with the input, whose amounts change: 5 and 3 with the same key
// become 8 and 0. An asset listed twice by the same pointer is kept once and not doubled.
AssetList Merge(const AssetList& assets) {
    AssetList merged;
    std::unordered_map<std::string, Asset*> firsts;
    for (const auto& asset : assets) {
        Asset*& first = firsts[asset->GetGroupableKey()];
        if (!first) {
            first = asset.get();
            merged.push_back(asset);
        } else if (first != asset.get()) {
            // Moved, not copied: merging the same list again gives the same sum.
            first->Amount += std::exchange(asset->Amount, 0.f);
        }
    }
    return merged;
}

// A separate coroutine, so that a service that throws at once doesn't stop the others.
Task<> Grant(IPayoutService& service, std::shared_ptr<Asset> asset, std::string location) {
    co_await service.ReceivePayout(asset, location);
}

} // namespace

void TransactionManager::Initialize() {
    payments = MapByKey(container.ResolveAll<IPaymentService>(), &IPaymentService::PaymentType);
    payouts = MapByKey(container.ResolveAll<IPayoutService>(), &IPayoutService::AssetType);
}

IPaymentService* TransactionManager::FindPaymentService(std::string_view paymentType) const {
    auto found = payments.find(std::string(paymentType));
    return found == payments.end() ? nullptr : found->second.get();
}

IPayoutService* TransactionManager::FindPayoutService(std::string_view assetType) const {
    auto found = payouts.find(std::string(assetType));
    return found == payouts.end() ? nullptr : found->second.get();
}

// ---- Prices

bool TransactionManager::CanPay(const CostRecord& cost) const {
    auto* service = FindPaymentService(cost.PaymentType);
    if (!service || !IsAmount(cost.CostAmount)) return false;
    const float credit = wallet.GetCredit(CreditOf(cost));
    // Credit that covers the price is enough by itself; otherwise the service verifies only the
    // rest, such as 2 of 3 after a credit of 1. Without `credit > 0`, a price of 0 would pass here
    // without asking the service.
    return (credit > 0 && credit >= cost.CostAmount) || service->VerifyCost(cost.CostAssetId, cost.CostAmount - credit);
}

void TransactionManager::Check(const CostRecord& cost) const {
    // Tested first, because `CanPay` is also false for a missing service and the caller would get
    // the wrong exception.
    if (!FindPaymentService(cost.PaymentType)) throw PaymentServiceException(cost);
    if (!CanPay(cost)) throw InsufficientAssetException(cost);
}

bool TransactionManager::VerifyCosts(const std::vector<CostRecord>& costs, int quantity) const {
    auto flat = Flatten(costs, quantity);
    return std::all_of(flat.begin(), flat.end(), [&](const CostRecord& cost) {
        // `CanPay` must stay on the left: it proves that the service exists before the pointer is
        // used.
        return CanPay(cost) && (quantity <= 1 || FindPaymentService(cost.PaymentType)->CanRepeat());
    });
}

void TransactionManager::GiveBack(const CostRecord& cost, float paid) {
    // Written as a negation so that NaN returns here too.
    if (!(paid > 0)) return;
    auto* service = FindPaymentService(cost.PaymentType);
    if (service->CanGiveBack()) {
        service->GiveBack(cost.CostAssetId, paid);
    } else {
        wallet.AddCredit(CreditOf(cost), paid);
    }
}

// From here on the purchase is saved: it survives a crash.
Task<> TransactionManager::SaveAfterPurchase(std::vector<CostRecord> costs) {
    // Only purchases with real money are saved at once and settled; other prices end at the next
    // line.
    std::erase_if(costs, [](const CostRecord& cost) { return cost.PaymentType != PaymentTypes::IAP; });
    if (costs.empty()) co_return;
    if (saves && saves->IsInitialized()) co_await WithCancel(saves->SaveCurrentProfile(), lifetime.Token());
    // Comes after the save, so that a save that throws leaves the order open at the store.
    for (const CostRecord& cost : costs) FindPaymentService(cost.PaymentType)->Settle(cost.CostAssetId);
}

// A service may accept a part of the amount. If it accepts nothing, the payment has failed.
Task<> TransactionManager::PayWhole(PaymentProgress& price) {
    // The caller has run `Check` on this price, so the service exists.
    IPaymentService& service = *FindPaymentService(price.CostRecord.PaymentType);
    const std::string key = CreditOf(price.CostRecord);
    if (float used = std::min(wallet.GetCredit(key), price.RemainingAmount); used > 0) {
        price.RemainingAmount -= used;
        wallet.AddCredit(key, -used);
        // Without this return, the loop below would ask the service for a payment of 0.
        if (price.IsCompleted()) co_return;
    }
    // Runs at least once, so a price that is 0 from the start still reaches its service.
    do {
        float owed = co_await WithCancel(service.MakePayment(price.CostRecord.CostAssetId, price.RemainingAmount),
                                         lifetime.Token());
        // With 3 owed, an answer of 2 leads to another round, and a second answer of 2 throws
        // instead of looping forever. `owed > 0` lets a price of 0 succeed when the service
        // answers 0.
        if (owed > 0 && !(owed < price.RemainingAmount)) throw InsufficientAssetException(price.CostRecord);
        // Never below 0, or a refund, which is the price minus the remainder, would exceed the
        // price.
        price.RemainingAmount = std::max(owed, 0.f);
    } while (!price.IsCompleted());
}

Task<> TransactionManager::MakePayments(std::vector<CostRecord> costs, std::string location, int quantity) {
    costs = Flatten(costs, quantity);
    // Everything is checked before anything is taken, so an exception from this loop needs no
    // refund.
    for (const CostRecord& cost : costs) {
        Check(cost);
        if (quantity > 1 && !FindPaymentService(cost.PaymentType)->CanRepeat()) {
            throw Error("{0} can only be bought one at a time", cost.CostAssetId);
        }
    }

    // The amounts already include the quantity, so each progress keeps its default quantity of 1.
    std::vector<PaymentProgress> prices(costs.begin(), costs.end());
    // Prices for which the condition is true move to the front; both groups keep the order of the
    // list.
    std::stable_partition(prices.begin(), prices.end(), [&](const PaymentProgress& price) {
        return !FindPaymentService(price.CostRecord.PaymentType)->CanGiveBack();
    });
    std::exception_ptr failure;
    try {
        for (size_t next = 0; next < prices.size(); ++next) {
            // Starts at `next`, because a paid price could fail against the balance it has just
            // reduced. The later prices are included so that nothing more is taken once one of
            // them can't be paid.
            for (size_t i = next; i < prices.size(); ++i) Check(prices[i].CostRecord);
            co_await PayWhole(prices[next]);
        }
    } catch (...) { failure = std::current_exception(); }

    if (failure) {
        // Includes the price that failed halfway: of 3 advertisements with 1 paid by credit, 1
        // watched and 1 missing, 3 - 1 = 2 become credit. Untouched prices give 0 and are skipped.
        for (const PaymentProgress& price : prices) {
            GiveBack(price.CostRecord, price.CostRecord.CostAmount - price.RemainingAmount);
        }
        const bool isPaid =
            std::ranges::any_of(costs, [&](auto& cost) { return wallet.GetCredit(CreditOf(cost)) > 0; });
        if (isPaid) SaveAfterPurchase(costs).Forget();
        std::rethrow_exception(failure);
    }
    Announce([&] { bus.Fire(MakePaymentSuccessSignal{costs, location}); });
}

// Asks each open price's service at most once and uses neither credit nor refunds. What was paid
// stays in the progress, and the next call continues from there.
Task<bool> TransactionManager::MakePayments(std::vector<std::shared_ptr<PaymentProgress>> progresses) {
    bool allCompleted = true;
    for (const auto& progress : progresses) {
        const CostRecord& cost = progress->CostRecord;
        auto* service = FindPaymentService(cost.PaymentType);
        if (!progress->IsCompleted() && service && service->Available(cost.CostAssetId)) {
            float asked = progress->RemainingAmount;
            float owed = co_await service->MakePayment(cost.CostAssetId, asked);
            // With 3 asked and 2 owed, 1 is subtracted. If another call lowered the remainder to 2
            // during the wait, 1 is left, whereas assigning `owed` would lose that step.
            progress->RemainingAmount -= asked - owed; // another step may have been paid meanwhile
        }
        allCompleted &= progress->IsCompleted();
    }
    co_return allCompleted;
}

// ---- Rewards

AssetList TransactionManager::GetPayoutAssets(const PayoutRows& rows, int repeat) {
    AssetList assets;
    // The seed is the millisecond within the current second, 0 to 999. One generator serves all
    // repeats, so they continue its sequence.
    Random random(Clock::UtcNow().Ticks / (TimeSpan::PerSecond / 1000) % 1000);
    for (int i = 0; i < repeat; ++i) {
        for (const auto& row : rows) {
            // Each row is drawn by itself, so one round can give several rewards or none. A chance
            // of 0.25 wins when the draw is below 0.25.
            if (random.NextDouble() >= row->Chance) continue;
            assets.push_back(
                std::make_shared<Asset>(row->PayoutAssetId, static_cast<float>(row->GetAmount()), row->AssetType));
        }
    }
    return FlattenPayoutAssets(assets);
}

AssetList TransactionManager::FlattenPayoutAssets(const AssetList& assets) {
    AssetList waiting = Merge(assets), flat;
    // `waiting` grows inside the loop, so that drawn assets are examined in turn and may be random
    // themselves. The index and the copied pointer stay valid when the insertion reallocates the
    // list.
    for (size_t i = 0; i < waiting.size(); ++i) {
        if (i == MostDraws) throw Error("The reward {0} holds itself", waiting[i]->AssetId);
        auto asset = waiting[i];
        // Casting null gives null, so assets without a service are kept as they are.
        auto* random = dynamic_cast<IRandomGeneratePayoutService*>(FindPayoutService(asset->AssetType));
        if (random && random->IsAutoGenerate()) {
            auto drawn = random->GenerateRandomPayout(*asset);
            waiting.insert(waiting.end(), drawn.begin(), drawn.end());
        } else {
            flat.push_back(asset);
        }
    }
    // Merged again, because drawn assets may equal others in the list.
    return Merge(flat);
}

IPayoutService* TransactionManager::ServiceFor(const Asset& asset) {
    auto* service = FindPayoutService(asset.AssetType);
    if (!service && unknownTypes.insert(asset.AssetType).second) {
        Log::Warning("Nobody grants \"{0}\": {1} is left out", asset.AssetType, asset.AssetId);
    }
    return service;
}

Task<> TransactionManager::ReceivePayouts(TransactionResult result, bool isFlatten) {
    // Set before the first wait, so that a second call is refused even while the grants are still
    // running.
    if (std::exchange(*result.received, true)) {
        Log::Warning("The rewards of \"{0}\" were received already", result.Location);
        co_return;
    }
    AssetList assets = isFlatten ? FlattenPayoutAssets(result.Assets) : result.Assets;
    std::vector<Task<>> grants;
    for (const auto& asset : assets) {
        if (auto* service = ServiceFor(*asset)) grants.push_back(Grant(*service, asset, result.Location));
    }
    co_await WhenAll(std::move(grants));
    // Reached only if the wait above didn't throw; otherwise a store order stays open. It runs
    // without being awaited.
    SaveAfterPurchase(result.CostRecords).Forget();
    Announce([&] { bus.Fire(PayoutsReceivedSignal{result}); });
}

// Grants on every call: there is no `received` flag here, and random rewards aren't drawn first.
Task<> TransactionManager::ReceivePayout(std::shared_ptr<Asset> asset, std::string location) {
    auto* service = ServiceFor(*asset);
    if (!service) co_return;
    co_await service->ReceivePayout(asset, location);
    Announce([&] { bus.Fire(PayoutReceivedSignal{asset, location}); });
}

std::vector<std::string> TransactionManager::GeneratePayoutDescription(const AssetList& assets) const {
    std::vector<std::string> lines;
    for (const auto& asset : assets) {
        auto* service = FindPayoutService(asset->AssetType);
        // Assets without a service get an empty line, so that each line keeps the index of its
        // asset.
        lines.push_back(service ? service->GetPayoutDescription(*asset) : "");
    }
    return lines;
}

Task<TransactionResult> TransactionManager::BeginTransaction(std::vector<CostRecord> costs, PayoutRows rows,
                                                             std::string location, int quantity) {
    co_await MakePayments(costs, location, quantity);
    AssetList assets;
    try {
        // Draws once per unit bought, instead of multiplying a single draw.
        assets = GetPayoutAssets(rows, quantity);
    } catch (...) { // caused by a mistake in the tables: the player isn't charged
        // `MakePayments` merged its own copy, so the sums are worked out again: a cost of 50 with
        // a quantity of 3 gives back 150.
        for (const CostRecord& cost : Flatten(costs, quantity)) GiveBack(cost, cost.CostAmount);
        throw;
    }
    co_return TransactionResult(costs, rows, location, assets);
}

void InstallTransactions(Container& container) {
    container.DeclareSignal<MakePaymentSuccessSignal, PayoutReceivedSignal, PayoutsReceivedSignal>();
    container.Bind<TransactionManager>();
    container.Bind<RequirementService>();
    // May follow the manager's binding, since services are collected only in `Initialize`.
    BindCoreServices(container);
}

} // namespace Foundation
