#pragma once
// Interaction point: a round button appears above it while the hero is near. The entity's view has an
// `InteractiveButton` and, on the same object, a handler:
//
//     class WellHandler final : public InteractHandler {
//         bool BindEntityInternal(World& world, Entity well) override { return world.Has<WellComponent>(well); }
//         void OnInteract() override {
//             if (InteractCondition()) Drink();
//         }
//     };
//
//     Well  SkeletonView  WellHandler  InteractiveButton showRange=2.5
//         sign < PoiSign position=0,2.1,-0.1
//
// The button is hidden until `BindEntityInternal` returns true.

#include "Engine/Inject/Container.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Foundation/EntityCore/EntityViews.h"

namespace Game {

class InteractiveButton;

class InteractHandler : public Component {
public:
    bool IsEnemyAround = true; // or the hero is entering a zone

    // Checked while the hero is near.
    virtual bool CanShowButton() const { return true; }
    virtual bool InteractCondition() const { return !IsEnemyAround; }
    virtual void OnEnterFocus();
    virtual void OnStayFocus() {}
    virtual void OnExitFocus();
    virtual void OnInteract();

    bool IsFocused() const { return isFocused; }
    bool BindEntity(World& world, Entity entity);
    virtual void AfterBind() {} // once for each entity

protected:
    friend class InteractiveButton;
    friend struct CheckToShowInteractiveButton;
    virtual bool BindEntityInternal(World& world, Entity entity) = 0;

    Ref<InteractiveButton> buttonView;
    bool isFocused = false; // the hero is near, and `OnEnterFocus` was called
    World* world = nullptr;
    Entity entity;
};

class InteractiveButton final : public Component, public IEntityViewMono {
public:
    float showRange = 2.5f; // metres
    Ref<Engine::Button> button;
    Ref<Image> displayImg;
    Ref<Text> state;
    REFLECT(InteractiveButton, showRange, button, displayImg, state)

    bool IsReady() const { return isReady; }
    InteractHandler* Handler() const { return handler; }

    void SetActiveButton(bool isShown);
    void UpdateButtonImage(std::string_view sprite);
    void UpdateText(std::string_view text);
    // With `canInteract = false` the button is disabled.
    void UpdateStateText(std::string_view text, std::string_view sprite, bool canInteract);

    void Awake() override;
    void Update() override;
    void OnDisable() override { SetActiveButton(false); }
    void BindEntity(World& world, Entity entity) override;

private:
    Ref<InteractHandler> handler;
    World* world = nullptr;
    Entity entity;
    bool isReady = false;
};

void InstallInteractivePoint(Container& project);

} // namespace Game
