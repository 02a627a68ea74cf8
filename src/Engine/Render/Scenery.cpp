#include "Engine/Render/Scenery.h"

#include "Engine/Navigation/Ground.h"
#include "Engine/Render/Land.h"
#include "Engine/Render/LandAhead.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/SceneReader.h"

namespace Engine {

namespace {

// Component of the entity that owns the copied objects.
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
    if (static bool done = false; std::exchange(done, true)) return;
    AddConverter<Scenery>([](const Scenery&, Conversion& to) { to.Add(std::make_shared<SceneryObjects>(to.Source)); });
    static std::shared_ptr<LandPlan> readBeside; // the finished plan, for the loader called by the next line
    Assets::SetLoader<LandPlan>([](const std::string& address) {
        return readBeside ? std::exchange(readBeside, nullptr) : std::make_shared<LandPlan>(LandPlan::Read(address));
    });
    AddPreparation<Land>([](const Land& land) {
        const std::string address = land.Address();
        auto coming = std::make_shared<std::future<std::shared_ptr<LandPlan>>>(ReadLandBeside(address));
        return [=] {
            readBeside = coming->get();
            Assets::Load<LandPlan>(address);
            readBeside = nullptr; // in case the plan was cached already
        };
    });
    // Loads all plans together with the scene, so that its sections load quickly.
    AddSectionConverter<Land>([](const Land& land, const World& world, Entity) {
        if (LoadsSections(world)) Assets::Load<LandPlan>(land.Address())->Floor();
    });
    // The visible terrain is also the walkable floor.
    AddConverter<Land>([](const Land& land, Conversion& to) {
        Floor floor;
        for (Vector2 corner : Assets::Load<LandPlan>(land.Address())->Floor())
            floor.Outline.push_back({corner.x, 0, corner.y});
        to.Add(GroundPiece{{std::move(floor)}, {}});
    });
}

} // namespace Engine
