/*
 * Registers the component and screen types of this module, declares its signals and binds its
 * services, all in the container it is given. That container becomes the parent of the scene
 * containers.
 */
#include "Kit/UIModule/ScreenFlow.h"

#include "Kit/UIModule/DeferredActions.h"
#include "Kit/UIModule/Effects/FittingSizes.h"
#include "Kit/UIModule/Effects/GrayScale.h"
#include "Kit/UIModule/Effects/LoadImageHelper.h"
#include "Kit/UIModule/Effects/RotateUIFollowOrientation.h"
#include "Kit/UIModule/Effects/SpineAnimationSync.h"
#include "Kit/UIModule/LoadingScreen.h"
#include "Kit/UIModule/NotificationPopup.h"
#include "Kit/UIModule/OpensScreen.h"
#include "Kit/UIModule/PopupBackdrop.h"
#include "Kit/UIModule/SceneDirector.h"
#include "Kit/UIModule/SceneInstaller.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/UIModule/TransitionUnits.h"

namespace Kit {

void InstallScreenFlow(Container& container) {
    RegisterComponents<UIScreenTransition, TweenTransition, AnimatorTransition, PlayableDirectorTransition,
                       RootUICanvas, BaseSceneInstaller, ImageChangeGrayScale, TextChangeGrayScale, TextLayoutElement,
                       FollowLayoutElementPreferredSize, DetectRotateOrientation, RotateUIFollowOrientation,
                       SpineAnimationSync, PopupTransition, PopupBackdrop, NotificationPopupUIView, LoadingScreenView,
                       OpensScreen>();
    RegisterScreens<NotificationPopupPresenter, LoadingScreenPresenter>();
    // The services below subscribe to these signals or fire them, so a new signal of this module
    // has to be added here.
    container
        .DeclareSignal<StartLoadingNewSceneSignal, FinishLoadingNewSceneSignal, ScreenCloseSignal, ScreenShowSignal,
                       ScreenSelfDestroyedSignal, PopupShowedSignal, PopupHiddenSignal, PopupBlurBgShowedSignal>();
    container.Bind<GameAssets>();
    container.Bind<LoadImageHelper>();
    container.Bind<SceneDirector>();
    // Created without being asked for, because its constructor subscribes to scene changes, the
    // Back button and language changes.
    container.Bind<ScreenManager>().NonLazy();
    container.Bind<GameQueueActionContext>();
    // It works only through the subscription made in its constructor, so it has to exist before
    // the first popup shows.
    container.Bind<PopupBlurBackgroundManager>().NonLazy();
    // The factory passes this very container by reference, as SceneContexts creates the children
    // from it; the container must outlive the service.
    container.Bind<SceneContexts>()
        .FromFactory([&container] { return std::make_unique<SceneContexts>(container); })
        .NonLazy();
}

} // namespace Kit
