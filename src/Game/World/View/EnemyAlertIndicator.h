/*
 * Holds the mark state of one enemy. The kind changes in Show alone, which sets kind, timer and
 * both objects together so that they agree. Binding and enabling clear the marks, so a reused view
 * starts empty.
 */
#pragma once
// Marks above an enemy's head: "?" while it is noticing the hero, "!" for a moment when it becomes aggressive.

#include "Engine/Scene/Object.h"
#include "Foundation/EntityCore/EntityViews.h"

namespace Game {

class EnemyAlertIndicatorView final : public Component, public IEntityViewMono {
public:
    enum class IndicatorKind { None, Question, Exclamation, ExclamationDone };

    Ref<Object> questionMark, exclamationMark;
    // Seconds that the "!" stays; TickExclamation counts them down while the enemy is aggressive.
    float exclamationDuration = 1.5f;
    REFLECT(EnemyAlertIndicatorView, questionMark, exclamationMark, exclamationDuration)

    IndicatorKind CurrentKind() const { return currentKind; }
    void ShowQuestion() { Show(IndicatorKind::Question, 0); }
    void ShowExclamation() { Show(IndicatorKind::Exclamation, exclamationDuration); }
    void TickExclamation(float seconds);
    void HideAll() { Show(IndicatorKind::None, 0); }

    void BindEntity(World& world, Entity entity) override;
    void OnEnable() override { HideAll(); }

private:
    void Show(IndicatorKind kind, float seconds);

    IndicatorKind currentKind = IndicatorKind::None;
    float exclamationTimeRemaining = 0;
};

void RegisterEnemyAlerts(SystemList& systems);

} // namespace Game
