// Three locks around a mine. They are created with the POI unless its ore is depleted, and can be attacked once it is
// active.

#include "Engine/Base/Clock.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Foundation/TaskModule/StepSystem.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Rules/Services/IMinerManager.h"
#include "Game/World/CommonSystems/AgentNavigationUtils.h"
#include "Game/World/InteractivePoint/GroundLoader.h"
#include "Game/World/POIModule/Components.h"
#include "Game/World/View/VisualController.h"

namespace Game {

namespace {

struct CheckIfMineProduction {
    Name TargetTag;
    REFLECT(CheckIfMineProduction, TargetTag)
};
struct CreateMinerLockContext {
    Name TargetTag, MinerId;
    int HpValue = 0; // of each lock
    static constexpr std::string_view Type = "CreateMinerLockContext";
    void Override(std::string_view health) { HpValue = DeserializeData<int>(health); }
    REFLECT(CreateMinerLockContext, TargetTag, MinerId, HpValue)
};
struct SetupEnemyTagForMinerLock {
    Name TargetTag, MinerId;
    REFLECT(SetupEnemyTagForMinerLock, TargetTag, MinerId)
};

// Handles three task steps of a mine. Check puts CdPhase on a place whose ore is still cooling
// down, Lock builds the locks where CdPhase is absent, and the third step gives them an enemy tag
// and a team. The LockBuffer of the place keeps track of the locks between steps.
class MinerLockStepsSystem final : public StepSystem {
public:
    explicit MinerLockStepsSystem(IMinerManager* miners) : miners(miners) {}

    void OnUpdate() override {
        // Stays ahead of the lock step, so that a CdPhase added here is seen there in the same
        // update.
        WhenInitialized<CheckIfMineProduction>([&](Entity, const CheckIfMineProduction& step) {
            ForLiving(step.TargetTag, [&](Entity place) { Check(place); });
        });
        WhenInitialized<CreateMinerLockContext>([&](Entity, const CreateMinerLockContext& step) {
            ForTagged(step.TargetTag, [&](Entity place) {
                if (!world.Has<CdPhase>(place)) Lock(place, step);
            });
        });
        WhenActivated<SetupEnemyTagForMinerLock>([&](Entity, const SetupEnemyTagForMinerLock& step) {
            ForActive(step.TargetTag, [&](Entity place) {
                const auto* locks = world.Find<LockBuffer>(place);
                // A mine that was depleted got no locks, so there is nothing to tag.
                if (!locks) return;
                for (const LockBuffer& lock : Buffer<LockBuffer>(*locks))
                    world.Add(lock.LockEntity, TagComponent{"Enemy"}, TeamOwnerId{2});
            });
        });
    }

private:
    // Continues the cooldown of ore that was mined before the game was closed.
    void Check(Entity place) {
        const auto* data = world.Find<PoiCommonComponent>(place);
        const auto* rewards = world.Find<QuestRewardBuffer>(place);
        // Without a manager, common data or rewards there is no cooldown to continue, and a place
        // that is destroyed when done has none either.
        if (!miners || !data || data->DestroyWhenDone || !rewards) return;
        auto ore =
            std::ranges::find(*rewards, Name(StaticValue::AssetDefaultType::Miner), &QuestRewardBuffer::RewardType);
        if (ore == rewards->end()) return;
        const std::string resource = ore->RewardId.ToString(), miner = data->Id.ToString();
        if (!miners->HasDepletedMiner(resource, miner)) return;
        const auto* owner = world.Find<PoiOwnerComponent>(place);
        // The cooldown sits on the spawner and is reached through the owner of the place.
        auto* cooldown = owner ? world.TryEdit<CoolDownComponent>(owner->Owner) : nullptr;
        const DateTime start = miners->GetStartCooldownTime(resource, miner);
        // Once the time is up, or if no cooldown is found, the depletion is forgotten and the
        // place can get its locks. With 3600 seconds and a start at 10:00, this happens from 11:00
        // on.
        if (!cooldown || start + TimeSpan::Seconds(cooldown->CoolDownTime) <= Clock::UtcNow())
            return miners->RemoveDepletedMiner(resource, miner);
        // Both fields are written before components are added below, since that can move the
        // cooldown in memory.
        cooldown->CanCd = true;
        cooldown->StarTime = start.Ticks;
        // Setup leaves the spawner of a mine active even during a cooldown, so it is switched off
        // here. SyncTimeTag then gets the start time saved.
        world.Switch<ActivedPOIComponent>(owner->Owner, false);
        world.AddSwitched(owner->Owner, SyncTimeTag{}, true);
        world.Add(place, CdPhase{});
        if (auto* figure = FindView<VisualController>(world, place)) figure->SetState("Empty");
        if (auto* ring = FindView<GroundLoader>(world, place)) ring->Hide();
    }

    void Lock(Entity place, const CreateMinerLockContext& step) {
        world.Add(place, ContextRefId{step.TargetTag});
        // Empties the list and destroys the earlier locks, so running the step twice leaves three
        // locks and not six.
        auto earlier = std::exchange(world.Ensure<LockBuffer>(place), {});
        for (const LockBuffer& lock : earlier) world.Destroy(lock.LockEntity);
        const Vector3 middle = PlaceOf(place);
        for (int i = 0; i < 3; ++i) {
            // Gives 43, -57 and -157 degrees on a circle of radius 4. Neighbours are 100 degrees
            // apart, which leaves a gap of 160 between the last and the first.
            const float angle = static_cast<float>(43 - 100 * i) * DegToRad;
            const Entity lock =
                Create(middle + Vector3{std::cos(angle), 0, std::sin(angle)} * 4, static_cast<float>(step.HpValue));
            world.Add(lock, PoiOwnerComponent{place});
            // The list is fetched again for each lock, because creating one can move it.
            world.Edit<LockBuffer>(place).push_back({lock});
        }
    }

    Entity Create(Vector3 place, float health) {
        // Health and MaxHealth start equal, so the lock view begins from full health. No team is
        // set here; that waits for SetupEnemyTagForMinerLock.
        const Entity lock = world.Create(
            LocalTransform{place}, WorldTransform{}, EnemyTag{"miner_lock", 1, "Armored"}, PhysicsBody{},
            PhysicsCollider::Box({}, {1.5f, 1, 3})
                .With(CollisionResponse::RaiseTriggerEvents, PhysicLayerMask::Everything, PhysicLayerMask::Everything),
            StatHashMap{{"MaxHealth", health}, {"Health", health}, {"Shield", 0}},
            Buffer<RequestAddOrUpgradeAbility>{{"CommonDeathAbility", 1}});
        AgentNavigationUtils::SetupAgentBody(world, lock, 0.5f);
        AddViewAssetPathComponent(world, lock, "MinerLock", true);
        world.AddSwitched(lock, ApplyEnemyPowerModifier{}, false);
        return lock;
    }

    IMinerManager* miners;
};

} // namespace

void RegisterMinerLocks(SystemList& systems) {
    using Initialize = ITaskInitializeComponentConverter;
    // The converter has to fit the handler in OnUpdate: the initialize converter for
    // WhenInitialized, the active action converter for WhenActivated.
    AddTaskWord<CheckIfMineProduction, Initialize>("CheckIfMineProduction");
    AddTaskWord<CreateMinerLockContext, Initialize>("CreateMinerLockContext");
    AddTaskWord<SetupEnemyTagForMinerLock, ITaskActiveActionComponentConverter>("SetupEnemyTagForMinerLock");
    systems.Add<MinerLockStepsSystem>();
}

} // namespace Game
