#pragma once
// Seasons and event passes: a track of milestones, each with a reward, some only for those who bought the pass.

#include "Engine/Base/Clock.h"
#include "Game/Data/Blueprints/Quests.h"

namespace Game {

struct BattlePassMileStoneProgress {
    std::string Progress; // its id, by which it is remembered as claimed
    int Level = 0;
    int XP = 0; // points that it takes
    bool IsPremium = false;
    std::string Icon;
    std::vector<QuestRewardRecord> RewardRecords; // the first is the one on display
    REFLECT(BattlePassMileStoneProgress, Progress, Level, XP, IsPremium, Icon, RewardRecords)
};
struct BattlePassMileStoneRecord { // a season
    std::string Id;
    DateTime EndTime;
    int UnlockPremiumAtLevel = 0;
    std::string Description, WeaponId;
    Rarity WeaponRarity = Rarity::None;
    int MaximumUnlockBpPlus = 0; // levels that the greater pass gives at once
    std::string PremiumPackageId, PremiumPlusPackageId, UnlockNextMileStonePackageId;
    std::vector<BattlePassMileStoneProgress> Progresses;
    REFLECT(BattlePassMileStoneRecord, Id, EndTime, UnlockPremiumAtLevel, Description, WeaponId, WeaponRarity,
            MaximumUnlockBpPlus, PremiumPackageId, PremiumPlusPackageId, UnlockNextMileStonePackageId, Progresses)
};
BLUEPRINT(BattlePassMileStoneBlueprint, "BattlePassMileStone", std::string, BattlePassMileStoneRecord)

struct EventPassQuestRecord : QuestWithTasks<TaskRecord> {
    int ChapterIndex = 0; // the day that opens it, from 1; 0: open from the start
    bool IsMilestone = false, IsPremium = false;
    std::string PointResourceId; // of a milestone: the currency that counts the points
    bool ShowFeatureReward = false;
    REFLECT_DERIVED(EventPassQuestRecord, QuestWithTasks<TaskRecord>, ChapterIndex, IsMilestone, IsPremium,
                    PointResourceId, ShowFeatureReward)
};
struct EventPassRecord {
    std::string EventId, Name, IconAddressablePath;
    double AvailableTime = 0;
    std::string PackageId; // its purchase buys the pass
    int ExpPerLevel = 0;
    std::vector<EventPassQuestRecord> Quests;
    REFLECT(EventPassRecord, EventId, Name, IconAddressablePath, AvailableTime, PackageId, ExpPerLevel, Quests)
};
BLUEPRINT(ElitePassBlueprint, "ElitePass", std::string, EventPassRecord)
BLUEPRINT(NewbieEventBlueprint, "NewbieEvent", std::string, EventPassRecord)

} // namespace Game
