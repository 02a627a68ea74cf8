// Objects: life cycle, destruction, tree and transforms.

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Inject/Container.h"
#include "Engine/Inject/CurrentContainer.h"
#include "Engine/Scene/Scene.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Told() takes the text out, so each expectation sees only the steps since the last call.
std::string told; // log of the life cycle calls

struct IGreeter {
    virtual ~IGreeter() = default;
    virtual std::string Greet() = 0;
};

struct Teller : Component, IGreeter {
    std::string Id;
    Ref<Object> friendObject;
    std::vector<Ref<Teller>> others;
    std::function<void(const char*)> Act;

    // The step is written down before Act runs. Steps that Act sets off therefore come after it in
    // the log, and a step that throws is still listed.
    void Tell(const char* step) {
        told += Id + step + " ";
        if (Act) Act(step);
    }
    std::string Greet() override { return "I am " + Id; }
    void Awake() override { Tell("Awake"); }
    void OnEnable() override { Tell("Enable"); }
    void Start() override { Tell("Start"); }
    void Update() override { Tell("Update"); }
    void LateUpdate() override { Tell("Late"); }
    void OnDisable() override { Tell("Disable"); }
    void OnDestroy() override { Tell("Destroy"); }
    REFLECT(Teller, Id, friendObject, others)
};

struct Quiet : Component {};

struct Bank {
    int Gold = 5;
};
// Awake uses the bank without a check, so it relies on OnConstructed having been called with the
// service first.
struct Customer : Component {
    Bank* bank = nullptr;
    int found = 0, updates = 0;
    void OnConstructed(Bank& services) { bank = &services; }
    void Awake() override { found = bank->Gold; }
    void Update() override { ++updates; }
    REFLECT(Customer)
};

struct ObjectTest : testing::Test {
    Scene scene{"Test"};
    ObjectTest() {
        scene.MakeActive();
        // Tellers left over from an earlier test still report while its fixture is destroyed.
        told.clear();
    }
    ~ObjectTest() {
        scene.DestroyObjects();
        Scene::EndFrame();
    }
    static std::string Told() { return std::exchange(told, ""); }
    // The object is off while the component is added, so that Awake already finds the Id.
    // Switching it on again wakes it only if its ancestors are active. An object that was active
    // before also reports Disable and Enable for tellers below it.
    static Teller& AddTeller(Object& object, std::string id) {
        object.SetActive(false);
        auto& teller = object.Add<Teller>();
        teller.Id = std::move(id);
        object.SetActive(true);
        return teller;
    }
};

TEST_F(ObjectTest, StepsComeInOrder) {
    Object& hidden = Object::Create("Hidden");
    hidden.SetActive(false);
    Object& parent = Object::Create("Parent", &hidden);
    Object& child = Object::Create("Child", &parent);
    AddTeller(child, "c");
    AddTeller(parent, "p");
    EXPECT_EQ(Told(), "");
    hidden.SetActive(true);
    // The child got its teller first, yet the parent comes first: the order follows the tree.
    // Awake reaches the whole tree before the first Enable.
    EXPECT_EQ(Told(), "pAwake cAwake pEnable cEnable ");
    Scene::Update(0.1f);
    Scene::LateUpdate();
    EXPECT_EQ(Told(), "pStart cStart pUpdate cUpdate pLate cLate ");
    // An object from a pool gets no second Awake or Start.
    hidden.SetActive(false);
    Scene::Update(0.1f);
    hidden.SetActive(true);
    Scene::Update(0.1f);
    EXPECT_EQ(Told(), "pDisable cDisable pEnable cEnable pUpdate cUpdate ");

    Ref<Object> ref = child;
    Ref<Teller> teller = child.Get<Teller>();
    // Destroy takes effect in two steps. At once the refs test as false and updates stop, but the
    // memory stays until EndFrame, which calls Disable and Destroy. After that, using a ref
    // throws.
    parent.Destroy();
    EXPECT_FALSE(ref || teller);
    EXPECT_EQ(teller->Id, "c"); // Refs still work in OnDestroy
    Scene::LateUpdate();
    EXPECT_EQ(Told(), "");
    Scene::EndFrame();
    EXPECT_EQ(Told(), "pDisable cDisable pDestroy cDestroy ");
    EXPECT_THROW(teller->Greet(), Error);
    EXPECT_EQ(hidden.Children().size(), 0u);
}

TEST_F(ObjectTest, ServicesAreThereBeforeAwake) {
    Object& object = Object::Create("Customer");
    Log::Capture log;
    auto& customer = object.Add<Customer>();
    Scene::Update(0.1f);
    EXPECT_EQ(customer.updates, 0) << "without its services it stays asleep";
    EXPECT_EQ(log.Count(Log::Level::Error), 1u);

    Container services;
    services.Bind<Bank>();
    CurrentContainer current(services);
    // Switching the object on again repeats the attempt to supply the services, this time with a
    // container that knows Bank.
    object.SetActive(false);
    object.SetActive(true);
    Scene::Update(0.1f);
    EXPECT_EQ(customer.found, 5);
    EXPECT_EQ(customer.updates, 1);
}

// Life cycle methods may change the tree.
TEST_F(ObjectTest, StepsMayChangeTheTree) {
    Object& list = Object::Create("List");
    list.SetActive(false);
    for (const char* id : {"a", "b", "c"}) AddTeller(Object::Create(id, &list), id);
    // The step is taken as a string_view, because == between two C strings would compare
    // addresses.
    list.Find("a")->Get<Teller>()->Act = [&](std::string_view step) {
        if (step == "Awake") list.Find("b")->DestroyNow();
        if (step == "Enable") list.Find("c")->SetAsFirst();
        if (step == "Update") list.DestroyNow();
    };
    list.SetActive(true);
    // "b" is gone before its turn and reports nothing at all. "c" moves to the front during the
    // round and is still enabled exactly once.
    EXPECT_EQ(Told(), "aAwake cAwake aEnable cEnable ");
    Scene::Update(0.1f);
    // Start keeps the order of enabling, a before c, while destruction follows the tree, where c
    // is now first. The list goes during a's Update, so c gets none.
    EXPECT_EQ(Told(), "aStart cStart aUpdate cDisable aDisable cDestroy aDestroy ");
    EXPECT_EQ(scene.Roots().size(), 0u);

    // An error in one component is logged, and the others are called.
    Object& bad = Object::Create("Bad");
    AddTeller(Object::Create("x", &bad), "x").Act = [](std::string_view step) {
        if (step == "Update") throw Error("no reason");
    };
    AddTeller(Object::Create("y", &bad), "y");
    // Drops the Awake and Enable steps of both tellers.
    Told();
    Log::Capture log;
    Scene::Update(0.1f);
    EXPECT_EQ(Told(), "xStart yStart xUpdate yUpdate ");
    EXPECT_TRUE(log.Contains("Update of Teller \"Bad/x\" failed: no reason"));
}

// For example, a figure returning to its pool sends its flames back to theirs.
TEST_F(ObjectTest, WhatIsPutAwayWhileItsParentGoesIsSwitchedOff) {
    Object &parent = Object::Create("Parent"), &child = Object::Create("Child", &parent),
           &pool = Object::Create("Pool");
    AddTeller(child, "c");
    // While the parent is being switched off, the child is switched off by hand and moved under
    // the active pool. It must get its Disable once, neither skipped nor repeated.
    AddTeller(parent, "p").Act = [&](std::string_view step) {
        if (step != "Disable") return;
        child.SetActive(false);
        child.SetParent(&pool);
    };
    // Adding the parent's teller has switched the child off and on, which is not of interest here.
    Told();
    parent.SetActive(false);
    EXPECT_EQ(Told(), "pDisable cDisable ");
    child.SetActive(true);
    EXPECT_EQ(Told(), "cEnable ");
}

TEST_F(ObjectTest, IsFoundByPathClassAndInterface) {
    Object& root = Object::Create("Root");
    Object& off = Object::Create("Off", &root);
    Object& deep = Object::Create("Deep", &off);
    off.SetActive(false);
    deep.Add<Teller>().Id = "deep";
    // Find on an object takes a path from its children, so "Deep" alone is not found, while
    // FindBelow searches at every depth. Both see inactive objects, unlike Scene::Find.
    EXPECT_EQ(root.Find("Off/Deep"), &deep);
    EXPECT_EQ(root.Find("Deep"), nullptr);
    EXPECT_EQ(root.FindBelow("Deep"), &deep);
    EXPECT_EQ(Scene::Find("Deep"), nullptr); // finds active objects only
    // Inactive objects are passed over unless the argument is true.
    EXPECT_EQ(root.GetInChildren<IGreeter>(), nullptr);
    ASSERT_NE(root.GetInChildren<IGreeter>(true), nullptr);
    EXPECT_EQ(root.GetInChildren<IGreeter>(true)->Greet(), "I am deep");
    off.SetActive(true);
    EXPECT_EQ(Scene::Find("Deep"), &deep);
    EXPECT_EQ(Scene::Find("Root/Off/Deep"), &deep);
    EXPECT_EQ(Scene::FindComponents<IGreeter>().size(), 1u);
    Quiet& quiet = root.Add<Quiet>();
    EXPECT_EQ(deep.GetInParents<Quiet>(), &quiet);
    root.Remove(quiet);
    EXPECT_EQ(deep.GetInParents<Quiet>(), nullptr);
    // The object still exists until the end of the frame, but searches no longer return it.
    deep.Destroy();
    EXPECT_EQ(root.FindBelow("Deep"), nullptr);
}

TEST_F(ObjectTest, CopiesPointIntoThemselves) {
    Object& outside = Object::Create("Outside");
    Object& cell = Object::Create("Cell");
    Object& icon = Object::Create("Icon", &cell);
    auto& teller = AddTeller(cell, "t");
    teller.friendObject = icon;
    // One ref leads into the copied tree and one out of it. The first must point to the copy's own
    // icon, the second still to the same outside object.
    teller.others = {AddTeller(icon, "i"), AddTeller(outside, "o")};
    cell.SetActive(false);
    Told();
    Object& copy = cell.Copy(&outside);
    EXPECT_EQ(Told(), ""); // the copy of an inactive object is inactive
    auto& copied = *copy.Get<Teller>();
    EXPECT_EQ(copied.Id, "t");
    EXPECT_EQ(copied.friendObject, copy.Find("Icon"));
    EXPECT_EQ(copied.others[0], copy.Find("Icon")->Get<Teller>());
    EXPECT_EQ(copied.others[1], outside.Get<Teller>());
    // The copies are new objects and get their own Awake, although the originals had theirs. The
    // letters show that the Ids were copied too.
    copy.SetActive(true);
    EXPECT_EQ(Told(), "tAwake iAwake tEnable iEnable ");
}

TEST_F(ObjectTest, KeepsItsPlaceUnderANewParent) {
    Object& turned = Object::Create("Turned");
    turned.SetLocalPosition({10, 0, 0});
    turned.SetLocalEuler({0, 90, 0});
    turned.SetLocalScale({2, 2, 2});
    Object& child = Object::Create("Child");
    child.SetLocalPosition({1, 2, 3});
    child.SetParent(&turned, Keep::World);
    EXPECT_TRUE(Approximately(child.Position(), {1, 2, 3}));
    EXPECT_TRUE(Approximately(child.Scale(), {1, 1, 1}));
    // Under a parent turned by 90 degrees, a world angle of 0 is a local one of -90, given as 270.
    EXPECT_NEAR(child.LocalEuler().y, 270, 1e-3);
    child.SetLocalPosition({0, 0, 1});
    // The offset (0, 0, 1) is doubled by the scale and turned to (2, 0, 0), then added to (10, 0,
    // 0).
    EXPECT_LT(Distance(child.Position(), {12, 0, 0}), 1e-4f);
    turned.SetLocalPosition({0, 0, 0});
    EXPECT_LT(Distance(child.Position(), {2, 0, 0}), 1e-4f);
    // Without Keep::World the local values stay as they are, so the local (0, 0, 1) becomes the
    // position.
    child.SetParent(nullptr);
    EXPECT_EQ(child.Position(), (Vector3{0, 0, 1}));

    Log::Capture log;
    child.SetParent(&turned);
    // This would make a circle of parents. The move is refused with a log entry, and the object
    // stays a root.
    turned.SetParent(&child);
    EXPECT_TRUE(log.Contains("cannot move into"));
    EXPECT_EQ(turned.Parent(), nullptr);
}

// Deactivating an object cancels the waits of its tasks.
TEST_F(ObjectTest, RoutinesEndWithTheirObject) {
    Loop loop;
    Object& object = Object::Create("Blinker");
    int steps = 0;
    // The lambda needs a name that lives as long as its tasks: a coroutine reads the captures from
    // the lambda object, not from a copy in its own frame.
    auto blink = [&]() -> Task<> {
        while (true) {
            ++steps;
            co_await NextFrame(object.WhileActive());
        }
    };
    blink().Forget();
    loop.Update(0.1f);
    // One step runs at the call, up to the first wait, and one in the update.
    EXPECT_EQ(steps, 2);
    Log::Capture log;
    object.SetActive(false);
    loop.Update(0.1f);
    blink().Forget(); // stops at its first wait while inactive
    loop.Update(0.1f);
    // The first task ended with the deactivation, so the third step is the one the new task takes
    // before its wait.
    EXPECT_EQ(steps, 3);
    object.SetActive(true);
    blink().Forget();
    object.Destroy();
    Scene::EndFrame();
    loop.Update(0.1f);
    EXPECT_EQ(steps, 4);
    // A cancelled wait ends the task quietly and is not reported as an error.
    EXPECT_EQ(log.Text(), "");
}

} // namespace
