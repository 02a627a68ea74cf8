/*
 * Listens to the game's signals, the store and the ad network, and turns them into analytics
 * events and user properties. StartInitialize starts the service; OnDataInitialized, once the
 * saved record is loaded, updates the session counters and subscribes to everything else. Running
 * totals live in Data: Count raises one and publishes it, while Track sends a single event. Areas,
 * rooms, items and tasks are reported as numbers worked out here. MoveTo joins the signals about
 * ways, modes and kills into pairs of enter and exit events.
 */
#include "Game/Play/Analytic/AnalyticServiceHandler.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Math.h"
#include "Engine/Inject/Container.h"
#include "Foundation/TutorialSystem/TutorialManager.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Blueprints/Shop.h"
#include "Game/Rules/QuestModule/Manager/QuestJournal.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/Shop/Signals.h"
#include "Game/Rules/TownModel/Signals.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/GameMode/Signals.h"
#include "Game/World/POIModule/Signals.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/View/HealthViews.h"
#include "Kit/Utilities/Extensions.h"

#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/Locations.h"

namespace Game {

SAVED_RECORD(AnalyticData)

namespace {

// These structs are the events handed to Track. They are filled in braces by position, so changing
// the order of the fields puts values in the wrong place.
struct Building {
    std::string BuildingId;
    int Level = 0;
    REFLECT(Building, BuildingId, Level)
};
struct BackpackChange {
    std::string EquipmentId;
    int ItemId = 0;
    std::string Type;
    REFLECT(BackpackChange, EquipmentId, ItemId, Type)
};
struct CharacterEvent {
    std::string CharacterId;
    int CharacterLevel = 0, CharacterStar = 0;
    std::string State, Source;
    int Number = 0;
    REFLECT(CharacterEvent, CharacterId, CharacterLevel, CharacterStar, State, Source, Number)
};
// ItemId is the running number from NumberOf, not the id that the inventory uses.
struct EquipmentEvent {
    int ItemId = 0;
    std::string EquipmentId;
    int ItemLevel = 0;
    std::string State;
    int ItemStar = 0;
    std::string Source, Rarity;
    REFLECT(EquipmentEvent, ItemId, EquipmentId, ItemLevel, State, ItemStar, Source, Rarity)
};

struct TutorialStep {
    int StepId = 0;
    REFLECT(TutorialStep, StepId)
};
struct Achievement {
    int AchievementId = 0;
    std::string Type;
    REFLECT(Achievement, AchievementId, Type)
};

// IsFirstTime is 1 until the area has been left once, then 0. BattleId is the same in the exit
// event that ends the visit.
struct CampaignAreaEnter {
    std::string AreaType;
    int AreaId = 0, IsFirstTime = 0;
    std::string BattleId, EntryMethod;
    REFLECT(CampaignAreaEnter, AreaType, AreaId, IsFirstTime, BattleId, EntryMethod)
};
struct CampaignAreaExit {
    std::string AreaType;
    int AreaId = 0;
    std::string ExitMethod;
    int IsFirstTime = 0, TotalMobKilled = 0;
    std::string BattleId;
    REFLECT(CampaignAreaExit, AreaType, AreaId, ExitMethod, IsFirstTime, TotalMobKilled, BattleId)
};
struct Encounter {
    std::string EncounterId;
    int AreaId = 0, Result = 0;
    REFLECT(Encounter, EncounterId, AreaId, Result)
};

struct ProductShow {
    std::string Type, ProductId;
    // Seconds, or -1 for an offer without an end.
    int RemainingTime = 0;
    REFLECT(ProductShow, Type, ProductId, RemainingTime)
};

// Unique number of a task among the quests of one type: quest index * 1000 + position of the task.
int NumberOf(const QuestLog& quest, const TaskLog& task) {
    const auto place =
        std::ranges::find(quest.TaskProgress, task.TaskId, &TaskLog::TaskId) - quest.TaskProgress.begin();
    // The third task of the quest with index 12 gets 12 * 1000 + 2 + 1 = 12003. A quest without a
    // record counts as index 0. The numbers stay apart as long as a quest has fewer than 1000
    // tasks.
    return (quest.BaseQuestRecord ? quest.BaseQuestRecord->QuestIndex : 0) * 1000 + static_cast<int>(place) + 1;
}

// With two digits 12.3456 becomes 1234.56, is rounded to 1235 and comes back as 12.35.
double Rounded(double value, int digits) {
    const double unit = std::pow(10, digits);
    return std::nearbyint(value * unit) / unit;
}

} // namespace

void AnalyticServiceHandler::StartInitialize() {
    // All customization is done before Start, so that it already holds for the first event.
    customization.Ignore<Heartbeat>();
    customization.CustomEventKeys["CharacterEvent"] = "character";
    customization.CustomEventKeys["EquipmentEvent"] = "equipment";
    analytics.Start();
}

void AnalyticServiceHandler::OnDataInitialized() {
    // Built from the packages, because a confirmed order brings only its product id. The asset id
    // of an IAP cost is that product id; if several packages name it, the last price counts.
    prices.clear();
    for (const auto& [id, package] : packages) {
        for (const auto& option : package.PurchaseOptions) {
            for (const CostRecord& cost : option.Costs) {
                if (cost.PaymentType == PaymentTypes::IAP) prices[cost.CostAssetId] = cost.CostAmount;
            }
        }
    }
    const DateTime now = Clock::UtcNow();
    // The stored time is a midnight in UTC, so days change there. After a reset for Monday, a
    // start at 23:00 on Monday adds nothing and one at 00:30 on Tuesday adds a day. A week's
    // absence also adds just one, as days played are counted.
    if ((now - Data->LastDailyReset).TotalDays() >= 1) {
        Data->LastDailyReset = now.Date();
        ++Data->DayPlaying;
    }
    ++Data->SessionCount;
    // Online time starts here, so the time spent loading is left out.
    seenAt = Clock::GameTime();

    // The handlers below keep a reference to this object, so it has to outlive the subscriptions.
    UserProperties& player = analytics.UserProperties();
    subscriptions += user.UserId().Subscribe([&player](const std::string& id) { player.Set("UserId", id); });
    subscriptions += user.UserName().Subscribe([&player](const std::string& name) { player.Set("UserName", name); });
    subscriptions += user.PlayerLevel().Subscribe([&player](int level) { player.Set("account_level", level); });
    subscriptions += user.PlayerPower().Subscribe([&player](int power) { player.Set("power", power); });
    player.Set("DayPlaying", Data->DayPlaying);
    subscriptions += bus.Subscribe<CharacterHealthChangedSignal>(
        [&player](const CharacterHealthChangedSignal& hero) { player.Set("health", hero.NewHealth); });

    subscriptions += bus.Subscribe<MakePaymentSuccessSignal>([this](const MakePaymentSuccessSignal& paid) {
        for (const CostRecord& cost : paid.CostRecords) {
            // Only currency counts as spent here; purchases with real money arrive through the
            // store in CountPurchase.
            if (cost.PaymentType == PaymentTypes::Currency) Spend(cost, paid.Location);
        }
    });
    subscriptions += bus.Subscribe<PayoutReceivedSignal>(
        [this](const PayoutReceivedSignal& got) { Earn(*got.PayoutAsset, got.Location); });
    subscriptions += bus.Subscribe<PayoutsReceivedSignal>([this](const PayoutsReceivedSignal& got) {
        const TransactionResult& result = got.transactionResult;
        // If an IAP cost is among the costs, the product becomes the source of each asset: "gems"
        // gives "buy_gems". Otherwise the location of the transaction is used.
        auto product = std::ranges::find(result.CostRecords, PaymentTypes::IAP, &CostRecord::PaymentType);
        const bool isBought = product != result.CostRecords.end();
        for (const auto& asset : result.Assets)
            Earn(*asset, isBought ? "buy_" + product->CostAssetId : result.Location);
    });
    subscriptions += store.OnPurchaseConfirmed.Subscribe([this](const StoreOrder& order) { CountPurchase(order); });
    subscriptions += network.OnEvent.Subscribe([this](const AdEvent& event) { CountAd(event); });
    subscriptions += bus.Subscribe<ShowInterstitialOfferSignal>([this](const auto& shown) { TellOffer(shown); });
    FollowHeroAndItems();
    FollowQuests();
    FollowWays();
}

void AnalyticServiceHandler::Tick() {
    // Ticks can come before the record is loaded.
    if (!Data) return;
    const double now = Clock::GameTime();
    Data->OnlineTime += now - std::exchange(seenAt, now);
}

// Tick only adds up the time; the property changes when this is called.
void AnalyticServiceHandler::TellOnlineTime() {
    analytics.UserProperties().Set("OnlineTime", Rounded(Data->OnlineTime, 3));
}

// The counter is a field of Data and is changed in place. The property receives the new total, not
// the amount.
void AnalyticServiceHandler::Count(std::string_view name, int& counter, int amount) {
    counter = ToInt(static_cast<double>(counter) + amount); // saturates instead of overflowing
    analytics.UserProperties().Set(name, counter);
}

// ---- Money

void AnalyticServiceHandler::Earn(const Asset& asset, const std::string& source) {
    // Other kinds of assets are neither counted nor tracked.
    if (asset.AssetType != StaticValue::AssetDefaultType::Currency &&
        asset.AssetType != StaticValue::AssetDefaultType::Worker &&
        asset.AssetType != StaticValue::AssetDefaultType::Item)
        return;
    const int amount = ToInt(asset.Amount);
    if (asset.AssetId == StaticValue::CurrencyType::Gold) Count("AchieveGold", Data->AchieveGold, amount);
    if (asset.AssetId == StaticValue::CurrencyType::Gem) Count("AchieveGem", Data->AchieveGem, amount);
    if (asset.AssetId == StaticValue::CurrencyType::PremiumChestKey)
        Count("AchievePremiumKey", Data->AchievePremiumKey, amount);
    Track(EarnCurrency{source, asset.AssetId, amount});
}

void AnalyticServiceHandler::Spend(const CostRecord& cost, const std::string& source) {
    const int amount = ToInt(cost.CostAmount);
    if (cost.CostAssetId == StaticValue::CurrencyType::Gold) Count("SpentGold", Data->SpentGold, amount);
    if (cost.CostAssetId == StaticValue::CurrencyType::Gem) Count("SpentGem", Data->SpentGem, amount);
    if (cost.CostAssetId == StaticValue::CurrencyType::PremiumChestKey)
        Count("SpentPremiumKey", Data->SpentPremiumKey, amount);
    Track(SpendCurrency{source, cost.CostAssetId, amount});
}

// Finds the order id in a store receipt, first by parsing the nested JSON and then by searching
// the text. It returns an empty string if there is no receipt or no key, and CountPurchase then
// falls back on the transaction id.
std::string AnalyticServiceHandler::OrderIdOf(const std::string& receipt) {
    if (receipt.empty()) return "";
    try { // JSON in a string in JSON, twice
        const Json payload = Json::Parse(Json::Parse(receipt)["Payload"].AsText());
        return Json::Parse(payload["json"].AsText())["orderId"].AsText();
    } catch (const Error&) {}
    // Malformed JSON: search for the key, as in orderId\":\"GPA.1234
    size_t at = receipt.find("orderId");
    if (at == receipt.npos) return "";
    at = receipt.find(':', at);
    // Skips the quotes and backslashes after the colon. In the example the id starts at G, and the
    // backslash after 1234 ends it, giving GPA.1234.
    at = receipt.find_first_not_of(": \t\\\"", at);
    if (at == receipt.npos) return "";
    auto isPart = [](char c) {
        return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '.' || c == '-';
    };
    return {receipt.begin() + at, std::find_if_not(receipt.begin() + at, receipt.end(), isPart)};
}

void AnalyticServiceHandler::CountPurchase(const StoreOrder& order) {
    const auto known = prices.find(order.ProductId);
    // A product that no package lists still counts as a purchase, but with the price 0.
    const float price = known == prices.end() ? 0 : known->second;
    ++Data->IapCount;
    Data->TotalPurchase += price;
    std::string transaction = OrderIdOf(order.Receipt);
    if (transaction.empty()) transaction = order.TransactionId;
    Track(PurchaseReceipt{order.ProductId, transaction, price});
    analytics.Track(IapTransactionDidSucceed{.Receipt = order.Receipt,
                                             .CurrencyCode = "USD",
                                             .OfferSku = order.ProductId,
                                             .TransactionId = transaction,
                                             .Price = price,
                                             .Revenue = price,
                                             .Quantity = 1});
    analytics.UserProperties().Set("IapCount", Data->IapCount);
    analytics.UserProperties().Set("TotalPurchase", Rounded(Data->TotalPurchase, 2));
}

void AnalyticServiceHandler::CountAd(const AdEvent& event) {
    // One ad is counted when its revenue is reported, and only if it was a rewarded one.
    if (event.Kind != EAdEvent::RevenuePaid || event.Format != EAdFormat::Rewarded) return;
    Count("AdCount", Data->AdCount, 1);
    Track(AdRevenueSdk{event.Placement, event.Revenue, EnumText(event.Format), event.Network});
}

void AnalyticServiceHandler::TellOffer(const ShowInterstitialOfferSignal& shown) {
    const ExchangePackageRecord* row = packages.TryGetValue(shown.PackageId);
    if (!row || row->PurchaseOptions.empty() || row->PurchaseOptions.front().Costs.empty()) return;
    // The offer lasts as long as its longest package that can still be bought: with 600 and 3600
    // seconds left it reports 3600. One package without an end makes it -1, and with no package
    // available it is 0.
    double longest = 0;
    bool isEndless = false;
    for (const std::string& id : shown.Offer->StaticData->ExchangePackageName) {
        const auto package = packages.ContainsKey(id) ? shop.QueryExchangePackage(id) : nullptr;
        if (!package || !package->IsUnlocked || package->IsExpired()) continue;
        isEndless |= package->EndTime.Ticks == 0;
        longest = std::max(longest, package->RemainingTime().TotalSeconds());
    }
    Track(ProductShow{shown.ActionType, row->PurchaseOptions.front().Costs.front().CostAssetId,
                      isEndless ? -1 : static_cast<int>(longest)});
}

// ---- Heroes, items, quests

int AnalyticServiceHandler::NumberOf(const std::string& itemId) {
    // Gives each item a small number at first sight and keeps it. After 12 items the next one
    // raises the counter to 13 and is 13 from then on, whichever event names it.
    if (auto known = Data->ItemIdToCountDict.find(itemId); known != Data->ItemIdToCountDict.end()) return known->second;
    Count("EquipmentAcquire", Data->EquipmentAcquire, 1);
    return Data->ItemIdToCountDict[itemId] = Data->EquipmentAcquire;
}

void AnalyticServiceHandler::FollowHeroAndItems() {
    subscriptions += bus.Subscribe<UpgradeHeroSignal>([this](const UpgradeHeroSignal& hero) {
        Track(CharacterEvent{hero.HeroId, hero.Level, 0, "LEVEL_UP", "NULL", 1});
    });
    using Changed = InventoryManager::ItemChangeStateSignal;
    subscriptions += bus.Subscribe<Changed>([this](const Changed& change) {
        const Item& item = *change.Item;
        Track(EquipmentEvent{NumberOf(item.Id), item.BlueprintId, item.CurrentLevel, change.State, item.GetItemStar(),
                             change.Location, EnumText(item.Rarity)});
        // A removed item is also reported as spent, with amount 1. An acquired one is reported as
        // earned here only if it comes from a dungeon or from Wayfar; elsewhere this handler sends
        // just the equipment event.
        if (change.State == Changed::Remove)
            Track(SpendCurrency{change.Location, item.BlueprintId, 1});
        else if (change.State == Changed::Acquire && (change.Location == StaticValue::Location::Dungeon ||
                                                      change.Location == StaticValue::Location::Wayfar))
            Earn(Asset(item.BlueprintId, 1, StaticValue::AssetDefaultType::Item), change.Location);
    });
    using Packed = InventoryManager::BackpackChangeSignal;
    subscriptions += bus.Subscribe<Packed>([this](const Packed& change) {
        Track(BackpackChange{change.EquipmentId, NumberOf(change.ItemId), change.Type});
    });
}

void AnalyticServiceHandler::FollowQuests() {
    subscriptions += bus.Subscribe<TutorialStepCompletedSignal>(
        [this](const TutorialStepCompletedSignal& done) { Track(TutorialStep{done.TutorialStepId}); });
    subscriptions += bus.Subscribe<TaskChangeStatusSignal>([this](const TaskChangeStatusSignal& change) {
        if (!change.QuestLog || !change.TaskLog || change.TaskLog->TaskStatus != QuestStatus::Completed) return;
        // The namespace is needed, because the member NumberOf for items hides the function for
        // tasks.
        Track(Achievement{Game::NumberOf(*change.QuestLog, *change.TaskLog), change.QuestLog->QuestType});
    });
    subscriptions += bus.Subscribe<BuildingVFXSignal>([this](const BuildingVFXSignal& done) {
        const BuildingSlot* slot = towns.GetBuildingSlotFromTown(done.TownId, done.Index);
        if (done.Action != "Finish" || !slot) return;
        const auto& house = slot->BuildingInfo;
        Track(Building{EnumText(towns.GetBuildingRecord(house.BuildingBlueprintId).BuildingType), house.Level});
    });
    subscriptions += bus.Subscribe<TrackingQuestSignal>([this](const TrackingQuestSignal& deed) {
        // Kills are summed for the current visit; MoveTo reports them on leaving and clears them
        // on entering.
        if (deed.RequirementType == StaticValue::RequirementQuestStaticValue::KillEnemy)
            Data->TotalMobKill += deed.RequirementValue;
    });
}

// ---- Areas and encounters

// Area index of a zone: 1000 * position of its region in the table + position of the zone, both from 1.
int AnalyticServiceHandler::IndexOfZone(const std::string& zoneId) const {
    // Only the current region is searched. If it is the second in the table, its third zone is
    // 2001 + 2 = 2003; an unknown zone gives 0. The numbers follow the order of the table, and 100
    // regions fit below the first dungeon room.
    int first = 1001;
    for (const auto& [id, region] : regions) {
        if (id == common.CurrentRegionId()) {
            int index = first;
            for (const auto& [zone, record] : region.ZoneRecords) {
                if (zone == zoneId) return index;
                ++index;
            }
        }
        first += 1000;
    }
    return 0;
}

// Area index of a dungeon room: from 101,001; 100,000 for each dungeon, 1,000 for each layout.
int AnalyticServiceHandler::IndexOfRoom(const std::string& dungeon, const std::string& layout,
                                        const std::string& room) const {
    // The first room in the third layout of the second dungeon is 201,001 + 2,000 = 203,001. An
    // unknown dungeon, layout or room gives 0.
    int first = 101'001;
    for (const auto& [id, record] : dungeons) {
        int index = first;
        for (const auto& [layoutId, rooms] : record.Layouts) {
            if (id == dungeon && layoutId == layout) {
                auto found = std::ranges::find(rooms.DungeonRooms, room, &DungeonRoomGroup::RoomId);
                return found == rooms.DungeonRooms.end() ? 0
                                                         : index + static_cast<int>(found - rooms.DungeonRooms.begin());
            }
            index += 1000;
        }
        first += 100'000;
    }
    return 0;
}

void AnalyticServiceHandler::FollowWays() {
    Data->CurrentEGameMode = EGameMode::Normal;
    subscriptions +=
        bus.Subscribe<ChangeEntrySignal>([this](const ChangeEntrySignal& way) { Data->EntryMethod = way.Entry; });
    subscriptions += bus.Subscribe<ChangeGameModeSignal>([this](const ChangeGameModeSignal& mode) {
        Data->CurrentEGameMode = mode.CurrentMode;
        Data->PreviousEGameMode = mode.PreviousMode;
    });
    subscriptions +=
        bus.Subscribe<EnterAreaSignal>([this](const EnterAreaSignal& area) { MoveTo(IndexOfZone(area.AreaId)); });
    subscriptions += bus.Subscribe<DungeonEnterRoomSignal>([this](const DungeonEnterRoomSignal& entered) {
        const int room = IndexOfRoom(entered.DungeonId, entered.LayoutId, entered.RoomId);
        // An unknown room leaves the current area as it is, whereas an unknown zone goes to MoveTo
        // as 0 and ends the visit.
        if (room == 0) return;
        // Way and mode are set before MoveTo, because its events report them.
        Data->EntryMethod = ChangeEntrySignal::Teleport;
        Data->CurrentEGameMode = EGameMode::Dungeon;
        MoveTo(room);
    });
    subscriptions += bus.Subscribe<PoiEncounterSignal>([this](const PoiEncounterSignal& met) {
        // An encounter without an area of its own belongs to the one the player is in.
        const int area = met.AreaId.empty() ? Data->CurrentAreaIndex : IndexOfZone(met.AreaId);
        Track(Encounter{met.EncounterId, area, static_cast<int>(met.Result)});
    });
}

// Ends the visit to the old area and starts one in the new. The number 0 stands for no known area,
// so it gets neither event, and a repeated signal for the same area changes nothing.
void AnalyticServiceHandler::MoveTo(int area) {
    const int left = std::exchange(Data->CurrentAreaIndex, area);
    if (left == area) return;
    auto isFirstTime = [this](int index) { return Data->CachedAreaIdList.contains(index) ? 0 : 1; };
    if (left != 0) {
        // Raises the count only for an area that was never left before. Both this and the exit
        // event have to come before the insert below, or no area would ever be new.
        Count("StageCurrent", Data->StageCurrent, isFirstTime(left));
        // The way into the next area is at the same time the way out of this one.
        Track(CampaignAreaExit{EnumText(Data->PreviousEGameMode), left, Data->EntryMethod, isFirstTime(left),
                               Data->TotalMobKill, Data->CurrentBattleId});
        Data->CachedAreaIdList.insert(left);
        // The next exit reports the previous mode, so the present one is handed on.
        Data->PreviousEGameMode = Data->CurrentEGameMode;
    }
    if (area != 0) {
        // A fresh id for each visit, even to the same area, such as "2003_" followed by a new
        // GUID.
        Data->CurrentBattleId = Format("{0}_{1}", area, NewGuid());
        Track(CampaignAreaEnter{EnumText(Data->CurrentEGameMode), area, isFirstTime(area), Data->CurrentBattleId,
                                Data->EntryMethod});
        // Walking is assumed until a signal names another way, so a teleport counts for one entry
        // only.
        Data->EntryMethod = ChangeEntrySignal::Walk;
        Data->TotalMobKill = 0;
    }
}

// NonLazy, because the handler works by listening and should not wait until someone asks for it.
void InstallAnalytic(Container& project) { project.Bind<AnalyticServiceHandler>().NonLazy(); }

} // namespace Game
