#pragma once
// Queues of popups and actions that wait until their screen is in front: the level-up popup after a fight, a special
// offer, the next step of a tutorial.
//
//     const std::string main = "1.MainScene/MainScreenView";                      // a screen's ScreenId
//     later.AddScreenToQueueAction<LevelUpPresenter>(LevelUpModel{5}, "", main);
//     later.AddScreenToQueueAction<RatingPresenter>("rating", main)->SetDelay(1);
//     later.AddCommonActionToQueueAction([this](auto&) { ShowArrow(); }, "arrow", main)->SetDependActions({"rating"});
//
// Without a location an action may run on any screen. Settings made after adding count unless the action has already
// started.
//
// - Each location has a queue. When a screen comes to the front or an action completes, the first action that may start
//   does. Only one queue is examined: that of the screen or, if it is empty, the one without a location.
// - An action starts when the actions that it depends on are complete. Ids in no queue count as complete.
// - An action that waits for its delay blocks those behind it. A failed action counts as complete.
// - Adding an id that still waits at the same location replaces the old action.
// - A reload of the game removes all actions: they refer to the old records.

#include "Engine/Animation/Timeline.h"
#include "Engine/Animation/Tween.h"
#include "Kit/DataManager/BaseDataManager.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Kit {

class BaseQueueAction;
using QueueAction = std::shared_ptr<BaseQueueAction>;

class BaseQueueAction : public std::enable_shared_from_this<BaseQueueAction> {
public:
    using Work = std::function<void(const QueueAction& self)>;
    BaseQueueAction(std::string actionId, std::string location, Work work)
        : actionId(std::move(actionId)), location(std::move(location)), work(std::move(work)) {}

    const std::string actionId, location; // ScreenId of the screen on which it may start
    std::vector<std::string> dependActions;
    float delay = -1; // seconds

    QueueAction SetDelay(float seconds) {
        delay = seconds;
        return shared_from_this();
    }
    QueueAction SetDependActions(std::vector<std::string> ids) {
        dependActions = std::move(ids);
        return shared_from_this();
    }

    Event<> OnStart, OnComplete;
    void Complete(); // further calls do nothing

private:
    friend class GameQueueActionContext;
    Work work;
    Subscription stopped; // to the timeline's Stopped event
    bool isComplete = false;
};

class GameQueueActionContext : public IDataManagerLifecycle {
public:
    explicit GameQueueActionContext(ScreenManager& screens);

    // With autoHandleComplete = false somebody must call Complete on the action that the callback receives.
    QueueAction AddCommonActionToQueueAction(BaseQueueAction::Work callback, std::string actionId,
                                             std::string location = {}, bool autoHandleComplete = true);

    // Completes when the screen is no longer open. Default id: "ShowScreen_" and the presenter's class.
    template<std::derived_from<IScreenPresenter> P>
    requires std::is_void_v<typename P::ModelType> QueueAction AddScreenToQueueAction(std::string actionId = {},
                                                                                      std::string location = {}) {
        auto open = [this] { return screens.OpenScreen(ScreenClassOf<P>()); };
        return AddScreen(ScreenClassOf<P>(), open, true, std::move(actionId), std::move(location), 0);
    }
    // Completes as soon as the screen is open.
    template<std::derived_from<IScreenPresenter> P> QueueAction
    AddScreenToQueueAction(typename P::ModelType model, std::string actionId = {}, std::string location = {}) {
        return AddScreenToQueueActionCustom(ScreenClassOf<P>(), std::move(model), {}, std::move(actionId),
                                            std::move(location));
    }
    // For a presenter class that is known only at run time, with an optional view address.
    template<class TModel> QueueAction AddScreenToQueueActionCustom(const ScreenClass& type, TModel model,
                                                                    std::string customPath, std::string actionId = {},
                                                                    std::string location = {}, float delay = 0) {
        auto open = [this, &type, model = std::move(model), path = std::move(customPath)] {
            return screens.OpenScreen(type, model, path);
        };
        return AddScreen(type, open, false, std::move(actionId), std::move(location), delay);
    }

    // Completes when the timeline stops.
    QueueAction AddTimelineToQueueAction(TimelinePlayer& timeline, std::string actionId, std::string location = {});
    // Pauses the tween until its turn; completes when the tween completes or is killed.
    QueueAction AddTweenToQueueAction(Tween tween, std::string actionId, std::string location = {});

    void Append(const QueueAction& action) { Insert(action->location, action); }
    // Inserts at `index`; negative or too large means at the end. False when it replaced an action with the same id.
    bool Insert(const std::string& location, const QueueAction& action, int index = -1);
    // Both affect waiting actions only.
    bool Remove(const QueueAction& action);
    QueueAction SetIndex(const QueueAction& action, int index);

    std::string GetCurrentLocation() const { return curLocation; } // empty without a screen

private:
    struct Waiting {
        QueueAction Action;
        Subscription Delay; // running while the action waits for its delay
    };
    struct Running {
        QueueAction Action;
        Subscription Completed;
    };
    using Queue = std::vector<Waiting>;
    using Open = std::function<Task<ScreenManager::AnyScreen>()>;

    void End() override;
    QueueAction Add(std::string actionId, std::string location, BaseQueueAction::Work work, float delay = -1);
    QueueAction AddScreen(const ScreenClass& type, Open open, bool untilClosed, std::string actionId,
                          std::string location, float delay);
    Task<> ShowScreen(QueueAction action, const Open& open, bool untilClosed);
    void TryDequeue(const std::string& location, bool inNextFrame = false);
    void Dequeue(Queue& queue);
    void Start(QueueAction action);
    void OnCompleted(const BaseQueueAction& action);
    Queue::iterator Find(Queue& queue, const BaseQueueAction& action) const;
    bool IsHere(const std::string& location) const { return location.empty() || location == curLocation; }
    bool IsOnItsWay(const std::string& actionId) const;

    ScreenManager& screens;
    std::map<std::string, Queue> queues; // by location
    std::vector<Running> running;
    std::string curLocation;
    bool isDequeuing = false; // the last TryDequeue found waiting actions: a new one waits for the next call
    Subscription nextLook, activeScreen;
    CancelSource lifetime;
};
using GameQueueActionServices = GameQueueActionContext;

} // namespace Kit
