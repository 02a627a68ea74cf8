#pragma once
// Prices and rewards. Whatever the player pays or earns is told in these few records, and goes through the
// TransactionManager:
//
//     if (transactions.VerifyCosts(hero.Price)) co_await transactions.MakePayments(hero.Price, "promote_hero");
//
//     TransactionResult result = co_await transactions.BeginTransaction(package.Costs, package.Payouts, "shop");
//     co_await transactions.ReceivePayouts(result);        // when the screen has shown what was won
//
// The key in a record finds the service that pays or grants it. A new kind of price is a new service:
//
//     class HeartPaymentService : public IPaymentService {
//     public:
//         HeartPaymentService(Hero& hero) : hero(hero) {}
//         std::string_view PaymentType() const override { return "heart"; }
//         bool VerifyCost(const std::string&, float value) const override { return hero.Hearts > value; }
//         Task<float> MakePayment(std::string, float value) override {
//             hero.Hearts -= ToInt(value);
//             co_return 0;                                  // nothing is owed any more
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

// Keys that everybody uses; the others stand beside their services.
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
    std::string PaymentType; // the key of the service that pays it
    static constexpr std::string_view CsvKey = "PaymentType";
    bool operator==(const CostRecord&) const = default;
    REFLECT(CostRecord, CostAssetId, CostAmount, PaymentType)
};

// A price that is paid in steps, such as three advertisements. Whoever shows it keeps it.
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
    // Whether any of it could be paid now; asked for prices that are paid in steps.
    virtual bool Available(const std::string& assetId) const { return VerifyCost(assetId, 1); }
    virtual bool VerifyCost(const std::string& assetId, float value) const = 0;
    // Gives the part that is still owed.
    virtual Task<float> MakePayment(std::string assetId, float value) = 0;

    // When a part of a price fails, the other parts are given back. What cannot be given back is paid first, and counts
    // for the next price of its kind.
    virtual bool CanGiveBack() const { return false; }
    virtual void GiveBack(const std::string&, float) {}
    // The player has what he paid for, and it is saved.
    virtual void Settle(const std::string&) {}
    // Whether the whole price can be paid several times in one go.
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

// One possible reward of a table.
struct PayoutRecordAbstract {
    virtual ~PayoutRecordAbstract() = default;
    virtual int GetAmount() const = 0; // asked once each time the row pays, since it may be drawn

    std::string PayoutAssetId;
    float Chance = 1;
    std::string AssetType; // the key of the service that grants it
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
    int GetAmount() const override; // MaxAmount itself only when it equals MinAmount

    int MinAmount = 0, MaxAmount = 0;
    static constexpr std::string_view CsvKey = "AssetType";
    REFLECT_DERIVED(PayoutMinMaxRecord, PayoutRecordAbstract, MinAmount, MaxAmount)
};

// The reward rows of any table, kept for as long as a transaction takes.
class PayoutRows : public std::vector<std::shared_ptr<const PayoutRecordAbstract>> {
public:
    PayoutRows() = default;
    template<std::derived_from<PayoutRecordAbstract> Row> PayoutRows(const std::vector<Row>& rows) {
        for (const Row& row : rows) push_back(std::make_shared<Row>(row));
    }
};

// An amount of something that is granted or owed. Derived kinds carry more: an item's rarity, a hero.
struct Asset {
    Asset() = default;
    Asset(std::string assetId, float amount, std::string assetType)
        : AssetId(std::move(assetId)), Amount(amount), AssetType(std::move(assetType)) {}
    virtual ~Asset() = default;
    // Assets with equal keys are merged into one. Kinds that must stay apart add to it.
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

// Grants something that chance decides, such as a draw from a pool. The player sees what it is before it is his.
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

// What a transaction has cost and what it grants. It is granted once: its copies know of each other.
class TransactionResult {
public:
    TransactionResult(std::string location, AssetList assets)
        : Location(std::move(location)), Assets(std::move(assets)) {}
    TransactionResult(std::vector<CostRecord> costs, PayoutRows payouts, std::string location, AssetList assets)
        : CostRecords(std::move(costs)), PayoutRecords(std::move(payouts)), Location(std::move(location)),
          Assets(std::move(assets)) {}

    std::vector<CostRecord> CostRecords;
    PayoutRows PayoutRecords;
    std::string Location; // a tag for whoever counts: "shop", "dungeon"
    AssetList Assets;

private:
    friend class TransactionManager;
    std::shared_ptr<bool> received = std::make_shared<bool>(false);
};

// ---- Conditions: see Requirements.h

struct RequirementsRecord {
    std::string RequirementId; // a currency, a building, an item, …
    int RequirementValue = 0;
    std::string RequirementType;
    static constexpr std::string_view CsvKey = "RequirementType";
    REFLECT(RequirementsRecord, RequirementId, RequirementValue, RequirementType)
};

// ---- Signals

struct MakePaymentSuccessSignal {
    std::vector<CostRecord> CostRecords; // what was really paid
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
