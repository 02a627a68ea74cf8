#pragma once
// Base class of all components. A component gives its object one function or look: a picture, a button, a view.
//
//     class CoinCounter : public Component {
//     public:
//         Ref<Text> amount;                                  // bound to the child named "amount"
//         float Speed = 1;                                   // set in templates: CoinCounter Speed=2
//         void Awake() override { … }
//         REFLECT(CoinCounter, amount, Speed)                // REFLECT_DERIVED(CoinCounter, BaseView, …) with a base
//     };
//     void RegisterShop() { RegisterComponents<CoinCounter, PriceTag>(); }   // makes them known to templates
//
// A component that needs services has a method `void OnConstructed(Wallet& wallet, …)`. They are injected before Awake.

#include "Engine/Inject/Arguments.h"
#include "Engine/Scene/Ref.h"

namespace Engine {

class Object;
struct ComponentClass;

class Component : public Living {
public:
    static constexpr bool HasCopiedFields = true; // fields are copied with the object

    Object& Owner() const { return *owner; }

    // A disabled component gets no updates; its object stays active.
    bool IsEnabled() const { return switchedOn; }
    void SetEnabled(bool on);
    // Enabled, and its object and all parents are active.
    bool IsActiveAndEnabled() const { return running; }
    const ComponentClass& Class() const { return *type; }

    // ---- Life cycle. OnConstructed gets the services, if the class has it. Awake comes once, when the object is first
    // active; objects from a pool only get OnDisable and OnEnable again. Start comes before the first Update. Classes
    // that don't override Update cost nothing per frame.

    // Comes at once, also on an inactive object, and before the fields are set. Adds other components that this one
    // needs: Owner().Require<RectTransform>().
    virtual void OnAdded() {}
    virtual void Awake() {}
    virtual void OnEnable() {}
    virtual void Start() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {} // only after Awake

    // Children were added, removed, reordered, activated or deactivated.
    virtual void OnChildrenChanged() {}
    // The position of this object was set.
    virtual void OnMoved() {}

protected:
    // Calls OnConstructed at once. For methods that others may call before the object was active for the first time.
    void EnsureConstructed() {
        if (!constructed) InjectServices();
    }

private:
    friend class Object;
    friend struct SceneFrame;
    friend class TreeCopy;

    void Wake();
    void InjectServices();
    void Refresh(); // calls OnEnable or OnDisable if necessary

    Object* owner = nullptr;
    const ComponentClass* type = nullptr;
    int updatePlace = -1, lateUpdatePlace = -1; // index in the frame's update lists
    bool switchedOn = true, awake = false, running = false, started = false;
    bool constructed = false; // has its services
};

// Run-time description of a component class.
struct ComponentClass {
    std::string_view Name;
    const std::type_info* Id;
    TypeGetter Fields;             // its REFLECT list
    void* (*FieldsOf)(Component&); // address of the part of the object that the list describes
    Component* (*Create)();
    void (*Inject)(Component&, Container&); // null if the class has no OnConstructed
    bool Starts, Updates, LateUpdates, HearsChildren, HearsMoves;

    static const ComponentClass* Find(std::string_view name); // null if no class of that name is registered
    static std::span<const ComponentClass* const> All();
    static void Register(const ComponentClass& type);
};

namespace Detail {
template<class T> TypeGetter FieldListOf() {
    if constexpr (requires { typename T::ReflectSelf; })
        return &TypeOf<typename T::ReflectSelf>;
    else
        return &TypeOf<T>;
}
template<class T> void* FieldsIn(Component& component) {
    if constexpr (requires { typename T::ReflectSelf; })
        return static_cast<typename T::ReflectSelf*>(static_cast<T*>(&component));
    else
        return static_cast<T*>(&component);
}
template<class T> void InjectInto(Component& component, Container& container) {
    CallWithServices(container, static_cast<T&>(component), &T::OnConstructed);
}
template<class T> constexpr auto InjectorOf() -> void (*)(Component&, Container&) {
    if constexpr (requires { &T::OnConstructed; }) return &InjectInto<T>;
    return nullptr;
}
// A hook counts as overridden unless it is known to be the empty one.
#define OVERRIDES(Hook)                                                                                                \
    !requires { requires std::is_same_v<decltype(&T::Hook), void (Component::*)()>; }
template<class T> ComponentClass DescribeComponentClass() {
    return {TypeName<T>(),
            &typeid(T),
            FieldListOf<T>(),
            &FieldsIn<T>,
            []() -> Component* { return new T(); },
            InjectorOf<T>(),
            OVERRIDES(Start),
            OVERRIDES(Update),
            OVERRIDES(LateUpdate),
            OVERRIDES(OnChildrenChanged),
            OVERRIDES(OnMoved)};
}
#undef OVERRIDES

// Only the module that registers a class compiles its description; other files just declare it, and the linker names a
// class that nobody has registered.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wnon-template-friend"
template<class T> struct ClassMark { friend const ComponentClass& RegisteredClass(ClassMark); };
#pragma GCC diagnostic pop
template<class T> struct DefineClass {
    [[gnu::used]] friend const ComponentClass& RegisteredClass(ClassMark<T>) {
        static const ComponentClass type = DescribeComponentClass<T>();
        return type;
    }
};
} // namespace Detail

template<class T> const ComponentClass& ClassOf() {
    if constexpr (IsHiddenType<T>()) (void)sizeof(Detail::DefineClass<T>);
    return RegisteredClass(Detail::ClassMark<T>());
}

// Describes a class that templates don't name.
template<class T> const ComponentClass& DefineComponent() {
    (void)sizeof(Detail::DefineClass<T>);
    return ClassOf<T>();
}

// Makes the classes known to templates and scenes by their short names, and lets code add them to objects.
template<class... T> void RegisterComponents() { (ComponentClass::Register(DefineComponent<T>()), ...); }

} // namespace Engine
