// Quests are heard: the hero's tune begins with a new one, goes on with each step and is whole at the end.

#include "Engine/Inject/Hooks.h"
#include "Game/QuestModule/Manager/QuestJournal.h"
#include "Game/QuestModule/Signals.h"
#include "Game/QuestModule/UIs/QuestRewardPopup.h"
#include "Kit/SoundManager/AudioManager.h"

namespace Game {

namespace {

class QuestSounds final : public IInitializable {
public:
    QuestSounds(SignalBus& signals, AudioManager& audio) : signals(signals), audio(audio) {}

    void Initialize() override {
        subscriptions += signals.Subscribe<QuestChangeStatusSignal>([this](const QuestChangeStatusSignal& news) {
            const QuestLog& quest = *news.QuestLog;
            if (quest.QuestStatus == QuestStatus::Completed) audio.PlaySound("quest_done");
            if (quest.QuestStatus == QuestStatus::NotStarted && IsStory(quest)) audio.PlaySound("quest_new");
        });
        subscriptions += signals.Subscribe<TaskChangeStatusSignal>([this](const TaskChangeStatusSignal& news) {
            auto isOpen = [](const TaskLog& task) { return task.TaskStatus != QuestStatus::Completed; };
            if (!isOpen(*news.TaskLog) && std::ranges::any_of(news.QuestLog->TaskProgress, isOpen))
                audio.PlaySound("quest_step");
        });
    }

private:
    // Those of a day or a pass come by the dozen.
    static bool IsStory(const QuestLog& quest) {
        return quest.QuestProviderType == QuestProviderType::Main || quest.QuestProviderType == QuestProviderType::Side;
    }

    SignalBus& signals;
    AudioManager& audio;
    Subscriptions subscriptions;
};

} // namespace

void InstallQuestSounds(Container& project) { project.Bind<QuestSounds>().NonLazy(); }

} // namespace Game
