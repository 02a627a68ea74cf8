#pragma once
// Animation state machine, driven by triggers: a popup that opens and closes, a chest that shakes and opens.
//
//     mix 0.1                               seconds of blending between two states
//     state Idle loop                       the first state is the initial one
//     scale . 0:1 0.5:1.04 1:1              any track of Motion.h; the last key is the state's length
//     state Open next Idle                  continues with Idle at its end
//     on Open Open                          trigger, state; from any state
//     on Hit Shake from Idle
//
// Without a file every trigger has a state of the same name, which plays the figure's animation of that name, if any.

#include "Engine/Animation/Motion.h"
#include "Engine/Async/Event.h"

namespace Engine {

struct AnimatorStates {
    struct State {
        std::string Name, Next;
        bool Loops = false;
        float Length = 0;
        Engine::Motion Motion;
    };
    struct Change {
        std::string Trigger, To, From; // From: empty for any state
    };
    float Mix = 0;
    std::vector<State> States;
    std::vector<Change> Changes;

    const State* Find(std::string_view name) const;
    static AnimatorStates Parse(std::string_view text, std::string_view nameForErrors);
};

class Animator : public Component {
public:
    std::string Address;
    float Speed = 1;
    bool Unscaled = false;
    REFLECT(Animator, Address, Speed, Unscaled)

    // Takes effect at once. A trigger without a transition from the current state waits for a state that has one.
    void SetTrigger(std::string_view trigger);
    void Play(std::string_view state);

    const std::string& State() const { return state.Name; }
    bool IsIn(std::string_view name) const { return state.Name == name; }
    // Progress within the state: 1 is its end; a looping state continues above 1.
    float NormalizedTime() const { return state.Length > 0 ? time / state.Length : time > 0 ? 1 : 0; }
    bool IsInTransition() const { return mixing > 0; }

    Event<const std::string&> Entered;
    // Fired with the name of the state that ends: when another one begins, and when the object is disabled. So code
    // that waits for a state's end always continues.
    Event<const std::string&> Left;

    void SetData(std::shared_ptr<const AnimatorStates> data);
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    void Load();
    void Enter(AnimatorStates::State next);
    void TakeTriggers();
    AnimatorStates::State MakeState(std::string_view name) const; // for animators without a file

    std::shared_ptr<const AnimatorStates> data;
    AnimatorStates::State state;
    std::vector<std::string> waiting;
    MotionPlayer motion;
    float time = 0, shown = -1, mixing = 0;
};

} // namespace Engine
