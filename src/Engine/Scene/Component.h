#pragma once
// What an object can do or show is the sum of its components: a picture, a button, a view, a collider.
//
//     class CoinCounter : public Component {
//     public:
//         Ref<Text> amount;                                  // bound to the child named "amount"
//         float Speed = 1;                                   // set by text files: CoinCounter Speed=2
//         void Awake() override { … }
//         REFLECT(CoinCounter, amount, Speed)                // REFLECT_DERIVED(CoinCounter, BaseView, …) with a base
//     };
//     void RegisterShop() { RegisterComponents<CoinCounter, PriceTag>(); }   // lets text files name them

#include "Engine/Scene/Ref.h"

namespace Engine {

class Object;
struct ComponentClass;

class Component : public Living {
public:
    static constexpr bool HasCopiedFields = true; // when its object is copied

    Object& Owner() const { return *owner; }

    // A component that is switched off neither updates nor counts as enabled; its object lives on.
    bool IsEnabled() const { return switchedOn; }
    void SetEnabled(bool on);
    // Switched on, and its object is active with all its parents.
    bool IsActiveAndEnabled() const { return running; }
    const ComponentClass& Class() const { return *type; }

    // The steps of its life. Awake comes once, when the object is first active; a pooled object only goes through
    // OnDisable and OnEnable. Start comes before the first Update. Classes that do not override Update cost nothing in
    // a frame.
    virtual void OnAdded() {
    } // at once, on inactive objects too, before values are read: Owner().Require<RectTransform>()
    virtual void Awake() {}
    virtual void OnEnable() {}
    virtual void Start() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {} // only if there was an Awake

    // Children came, went, changed their order or were switched on or off.
    virtual void OnChildrenChanged() {}
    // Somebody set this object's position.
    virtual void OnMoved() {}

private:
    friend class Object;
    friend struct SceneFrame;
    friend class TreeCopy;

    void Wake();
    void Refresh(); // calls OnEnable or OnDisable when it has become due

    Object* owner = nullptr;
    const ComponentClass* type = nullptr;
    int updatePlace = -1, lateUpdatePlace = -1; // in the frame's lists
    bool switchedOn = true, awake = false, running = false, started = false;
};

// What is known of a component's class while the program runs.
struct ComponentClass {
    std::string_view Name;
    const std::type_info* Id;
    TypeGetter Fields;             // the field list
    void* (*FieldsOf)(Component&); // where the fields of that list begin
    Component* (*Create)();
    bool Starts, Updates, LateUpdates, HearsChildren, HearsMoves;

    static const ComponentClass* Find(std::string_view name); // null when no class of that name is registered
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
// A hook counts as overridden unless it is seen to be the empty one.
#define OVERRIDES(Hook)                                                                                                \
    !requires { requires std::is_same_v<decltype(&T::Hook), void (Component::*)()>; }
template<class T> ComponentClass DescribeComponentClass() {
    return {TypeName<T>(),
            &typeid(T),
            FieldListOf<T>(),
            &FieldsIn<T>,
            []() -> Component* { return new T(); },
            OVERRIDES(Start),
            OVERRIDES(Update),
            OVERRIDES(LateUpdate),
            OVERRIDES(OnChildrenChanged),
            OVERRIDES(OnMoved)};
}
#undef OVERRIDES

// The description of a class is compiled by whoever registers it; everybody else only knows that there is one, and the
// linker names the class that nobody has registered.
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

// For a class that no text names.
template<class T> const ComponentClass& DefineComponent() {
    (void)sizeof(Detail::DefineClass<T>);
    return ClassOf<T>();
}

// Text files may name these classes from now on, by their short names, and code may add them to objects.
template<class... T> void RegisterComponents() { (ComponentClass::Register(DefineComponent<T>()), ...); }

} // namespace Engine
