/*
 * Checks a dependency injection container from binding to clean-up. Types are bound first; Resolve
 * then builds an object on demand and fills its constructor parameters from other bindings, and
 * Create does the same for classes that aren't bound. A child container sees the bindings of its
 * parent, but not the other way round. Start builds the objects with hooks, Tick and LateTick call
 * them, and the end of a container disposes of them. The hooks write into one shared string, which
 * has to be cleared between the sequences that are compared.
 */
#include "Engine/Inject/Container.h"

#include "Engine/Base/Log.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

struct IPayment {
    virtual ~IPayment() = default;
    virtual int Pay() = 0;
};
struct Wallet : IPayment {
    int Pay() override { return 7; }
};
struct Gems : IPayment {
    int Pay() override { return 9; }
};
struct Ads {};

// Takes a dependency in each form the first test covers: by reference, as a shared pointer, as a
// list of all bindings, as a pointer that may be null, as Lazy, and the container itself.
struct Shop {
    Shop(Wallet& wallet, const std::shared_ptr<Wallet>& same, std::vector<std::shared_ptr<IPayment>> payments, Ads* ads,
         Lazy<Gems> gems, const Container& container)
        : WalletUsed(wallet), Same(same), Payments(std::move(payments)), AdsIfAny(ads), LazyGems(gems),
          Where(&container) {}
    Wallet& WalletUsed;
    std::shared_ptr<Wallet> Same;
    std::vector<std::shared_ptr<IPayment>> Payments;
    Ads* AdsIfAny;
    Lazy<Gems> LazyGems;
    const Container* Where;
};

// All forms of constructor parameters.
TEST(Container, FillsConstructors) {
    Container container;
    // Makes one Wallet available under its own type and as IPayment, which is why the list of
    // payments and the reference lead to the same object.
    container.BindInterfacesAndSelf<Wallet, IPayment>();
    container.BindInterfacesAndSelf<Gems, IPayment>();
    container.Bind<Shop>();
    auto& shop = container.Resolve<Shop>();
    EXPECT_EQ(&shop, &container.Resolve<Shop>());
    EXPECT_EQ(&shop.WalletUsed, shop.Same.get());
    ASSERT_EQ(shop.Payments.size(), 2u);
    EXPECT_EQ(shop.Payments[0].get(), shop.Same.get());
    // The list keeps the order of the bindings: Wallet first, then Gems, which pays 9.
    EXPECT_EQ(shop.Payments[1]->Pay(), 9);
    // Ads isn't bound. A pointer parameter accepts that, whereas a reference would make Resolve
    // throw.
    EXPECT_EQ(shop.AdsIfAny, nullptr);
    EXPECT_EQ(&shop.LazyGems.Get(), &container.Resolve<Gems>());
    EXPECT_EQ(shop.Where, &container);
}

// Turns the outcome of an action into text, so that a missing exception shows up as a failed
// comparison with "no error".
std::string MessageOf(const std::function<void()>& action) {
    try {
        action();
    } catch (const std::exception& error) { return error.what(); }
    return "no error";
}

// Egg and Chicken need each other in their constructors, a ring that can't be built. Basket and
// Market only lengthen the chain that the message has to show.
struct Chicken;
struct Egg {
    explicit Egg(Chicken&) {}
};
struct Chicken {
    explicit Chicken(Egg&) {}
};
struct Basket {
    explicit Basket(Egg&) {}
};
struct Market {
    Market(Wallet&, Basket&) {}
};

// The error message names the missing binding and the chain that led to it.
TEST(Container, NamesTheWholeChainOfAFailure) {
    // Each case adds its own bindings for Egg to the three that the loop makes in a new container.
    // The Wallet that Market also needs can be built, so it doesn't appear in the chain.
    struct {
        std::string expected;
        std::function<void(Container&)> install;
    } cases[] = {
        {"Nothing is bound to Egg (Market → Basket → Egg)", [](Container&) {}},
        {"Egg needs itself; one of these must take the next as Lazy (Market → Basket → Egg → Chicken → Egg)",
         [](Container& container) {
             container.Bind<Egg>();
             container.Bind<Chicken>();
         }},
        {"2 things are bound to Egg, but one is asked for (Market → Basket → Egg)",
         [](Container& container) {
             container.Bind<Egg>();
             container.Bind<Egg>();
         }},
        {"What makes Egg gave nothing (Market → Basket → Egg)",
         [](Container& container) { container.Bind<Egg>().FromFactory([] { return std::shared_ptr<Egg>(); }); }},
    };
    for (auto& c : cases) {
        Container container;
        container.Bind<Wallet>();
        container.Bind<Basket>();
        container.Bind<Market>();
        c.install(container);
        EXPECT_EQ(MessageOf([&] { container.Resolve<Market>(); }), c.expected);
        // The failed attempt must leave nothing behind that would alter the chain or the reason.
        EXPECT_EQ(MessageOf([&] { container.Resolve<Market>(); }), c.expected) << "a second try finds the same fault";
    }
    Container container;
    container.Bind<IPayment>();
    EXPECT_EQ(MessageOf([&] { container.Resolve<IPayment>(); }),
              "IPayment is bound, but nothing says how it is made (IPayment)");
}

TEST(Container, SharesObjectsAsTheBindingSays) {
    Container container;
    container.Bind<Wallet>();                // AsSingle is the default: one object per class,
    container.Bind<IPayment>().To<Wallet>(); // whichever type it is resolved by
    EXPECT_EQ(&container.Resolve<IPayment>(), &container.Resolve<Wallet>());
    // Rebind drops the earlier binding instead of adding a second one, which Resolve would reject
    // as ambiguous.
    container.Rebind<IPayment>().To<Wallet>().AsCached(); // one object for this binding
    EXPECT_NE(&container.Resolve<IPayment>(), &container.Resolve<Wallet>());

    // An instance also serves the other single bindings of its class.
    Container other;
    Gems gems;
    other.Bind<IPayment>().To<Gems>();
    // The earlier binding from IPayment to Gems now yields this object, too, because both are
    // single bindings of the same class.
    other.Bind<Gems>().FromInstance(gems).AsSingle();
    EXPECT_EQ(&other.Resolve<IPayment>(), &gems);

    // A binding in a child replaces the parent's.
    struct Director {
        virtual ~Director() = default;
    };
    struct GameDirector : Director {};
    other.Bind<Director>();
    other.Bind<GameDirector>();
    // Both types now lead to one object. A plain Bind here would leave two bindings for Director.
    other.Rebind<Director>().FromResolve<GameDirector>();
    EXPECT_EQ(&other.Resolve<Director>(), &other.Resolve<GameDirector>());
}

// Keeps the injected Wallet by reference, so its address tells which container supplied it.
struct Scene {
    Scene(Wallet& wallet, std::vector<std::shared_ptr<IPayment>> payments) : Money(wallet), Payments(payments.size()) {}
    Wallet& Money;
    size_t Payments;
};

TEST(Container, ScenesFindWhatTheProjectHas) {
    Container project;
    project.BindInterfacesAndSelf<Wallet, IPayment>();
    project.Bind<Scene>();
    auto scene = project.CreateChild();
    scene->BindInterfacesAndSelf<Gems, IPayment>();
    EXPECT_EQ(&scene->Resolve<Wallet>(), &project.Resolve<Wallet>());
    // ResolveAll gathers across both levels, one payment from each. Resolve stops at the nearest
    // level, so it isn't ambiguous.
    EXPECT_EQ(scene->ResolveAll<IPayment>().size(), 2u);
    EXPECT_EQ(scene->Resolve<IPayment>().Pay(), 9) << "the nearest counts";

    // An object bound in the project gets the project's services, even if a scene resolves it first.
    scene->Bind<Wallet>();
    EXPECT_EQ(&scene->Resolve<Scene>().Money, &project.Resolve<Wallet>());
    // Create on the child fills the constructor from the child's view, so it takes the Wallet
    // bound there.
    EXPECT_NE(&scene->Create<Scene>()->Money, &project.Resolve<Wallet>());
    EXPECT_EQ(project.TryResolve<Gems>(), nullptr);
}

// Each object appends its letter: alone when built, after ~ when destroyed, and after i, t, l or d
// for the four hooks.
std::string hooks;
template<char Name> struct Noisy : IInitializable, ITickable, ILateTickable, IDisposable {
    Noisy() { hooks += Name; }
    ~Noisy() { (hooks += '~') += Name; }
    void Initialize() override { (hooks += 'i') += Name; }
    void Tick() override {
        (hooks += 't') += Name;
        // Throws after writing, so the attempt is seen in hooks.
        if (Name == 'B') throw Error("B is broken");
    }
    void LateTick() override { (hooks += 'l') += Name; }
    void Dispose() override { (hooks += 'd') += Name; }
};
// Bound before Noisy<'A'> but in need of it, so A has to be built first.
struct Needy : Noisy<'N'> {
    explicit Needy(Noisy<'A'>&) {}
};
struct Quiet {
    Quiet() { hooks += 'Q'; }
};

// Initialize is called after all installers, in the order of dependencies. An error in one object doesn't stop the
// others.
TEST(Container, CallsHooksInOrder) {
    hooks.clear();
    Log::Capture log;
    {
        Container container;
        container.Bind<Needy>();
        container.Bind<Quiet>().NonLazy();
        container.Bind<Noisy<'A'>>();
        container.Bind<Noisy<'B'>>();
        // Start must not build Shop: no Wallet is bound here, so that would fail.
        container.Bind<Shop>(); // lazy
        EXPECT_EQ(hooks, "");
        container.Start();
        // Construction comes first: A for the sake of N, then Q and B. Initialize follows in the
        // same order, and Quiet has no hook.
        EXPECT_EQ(hooks, "ANQBiAiNiB");

        auto scene = container.CreateChild();
        scene->Bind<Noisy<'S'>>();
        // Binding a project object again in a scene doesn't call its hooks twice.
        scene->Bind<ITickable>()
            .FromFactory([](Container& asking) { return asking.Resolve<std::shared_ptr<Noisy<'A'>>>(); })
            .NonLazy();
        hooks.clear();
        container.Tick();
        EXPECT_EQ(hooks, "tAtNtB") << "a scene that has not started is left alone";
        scene->Start();
        hooks.clear();
        container.Tick();
        container.LateTick();
        // tA appears once although the scene binds that object, too. B is still called after its
        // error, and the started scene comes after the project.
        EXPECT_EQ(hooks, "tAtNtBtSlAlNlBlS");
        EXPECT_TRUE(log.Contains("B is broken"));
        EXPECT_EQ(log.Count(Log::Level::Error), 1u) << "once, not in every frame";

        hooks.clear();
        scene.reset();
        // The scene also held the project's A, but neither disposes of it nor destroys it.
        EXPECT_EQ(hooks, "dS~S");
        // Must not reach the scene that is gone.
        container.Tick();
        hooks.clear();
    }
    // The reverse of the order of construction, with all Dispose calls before the first
    // destructor, so an object can still use its dependencies in Dispose.
    EXPECT_EQ(hooks, "dBdNdA~B~N~A");
}

struct Registry {
    std::vector<const void*> Known;
};
struct Monster {
    Monster(std::string name, Wallet& wallet, int level, int strength, IPayment& payment)
        : Name(std::move(name)), Level(level), Strength(strength), Money(&wallet), Payment(&payment) {}
    // Called by the container once the object is built, with parameters filled like those of a
    // constructor. Monster has no base class, so the name alone decides.
    void OnConstructed(Registry& registry, Container& container) {
        registry.Known.push_back(this);
        EXPECT_NE(container.TryResolve<Registry>(), nullptr);
    }
    std::string Name;
    int Level, Strength;
    Wallet* Money;
    IPayment* Payment;
};

TEST(Container, CreatesUnboundClassesWithArguments) {
    Container container;
    container.Bind<Wallet>();
    container.Bind<Registry>();
    Gems gems;
    // Arguments go to the parameters that fit their type, and the two ints in the order given:
    // level 3 and strength 7, hence 37 below. The Wallet is left to the container.
    auto monster = container.Create<Monster>("wolf", 3, 7, gems);
    EXPECT_EQ(monster->Name, "wolf");
    EXPECT_EQ(monster->Level * 10 + monster->Strength, 37);
    EXPECT_EQ(monster->Money, &container.Resolve<Wallet>());
    EXPECT_EQ(monster->Payment, &gems);
    EXPECT_EQ(container.Resolve<Registry>().Known, std::vector<const void*>{monster.get()});

    // Inject works on objects that the container hasn't created.
    Monster own("bear", container.Resolve<Wallet>(), 1, 1, gems);
    // Calls OnConstructed on the finished object, so Known grows from one entry to two.
    container.Inject(own);
    EXPECT_EQ(container.Resolve<Registry>().Known.size(), 2u);
}

// A manager and its member need each other: the member registers itself in OnConstructed.
struct Member;
struct Club {
    explicit Club(Lazy<Member> first) : First(first) {}
    Lazy<Member> First;
    int Members = 0;
};
struct Member {
    explicit Member(Club& club) : Home(club) {}
    void OnConstructed() {
        // Lazy must already find this member here, before its OnConstructed has returned, instead
        // of starting to build another.
        EXPECT_EQ(&Home.First.Get(), this);
        ++Home.Members;
    }
    Club& Home;
};

TEST(Container, RingsCloseThroughLazy) {
    Container container;
    container.Bind<Club>();
    container.Bind<Member>();
    // Resolving Club builds no Member yet. The arrow does, and by then the Club it needs is
    // complete.
    EXPECT_EQ(&container.Resolve<Club>().First->Home, &container.Resolve<Club>());
    EXPECT_EQ(container.Resolve<Club>().Members, 1);
}

} // namespace
} // namespace Engine
