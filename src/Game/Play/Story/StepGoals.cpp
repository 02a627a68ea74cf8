// Goals of tutorial steps: owned currencies and items, quest status, distance, visible objects. Kills are counted in
// Game/World/POIModule/Goals.cpp.

#include "Engine/Base/Log.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Foundation/TutorialSystem/GoalSystem.h"
#include "Foundation/TutorialSystem/StepHolds.h"
#include "Foundation/TutorialSystem/Steps.h"
#include "Foundation/TutorialSystem/TutorialObjectCollection.h"
#include "Game/Play/Story/TutorialSteps.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Kit/UIModule/DeferredActions.h"
#include "Kit/UIModule/SceneDirector.h"

namespace Game {

namespace {

// ---- Possessions and quests

struct OwnerCurrency {
    std::string CurrencyId;
    int CurrencyAmount = 0;
    REFLECT(OwnerCurrency, CurrencyId, CurrencyAmount)
};
struct OwnerItemComponent {
    std::string BlueprintId;
    int ItemCount = 0;
    REFLECT(OwnerItemComponent, BlueprintId, ItemCount)
};
struct OwnerTicket { // any expedition map
    REFLECT(OwnerTicket)
};
struct WaitQuestStatusComponent {
    std::string QuestId, TaskId;
    bool IsCheckTask = false; // true: status of the task, else of the whole quest
    int QuestStatus = 0;      // bit mask of the accepted statuses
    REFLECT(WaitQuestStatusComponent, QuestId, TaskId, IsCheckTask, QuestStatus)
};
struct CheckQuestToCompleteFtue {
    std::string QuestId;
    REFLECT(CheckQuestToCompleteFtue, QuestId)
};

// The wallet is read anew in each update, so it doesn't matter whether the player got the currency
// before or during the step.
class OwnerCurrencySystem final : public GoalSystem {
public:
    explicit OwnerCurrencySystem(WalletManager& wallet) : wallet(wallet) {}
    void OnUpdate() override {
        CompleteWhen<const OwnerCurrency>([&](Entity, const OwnerCurrency& goal) {
            const Currency* currency = wallet.Get(goal.CurrencyId);
            // More than the amount also counts. A currency that the wallet doesn't return keeps
            // the goal open, even if the amount is 0.
            return currency && currency->Get() >= goal.CurrencyAmount;
        });
    }

private:
    WalletManager& wallet;
};

class OwnerItemSystem final : public GoalSystem {
public:
    explicit OwnerItemSystem(InventoryManager& inventory) : inventory(inventory) {}
    void OnUpdate() override {
        CompleteWhen<const OwnerItemComponent>([&](Entity, const OwnerItemComponent& goal) {
            // Counts the entries of the returned list, not amounts within an entry. The cast keeps
            // the comparison signed: without it, a negative ItemCount would become a huge unsigned
            // number, while now it is met at once.
            return static_cast<int>(inventory.GetItemFromId(goal.BlueprintId, true).size()) >= goal.ItemCount;
        });
        CompleteWhen<const OwnerTicket>(
            [&](Entity, const OwnerTicket&) { return !inventory.GetExpeditionTickets().empty(); });
    }

private:
    InventoryManager& inventory;
};

class WaitOnQuestStatusSystem final : public GoalSystem {
public:
    explicit WaitOnQuestStatusSystem(QuestManager& quests) : quests(quests) {}

    void OnUpdate() override {
        CompleteWhen<const WaitQuestStatusComponent>([&](Entity, const WaitQuestStatusComponent& goal) {
            auto quest = quests.GetQuest(goal.QuestId);
            // The second lookup is for quests that GetQuest doesn't return but that are kept as
            // rewarded. If neither call finds the quest, the goal stays open.
            if (!quest) quest = quests.GetQuestRewarded(goal.QuestId);
            if (!quest) return false;
            // The journal contains all main quests from the beginning, but only the first unfinished one has begun.
            const bool isLater = quest->QuestStatus == QuestStatus::InProgress &&
                                 quest->QuestProviderType == QuestProviderType::Main &&
                                 quest != quests.GetCurrentMainQuestNotFinish();
            // A later quest counts as NotStarted here; otherwise a step that waits for InProgress
            // would end before the player gets to that quest. The check of a task below reads the
            // task's own status and ignores isLater.
            if (!goal.IsCheckTask)
                return ValidateStatus(goal.QuestStatus, isLater ? QuestStatus::NotStarted : quest->QuestStatus);
            auto task = std::ranges::find(quest->TaskProgress, goal.TaskId, &TaskLog::TaskId);
            // An unknown TaskId gives end(), which has to be tested before task is dereferenced;
            // the goal then stays open.
            if (task == quest->TaskProgress.end() || !ValidateStatus(goal.QuestStatus, task->TaskStatus)) return false;
            Log::Info("[WaitOnQuestStatusSystem] Task {0} in Quest {1} reached status {2}, required {3}", goal.TaskId,
                      goal.QuestId, EnumText(task->TaskStatus), goal.QuestStatus);
            return true;
        });
        CompleteWhen<const CheckQuestToCompleteFtue>([&](Entity, const CheckQuestToCompleteFtue& goal) {
            const auto quest = quests.GetQuest(goal.QuestId);
            return quest && quest->QuestStatus == QuestStatus::Completed;
        });
    }

private:
    static bool ValidateStatus(int requireStatus, QuestStatus current) {
        // True if requireStatus contains each bit of current. With a mask of 6, a status of 2
        // passes (2 & ~6 = 0) and a status of 1 doesn't (1 & ~6 = 1). A status with the value 0
        // passes with any mask, and a mask of 0 accepts nothing else.
        return (static_cast<int>(current) & ~requireStatus) == 0;
    }

    QuestManager& quests;
};

// ---- Distances and visible objects

struct TriggerByDistanceFTUE {
    Name ConditionId; // a spawner
    float Distance = 5;
    REFLECT(TriggerByDistanceFTUE, ConditionId, Distance)
};
struct TriggerByDistanceWorldMap {
    std::string ConditionId; // an object of the scene
    float XDistance = 0, YDistance = 0, ZDistance = 0;
    REFLECT(TriggerByDistanceWorldMap, ConditionId, XDistance, YDistance, ZDistance)
};
struct WaitHasObjectTag {
    std::string Source;
    bool IgnoreState = true, IsActiveState = false; // else the object must be active, or inactive
    REFLECT(WaitHasObjectTag, Source, IgnoreState, IsActiveState)
};
struct WaitGameQueueAction {
    std::string ActionId, Location; // empty ActionId: generated; Location: a screen
    bool PrefixCurrentSceneName = true;
    float Delay = 0; // seconds
    // Set at run time and left out of REFLECT, unlike the settings above.
    bool IsQueued = false;
    REFLECT(WaitGameQueueAction, ActionId, Location, PrefixCurrentSceneName, Delay)
};

// The hero enters the trigger of a spawner, near its centre.
struct FTUETriggerByDistanceSystem final : GoalSystem {
    void OnUpdate() override {
        CompleteWhen<const TriggerByDistanceFTUE>([&](Entity, const TriggerByDistanceFTUE& goal) {
            bool isNear = false;
            ForEach<With<OnStatefulTriggerTag>>(
                [&](Entity place, const SpawnerOwnerTag& spawner, const Buffer<StatefulTriggerEvent>& events) {
                    if (spawner.SpawnerId != goal.ConditionId) return;
                    for (const StatefulTriggerEvent& event : events) {
                        const Entity other = event.GetOtherEntity(place);
                        // Only the Enter event counts, so the distance is measured at that moment.
                        // With Distance 5, a hero who enters 4 units from the centre ends the
                        // step; one who enters at 7 doesn't, and coming closer inside the trigger
                        // changes nothing until he enters again.
                        if (event.State == StatefulEventState::Enter && world.Has<CharacterTag>(other))
                            isNear |= Length(PlaceOf(other) - PlaceOf(place)) <= goal.Distance;
                    }
                });
            return isNear;
        });
    }
};

struct TriggerByDistanceWorldMapSystem final : GoalSystem {
    void OnUpdate() override {
        CompleteWhen<const TriggerByDistanceWorldMap>([&](Entity, const TriggerByDistanceWorldMap& goal) {
            const Entity hero = world.SingleOrNone<With<CharacterTag>>();
            // Without a hero the search of the scene is skipped, and the null target keeps the
            // goal open.
            const Object* target =
                hero ? TutorialObjectCollection::GetObjectInstanceByPath(goal.ConditionId, false) : nullptr;
            if (!target) return false;
            const Vector3 way = target->Position() - PlaceOf(hero);
            // A box around the object, not a sphere: each axis has its own limit. With limits 3, 2
            // and 3, an offset of (-3, 1, 2) passes, while (0, 2.5, 0) fails because of y alone. A
            // limit left at 0 accepts only an equal coordinate.
            return std::abs(way.x) <= goal.XDistance && std::abs(way.y) <= goal.YDistance &&
                   std::abs(way.z) <= goal.ZDistance;
        });
    }
};

struct WaitHasObjectSystem final : GoalSystem {
    void OnUpdate() override {
        CompleteWhen<const WaitHasObjectTag>([&](Entity step, const WaitHasObjectTag& goal) {
            // Only every 8 frames: the search visits the whole scene, and most goals wait for hours.
            if (Time().Frame % 8 && !HasJustBegun(step)) return false;
            const Object* found = TutorialObjectCollection::GetObjectInstanceByPath(goal.Source, false);
            // The object must exist in either case: a step that waits for an inactive object stays
            // open while the search finds none.
            return found && (goal.IgnoreState || found->IsActive() == goal.IsActiveState);
        });
    }
};

// Waits for the step's turn in the action queue of a screen. Tutorials queue one after the other, and not while another one
// shows something.
class WaitGameQueueActionSystem final : public GoalSystem {
public:
    explicit WaitGameQueueActionSystem(GameQueueActionContext& later) : later(later) {}

    void OnUpdate() override {
        ForEach<With<TaskIndex, ActivatedState>, Without<CompletedState>>([&](Entity step, WaitGameQueueAction& goal) {
            // A step waits here while its action is queued, while the tutorial in hasTurn runs, or
            // while a step holds something. IsQueued prevents a second Append for the same step in
            // the next frame.
            if (goal.IsQueued || IsRunning(world, hasTurn) || world.Any<With<StepHolds>>()) return;
            // IsQueued and hasTurn are set before Append: if the action starts at once, TakeTurn
            // may clear them, and setting them afterwards would undo this and leave the step
            // waiting for a turn that is over.
            goal.IsQueued = true;
            const auto* tutorial = world.Find<ContainerOwner>(step);
            hasTurn = tutorial ? tutorial->Value : Entity();
            // Index and Version together tell entities apart even if an index is used again: index
            // 12 and version 3 give WaitGameQueueAction_12_3.
            const std::string id =
                goal.ActionId.empty() ? Format("WaitGameQueueAction_{0}_{1}", step.Index, step.Version) : goal.ActionId;
            // In a scene Home, the location Main becomes Home/Main.
            const std::string location =
                goal.PrefixCurrentSceneName ? SceneDirector::CurrentSceneName + "/" + goal.Location : goal.Location;
            // The delay is set before Append, because an idle queue starts the action at once.
            auto complete = [this, step, turn = hasTurn, alive = std::weak_ptr(lifetime)](const QueueAction& action) {
                // The queue may run the action after the world is gone, so alive is tested first,
                // before world is reached through this.
                if (!alive.expired() && world.Exists(step)) TakeTurn(step, turn);
                // Completed even if the step no longer exists, so that the action doesn't remain
                // open in the queue.
                action->Complete();
            };
            auto action = std::make_shared<BaseQueueAction>(id, location, complete);
            later.Append(action->SetDelay(goal.Delay));
        });
    }
    // The system holds the only shared owner, so the reset makes the weak pointers in the queued
    // actions expire.
    void OnDestroy() override { lifetime.reset(); }

private:
    // Queues the step again if another tutorial has begun to show something since it was queued.
    void TakeTurn(Entity step, Entity tutorial) {
        // On success hasTurn stays set: the tutorial keeps the turn as long as it runs, and
        // OnUpdate holds the others back.
        if (!world.Any<With<StepHolds>>())
            return EntitiesStateMachineHelper::TransitionToState<CompletedState>(world, step);
        world.Edit<WaitGameQueueAction>(step).IsQueued = false;
        // If this tutorial stopped running while its action was queued, another one may have taken
        // hasTurn since, and that entry must stay.
        if (hasTurn == tutorial) hasTurn = {};
    }

    GameQueueActionContext& later;
    Entity hasTurn;                                           // the tutorial that has queued
    std::shared_ptr<int> lifetime = std::make_shared<int>(0); // of the world
};

} // namespace

// Binds nine words to their components, but adds only seven systems, because OwnerItemSystem and
// WaitOnQuestStatusSystem serve two components each. CheckQuestToCompleteFtue goes through the
// converter for active actions, the other words through the one for goals.
void RegisterStepGoals(SystemList& systems) {
    AddTaskWord<CheckQuestToCompleteFtue, ITaskActiveActionComponentConverter>("CheckQuestToCompleteFtue");
    AddTaskWord<OwnerCurrency, ITaskGoalComponentConverter>("OwnerCurrency");
    AddTaskWord<OwnerItemComponent, ITaskGoalComponentConverter>("OwnerItemComponent");
    AddTaskWord<OwnerTicket, ITaskGoalComponentConverter>("OwnerTicket");
    AddTaskWord<TriggerByDistanceFTUE, ITaskGoalComponentConverter>("TriggerByDistanceFTUE");
    AddTaskWord<TriggerByDistanceWorldMap, ITaskGoalComponentConverter>("TriggerByDistanceWorldMap");
    AddTaskWord<WaitGameQueueAction, ITaskGoalComponentConverter>("WaitGameQueueAction");
    AddTaskWord<WaitHasObjectTag, ITaskGoalComponentConverter>("WaitHasObjectTag");
    AddTaskWord<WaitQuestStatusComponent, ITaskGoalComponentConverter>("WaitQuestStatusComponent");
    systems.Add<FTUETriggerByDistanceSystem, OwnerCurrencySystem, OwnerItemSystem, TriggerByDistanceWorldMapSystem,
                WaitGameQueueActionSystem, WaitHasObjectSystem, WaitOnQuestStatusSystem>();
}

} // namespace Game
