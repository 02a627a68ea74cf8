#pragma once
// Pays all prices and grants all rewards. For its use see Transactions.h.
//
// Requirements: a price is paid completely or not at all; a reward is granted once; the player never pays for nothing.
// Assumption: a service that has just verified an amount can take it in the same frame.
// Steps of a payment:
//   1. All costs are verified, in the order of the list.
//   2. Costs that can't be refunded are paid first: advertisements, purchases. They take several frames, and nothing
//      else is taken until they have finished.
//   3. The other costs are verified again, since the player may have spent something meanwhile, and paid in the same
//      frame.
//   4. If one of them fails, those before it are refunded, and the caller gets the exception. A watched advertisement
//      or a bought product is saved as credit for the next try.
// After a purchase with real money the game saves at once, and confirms the order to the store afterwards.

#include "Engine/Inject/Container.h"
#include "Foundation/ToolsCollection/Transactions.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

namespace Foundation {

class WalletManager;

class TransactionManager : public IInitializable {
public:
    TransactionManager(Container& container, SignalBus& bus, WalletManager& wallet, IHandleLocalDataServices* saves)
        : container(container), bus(bus), wallet(wallet), saves(saves) {}
    void Initialize() override; // collects all services that are bound by then

    // ---- Prices. `quantity` multiplies the whole price.
    bool VerifyCosts(const std::vector<CostRecord>& costs, int quantity = 1) const;
    bool VerifyCost(const CostRecord& cost, int quantity = 1) const { return VerifyCosts({cost}, quantity); }
    // Throws PaymentServiceException or InsufficientAssetException before
    // anything is paid, or the exception of a service.
    Task<> MakePayments(std::vector<CostRecord> costs, std::string location, int quantity = 1);
    // Pays one step of each price that is paid in steps. Returns true when nothing is owed any more.
    Task<bool> MakePayments(std::vector<std::shared_ptr<PaymentProgress>> progresses);

    // ---- Rewards
    // Draws the rewards of the rows `repeat` times, without granting them.
    AssetList GetPayoutAssets(const PayoutRows& payouts, int repeat = 1);
    // Merges equal assets into the first of them, and draws those that stand for random rewards.
    AssetList FlattenPayoutAssets(const AssetList& assets);
    // Grants the rewards. Assets without a service are skipped; a result is granted only once.
    Task<> ReceivePayouts(TransactionResult result, bool isFlatten = false);
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string location);
    std::vector<std::string> GeneratePayoutDescription(const AssetList& assets) const; // empty: no description

    // ---- Both: pays, then draws the rewards. The caller shows them, then calls ReceivePayouts.
    Task<TransactionResult> BeginTransaction(std::vector<CostRecord> costs, PayoutRows payouts, std::string location,
                                             int quantity = 1);
    Task<TransactionResult> BeginTransaction(TransactionRecord record, int quantity = 1) {
        return BeginTransaction(record.Costs, record.Payouts, record.Location, quantity);
    }

    IPaymentService* FindPaymentService(std::string_view paymentType) const; // null when no service has the key
    IPayoutService* FindPayoutService(std::string_view assetType) const;

private:
    bool CanPay(const CostRecord& cost) const;
    void Check(const CostRecord& cost) const;
    Task<> PayWhole(PaymentProgress& price);
    void GiveBack(const CostRecord& cost, float paid); // refunds it, or saves it as credit for the next payment
    Task<> SaveAfterPurchase(std::vector<CostRecord> costs);
    IPayoutService* ServiceFor(const Asset& asset); // logs each unknown type once

    Container& container;
    SignalBus& bus;
    WalletManager& wallet;
    IHandleLocalDataServices* saves; // null in tests
    std::unordered_map<std::string, std::shared_ptr<IPaymentService>> payments;
    std::unordered_map<std::string, std::shared_ptr<IPayoutService>> payouts;
    std::unordered_set<std::string> unknownTypes;
    CancelSource lifetime;
};

void InstallTransactions(Container& container);

} // namespace Foundation
