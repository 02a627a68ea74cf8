#pragma once
// Base class for components with a state machine. Each state is a class:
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

    // Unknown states are ignored. A transition to the current state leaves and re-enters it.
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

    T* CurrentState() const { return current; } // null before the first transition
    T* PreviousState() const { return previous; }
    Event<T&> OnStateChanged; // fired before the new state is entered

    void Update() override {
        if (current) current->Update();
    }

private:
    std::unordered_map<std::type_index, std::shared_ptr<T>> TypeToState;
    T *current = nullptr, *previous = nullptr;
};

} // namespace Game
