#pragma once
// Base class of views. A view is the root component of a screen or popup and names its widgets:
//
//     class ShopView : public BaseView {
//     public:
//         Ref<Text> txtTitle;                      // each is bound to the object of its name
//         Ref<Button> btnClose;
//         REFLECT_DERIVED(ShopView, BaseView, txtTitle, btnClose)
//     };
//
// Without a file "ShopView.template" the view gets a plain layout of these widgets. Behaviour, opening and closing
// belong to the presenter (ScreenPresenter.h).

#include "Engine/Async/Event.h"
#include "Engine/UI/Groups.h"
#include "Kit/UIModule/UIScreenTransition.h"

namespace Kit {

class BaseView : public Component {
public:
    // Default: the components of the view's own object.
    Ref<CanvasGroup> viewRoot;
    Ref<UIScreenTransition> screenTransition;
    REFLECT(BaseView, viewRoot, screenTransition)

    // Done after the animation. When two calls overlap, the later one wins.
    virtual Task<> Open();
    virtual Task<> Close();
    // Without animation.
    void Hide() { SetState(false), isCovered = true; }
    void Show() { SetState(true); }
    bool IsCovered() const { return isCovered; } // hidden, not closed: it comes back as it was
    void DestroySelf() { Owner().Destroy(); }

    Event<> ViewDidOpen, ViewDidClose, ViewDidDestroy;

    RectTransform& Transform() { return Owner().Require<RectTransform>(); }

    // Prepares the view for opening: invisible and untouchable. Whoever creates a view calls it, since Awake does not
    // run below an inactive object.
    void SetUp();

    void Awake() final { SetUp(); }
    void Start() final { StartEngineEvent(); }
    void OnDestroy() final;

protected:
    virtual void AwakeEngineEvent() {}     // once, when its widgets are there
    virtual void StartEngineEvent() {}     // once, before its first frame
    virtual void OnDestroyEngineEvent() {} // before ViewDidDestroy fires

private:
    void SetState(bool visible);

    bool isSetUp = false, isCovered = false;
    int changes = 0; // version counter of Open, Close, Show and Hide
};

} // namespace Kit
