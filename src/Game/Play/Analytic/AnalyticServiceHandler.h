#pragma once
// Sends game events to analytics, and saves the counters that their parameters need.

#include "Engine/Base/Ordered.h"
#include "Engine/Inject/Hooks.h"
#include "Engine/Services/Ads.h"
#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/World/GameMode/GameMode.h"
#include "Kit/DataManager/BaseDataManager.h"
#include "Platform/AnalyticServices/AnalyticServices.h"
#include "Platform/IAPServices/IapServices.h"

namespace Game {

class DungeonRoomBlueprint;
class ExchangePackageBlueprint;
class RegionBlueprint;
class ShopManager;
class TownManager;
class UserCommonManager;
class UserDataManager;
struct ShowInterstitialOfferSignal;

struct AnalyticData {
    DateTime LastDailyReset; // midnight of the last day that was counted, UTC
    int SessionCount = 0;    // starts and reloads
    double OnlineTime = 0;   // seconds of play
    int DayPlaying = 0;      // days on which the game was started
    int IapCount = 0;
    float TotalPurchase = 0; // dollars
    int AdCount = 0;         // rewarded advertisements with revenue
    int EquipmentAcquire = 0;
    int AchieveGold = 0, SpentGold = 0, AchieveGem = 0, SpentGem = 0, AchievePremiumKey = 0, SpentPremiumKey = 0;
    int StageCurrent = 0; // number of different areas that the player has left
    EGameMode CurrentEGameMode = EGameMode::Normal, PreviousEGameMode = EGameMode::Normal;
    std::string EntryMethod;  // into the next area: a constant of ChangeEntrySignal
    int CurrentAreaIndex = 0; // 0: unknown
    std::string CurrentBattleId;
    OrderedSet<int> CachedAreaIdList;               // areas that the player has left before
    int TotalMobKill = 0;                           // in the current area
    OrderedMap<std::string, int> ItemIdToCountDict; // sequence number of each item id
    REFLECT(AnalyticData, LastDailyReset, SessionCount, OnlineTime, DayPlaying, IapCount, TotalPurchase, AdCount,
            EquipmentAcquire, AchieveGold, SpentGold, AchieveGem, SpentGem, AchievePremiumKey, SpentPremiumKey,
            StageCurrent, CurrentEGameMode, PreviousEGameMode, EntryMethod, CurrentAreaIndex, CurrentBattleId,
            CachedAreaIdList, TotalMobKill, ItemIdToCountDict)
};

// ---- Events (the reports use these names)

struct EarnCurrency {
    std::string Source, CurrencyName;
    int Value = 0;
    REFLECT(EarnCurrency, Source, CurrencyName, Value)
};
struct SpendCurrency {
    std::string Source, CurrencyName;
    int Value = 0;
    REFLECT(SpendCurrency, Source, CurrencyName, Value)
};
struct AdRevenueSdk {
    std::string PlacementType;
    double Value = 0;
    std::string AdFormat, AdSource;
    REFLECT(AdRevenueSdk, PlacementType, Value, AdFormat, AdSource)
};
struct PurchaseReceipt {
    std::string ProductId, TransactionId;
    double IapValue = 0;
    int IsTrialPeriod = 0;
    REFLECT(PurchaseReceipt, ProductId, TransactionId, IapValue, IsTrialPeriod)
};

class AnalyticServiceHandler final : public BaseDataManager<AnalyticData>, public ITickable {
public:
    AnalyticServiceHandler(SignalBus& bus, IAnalyticServices& analytics,
                           AnalyticsEventCustomizationConfig& customization, UserDataManager& user,
                           const ExchangePackageBlueprint& packages, IIapServices& store, IAds& network,
                           const RegionBlueprint& regions, const DungeonRoomBlueprint& dungeons,
                           const UserCommonManager& common, ShopManager& shop, TownManager& towns)
        : bus(bus), analytics(analytics), customization(customization), user(user), packages(packages), store(store),
          network(network), regions(regions), dungeons(dungeons), common(common), shop(shop), towns(towns) {}

    void StartInitialize() override;
    void OnDataInitialized() override;
    void Tick() override;

    // The store's order id from a receipt; empty when the receipt has none.
    static std::string OrderIdOf(const std::string& receipt);

private:
    template<class Record> void Track(Record record) {
        TellOnlineTime();
        analytics.Track(std::move(record));
    }
    void TellOnlineTime();
    void Count(std::string_view name, int& counter, int amount);
    void Earn(const Asset& asset, const std::string& source);
    void Spend(const CostRecord& cost, const std::string& source);
    void CountPurchase(const StoreOrder& order);
    void CountAd(const AdEvent& event);
    void TellOffer(const ShowInterstitialOfferSignal& shown);
    void FollowHeroAndItems();
    void FollowQuests();
    void FollowWays();
    int IndexOfZone(const std::string& zoneId) const; // in the current region; 0: unknown
    int IndexOfRoom(const std::string& dungeon, const std::string& layout, const std::string& room) const; // 0: unknown
    void MoveTo(int area);
    int NumberOf(const std::string& itemId);

    SignalBus& bus;
    IAnalyticServices& analytics;
    AnalyticsEventCustomizationConfig& customization;
    UserDataManager& user;
    const ExchangePackageBlueprint& packages;
    IIapServices& store;
    IAds& network;
    const RegionBlueprint& regions;
    const DungeonRoomBlueprint& dungeons;
    const UserCommonManager& common;
    ShopManager& shop;
    TownManager& towns;
    std::map<std::string, float> prices; // dollars, by product
    double seenAt = 0;                   // game time of the last Tick
};

void InstallAnalytic(Container& project);

} // namespace Game
