#pragma once
// How one object knows another that may go at any time: a cell its list, a follower its hero.
//
//     Ref<Button> closeButton;                 // as a reflected field of a component it is bound by its name
//     if (closeButton) closeButton->Press();   // none as soon as the button, or an object above it, is destroyed
//
// Until the end of the frame in which it went, a destroyed thing still answers to `->`, so that the last steps of a
// dying screen need no tests. After that `->` throws an Error.

#include "Engine/Base/Error.h"
#include "Engine/Base/Reflect.h"

namespace Engine {

// What a Ref can point to: objects and their components.
class Living {
public:
    Living() = default;
    Living(const Living&) = delete;
    Living& operator=(const Living&) = delete;
    virtual ~Living();

    // False from the moment in which it is destroyed.
    bool IsAlive() const { return alive; }

private:
    template<class> friend class Ref;
    friend class Object;
    struct Mark {
        uint64_t Number = 0; // even; odd while its owner is dying
    };

    void Die() const;
    Mark& GetMark() const;

    friend class TreeCopy;
    mutable Mark* mark = nullptr;   // made for the first Ref
    mutable Living* twin = nullptr; // its copy, while a tree is copied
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

// What templates need to know of a Ref field to bind it.
struct RefType {
    std::string_view TargetName;
    Living* (*Get)(const void* ref);
    bool (*Set)(void* ref, Living* target); // false when the target is of another class
};
const RefType* FindRefType(const TypeInfo& type); // null when it is no Ref
bool HoldsRefs(const TypeInfo& type);             // at any depth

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
        // A view without a file gets a widget for each of its fields, so their classes must be known.
        if constexpr (std::is_base_of_v<Component, T> && std::is_default_constructible_v<T>)
            MeetComponentClass(ClassOf<T>());
    }
};
} // namespace Detail

} // namespace Engine
