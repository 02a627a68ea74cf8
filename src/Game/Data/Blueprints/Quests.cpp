/*
 * Applies BLUEPRINT_READER to the quest tables and lets both kinds of task present their
 * requirements as base pointers.
 */
#include "Game/Data/Blueprints/Quests.h"

namespace Game {

BLUEPRINT_READER(MainQuestBlueprint)
BLUEPRINT_READER(SideQuestBlueprint)
BLUEPRINT_READER(AchievementBlueprint)
BLUEPRINT_READER(PlayerLevelAchievementBlueprint)
BLUEPRINT_READER(DailyQuestBlueprint)
BLUEPRINT_READER(BattlePassQuestBlueprint)
BLUEPRINT_READER(QuestConfig)

namespace {
// The pointers refer to elements of the task's own vector, so they dangle once the record is
// destroyed or that vector reallocates.
template<class List> std::vector<const QuestRequirement*> Each(const List& requirements) {
    std::vector<const QuestRequirement*> list;
    for (const auto& requirement : requirements) list.push_back(&requirement);
    return list;
}
} // namespace

std::vector<const QuestRequirement*> TaskRecord::RequirementRecords() const { return Each(Requirements); }
std::vector<const QuestRequirement*> MainQuestTaskRecord::RequirementRecords() const { return Each(Requirements); }

} // namespace Game
