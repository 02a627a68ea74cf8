// Links between entities and scene objects: creation, transform sync, and recycling.

#include "Foundation/EntityCore/EntityViews.h"
#include "Engine/Async/Loop.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/Navigation/Agents.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"
#include "Foundation/EntityCore/EntityCore.h"
#include "Foundation/EntityCore/EntityTemplates.h"
#include "Foundation/EntityCore/GameState.h"
#include "Kit/Utilities/ObjectPoolManager.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

using namespace Foundation;

namespace {

// Checks the links between entities and scene objects in both directions. An entity with an
// AddressablePathComponent gets an object from a pool, which follows it and is given back when the
// entity or the path goes. An object with an EntityBehaviour makes its entity when it is
// activated, in the default world that the fixture sets. Links made from the entity's side change
// during Frame, so the tests run it between an action and its check.
struct Listening : Component, IEntityViewMono {
    void BindEntity(World& world, Entity entity) override { LinkView(world, entity, *this); }
};
// Runs at the end of the presentation group and notes the state that is current then.
// AFrameEndsInAnAgreedOrder compares it with the state after the frame.
struct LastSystem : System {
    static constexpr auto Order = In<PresentationGroup>.Last();
    void OnUpdate() override {
        ForEach([&](const CurrentGameState& state) { State = state.Value; });
    }
    Name State;
};
// BindEntity is called once for each new entity, so the count tells a new entity from one that was
// only enabled again.
struct Camp : EntityBehaviour {
    void BindEntity(World&, Entity) override { ++Entities; }
    int Entities = 0;
};

class EntityViewsTest : public testing::Test {
protected:
    EntityViewsTest() : world("Test", Systems()) { SetDefaultWorld(&world); }
    // Cleared while the world still exists, because members are destroyed after this body.
    ~EntityViewsTest() override { SetDefaultWorld(nullptr); }

    // Static, because the constructor needs the list to initialise world, before the fixture is
    // complete.
    static SystemList Systems() {
        SystemList systems;
        RegisterEntityCore(systems);
        systems.Add<LastSystem>();
        return systems;
    }
    // The world runs between the two updates of the scene: systems find what objects did in
    // Update, and LateUpdate finds what the systems did.
    void Frame() {
        loop.Update(0.1f);
        Engine::Scene::Update(0.1f, 0.1f);
        world.Update(0.1f);
        Engine::Scene::LateUpdate();
        loop.EndFrame();
        Engine::Scene::EndFrame();
    }
    // Null if the entity has no link, and also if the link is empty.
    Object* ViewOf(Entity entity) {
        auto* link = world.Find<GameObjectHybridLink>(entity);
        return link ? link->Value.Get() : nullptr;
    }

    // Declared before world, and so destroyed after it.
    Loop loop;
    World world;
};

TEST_F(EntityViewsTest, AnEntityGetsAnObjectThatFollowsItAndServesTheNextOne) {
    Entity goblin = world.Create(LocalTransform{{1, 0, 2}}, WorldTransform{}, AddressablePathComponent{"Goblin"});
    Frame();
    Object* view = ViewOf(goblin);
    ASSERT_TRUE(view);
    EXPECT_EQ(view->Position(), Vector3(1, 0, 2));
    // Both sides know each other: the entity through GameObjectHybridLink, the object through this
    // component.
    EXPECT_EQ(view->Get<InitGameObjectHybridLink>()->LinkedEntity, goblin);
    world.Edit<LocalTransform>(goblin).Position.x = 5;
    Frame();
    EXPECT_EQ(view->Position().x, 5);

    // From here on the object keeps its place at 5, although the entity goes to 7.
    world.Add(goblin, IgnoreSysnTransformComponent{});
    world.Edit<LocalTransform>(goblin).Position.x = 7;
    Frame();
    EXPECT_EQ(view->Position().x, 5);

    world.Destroy(goblin);
    Frame();
    // The object is switched off but not destroyed, and the next entity with the same path gets
    // this very one.
    EXPECT_FALSE(view->IsActive());
    EXPECT_EQ(world.CountOf<Present<GameObjectHybridLink>>(), 0u);
    Entity next = world.Create(LocalTransform{{3, 0, 0}}, WorldTransform{}, AddressablePathComponent{"Goblin"});
    Frame();
    EXPECT_EQ(ViewOf(next), view);
    EXPECT_TRUE(view->IsActive());

    // A view that was destroyed before its entity leaves no link behind.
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
    // The animation of Dead ends at 0.35 seconds, and in this test nothing but the end of the
    // entity can start it. After three frames of 0.1 seconds the figure must still be there; after
    // six it must be gone.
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
    // Activation makes the entity, at the position that the object has by then.
    object.SetActive(true);
    auto& camp = *object.Get<Camp>();
    Entity first = camp.LinkedEntity;
    ASSERT_TRUE(world.Exists(first));
    EXPECT_EQ(world.Get<EntityName>(first).Value.View(), object.Name + "Entity");
    EXPECT_EQ(world.Get<LocalTransform>(first).Position.x, 4);
    // Switching the object off merely disables the entity, and switching it on enables the same
    // one, so BindEntity isn't called again.
    object.SetActive(false);
    EXPECT_FALSE(world.IsEnabled(first));
    object.SetActive(true);
    EXPECT_TRUE(world.IsEnabled(first));
    EXPECT_EQ(camp.Entities, 1);

    // The entity is destroyed by the game: its object is recycled once, and gets a new entity at its next use.
    world.Destroy(first);
    Frame();
    EXPECT_FALSE(object.IsActive());
    Object& again = Kit::Spawn(original, nullptr, Vector3{});
    again.SetActive(true);
    // The pool hands out the object that came back. The steps below use both names for it and
    // would mean nothing otherwise.
    ASSERT_EQ(&again, &object);
    Frame();
    EXPECT_TRUE(world.Exists(camp.LinkedEntity));
    EXPECT_NE(camp.LinkedEntity, first);
    EXPECT_EQ(camp.Entities, 2);

    // Recycled and reused within one frame: the end of the old entity doesn't affect the new one.
    camp.CleanupEntityBehaviour();
    Kit::Spawn(original, nullptr, Vector3{});
    Frame();
    EXPECT_TRUE(object.IsActive());
    EXPECT_TRUE(world.Exists(camp.LinkedEntity));
    object.SetActive(false);

    // Entities of the next world have the same indices.
    for (bool isSecond : {false, true}) {
        World battle("Battle", Systems());
        SetDefaultWorld(&battle);
        Entity stranger = isSecond ? battle.Create(LocalTransform{}) : NoEntity;
        object.SetActive(true);
        EXPECT_NE(camp.LinkedEntity, stranger);
        EXPECT_TRUE(battle.Exists(camp.LinkedEntity));
        // Lets go of the entity while battle still exists; it ends with this pass.
        object.SetActive(false);
    }
    // Until here the default world is the last battle, which is gone.
    SetDefaultWorld(&world);
}

TEST_F(EntityViewsTest, AnEntityFollowsItsObject) {
    Object& eye = Object::Create("Eye");
    // Switched off first, because TakesEntityAlong has to be set before activation makes the
    // entity.
    eye.SetActive(false);
    auto& behaviour = eye.Add<Camp>();
    behaviour.TakesEntityAlong = true;
    eye.SetActive(true);
    Entity entity = behaviour.LinkedEntity;
    eye.SetPosition({3, 0, 9});
    eye.SetRotation(Quaternion::Euler({0, 90, 0}));
    Frame();
    EXPECT_EQ(world.Get<WorldTransform>(entity).Position(), Vector3(3, 0, 9));
    // A quarter turn around y leads from forward, (0, 0, 1), to (1, 0, 0).
    EXPECT_LT(Distance(world.Get<LocalTransform>(entity).Rotation * Vector3::Forward(), {1, 0, 0}), 1e-5f);

    // With SyncEntityTransform as well, both sides can be moved.
    eye.SetActive(false);
    eye.DestroyNow();
    Object& drop = Object::Create("Drop");
    drop.SetActive(false);
    auto& both = drop.Add<Camp>();
    both.TakesEntityAlong = both.SyncEntityTransform = true;
    drop.SetActive(true);
    // First the object is moved and the entity follows.
    drop.SetPosition({1, 0, 0});
    Frame();
    EXPECT_EQ(world.Get<LocalTransform>(both.LinkedEntity).Position.x, 1);
    world.Add(both.LinkedEntity, AgentBody{});
    world.Add(both.LinkedEntity, AgentLocomotion{});
    // Now the agent moves the entity and the object follows, with 50 * 0.1 = 5 seconds for 8
    // units. If the object still had the last word, it would hold the entity at 1.
    world.Edit<AgentBody>(both.LinkedEntity).SetDestination({9, 0, 0});
    for (int i = 0; i < 50; ++i) Frame();
    EXPECT_NEAR(drop.Position().x, 9, 0.2f);
    drop.DestroyNow();
}

TEST_F(EntityViewsTest, SystemsFindViewsByTheirClass) {
    EXPECT_FALSE(SingleView<Listening>(world));
    Entity hero = world.Create(LocalTransform{}, WorldTransform{}, AddressablePathComponent{"Hero"});
    Frame();
    Object* object = ViewOf(hero);
    auto& view = object->Add<Listening>();
    // Bound by hand, since the component is added after the object got its entity.
    view.BindEntity(world, hero);
    EXPECT_EQ(SingleView<Listening>(world), &view);
    EXPECT_EQ(FindView<Listening>(world, hero), &view);

    // The entity loses its view, and the pool gives the object to another one.
    world.Remove<AddressablePathComponent>(hero);
    Frame();
    // The entity lives on, and nothing has taken Listening off the object. The lookup has to fail
    // because the link between them is gone.
    EXPECT_FALSE(FindView<Listening>(world, hero));
    EXPECT_FALSE(world.Has<AnimatorHybridLink>(hero));
}

TEST_F(EntityViewsTest, AFrameEndsInAnAgreedOrder) {
    CreateGameState(world, "InBattle");
    Entity hero = world.Create(LocalTransform{}, WorldTransform{}, AddressablePathComponent{"Hero"});
    Frame();
    std::string heard;
    EventViewExtension::TryGetListenerCollector(world, hero).Subscribe<int>([&] {
        heard = world.GetSingle<CurrentGameState>().Value.View();
        EXPECT_TRUE(ViewOf(hero)) << "who is told of an event still has his object";
    });
    // An event, a lost path and a new state all wait for the same frame. The listener must still
    // find the old state and the object, and so must LastSystem find the old state. Only after
    // that is the object given back and the state switched.
    EventViewExtension::TryEnqueueViewEvent(world, hero, 1);
    world.Remove<AddressablePathComponent>(hero);
    RequestGameState(world, "GameOver");
    Frame();
    EXPECT_EQ(heard, "InBattle");
    EXPECT_EQ(world.FindSystem<LastSystem>()->State, "InBattle");
    EXPECT_FALSE(ViewOf(hero));
    EXPECT_EQ(world.GetSingle<CurrentGameState>().Value, "GameOver");
}

TEST_F(EntityViewsTest, TemplatesAreLoadedOnceAndEachAskerGetsACopy) {
    // The asset folder is a global setting, so the old one is put back at the end.
    std::string before = Assets::Folder(), folder = testing::TempDir() + "EntityTemplates";
    std::filesystem::create_directories(folder);
    // A ring one unit above its origin, with a spark as its child.
    std::ofstream(folder + "/FireRing.scene") << "Ring position=0,1,0 ViewAssetPath addressablePath=Ring\n"
                                                 "    Spark ViewAssetPath addressablePath=Spark\n";
    Assets::SetFolder(folder);
    // Connects the name that entities ask for with the scene that holds the template.
    world.Create(Buffer<EntityPrefabReferenceElement>{{"FireRing", SceneId::Of("FireRing")}});
    Entity one = world.Create(LocalTransform{{5, 0, 0}}, WorldTransform{}, EntityPrefabReferenceId{"FireRing"});
    Entity two = world.Create(LocalTransform{}, WorldTransform{}, EntityPrefabReferenceId{"FireRing"});
    // Leaves some frames for loading the scene and for making the copies.
    for (int i = 0; i < 4; ++i) Frame();
    ASSERT_TRUE(world.Has<VisualEntityLink>(one) && world.Has<VisualEntityLink>(two));
    Entity ring = world.Get<VisualEntityLink>(one).Value;
    EXPECT_NE(ring, world.Get<VisualEntityLink>(two).Value);
    // The copy hangs on the entity that asked for it: (5, 0, 0) plus the ring's own (0, 1, 0).
    EXPECT_EQ(world.Get<WorldTransform>(ring).Position(), Vector3(5, 1, 0));
    // The loaded template itself is not among them.
    EXPECT_EQ(world.CountOf<With<AddressablePathComponent>>(), 4u) << "two rings with a spark each";
    world.Destroy(one);
    // Without another Frame: the copy goes together with the entity that asked for it, spark
    // included, and the other copy stays.
    EXPECT_EQ(world.CountOf<With<AddressablePathComponent>>(), 2u);
    Assets::SetFolder(before);
}

} // namespace
