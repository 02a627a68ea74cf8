#pragma once
// Tables of the battle pass seasons, the elite pass and the newbie event: milestones, quests, free and premium rewards.

#include "Engine/Base/Clock.h"
#include "Game/Data/Blueprints/Quests.h"

namespace Game {

struct BattlePassMileStoneProgress {
    std::string Progress; // id under which the claim is saved
    int Level = 0;
    int XP = 0; // points required
    bool IsPremium = false;
    std::string Icon;
    std::vector<QuestRewardRecord> RewardRecords; // the first one is displayed
    REFLECT(BattlePassMileStoneProgress, Progress, Level, XP, IsPremium, Icon, RewardRecords)
};
struct BattlePassMileStoneRecord { // a season
    std::string Id;
    DateTime EndTime;
    int UnlockPremiumAtLevel = 0;
    std::string Description, WeaponId;
    Rarity WeaponRarity = Rarity::None;
    int MaximumUnlockBpPlus = 0; // levels that the premium plus pass grants at once
    std::string PremiumPackageId, PremiumPlusPackageId, UnlockNextMileStonePackageId;
    std::vector<BattlePassMileStoneProgress> Progresses;
    REFLECT(BattlePassMileStoneRecord, Id, EndTime, UnlockPremiumAtLevel, Description, WeaponId, WeaponRarity,
            MaximumUnlockBpPlus, PremiumPackageId, PremiumPlusPackageId, UnlockNextMileStonePackageId, Progresses)
};
BLUEPRINT(BattlePassMileStoneBlueprint, "BattlePassMileStone", std::string, BattlePassMileStoneRecord)

struct EventPassQuestRecord : QuestWithTasks<TaskRecord> {
    int ChapterIndex = 0; // chapter (day) that unlocks it, from 1; 0: available from the start
    bool IsMilestone = false, IsPremium = false;
    std::string PointResourceId; // of a milestone: the currency that counts the points
    bool ShowFeatureReward = false;
    REFLECT_DERIVED(EventPassQuestRecord, QuestWithTasks<TaskRecord>, ChapterIndex, IsMilestone, IsPremium,
                    PointResourceId, ShowFeatureReward)
};
struct EventPassRecord {
    std::string EventId, Name, IconAddressablePath;
    double AvailableTime = 0;
    std::string PackageId; // buying it unlocks the pass
    int ExpPerLevel = 0;
    std::vector<EventPassQuestRecord> Quests;
    REFLECT(EventPassRecord, EventId, Name, IconAddressablePath, AvailableTime, PackageId, ExpPerLevel, Quests)
};
BLUEPRINT(ElitePassBlueprint, "ElitePass", std::string, EventPassRecord)
BLUEPRINT(NewbieEventBlueprint, "NewbieEvent", std::string, EventPassRecord)

} // namespace Game
