/*
 * Plays a screen's named animations through tweens, an animator, timelines or the built-in popup
 * effect. A unit looks up what belongs to the name; where it finds nothing to play, the task ends
 * at once and the screen does not wait.
 */
#include "Kit/UIModule/TransitionUnits.h"

#include "Engine/Animation/Animator.h"
#include "Engine/Animation/Timeline.h"
#include "Engine/Animation/TweenAnimation.h"
#include "Engine/Async/Loop.h"
#include "Engine/UI/PlainLayout.h"

namespace Kit {

// ---- Tweens

void TweenTransition::SetupAnim() {
    for (auto* tween : Owner().GetAllInChildren<TweenAnimation>(true)) {
        // Tweens without an Id belong to no transition and keep their own settings.
        if (tween->Id.empty()) continue;
        tween->PlaysOnEnable = false;
        tween->Keeps = true;
    }
}

Sequence& TweenTransition::SequenceOf(const std::string& type) {
    // The empty entry stays when no tween matches, so the search through the children runs once
    // per name.
    auto [place, isNew] = sequences.try_emplace(type);
    Sequence& sequence = place->second;
    if (!isNew) return sequence;
    auto tweens = Owner().GetAllInChildren<TweenAnimation>(true);
    std::erase_if(tweens, [&](auto* tween) { return tween->Id != type; });
    if (tweens.empty()) return sequence;
    // Sorted by end time: delay 0.1 + duration 0.2 comes before 0 + 0.5. Equal ends keep the order
    // in which they were found.
    std::stable_sort(tweens.begin(), tweens.end(),
                     [](auto* a, auto* b) { return a->Delay + a->Duration < b->Delay + b->Duration; });

    TweenData data;
    // The last matching entry wins; without one the defaults play all tweens together with no
    // delay.
    for (const TweenData& entry : tweenAnimations) {
        if (entry.animationType == type) data = entry;
    }
    sequence = Sequence::Create();
    sequence.SetKeep();
    sequence.AppendInterval(data.sequenceDelay);
    // With a delay of 0.5, Append starts the first tween at 0.5 and each further one after its
    // predecessor, while Insert starts them all at 0.5.
    for (TweenAnimation* tween : tweens) {
        if (data.playInSequence)
            sequence.Append(tween->Get());
        else
            sequence.Insert(data.sequenceDelay, tween->Get());
    }
    return sequence;
}

Task<> TweenTransition::PlayAnimation(std::string type) {
    // Rewinds what the last outro has moved before the next intro.
    for (auto& [other, sequence] : sequences) {
        // Other types only pause the rest, so an outro starts from where the intro has left the
        // objects.
        if (other != type) type == "Intro" ? sequence.Rewind() : sequence.Pause();
    }
    Sequence sequence = SequenceOf(type);
    if (!sequence) co_return;
    sequence.Restart();
    co_await sequence.Wait(Owner().WhileActive());
}

void TweenTransition::OnDestroy() {
    for (auto& [type, sequence] : sequences) sequence.Kill();
}

// ---- Animator

Task<> AnimatorTransition::PlayAnimation(std::string type) {
    if (!animator) animator = Owner().Get<Animator>();
    if (!animator) co_return;
    animator->SetTrigger(type);
    // Holds its own reference to the animator. One that is destroyed or inactive counts as ended,
    // since it would not play on.
    auto ended = [playing = animator] {
        return !playing || !playing->IsActiveAndEnabled() ||
               (playing->NormalizedTime() >= 1 && !playing->IsInTransition());
    };
    co_await Until(ended, Owner().WhileActive());
}

// ---- Timelines

Task<> PlayableDirectorTransition::PlayAnimation(std::string type) {
    Ref<TimelinePlayer> playing;
    for (auto* player : Owner().GetAllInChildren<TimelinePlayer>(true)) {
        if (player->Owner().Name == type)
            playing = player;
        else
            player->Stop();
    }
    // Such a player would not report a stop, and the wait below would not end.
    if (!playing || !playing->Data() || !playing->IsActiveAndEnabled()) co_return;
    CompletionSource<> stopped;
    // Subscribed before Play, so that even an immediate stop is noticed.
    auto listening = playing->Stopped.Subscribe([&] { stopped.Set(); });
    playing->SetTime(0);
    playing->Play();
    co_await stopped.AsTask();
}

// ---- Popups

void PopupTransition::AddTo(BaseView& view) {
    // Must come first: the next line already uses the view's screenTransition.
    view.SetUp();
    auto& unit = view.screenTransition->transitionAnimationUnit;
    if (unit || view.Owner().Get<TransitionAnimationUnit>()) return;
    auto& mine = view.Owner().Add<PopupTransition>();
    auto* plain = view.Owner().GetInChildren<PlainFrame>(true);
    if (plain && plain->Popup) mine.frame = plain->Owner();
    mine.viewRoot = view.viewRoot;
    unit = mine;
}

void PopupTransition::Stop() {
    growing.Kill();
    fading.Kill();
}

Task<> PopupTransition::PlayAnimation(std::string type) {
    constexpr float small = 0.92f, secondsToGrow = 0.15f, secondsToGo = 0.12f;
    // Two tweens must not work on the same scale or alpha.
    Stop();
    const bool comes = type == "Intro";
    if (frame) {
        if (comes) frame->SetLocalScale({small, small, 1});
        growing = comes ? Tween::Scale(*frame, {1, 1, 1}, secondsToGrow)
                        : Tween::Scale(*frame, {small, small, 1}, secondsToGo);
        growing.SetUnscaled();
    }
    // Growing runs on after the return, so the intro holds up neither its waiters nor the input.
    if (comes) co_return;
    auto show = [group = viewRoot](float alpha) { group->Alpha = alpha; };
    // Starts at the current alpha, so a half-transparent popup does not flash up before it fades.
    fading = Tween::Float(viewRoot->Alpha, 0, secondsToGo, show).SetOwner(viewRoot).SetUnscaled();
    co_await fading.Wait(Owner().WhileActive());
}

} // namespace Kit
