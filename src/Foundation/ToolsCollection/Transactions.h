#pragma once
// Records of prices and rewards, and interfaces of the services that pay and grant them.
// All payments go through the TransactionManager:
//
//     if (transactions.VerifyCosts(hero.Price)) co_await transactions.MakePayments(hero.Price, "promote_hero");
//
//     TransactionResult result = co_await transactions.BeginTransaction(package.Costs, package.Payouts, "shop");
//     co_await transactions.ReceivePayouts(result);        // after the screen has shown the rewards
//
// `PaymentType` or `AssetType` of a record selects the service. To add a new kind of price, write a service:
//
//     class HeartPaymentService : public IPaymentService {
//     public:
//         HeartPaymentService(Hero& hero) : hero(hero) {}
//         std::string_view PaymentType() const override { return "heart"; }
//         bool VerifyCost(const std::string&, float value) const override { return hero.Hearts > value; }
//         Task<float> MakePayment(std::string, float value) override {
//             hero.Hearts -= ToInt(value);
//             co_return 0;                                  // the amount that is still owed
//         }
//     private:
//         Hero& hero;
//     };
//     container.BindInterfacesAndSelf<HeartPaymentService, IPaymentService>();
//
// Amounts are 32-bit floats; services that count whole units drop the fraction.

#include "Engine/Async/Task.h"
#include "Engine/Base/Reflect.h"

namespace Foundation {

// Keys of the built-in services; others are declared beside their services.
namespace PaymentTypes {
inline constexpr char Currency[] = "Currency", Item[] = "Item", IAP[] = "IAP", Ads[] = "Ads", Free[] = "Free";
}
namespace AssetDefaultType {
inline constexpr char Currency[] = "Currency", Item[] = "Item";
}

// ---- Prices

struct CostRecord {
    std::string CostAssetId; // a currency, an item's blueprint, a product of the store, an advertisement's placement, …
    float CostAmount = 0;
    std::string PaymentType; // selects the IPaymentService
    static constexpr std::string_view CsvKey = "PaymentType";
    bool operator==(const CostRecord&) const = default;
    REFLECT(CostRecord, CostAssetId, CostAmount, PaymentType)
};

// Progress of a price that is paid in steps, such as three advertisements. Owned by the screen that shows it.
class PaymentProgress {
public:
    explicit PaymentProgress(Foundation::CostRecord cost, int quantity = 1);
    bool IsCompleted() const { return RemainingAmount <= 0; }
    std::string ToValueString() const; // "2/3"

    Foundation::CostRecord CostRecord; // the whole price
    float RemainingAmount;
};

class IPaymentService {
public:
    virtual ~IPaymentService() = default;
    virtual std::string_view PaymentType() const = 0;
    // Whether a part of it could be paid now; used for prices that are paid in steps.
    virtual bool Available(const std::string& assetId) const { return VerifyCost(assetId, 1); }
    virtual bool VerifyCost(const std::string& assetId, float value) const = 0;
    // Returns the amount that is still owed.
    virtual Task<float> MakePayment(std::string assetId, float value) = 0;

    // When one cost of a price fails, the others are refunded. Costs that can't be refunded are paid first, and become
    // credit for the next price of their kind.
    virtual bool CanGiveBack() const { return false; }
    virtual void GiveBack(const std::string&, float) {}
    // Called when the goods have been granted and saved.
    virtual void Settle(const std::string&) {}
    // Whether the price may be multiplied and paid in one payment.
    virtual bool CanRepeat() const { return true; }
};

struct PaymentServiceException : Error {
    explicit PaymentServiceException(const Foundation::CostRecord& cost);
    Foundation::CostRecord CostRecord;
};
struct InsufficientAssetException : Error {
    explicit InsufficientAssetException(const Foundation::CostRecord& cost);
    Foundation::CostRecord CostRecord;
};

// ---- Rewards

// A row of possible rewards in a table.
struct PayoutRecordAbstract {
    virtual ~PayoutRecordAbstract() = default;
    virtual int GetAmount() const = 0; // called once for each grant, since it may be random

    std::string PayoutAssetId;
    float Chance = 1;
    std::string AssetType; // selects the IPayoutService
    REFLECT(PayoutRecordAbstract, PayoutAssetId, Chance, AssetType)
};

struct PayoutRecord : PayoutRecordAbstract {
    PayoutRecord() = default;
    PayoutRecord(std::string assetId, int amount, std::string assetType, float chance = 1);
    int GetAmount() const override { return PayoutAmount; }

    int PayoutAmount = 0;
    static constexpr std::string_view CsvKey = "AssetType";
    REFLECT_DERIVED(PayoutRecord, PayoutRecordAbstract, PayoutAmount)
};

struct PayoutMinMaxRecord : PayoutRecordAbstract {
    int GetAmount() const override; // random, without MaxAmount unless it equals MinAmount

    int MinAmount = 0, MaxAmount = 0;
    static constexpr std::string_view CsvKey = "AssetType";
    REFLECT_DERIVED(PayoutMinMaxRecord, PayoutRecordAbstract, MinAmount, MaxAmount)
};

// Reward rows of any record type, copied for the duration of a transaction.
class PayoutRows : public std::vector<std::shared_ptr<const PayoutRecordAbstract>> {
public:
    PayoutRows() = default;
    template<std::derived_from<PayoutRecordAbstract> Row> PayoutRows(const std::vector<Row>& rows) {
        for (const Row& row : rows) push_back(std::make_shared<Row>(row));
    }
};

// An amount of something to grant. Derived classes add data, such as an item's rarity.
struct Asset {
    Asset() = default;
    Asset(std::string assetId, float amount, std::string assetType)
        : AssetId(std::move(assetId)), Amount(amount), AssetType(std::move(assetType)) {}
    virtual ~Asset() = default;
    // Assets with equal keys are merged. Derived classes that must stay separate extend the key.
    virtual std::string GetGroupableKey() const { return AssetType + '\n' + AssetId; }

    std::string AssetId;
    float Amount = 0;
    std::string AssetType;
    REFLECT(Asset, AssetId, Amount, AssetType)
};
using AssetList = std::vector<std::shared_ptr<Asset>>;

class IPayoutService {
public:
    virtual ~IPayoutService() = default;
    virtual std::string_view AssetType() const = 0;
    virtual Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string location) = 0;
    virtual std::string GetPayoutDescription(const Asset&) const { return {}; }
};

// Payout service for random rewards, such as a draw from a pool.
// They are drawn before they are granted, so that the player sees them first.
class IRandomGeneratePayoutService : public IPayoutService {
public:
    virtual bool IsAutoGenerate() const = 0;
    virtual AssetList GenerateRandomPayout(const Asset& asset) = 0;
};

// ---- Both

struct TransactionRecord {
    std::string TransactionId, Location;
    std::vector<CostRecord> Costs;
    std::vector<PayoutRecord> Payouts;
    REFLECT(TransactionRecord, TransactionId, Location, Costs, Payouts)
};

// Costs and rewards of a transaction. Copies share `received`, so that the rewards are granted only once.
class TransactionResult {
public:
    TransactionResult(std::string location, AssetList assets)
        : Location(std::move(location)), Assets(std::move(assets)) {}
    TransactionResult(std::vector<CostRecord> costs, PayoutRows payouts, std::string location, AssetList assets)
        : CostRecords(std::move(costs)), PayoutRecords(std::move(payouts)), Location(std::move(location)),
          Assets(std::move(assets)) {}

    std::vector<CostRecord> CostRecords;
    PayoutRows PayoutRecords;
    std::string Location; // a tag for analytics: "shop", "dungeon"
    AssetList Assets;

private:
    friend class TransactionManager;
    std::shared_ptr<bool> received = std::make_shared<bool>(false);
};

// ---- Conditions: see Requirements.h

struct RequirementsRecord {
    std::string RequirementId; // id of a currency, a building, an item, …
    int RequirementValue = 0;
    std::string RequirementType;
    static constexpr std::string_view CsvKey = "RequirementType";
    REFLECT(RequirementsRecord, RequirementId, RequirementValue, RequirementType)
};

// ---- Signals

struct MakePaymentSuccessSignal {
    std::vector<CostRecord> CostRecords; // the costs that were really paid
    std::string Location;
};
struct PayoutReceivedSignal {
    std::shared_ptr<Asset> PayoutAsset;
    std::string Location;
};
struct PayoutsReceivedSignal {
    TransactionResult transactionResult;
};

} // namespace Foundation
