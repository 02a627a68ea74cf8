/*
 * Plays one animation at a time and locks the input meanwhile. PlayAnim starts Run detached, and
 * whichever comes first, the end of the animation or Stop, completes the shared `playing` source
 * and thereby releases the waiters.
 */
#include "Kit/UIModule/UIScreenTransition.h"

#include "Engine/Base/Log.h"
#include "Engine/UI/EventSystem.h"

namespace Kit {

void UIScreenTransition::Awake() {
    if (!transitionAnimationUnit) transitionAnimationUnit = Owner().Get<TransitionAnimationUnit>();
    if (transitionAnimationUnit) transitionAnimationUnit->SetupAnim();
}

Task<> UIScreenTransition::PlayAnim(std::string animType) {
    // Used up even if this call plays nothing for another reason.
    const bool isSkipped = std::exchange(skipsNext, false);
    // Animations on inactive objects would never end.
    if (isSkipped || !transitionAnimationUnit || IsPlaying() || !IsActiveAndEnabled()) return {};
    CompletionSource<> end;
    // Set before Run, which may finish at once and then needs it for Stop.
    playing = end;
    if (lockInput) inputLock = EventSystem::Current().Lock();
    Run(this, std::move(animType), end).Forget();
    return waitTransition ? end.AsTask() : Task<>();
}

Task<> UIScreenTransition::Run(Ref<UIScreenTransition> self, std::string animType, CompletionSource<> end) {
    try {
        co_await self->transitionAnimationUnit->PlayAnimation(animType);
    } catch (const Cancelled&) {
    } catch (const std::exception& error) {
        Log::Error("The animation \"{0}\" has failed: {1}", animType, error.what());
    }
    // After a Stop the next animation may be playing already.
    if (!end.IsDone()) self->Stop();
}

void UIScreenTransition::Stop() {
    inputLock.End();
    // Cleared before Set, so that a waiter resumed by it can start the next animation.
    if (auto ended = std::exchange(playing, std::nullopt)) ended->Set();
}

} // namespace Kit
