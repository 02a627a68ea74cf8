/*
 * Gives a run its own level and raises it as enemies die. The bootstrap system creates a single
 * entity with the level and its sorted thresholds; the gain system then works on that entity only.
 * Both report through `ModeExpChangedSignal`, so a screen needs no access to the world. Modes
 * marked persistent start from the user data and write back to it.
 */
#include "Game/World/GameMode/ModeLevel.h"

#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Blueprints/Modes.h"
#include "Game/Rules/UserData/ModeProgress.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/GameMode.h"

namespace Game {

// The result 0 doubles as the stop sign for levelling, so a level missing from the table acts as
// the last one.
float RequiredExpOf(const Buffer<ModeLevelThresholdElement>& levels, int level) {
    for (const ModeLevelThresholdElement& element : levels) {
        if (element.Level == level) return element.RequiredExp;
    }
    return 0;
}

namespace {

// Creates the mode level at the start of a run, if the mode has levels.
class ModeLevelBootstrapSystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>;

    ModeLevelBootstrapSystem(const ModeLevelBlueprint& modes, const ModeLevelUserDataService& saved, SignalBus& signals)
        : modes(modes), saved(saved), signals(signals) {}

    void OnUpdate() override {
        const EGameMode mode = GameModeManager::CurrentGameMode;
        // The check for an existing entity keeps the level unique, which `Single` in the gain
        // system depends on. The mode is the requested one, so the entity can appear before the
        // world has applied the change.
        if (mode == EGameMode::Normal || world.Any<Present<ModeLevelData>>()) return;
        const std::string id = EnumText(mode);
        const ModeLevelModeRecord* record = modes.TryGetValue(id);
        if (!record || record->Levels.empty()) return;

        ModeLevelUserDataService::Progress start;
        // Other modes begin each run with the defaults of `Progress`.
        if (record->Persistent) start = saved.Get(id);
        Buffer<ModeLevelThresholdElement> levels;
        for (const auto& [key, level] : record->Levels) levels.push_back({level.Level, level.RequiredExp});
        std::ranges::sort(levels, {}, &ModeLevelThresholdElement::Level);
        const float required = RequiredExpOf(levels, start.Level);
        world.Create(EntityName{"ModeLevel"}, DungeonRuntimeSpawnerTag{},
                     ModeLevelData{start.Level, start.Exp, record->Persistent, record->ExpOverride, id},
                     std::move(levels));
        // Lets a screen show level and required experience before the first kill.
        signals.Fire(ModeExpChangedSignal{start.Level, start.Exp, required});
    }

private:
    const ModeLevelBlueprint& modes;
    const ModeLevelUserDataService& saved;
    SignalBus& signals;
};

class ModeLevelExpGainSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    ModeLevelExpGainSystem(ModeLevelUserDataService& saved, SignalBus& signals) : saved(saved), signals(signals) {}
    // Without this, `Single` below would run in worlds that have no mode level.
    void OnCreate() override { Require<ModeLevelData>(); }

    void OnUpdate() override {
        const Entity who = world.Single<Present<ModeLevelData>>();
        const float fixed = world.Get<ModeLevelData>(who).ExpOverride;
        float gained = 0;
        ForEach<With<EnemyTag, DeathTag>>(
            [&](const StatHashMap& stats) { gained += fixed > 0 ? fixed : stats.Current(StatName::ExpDrop); });
        if (gained <= 0) return;

        ModeLevelData level = world.Get<ModeLevelData>(who);
        const auto& levels = world.Get<ModeLevelThresholdElement>(who);
        level.CurrentExp += gained;
        float required = RequiredExpOf(levels, level.Level);
        // One large gain can pass several levels. With thresholds 100 and 120 for levels 1 and 2,
        // 250 points at level 1 lead to level 2 with 150, then level 3 with 30. The test for
        // `required > 0` ends the loop at the last level, where experience just keeps adding up.
        while (required > 0 && level.CurrentExp >= required) {
            level.CurrentExp -= required;
            // Fires once per level passed, before the component is written, so subscribers must
            // take the level from the signal.
            signals.Fire(ModeLevelUpSignal{++level.Level});
            required = RequiredExpOf(levels, level.Level);
        }
        world.Edit<ModeLevelData>(who) = level;
        // Handed over at each gain, not at the end of the run, so progress doesn't depend on how
        // the run ends.
        if (level.Persistent) saved.Set(level.ModeId.ToString(), level.Level, level.CurrentExp);
        signals.Fire(ModeExpChangedSignal{level.Level, level.CurrentExp, required});
    }

private:
    ModeLevelUserDataService& saved;
    SignalBus& signals;
};

} // namespace

void RegisterModeLevel(SystemList& systems) { systems.Add<ModeLevelBootstrapSystem, ModeLevelExpGainSystem>(); }

} // namespace Game
