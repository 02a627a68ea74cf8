#include "Game/Screens/CombatScreens/BossHealth.h"

#include "Foundation/EntityCore/ViewEvents.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"

namespace Game {

BossHealth::StatData BossHealth::Follow(World& world, const std::vector<Entity>& bosses, Changed onChanged) {
    followed = std::make_shared<Followed>();
    followed->OnChanged = std::move(onChanged);
    for (Entity boss : bosses) {
        const auto* stats = world.Find<StatHashMap>(boss);
        if (!stats || std::ranges::count(followed->Bosses, boss, &std::pair<Entity, StatData>::first)) continue;
        followed->Bosses.push_back({boss,
                                    {stats->Current(StatName::Health), stats->Current(StatName::MaxHealth),
                                     stats->Current(StatName::Shield)}});
        // The listener collector lives as long as the boss entity, which may be longer than the fight.
        EventViewExtension::TryGetListenerCollector(world, boss)
            .Subscribe<ChangeStatEvent>([boss, listening = std::weak_ptr(followed)](const ChangeStatEvent& event) {
                const auto all = listening.lock();
                if (!all) return;
                StatData& own = std::ranges::find(all->Bosses, boss, &std::pair<Entity, StatData>::first)->second;
                const StatDataElement& stat = event.ChangedStat;
                if (stat.StatName == StatName::Health) own.Health = stat.CurrentValue();
                if (stat.StatName == StatName::MaxHealth) own.MaxHealth = stat.CurrentValue();
                if (stat.StatName == StatName::Shield) own.Shield = stat.CurrentValue();
                all->OnChanged(all->Total());
            });
    }
    return followed->Total();
}

BossHealth::StatData BossHealth::Followed::Total() const {
    StatData total;
    for (const auto& [boss, own] : Bosses) {
        total.Health += own.Health;
        total.MaxHealth += own.MaxHealth;
        total.Shield += own.Shield;
    }
    return total;
}

} // namespace Game
