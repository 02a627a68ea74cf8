// End of a POI: reward, or message and another try.

#include "Engine/Base/Clock.h"
#include "Foundation/TaskModule/TaskBase.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/IMinerManager.h"
#include "Game/Rules/Services/IRewardService.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/InteractivePoint/GroundLoader.h"
#include "Game/World/POIModule/POIModule.h"
#include "Game/World/POIModule/Signals.h"

namespace Game {

namespace {

// Both systems below set the priority of this track to 0 when a POI ends, whether it was won or
// lost.
constexpr auto music = StaticValue::SoundString::PoiBGM;

// Starts the cooldown of the POI's spawner. Saved at once, since the spawner may be unloaded in the next frame.
void RestSpawner(World& world, CommandBuffer& commands, UserCommonManager& common, Entity spawner, int64_t now) {
    // The spawner is an empty entity when the POI has no owner, or may be gone by now. Neither has
    // a cooldown to start.
    if (!world.Exists(spawner)) return;
    if (world.Has<ActivedPOIComponent>(spawner)) commands.Switch<ActivedPOIComponent>(spawner, false);
    // The change is made on a copy because it goes through the command buffer: until that is
    // played back, the world still shows the old cooldown.
    if (const auto* known = world.Find<CoolDownComponent>(spawner)) {
        CoolDownComponent cooldown = *known;
        cooldown.CanCd = true;
        cooldown.StarTime = now;
        commands.Add(spawner, cooldown);
        // The user data gets the same `now` as the component, under the spawner's id, so the saved
        // and the live cooldown agree.
        if (const auto* data = world.Find<EntitySpawnerComponent>(spawner))
            common.UpdateSpawnerTime(data->CommonSpawnerData.Id.ToString(), now);
    }
}
// Gives an empty entity for a POI without an owner. Callers pass it on unchecked, and RestSpawner
// then does nothing.
Entity SpawnerOf(const World& world, Entity place) {
    const auto* owner = world.Find<PoiOwnerComponent>(place);
    return owner ? owner->Owner : Entity();
}

} // namespace

// Handles completed POIs in two passes: Complete changes the entity and notes what was won, then
// Announce sends the signals and claims the rewards from these notes.
class PoiCompletedPhaseSystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>.Last();

    PoiCompletedPhaseSystem(SignalBus& signals, GameSoundServices& sounds, TransactionManager& transactions,
                            UserCommonManager& common, IRewardService* rewards, IMinerManager* miners)
        : signals(signals), sounds(sounds), transactions(transactions), common(common), rewards(rewards),
          miners(miners) {}

    void OnUpdate() override {
        completions.clear();
        ForEach<With<CompletedState>, Without<CheckedTag>>(
            [&](Entity who, const PoiCommonComponent& place) { Complete(who, place); });
        // Rewards may change the world, so they are claimed after the loop.
        for (Completion& one : completions) Announce(one);
    }

private:
    // Holds copies of everything Announce needs, so the second pass doesn't depend on the POI or
    // its components, which may change once rewards are claimed.
    struct Completion {
        std::string PoiId, AreaId, SpawnerId;
        Name Type;
        AssetList Rewards;
    };

    // Has three ends: the POI is destroyed, it goes into ProductionPhase, or, if it yields a
    // miner, into CdPhase. Changes to entities are recorded in the command buffer because the loop
    // over these entities is still running.
    void Complete(Entity who, const PoiCommonComponent& place) {
        CommandBuffer& commands = Commands<BeginInitialization>();
        const Entity spawner = SpawnerOf(world, who);
        const auto* data = world.Find<EntitySpawnerComponent>(spawner);
        // Noted before any branch, so a POI that is destroyed below still gets its signals and
        // rewards. Without spawner data the id stays empty, and Announce then leaves out the quest
        // signal.
        completions.push_back({place.Id.ToString(), place.AreaId.ToString(),
                               data ? data->CommonSpawnerData.Id.ToString() : "", place.Type,
                               RewardsOf(who, spawner, place)});
        sounds.ChangeBgmPriority(music, 0);
        sounds.PlaySound("victory");
        commands.Remove<TrackingIndicatorTargetTag>(who);
        commands.Remove<PendingCancelPhase>(who);
        // Tested before the search for a miner: a POI that is destroyed when done starts no miner
        // cooldown here, and its spawner rests from the current time.
        if (place.DestroyWhenDone) {
            commands.Add(who, CheckedTag{});
            RestSpawner(world, commands, common, spawner, Clock::UtcNow().Ticks);
            return commands.Destroy(who);
        }
        commands.Switch<CompletedState>(who, false);
        if (GroundLoader* ring = FindView<GroundLoader>(world, who)) ring->Hide();
        // Refers into the entry pushed above, so nothing may be added to `completions` while it is
        // in use.
        const AssetList& rewards = completions.back().Rewards;
        // The first miner among the rewards decides; further ones don't change the cooldown.
        auto ore = std::ranges::find(rewards, StaticValue::AssetDefaultType::Miner, &Asset::AssetType);
        if (ore == rewards.end()) {
            RestSpawner(world, commands, common, spawner, Clock::UtcNow().Ticks); // which replaces the POI afterwards
            return commands.Add(who, ProductionPhase{});
        }
        // The spawner's cooldown starts at the time the miner manager returns, or now if there is
        // no manager.
        const DateTime mined =
            miners ? miners->StartMinerCooldown((*ore)->AssetId, place.Id.ToString(), true, false) : Clock::UtcNow();
        RestSpawner(world, commands, common, spawner, mined.Ticks);
        commands.Remove<ProductionPhase>(who);
        commands.Add(who, CdPhase{});
    }

    // The POI's own rewards, or else its spawner's.
    AssetList RewardsOf(Entity who, Entity spawner, const PoiCommonComponent& place) const {
        // What counts is whether the buffer exists, not its length: a POI with an empty buffer
        // gives nothing, and the spawner isn't asked.
        const auto* rows = world.Find<QuestRewardBuffer>(who);
        if (!rows) rows = world.Find<QuestRewardBuffer>(spawner);
        AssetList rewards;
        if (!rows) return rewards;
        for (const QuestRewardBuffer& row : *rows) {
            auto reward =
                std::make_shared<PoiRewardAsset>(row.RewardId.ToString(), row.Value, row.RewardType.ToString());
            reward->PoiId = place.Id.ToString();
            rewards.push_back(std::move(reward));
        }
        return rewards;
    }

    void Announce(Completion& one) {
        using namespace StaticValue;
        signals.Fire(PoiEncounterSignal{one.PoiId, one.AreaId, PoiCommonComponent::State::Complete});
        auto& kills = world.EditSingle<KillEnemyCountStore>();
        // Kills are counted by context. Those under the POI's id, its area and its type are
        // dropped, so a later run in one of these contexts doesn't start with old kills.
        for (Name context : {Name(one.PoiId), Name(one.AreaId), one.Type}) kills.Forget(context);
        if (!one.SpawnerId.empty())
            signals.Fire(TrackingQuestSignal{RequirementQuestStaticValue::CompleteEventPoi, {one.SpawnerId}, 1});
        if (one.Rewards.empty()) return;
        // Has to be found out before the list is moved into the transaction on the next line.
        const bool isMine = std::ranges::count(one.Rewards, AssetDefaultType::Miner, &Asset::AssetType) > 0;
        TransactionResult result("poi", std::move(one.Rewards));
        // The popup needs the reward service. A mine without that service is claimed like other
        // rewards.
        if (rewards && isMine) return rewards->ClaimMineAndShowPopup(std::move(result), nullptr, true).Forget();
        IRewardService::Claim(rewards, transactions, std::move(result));
    }

    SignalBus& signals;
    GameSoundServices& sounds;
    TransactionManager& transactions;
    UserCommonManager& common;
    IRewardService* rewards;
    IMinerManager* miners;
    std::vector<Completion> completions;
};

// Handles failed POIs: it reports the reason, then either destroys the POI and rests its spawner,
// or resets it for another try and leaves the spawner alone.
class PoiFailedPhaseSystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>.Last();

    PoiFailedPhaseSystem(SignalBus& signals, GameSoundServices& sounds, ToastMessageService& toasts,
                         UserCommonManager& common)
        : signals(signals), sounds(sounds), toasts(toasts), common(common) {}

    void OnUpdate() override {
        ForEach<With<FailedState>, Without<CheckedTag>>(
            [&](Entity who, PoiCommonComponent& place, const TagComponent& tag, const Buffer<SubTaskEntity>& steps) {
                CommandBuffer& commands = Commands<BeginInitialization>();
                // Takes the reason set by whoever failed the POI, such as PlayerDeathFail, and
                // puts Unknown in its place, so the next failure can't report an old reason.
                signals.Fire(PoiEncounterSignal{place.Id.ToString(), place.AreaId.ToString(),
                                                std::exchange(place.FinalState, PoiCommonComponent::State::Unknown)});
                sounds.ChangeBgmPriority(music, 0);
                sounds.PlaySound("defeat");
                // The factory sets the tag to the POI's type, so kills counted for that type start
                // again from zero.
                world.EditSingle<KillEnemyCountStore>().Forget(tag.Value);
                commands.Remove<TrackingIndicatorTargetTag>(who);
                commands.Remove<PendingCancelPhase>(who);
                if (place.DestroyWhenDone) {
                    commands.Add(who, CheckedTag{});
                    RestSpawner(world, commands, common, SpawnerOf(world, who), Clock::UtcNow().Ticks);
                    commands.Destroy(who);
                } else {
                    LetTryAgain(commands, who, place, steps);
                }
                // The ring gets the same range that LetTryAgain gives the collider, so what the
                // player sees matches where the POI triggers.
                if (GroundLoader* ring = FindView<GroundLoader>(world, who)) {
                    ring->Resize(place.TriggerRange);
                    ring->Reset();
                }
                toasts.ShowText(Texts::ToastMesEventFailed);
            });
    }

private:
    // Resets the POI and its steps; the task systems then initialise them again.
    static void LetTryAgain(CommandBuffer& commands, Entity who, const PoiCommonComponent& place,
                            const Buffer<SubTaskEntity>& steps) {
        // A new trigger collider lets the hero start the POI again by stepping into the ring.
        commands.Add(who, PoiTrigger(place.TriggerRange));
        commands.Switch<FailedState>(who, false);
        // Steps and POI are reset through one command buffer, so both change at the same playback.
        for (const SubTaskEntity& step : steps)
            EntitiesStateMachineHelper::TransitionToState<InActiveState>(commands, step.Value);
        // Turning this off is what makes the POI count as not yet initialised. The two states
        // below are cleared with it so that nothing of the failed attempt is carried over.
        commands.Switch<InitializedTag>(who, false);
        commands.Switch<InitializeState>(who, false);
        commands.Switch<RequestChangeState>(who, false);
    }

    SignalBus& signals;
    GameSoundServices& sounds;
    ToastMessageService& toasts;
    UserCommonManager& common;
};

void RegisterPoiOutcome(SystemList& systems) { systems.Add<PoiCompletedPhaseSystem, PoiFailedPhaseSystem>(); }

} // namespace Game
