// Carries out the requests of casters. An ability that nobody has had yet is built first; its request waits in the
// caster's buffer until then, so that copies made of a waiting caster still get it.

#include "Engine/Base/Log.h"
#include "Foundation/EntityCore/Hierarchy.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/REDIzar/AbilityMainFlow/AbilityTemplates.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/Groups.h"

namespace Foundation {

// An ability level that has to be built, and who waits for it.
struct LoadAbilityPrefabData {
    RequestAddOrUpgradeAbility RequestData;
    Entity CasterEntity;
};

// The template of every ability level that somebody has asked for.
class AbilityEntityPrefabPoolSystem final : public System {
public:
    static constexpr auto Order = In<GameAbilityInitializeSystemGroup>.First();

    explicit AbilityEntityPrefabPoolSystem(AbilityBlueprint& abilities) : abilities(abilities) {}

    void OnCreate() override { holder = world.Create(EntityName{"AbilityPrefabHolder"}, LocalTransform{}); }

    void OnUpdate() override {
        ForEach([&](Entity loader, const LoadAbilityPrefabData& data) {
            Build(data.RequestData);
            if (world.Exists(data.CasterEntity)) {
                world.TryEdit<RequestAddOrUpgradeAbility>(
                    data.CasterEntity); // counts as a change: it is looked at again
            } else {
                Log::Info("Caster entity {0} does not exist or does not have a LocalTransform component. "
                          "Cannot instantiate ability entity.",
                          data.CasterEntity.Index);
            }
            world.Destroy(loader);
        });
    }

    Entity Find(Name levelKey) const {
        auto found = prefabs.find(levelKey);
        return found == prefabs.end() ? NoEntity : found->second;
    }
    bool IsBroken(Name levelKey) const { return broken.contains(levelKey); }

private:
    // A mistake in the table costs that ability and one line in the log.
    void Build(const RequestAddOrUpgradeAbility& request) {
        if (prefabs.contains(request.AbilityLevelKey) || IsBroken(request.AbilityLevelKey)) return;
        try {
            const AbilityRecord& ability = abilities.GetDataById(request.AbilityId.ToString());
            const AbilityLevelRecord& level = ability.GetLevelRecord(request.Level);
            bool isMaxLevel = request.Level == static_cast<int>(ability.LevelRecords.size());
            Entity prefab = AbilityEntityPrefabFactory().CreateEntity(world, {ability, level, isMaxLevel});
            world.Add(prefab, Parent{holder});
            prefabs[request.AbilityLevelKey] = prefab;
        } catch (const std::exception& error) {
            broken.insert(request.AbilityLevelKey);
            Log::Error("[Ability] {0} level {1} is missing: {2}", request.AbilityId, request.Level, error.what());
        }
    }

    AbilityBlueprint& abilities;
    Entity holder;
    std::unordered_map<Name, Entity> prefabs;
    std::unordered_set<Name> broken;
};

class AddOrUpgradeAbilitySystem final : public System {
public:
    static constexpr auto Order = In<GameAbilityInitializeSystemGroup>.After<AbilityEntityPrefabPoolSystem>();

    void OnCreate() override { pool = world.FindSystem<AbilityEntityPrefabPoolSystem>(); }

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach<IncludeTemplates, Changed<RequestAddOrUpgradeAbility>>(
            [&](Entity caster, Buffer<RequestAddOrUpgradeAbility>& requests) {
                if (requests.empty()) return;
                Prepare(commands, caster);
                // What the caster holds, kept up to date while the requests are served.
                held.clear();
                if (auto* container = world.Find<AbilityContainerElement>(caster))
                    held.assign(container->begin(), container->end());
                requested.assign(requests.begin(), requests.end());
                requests.RemoveIf(
                    [&](const RequestAddOrUpgradeAbility& request) { return Serve(commands, caster, request); });
                for (RequestAddOrUpgradeAbility& request : requests) request.IsWaiting = true;
            });
    }

private:
    void Prepare(CommandBuffer& commands, Entity caster) {
        commands.EnsureBuffer<AbilityContainerElement>(caster);
        commands.EnsureBuffer<Child>(caster);
        EnsureGroup(commands, caster);
    }

    // True when the request is done with: granted, or not needed.
    bool Serve(CommandBuffer& commands, Entity caster, const RequestAddOrUpgradeAbility& request) {
        if (pool->IsBroken(request.AbilityLevelKey)) return true;
        // Without a source the request is settled with all holdings of the ability, else with that source's own.
        auto concerned = [&](const auto& own) {
            return own.AbilityId == request.AbilityId && (request.SourceId.Empty() || own.SourceId == request.SourceId);
        };
        auto suffices = [&](const auto& own) { return concerned(own) && own.Level >= request.Level; };
        if (std::any_of(held.begin(), held.end(), suffices)) return true;
        // Levels of an ability replace one another: of those that one source requests together, only the highest counts.
        auto replaces = [&](const RequestAddOrUpgradeAbility& other) {
            return other.AbilityId == request.AbilityId && other.SourceId == request.SourceId &&
                   other.Level > request.Level && !pool->IsBroken(other.AbilityLevelKey);
        };
        if (std::any_of(requested.begin(), requested.end(), replaces)) return true;
        // A new request is not needed if an earlier one that suffices still waits for its prefab.
        auto isOnItsWay = [&](const RequestAddOrUpgradeAbility& other) { return other.IsWaiting && suffices(other); };
        if (!request.IsWaiting && std::any_of(requested.begin(), requested.end(), isOnItsWay)) return true;

        Entity prefab = pool->Find(request.AbilityLevelKey);
        if (!prefab) {
            commands.Create(LoadAbilityPrefabData{request, caster});
            return false;
        }
        for (AbilityContainerElement& own : held) {
            if (!concerned(own)) continue;
            commands.EnsureBuffer<RequestRemoveAbility>(caster);
            // The old level goes from every source: nobody keeps an outdated one.
            commands.Append(caster, RequestRemoveAbility{request.AbilityId, own.Level, {}});
            own.Level = request.Level;
        }
        Grant(commands, caster, prefab, request);
        return true;
    }

    void Grant(CommandBuffer& commands, Entity caster, Entity prefab, const RequestAddOrUpgradeAbility& request) {
        Entity ability = commands.Instantiate(prefab);
        // A copy of a template may still hold the request, but fights itself.
        if (request.IsAddPrefab && world.Has<TemplateTag>(caster)) commands.Add(ability, TemplateTag{});
        commands.Append(caster, AbilityContainerElement{request.AbilityId, request.SourceId, request.Level, ability});
        commands.Add(ability, CasterComponent{caster}, Parent{caster});
        commands.Append(caster, LinkedEntity{ability});
    }

    AbilityEntityPrefabPoolSystem* pool = nullptr;
    std::vector<AbilityContainerElement> held;
    std::vector<RequestAddOrUpgradeAbility> requested; // all of the caster's requests, as the frame began
};

// Before the grants: who gives up level 3 and gets level 1 in the same frame shall have level 1. After the activations:
// what has just been activated goes with its ability.
class RemoveAbilitySystemSystem final : public System {
public:
    static constexpr auto Order =
        In<GameAbilityInitializeSystemGroup>.After<ActivateAbilitySystem>().Before<AddOrUpgradeAbilitySystem>();

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach<Changed<RequestRemoveAbility>>(
            [&](Buffer<RequestRemoveAbility>& requests, Buffer<AbilityContainerElement>& container) {
                for (const RequestRemoveAbility& request : requests) {
                    container.RemoveIf([&](const AbilityContainerElement& own) {
                        bool matches = own.AbilityId == request.AbilityId &&
                                       (request.Level == -1 || request.Level == own.Level) &&
                                       (request.SourceId.Empty() || request.SourceId == own.SourceId);
                        if (matches) commands.Destroy(own.AbilityInstance);
                        return matches;
                    });
                }
                requests.clear();
            });
    }
};

void RegisterCasters(SystemList& systems) {
    systems.Add<AbilityEntityPrefabPoolSystem, AddOrUpgradeAbilitySystem, RemoveAbilitySystemSystem>();
    ConverterNames("REDIzar.Systems.CasterSystems.Components", "REDIzar")
        .Add<RequestAddOrUpgradeAbilities>("RequestAddOrUpgradeAbilities");
}

} // namespace Foundation
