#pragma once
// Screen of the opening story: two cut scenes, the playable part, and after the hero's death the last cut scene, which ends
// with a comic. A tap jumps to the next clip of a cut scene; the button in the corner skips the cut scene, or leaves the
// story when none is playing.

#include "Engine/Animation/Timeline.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Joystick.h"
#include "Game/Play/Story/OpeningStory.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class MainStoryFTUEScreenView final : public BaseView {
public:
    Ref<Object> bg, objComic, objHolderTut;
    Ref<Button> btnFinishComic, btnNextTimeline, skipAllBtn;
    Ref<Joystick> floatingJoystick;
    Ref<TimelinePlayer> timeLine1, timeLine2, timeLine3;
    REFLECT_DERIVED(MainStoryFTUEScreenView, BaseView, bg, btnFinishComic, objComic, floatingJoystick, timeLine1,
                    timeLine2, timeLine3, btnNextTimeline, skipAllBtn, objHolderTut)
};

class MainStoryFTUEScreenPresenter final : public BaseScreenPresenter<MainStoryFTUEScreenView>, public IInGameScreen {
public:
    MainStoryFTUEScreenPresenter(OpeningStory& story, SceneDirector& sceneDirector, WayfarWorldController& worlds,
                                 GameSoundServices& sounds)
        : story(story), sceneDirector(sceneDirector), worlds(worlds), sounds(sounds) {}
    Task<> OpenViewAsync() override;
    void OnViewReady() override;
    Task<> BindData() override;
    void Dispose() override;

private:
    void ShowFtue();
    void PlayTimeline(TimelinePlayer* director, std::function<void()> onFinish);
    void OnTimelineStopped();
    void OnNextTimeline();
    void OnSkip();
    void OnFinishComic();
    Task<> OnPlayerDeath();
    void SetActiveSkipBtn(bool isActive);
    void LeaveStory();

    OpeningStory& story;
    SceneDirector& sceneDirector;
    WayfarWorldController& worlds;
    GameSoundServices& sounds;
    bool isShown = false;         // the first cut scene has started
    Ref<TimelinePlayer> timeline; // the one that is playing
    std::function<void()> onTimelineFinish;
    Subscriptions timelineEvents;
    Subscription delayToActiveSkipBtn;
    CancelSource lifetime;
};

void RegisterStoryScreen();

} // namespace Game
