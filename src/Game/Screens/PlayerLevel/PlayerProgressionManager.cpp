/*
 * Gives the player the features of each progress row whose requirements are all met. Level-ups,
 * task changes, unlocked zones and changes of player power all lead to Evaluate, which goes
 * through the table until no further pass is asked for. IsSatisfied tests one requirement and
 * Apply carries out one feature. The ids of applied features are kept by UnlockManager, so a later
 * pass does not apply them again.
 */
#include "Game/Screens/PlayerLevel/PlayerProgressionManager.h"

#include "Engine/Base/LineReader.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"
#include "Foundation/ToolsCollection/Registry.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/Services/IProgressFeatureHandler.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

namespace {

// JSON in the ProgressValue of a "Quest" requirement.
struct QuestCondition {
    std::string QuestId, TaskId; // without a task id: the quest itself
    std::string QuestStatus;     // accepted states: "6" or "Completed, Rewarded"
    REFLECT(QuestCondition, QuestId, TaskId, QuestStatus)
};
// JSON in the ProgressValue of an "UnlockZone" requirement. The region is a number here, but
// IsZoneUnlock takes it as text.
struct ZoneCondition {
    std::string ZoneId;
    int RegionId = 0;
    REFLECT(ZoneCondition, ZoneId, RegionId)
};

// Joins the named states into one bit mask: two states with the values 2 and 4 would give 6. An
// unknown name throws, which makes Evaluate leave out the row.
int StatusFlags(std::string_view names) {
    int flags = 0;
    SplitText(names, ',', [&](std::string_view name) {
        // Drops the spaces after a comma. For a name of spaces only the search returns npos, and
        // min limits that to the length.
        name.remove_prefix(std::min(name.find_first_not_of(' '), name.size()));
        const auto flag = EnumValue(TypeOf<QuestStatus>(), name);
        if (!flag) throw Error("PlayerLevelProgress: \"{0}\" is no status of a quest", name);
        flags |= static_cast<int>(*flag);
    });
    return flags;
}

// Throws instead of assuming 0, because a requirement of 0 would be met at once.
int NumberOf(const std::string& value) {
    if (auto number = ParseInt(value)) return *number;
    throw Error("PlayerLevelProgress: \"{0}\" is no number", value);
}

} // namespace

PlayerProgressionManager::PlayerProgressionManager(const PlayerLevelProgressionBlueprint& table, UserDataManager& user,
                                                   UnlockManager& unlocks, UserCommonManager& common,
                                                   const QuestManager& quests,
                                                   std::vector<std::shared_ptr<IProgressFeatureHandler>> handlers,
                                                   SignalBus& signals)
    : table(table), user(user), unlocks(unlocks), common(common), quests(quests),
      handlers(MapByKey(handlers, &IProgressFeatureHandler::FeatureType)) {
    // Whatever a requirement can depend on needs a subscription here. Without it, a fulfilled row
    // would wait until some other event calls Evaluate.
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
    // An unknown type is never satisfied, so its row stays closed without an error in the log.
    if (requirement.ProgressType != "Quest") return false;
    auto condition = ReadJson<QuestCondition>(value);
    auto quest = quests.GetQuest(condition.QuestId);
    // A quest that is not found among the current ones may already be rewarded.
    if (!quest) quest = quests.GetQuestRewarded(condition.QuestId);
    if (!quest) return false;
    const int wanted = StatusFlags(condition.QuestStatus);
    if (condition.TaskId.empty()) return static_cast<int>(quest->QuestStatus) == wanted;
    auto task = std::ranges::find(quest->TaskProgress, condition.TaskId, &TaskLog::TaskId);
    // The task passes if its status has no bit outside the mask: with a mask of 6, status 2 or 4
    // passes and 8 does not.
    return task != quest->TaskProgress.end() && (static_cast<int>(task->TaskStatus) & ~wanted) == 0;
}

// Returns false for a type that is neither listed here nor has a handler; the caller then does not
// record the feature as applied. Bad numbers throw.
bool PlayerProgressionManager::Apply(const PlayerProgressFeatureRecord& feature) {
    const std::string& type = feature.FeatureType;
    const std::string& value = feature.FeatureValue;
    // Caps never decrease.
    if (type == "MaxBackpackAdditionalCount") {
        // Rows need not be applied in the order of their values: with 40 saved, a value of 30
        // leaves 40.
        unlocks.SaveAdditionalBackpackSlotCap(std::max(unlocks.GetAdditionalBackpackSlotCap(), NumberOf(value)));
    } else if (type == "MaxInventoryAdditionalCount") {
        unlocks.SaveAdditionalInventorySlotCap(std::max(unlocks.GetAdditionalInventorySlotCap(), NumberOf(value)));
    } else if (type == "HeroBaseMaxLevel") {
        unlocks.SaveBaseHeroLevelCap(std::max(unlocks.GetBaseHeroLevelCap(), NumberOf(value)));
    } else if (type == "ItemBaseMaxLevel") {
        unlocks.SaveBaseItemLevelCap(std::max(unlocks.GetBaseItemLevelCap(), NumberOf(value)));
    } else if (type == "UnlockFeature" || type == "UnlockExpedition" || type == "UnlockAfkFeature" ||
               type == "UnlockGameMode") {
        unlocks.TryAddNewUnlockFeature(value);
    } else if (type == "UnlockTransitGateRegion") {
        common.UnlockPoint(Format("[Region{0}] TransitGate", value));
    } else if (type == "UnlockRegion") {
        // For the value 2 this unlocks region 2, the points "[Region2] teleport_town_region_2" and
        // "Lamp_2_1", and zone 1 of that region.
        common.UnlockRegion(value, true);
        common.UnlockPoint(Format("[Region{0}] teleport_town_region_{0}", value));
        common.UnlockPoint(Format("Lamp_{0}_1", value)); // the lamp at which the player arrives
        common.UnlockZone("1", value);
    } else if (auto handler = handlers.find(type); handler != handlers.end()) {
        handler->second->Apply(value);
    } else {
        return false;
    }
    return true;
}

// Compares feature by feature, so a row that gains a feature in the table counts as open again and
// only the new feature is applied.
bool PlayerProgressionManager::IsProgressCompleted(const std::string& progressId) const {
    const auto& applied = unlocks.GetAppliedFeature();
    auto given = applied.find(progressId);
    return given != applied.end() &&
           std::ranges::all_of(table.GetDataById(progressId).Features,
                               [&](const auto& feature) { return given->second.contains(feature.FeatureId); });
}

// Unlocking a feature may fulfil the conditions of others, and calls this again.
void PlayerProgressionManager::Evaluate() {
    isAskedAgain = true;
    // A call from within a pass only leaves its request in isAskedAgain. If row A unlocks a zone
    // that row B needs, the signal returns here, and the outer loop makes another pass that finds
    // B fulfilled.
    if (isEvaluating) return;
    isEvaluating = true;
    // The flag is cleared before the pass, so a request made during the pass is kept.
    while (std::exchange(isAskedAgain, false)) {
        for (const auto& [id, row] : table) {
            if (broken.contains(id)) continue;
            // Caught per row, so one mistake in the table does not stop the other rows or leave
            // isEvaluating set.
            try {
                TryApplyProgress(row);
            } catch (const std::exception& mistake) {
                Log::Error("PlayerLevelProgress {0} is left out: {1}", id, mistake.what());
                // Skipped from now on, which also keeps the same error from being logged at each
                // evaluation.
                broken.insert(id);
            }
        }
    }
    isEvaluating = false;
}

void PlayerProgressionManager::TryApplyProgress(const PlayerLevelProgressRecord& row) {
    if ((row.IsOneTime && unlocks.IsOneTimeProgressCompleted(row.Id)) || IsProgressCompleted(row.Id) ||
        !std::ranges::all_of(row.Requirements, [&](const auto& requirement) { return IsSatisfied(requirement); }))
        return;
    // Creates the entry even for a row without features; IsProgressCompleted needs it to see such
    // a row as completed.
    auto& given = unlocks.GetAppliedFeature()[row.Id];
    for (const PlayerProgressFeatureRecord& feature : row.Features) {
        // Recorded one by one after success, so if a later feature throws, the earlier ones stay
        // recorded.
        if (!given.contains(feature.FeatureId) && Apply(feature)) given.insert(feature.FeatureId);
    }
    // From here on the row is skipped even if the table gives it more features.
    if (row.IsOneTime) unlocks.SaveOneTimeProgressCompleted(row.Id);
}

} // namespace Game
