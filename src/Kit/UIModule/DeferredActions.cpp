/*
 * Holds actions in queues by location and starts them one after another. The Add methods wrap a
 * screen, timeline, tween or callback as work that ends in Complete. TryDequeue picks a queue,
 * Dequeue finds the first action in it that may start, and Start moves that action from waiting to
 * running. Its completion leads back to TryDequeue, which keeps the chain going; a screen change
 * and some insertions and removals also trigger it.
 */
#include "Kit/UIModule/DeferredActions.h"

#include "Engine/Async/Timers.h"
#include "Engine/Base/Log.h"
#include "Kit/Utilities/Extensions.h"

namespace Kit {

void BaseQueueAction::Complete() {
    if (std::exchange(isComplete, true)) return;
    // Handlers may drop the last other reference, as OnCompleted does when it removes the running
    // entry; this one keeps the action alive until the event is over.
    auto self = shared_from_this();
    OnComplete();
}

GameQueueActionContext::GameQueueActionContext(ScreenManager& screens) : screens(screens) {
    activeScreen = screens.CurrentActiveScreen.Subscribe([this](const ScreenManager::AnyScreen& screen) {
        curLocation = screen ? screen->ScreenId() : "";
        // The look waits for the next frame, so no action starts inside the screen change itself.
        TryDequeue(curLocation, true);
    });
}

// ---- Adding

QueueAction GameQueueActionContext::Add(std::string actionId, std::string location, BaseQueueAction::Work work,
                                        float delay) {
    auto action = std::make_shared<BaseQueueAction>(std::move(actionId), std::move(location), std::move(work));
    action->delay = delay;
    Append(action);
    return action;
}

QueueAction GameQueueActionContext::AddCommonActionToQueueAction(BaseQueueAction::Work callback, std::string actionId,
                                                                 std::string location, bool autoHandleComplete) {
    auto work = [callback = std::move(callback), autoHandleComplete](const QueueAction& self) {
        callback(self);
        if (autoHandleComplete) self->Complete();
    };
    return Add(std::move(actionId), std::move(location), std::move(work));
}

QueueAction GameQueueActionContext::AddScreen(const ScreenClass& type, Open open, bool untilClosed,
                                              std::string actionId, std::string location, float delay) {
    // Two openings of one presenter class without an id share this default, so at the same
    // location the later replaces the one still waiting.
    if (actionId.empty()) actionId = Format("ShowScreen_{0}", type.Name);
    auto work = [this, open = std::move(open), untilClosed](const QueueAction& self) {
        ShowScreen(self, open, untilClosed).Forget();
    };
    return Add(std::move(actionId), std::move(location), std::move(work), delay);
}

// The reference to `open` outlasts the awaits because the coroutine holds the action, whose work
// owns the function.
Task<> GameQueueActionContext::ShowScreen(QueueAction action, const Open& open, bool untilClosed) {
    CancelToken alive = lifetime.Token();
    try {
        auto screen = co_await open();
        auto isClosed = [&] { return !screen->IsOpened(); };
        if (untilClosed) co_await Until(isClosed, alive);
    } catch (const Cancelled&) {
        // Only the end of this context leaves the action incomplete. If the opening itself was
        // cancelled, the action completes below, so that the queue goes on.
        if (alive.IsCancelled()) co_return;
    } catch (const std::exception& error) {
        Log::Error("The screen of the action {0} does not open: {1}", action->actionId, error.what());
    }
    action->Complete();
}

QueueAction GameQueueActionContext::AddTimelineToQueueAction(TimelinePlayer& timeline, std::string actionId,
                                                             std::string location) {
    auto work = [player = Ref<TimelinePlayer>(timeline)](const QueueAction& self) {
        if (!player || !player->IsActiveAndEnabled()) return self->Complete(); // it would never stop
        // The handler takes a plain pointer: the action owns this subscription, and a shared
        // pointer in it would keep the action alive in a circle. Subscribing comes before Play so
        // that an immediate stop is noticed.
        self->stopped = player->Stopped.Subscribe([action = self.get()] { action->Complete(); });
        player->Play();
    };
    return Add(std::move(actionId), std::move(location), std::move(work));
}

QueueAction GameQueueActionContext::AddTweenToQueueAction(Tween tween, std::string actionId, std::string location) {
    tween.Pause();
    auto work = [tween, alive = lifetime.Token()](const QueueAction& self) {
        RunTask([tween, alive, self]() -> Task<> {
            tween.Play();
            try {
                co_await tween.Wait(alive);
            } catch (const Cancelled&) {} // the tweened object was destroyed
            if (!alive.IsCancelled()) self->Complete();
        }).Forget();
    };
    return Add(std::move(actionId), std::move(location), std::move(work));
}

// ---- The queues

GameQueueActionContext::Queue::iterator GameQueueActionContext::Find(Queue& queue,
                                                                     const BaseQueueAction& action) const {
    // Actions are matched by id, not by object, so a new action finds the old one that it is to
    // replace.
    return std::find_if(queue.begin(), queue.end(),
                        [&](const Waiting& waiting) { return waiting.Action->actionId == action.actionId; });
}

bool GameQueueActionContext::Insert(const std::string& location, const QueueAction& action, int index) {
    Queue& queue = queues[location];
    auto same = Find(queue, *action);
    if (same == queue.end()) {
        TryInsert(queue, {action, {}}, index);
        // If the last look found nothing waiting, no completion may be due to start this action,
        // so it is examined at once. Otherwise it just joins the queue.
        if (IsHere(location) && !isDequeuing) TryDequeue(location);
        return true;
    }
    bool hadBegun = static_cast<bool>(same->Delay);
    // A replacement without an index takes the old place, not the end: if the old action stood at
    // 2, the new one goes in at 2. The place must be computed before the erase.
    if (index < 0) index = static_cast<int>(same - queue.begin());
    queue.erase(same);
    TryInsert(queue, {action, {}}, index);
    // The old action's running delay was blocking the queue and is gone with its entry, so a new
    // look is needed to get the queue moving.
    if (hadBegun) TryDequeue(curLocation);
    return false;
}

bool GameQueueActionContext::Remove(const QueueAction& action) {
    Queue& queue = queues[action->location];
    auto same = Find(queue, *action);
    if (same == queue.end()) return false;
    bool hadBegun = static_cast<bool>(same->Delay);
    queue.erase(same);
    if (hadBegun) TryDequeue(curLocation);
    return true;
}

QueueAction GameQueueActionContext::SetIndex(const QueueAction& action, int index) {
    Queue& queue = queues[action->location];
    if (auto same = Find(queue, *action); same != queue.end()) {
        // The whole entry moves, with its running delay, so a changed position does not restart
        // the wait.
        Waiting moved = std::move(*same);
        queue.erase(same);
        TryInsert(queue, std::move(moved), index);
    }
    return action;
}

void GameQueueActionContext::End() {
    // This must end before the queues are cleared, since its callback refers to one of them.
    // Actions already running are forgotten, but their work is not stopped.
    nextLook.End();
    isDequeuing = false;
    running.clear();
    queues.clear();
}

void GameQueueActionContext::TryDequeue(const std::string& location, bool inNextFrame) {
    nextLook.End();
    auto found = queues.find(location);
    if (found == queues.end() || found->second.empty()) found = queues.find("");
    isDequeuing = found != queues.end() && !found->second.empty();
    if (!isDequeuing) return;
    Queue& queue = found->second;
    // The reference stays valid until the next frame even if other locations are added, since a
    // map does not move its elements.
    if (inNextFrame)
        nextLook = Timer::NextFrame([this, &queue] { Dequeue(queue); });
    else
        Dequeue(queue);
}

// Running actions count as well as waiting ones, at every location, so a dependency is met only on
// completion, not on start.
bool GameQueueActionContext::IsOnItsWay(const std::string& actionId) const {
    auto isIt = [&](const auto& entry) { return entry.Action->actionId == actionId; };
    return std::any_of(running.begin(), running.end(), isIt) ||
           std::any_of(queues.begin(), queues.end(),
                       [&](auto& queue) { return std::any_of(queue.second.begin(), queue.second.end(), isIt); });
}

// Example: A depends on B, B has a delay of 1, C is free. A is skipped, B gets its timer, and the
// loop ends. Further looks stop at B, so C waits too. When B has completed, A starts, then C.
void GameQueueActionContext::Dequeue(Queue& queue) {
    for (Waiting& waiting : queue) {
        if (waiting.Delay) return;
        QueueAction action = waiting.Action;
        if (!IsHere(action->location)) continue;
        auto& needed = action->dependActions;
        if (std::any_of(needed.begin(), needed.end(), [&](auto& id) { return IsOnItsWay(id); })) continue;
        if (action->delay > 0)
            waiting.Delay = Timer::Once(action->delay, [this, action] { Start(action); });
        else
            Start(action);
        // One action per look. Leaving is also necessary because Start erases from the queue that
        // this loop walks through.
        return;
    }
}

// The action comes by value because erasing its entry below drops the queue's reference to it.
void GameQueueActionContext::Start(QueueAction action) {
    // Insert takes a location of its own, which may differ from the action's, so all queues are
    // searched.
    for (auto& [location, queue] : queues) {
        RemoveFirst(queue, [&](const Waiting& waiting) { return waiting.Action == action; });
    }
    auto onCompleted = [this, self = action.get()] { OnCompleted(*self); };
    // This comes before the work, which may complete the action immediately; a later subscription
    // would miss that and the queue would stand still.
    running.push_back({action, action->OnComplete.Subscribe(onCompleted)});
    try {
        action->OnStart();
        action->work(action);
    } catch (const std::exception& error) {
        Log::Error("The action {0} has failed: {1}", action->actionId, error.what());
        action->Complete();
    }
}

void GameQueueActionContext::OnCompleted(const BaseQueueAction& action) {
    // The entry goes before the next look, or actions that depend on this one would still be held
    // back.
    RemoveFirst(running, [&](const Running& entry) { return entry.Action.get() == &action; });
    TryDequeue(curLocation);
}

} // namespace Kit
