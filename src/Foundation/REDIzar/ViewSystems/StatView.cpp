/*
 * Keeps the last reported value of each stat and tells executors the difference when a
 * ChangeStatEvent arrives. BindEntity comes first: it reads the unit's stats, collects the
 * executors below this object and gives them the initial values. Later events pass through
 * OnStatChange, which drops those without a visible change, and Tell picks the executors that name
 * the stat.
 */
#include "Foundation/REDIzar/ViewSystems/StatView.h"

namespace Foundation {

void BaseEntityStatView::BindEntity(World& world, Entity entity) {
    this->world = &world;
    this->entity = entity;
    ReInitStatData();
}

void BaseEntityStatView::RegisterEvent(ListenerCollector& listeners) {
    // a pooled figure may belong to another unit by now
    listeners.Subscribe<ChangeStatEvent>([view = Ref(this), unit = entity](const ChangeStatEvent& event) {
        if (view && view->entity == unit) view->OnStatChange(event);
    });
}

void BaseEntityStatView::ReInitStatData() {
    shown.Clear();
    executors.clear();
    const StatHashMap* stats = world ? world->Find<StatHashMap>(entity) : nullptr;
    if (!stats) return;
    for (OnStatChangeExecutor* executor : Owner().GetAllInChildren<OnStatChangeExecutor>())
        executors.emplace_back(executor);
    // All values are stored before any executor is called, so a change during initialization
    // already finds its stat here.
    for (const auto& [name, stat] : stats->Value) shown.Set(name, stat.CurrentValue());
    for (const auto& [name, stat] : stats->Value) InitStatView(stat);
}

void BaseEntityStatView::OnStatChange(const ChangeStatEvent& event) {
    StatDataElement stat = event.ChangedStat;
    float* before = shown.Find(stat.StatName);
    // A stat that the unit did not have at the last ReInitStatData is ignored.
    if (!before) return;
    // A heal may lift Health above MaxHealth for one frame: don't report that, nor the correction.
    const StatHashMap* stats = stat.StatName == StatName::Health ? world->Find<StatHashMap>(entity) : nullptr;
    const StatDataElement* most = stats ? stats->Find(StatName::MaxHealth) : nullptr;
    // Only the local copy is capped. With 90 shown and a maximum of 100, a heal to 110 is reported
    // as +10, and the correction to 100 as no change.
    if (most && stat.CurrentValue() > most->CurrentValue()) stat.OverrideValue = most->CurrentValue();

    const float now = stat.CurrentValue(), changed = now - std::exchange(*before, now);
    if (changed != 0) UpdateStatView(stat, changed);
}

template<class F> void BaseEntityStatView::Tell(Name stat, F&& f) {
    // The size is read again at each step, so the loop stays valid if a callback rebuilds the
    // list.
    for (size_t i = 0; i < executors.size(); ++i) {
        OnStatChangeExecutor* executor = executors[i];
        if (!executor) continue;
        auto names = executor->StatNames();
        if (std::find(names.begin(), names.end(), stat) != names.end()) f(*executor);
    }
}

void BaseEntityStatView::InitStatView(const StatDataElement& stat) {
    Tell(stat.StatName, [&](OnStatChangeExecutor& executor) { executor.InitStatView(stat); });
}

void BaseEntityStatView::UpdateStatView(const StatDataElement& stat, float changedValue) {
    Tell(stat.StatName, [&](OnStatChangeExecutor& executor) { executor.UpdateStatView(stat, changedValue); });
}

} // namespace Foundation
