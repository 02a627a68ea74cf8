/*
 * Loads prefabs on demand and gives each entity that names one a copy as its visual. Conversion
 * turns a registration into a buffer of names and scene ids, which LoadPrefabEntitySystem collects
 * in `known`. An entity with EntityPrefabReferenceId then waits, usually for some frames, until
 * the prefab's root is found and it gets a PrefabLoadResult; from this SpawnVisualEntitySystem
 * makes the copy.
 */
#include "Foundation/EntityCore/EntityTemplates.h"

#include "Engine/Base/Log.h"
#include "Engine/Entities/System.h"
#include "Foundation/EntityCore/Hierarchy.h"

namespace Foundation {

namespace {

struct LoadPrefabEntitySystem final : System {
    static constexpr auto Order = In<InitializationGroup>;

    void OnUpdate() override {
        ForEach([&](Entity who, const Buffer<EntityPrefabReferenceElement>& brought) {
            // If a name is registered twice, the first entry stays. The entity that brought the
            // names is no longer needed afterwards.
            for (const auto& element : brought) known.try_emplace(element.PrefabName, Prefab{element.Prefab});
            world.Destroy(who);
        });
        if (known.empty()) return;
        CommandBuffer& commands = Commands<EndInitialization>();
        // Entities without a result come up again each frame, which is what moves Load forward
        // step by step.
        ForEach<Without<PrefabLoadResult>, IncludeTemplates>([&](Entity who, const EntityPrefabReferenceId& wanted) {
            auto found = known.find(wanted.Value);
            if (found == known.end()) {
                // `missed` remembers the name, so the error is logged once and not in every frame.
                if (missed.insert(wanted.Value).second) Log::Error("Prefab {0} not found", wanted.Value);
                return;
            }
            Prefab& prefab = found->second;
            if (!prefab.Root) Load(prefab, wanted.Value);
            if (prefab.Root) commands.Add(who, PrefabLoadResult{prefab.Root});
        });
    }

private:
    struct Prefab {
        SceneId File;
        Entity Scene, Root;
        bool Failed = false;
    };

    // Takes one step per call: the first starts loading the scene, later ones wait for its
    // section, and the last picks the root. `Failed` ends the attempts, so an error is logged once
    // and the entities that want this prefab stay without a result.
    void Load(Prefab& prefab, Name name) {
        if (prefab.Failed) return;
        if (!prefab.Scene) {
            try {
                prefab.Scene = LoadEntityScene(world, prefab.File);
            } catch (const std::exception& error) { Log::Error("Prefab {0} cannot be read: {1}", name, error.what()); }
            prefab.Failed = !prefab.Scene;
            return; // the entities of the scene are created at the start of the next frame
        }
        Entity section = world.Get<SectionElement>(prefab.Scene)[0].Section;
        if (!world.Has<SectionLoaded>(section)) return;
        // The root is the first entity without a parent. All entities of the section are copied with it.
        std::vector<Entity> all;
        // Disabled entities belong to the prefab too and have to be copied with it.
        world.ForEach<IncludeDisabled>([&](Entity who, const SceneSection& mark) {
            if (mark.Section != section) return;
            all.push_back(who);
            if (!prefab.Root && !world.Has<Parent>(who)) prefab.Root = who;
        });
        prefab.Failed = !prefab.Root;
        if (prefab.Failed) return Log::Error("Prefab {0} is empty", name);
        Buffer<LinkedEntity> group{{prefab.Root}};
        for (Entity who : all) {
            if (who != prefab.Root) group.push_back({who});
            world.Remove<SceneSection>(who); // otherwise unloading the scene would destroy the copies
            world.Add(who, TemplateTag{});
        }
        world.Add(prefab.Root, std::move(group));
    }

    std::unordered_map<Name, Prefab> known;
    std::unordered_set<Name> missed;
};

struct SpawnVisualEntitySystem final : System {
    static constexpr auto Order = In<PresentationGroup>;

    void OnUpdate() override {
        CommandBuffer& commands = Commands<BeginInitialization>();
        // VisualEntityLink takes the entity out of this query once the commands have run, so it
        // gets a single visual.
        ForEach<With<EntityPrefabReferenceId>, Without<VisualEntityLink>>(
            [&](Entity who, const PrefabLoadResult& prefab) {
                Entity visual = commands.Instantiate(prefab.PrefabRoot);
                commands.Add(who, VisualEntityLink{visual});
                commands.Add(visual, Parent{who});
                // The group has to exist before the visual is appended to it. Through the group,
                // disabling the owner includes the visual.
                EnsureGroup(commands, who);
                commands.Append(who, LinkedEntity{visual});
            });
    }
};

} // namespace

void RegisterEntityTemplates(SystemList& systems) {
    AddConverter<ViewAssetPath>(
        [](const ViewAssetPath& view, Conversion& to) { to.Add(AddressablePathComponent{view.AddressablePath}); });
    AddConverter<EntityPrefabRegistration>([](const EntityPrefabRegistration& brings, Conversion& to) {
        Buffer<EntityPrefabReferenceElement> list;
        for (const std::string& name : brings.Names) list.push_back({name, SceneId::Of(name)});
        to.Add(std::move(list));
    });
    systems.Add<LoadPrefabEntitySystem, SpawnVisualEntitySystem>();
}

} // namespace Foundation
