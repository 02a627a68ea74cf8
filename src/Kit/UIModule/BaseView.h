#pragma once
// What the player sees of a screen or popup: a component at the top of the view's tree that names its widgets.
//
//     class ShopView : public BaseView {
//     public:
//         Ref<Text> txtTitle;                      // each is bound to the object of its name
//         Ref<Button> btnClose;
//         REFLECT_DERIVED(ShopView, BaseView, txtTitle, btnClose)
//     };
//
// That is all: without a file "ShopView.template" the view gets a plain layout of these widgets. What happens on the
// screen is the presenter's business (ScreenPresenter.h), and so is opening and closing it.

#include "Engine/Async/Event.h"
#include "Engine/UI/Groups.h"
#include "Kit/UIModule/UIScreenTransition.h"

namespace Kit {

class BaseView : public Component {
public:
    // Those of the view's own object, unless its file names others.
    Ref<CanvasGroup> viewRoot;
    Ref<UIScreenTransition> screenTransition;
    REFLECT(BaseView, viewRoot, screenTransition)

    // Come after the animation. Of two that overlap, the later one decides what is seen.
    virtual Task<> Open();
    virtual Task<> Close();
    // At once.
    void Hide() { SetState(false), isCovered = true; }
    void Show() { SetState(true); }
    bool IsCovered() const { return isCovered; } // hidden, not closed: it comes back as it was
    void DestroySelf() { Owner().Destroy(); }

    Event<> ViewDidOpen, ViewDidClose, ViewDidDestroy;

    RectTransform& Transform() { return Owner().Require<RectTransform>(); }

    // Makes it ready to be opened: there, but neither seen nor touched. Whoever creates a view does it, since the view
    // may lie below something that is switched off.
    void SetUp();

    void Awake() final { SetUp(); }
    void Start() final { StartEngineEvent(); }
    void OnDestroy() final;

protected:
    virtual void AwakeEngineEvent() {}     // once, when its widgets are there
    virtual void StartEngineEvent() {}     // once, before its first frame
    virtual void OnDestroyEngineEvent() {} // before others hear of it

private:
    void SetState(bool visible);

    bool isSetUp = false, isCovered = false;
    int changes = 0; // of what is to be seen
};

} // namespace Kit
