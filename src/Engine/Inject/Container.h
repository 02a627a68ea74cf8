#pragma once
// Dependency injection container: constructor parameters are resolved by type, without any registration of
// dependencies.
//
//     class ShopManager : public IInitializable {
//     public:
//         ShopManager(Wallet& wallet, std::vector<std::shared_ptr<IShopSource>> sources, IAds* adsIfAny);
//     };
//
//     void InstallShop(Container& container) {
//         container.Bind<ShopManager>().NonLazy();               // one for the container, created at start
//         container.Bind<IShopSource>().To<TableSource>();       // created on first use
//         container.BindInterfacesAndSelf<Wallet, IPayment>();   // one object for both types
//         container.Bind<Config>().FromFactory([] { return LoadConfig(); });
//     }
//
//     Container project;
//     InstallShop(project);
//     project.Start();
//     auto& shop = project.Resolve<ShopManager>();
//     auto popup = project.Create<ShopPopup>(itemId);            // not bound; itemId goes to the parameter it fits
//
// Forms of parameters: T&, std::shared_ptr<T>, T* (null if nothing is bound), std::vector<std::shared_ptr<T>> (all
// bindings, the parent's first) and Lazy<T> (resolved on first use, for two classes that need each other).
//
// Two-step construction: the container calls `void OnConstructed(Manager& manager, …)` right after the constructor,
// when the object itself can already be resolved. For classes that register themselves with another one.
//
// Every scene has a child container. It resolves from its parent what it doesn't bind itself.

#include "Engine/Inject/Arguments.h"
#include "Engine/Inject/Hooks.h"
#include "Engine/Inject/SignalBus.h"

namespace Engine {

namespace Detail {

enum class Lifetime : uint8_t { Single, Cached };

// Interfaces of an object for its life cycle, and the address that identifies it.
struct ObjectHooks {
    void* Self = nullptr;
    IInitializable* Initializable = nullptr;
    ITickable* Tickable = nullptr;
    ILateTickable* LateTickable = nullptr;
    IDisposable* Disposable = nullptr;
};

// Compiled description of a bound class.
struct Recipe {
    TypeKey Class;
    std::shared_ptr<void> (*Make)(Container&); // null if there is no usable constructor
    void (*Constructed)(Container&, void*);    // null if the class has no OnConstructed
    ObjectHooks (*Hooks)(void*);               // null if the class has no virtual functions
    bool RunsByItself;                         // created at start, since it has hooks other than Dispose
};

struct Slot; // holds the object once it was resolved

struct Binding {
    struct Contract {
        TypeKey Key;
        void* (*Cast)(void*); // from the class to the contract's type
    };
    const Engine::Detail::Recipe* Recipe;
    std::vector<Contract> Contracts;
    std::function<std::shared_ptr<void>(Container& asking)> Source{}; // replaces the constructor
    Engine::Detail::Lifetime Lifetime = Engine::Detail::Lifetime::Single;
    bool AtOnce = false;
    Engine::Detail::Slot* Slot = nullptr;
};

template<class From, class To> void* Cast(void* object) { return static_cast<To*>(static_cast<From*>(object)); }

template<class T> inline constexpr bool HasConstructed = requires { &T::OnConstructed; };
template<class T> void CallConstructed(Container& container, T& object) {
    if constexpr (HasConstructed<T>) CallWithServices(container, object, &T::OnConstructed);
}

template<class T> ObjectHooks HooksOf(void* object) {
    auto* known = static_cast<T*>(object);
    return {dynamic_cast<void*>(known), dynamic_cast<IInitializable*>(known), dynamic_cast<ITickable*>(known),
            dynamic_cast<ILateTickable*>(known), dynamic_cast<IDisposable*>(known)};
}

std::shared_ptr<void> Own(void* object, void (*destroy)(void*));

template<class T> std::shared_ptr<void> MakeShared(Container& container) {
    T* object = Construct<T>(container);
    if constexpr (requires { object->weak_from_this(); }) {
        return std::shared_ptr<T>(object);
    } else {
        return Own(object, [](void* object) { delete static_cast<T*>(object); });
    }
}

template<class T> constexpr Recipe MakeRecipe() {
    Recipe recipe{KeyOf<T>(), nullptr, nullptr, nullptr,
                  std::derived_from<T, IInitializable> || std::derived_from<T, ITickable> ||
                      std::derived_from<T, ILateTickable>};
    if constexpr (!std::is_abstract_v<T>) {
        if constexpr (ParameterCount<T> >= 0) recipe.Make = &MakeShared<T>;
    }
    if constexpr (HasConstructed<T>) {
        recipe.Constructed = [](Container& container, void* object) {
            CallConstructed(container, *static_cast<T*>(object));
        };
    }
    if constexpr (std::is_polymorphic_v<T>) recipe.Hooks = &HooksOf<T>;
    return recipe;
}
template<class T> inline constexpr Recipe RecipeOf = MakeRecipe<T>();

// Scope guard around each construction. Builds the chain "A for B for C" of error messages.
struct Making {
    explicit Making(TypeKey type);
    ~Making();
    Making(const Making&) = delete;
};

} // namespace Detail

// Fluent interface after Bind. T is the class that will be constructed.
template<class T> class Binder {
public:
    explicit Binder(Detail::Binding& binding) : binding(binding) {}

    // One object per class in this container, whichever type it is resolved by. The default.
    Binder& AsSingle() { return With(Detail::Lifetime::Single); }
    // One object per binding. The default for factories and instances.
    Binder& AsCached() { return With(Detail::Lifetime::Cached); }
    // Constructed at start. Classes with IInitializable or ITickable are so anyway.
    Binder& NonLazy() {
        binding.AtOnce = true;
        return *this;
    }

    Binder& FromInstance(std::shared_ptr<T> instance) {
        return FromFactory([instance = std::move(instance)] { return instance; });
    }
    // The caller keeps ownership; the object must outlive the container.
    Binder& FromInstance(T& instance) { return FromInstance(std::shared_ptr<T>(std::shared_ptr<T>(), &instance)); }
    // The factory returns a std::shared_ptr or std::unique_ptr. It may take the resolving container as a parameter.
    template<class F> Binder& FromFactory(F factory) {
        binding.Source = [factory = std::move(factory)](Container& asking) mutable -> std::shared_ptr<void> {
            if constexpr (std::is_invocable_v<F&, Container&>) {
                return std::shared_ptr<T>(factory(asking));
            } else {
                return std::shared_ptr<T>(factory());
            }
        };
        return AsCached();
    }
    // Resolves to the object bound as another type.
    template<std::derived_from<T> Other> Binder& FromResolve() {
        return FromFactory([](Container& asking) { return Detail::Wanted<std::shared_ptr<Other>>::Get(asking); });
    }

protected:
    Binder& With(Detail::Lifetime lifetime) {
        binding.Lifetime = lifetime;
        return *this;
    }
    Detail::Binding& binding;
};

template<class T> class ContractBinder : public Binder<T> {
public:
    using Binder<T>::Binder;
    template<std::derived_from<T> Class> Binder<Class> To() {
        this->binding.Recipe = &Detail::RecipeOf<Class>;
        this->binding.Contracts.front().Cast = &Detail::Cast<Class, T>;
        return Binder<Class>(this->binding);
    }
};

class Container {
public:
    Container() : Container(nullptr) {}
    ~Container(); // calls Dispose(); never destroy a container from within one of its own hooks
    Container(const Container&) = delete;

    // ---- Binding
    template<class T> ContractBinder<T> Bind() { return ContractBinder<T>(AddBinding<T, T>()); }
    template<class T, class... Interfaces> Binder<T> BindInterfacesAndSelf() {
        return Binder<T>(AddBinding<T, T, Interfaces...>());
    }
    // Replaces this container's bindings of T.
    template<class T> ContractBinder<T> Rebind() {
        Unbind(KeyOf<T>());
        return Bind<T>();
    }
    template<class T> bool HasBinding() const { return IsBound(KeyOf<T>()); }

    // The container's signal bus, which is also injected. Includes the signals declared in parents.
    SignalBus& Signals() { return bus; }
    template<class... S> void DeclareSignal() { bus.Declare<S...>(); }

    // Constructs all non-lazy objects, each after its dependencies, then initialises them. Call it after all
    // installers.
    void Start();
    // Called once a frame on the project's container; includes started children.
    void Tick();
    void LateTick();
    // Disposes and destroys the objects, the newest first. The destructor does it, too.
    void Dispose();
    std::unique_ptr<Container> CreateChild();

    // ---- Resolving
    // Resolve<T>() returns T&. Other forms of parameters work, too: Resolve<std::shared_ptr<T>>().
    template<class T> decltype(auto) Resolve() { return Detail::Wanted<T>::Get(*this); }
    template<class T> T* TryResolve() { return Resolve<T*>(); }
    template<class T> std::vector<std::shared_ptr<T>> ResolveAll() {
        return Resolve<std::vector<std::shared_ptr<T>>>();
    }

    // ---- Creating objects that aren't bound
    // Each given argument goes to the first parameter it fits; the container resolves the others.
    template<class T, class... Given> std::shared_ptr<T> Create(Given&&... given) { return CreateUnique<T>(given...); }
    template<class T, class... Given> std::unique_ptr<T> CreateUnique(Given&&... given) {
        Detail::Making making(KeyOf<T>());
        std::unique_ptr<T> object(Detail::Construct<T>(*this, given...));
        Detail::CallConstructed(*this, *object);
        return object;
    }
    // Calls OnConstructed of an object that the container hasn't created.
    template<class T> void Inject(T& object) {
        Detail::Making making(KeyOf<T>());
        Detail::CallConstructed(*this, object);
    }

private:
    // A binding that matches a type.
    struct Answer {
        Container* Owner;
        Detail::Binding* Binding;
        void* (*Cast)(void*);
    };
    struct Hooked {
        Detail::ObjectHooks Hooks;
        TypeKey Class;
        bool Initialized = false;
    };
    friend void* Detail::FindObject(Container&, TypeKey, bool);
    friend std::shared_ptr<void> Detail::FindShared(Container&, TypeKey);
    friend std::vector<std::shared_ptr<void>> Detail::FindAll(Container&, TypeKey);

    explicit Container(Container* parent);

    template<class T, class... Contracts> Detail::Binding& AddBinding() {
        return AddBinding(Detail::RecipeOf<T>, {{KeyOf<Contracts>(), &Detail::Cast<T, Contracts>}...});
    }
    Detail::Binding& AddBinding(const Detail::Recipe& recipe,
                                std::initializer_list<Detail::Binding::Contract> contracts);
    void Unbind(TypeKey type);
    bool IsBound(TypeKey type) const;
    std::vector<Answer> AnswersHere(TypeKey type);
    std::optional<Answer> OneAnswer(TypeKey type);
    std::shared_ptr<void> Obtain(const Answer& answer);
    std::shared_ptr<void> Obtain(Detail::Binding& binding, Container& asking);
    std::shared_ptr<void> Make(Detail::Binding& binding, Container& asking);
    void Adopt(const Detail::Binding& binding, void* object);
    bool Knows(void* object) const;
    void Initialize();
    void RunFrame(void (Container::*frame)(), std::string_view hook, void (*call)(const Detail::ObjectHooks&));

    Container* parent;
    std::vector<Container*> children;
    SignalBus bus;
    std::vector<std::unique_ptr<Detail::Binding>> bindings;
    std::vector<std::unique_ptr<Detail::Slot>> slots;
    std::vector<Detail::Slot*> made; // in order of construction
    std::vector<Hooked> hooked;      // in order of construction
    bool started = false, ended = false;
    int running = 0;                                                      // nested frame hooks
    std::map<std::pair<void*, std::string_view>, std::string> complaints; // last error of each object's hook
};

template<class T> T& Lazy<T>::Get() const {
    if (!found) found = &container->Resolve<T>();
    return *found;
}

} // namespace Engine
