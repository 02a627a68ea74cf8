#pragma once
// The regions of the world and the rooms of its dungeons: scenes whose objects become entities. They are files like all
// scenes, but no object of them ever wakes. What an object has to say stands in its components, and converters turn it
// into components of its entity:
//
//     struct TownAuthoring : Component { int Region = 0; REFLECT(TownAuthoring, Region) };
//     AddConverter<TownAuthoring>([](const TownAuthoring& town, Conversion& to) {
//         to.Add(TownComponent{to.Source.Name, town.Region, to.Source.Position()});
//     });
//
//     Willow position=10,0,4  TownAuthoring region=1             # Region1Holder.scene, section 0
//     Mill  section=3                                            # it and its children are streamed with section 3
//         cover  ZoneCoverAuthoring zoneId=Zone_3
//
// A scene has an entity of its own with a list of its sections, and each section has one, which others may mark.
// Section 0 is always in the list. A section is there while its entity carries RequestSection; its entities know it and
// go with it.

#include "Engine/Entities/Transform.h"
#include "Engine/Scene/Object.h"

namespace Engine {

// 128 bits, written as 32 hexadecimal digits. Without an entry in `addresses.txt` a scene's id follows from its name.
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
struct RequestSection {}; // put there and taken by whoever wants the section, or no longer wants it
struct SectionLoaded {};
// On every entity that came with a section.
struct SceneSection {
    SceneId Scene;
    int Number = 0;
    Entity Section;
};

// The scene's entity; the one that is there if it was loaded before. None when there is no such scene, which is logged.
Entity LoadEntityScene(World& world, SceneId id, bool withAllSections = true);
Entity FindEntityScene(World& world, SceneId id);
// With all its sections and their entities.
void UnloadEntityScene(World& world, SceneId id);

// Streams sections in and out at the beginning of each frame.
void RegisterEntityScenes(SystemList& systems);

class EntitySceneObjects;

// One object on its way to being an entity.
class Conversion {
public:
    World& Into;
    const Object& Source;
    const Entity Self;
    const SceneSection Section;

    template<class... Values> void Add(Values&&... values) { (Into.Add(Self, std::forward<Values>(values)), ...); }
    // One more entity of the same section.
    template<class... Values> Entity CreateExtra(Values&&... values) {
        return Into.Create(SceneSection(Section), std::forward<Values>(values)...);
    }
    // What another object of the scene has become; none when its section is not there.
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

// Text files may name the class from now on. A class can have several converters.
template<class T, class F> void AddConverter(F convert) {
    Detail::AddConverter(DefineComponent<T>(), [convert](const Component& component, Conversion& to) {
        convert(static_cast<const T&>(component), to);
    });
}
// For what must be known of a section before it is loaded: f(const T&, World&, Entity section) runs with the scene.
template<class T, class F> void AddSectionConverter(F convert) {
    Detail::AddSectionConverter(DefineComponent<T>(),
                                [convert](const Component& component, World& world, Entity section) {
                                    convert(static_cast<const T&>(component), world, section);
                                });
}

// The value `section=3` of an object.
struct SectionNumber : Component {
    int Value = 0;
    REFLECT(SectionNumber, Value)
};

} // namespace Engine
