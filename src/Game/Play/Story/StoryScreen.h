#pragma once
// The screen of the opening story: two cut scenes, then the world with a stick, and when the hero has fallen the last
// cut scene, whose end is a comic. A tap goes on to a cut scene's next clip; the button in the corner skips the whole of
// it, or leaves the story when none plays.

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
    bool isShown = false;         // the opening has begun
    Ref<TimelinePlayer> timeline; // that plays
    std::function<void()> onTimelineFinish;
    Subscription timelineStopped, delayToActiveSkipBtn;
    CancelSource lifetime;
};

void RegisterStoryScreen();

} // namespace Game
