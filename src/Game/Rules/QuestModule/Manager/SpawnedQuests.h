#pragma once
// Daily quests and those of the battle pass are handed out one by one as time goes by. Here stands which the player has
// got, and when he got the last; who hands them out is the quest module's business.

#include "Game/Data/Blueprints/Quests.h"
#include "Game/Rules/UserData/Types.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Game {

DateTime NormalizeUtc(DateTime time);      // times without a clock were written as UTC
std::string SeasonTimeText(TimeSpan left); // 05:06:07, 2d 3h 4m, 2M 15d 5h; nothing is left: 00:00:00

template<std::derived_from<BaseQuestData> Record> class DailyAndBattlePassManager : public BaseDataManager<Record> {
public:
    explicit DailyAndBattlePassManager(const QuestConfig& config) : config(config) {}

    virtual bool CanFillNewQuest() const { return !IsFullQuest(); }
    bool IsFullQuest() const { return Count() >= config.MaximumDailyQuestCount; }
    std::string GetRemainQuest() const { return Format("{0}/{1}", Count(), config.MaximumDailyQuestCount); }
    const std::vector<std::string>& GetListQuestIds() const { return this->Data->ListQuestId; }
    void AddQuest(const std::string& questId) { this->Data->ListQuestId.push_back(questId); }
    void RemoveQuest(const std::string& questId) {
        auto& ids = this->Data->ListQuestId;
        if (auto found = std::ranges::find(ids, questId); found != ids.end()) ids.erase(found);
    }

    DateTime GetLastSpawnTime() const { return this->Data->SaveSpawnTime; }
    void SaveSpawnTime(DateTime time) { // it never goes back
        if (this->Data->SaveSpawnTime < time) this->Data->SaveSpawnTime = time;
    }
    virtual std::string GetTimeSpawnToSpawnNewQuest() const { // what is left until the next one
        TimeSpan left = TimeSpan::Seconds(config.TimeToSpawnDailyQuest) - (Clock::Now() - GetLastSpawnTime());
        return Format("{0:hh\\:mm\\:ss}", TimeSpan{std::abs(left.Ticks)});
    }
    bool IsGameOpened() const { return this->Data->IsFirstTimeOpenGame; } // the first ones were handed out
    void SetFirstOpen(bool isOpened) { this->Data->IsFirstTimeOpenGame = isOpened; }
    bool IsSavedTime() const { return this->Data->IsSavedTime; }
    void SaveIsSavedTime(bool isSaved) { this->Data->IsSavedTime = isSaved; }

protected:
    int Count() const { return static_cast<int>(this->Data->ListQuestId.size()); }
    const QuestConfig& config;
};

class DailyQuestManager : public DailyAndBattlePassManager<DailyQuestData> {
public:
    explicit DailyQuestManager(const QuestConfig& config) : DailyAndBattlePassManager(config) {}
};

class BattlePassManager : public DailyAndBattlePassManager<BattlePassData> {
public:
    BattlePassManager(const QuestConfig& config, const BattlePassQuestBlueprint& quests)
        : DailyAndBattlePassManager(config), quests(quests) {}

    bool CanFillNewQuest() const override { return Data->ListQuestId.size() < quests.Count(); }
    std::string GetTimeSpawnToSpawnNewQuest() const override;
    // Rows that lie open on the screen.
    void CheckAddOrRemoveExpandedQuest(const std::string& questId, bool isExpanded);
    const std::vector<std::string>& ListQuestExPandedIds() const { return Data->ListExpandedQuestId; }
    bool HasQuestState() const { return !Data->ListQuestId.empty() || !Data->ListExpandedQuestId.empty(); }
    void ResetForNewCycle(DateTime now); // a new season

private:
    const BattlePassQuestBlueprint& quests;
};

} // namespace Game
