/*
 * Adds up the health of several bosses and reports the sum whenever a stat of one of them changes.
 * Everything that belongs to one fight sits in a shared `Followed` object, to which the listeners
 * hold only weak pointers. Dropping that object therefore silences the listeners and brings back
 * the small health bars in one step.
 */
#include "Game/Screens/CombatScreens/BossHealth.h"

#include "Foundation/EntityCore/ViewEvents.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/View/VisualController.h"

namespace Game {

BossHealth::StatData BossHealth::Follow(World& world, const std::vector<Entity>& bosses, Changed onChanged) {
    // The old object has to go before the loop: its destructor shows the small bars again, which
    // would undo the hiding for a boss that is in both fights.
    followed = std::make_shared<Followed>();
    followed->OnChanged = std::move(onChanged);
    for (Entity boss : bosses) {
        const auto* stats = world.Find<StatHashMap>(boss);
        // A boss listed twice would otherwise count double in the sum and be subscribed to twice.
        if (!stats || std::ranges::count(followed->Bosses, boss, &std::pair<Entity, StatData>::first)) continue;
        followed->Bosses.push_back({boss,
                                    {stats->Current(StatName::Health), stats->Current(StatName::MaxHealth),
                                     stats->Current(StatName::Shield)}});
        if (auto* figure = FindView<VisualController>(world, boss)) {
            figure->SetForceHiddenHealthBar(true);
            followed->Figures.emplace_back(*figure);
        }
        // The listener collector lives as long as the boss entity, which may be longer than the fight.
        EventViewExtension::TryGetListenerCollector(world, boss)
            .Subscribe<ChangeStatEvent>([boss, listening = std::weak_ptr(followed)](const ChangeStatEvent& event) {
                // The locked pointer also keeps the object alive during the callback, even if that
                // calls Forget.
                const auto all = listening.lock();
                if (!all) return;
                // Searches by entity because the vector may move its elements as bosses are added.
                // The entry exists, since it is added before the subscription and not removed
                // later.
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

std::string BossHealth::TypeSprite(const World& world, const std::vector<Entity>& bosses) {
    const EnemyTag* enemy = bosses.empty() ? nullptr : world.Find<EnemyTag>(bosses.front());
    // An enemy whose Type prints as 2 gives "type_2"; without bosses or without the tag, the name
    // is empty.
    return enemy ? Format("type_{0}", enemy->Type) : "";
}

BossHealth::Followed::~Followed() {
    for (const Ref<VisualController>& figure : Figures) {
        if (figure) figure->SetForceHiddenHealthBar(false);
    }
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
