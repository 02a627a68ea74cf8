#pragma once
// What must not happen at once but later, one after the other, and only while the right screen is in front: the
// level-up popup after a fight, a special offer, the next step of a tutorial.
//
//     const std::string main = "1.MainScene/MainScreenView";                      // a screen's ScreenId
//     later.AddScreenToQueueAction<LevelUpPresenter>(LevelUpModel{5}, "", main);
//     later.AddScreenToQueueAction<RatingPresenter>("rating", main)->SetDelay(1);
//     later.AddCommonActionToQueueAction([this](auto&) { ShowArrow(); }, "arrow", main)->SetDependActions({"rating"});
//
// Without a location it may happen on any screen. What is set on the action afterwards counts unless it began at once.
//
// - Each location has a queue. When a screen comes to the front, or an action is over, the first one that may begin
//   does; only one queue is looked at: that of the screen, or, if it is empty, the one for any screen.
// - An action begins when those it depends on are over; ids that are not on their way count as over.
// - One that waits for its delay keeps those behind it waiting. One that fails is over.
// - Adding an id that still waits at the same location puts the new action in the place of the old one.

#include "Engine/Animation/Timeline.h"
#include "Engine/Animation/Tween.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Kit {

class BaseQueueAction;
using QueueAction = std::shared_ptr<BaseQueueAction>;

class BaseQueueAction : public std::enable_shared_from_this<BaseQueueAction> {
public:
    using Work = std::function<void(const QueueAction& self)>;
    BaseQueueAction(std::string actionId, std::string location, Work work)
        : actionId(std::move(actionId)), location(std::move(location)), work(std::move(work)) {}

    const std::string actionId, location; // where it may begin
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
    void Complete(); // it is over; a second call does nothing

private:
    friend class GameQueueActionContext;
    Work work;
    Subscription stopped; // of a timeline
    bool isComplete = false;
};

class GameQueueActionContext {
public:
    explicit GameQueueActionContext(ScreenManager& screens);

    // Without autoHandleComplete it is over when the callback, or whoever got the action from it, calls Complete.
    QueueAction AddCommonActionToQueueAction(BaseQueueAction::Work callback, std::string actionId,
                                             std::string location = {}, bool autoHandleComplete = true);

    // Over when the screen has gone out of sight again. Without an id it is "ShowScreen_" and the presenter's class.
    template<std::derived_from<IScreenPresenter> P>
    requires std::is_void_v<typename P::ModelType> QueueAction AddScreenToQueueAction(std::string actionId = {},
                                                                                      std::string location = {}) {
        auto open = [this] { return screens.OpenScreen(ScreenClassOf<P>()); };
        return AddScreen(ScreenClassOf<P>(), open, true, std::move(actionId), std::move(location), 0);
    }
    // Over as soon as the screen is open.
    template<std::derived_from<IScreenPresenter> P> QueueAction
    AddScreenToQueueAction(typename P::ModelType model, std::string actionId = {}, std::string location = {}) {
        return AddScreenToQueueActionCustom(ScreenClassOf<P>(), std::move(model), {}, std::move(actionId),
                                            std::move(location));
    }
    // The same for a class that is only known while the program runs, and with a view of that address.
    template<class TModel> QueueAction AddScreenToQueueActionCustom(const ScreenClass& type, TModel model,
                                                                    std::string customPath, std::string actionId = {},
                                                                    std::string location = {}, float delay = 0) {
        auto open = [this, &type, model = std::move(model), path = std::move(customPath)] {
            return screens.OpenScreen(type, model, path);
        };
        return AddScreen(type, open, false, std::move(actionId), std::move(location), delay);
    }

    // Over when it has stopped.
    QueueAction AddTimelineToQueueAction(TimelinePlayer& timeline, std::string actionId, std::string location = {});
    // Paused until it is its turn; over when it has completed or was killed.
    QueueAction AddTweenToQueueAction(Tween tween, std::string actionId, std::string location = {});

    void Append(const QueueAction& action) { Insert(action->location, action); }
    // At a place of the queue; a negative one, or one behind its end, is the end. False when it has taken the place of
    // an action of the same id.
    bool Insert(const std::string& location, const QueueAction& action, int index = -1);
    // Only while it waits.
    bool Remove(const QueueAction& action);
    QueueAction SetIndex(const QueueAction& action, int index);

    std::string GetCurrentLocation() const { return curLocation; } // empty without a screen

private:
    struct Waiting {
        QueueAction Action;
        Subscription Delay; // it runs
    };
    struct Running {
        QueueAction Action;
        Subscription Completed;
    };
    using Queue = std::vector<Waiting>;
    using Open = std::function<Task<ScreenManager::AnyScreen>()>;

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
    bool isDequeuing =
        false; // the last look met a queue that was not empty: what is added has to wait for the next one
    Subscription nextLook, activeScreen;
    CancelSource lifetime;
};
using GameQueueActionServices = GameQueueActionContext;

} // namespace Kit
