#pragma once
// Saved lists of the daily quests and battle pass quests that were handed out, and when. The providers hand them out
// (QuestProviders.h).

#include "Game/Data/Blueprints/Quests.h"
#include "Game/Rules/UserData/Types.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Game {

DateTime NormalizeUtc(DateTime time); // times without a time zone are UTC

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
    void SaveSpawnTime(DateTime time) { // never moves backwards
        if (this->Data->SaveSpawnTime < time) this->Data->SaveSpawnTime = time;
    }
    virtual std::string GetTimeSpawnToSpawnNewQuest() const { // time left until the next quest
        TimeSpan left = TimeSpan::Seconds(config.TimeToSpawnDailyQuest) - (Clock::Now() - GetLastSpawnTime());
        return Format("{0:hh\\:mm\\:ss}", TimeSpan{std::abs(left.Ticks)});
    }
    bool IsGameOpened() const { return this->Data->IsFirstTimeOpenGame; } // the first quests were handed out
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
    // Quests whose rows are expanded on the screen.
    void CheckAddOrRemoveExpandedQuest(const std::string& questId, bool isExpanded);
    const std::vector<std::string>& ListQuestExPandedIds() const { return Data->ListExpandedQuestId; }
    bool HasQuestState() const { return !Data->ListQuestId.empty() || !Data->ListExpandedQuestId.empty(); }
    void ResetForNewCycle(DateTime now); // for a new season

private:
    const BattlePassQuestBlueprint& quests;
};

} // namespace Game
