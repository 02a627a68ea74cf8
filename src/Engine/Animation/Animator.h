#pragma once
// Something with states of its own, which others only trigger: a popup that comes and goes, a chest that shakes and
// opens.
//
//     mix 0.1                               seconds in which one state turns into the next
//     state Idle loop                       the first one is where it begins
//     scale . 0:1 0.5:1.04 1:1              all that Motion.h knows; the last key is the state's length
//     state Open next Idle                  goes on by itself at its end
//     on Open Open                          trigger, state; from any state
//     on Hit Shake from Idle
//
// Without a file every trigger has a state of its own name: it plays the figure's animation of that name, if there is
// one.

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
        std::string Trigger, To, From; // From is empty for any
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

    // Takes effect at once. One that the present state does not know waits for a state that does.
    void SetTrigger(std::string_view trigger);
    void Play(std::string_view state);

    const std::string& State() const { return state.Name; }
    bool IsIn(std::string_view name) const { return state.Name == name; }
    // How far the state has played: 1 is its end, a looping one goes on counting.
    float NormalizedTime() const { return state.Length > 0 ? time / state.Length : time > 0 ? 1 : 0; }
    bool IsInTransition() const { return mixing > 0; }

    Event<const std::string&> Entered;
    // Told when another state begins, and when the object is switched off or goes: who waits for an end always hears of
    // it.
    Event<const std::string&> Left;

    void SetData(std::shared_ptr<const AnimatorStates> data);
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    void Load();
    void Enter(AnimatorStates::State next);
    void TakeTriggers();
    AnimatorStates::State MakeState(std::string_view name) const; // for those without a file

    std::shared_ptr<const AnimatorStates> data;
    AnimatorStates::State state;
    std::vector<std::string> waiting;
    MotionPlayer motion;
    float time = 0, shown = -1, mixing = 0;
};

} // namespace Engine
