#pragma once
// A component that is always in one of several states, each a class of its own with what belongs to it:
//
//     struct Waits final : BaseState<Guard> {
//         using BaseState::BaseState;
//         void Update() override { if (StateMachine.SeesHero()) StateMachine.TransitionTo<Hunts>(); }
//     };
//     Initialize({std::make_shared<Waits>(*this), std::make_shared<Hunts>(*this)});      // in Guard::Awake
//     TransitionTo<Waits>();

#include "Engine/Async/Event.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/Component.h"

#include <typeindex>

namespace Game {

struct IState {
    virtual ~IState() = default;
    virtual void Enter() {}
    virtual void Update() {}
    virtual void Exit() {}
};

template<class Machine> struct BaseState : IState {
    explicit BaseState(Machine& machine) : StateMachine(machine) {}
    Machine& StateMachine;
};

template<std::derived_from<IState> T> class BaseStateMachine : public Component {
public:
    void Initialize(std::vector<std::shared_ptr<T>> states) {
        TypeToState.clear();
        for (auto& state : states) {
            const T& known = *state;
            if (!TypeToState.emplace(typeid(known), std::move(state)).second)
                throw Error("{0} has two states of one class", Class().Name);
        }
    }

    // One that it does not have changes nothing. The present one is left and entered again.
    template<class S> void TransitionTo() {
        if (TypeToState.empty())
            return Log::Error("[{0}] State machine is not initialized before TransitionTo({1}).", Class().Name,
                              TypeName<S>());
        auto next = TypeToState.find(typeid(S));
        if (next == TypeToState.end()) return;
        if (current) current->Exit();
        previous = std::exchange(current, next->second.get());
        OnStateChanged(*current);
        current->Enter();
    }
    template<class S> S& GetState() const { return static_cast<S&>(*TypeToState.at(typeid(S))); }

    T* CurrentState() const { return current; } // none before the first transition
    T* PreviousState() const { return previous; }
    Event<T&> OnStateChanged; // before it is entered

    void Update() override {
        if (current) current->Update();
    }

private:
    std::unordered_map<std::type_index, std::shared_ptr<T>> TypeToState;
    T *current = nullptr, *previous = nullptr;
};

} // namespace Game
