#include "Engine/Render/Scenery.h"

#include "Engine/Scene/EntityScene.h"

namespace Engine {

namespace {

// On the entity; the objects go with it.
struct SceneryObjects {
    using Kind = SharedObject;
    Ref<Object> Place;

    explicit SceneryObjects(const Object& source) : Place(&Object::Create(source.Name)) {
        if (const Object* above = source.Parent()) {
            Place->SetPosition(above->Position());
            Place->SetRotation(above->Rotation());
        }
        source.Copy(Place);
    }
    ~SceneryObjects() {
        if (Place) Place->Destroy();
    }
    SceneryObjects(const SceneryObjects&) = delete;
};

} // namespace

void RegisterScenery() {
    AddConverter<Scenery>([](const Scenery&, Conversion& to) { to.Add(std::make_shared<SceneryObjects>(to.Source)); });
}

} // namespace Engine
