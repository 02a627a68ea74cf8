#pragma once
// Coroutines: a function that returns `Task<T>` may `co_await` without blocking the main loop.
//
//     Task<int> Shop::Buy(std::string item) {          // parameters by value: references may be gone after a wait
//         co_await server.Pay(item);                    // goes on when that is done, on the main loop
//         co_await Delay(0.5f, lifetime.Token());       // see Loop.h for waits, Cancel.h for objects that may go
//         co_return bag.Add(item);
//     }
//     int count = co_await shop.Buy("sword");           // a failure is thrown here
//     shop.Buy("sword").Forget();                       // a failure goes to the log
//
// A task starts at once and runs to its first unfinished wait; awaiting a finished task doesn't suspend. Destroying a
// Task object doesn't stop the work. Several tasks may await the same one and resume in the order in which they came.
// If the awaited thing is destroyed (the loop, the last copy of a CompletionSource), the wait throws Cancelled, so
// every task ends.
//
// A coroutine lambda WITH captures is destroyed at the end of its statement, while its task still runs. Start it with
// RunTask, which keeps it alive:
//
//     RunTask([this, item]() -> Task<> { co_await NextFrame(); Show(item); }).Forget();
//
// g++ 12 destroys some temporaries twice when they stand in one statement with co_await: plain structs made with
// braces, copies captured by a lambda, objects made in a branch of "? :", by new or by throw. Give such an object a
// name first:
//
//     NoticeModel notice{title, text};                  auto ready = [view] { return view->IsReady(); };
//     co_await OpenPopup(notice);                       co_await Until(ready);
//
// Capturing by reference is safe there, since the locals of a task stay. A default argument of a task is written
// Options(), not {}. A test looks for the dangerous forms in all sources.

#include "Engine/Async/Cancel.h"
#include "Engine/Base/Error.h"
#include "Engine/Base/Pool.h"

#include <coroutine>

namespace Engine {

template<class T = void> class Task;

namespace Detail {

// A coroutine that awaits a task: node of a linked list, stored in the waiting coroutine's frame.
struct TaskWaiter {
    std::coroutine_handle<> Handle;
    TaskWaiter* Next = nullptr;
};

struct TaskState {
    explicit TaskState(void (*destroy)(TaskState*)) : Destroy(destroy) {}

    void Keep() { ++Owners; }
    void Release() {
        if (--Owners == 0) End();
    }
    void Add(TaskWaiter& waiter);
    // Resumes all waiting coroutines but the last, which is returned for symmetric transfer: long chains take no stack.
    std::coroutine_handle<> Complete();
    void ThrowIfFailed() {
        if (Failure) Rethrow();
    }

    void (*Destroy)(TaskState*);
    TaskWaiter *First = nullptr, *Last = nullptr;
    std::exception_ptr Failure;
    int Owners = 1; // reference count; the running coroutine holds one
    bool Done = false, FailureSeen = false;

private:
    void End();
    [[noreturn]] void Rethrow();
};

template<class T> struct TaskResult : TaskState {
    using TaskState::TaskState;
    std::optional<T> Value;
};
template<> struct TaskResult<void> : TaskState { using TaskState::TaskState; };

template<class T> struct TaskPromiseBase : TaskResult<T> {
    TaskPromiseBase() : TaskResult<T>(nullptr) {}

    struct Finish {
        bool await_ready() noexcept { return false; }
        template<class Promise> std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> self) noexcept {
            TaskState& state = self.promise();
            auto next = state.Complete();
            state.Release();
            return next;
        }
        void await_resume() noexcept {}
    };
    std::suspend_never initial_suspend() noexcept { return {}; }
    Finish final_suspend() noexcept { return {}; }
    void unhandled_exception() { this->Failure = std::current_exception(); }
    static void* operator new(size_t size) { return Allocate(size); }
    static void operator delete(void* block, size_t size) { Free(block, size); }
};

template<class T> struct TaskPromise : TaskPromiseBase<T> {
    Task<T> get_return_object();
    template<class U> void return_value(U&& value) { this->Value.emplace(std::forward<U>(value)); }
};
template<> struct TaskPromise<void> : TaskPromiseBase<void> {
    Task<void> get_return_object();
    void return_void() {}
};

} // namespace Detail

template<class T> class [[nodiscard]] Task {
public:
    using promise_type = Detail::TaskPromise<T>;

    Task() = default; // finished from the start
    explicit Task(Detail::TaskState* state) : state(state) { state->Keep(); }
    Task(const Task& other) : state(other.state) {
        if (state) state->Keep();
    }
    Task(Task&& other) noexcept : state(std::exchange(other.state, nullptr)) {}
    // Any task converts to Task<>, which drops its result.
    template<class Other>
    requires std::is_void_v<T> Task(const Task<Other>& other) : state(other.state) {
        if (state) state->Keep();
    }
    Task& operator=(Task other) noexcept {
        std::swap(state, other.state);
        return *this;
    }
    ~Task() {
        if (state) state->Release();
    }

    bool IsDone() const { return !state || state->Done; }
    // Lets the task run without awaiting it. A failure is logged.
    void Forget() { *this = Task(); }
    // Only for a finished task. Throws the task's failure.
    T Result() const {
        if (!IsDone()) throw Error("The result of a task is taken before it is there");
        return Awaiter(*this).await_resume();
    }

    class Awaiter : Detail::TaskWaiter {
    public:
        explicit Awaiter(Task task, bool last = false) : task(std::move(task)), last(last) {}
        Awaiter(const Awaiter&) = delete;
        bool await_ready() const { return task.IsDone(); }
        void await_suspend(std::coroutine_handle<> waiting) {
            Handle = waiting;
            task.state->Add(*this);
        }
        T await_resume() {
            if constexpr (std::is_void_v<T>) {
                if (task.state) task.state->ThrowIfFailed();
            } else {
                if (!task.state) throw Error("A task without work has no result");
                task.state->ThrowIfFailed();
                T& value = *static_cast<Detail::TaskResult<T>*>(task.state)->Value;
                if constexpr (std::is_copy_constructible_v<T>) {
                    if (!last || task.state->Owners > 1) return value;
                }
                return std::move(value);
            }
        }

    private:
        Task task;
        bool last; // awaited as a temporary: the result may be moved out
    };
    Awaiter operator co_await() const& { return Awaiter(*this); }
    Awaiter operator co_await() && { return Awaiter(std::move(*this), true); }

private:
    template<class> friend class Task;
    Detail::TaskState* state = nullptr;
};

template<class T> Task<T> Detail::TaskPromise<T>::get_return_object() {
    this->Destroy = [](TaskState* state) {
        std::coroutine_handle<TaskPromise>::from_promise(*static_cast<TaskPromise*>(state)).destroy();
    };
    return Task<T>(this);
}
inline Task<void> Detail::TaskPromise<void>::get_return_object() {
    Destroy = [](TaskState* state) {
        std::coroutine_handle<TaskPromise>::from_promise(*static_cast<TaskPromise*>(state)).destroy();
    };
    return Task<void>(this);
}

// The writable end of a task (a promise), for a popup's answer or a server's reply. The first result counts, later ones
// are ignored. Copies share one task; destroying the last copy without a result cancels those who wait.
template<class T = void> class CompletionSource {
public:
    CompletionSource() : shared(std::make_shared<Shared>()) {}

    Task<T> AsTask() const { return shared->task; }
    bool IsDone() const { return shared->task.IsDone(); }

    // False if there was a result already. Waiting tasks resume before this returns.
    template<class... Result> bool Set(Result&&... result) {
        static_assert(sizeof...(Result) == !std::is_void_v<T>);
        if (IsDone()) return false;
        if constexpr (!std::is_void_v<T>) shared->state->Value.emplace(std::forward<Result>(result)...);
        Shared::Complete(shared->task, shared->state);
        return true;
    }
    bool Fail(std::exception_ptr failure) { return shared->Fail(std::move(failure)); }
    bool Fail(std::string_view message) { return Fail(std::make_exception_ptr(Error(std::string(message)))); }
    bool Cancel() { return Fail(std::make_exception_ptr(Cancelled())); }

private:
    using State = Detail::TaskResult<T>;
    struct Shared {
        State* state = new State([](Detail::TaskState* state) { delete static_cast<State*>(state); });
        Task<T> task{state};

        ~Shared() {
            if (!state->Done) Fail(std::make_exception_ptr(Cancelled()));
        }
        bool Fail(std::exception_ptr failure) {
            if (state->Done) return false;
            state->Failure = std::move(failure);
            Complete(task, state);
            return true;
        }
        // Holds the task by value, since resumed tasks may destroy this object.
        static void Complete(Task<T>, State* state) {
            auto next = state->Complete();
            state->Release();
            next.resume();
        }
    };
    std::shared_ptr<Shared> shared;
};

// Starts a coroutine lambda and keeps its captures alive until it is finished.
template<class F> auto RunTask(F work) -> std::invoke_result_t<F&> { co_return co_await work(); }

// Waits for all tasks, then throws the first failure in the order of the list, if there is one.
Task<> WhenAll(std::vector<Task<>> tasks);
template<class... T> Task<> WhenAll(const Task<T>&... tasks) { return WhenAll(std::vector<Task<>>{tasks...}); }
template<class T> Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks) {
    co_await WhenAll(std::vector<Task<>>(tasks.begin(), tasks.end()));
    std::vector<T> results;
    for (auto& task : tasks) results.push_back(task.Result());
    co_return results;
}
// Returns the index of the first task to finish. The others run on.
Task<size_t> WhenAny(std::vector<Task<>> tasks);
template<class... T> Task<size_t> WhenAny(const Task<T>&... tasks) { return WhenAny(std::vector<Task<>>{tasks...}); }

// Lets the wait for a task be cancelled; the task itself runs on.
Task<> DoneOrCancelled(Task<> task, CancelToken token);
template<class T> Task<T> WithCancel(Task<T> task, CancelToken token) {
    co_await DoneOrCancelled(task, token);
    co_return co_await std::move(task);
}

} // namespace Engine
