#include "Kit/UIModule/TransitionUnits.h"

#include "Engine/Animation/Animator.h"
#include "Engine/Animation/Timeline.h"
#include "Engine/Animation/TweenAnimation.h"
#include "Engine/Async/Loop.h"
#include "Engine/UI/PlainLayout.h"

namespace Kit {

// Tweens --------------------------------------------------------------------------------------------------------------

void TweenTransition::SetupAnim() {
    for (auto* tween : Owner().GetAllInChildren<TweenAnimation>(true)) {
        if (tween->Id.empty()) continue;
        tween->PlaysOnEnable = false;
        tween->Keeps = true;
    }
}

Sequence& TweenTransition::SequenceOf(const std::string& type) {
    auto [place, isNew] = sequences.try_emplace(type);
    Sequence& sequence = place->second;
    if (!isNew) return sequence;
    auto tweens = Owner().GetAllInChildren<TweenAnimation>(true);
    std::erase_if(tweens, [&](auto* tween) { return tween->Id != type; });
    if (tweens.empty()) return sequence;
    std::stable_sort(tweens.begin(), tweens.end(),
                     [](auto* a, auto* b) { return a->Delay + a->Duration < b->Delay + b->Duration; });

    TweenData data;
    for (const TweenData& entry : tweenAnimations) {
        if (entry.animationType == type) data = entry;
    }
    sequence = Sequence::Create();
    sequence.SetKeep();
    sequence.AppendInterval(data.sequenceDelay);
    for (TweenAnimation* tween : tweens) {
        if (data.playInSequence)
            sequence.Append(tween->Get());
        else
            sequence.Insert(data.sequenceDelay, tween->Get());
    }
    return sequence;
}

Task<> TweenTransition::PlayAnimation(std::string type) {
    // What the last outro has moved away comes back before the next intro.
    for (auto& [other, sequence] : sequences) {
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

// Animator ------------------------------------------------------------------------------------------------------------

Task<> AnimatorTransition::PlayAnimation(std::string type) {
    if (!animator) animator = Owner().Get<Animator>();
    if (!animator) co_return;
    animator->SetTrigger(type);
    auto ended = [playing = animator] {
        return !playing || !playing->IsActiveAndEnabled() ||
               (playing->NormalizedTime() >= 1 && !playing->IsInTransition());
    };
    co_await Until(ended, Owner().WhileActive());
}

// Timelines -----------------------------------------------------------------------------------------------------------

Task<> PlayableDirectorTransition::PlayAnimation(std::string type) {
    Ref<TimelinePlayer> playing;
    for (auto* player : Owner().GetAllInChildren<TimelinePlayer>(true)) {
        if (player->Owner().Name == type)
            playing = player;
        else
            player->Stop();
    }
    if (!playing || !playing->Data() || !playing->IsActiveAndEnabled()) co_return;
    CompletionSource<> stopped;
    auto listening = playing->Stopped.Subscribe([&] { stopped.Set(); });
    playing->SetTime(0);
    playing->Play();
    co_await stopped.AsTask();
}

// Plain popups --------------------------------------------------------------------------------------------------------

void PlainPopupTransition::AddTo(Object& view) {
    auto* plain = view.GetInChildren<PlainFrame>(true);
    if (!plain || !plain->Popup || view.Get<TransitionAnimationUnit>()) return;
    auto& unit = view.Add<PlainPopupTransition>();
    unit.frame = plain->Owner();
    view.Require<UIScreenTransition>().transitionAnimationUnit = unit; // it looked for one before
}

Task<> PlainPopupTransition::PlayAnimation(std::string type) {
    if (type != "Intro" || !frame) return {};
    growing.Kill();
    frame->SetLocalScale({0.92f, 0.92f, 1});
    growing = Tween::Scale(*frame, {1, 1, 1}, 0.15f);
    return {};
}

} // namespace Kit
