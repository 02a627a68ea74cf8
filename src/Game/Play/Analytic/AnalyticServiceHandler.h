#pragma once
// Turns what happens in the game into events for the studio, and counts what it wants to know of a player over time.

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
    int DayPlaying = 0;      // days on which he played
    int IapCount = 0;
    float TotalPurchase = 0; // dollars
    int AdCount = 0;         // rewarded ones that have paid
    int EquipmentAcquire = 0;
    int AchieveGold = 0, SpentGold = 0, AchieveGem = 0, SpentGem = 0, AchievePremiumKey = 0, SpentPremiumKey = 0;
    int StageCurrent = 0; // areas that he has left for the first time
    EGameMode CurrentEGameMode = EGameMode::Normal, PreviousEGameMode = EGameMode::Normal;
    std::string EntryMethod;  // how he comes to the next area
    int CurrentAreaIndex = 0; // 0: none that is known
    std::string CurrentBattleId;
    OrderedSet<int> CachedAreaIdList;               // areas that he has left once
    int TotalMobKill = 0;                           // in this one
    OrderedMap<std::string, int> ItemIdToCountDict; // a number for each item, in the order in which they came
    REFLECT(AnalyticData, LastDailyReset, SessionCount, OnlineTime, DayPlaying, IapCount, TotalPurchase, AdCount,
            EquipmentAcquire, AchieveGold, SpentGold, AchieveGem, SpentGem, AchievePremiumKey, SpentPremiumKey,
            StageCurrent, CurrentEGameMode, PreviousEGameMode, EntryMethod, CurrentAreaIndex, CurrentBattleId,
            CachedAreaIdList, TotalMobKill, ItemIdToCountDict)
};

// ---- The events. Their names are those of the studio's reports.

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

    // The store's own number of an order, from within its receipt; empty when there is none.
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
    int IndexOfZone(const std::string& zoneId) const; // in his region; 0 when it is unknown
    int IndexOfRoom(const std::string& dungeon, const std::string& layout, const std::string& room) const; // the same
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
    double seenAt = 0;                   // of the game's time
};

void InstallAnalytic(Container& project);

} // namespace Game
