/*
 * Turns a spinner endlessly and shows one shared overlay under the current overlay root. Show
 * creates the view when there is none and otherwise reuses it; Hide only deactivates it once the
 * count is back at zero.
 */
#include "Game/Screens/Widgets/LoadingOverlay.h"

#include "Engine/Base/Log.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

void UILoadingSpinner::OnEnable() {
    Object& turned = target ? *target : Owner();
    spin = Tween::Rotate(turned, {0, 0, clockwise ? -degreesPerLoop : degreesPerLoop}, loopDuration, ETurn::Full)
               .SetEase(Ease::Linear)
               .SetLoops(-1)
               .SetUnscaled();
}

void UILoadingOverlayService::Show() {
    ++showCount;
    Object* root = screens.CurrentOverlayRoot.Get();
    if (!root && screens.RootUICanvas) root = &screens.RootUICanvas->RootUIOverlayTransform();
    if (!root) return Log::Warning("UILoadingOverlayService can not find RootUIOverlayTransform.");
    if (!overlayView) overlayView = Instantiate<UILoadingOverlayView>("UILoadingOverlayView", root);
    Object& overlay = overlayView->Owner();
    if (overlay.Parent() != root) overlay.SetParent(root);
    // Placed after its siblings again on each call, since others may have been added.
    overlay.SetAsLast();
    overlay.SetActive(true);
}

void UILoadingOverlayService::Hide() {
    // Stops at zero, so a surplus Hide doesn't use up a later Show.
    showCount = std::max(0, showCount - 1);
    if (showCount == 0 && overlayView) overlayView->Owner().SetActive(false);
}

void UILoadingOverlayService::ForceHide() {
    showCount = 0;
    Hide();
}

} // namespace Game
