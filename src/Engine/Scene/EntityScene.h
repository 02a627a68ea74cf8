#pragma once
// Entity scenes: regions and dungeon rooms whose objects are converted to ECS entities. The files look like those of
// other scenes, but their objects are never active. Converters turn their components into components of the entity:
//
//     struct TownAuthoring : Component { int Region = 0; REFLECT(TownAuthoring, Region) };
//     AddConverter<TownAuthoring>([](const TownAuthoring& town, Conversion& to) {
//         to.Add(TownComponent{to.Source.Name, town.Region, to.Source.Position()});
//     });
//
//     Willow position=10,0,4  TownAuthoring region=1             # Region1Holder.scene, section 0
//     Mill  section=3                                            # it and its children are streamed with section 3
//         wolves  SpawnerAuthoring zoneId=3
//
// A scene has an entity with a list of its sections, and each section has an entity, to which other code may add
// components. Section 0 is always in the list. A section is loaded while its entity has RequestSection; its entities
// have a SceneSection and are destroyed when it is unloaded.

#include "Engine/Entities/Transform.h"
#include "Engine/Scene/Object.h"

namespace Engine {

// 128 bits, written as 32 hexadecimal digits. The id follows from the scene's name, unless `addresses.txt` has an
// entry.
struct SceneId {
    uint64_t High = 0, Low = 0;

    static SceneId Of(std::string_view sceneName);
    static std::optional<SceneId> Parse(std::string_view digits);
    std::string ToString() const;
    explicit operator bool() const { return High || Low; }
    bool operator==(const SceneId&) const = default;
};

// On the entity of a scene.
struct SceneInfo {
    SceneId Id;
    EntityName Name;
};
struct SectionElement {
    using Kind = BufferElement;
    Entity Section;
};
// On the entity of a section.
struct SectionInfo {
    SceneId Scene;
    int Number = 0;
    Entity SceneEntity;
};
struct RequestSection {}; // added to load a section, removed to unload it
struct SectionLoaded {};
// On every entity of a section.
struct SceneSection {
    SceneId Scene;
    int Number = 0;
    Entity Section;
};

// Returns the scene's entity; if it is loaded already, the existing one. None if there is no such scene, which is
// logged.
Entity LoadEntityScene(World& world, SceneId id, bool withAllSections = true);
Entity FindEntityScene(World& world, SceneId id);
// Destroys the scene with all sections and their entities.
void UnloadEntityScene(World& world, SceneId id);

// Loads and unloads sections at the beginning of each frame.
void RegisterEntityScenes(SystemList& systems);

class EntitySceneObjects;

// Passed to converters: one object, and the entity that it becomes.
class Conversion {
public:
    World& Into;
    const Object& Source;
    const Entity Self;
    const SceneSection Section;

    template<class... Values> void Add(Values&&... values) { (Into.Add(Self, std::forward<Values>(values)), ...); }
    // Creates a further entity in the same section.
    template<class... Values> Entity CreateExtra(Values&&... values) {
        return Into.Create(SceneSection(Section), std::forward<Values>(values)...);
    }
    // The entity of another object in the scene; none if its section isn't loaded.
    Entity EntityOf(const Object* object) const;

private:
    friend class EntitySceneObjects;
    Conversion(World& into, const Object& source, Entity self, const SceneSection& section, EntitySceneObjects& objects)
        : Into(into), Source(source), Self(self), Section(section), objects(objects) {}
    EntitySceneObjects& objects;
};

namespace Detail {
void AddConverter(const ComponentClass& type, std::function<void(const Component&, Conversion&)> convert);
void AddSectionConverter(const ComponentClass& type, std::function<void(const Component&, World&, Entity)> convert);
} // namespace Detail

// Also registers the component for scene files. A class can have several converters.
template<class T, class F> void AddConverter(F convert) {
    Detail::AddConverter(DefineComponent<T>(), [convert](const Component& component, Conversion& to) {
        convert(static_cast<const T&>(component), to);
    });
}
// For data that are needed before a section is loaded: f(const T&, World&, Entity section) runs when the scene is
// loaded.
template<class T, class F> void AddSectionConverter(F convert) {
    Detail::AddSectionConverter(DefineComponent<T>(),
                                [convert](const Component& component, World& world, Entity section) {
                                    convert(static_cast<const T&>(component), world, section);
                                });
}

// `section=3` of an object in a scene file.
struct SectionNumber : Component {
    int Value = 0;
    REFLECT(SectionNumber, Value)
};

} // namespace Engine
