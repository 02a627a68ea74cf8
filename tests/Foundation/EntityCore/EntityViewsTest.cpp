// Entities and the objects that show them: who makes whom, who follows whom, and what becomes of both.

#include "Foundation/EntityCore/EntityViews.h"
#include "Engine/Async/Loop.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"
#include "Foundation/EntityCore/EntityCore.h"
#include "Foundation/EntityCore/EntityTemplates.h"
#include "Kit/Utilities/ObjectPoolManager.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

using namespace Foundation;

namespace {

struct Listening : Component, IEntityViewMono {
    void BindEntity(World&, Entity entity) override { Bound = entity; }
    Entity Bound;
};
struct Camp : EntityBehaviour {
    void BindEntity(World&, Entity) override { ++Entities; }
    int Entities = 0;
};

class EntityViewsTest : public testing::Test {
protected:
    EntityViewsTest() : world("Test", Systems()) { SetDefaultWorld(&world); }
    ~EntityViewsTest() override { SetDefaultWorld(nullptr); }

    static SystemList Systems() {
        SystemList systems;
        RegisterEntityCore(systems);
        return systems;
    }
    void Frame() {
        loop.Update(0.1f);
        Engine::Scene::Update(0.1f, 0.1f);
        world.Update(0.1f);
        Engine::Scene::LateUpdate();
        loop.EndFrame();
        Engine::Scene::EndFrame();
    }
    Object* ViewOf(Entity entity) {
        auto* link = world.Find<GameObjectHybridLink>(entity);
        return link ? link->Value.Get() : nullptr;
    }

    Loop loop;
    World world;
};

TEST_F(EntityViewsTest, AnEntityGetsAnObjectThatFollowsItAndServesTheNextOne) {
    Entity goblin = world.Create(LocalTransform{{1, 0, 2}}, WorldTransform{}, AddressablePathComponent{"Goblin"});
    Frame();
    Object* view = ViewOf(goblin);
    ASSERT_TRUE(view);
    EXPECT_EQ(view->Position(), Vector3(1, 0, 2));
    EXPECT_EQ(view->Get<InitGameObjectHybridLink>()->LinkedEntity, goblin);
    world.Edit<LocalTransform>(goblin).Position.x = 5;
    Frame();
    EXPECT_EQ(view->Position().x, 5);

    world.Add(goblin, IgnoreSysnTransformComponent{});
    world.Edit<LocalTransform>(goblin).Position.x = 7;
    Frame();
    EXPECT_EQ(view->Position().x, 5);

    world.Destroy(goblin);
    Frame();
    EXPECT_FALSE(view->IsActive());
    EXPECT_EQ(world.CountOf<Present<GameObjectHybridLink>>(), 0u);
    Entity next = world.Create(LocalTransform{{3, 0, 0}}, WorldTransform{}, AddressablePathComponent{"Goblin"});
    Frame();
    EXPECT_EQ(ViewOf(next), view);
    EXPECT_TRUE(view->IsActive());

    // A view that has gone holds nobody back.
    view->DestroyNow();
    world.Destroy(next);
    Frame();
    EXPECT_EQ(world.CountOf<Present<GameObjectHybridLink>>(), 0u);
}

TEST_F(EntityViewsTest, ADyingFigureIsSeenToItsEnd) {
    Entity goblin = world.Create(LocalTransform{}, WorldTransform{}, AddressablePathComponent{"DyingGoblin"});
    Frame();
    Object* view = ViewOf(goblin);
    auto& animator = view->Require<Animator>();
    view->Add<DestroyWithAnimationListener>();
    auto states = AnimatorStates::Parse("state Idle loop\nstate Dead\nscale . 0:1 0.35:0\non Dead Dead", "Test");
    animator.SetData(std::make_shared<AnimatorStates>(states));
    world.Destroy(goblin);
    for (int i = 0; i < 3; ++i) {
        Frame();
        EXPECT_TRUE(view->IsActive()) << i;
    }
    for (int i = 0; i < 3; ++i) Frame();
    EXPECT_FALSE(view->IsActive());
}

TEST_F(EntityViewsTest, AnObjectMakesItsEntityAndGoesWithIt) {
    RegisterComponents<Camp>();
    Object& original = Object::Create("Camp");
    original.Add<Camp>();
    original.SetActive(false);
    Object& object = Kit::Spawn(original, nullptr, Vector3{4, 0, 0});
    object.SetActive(true);
    auto& camp = *object.Get<Camp>();
    Entity first = camp.LinkedEntity;
    ASSERT_TRUE(world.Exists(first));
    EXPECT_EQ(world.Get<EntityName>(first).Value.View(), object.Name + "Entity");
    EXPECT_EQ(world.Get<LocalTransform>(first).Position.x, 4);
    object.SetActive(false);
    EXPECT_FALSE(world.IsEnabled(first));
    object.SetActive(true);
    EXPECT_TRUE(world.IsEnabled(first));
    EXPECT_EQ(camp.Entities, 1);

    // The game destroys the entity: the object goes back once, and its next use has an entity of its own.
    world.Destroy(first);
    Frame();
    EXPECT_FALSE(object.IsActive());
    Object& again = Kit::Spawn(original, nullptr, Vector3{});
    again.SetActive(true);
    ASSERT_EQ(&again, &object);
    Frame();
    EXPECT_TRUE(world.Exists(camp.LinkedEntity));
    EXPECT_NE(camp.LinkedEntity, first);
    EXPECT_EQ(camp.Entities, 2);

    // Picked up and used again within one frame: the end of the old entity does not touch the new one.
    camp.CleanupEntityBehaviour();
    Kit::Spawn(original, nullptr, Vector3{});
    Frame();
    EXPECT_TRUE(object.IsActive());
    EXPECT_TRUE(world.Exists(camp.LinkedEntity));
    object.SetActive(false);

    // The next battle has entities of the same numbers.
    for (bool isSecond : {false, true}) {
        World battle("Battle", Systems());
        SetDefaultWorld(&battle);
        Entity stranger = isSecond ? battle.Create(LocalTransform{}) : NoEntity;
        object.SetActive(true);
        EXPECT_NE(camp.LinkedEntity, stranger);
        EXPECT_TRUE(battle.Exists(camp.LinkedEntity));
        object.SetActive(false);
    }
    SetDefaultWorld(&world);
}

TEST_F(EntityViewsTest, TemplatesAreLoadedOnceAndEachAskerGetsACopy) {
    std::string before = Assets::Folder(), folder = testing::TempDir() + "EntityTemplates";
    std::filesystem::create_directories(folder);
    std::ofstream(folder + "/FireRing.scene") << "Ring position=0,1,0 ViewAssetPath addressablePath=Ring\n"
                                                 "    Spark ViewAssetPath addressablePath=Spark\n";
    Assets::SetFolder(folder);
    world.Create(Buffer<EntityPrefabReferenceElement>{{"FireRing", SceneId::Of("FireRing")}});
    Entity one = world.Create(LocalTransform{{5, 0, 0}}, WorldTransform{}, EntityPrefabReferenceId{"FireRing"});
    Entity two = world.Create(LocalTransform{}, WorldTransform{}, EntityPrefabReferenceId{"FireRing"});
    for (int i = 0; i < 4; ++i) Frame();
    ASSERT_TRUE(world.Has<VisualEntityLink>(one) && world.Has<VisualEntityLink>(two));
    Entity ring = world.Get<VisualEntityLink>(one).Value;
    EXPECT_NE(ring, world.Get<VisualEntityLink>(two).Value);
    EXPECT_EQ(world.Get<WorldTransform>(ring).Position(), Vector3(5, 1, 0));
    EXPECT_EQ(world.CountOf<With<AddressablePathComponent>>(), 4u) << "two rings with a spark each";
    world.Destroy(one);
    EXPECT_EQ(world.CountOf<With<AddressablePathComponent>>(), 2u);
    Assets::SetFolder(before);
}

} // namespace
