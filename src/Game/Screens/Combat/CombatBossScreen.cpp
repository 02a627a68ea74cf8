/*
 * Shows the summed health of all bosses in one bar and raises the pitch of the music as it falls.
 * BindData reads the starting values, subscribes to each boss and fills the bar; after that, each
 * stat event updates one boss's entry, and the sum goes to the bar again. Entries are rebuilt at
 * each binding, whereas subscriptions stay, so events of bosses that are no longer shown have to
 * be filtered out.
 */
#include "Game/Screens/Combat/CombatBossScreen.h"

#include "Foundation/EntityCore/ViewEvents.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Constants/StaticValue.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/World/CharacterController/CharacterController.h"

namespace Game {

Task<> CombatBossScreenPresenter::BindData(const CombatBossScreenModel& model) {
    World& world = *worlds.WorldInstance();
    world.FindSystem<GetInputSystem>()->SetJoystick(*View->floatingJoystick);
    // Drops the bosses of an earlier binding; their listeners remain, but OnStatChanged finds no
    // entry for them.
    bossStatData.clear();
    for (Entity boss : model.BossEntities) {
        const auto* stats = world.Find<StatHashMap>(boss);
        // An entity without stats adds nothing to the bar and gets no listener.
        if (!stats) continue;
        bossStatData.push_back({boss,
                                {stats->Current(StatName::Health), stats->Current(StatName::MaxHealth),
                                 stats->Current(StatName::Shield)}});
        Listen(world, boss);
    }
    const StatData total = Total();
    View->bossHpBarView->Init(total.Health, total.MaxHealth, total.Shield);
    // Fired after Init, so the bar already has its values when a receiver reacts.
    Signals().Fire(BossHpBarReadySignal{});
    sounds.PushBackGroundMusic(StaticValue::SoundString::BossBGM, BGMPriority::BossBgm);
    return {};
}

void CombatBossScreenPresenter::Dispose() {
    sounds.ChangeBgmPriority(StaticValue::SoundString::BossBGM, 0);
    sounds.SetMusicPitch(1);
}

// Once for each boss: listeners stay as long as he does.
void CombatBossScreenPresenter::Listen(World& world, Entity boss) {
    if (std::ranges::find(heard, boss) != heard.end()) return;
    heard.push_back(boss);
    // The listener can outlive this presenter, so it checks the weak pointer before it touches
    // `this`.
    std::weak_ptr<IScreenPresenter> self = weak_from_this();
    EventViewExtension::TryGetListenerCollector(world, boss)
        .Subscribe<ChangeStatEvent>([this, self, boss](const ChangeStatEvent& event) {
            if (!self.expired()) OnStatChanged(boss, event.ChangedStat);
        });
}

void CombatBossScreenPresenter::OnStatChanged(Entity boss, const StatDataElement& stat) {
    auto own = std::ranges::find(bossStatData, boss, &std::pair<Entity, StatData>::first);
    // Ignores bosses outside the current binding, and events that arrive while there is no view.
    if (own == bossStatData.end() || !View) return;
    const float value = stat.CurrentValue();
    if (stat.StatName == StatName::Health) own->second.Health = value;
    if (stat.StatName == StatName::MaxHealth) own->second.MaxHealth = value;
    if (stat.StatName == StatName::Shield) own->second.Shield = value;
    const StatData total = Total();
    View->bossHpBarView->UpdateHealBar(total.Health, total.MaxHealth, total.Shield);
    // The less is left of him, the faster he dances: half a tone for each third.
    const float share = total.Health / std::max(total.MaxHealth, 1.f);
    // Two bosses with 900 and 300 of 1000 each give 1200 / 2000 = 0.6, hence 1.06. The lower bound
    // of 1 for the divisor avoids a division by zero when no boss has stats.
    sounds.SetMusicPitch(share > 0.66f ? 1 : share > 0.33f ? 1.06f : 1.12f);
}

CombatBossScreenPresenter::StatData CombatBossScreenPresenter::Total() const {
    StatData total;
    for (const auto& [boss, own] : bossStatData) {
        total.Health += own.Health;
        total.MaxHealth += own.MaxHealth;
        total.Shield += own.Shield;
    }
    return total;
}

void InstallCombatScreens(Container& project) {
    RegisterComponents<CombatBossScreenView>();
    RegisterScreens<CombatBossScreenPresenter>();
    project.DeclareSignal<BossPhaseStartedSignal, BossPhaseReadySignal, BossHpBarReadySignal, BossDefeatedSignal>();
}

} // namespace Game
