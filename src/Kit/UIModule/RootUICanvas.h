#pragma once
// Root objects for the screens of a scene. Stands on the scene's canvas; roots that are not named are the canvas
// itself:
//
//     Canvas  Canvas  RootUICanvas  BaseSceneInstaller
//         rootUIShow  inset=0            screens and popups
//         rootUIClosed  active=false     closed ones, kept for the next time
//         rootUIOverlay  inset=0         popups above all others

#include "Engine/Scene/Object.h"

namespace Kit {

class RootUICanvas final : public Component {
public:
    Ref<Object> rootUIShow, rootUIClosed, rootUIOverlay, uiCamera;
    REFLECT(RootUICanvas, rootUIShow, rootUIClosed, rootUIOverlay, uiCamera)

    Object& RootUIShowTransform() const { return rootUIShow ? *rootUIShow : Owner(); }
    Object& RootUIClosedTransform() const { return rootUIClosed ? *rootUIClosed : Owner(); }
    Object& RootUIOverlayTransform() const { return rootUIOverlay ? *rootUIOverlay : Owner(); }
    Object* UICamera() const { return uiCamera; }
};

} // namespace Kit
