#include "Game/Play/Story/StoryScreen.h"

#include "Engine/Async/Loop.h"
#include "Engine/Async/Timers.h"
#include "Engine/Base/Log.h"
#include "Game/Play/Story/Signals.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

static constexpr char comicMusic[] = "comic_music";

// The first cut scene starts when the screen opens: the view was created earlier, behind the loading screen.
Task<> MainStoryFTUEScreenPresenter::OpenViewAsync() {
    Task<> opening = BaseScreenPresenter::OpenViewAsync();
    if (!std::exchange(isShown, true)) ShowFtue();
    return opening;
}

void MainStoryFTUEScreenPresenter::OnViewReady() {
    subscriptions += View->btnFinishComic->OnClick.Subscribe([this] { OnFinishComic(); });
    subscriptions += View->btnNextTimeline->OnClick.Subscribe([this] { OnNextTimeline(); });
    subscriptions += View->skipAllBtn->OnClick.Subscribe([this] { OnSkip(); });
    subscriptions += Signals().Subscribe<PlayerDeathOnMainStorySignal>([this] { OnPlayerDeath().Forget(); });
}

Task<> MainStoryFTUEScreenPresenter::BindData() {
    worlds.WorldInstance()->FindSystem<GetInputSystem>()->SetJoystick(*View->floatingJoystick);
    sounds.PushBackGroundMusic(StaticValue::SoundString::StoryBGM, BGMPriority::StoryBgm);
    return {};
}

void MainStoryFTUEScreenPresenter::Dispose() {
    for (const char* music : {StaticValue::SoundString::StoryBGM, comicMusic}) sounds.ChangeBgmPriority(music, 0);
}

// ---- Cut scenes

void MainStoryFTUEScreenPresenter::ShowFtue() {
    PlayTimeline(View->timeLine1, [this] {
        PlayTimeline(View->timeLine2, [this] {
            View->bg->SetActive(false);
            View->objHolderTut->SetActive(false);
            SetActiveSkipBtn(true); // the button that leaves the story stays
        });
    });
}

// A missing timeline ends at once. A timeline that still plays is dropped, with its onFinish: the hero may die during it.
void MainStoryFTUEScreenPresenter::PlayTimeline(TimelinePlayer* director, std::function<void()> onFinish) {
    timelineEvents.Clear();
    if (timeline) timeline->Owner().SetActive(false);
    timeline = director;
    onTimelineFinish = std::move(onFinish);
    View->btnNextTimeline->Owner().SetActive(director);
    SetActiveSkipBtn(director);
    if (!director) return std::exchange(onTimelineFinish, {})();
    Log::Info("Play timeline: {0}", director->Owner().Name);
    timelineEvents += director->Stopped.Subscribe([this] { OnTimelineStopped(); });
    timelineEvents += director->Passed.Subscribe([director](const Timeline::Marker& marker) {
        if (marker.Name == "wait") director->Pause(); // until a button stops it
    });
    director->Owner().SetActive(true);
    director->SetTime(0);
    director->Play();
    director->Evaluate();
}

void MainStoryFTUEScreenPresenter::OnTimelineStopped() {
    TimelinePlayer* director = std::exchange(timeline, {});
    if (!director) return;
    Log::Info("Timeline finished: {0}", director->Owner().Name);
    View->btnNextTimeline->Owner().SetActive(false);
    SetActiveSkipBtn(false);
    director->Owner().SetActive(false);
    std::exchange(onTimelineFinish, {})();
}

void MainStoryFTUEScreenPresenter::OnNextTimeline() {
    const Timeline::Track* marks = timeline && timeline->Data() ? timeline->Data()->FindTrack("MarkerTrack") : nullptr;
    if (!marks) return;
    const auto isAhead = [now = timeline->Time()](const Timeline::Clip& clip) { return clip.Start > now; };
    auto next = std::ranges::find_if(marks->Clips, isAhead);
    if (next == marks->Clips.end()) return;
    timeline->SetTime(next->Start);
    timeline->Evaluate();
}

void MainStoryFTUEScreenPresenter::OnSkip() {
    if (!timeline) {
        Log::Info("Skip to main scene");
        return LeaveStory();
    }
    Log::Info("Skip timeline: {0}", timeline->Owner().Name);
    timeline->Stop();
}

// The skip button appears after a second, so that nobody skips a cut scene with a tap that was meant for something else.
void MainStoryFTUEScreenPresenter::SetActiveSkipBtn(bool isActive) {
    delayToActiveSkipBtn.End();
    View->skipAllBtn->Owner().SetActive(false);
    if (isActive) delayToActiveSkipBtn = Timer::Once(1, [this] { View->skipAllBtn->Owner().SetActive(true); });
}

// ---- End of the story

// The comic is the last part of its timeline.
void MainStoryFTUEScreenPresenter::OnFinishComic() {
    View->objComic->SetActive(false);
    View->btnFinishComic->Owner().SetActive(false);
    Signals().Fire(FTUETriggerBySignal{"-1"});
    if (timeline) timeline->Stop();
}

// The boss fight's screen may still be open above this one.
Task<> MainStoryFTUEScreenPresenter::OnPlayerDeath() {
    worlds.PauseGame();
    Screens().CloseAllScreen<MainStoryFTUEScreenPresenter>();
    auto isSeen = [this] { return View && View->Owner().IsActive(); };
    co_await Until(isSeen, lifetime.Token());
    worlds.PauseGame();                                                // returning to this screen has resumed the world
    sounds.PushBackGroundMusic(comicMusic, BGMPriority::StoryBgm + 1); // composed for this cut scene
    PlayTimeline(View->timeLine3, [this] { LeaveStory(); });
}

void MainStoryFTUEScreenPresenter::LeaveStory() {
    delayToActiveSkipBtn.End();
    View->skipAllBtn->Owner().SetActive(false);
    story.FinishAndGoHome(sceneDirector);
}

void RegisterStoryScreen() { RegisterScreens<MainStoryFTUEScreenPresenter>(); }

} // namespace Game
