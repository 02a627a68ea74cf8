/*
 * Connects a button in the world with the handler on the same object, which decides what a press
 * does. `BindEntity` attaches the view to an entity, `Update` then retries until the handler
 * accepts that entity, and only from then on do clicks and trigger events count. The system at the
 * end turns the trigger events of the hero into enter, stay and exit calls on the handler.
 */
#include "Game/World/InteractivePoint/InteractiveButton.h"

#include "Engine/Base/Log.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/InteractivePoint/GroundLoader.h"
#include "Game/World/InteractivePoint/UIStaticScaler.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

// ---- Handler

void InteractHandler::OnEnterFocus() { buttonView->SetActiveButton(true); }
void InteractHandler::OnExitFocus() { buttonView->SetActiveButton(false); }
// `isFocused` stays true here. While the hero remains in range he therefore causes only stay
// calls, and the button isn't shown again by an enter call. When he walks away `OnExitFocus` runs
// a second time, so overrides must tolerate that.
void InteractHandler::OnInteract() {
    if (InteractCondition()) OnExitFocus();
}

// `Update` calls this again each frame until it returns true, so `BindEntityInternal` may run many
// times for one entity and must leave nothing half done when it returns false.
bool InteractHandler::BindEntity(World& newWorld, Entity newEntity) {
    world = &newWorld;
    entity = newEntity;
    isFocused = false;
    return BindEntityInternal(newWorld, newEntity);
}

// ---- Button

namespace {

// Until he is revived he lies there with no health, and the button is still visible.
bool IsHeroDead(World& world) {
    const auto* stats = world.Find<StatHashMap>(world.SingleOrNone<Present<CharacterTag>>());
    // A missing hero, or one without stats, doesn't count as dead.
    return stats && stats->Current(StatName::Health) <= 0;
}

} // namespace

void InteractiveButton::Awake() {
    handler = Owner().Get<InteractHandler>();
    // Without a handler no click is registered and `Update` never makes the button ready.
    if (!handler) return Log::Error("Null interact handler");
    handler->buttonView = this;
    button->OnClick.Add([this] {
        // `isReady` is tested first because it also guarantees that `world` is set.
        if (isReady && !IsHeroDead(*world)) handler->OnInteract();
    });
}

void InteractiveButton::BindEntity(World& newWorld, Entity newEntity) {
    world = &newWorld;
    entity = newEntity;
    // Makes `Update` bind the handler anew when the view gets another entity.
    isReady = false;
    SetActiveButton(false);
    // An entity with its own collider keeps it, and `showRange` then has no effect.
    if (!world->Has<PhysicsCollider>(entity)) AddHeroTrigger(*world, entity, PhysicsCollider::Sphere({}, showRange));
    LinkView(*world, entity, *this);
}

// Binds the handler when its entity is complete: other systems may still be adding components.
void InteractiveButton::Update() {
    if (isReady || !handler || !world || !world->Exists(entity) || !handler->BindEntity(*world, entity)) return;
    isReady = true;
    handler->AfterBind();
}

void InteractiveButton::SetActiveButton(bool isShown) {
    // Compares first, since the system may call this for every trigger event.
    if (button && button->Owner().IsSetActive() != isShown) button->Owner().SetActive(isShown);
}

void InteractiveButton::UpdateButtonImage(std::string_view sprite) {
    if (displayImg) displayImg->Sprite = sprite;
}

void InteractiveButton::UpdateText(std::string_view text) {
    if (state) state->Value = text;
}

void InteractiveButton::UpdateStateText(std::string_view text, std::string_view sprite, bool canInteract) {
    UpdateText(text);
    UpdateButtonImage(sprite);
    button->Interactable = canInteract;
}

// Shows the button while the hero is near, and informs its handler.
struct CheckToShowInteractiveButton final : System {
    static constexpr auto Order = In<WayfarFixedUpdateGroup>;

    void OnUpdate() override {
        const Entity hero = world.SingleOrNone<With<CharacterTag>>();
        // Computed once for all buttons. A hero who carries `InitAccessingZoneTag` is treated as
        // if enemies were near.
        const bool isEnemyAround = world.IsOn<EnemyNearCharacterTag>(hero) ||
                                   world.IsOn<EnemyTargetingCharacterTag>(hero) ||
                                   world.IsOn<InitAccessingZoneTag>(hero);
        ForEach<With<OnStatefulTriggerTag>>(
            [&](Entity who, const ViewLink<InteractiveButton>& view, const Buffer<StatefulTriggerEvent>& events) {
                if (!view.Value || !view.Value->IsReady()) return;
                InteractHandler& point = *view.Value->Handler();
                point.IsEnemyAround = isEnemyAround;
                // Copied, since a handler may destroy its entity.
                now.assign(events.begin(), events.end());
                for (const StatefulTriggerEvent& event : now) {
                    if (!view.Value) break;
                    if (event.State == StatefulEventState::Exit) { // also when the hero dies
                        Leave(point);
                    } else if (event.GetOtherEntity(who) != hero) {
                        continue;
                    } else if (!point.CanShowButton()) {
                        // The handler gets no exit call here. Once `CanShowButton` is true again,
                        // the next event of the hero counts as a new entry and shows the button.
                        point.isFocused = false;
                        view.Value->SetActiveButton(false);
                    } else if (!std::exchange(point.isFocused, true)) { // he may enter before the button is ready
                        point.OnEnterFocus();
                    } else {
                        point.OnStayFocus();
                    }
                }
            });
        // A hero who is teleported while the game is paused causes no Exit event here.
        ForEach<Without<OnStatefulTriggerTag>>([](const ViewLink<InteractiveButton>& view) {
            // Only a point still in focus is left, and leaving clears the flag, so the exit call
            // comes once.
            InteractHandler* point = view.Value ? view.Value->Handler() : nullptr;
            if (point && point->isFocused) Leave(*point);
        });
    }

private:
    static void Leave(InteractHandler& point) {
        point.isFocused = false;
        // Stays the last step, since the handler may destroy its entity and `point` with it.
        point.OnExitFocus();
    }

    // A member, so that its memory is reused from one view to the next.
    std::vector<StatefulTriggerEvent> now;
};

void InstallInteractivePoint(Container& project) {
    RegisterComponents<CircleProgressBar3D, GroundLoader, InteractiveButton, UIStaticScaler>();
    project.Resolve<SystemList>().Add<CheckToShowInteractiveButton>();
}

} // namespace Game
