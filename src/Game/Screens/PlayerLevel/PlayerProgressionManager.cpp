#include "Game/Screens/PlayerLevel/PlayerProgressionManager.h"

#include "Engine/Data/JsonObjects.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

namespace {

struct QuestCondition {
    std::string QuestId, TaskId; // without a task the quest itself
    int QuestStatus = 0;         // the flags that will do
    REFLECT(QuestCondition, QuestId, TaskId, QuestStatus)
};
struct ZoneCondition {
    std::string ZoneId;
    int RegionId = 0;
    REFLECT(ZoneCondition, ZoneId, RegionId)
};

int NumberOf(const std::string& value) {
    if (auto number = ParseInt(value)) return *number;
    throw Error("PlayerLevelProgress: \"{0}\" is no number", value);
}

} // namespace

PlayerProgressionManager::PlayerProgressionManager(const PlayerLevelProgressionBlueprint& table, UserDataManager& user,
                                                   UserCommonManager& common, const QuestManager& quests,
                                                   SignalBus& signals)
    : table(table), user(user), common(common), quests(quests) {
    subscriptions += signals.Subscribe<PlayerLevelUpSignal>([this] { Evaluate(); });
    subscriptions += signals.Subscribe<TaskChangeStatusSignal>([this] { Evaluate(); });
    subscriptions += signals.Subscribe<UnlockZoneSignal>([this] { Evaluate(); });
    subscriptions += user.PlayerPower().Subscribe([this](int) { Evaluate(); });
}

bool PlayerProgressionManager::IsSatisfied(const ProgressRequirement& requirement) const {
    const std::string& value = requirement.ProgressValue;
    if (requirement.ProgressType == "PlayerLevel") return user.PlayerLevelValue() >= NumberOf(value);
    if (requirement.ProgressType == "PlayerPower") return user.PlayerPower() >= NumberOf(value);
    if (requirement.ProgressType == "UnlockZone") {
        auto zone = ReadJson<ZoneCondition>(value);
        return common.IsZoneUnlock(zone.ZoneId, std::to_string(zone.RegionId));
    }
    if (requirement.ProgressType != "Quest") return false;
    auto condition = ReadJson<QuestCondition>(value);
    auto quest = quests.GetQuest(condition.QuestId);
    if (!quest) quest = quests.GetQuestRewarded(condition.QuestId);
    if (!quest) return false;
    if (condition.TaskId.empty()) return static_cast<int>(quest->QuestStatus) == condition.QuestStatus;
    auto task = std::ranges::find(quest->TaskProgress, condition.TaskId, &TaskLog::TaskId);
    return task != quest->TaskProgress.end() && (static_cast<int>(task->TaskStatus) & ~condition.QuestStatus) == 0;
}

bool PlayerProgressionManager::Apply(const PlayerProgressFeatureRecord& feature) {
    const std::string& type = feature.FeatureType;
    const std::string& value = feature.FeatureValue;
    // Caps only rise.
    if (type == "MaxBackpackAdditionalCount") {
        user.SaveAdditionalBackpackSlotCap(std::max(user.GetAdditionalBackpackSlotCap(), NumberOf(value)));
    } else if (type == "MaxInventoryAdditionalCount") {
        user.SaveAdditionalInventorySlotCap(std::max(user.GetAdditionalInventorySlotCap(), NumberOf(value)));
    } else if (type == "HeroBaseMaxLevel") {
        user.SaveBaseHeroLevelCap(std::max(user.GetBaseHeroLevelCap(), NumberOf(value)));
    } else if (type == "ItemBaseMaxLevel") {
        user.SaveBaseItemLevelCap(std::max(user.GetBaseItemLevelCap(), NumberOf(value)));
    } else if (type == "UnlockFeature" || type == "UnlockExpedition" || type == "UnlockAfkFeature" ||
               type == "UnlockGameMode") {
        user.TryAddNewUnlockFeature(value);
    } else if (type == "UnlockTransitGateRegion") {
        common.UnlockPoint(Format("[Region{0}] TransitGate", value));
    } else {
        return false;
    }
    return true;
}

bool PlayerProgressionManager::IsProgressCompleted(const std::string& progressId) const {
    const auto& given = user.GetAppliedFeature();
    auto row = given.find(progressId);
    return row != given.end() && row->second.size() >= table.GetDataById(progressId).Features.size();
}

void PlayerProgressionManager::Evaluate() {
    for (const auto& [id, row] : table) {
        if ((row.IsOneTime && user.IsOneTimeProgressCompleted(id)) || IsProgressCompleted(id) ||
            !std::ranges::all_of(row.Requirements, [&](const auto& requirement) { return IsSatisfied(requirement); }))
            continue;
        auto& given = user.GetAppliedFeature()[id];
        for (const PlayerProgressFeatureRecord& feature : row.Features) {
            if (!given.contains(feature.FeatureId) && Apply(feature)) given.insert(feature.FeatureId);
        }
        if (row.IsOneTime) user.SaveOneTimeProgressCompleted(id);
    }
}

} // namespace Game
