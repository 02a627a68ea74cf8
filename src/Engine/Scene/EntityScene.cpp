/*
 * Turns the objects of scene files into entities, section by section. Converters are registered by
 * component class; an EntitySceneReader reads the file into a sleeping tree, sorts its objects
 * into sections and puts the shared result on the scene's entity. The tree stays as long as
 * something shares it, so a section can be converted again after it was unloaded.
 * SectionStreamingSystem compares RequestSection with SectionLoaded on the section entities and
 * loads or unloads where they differ. A converter must be registered before a section loads to
 * have an effect on it.
 */
#include "Engine/Scene/EntityScene.h"

#include "Engine/Base/Log.h"
#include "Engine/Entities/System.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/SceneReader.h"
#include "Engine/Scene/SleepingTree.h"
#include "Engine/Scene/TreeReader.h"

#include <charconv>

namespace Engine {

namespace {
template<class F> using ConvertersOf = std::unordered_map<const ComponentClass*, std::vector<F>>;
using Convert = std::function<void(const Component&, Conversion&)>;
using ConvertSection = std::function<void(const Component&, World&, Entity)>;
using Begin = std::function<std::function<void()>(const Component&)>;

ConvertersOf<Convert>& Converters() {
    static ConvertersOf<Convert> converters;
    return converters;
}
ConvertersOf<ConvertSection>& SectionConverters() {
    static ConvertersOf<ConvertSection> converters;
    return converters;
}

ConvertersOf<Begin>& Preparations() {
    static ConvertersOf<Begin> preparations;
    return preparations;
}

// Replaces a converter that was installed before, as every test does.
template<class F> void Put(std::vector<F>& converters, F convert) {
    // Each lambda has a type of its own, so registering from the same place again finds its
    // predecessor, while a different converter for the class is appended.
    auto known =
        std::ranges::find_if(converters, [&](const F& other) { return other.target_type() == convert.target_type(); });
    if (known != converters.end())
        *known = std::move(convert);
    else
        converters.push_back(std::move(convert));
}

// One component with a converter is enough, even a disabled one: Load then creates the entity but
// doesn't run that converter.
bool BecomesEntity(const Object& object) {
    return std::any_of(object.Components().begin(), object.Components().end(),
                       [](Component* component) { return Converters().contains(&component->Class()); });
}

std::string NameOfScene(SceneId id) {
    std::string digits = id.ToString(), name = Assets::AddressesOf(digits).front();
    // An address that differs from the digits is the scene's name. Otherwise the id may have been
    // computed from a file name, which is found by computing the ids of the scene files until one
    // matches.
    if (name != digits) return name;
    for (const std::string& file : Assets::FilesEnding(".scene")) {
        std::string_view stem = file;
        stem.remove_suffix(std::string_view(".scene").size());
        // In "scenes/Town" the last slash is at 6, so 7 characters go and "Town" is left. Without
        // a slash, npos + 1 wraps to 0 and nothing is removed.
        stem.remove_prefix(stem.rfind('/') + 1);
        if (SceneId::Of(stem) == id) return std::string(stem);
    }
    return "";
}
} // namespace

void Detail::AddConverter(const ComponentClass& type, Convert convert) {
    ComponentClass::Register(type);
    Put(Converters()[&type], std::move(convert));
}
void Detail::AddSectionConverter(const ComponentClass& type, ConvertSection convert) {
    ComponentClass::Register(type);
    Put(SectionConverters()[&type], std::move(convert));
}

void Detail::AddPreparation(const ComponentClass& type, Begin begin) {
    ComponentClass::Register(type);
    Put(Preparations()[&type], std::move(begin));
}

SceneId SceneId::Of(std::string_view sceneName) {
    SceneId id{0xcbf29ce484222325, 0x84222325cbf29ce4};
    for (char c : sceneName) {
        // The cast keeps bytes above 127 from being sign-extended where char is signed, so a name
        // has the same id on every platform. Changing a constant here would change the computed
        // ids, and ids written down earlier would no longer match.
        id.High = (id.High ^ static_cast<uint8_t>(c)) * 0x100000001b3;
        id.Low = (id.Low ^ static_cast<uint8_t>(c)) * 0x9E3779B97F4A7C15;
    }
    return id;
}

std::optional<SceneId> SceneId::Parse(std::string_view digits) {
    SceneId id;
    auto read = [](std::string_view text, uint64_t& value) {
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
        // from_chars stops quietly at the first character that isn't a hexadecimal digit, so the
        // end is compared to make sure that the whole half was read.
        return error == std::errc() && end == text.data() + text.size();
    };
    if (digits.size() != 32 || !read(digits.substr(0, 16), id.High) || !read(digits.substr(16), id.Low))
        return std::nullopt;
    return id;
}

std::string SceneId::ToString() const {
    char text[33];
    // Leading zeros are kept because Parse needs 16 digits for each half: High 1 and Low 255 give
    // 0000000000000001 followed by 00000000000000ff.
    std::snprintf(text, sizeof text, "%016llx%016llx", static_cast<unsigned long long>(High),
                  static_cast<unsigned long long>(Low));
    return text;
}

// The objects of a scene, by section, on the scene's entity. They are kept because sections are loaded repeatedly.
class EntitySceneObjects {
public:
    using Kind = SharedObject;

    EntitySceneObjects(SceneId id, std::string_view name, const std::string& file) : id(id), tree(name) {
        ReadSceneFile(tree.Root(), file);
        sections.resize(1);
        for (Object* object : tree.Root().Children()) Sort(*object, 0);
    }

    void MakeSections(World& world, Entity scene, bool request) {
        Buffer<SectionElement> list;
        for (size_t i = 0; i < sections.size(); ++i) {
            // Numbers without objects get an entity too, so that the position in the list is the
            // section number: objects in sections 0 and 3 alone give four entities.
            Entity section = world.Create(SectionInfo{id, static_cast<int>(i), scene});
            if (request) world.Add(section, RequestSection{});
            for (Object* object : sections[i]) {
                for (Component* component : object->Components()) {
                    // Runs for the components of all objects in the section, whether or not they
                    // are enabled or their object becomes an entity.
                    for (auto& convert : SectionConverters()[&component->Class()]) convert(*component, world, section);
                }
            }
            list.push_back({section});
        }
        world.Add(scene, std::move(list));
    }

    std::vector<std::function<std::function<void()>()>> Prepare() const {
        std::vector<std::function<std::function<void()>()>> all;
        for (const auto& section : sections) {
            for (const Object* object : section) {
                for (const Component* component : object->Components()) {
                    auto found = Preparations().find(&component->Class());
                    if (found == Preparations().end()) continue;
                    // Captures a pointer to the component, so the result may only be called while
                    // these objects live. The reader holds a share of them for that.
                    for (const Begin& begin : found->second) all.emplace_back([=] { return begin(*component); });
                }
            }
        }
        // Step takes from the back, so after the reversal it works through the sections from 0
        // upwards.
        std::reverse(all.begin(), all.end());
        return all;
    }

    void Load(World& world, Entity section, int number) {
        SceneSection mark{id, number, section};
        std::vector<Object*> converted;
        for (Object* object : sections[number]) {
            if (!BecomesEntity(*object)) continue;
            entities[object] = world.Create(SceneSection(mark));
            converted.push_back(object);
        }
        // Creates all entities first, since converters may ask for those of other objects.
        for (Object* object : converted) Place(world, *object);
        // A separate pass, so that converters find the transforms and parents of all entities in
        // the section.
        for (Object* object : converted) {
            Conversion to(world, *object, entities[object], mark, *this);
            for (Component* component : object->Components()) {
                auto found = Converters().find(&component->Class());
                if (found == Converters().end() || !component->IsEnabled()) continue;
                for (auto& convert : found->second) Run(convert, *component, to);
            }
        }
    }

    Entity EntityOf(const Object* object) const {
        auto found = entities.find(object);
        return found == entities.end() ? NoEntity : found->second;
    }

private:
    void Sort(Object& object, size_t section) {
        // An object's own number also applies to its descendants until one of them has another.
        // Values are clamped: -5 becomes 0 and 5000 becomes 4095.
        if (auto* own = object.Get<SectionNumber>()) section = static_cast<size_t>(std::clamp(own->Value, 0, 4095));
        if (section >= sections.size()) sections.resize(section + 1);
        sections[section].push_back(&object);
        for (Object* child : object.Children()) Sort(*child, section);
    }

    // The parent entity is that of the nearest ancestor in the same section.
    void Place(World& world, const Object& object) {
        Entity self = entities[&object];
        const Object* above = object.Parent();
        while (above && (!EntityOf(above) ||
                         world.Get<SceneSection>(EntityOf(above)).Section != world.Get<SceneSection>(self).Section))
            above = above->Parent();
        // Objects without an entity may lie in between, so the place is computed from world
        // matrices. Without rotation or scaling, if `above` is at x = 10, a skipped object 2
        // further and this one 1 further, the world x is 13 and the local x is 3.
        Matrix4 place = above ? Inverse(above->WorldMatrix()) * object.WorldMatrix() : object.WorldMatrix();
        Quaternion turn = above ? Inverse(above->Rotation()) * object.Rotation() : object.Rotation();
        // LocalTransform takes one factor, for which x is used. Scale 6 below scale 2 gives 3;
        // below scale 0 it stays 6.
        float scale = object.Scale().x / (above && above->Scale().x != 0 ? above->Scale().x : 1);
        world.Add(self, LocalTransform{place.T, turn, scale});
        world.Add(self, WorldTransform{object.WorldMatrix()});
        if (above) world.Add(self, Parent{EntityOf(above)});
        // The switches of all ancestors count, even of those without an entity or in another
        // section. An active flag would be no help, since the objects of entity scenes are never
        // active.
        bool on = true;
        for (const Object* at = &object; at; at = at->Parent()) on &= at->IsSetActive();
        if (!on) world.Add(self, DisabledTag{});
    }

    // After an exception the remaining converters still run. What the failed one had already added
    // to the entity stays there.
    static void Run(const Convert& convert, const Component& component, Conversion& to) {
        try {
            convert(component, to);
        } catch (const std::exception& error) {
            Log::Error("{0} of \"{1}\" cannot become a part of an entity: {2}", component.Class().Name,
                       to.Source.Path(), error.what());
        }
    }

    SceneId id;
    SleepingTree tree;
    std::vector<std::vector<Object*>> sections;
    std::unordered_map<const Object*, Entity> entities; // of loaded sections, and of unloaded ones
};

// The map still has entities of unloaded sections, so the one found is checked against the world.
Entity Conversion::EntityOf(const Object* object) const {
    Entity entity = objects.EntityOf(object);
    return Into.Exists(entity) ? entity : NoEntity;
}

namespace {

// Finds entities by their SceneSection, so those from CreateExtra go too. Disabled ones must be
// included, or objects that were switched off would be left behind. The section's own entity has
// no such mark and remains, ready for another request.
void UnloadSection(World& world, Entity section) {
    world.ForEach<IncludeDisabled, IncludeTemplates>([&](Entity entity, const SceneSection& mark) {
        if (mark.Section == section) world.Destroy(entity);
    });
    world.Remove<SectionLoaded>(section);
}

struct SectionStreamingSystem final : System {
    static constexpr auto Order = In<InitializationGroup>.First().After<BeginInitialization>();

    void OnUpdate() override {
        ForEach<With<SectionLoaded>, Without<RequestSection>>(
            [this](Entity section, const SectionInfo&) { UnloadSection(world, section); });
        ForEach<With<RequestSection>, Without<SectionLoaded>>([this](Entity section, const SectionInfo& info) {
            auto objects = world.Share<EntitySceneObjects>(info.SceneEntity);
            // RequestSection stays, so loading is tried again at the next update.
            if (!objects) return;
            objects->Load(world, section, info.Number);
            world.Add(section, SectionLoaded{});
        });
    }
};

} // namespace

void RegisterEntityScenes(SystemList& systems) { systems.Add<SectionStreamingSystem>(); }

bool LoadsSections(const World& world) { return world.FindSystem<SectionStreamingSystem>() != nullptr; }

Entity FindEntityScene(World& world, SceneId id) {
    Entity found;
    world.ForEach([&](Entity entity, const SceneInfo& info) {
        if (info.Id == id) found = entity;
    });
    return found;
}

Entity LoadEntityScene(World& world, SceneId id, bool withAllSections) {
    // For a scene that is already there, withAllSections has no effect: no requests are added.
    if (Entity there = FindEntityScene(world, id)) return there;
    return EntitySceneReader(id).Bring(world, withAllSections);
}

EntitySceneReader::EntitySceneReader(SceneId id) : id(id), name(NameOfScene(id)) {
    const std::string file = Assets::FindFile(name, {"scene"});
    if (file.empty()) {
        Log::Error("There is no scene with the id {0}", id.ToString());
        // `objects` stays null and `left` empty, so Step has nothing to do and Bring returns
        // NoEntity.
        return;
    }
    objects = std::make_shared<EntitySceneObjects>(id, name, file);
    left = objects->Prepare();
}

// Each call finishes at most one preparation and begins at most one, which spreads the work over
// frames. If FramesBeside were 3, one begun in call 5 would be due in call 8.
bool EntitySceneReader::Step() {
    ++frame;
    try { // ignored here: the converter meets the same error and reports it
        if (!begun.empty() && begun.front().Due <= frame) {
            // Taken out of the queue before it is called, so that one that throws isn't tried
            // again.
            const std::function<void()> finish = std::move(begun.front().Finish);
            begun.pop_front();
            finish();
        }
        if (!left.empty()) {
            const auto begin = std::move(left.back());
            left.pop_back();
            begun.push_back({frame + FramesBeside, begin()});
        }
    } catch (const std::exception&) {}
    return !left.empty() || !begun.empty();
}

Entity EntitySceneReader::Bring(World& world, bool withAllSections) {
    if (!objects) return NoEntity;
    // The entity gets its own share of the objects, so they outlive the reader.
    Entity scene = world.Create(SceneInfo{id, {name}}, std::shared_ptr(objects));
    objects->MakeSections(world, scene, withAllSections);
    return scene;
}

void UnloadEntityScene(World& world, SceneId id) {
    Entity scene = FindEntityScene(world, id);
    if (!scene) return;
    auto sections = world.Get<SectionElement>(scene);
    for (const SectionElement& element : sections) {
        // Must come before the section entity is destroyed, since it removes SectionLoaded from
        // it.
        UnloadSection(world, element.Section);
        world.Destroy(element.Section);
    }
    world.Destroy(scene);
}

} // namespace Engine
