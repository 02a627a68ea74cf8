// Ability action that spawns copies of a prefab on a ring.
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Foundation/REDIzar/Groups.h"

namespace Foundation {

// Places each copy by an angle and a distance that advance from copy to copy. The angle is kept in
// the spawner between updates, while the distance starts again from SpawnerRadius each time.
struct SpawnEntitiesSystem final : System {
    static constexpr auto Order = In<AbilityCommonSystemGroup>.First();

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<Without<EndTimeComponent>>([&](Entity who, EntitySpawner& spawner,
                                               const ActivatedStateEntityOwner& owner, const CasterComponent& caster,
                                               const AbilityEffectId& id, const AffectedTargetComponent& target,
                                               const WorldTransform& place, const Buffer<TargetableElement>& targets) {
            // One draw decides for the whole ring, not for each copy. A failed draw leaves the
            // spawner's angle untouched.
            if (GlobalRandom::NextFloat() > spawner.SpawnChance) return;
            // The exchange returns the old flag, so the start angle is drawn only for the first
            // ring that is spawned. Later rings go on from CurrentAngle.
            if (!std::exchange(spawner.IsSetStartAngle, true)) spawner.CurrentAngle = Draw(spawner.StartAngleRange);
            const float startAngle = spawner.CurrentAngle;
            const int amount = GlobalRandom::Range(spawner.AmountRange.min, spawner.AmountRange.max);
            float distance = spawner.SpawnerRadius;
            for (int i = 0; i < amount; ++i) {
                // Angles are stored in radians, but AngleAxis is given degrees. With a step of 90
                // degrees from 0, four copies are turned by 0, 90, 180 and 270.
                Quaternion turn = Quaternion::AngleAxis(spawner.CurrentAngle * RadToDeg, Vector3::Up());
                if (spawner.IsLookSpawnerRotation) turn = place.Value.Rotation() * turn;
                Vector3 position = turn * Vector3::Forward() * distance;

                Entity copy = commands.Instantiate(spawner.EntityPrefab);
                // A child's position stays relative to the spawner; a free copy needs a world
                // position.
                if (!spawner.IsSetChild) position += place.Position();
                const LocalTransform own{position, spawner.IsSetRotationSpawner ? turn : Quaternion()};
                if (spawner.IsSetChild) { // needs a position of its own, even if the spawner is destroyed in this frame
                    commands.Add(copy, Parent{who}, WorldTransform{place.Value * own.Matrix()});
                } else {
                    // The prefab has a Parent from EntitySpawnerAuthoring. A free copy must lose
                    // it, or its world position would be taken as a local one.
                    commands.Remove<Parent>(copy);
                }
                // The copy inherits target, caster, target list and effect name from the spawner,
                // so its own effects can work with them.
                commands.Add(copy, own, AbilityEffectId{0, id.Value}, target, caster, targets);
                // A drop gets neither the owner nor an entry in the owner's LinkedEntity buffer.
                // Its team is set only if the caster has one.
                if (spawner.IsDrop) {
                    if (const TeamOwnerId* team = world.Find<TeamOwnerId>(caster.Value)) commands.Add(copy, *team);
                } else {
                    commands.Add(copy, owner);
                    commands.Append(owner.Value, LinkedEntity{copy});
                }
                // A step other than zero turns the ring into a spiral: radius 1 and step 0.5 give
                // distances 1, 1.5 and 2.
                distance += Draw(spawner.PositionStepRange);
                // Clockwise is a factor, so -1 reverses the direction. The step follows the
                // placement, so the first copy stands at the start angle.
                spawner.CurrentAngle += Draw(spawner.AngleStepRange) * spawner.Clockwise;
            }
            // Without the reset the next ring continues where this one stopped: three copies at
            // steps of 30 degrees from 0 leave the angle at 90.
            if (spawner.IsResetRotationAfterSpawn) spawner.CurrentAngle = startAngle;
        });
    }

    static float Draw(SimpleFloatRange range) { return GlobalRandom::NextFloat(range.min, range.max); }
};

namespace {
// JSON form of EntitySpawner. It differs in two ways: angles are in degrees, and the prefab is a
// nested list of components that Convert builds into an entity.
struct EntitySpawnerAuthoring : IAbilityActionComponentConverter {
    float SpawnChance = 1;
    bool IsDrop = false, IsSetChild = false, IsLookSpawnerRotation = false, IsResetRotationAfterSpawn = false,
         IsSetRotationSpawner = true;
    float SpawnerRadius = 0;
    int Clockwise = 1;
    SimpleIntRange AmountRange{1, 1};
    SimpleFloatRange StartAngleRange, AngleStepRange, PositionStepRange; // angles in degrees
    std::optional<EntityData> EntityPrefab;
    bool AttachToAffectedTarget = true;

    // Rejects a cell without a prefab, so that Convert can dereference the optional without a
    // check.
    void OnRead() {
        if (!EntityPrefab) throw Error("EntitySpawnerAuthoring has no EntityPrefab");
    }
    void Convert(CommandBuffer& commands, Entity entity) const override {
        Entity prefab = AbilityActionEntityPrefabFactory().CreateEntity(commands, EntityPrefab->components);
        // This parent is only provisional for the copies: SpawnEntitiesSystem sets it to the
        // actual spawner or removes it.
        commands.Add(prefab, Parent{entity});
        auto radians = [](SimpleFloatRange range) {
            return SimpleFloatRange{range.min * DegToRad, range.max * DegToRad};
        };
        // The values follow the field order of EntitySpawner, so a new field there must be added
        // here at the same place. The literal false is IsSetStartAngle, which makes the first ring
        // draw its angle; the 0 is CurrentAngle. PositionStepRange is a distance and is not
        // converted.
        commands.Add(entity,
                     EntitySpawner{prefab, SpawnChance, IsDrop, IsSetChild, IsLookSpawnerRotation,
                                   IsResetRotationAfterSpawn, false, IsSetRotationSpawner, SpawnerRadius, AmountRange,
                                   radians(StartAngleRange), radians(AngleStepRange), PositionStepRange, 0, Clockwise});
        // The qualified name is needed because the bool member hides the component of the same
        // name.
        if (AttachToAffectedTarget) commands.Add(entity, Foundation::AttachToAffectedTarget{});
    }
    REFLECT(EntitySpawnerAuthoring, SpawnChance, IsDrop, IsSetChild, IsLookSpawnerRotation, IsResetRotationAfterSpawn,
            IsSetRotationSpawner, SpawnerRadius, Clockwise, AmountRange, StartAngleRange, AngleStepRange,
            PositionStepRange, EntityPrefab, AttachToAffectedTarget)
};
} // namespace

// Defined in Placement.cpp and declared in no header, so the signatures must be kept equal by
// hand.
void RegisterPlacement(SystemList& systems);

void RegisterSpawning(SystemList& systems) {
    systems.Add<SpawnEntitiesSystem>();
    RegisterPlacement(systems);
    ConverterNames("REDIzar.Systems.EntityGeneratorSystems.Components", "REDIzar")
        .Add<EntitySpawnerAuthoring>("EntitySpawnerAuthoring");
}

} // namespace Foundation
