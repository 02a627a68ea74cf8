/*
 * Gives each test its own scene with a root canvas and runs the engine's steps by hand, so that
 * the test decides when a frame passes.
 */
#pragma once
// Test fixture: an empty canvas of 1080 × 1920 pixels, and frames as the application runs them.

#include "Engine/Scene/Scene.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Interface.h"

#include <gtest/gtest.h>

namespace Engine {

struct ScreenTest : testing::Test {
    ScreenTest() {
        Interface::SetScreen({1080, 1920});
        scene.MakeActive();
        canvas = Object::Create("Root").Add<Canvas>().Owner();
    }
    ~ScreenTest() {
        scene.DestroyObjects();
        Scene::EndFrame();
    }

    // Input comes first, and layout follows all updates, so that drawing shows what this very
    // frame has changed.
    const DrawList& Frame(float delta = 0.02f) {
        EventSystem::Current().Update();
        Scene::Update(delta);
        Scene::LateUpdate();
        Interface::Layout();
        const DrawList& list = Interface::Draw();
        Scene::EndFrame();
        return list;
    }

    // Without a parent the box hangs on the canvas.
    RectTransform& Box(std::string_view name, Object* parent = nullptr) {
        return Object::Create(name, parent ? parent : canvas.Get()).Require<RectTransform>();
    }

    Scene scene{"Test"};
    Ref<Object> canvas;
};

} // namespace Engine
