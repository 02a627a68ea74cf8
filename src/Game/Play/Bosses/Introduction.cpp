// Introduction of a boss fight: leads the hero into the arena, closes the walls, pauses the world, shows the bosses, and
// starts the fight. It can be interrupted at each wait: the hero dies on the way, the fight is called off, the world is
// destroyed. A hero who is revived on the spot continues with the fight itself.

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Navigation/Agents.h"
#include "Engine/Physics/Physics.h"
#include "Engine/UI/EventSystem.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Bosses/Bosses.h"
#include "Game/Play/Bosses/Systems.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Screens/CombatScreens/CombatBossScreen.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/GameMode/GameModeBlueprint.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/View/VisualController.h"
#include "Kit/Localization/LocalizationService.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace State = StaticValue::CameraController;

void SetBossPhaseUntargetable(World& world, bool isTargetable) {
    auto set = [&](Switch<UntargetableTag> untargetable) { untargetable.Set(!isTargetable); };
    world.ForEach<With<CharacterTag>, Present<UntargetableTag>>(set);
    world.ForEach<With<EnemyTag>, Present<UntargetableTag>>(set);
}

void RestorePlayerControl(World& world) {
    world.ForEach<With<CharacterTag>, Present<ManualControlMovementTag>>(
        [&](Entity hero) { world.Remove<ManualControlMovementTag>(hero); });
    if (auto* input = world.FindSystem<GetInputSystem>()) input->ChangeInputState(true);
}

namespace {

class SetupBossPhaseSystem final : public System {
public:
    static constexpr auto Order = In<InPauseAndInGameFixedUpdateWayfarStateGroup>;

    SetupBossPhaseSystem(WayfarWorldController& worlds, ScreenManager& screens, const EnemyBlueprint& enemies,
                         const GameModeBlueprint& modes, const LocalizationService& texts, ToastMessageService& toasts,
                         SignalBus& signals)
        : worlds(worlds), screens(screens), enemies(enemies), modes(modes), texts(texts), toasts(toasts),
          signals(signals) {}

    void OnCreate() override {
        Require<ViewLink<CameraController>>();
        Require<BossTag, ViewLink<VisualController>>();
        Require<CharacterTag, ViewLink<VisualController>>();
        world.Create(EntityName{"BossState"}, BossStateTag{});
        respawn = signals.Subscribe<PlayerRespawnSingal>([this](const PlayerRespawnSingal& signal) {
            if (signal.isRevive && Phase().IsInBossState) GoOnAfterRevive().Forget();
        });
        death = signals.Subscribe<PlayerInputStateSignal>([this](const PlayerInputStateSignal& input) {
            if (!input.Enable) untouched.End(); // the hero has died: the revive popup needs an answer
        });
    }
    void OnDestroy() override {
        respawn.End();
        death.End();
        life.Cancel();
    }

    void OnUpdate() override {
        if (Phase().IsInBossState) return;
        std::vector<Entity> bosses;
        if (const Entity gate = FindEnteredGate()) {
            ForEach<With<BossTag>, Without<DeathTag>>([&](Entity boss) { bosses.push_back(boss); });
            const Vector3 entry = world.Get<BossEntryPositionComponent>(gate).position;
            return Begin(std::move(bosses), ComputeWorldMatrix(world, gate).T + entry, true);
        }
        // The boss of a dungeon room needs no gate: its introduction begins as soon as it exists.
        ForEach<With<DungeonEnemyBossTag>, Without<InitedBossScreenTag, DeathTag>>(
            [&](Entity boss) { bosses.push_back(boss); });
        if (!bosses.empty()) Begin(std::move(bosses), ComputeWorldMatrix(world, Hero()).T, false);
    }

private:
    struct Fight {
        std::vector<Entity> Bosses;
        Vector3 Entry; // where the hero is led
        bool HasWalls = false, IsShown = false;
    };
    static constexpr float memberWeight = 0.5f, memberRadius = 3;

    BossStateTag& Phase() { return world.EditSingle<BossStateTag>(); }
    Entity Hero() { return world.SingleOrNone<Present<CharacterTag>>(); }
    Object* FigureOf(Entity unit) const {
        auto* visual = FindView<VisualController>(world, unit);
        return visual ? &visual->Owner() : nullptr;
    }

    Entity FindEnteredGate() {
        Entity entered;
        if (SingleView<CameraController>(world)->CurrentState.Get() == State::StateCombatBoss) return entered;
        ForEach<With<BossAreaComponent, BossEntryPositionComponent, OnStatefulTriggerTag>>(
            [&](Entity gate, const Buffer<StatefulTriggerEvent>& events) {
                if (HeroEnters(world, gate, events)) entered = gate;
            });
        return entered;
    }

    void Begin(std::vector<Entity> bosses, Vector3 entry, bool hasWalls) {
        if (bosses.empty()) return;
        for (Entity boss : bosses) {
            if (world.Has<DungeonEnemyBossTag>(boss)) world.Add(boss, InitedBossScreenTag{});
        }
        fight = {std::move(bosses), entry, hasWalls};
        TransitToBossState(++turn).Forget();
    }

    // ---- The introduction

    Task<> TransitToBossState(int mine) {
        const CancelToken token = life.Token();
        // So that the player opens no other screen. Where the screen stays, a thumb may rest on its joystick.
        if (!KeepCurrentScreenOnBossPhase()) untouched = EventSystem::Current().Lock();
        try {
            co_await Introduce(mine);
        } catch (const Cancelled&) {
        } catch (const std::exception& error) {
            Log::Error("The introduction of a boss failed: {0}", error.what());
            if (!token.IsCancelled() && mine == turn && Phase().IsInBossState) BeginFight();
        }
        if (mine == turn) untouched.End();
    }

    Task<> Introduce(int mine) {
        const CancelToken token = life.Token();
        const Entity hero = Hero();
        SetBossPhaseUntargetable(world, false);
        Phase() = {true, true};
        StopIdleMode(hero);
        FrameAll(hero);

        world.FindSystem<GetInputSystem>()->ChangeInputState(false);
        ForEach([](MoveInputComponent& input) { input = {}; });
        world.AddSwitched(hero, ManualControlMovementTag{}, true);
        co_await Delay(LeadIn(hero), token);
        if (!GoesOn(mine, hero)) co_return;

        if (fight.HasWalls) {
            ForEach<With<BossAreaComponent>>([](const ViewLink<LockerWall>& wall) {
                if (wall.Value) wall.Value->LockWall();
            });
        }
        worlds.PauseGame();
        if (const Entity worker = world.OnlyOne<With<ResecureWorkerTag, LocalTransform>>()) {
            co_await Look(ComputeWorldMatrix(world, worker).T, 2);
            co_await Delay(1.5f, token);
        }
        if (!GoesOn(mine, hero)) co_return;
        co_await Look(FigureOf(fight.Bosses.front())->Position(), 0.5f);
        if (!GoesOn(mine, hero)) co_return;
        SingleView<CameraController>(world)->TransitToState(State::StateShowcaseBoss);
        ShowBosses();
        co_await Delay(2, token);
        if (!GoesOn(mine, hero)) co_return;
        co_await Look(FigureOf(hero)->Position(), 0.5f);
        if (GoesOn(mine, hero)) BeginFight();
    }

    // False when the introduction has to stop. If the fight was called off, CleanupBossPhaseSystem has restored
    // everything; if the hero is dead, the fight waits until he is revived.
    bool GoesOn(int mine, Entity hero) {
        if (mine != turn || !Phase().IsInBossState) return false;
        const auto* stats = world.Find<StatHashMap>(hero);
        const bool isAlive = stats && stats->Current(StatName::Health) > 0 && FigureOf(hero);
        if (isAlive && FigureOf(fight.Bosses.front())) return true;
        SetBossPhaseUntargetable(world, true);
        // `DeathTag` is off once the death is handled: then the revive popup decides how it goes on. A last hit in the
        // frame that paused the world is handled only when the world runs again.
        const bool isDeathHandled = !isAlive && world.Has<DeathTag>(hero) && !world.IsOn<DeathTag>(hero);
        if (isDeathHandled) return false;
        worlds.ResumeUnlessCovered();
        RestorePlayerControl(world);
        return false;
    }

    void StopIdleMode(Entity hero) {
        if (!world.Has<PlayerInIdleModeTag>(hero)) return;
        world.Switch<PlayerInIdleModeTag>(hero, false);
        world.Switch<DisableIdleModeTag>(hero, true);
        signals.Fire(TransitToIdleModeSignal{false});
    }

    void FrameAll(Entity hero) {
        auto& camera = *SingleView<CameraController>(world);
        auto frame = [&](TargetGroup& group, const std::vector<Entity>& members) {
            group.Members.clear();
            for (Entity member : members) {
                if (Object* figure = FigureOf(member)) group.Add(*figure, memberWeight, memberRadius);
            }
            group.LateUpdate();
        };
        frame(*camera.bossTargetGroup, fight.Bosses);
        frame(*camera.playerTargetGroup, {hero});
    }

    // Sends the hero to his place. Returns the seconds until the walls close: whole seconds, at least one, wherever he
    // is by then.
    float LeadIn(Entity hero) {
        const float way = Distance(ComputeWorldMatrix(world, hero).T, fight.Entry);
        const float timeToReachCenter = way / world.Get<StatHashMap>(hero).Current(StatName::MovementSpeed);
        Log::Info("timeToReachCenter: {0}", timeToReachCenter);
        auto& body = world.Edit<AgentBody>(hero);
        body.Stop();
        body.SetDestination(fight.Entry);
        return std::isfinite(timeToReachCenter) ? std::max(std::floor(timeToReachCenter), 1.f) : 1;
    }

    // Waits by itself, since the camera may be destroyed with its scene.
    Task<> Look(Vector3 place, float seconds) {
        SingleView<CameraController>(world)->FreeMoveToPosition(place, seconds).Forget();
        co_await Delay(seconds, life.Token());
    }

    void ShowBosses() {
        fight.IsShown = true;
        std::string names;
        for (Entity boss : fight.Bosses) {
            if (!world.Exists(boss)) continue;
            world.Add(boss, PointerTargetTag{});
            world.Add(boss, PointerTargetTypeComponent{PointerTargetType::Boss});
            const EnemyRecord* record = enemies.TryGetValue(world.Get<EnemyTag>(boss).Id.ToString());
            if (record) names += "\n" + texts.GetLocalizedString(DefaultTable, record->Name);
        }
        if (KeepCurrentScreenOnBossPhase()) {
            signals.Fire(BossPhaseStartedSignal{fight.Bosses});
        } else {
            screens.OpenScreen<CombatBossScreenPresenter>(CombatBossScreenModel{fight.Bosses}).Forget();
        }
        toasts.ShowText(Texts::ToastMesBossWarning, names);
    }

    bool KeepCurrentScreenOnBossPhase() {
        const Entity mode = world.SingleOrNone<Present<GameModeStateData>>();
        if (!mode) return false;
        const GameModeRecord* record = modes.TryGetValue(EnumText(world.Get<GameModeStateData>(mode).Current));
        return record && record->KeepScreenOnBossPhase;
    }

    void BeginFight() {
        untouched.End();
        LookAtFight();
        worlds.ResumeUnlessCovered();
        RestorePlayerControl(world);
        Phase() = {true, false};
        SetBossPhaseUntargetable(world, true);
        for (Entity boss : fight.Bosses) {
            world.Remove<ForceCancelQueuedAbility>(boss);
            if (world.Has<EnemyAggroComponent>(boss)) world.Switch<EnemyAggroComponent>(boss, true);
        }
        signals.Fire(BossPhaseReadySignal{});
    }

    // Camera that frames the hero and all bosses.
    void LookAtFight() {
        auto& camera = *SingleView<CameraController>(world);
        const Entity hero = Hero();
        FrameAll(hero);
        if (Object* figure = FigureOf(hero)) camera.bossTargetGroup->Add(*figure, memberWeight, memberRadius);
        camera.TransitToState(State::StateCombatBoss);
    }

    // A revived hero is a new entity: the camera has to follow it, and an interrupted introduction becomes the fight.
    Task<> GoOnAfterRevive() {
        const CancelToken token = life.Token();
        co_await NextFrame(token);
        auto isSeen = [this] { return FigureOf(Hero()) != nullptr; };
        co_await Until(isSeen, token);
        if (!Phase().IsInBossState) co_return;
        StopIdleMode(Hero());
        if (!Phase().IsSettingUp) {
            LookAtFight();
            co_return;
        }
        ++turn;
        if (!fight.IsShown) ShowBosses();
        BeginFight();
    }

    WayfarWorldController& worlds;
    ScreenManager& screens;
    const EnemyBlueprint& enemies;
    const GameModeBlueprint& modes;
    const LocalizationService& texts;
    ToastMessageService& toasts;
    SignalBus& signals;
    Subscription respawn, death;
    Subscription untouched; // locks all touches during the introduction
    Fight fight;
    int turn = 0; // number of the current introduction; older ones stop at their next step
    CancelSource life;
};

} // namespace

void RegisterBossPhase(SystemList& systems) { systems.Add<SetupBossPhaseSystem>(); }

} // namespace Game
