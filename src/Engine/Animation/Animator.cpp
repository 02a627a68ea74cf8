/*
 * Reads animator files and runs their states on an object. Triggers wait in `waiting` until
 * TakeTriggers finds a change that fits; that, Play and the end of a state lead to Enter, which
 * replaces `state`, restarts the clock and fires the events. Update advances the time and lets the
 * MotionPlayer pose the object. Without data, a state is made from the name of the trigger.
 */
#include "Engine/Animation/Animator.h"
#include "Engine/Animation/SkeletonView.h"
#include "Engine/Base/LineReader.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"

namespace Engine {

AnimatorStates AnimatorStates::Parse(std::string_view text, std::string_view nameForErrors) {
    AnimatorStates states;
    LineReader line(text, nameForErrors);
    while (line.Next()) {
        if (line.Take("mix")) {
            states.Mix = std::max(line.Number(), 0.0f);
        } else if (line.Take("state")) {
            State& state = states.States.emplace_back();
            state.Name = line.Word();
            while (!line.AtEnd()) {
                if (line.Take("loop"))
                    state.Loops = true;
                else if (line.Take("next"))
                    state.Next = line.Word();
                else if (line.Take("length"))
                    state.Length = line.Number();
                else
                    line.Fail("a state has no \"{0}\"", line.Peek());
            }
        } else if (line.Take("on")) {
            Change change{std::string(line.Word()), std::string(line.Word()), ""};
            if (line.Take("from")) change.From = line.Word();
            states.Changes.push_back(std::move(change));
        } else if (states.States.empty() || !states.States.back().Motion.Read(line)) {
            line.Fail("\"{0}\" is not known here", line.Peek());
        }
    }
    // A written length can only prolong a state: `length 0.5` with a last key at 1 gives 1.
    for (State& state : states.States) state.Length = std::max(state.Length, state.Motion.Length);
    if (states.States.empty()) throw Error("{0}: an animator needs a state", nameForErrors);
    // Checked after the whole text, so a change may name a state further down. TakeTriggers relies
    // on this check: it dereferences the result of Find.
    for (const Change& change : states.Changes) {
        if (!states.Find(change.To)) throw Error("{0}: there is no state \"{1}\"", nameForErrors, change.To);
    }
    return states;
}

const AnimatorStates::State* AnimatorStates::Find(std::string_view name) const {
    for (const State& state : States) {
        if (state.Name == name) return &state;
    }
    return nullptr;
}

AnimatorStates::State Animator::MakeState(std::string_view name) const {
    AnimatorStates::State made;
    made.Name = name;
    auto* figure = Owner().Get<SkeletonView>();
    made.Length = 0.25f;
    if (figure && figure->Data().Has(name)) {
        made.Length = figure->Data().Duration(name);
        made.Motion.Channels.push_back({Motion::Play, ".", {0}, {}, {std::string(name)}});
    }
    return made;
}

void Animator::Load() {
    if (data || Address.empty()) return;
    data = Assets::Load<AnimatorStates>(Address).Wait();
}

void Animator::SetData(std::shared_ptr<const AnimatorStates> newData) {
    data = std::move(newData);
    if (data && IsActiveAndEnabled()) Enter(data->States.front());
}

void Animator::SetTrigger(std::string_view trigger) {
    Load();
    if (!data) return Enter(MakeState(trigger));
    waiting.emplace_back(trigger);
    TakeTriggers();
}

void Animator::Play(std::string_view name) {
    Load();
    const AnimatorStates::State* found = data ? data->Find(name) : nullptr;
    if (found || !data) Enter(found ? *found : MakeState(name));
}

// The oldest trigger that fits wins, and among its changes the first in the file. A call makes at
// most one change itself; the other triggers keep waiting.
void Animator::TakeTriggers() {
    for (size_t i = 0; data && i < waiting.size(); ++i) {
        for (const AnimatorStates::Change& change : data->Changes) {
            if (change.Trigger != waiting[i] || (!change.From.empty() && change.From != state.Name)) continue;
            // Removed before Enter, whose event handlers may call SetTrigger and would find it
            // again.
            waiting.erase(waiting.begin() + static_cast<ptrdiff_t>(i));
            return Enter(*data->Find(change.To));
        }
    }
}

void Animator::Enter(AnimatorStates::State next) {
    std::string before = std::exchange(state, std::move(next)).Name;
    time = 0;
    shown = -1;
    mixing = before.empty() || !data ? 0 : data->Mix;
    // With -1 as the time before, Play keys at 0 start. Weight 0 leaves position, scale, rotation
    // and opacity as they are when blending begins.
    motion.Show(Owner(), state.Motion, 0, -1, mixing > 0 ? 0 : 1);
    shown = 0;
    // A copy, since a handler of Left may enter another state and replace `state`.
    std::string now = state.Name;
    if (!before.empty()) Left.Fire(before);
    Entered.Fire(now);
}

void Animator::OnEnable() {
    Load();
    if (data) Enter(data->States.front());
}

void Animator::OnDisable() {
    waiting.clear();
    // The state is emptied first, so handlers see none and the next OnEnable starts without
    // blending.
    std::string before = std::exchange(state, {}).Name;
    if (!before.empty()) Left.Fire(before);
}

void Animator::Update() {
    if (state.Name.empty()) return;
    float delta = (Unscaled ? Scene::UnscaledDelta() : Scene::Delta()) * Speed;
    mixing = std::max(mixing - delta, 0.0f);
    time += delta;
    float at = std::min(time, state.Length);
    if (state.Loops && state.Length > 0) {
        // At length 1 and time 1.1, `at` is 0.1, below the last `shown`; -1 then lets the keys
        // from 0 on start again.
        at = std::fmod(time, state.Length);
        if (at < shown) shown = -1;
    }
    motion.Show(Owner(), state.Motion, at, shown, mixing > 0 ? 1 - mixing / data->Mix : 1);
    shown = at;
    // `time` is not wrapped, so a looping state with a Next also ends after its first round.
    const AnimatorStates::State* next =
        data && !state.Next.empty() && time >= state.Length ? data->Find(state.Next) : nullptr;
    if (next) Enter(*next);
    TakeTriggers();
}

} // namespace Engine
