// Executes the add, upgrade and remove requests of casters. Ability prefabs are built on first use; until then the
// request waits in the caster's buffer, so that copies of a waiting caster get the ability, too.

#include "Engine/Base/Log.h"
#include "Foundation/EntityCore/Hierarchy.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/REDIzar/AbilityMainFlow/AbilityTemplates.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/Groups.h"

namespace Foundation {

// An ability level whose prefab must be built, and the caster that waits for it.
struct LoadAbilityPrefabData {
    RequestAddOrUpgradeAbility RequestData;
    Entity CasterEntity;
};

// Ability prefabs by level, built on first use.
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
                    data.CasterEntity); // an edit, so that change filters visit the caster again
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
    // An invalid row disables that ability only, and is logged once.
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
                // the caster's abilities, updated while its requests are processed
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

    // Returns true when the request is finished: granted or not needed.
    bool Serve(CommandBuffer& commands, Entity caster, const RequestAddOrUpgradeAbility& request) {
        if (pool->IsBroken(request.AbilityLevelKey)) return true;
        // Without a source, the request is compared with all of the caster's levels of the ability;
        // else with those of that source.
        auto concerned = [&](const auto& own) {
            return own.AbilityId == request.AbilityId && (request.SourceId.Empty() || own.SourceId == request.SourceId);
        };
        auto suffices = [&](const auto& own) { return concerned(own) && own.Level >= request.Level; };
        if (std::any_of(held.begin(), held.end(), suffices)) return true;
        // A caster has one level of an ability: of several requests by one source, only the highest counts.
        auto replaces = [&](const RequestAddOrUpgradeAbility& other) {
            return other.AbilityId == request.AbilityId && other.SourceId == request.SourceId &&
                   other.Level > request.Level && !pool->IsBroken(other.AbilityLevelKey);
        };
        // While its prefab is missing, the lower one waits: the higher level's row may be invalid.
        const auto higher = std::find_if(requested.begin(), requested.end(), replaces);
        if (higher != requested.end()) return pool->Find(higher->AbilityLevelKey) != NoEntity;
        // A request is not needed if an earlier one that suffices still waits for its prefab.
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
            // The old level is removed for all sources: none keeps an outdated one.
            commands.Append(caster, RequestRemoveAbility{request.AbilityId, own.Level, {}});
            own.Level = request.Level;
        }
        Grant(commands, caster, prefab, request);
        return true;
    }

    void Grant(CommandBuffer& commands, Entity caster, Entity prefab, const RequestAddOrUpgradeAbility& request) {
        Entity ability = commands.Instantiate(prefab);
        // A copy of a template may still hold template requests, but needs a normal ability.
        if (request.IsAddPrefab && world.Has<TemplateTag>(caster)) commands.Add(ability, TemplateTag{});
        commands.Append(caster, AbilityContainerElement{request.AbilityId, request.SourceId, request.Level, ability});
        commands.Add(ability, CasterComponent{caster}, Parent{caster});
        commands.Append(caster, LinkedEntity{ability});
    }

    AbilityEntityPrefabPoolSystem* pool = nullptr;
    std::vector<AbilityContainerElement> held;
    std::vector<RequestAddOrUpgradeAbility> requested; // the caster's requests at the start of the frame
};

// Runs before abilities are added: a caster that loses level 3 and gets level 1 in one frame ends with level 1. Runs
// after activations, so that new ones are removed with their ability.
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
