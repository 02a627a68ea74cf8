#pragma once
// The one place where prices are paid and rewards are handed out; Transactions.h shows how to ask it.
//
// What it must do: a price is paid whole or not at all; a reward is granted once; the player never pays for nothing.
// What it assumes: a service that has just verified an amount can take it in the same frame.
// How a price is paid:
//   1. Everything is checked, in the order of the list.
//   2. What cannot be given back goes first: an advertisement, a purchase. They take their time, and until they have
//      answered nothing else is touched.
//   3. The rest is checked again, since the player may have spent it meanwhile, and paid in the same frame.
//   4. If a part fails all the same, the parts before it are given back, and the caller gets the failure. An
//      advertisement that was watched, or a product that was bought, counts for the next try instead, also in a later
//      run of the game.
// After a purchase for real money the game saves at once, and only then is the store told that all is well.

#include "Engine/Inject/Container.h"
#include "Foundation/ToolsCollection/Transactions.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

namespace Foundation {

class WalletManager;

class TransactionManager : public IInitializable {
public:
    TransactionManager(Container& container, SignalBus& bus, WalletManager& wallet, IHandleLocalDataServices* saves)
        : container(container), bus(bus), wallet(wallet), saves(saves) {}
    void Initialize() override; // takes all services that are bound by then

    // ---- Prices; `quantity` is how often the whole price is paid.
    bool VerifyCosts(const std::vector<CostRecord>& costs, int quantity = 1) const;
    bool VerifyCost(const CostRecord& cost, int quantity = 1) const { return VerifyCosts({cost}, quantity); }
    // Throws PaymentServiceException or InsufficientAssetException before anything is paid, or what a service throws.
    Task<> MakePayments(std::vector<CostRecord> costs, std::string location, int quantity = 1);
    // One step of each price that is paid in steps. True when nothing is owed any more.
    Task<bool> MakePayments(std::vector<std::shared_ptr<PaymentProgress>> progresses);

    // ---- Rewards
    // What the rows give when they are drawn `repeat` times. Nothing is granted yet.
    AssetList GetPayoutAssets(const PayoutRows& payouts, int repeat = 1);
    // Merges equal assets into the first of them, and draws those that stand for something random.
    AssetList FlattenPayoutAssets(const AssetList& assets);
    // Those without a service are left out. A result that has been received grants nothing more.
    Task<> ReceivePayouts(TransactionResult result, bool isFlatten = false);
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string location);
    std::vector<std::string> GeneratePayoutDescription(const AssetList& assets) const; // empty texts for the silent

    // ---- Both: pays, then draws the rewards. Receiving them is left to the caller, who shows them first.
    Task<TransactionResult> BeginTransaction(std::vector<CostRecord> costs, PayoutRows payouts, std::string location,
                                             int quantity = 1);
    Task<TransactionResult> BeginTransaction(TransactionRecord record, int quantity = 1) {
        return BeginTransaction(record.Costs, record.Payouts, record.Location, quantity);
    }

    IPaymentService* FindPaymentService(std::string_view paymentType) const; // null when nobody has the key
    IPayoutService* FindPayoutService(std::string_view assetType) const;

private:
    bool CanPay(const CostRecord& cost) const;
    void Check(const CostRecord& cost) const;
    Task<> PayWhole(PaymentProgress& price);
    void GiveBack(const CostRecord& cost, float paid); // or keep it for the next time
    Task<> SaveAfterPurchase(std::vector<CostRecord> costs);
    IPayoutService* ServiceFor(const Asset& asset); // logs each unknown type once

    Container& container;
    SignalBus& bus;
    WalletManager& wallet;
    IHandleLocalDataServices* saves; // none in a test
    std::unordered_map<std::string, std::shared_ptr<IPaymentService>> payments;
    std::unordered_map<std::string, std::shared_ptr<IPayoutService>> payouts;
    std::unordered_set<std::string> unknownTypes;
    CancelSource lifetime;
};

void InstallTransactions(Container& container);

} // namespace Foundation
