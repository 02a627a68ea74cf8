/*
 * Shows the damage of a mine's locks, displays how long an empty mine still needs, and starts that
 * wait when ore is taken. A signal with the mine's id makes the system save the start time and
 * write it into the cooldown of the spawner behind the mine. The interaction button reads a
 * cooldown the same way, through the owner of the place, while the place carries CdPhase. The lock
 * view works apart from this: it keeps the initial health and picks a crack stage from the share
 * that is left.
 */
#include "Game/World/ResourceMiner/ResourceMiner.h"

#include "Engine/Base/Clock.h"
#include "Engine/Inject/SignalBus.h"
#include "Game/Rules/TownModel/Signals.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/POIModule/Components.h"
#include "Game/World/WorldController/Groups.h"
#include "Kit/UIModule/Effects/FormatNumberHelper.h"

namespace Game {

void RegisterMinerLocks(SystemList& systems);

std::span<const Name> MinerLockVisualController::StatNames() const {
    // Static, because the returned span points into the array after the call has ended.
    static const Name names[] = {"Health", "MaxHealth"};
    return names;
}

void MinerLockVisualController::InitStatView(const StatDataElement& stat) {
    if (stat.StatName == Name("Health")) health = stat.CurrentValue();
}

void MinerLockVisualController::UpdateStatView(const StatDataElement& stat, float) {
    static constexpr struct {
        float Above;
        const char* Animation;
    } stages[] = {{0.75f, ""}, {0.5f, "column_2_static"}, {0.25f, "column_3_crack"}, {0, "column_4_crack"}};
    // The check on health also keeps the division below from dividing by zero.
    if (stat.StatName != Name("Health") || health <= 0) return;
    const float share = stat.CurrentValue() / health;
    // Finds the first bound that the share lies above: 60 of 100 is 0.6, above 0.5, so stage 2.
    // Exactly 0.75 is stage 2 as well, and zero health passes no bound and gives stage 5.
    auto* found = std::ranges::find_if(stages, [&](auto& stage) { return share > stage.Above; });
    const int stage = 1 + static_cast<int>(found - stages);
    if (std::exchange(lastStage, stage) == stage || !minerLockSpine) return;
    const std::string_view animation = found == std::end(stages) ? "column_5_crack" : found->Animation;
    if (!animation.empty()) minerLockSpine->Animation().Set(0, animation, false);
}

bool MinerResourceKey::BindEntityInternal(World& place, Entity who) {
    return place.Has<PoiCommonComponent>(who) && place.Has<PoiOwnerComponent>(who);
}

int64_t MinerResourceKey::SecondsLeft() const {
    const auto* owner = world->Has<CdPhase>(entity) ? world->Find<PoiOwnerComponent>(entity) : nullptr;
    const auto* rest = owner ? world->Find<CoolDownComponent>(owner->Owner) : nullptr;
    // Rounded up, so 12.2 seconds show as 13 and the display does not reach 0 early. Without
    // CdPhase, an owner or a cooldown the result is 0.
    return rest ? std::lrint(std::ceil(rest->SecondsLeft(Clock::UtcNow().Ticks))) : 0;
}

void MinerResourceKey::OnEnterFocus() {
    // Forgets the last value, so a running time is written at once on focus. With 0 seconds left
    // the text is not touched.
    shown = 0;
    OnStayFocus();
    InteractHandler::OnEnterFocus();
}

void MinerResourceKey::OnStayFocus() {
    const int64_t left = SecondsLeft();
    if (std::exchange(shown, left) != left)
        buttonView->UpdateText(FormatNumberHelper::ConvertSecondToTime(static_cast<double>(left), true));
}

namespace {

// Starts the spawner's cooldown when ore was mined. Signals only, no update.
class CheckDisableMinerSpawnerSystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>;

    CheckDisableMinerSpawnerSystem(SignalBus& signals, UserCommonManager& common) : signals(signals), common(common) {}

    void OnCreate() override {
        subscription = signals.Subscribe<SetMinerCoolDownSignal>(
            [this](const SetMinerCoolDownSignal& signal) { CoolDown(signal.MinerId); });
    }

private:
    void CoolDown(const std::string& minerId) {
        const int64_t now = Clock::UtcNow().Ticks;
        // Comes before the search, so it is done even if no spawner matches.
        common.TryAddSpawnerTime(minerId, now);
        ForEach<IncludeDisabled, With<EntitySpawnerComponent>>(
            [&](Entity who, CoolDownComponent& cooldown, const Buffer<PoiEntityRef>& spawned) {
                const PoiCommonComponent* place = nullptr; // of the first POI it has spawned
                for (const PoiEntityRef& one : spawned)
                    if ((place = world.Find<PoiCommonComponent>(one.Entity))) break;
                // The signal names the mine and not its spawner, so the match goes through what
                // the spawner has created. One that has created nothing is passed over.
                if (!place || place->DestroyWhenDone || place->Id != Name(minerId)) return;
                cooldown.StarTime = now;
                cooldown.CanCd = true;
                if (world.Has<ActivedPOIComponent>(who)) world.Switch<ActivedPOIComponent>(who, false);
                // SyncCooldownTimeSystem then saves the new start under the spawner's own id.
                world.AddSwitched(who, SyncTimeTag{}, true);
            });
    }

    SignalBus& signals;
    UserCommonManager& common;
    Subscription subscription;
};

} // namespace

void InstallResourceMiner(Container& project) {
    // Declared before the system is added, since that system subscribes to the signal in OnCreate.
    project.Resolve<SignalBus>().Declare<SetMinerCoolDownSignal>();
    RegisterComponents<MinerLockVisualController, MinerResourceKey>();
    SystemList& systems = project.Resolve<SystemList>();
    systems.Add<CheckDisableMinerSpawnerSystem>();
    RegisterMinerLocks(systems);
}

} // namespace Game
