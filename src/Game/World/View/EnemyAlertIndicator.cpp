/*
 * Turns the state tags of enemies into marks above their heads, frame by frame. The system
 * compares the tags with the kind that the view reports, and calls the view when the mark has to
 * change or the "!" has to count down. Kind and remaining time live in the view, so the system
 * keeps no state of its own.
 */
#include "Game/World/View/EnemyAlertIndicator.h"

#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

void EnemyAlertIndicatorView::BindEntity(World& world, Entity entity) {
    HideAll();
    LinkView(world, entity, *this);
}

void EnemyAlertIndicatorView::Show(IndicatorKind kind, float seconds) {
    currentKind = kind;
    exclamationTimeRemaining = seconds;
    questionMark->SetActive(kind == IndicatorKind::Question);
    exclamationMark->SetActive(kind == IndicatorKind::Exclamation);
}

void EnemyAlertIndicatorView::TickExclamation(float seconds) {
    exclamationTimeRemaining -= seconds;
    // ExclamationDone hides both marks like None, but the system does not answer it with a new "!"
    // while the enemy stays aggressive.
    if (exclamationTimeRemaining <= 0) Show(IndicatorKind::ExclamationDone, 0);
}

namespace {

struct EnemyAlertIndicatorSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnUpdate() override {
        using Kind = EnemyAlertIndicatorView::IndicatorKind;
        ForEach<Present<EnemyAggroComponent>>([&](Entity enemy, const ViewLink<EnemyAlertIndicatorView>& view) {
            if (!view.Value) return;
            EnemyAlertIndicatorView& marks = *view.Value;
            const Kind kind = marks.CurrentKind();
            // The order is the priority: death hides the marks even if the aggressive or noticing
            // tag is still on.
            if (world.IsOn<DeathTag>(enemy)) {
                if (kind != Kind::None) marks.HideAll();
            } else if (world.IsOn<AggroStateTag>(enemy)) {
                if (kind == Kind::None || kind == Kind::Question)
                    marks.ShowExclamation();
                else if (kind == Kind::Exclamation)
                    marks.TickExclamation(Time().Delta);
            } else if (world.IsOn<NoticingStateTag>(enemy)) {
                if (kind != Kind::Question) marks.ShowQuestion();
            } else if (kind != Kind::None) {
                marks.HideAll();
            }
        });
    }
};

} // namespace

void RegisterEnemyAlerts(SystemList& systems) { systems.Add<EnemyAlertIndicatorSystem>(); }

} // namespace Game
