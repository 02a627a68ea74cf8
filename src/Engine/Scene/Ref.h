#pragma once
// Weak reference to an object or component, which may be destroyed at any time.
//
//     Ref<Button> closeButton;                 // in the REFLECT list of a component: bound by its name
//     if (closeButton) closeButton->Press();   // null as soon as the button, or a parent object, is destroyed
//
// `->` still works on a destroyed object until the end of the frame, so that the code of a closing screen needs no
// checks. After that it throws an Error.

#include "Engine/Base/Error.h"
#include "Engine/Base/Reflect.h"

namespace Engine {

// Base class of what a Ref can point to: objects and components.
class Living {
public:
    Living() = default;
    Living(const Living&) = delete;
    Living& operator=(const Living&) = delete;
    virtual ~Living();

    // False as soon as it is destroyed.
    bool IsAlive() const { return alive; }

private:
    template<class> friend class Ref;
    friend class Object;
    struct Mark {
        uint64_t Number = 0; // even; odd while its owner is being destroyed
    };

    void Die() const;
    Mark& GetMark() const;

    friend class TreeCopy;
    mutable Mark* mark = nullptr;   // created for the first Ref
    mutable Living* twin = nullptr; // its copy, while the tree is being copied
    mutable bool alive = true;
};

template<class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T& target) : Ref(&target) {}
    Ref(T* target) : target(target) {
        if (!target) return;
        const Living* living;
        if constexpr (std::is_base_of_v<Living, T>)
            living = target;
        else
            living = dynamic_cast<const Living*>(target);
        mark = &living->GetMark();
        number = mark->Number & ~uint64_t(1);
    }
    template<class Derived>
    requires(!std::is_same_v<Derived, T> && std::is_convertible_v<Derived*, T*>) Ref(const Ref<Derived>& other)
        : target(other.target), mark(other.mark), number(other.number) {}

    T* Get() const { return mark && mark->Number == number ? target : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    operator T*() const { return Get(); }
    T* operator->() const {
        if (!mark || (mark->Number & ~uint64_t(1)) != number) Fail();
        return target;
    }
    T& operator*() const { return *operator->(); }
    bool operator==(const Ref& other) const { return Get() == other.Get(); }
    bool operator==(const T* other) const { return Get() == other; }
    bool operator==(std::nullptr_t) const { return !Get(); }

private:
    template<class> friend class Ref;
    [[noreturn]] void Fail() const {
        throw Error(mark ? "A {0} is used after it was destroyed" : "A {0} is used that nobody has set", TypeName<T>());
    }

    T* target = nullptr;
    Living::Mark* mark = nullptr;
    uint64_t number = 0;
};

// Type-erased access to a Ref field, for binding by templates.
struct RefType {
    std::string_view TargetName;
    Living* (*Get)(const void* ref);
    bool (*Set)(void* ref, Living* target); // false if the target is of another class
};
const RefType* FindRefType(const TypeInfo& type); // null if the type is no Ref
bool HoldsRefs(const TypeInfo& type);             // true for types that contain a Ref at any depth

class Component;
struct ComponentClass;
template<class T> const ComponentClass& ClassOf();

namespace Detail {
void AddRefType(TypeKey key, const RefType& type);
void MeetComponentClass(const ComponentClass& type);

template<class T> struct Describer<Ref<T>> {
    static void Describe(TypeInfo& info) {
        AddRefType(info.Key, {TypeName<T>(),
                              [](const void* ref) -> Living* {
                                  return dynamic_cast<Living*>(static_cast<const Ref<T>*>(ref)->Get());
                              },
                              [](void* ref, Living* target) {
                                  T* found = dynamic_cast<T*>(target);
                                  if (found || !target) *static_cast<Ref<T>*>(ref) = found;
                                  return found || !target;
                              }});
        // A view without a template file gets a widget for each field, which needs the field's component class.
        if constexpr (std::is_base_of_v<Component, T> && std::is_default_constructible_v<T>)
            MeetComponentClass(ClassOf<T>());
    }
};
} // namespace Detail

} // namespace Engine
