// Sounds for quest progress and for upgrades.

#include "Engine/Inject/Hooks.h"
#include "Game/Rules/QuestModule/Manager/QuestJournal.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Screens/QuestScreens/QuestRewardPopup.h"
#include "Kit/SoundManager/AudioManager.h"

namespace Game {

namespace {

// Turns quest, task and deed signals into sounds. Initialize makes three independent subscriptions
// whose handlers use this object, and they are held in a member so that they last as long as it
// does.
class QuestSounds final : public IInitializable {
public:
    QuestSounds(SignalBus& signals, AudioManager& audio) : signals(signals), audio(audio) {}

    void Initialize() override {
        subscriptions += signals.Subscribe<QuestChangeStatusSignal>([this](const QuestChangeStatusSignal& news) {
            const QuestLog& quest = *news.QuestLog;
            // Completion is heard for every type of quest, a new quest only for story quests.
            if (quest.QuestStatus == QuestStatus::Completed) audio.PlaySound("quest_done");
            if (quest.QuestStatus == QuestStatus::NotStarted && IsStory(quest)) audio.PlaySound("quest_new");
        });
        subscriptions += signals.Subscribe<TaskChangeStatusSignal>([this](const TaskChangeStatusSignal& news) {
            auto isOpen = [](const TaskLog& task) { return task.TaskStatus != QuestStatus::Completed; };
            // Plays for a finished task while another one is still open. Of three tasks, the first
            // two to finish are heard here; after the last one nothing is open, and the quest's
            // own completion sound can stand alone.
            if (!isOpen(*news.TaskLog) && std::ranges::any_of(news.QuestLog->TaskProgress, isOpen))
                audio.PlaySound("quest_step");
        });
        subscriptions += signals.Subscribe<TrackingQuestSignal>([this](const TrackingQuestSignal& deed) {
            // A linear search by deed name. A type that is not in the table yields the end of the
            // array and stays silent.
            const auto* known = std::ranges::find(DeedSounds, deed.RequirementType, &DeedSound::Deed);
            if (known != std::end(DeedSounds)) audio.PlaySound(known->Sound);
        });
    }

private:
    struct DeedSound {
        std::string_view Deed, Sound;
    };
    // Several deeds may share a sound, but a deed should be listed once, because the search stops
    // at its first match.
    static constexpr DeedSound DeedSounds[] = {
        {StaticValue::RequirementQuestStaticValue::ActivePlate, "lamp"},
        {StaticValue::RequirementQuestStaticValue::DestroyLock, "boom"},
        {StaticValue::RequirementQuestStaticValue::DestroyTotem, "boom"},
        {StaticValue::RequirementQuestStaticValue::ProvideAssets, "buy"},
        {StaticValue::RequirementQuestStaticValue::ReRollWeaponModifier, "upgrade"},
        {StaticValue::RequirementQuestStaticValue::SalvageItem, "sell"},
        {StaticValue::RequirementQuestStaticValue::UpgradeBackPack, "upgrade"},
        {StaticValue::RequirementQuestStaticValue::UpgradeBuilding, "upgrade"},
        {StaticValue::RequirementQuestStaticValue::UpgradeHero, "upgrade"},
        {StaticValue::RequirementQuestStaticValue::UpgradeItem, "upgrade"}};

    // Daily quests and those of passes are too many for a sound each.
    static bool IsStory(const QuestLog& quest) {
        return quest.QuestProviderType == QuestProviderType::Main || quest.QuestProviderType == QuestProviderType::Side;
    }

    SignalBus& signals;
    AudioManager& audio;
    Subscriptions subscriptions;
};

} // namespace

// The class is local to this file, so no other code can ask for it by type. NonLazy has the
// container create it regardless; otherwise nothing would subscribe.
void InstallQuestSounds(Container& project) { project.Bind<QuestSounds>().NonLazy(); }

} // namespace Game
