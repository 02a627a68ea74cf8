#pragma once
// Where the game's services live. A class lists nothing: what its constructor asks for is found by type.
//
//     class ShopManager : public IInitializable {
//     public:
//         ShopManager(Wallet& wallet, std::vector<std::shared_ptr<IShopSource>> sources, IAds* adsIfAny);
//     };
//
//     void InstallShop(Container& container) {
//         container.Bind<ShopManager>().NonLazy();               // one for the container, made at start
//         container.Bind<IShopSource>().To<TableSource>();       // made when first asked for
//         container.BindInterfacesAndSelf<Wallet, IPayment>();   // one object under both types
//         container.Bind<Config>().FromFactory([] { return LoadConfig(); });
//     }
//
//     Container project;
//     InstallShop(project);
//     project.Start();
//     auto& shop = project.Resolve<ShopManager>();
//     auto popup = project.Create<ShopPopup>(itemId);            // not bound; itemId goes to the parameter it fits
//
// A parameter may be T&, std::shared_ptr<T>, T* (null when nothing is bound), std::vector<std::shared_ptr<T>> (all that
// are bound, the parent's first) or Lazy<T> (found on first use: two classes that need each other take one so).
//
// A class that must make itself known to others does so in `void OnConstructed(Manager& manager, …)`: the container
// calls it right after the constructor, when the object can already be asked for.
//
// Every scene has a child of the project's container. It finds what the parent has, unless it binds the same itself.

#include "Engine/Inject/Arguments.h"
#include "Engine/Inject/Hooks.h"
#include "Engine/Inject/SignalBus.h"

namespace Engine {

namespace Detail {

enum class Lifetime : uint8_t { Single, Cached, Transient };

// The hooks of an object, and the address that tells it from all others.
struct ObjectHooks {
    void* Self = nullptr;
    IInitializable* Initializable = nullptr;
    ITickable* Tickable = nullptr;
    ILateTickable* LateTickable = nullptr;
    IDisposable* Disposable = nullptr;
};

// What is known of a class that is bound.
struct Recipe {
    TypeKey Class;
    std::shared_ptr<void> (*Make)(Container&); // null when there is no constructor to call
    void (*Constructed)(Container&, void*);    // null when the class has no such step
    ObjectHooks (*Hooks)(void*);               // null when it can have none
    bool RunsByItself;                         // has a hook that cannot wait until somebody asks for the object
};

struct Slot; // where an object is, once it was asked for

struct Binding {
    struct Contract {
        TypeKey Key;
        void* (*Cast)(void*); // from the class
    };
    const Engine::Detail::Recipe* Recipe;
    std::vector<Contract> Contracts;
    std::function<std::shared_ptr<void>(Container& asking)> Source{}; // instead of the constructor
    Engine::Detail::Lifetime Lifetime = Engine::Detail::Lifetime::Single;
    bool AtOnce = false;
    int Order = 0;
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

// Remembers who is being made for whom, for the message when something is missing.
struct Making {
    explicit Making(TypeKey type);
    ~Making();
    Making(const Making&) = delete;
};

} // namespace Detail

// The second half of a sentence that begins with Bind. T is the class that will be made.
template<class T> class Binder {
public:
    explicit Binder(Detail::Binding& binding) : binding(binding) {}

    // One object for the class in this container, whatever it is asked for as. This is the rule if nothing is said.
    Binder& AsSingle() { return With(Detail::Lifetime::Single); }
    // One object for this binding; the rule for factories and instances.
    Binder& AsCached() { return With(Detail::Lifetime::Cached); }
    // A new one for everybody who asks, as std::shared_ptr.
    Binder& AsTransient() { return With(Detail::Lifetime::Transient); }
    // Made at start. So are classes that are initialised or ticked.
    Binder& NonLazy() {
        binding.AtOnce = true;
        return *this;
    }
    // Lower ones are made, initialised and ticked earlier; equal ones in the order of binding.
    Binder& WithOrder(int order) {
        binding.Order = order;
        return *this;
    }

    Binder& FromInstance(std::shared_ptr<T> instance) {
        return FromFactory([instance = std::move(instance)] { return instance; });
    }
    // It stays the caller's and must outlive the container.
    Binder& FromInstance(T& instance) { return FromInstance(std::shared_ptr<T>(std::shared_ptr<T>(), &instance)); }
    // The factory gives a std::shared_ptr or std::unique_ptr, and may take the container that is asked.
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
    // The object that is bound as another type.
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
    ~Container(); // disposes first; never from within one of its own hooks
    Container(const Container&) = delete;

    // ---- Binding
    template<class T> ContractBinder<T> Bind() { return ContractBinder<T>(AddBinding<T, T>()); }
    template<class T, class... Interfaces> Binder<T> BindInterfacesAndSelf() {
        return Binder<T>(AddBinding<T, T, Interfaces...>());
    }
    template<class T, class... Interfaces> Binder<T> BindInterfaces() {
        return Binder<T>(AddBinding<T, Interfaces...>());
    }
    // In place of what this container has bound to T so far.
    template<class T> ContractBinder<T> Rebind() {
        Unbind(KeyOf<T>());
        return Bind<T>();
    }
    template<class T> bool HasBinding() const { return IsBound(KeyOf<T>()); }

    // Everybody can ask for the bus of his container. It carries what the parents have declared, too.
    SignalBus& Signals() { return bus; }
    template<class... S> void DeclareSignal() { bus.Declare<S...>(); }

    // Makes what is to exist at once, each after what it depends on, then initialises. Call it after all installers.
    void Start();
    // Once a frame for the project's container; started children follow.
    void Tick();
    void LateTick();
    // The newest object first. The destructor does it too.
    void Dispose();
    std::unique_ptr<Container> CreateChild();

    // ---- Asking
    // Resolve<T>() is a T&; the other forms of a parameter can be asked for as well: Resolve<std::shared_ptr<T>>().
    template<class T> decltype(auto) Resolve() { return Detail::Wanted<T>::Get(*this); }
    template<class T> T* TryResolve() { return Resolve<T*>(); }
    template<class T> std::vector<std::shared_ptr<T>> ResolveAll() {
        return Resolve<std::vector<std::shared_ptr<T>>>();
    }

    // ---- Making what is not bound
    // What is given goes to the first parameters that it fits; the container finds the rest.
    template<class T, class... Given> std::shared_ptr<T> Create(Given&&... given) { return CreateUnique<T>(given...); }
    template<class T, class... Given> std::unique_ptr<T> CreateUnique(Given&&... given) {
        Detail::Making making(KeyOf<T>());
        std::unique_ptr<T> object(Detail::Construct<T>(*this, given...));
        Detail::CallConstructed(*this, *object);
        return object;
    }
    // For objects that somebody else has made: calls their OnConstructed.
    template<class T> void Inject(T& object) {
        Detail::Making making(KeyOf<T>());
        Detail::CallConstructed(*this, object);
    }

    // Classes that data may name where a Base is wanted: the screens of deep links, the steps of a quest. Children know
    // them too.
    template<class Base, std::derived_from<Base>... Classes> void Offer() { (OfferAs<Base, Classes>({}), ...); }
    template<class Base, std::derived_from<Base> Class> void OfferAs(std::string name) {
        AddOffer({KeyOf<Base>(), KeyOf<Class>(), std::move(name), [](Container& container) -> std::shared_ptr<void> {
                      return std::shared_ptr<Base>(container.Create<Class>());
                  }});
    }
    // By the name it was offered as, or by its class name.
    template<class Base> std::shared_ptr<Base> CreateByName(std::string_view name) {
        return std::static_pointer_cast<Base>(MakeOffer(KeyOf<Base>(), nullptr, name));
    }
    template<class Base> std::shared_ptr<Base> CreateByKey(TypeKey type) {
        return std::static_pointer_cast<Base>(MakeOffer(KeyOf<Base>(), type, type->Name));
    }
    template<class Base> bool IsOffered(std::string_view name) const {
        return FindOffer(KeyOf<Base>(), nullptr, name) != nullptr;
    }

private:
    struct Offered {
        TypeKey Base, Class;
        std::string Name;
        std::shared_ptr<void> (*Make)(Container&);
    };
    // A binding that answers for a type.
    struct Answer {
        Container* Owner;
        Detail::Binding* Binding;
        void* (*Cast)(void*);
    };
    struct Hooked {
        Detail::ObjectHooks Hooks;
        TypeKey Class;
        int Order;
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

    void AddOffer(Offered offered);
    const Offered* FindOffer(TypeKey base, TypeKey type, std::string_view name) const;
    std::shared_ptr<void> MakeOffer(TypeKey base, TypeKey type, std::string_view name);

    Container* parent;
    std::vector<Container*> children;
    SignalBus bus;
    std::vector<std::unique_ptr<Detail::Binding>> bindings;
    std::vector<std::unique_ptr<Detail::Slot>> slots;
    std::vector<Detail::Slot*> made; // in this order
    std::vector<Hooked> hooked;      // in the order in which they were made
    std::vector<Hooked> ticked;      // the same by their order, renewed in the frame after new ones came
    std::vector<Offered> offers;
    bool started = false, ended = false;
    int running = 0;                                                      // hooks of a frame
    std::map<std::pair<void*, std::string_view>, std::string> complaints; // the last one of each object's hook
};

template<class T> T& Lazy<T>::Get() const {
    if (!found) found = &container->Resolve<T>();
    return *found;
}

} // namespace Engine
