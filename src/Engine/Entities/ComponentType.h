#pragma once
// Run-time description of a component type: its kind, how to move and copy it, and which entities it refers to. Each
// type has an id that is constant within a run, so data can refer to components by id.

#include "Engine/Base/Members.h"
#include "Engine/Entities/Entity.h"

namespace Engine {

using ComponentId = uint16_t; // 0: none
inline constexpr size_t MaxComponentTypes = 4096;

using EntityVisitor = void (*)(void* context, Entity& entity);

struct ComponentType {
    ComponentId Id = 0;
    std::string_view Name;
    TypeKey Key = nullptr;
    uint32_t Size = 0; // 0 for tags
    bool IsEnableable = false, IsCleanup = false, IsBuffer = false, IsObject = false;
    bool IsTrivial = false; // memcpy moves it, and it needs no destructor

    void (*Construct)(void* to) = nullptr;
    void (*Move)(void* to, void* from) = nullptr;       // constructs `to`; the caller destroys `from`
    void (*Copy)(void* to, const void* from) = nullptr; // constructs `to`; null if the type isn't copyable
    void (*Destroy)(void* at) = nullptr;
    void (*VisitEntities)(void* at, void* context, EntityVisitor) = nullptr; // null if it refers to no entities

    static const ComponentType& Of(ComponentId id);
    static ComponentId Count();
};

namespace Detail {

template<class T> struct KindOf { using Type = Data; };
template<class T>
requires requires { typename T::Kind; }
struct KindOf<T> {
    using Type = typename T::Kind;
};
template<class T, class Kind> inline constexpr bool HasKind = std::is_same_v<typename KindOf<T>::Type, Kind>;

template<class T> inline constexpr bool IsBufferType = false;
template<class T> inline constexpr bool IsBufferType<Buffer<T>> = true;

ComponentId Register(ComponentType type);

} // namespace Detail

template<class T> inline constexpr bool IsBufferElement =
    Detail::HasKind<T, BufferElement> || Detail::HasKind<T, CleanupBuffer>;
template<class T> inline constexpr bool IsSharedObject =
    Detail::HasKind<T, SharedObject> || Detail::HasKind<T, CleanupObject>;
template<class T> inline constexpr bool IsEnableable = Detail::HasKind<T, Enableable>;
template<class T> inline constexpr bool IsTag = std::is_empty_v<T> && !IsBufferElement<T> && !IsSharedObject<T>;

namespace Detail {

template<class T> struct StorageOf { using Type = T; };
template<class T>
requires IsBufferElement<T>
struct StorageOf<T> {
    using Type = Buffer<T>;
};
template<class T>
requires IsSharedObject<T>
struct StorageOf<T> {
    using Type = std::shared_ptr<T>;
};

template<class T> constexpr bool HoldsEntities();
template<class... Members> struct TypesOfMembers {
    static constexpr bool HoldEntities() { return (HoldsEntities<std::remove_const_t<Members>>() || ...); }
};

// True if T contains entities, also within nested structs and containers. Classes with private members contain none,
// unless they have a function `VisitEntities(visitor)`.
template<class T> constexpr bool HoldsEntities() {
    if constexpr (std::is_same_v<T, Entity> || requires(T value) { value.VisitEntities([](Entity&) {}); }) {
        return true;
    } else if constexpr (!std::is_class_v<T>) {
        return false;
    } else if constexpr (IsBufferType<T> || ListLike<T>) {
        return HoldsEntities<typename T::value_type>();
    } else if constexpr (IsOptional<T>) {
        return HoldsEntities<typename T::value_type>();
    } else if constexpr (Reflected<T> || (std::is_aggregate_v<T> && !std::is_empty_v<T>)) {
        using Types = decltype(WithMembers(std::declval<T&>(),
                                           []<class... Members>(Members&...) { return TypesOfMembers<Members...>(); }));
        return Types::HoldEntities();
    } else {
        return false;
    }
}

template<class T, class F> void ForEachEntity(T& value, F&& f) {
    if constexpr (!HoldsEntities<T>()) {
        return;
    } else if constexpr (std::is_same_v<T, Entity>) {
        f(value);
    } else if constexpr (requires { value.VisitEntities(f); }) {
        value.VisitEntities(f);
    } else if constexpr (IsOptional<T>) {
        if (value) ForEachEntity(*value, f);
    } else if constexpr (IsBufferType<T> || ListLike<T>) {
        for (auto& item : value) ForEachEntity(item, f);
    } else {
        WithMembers(value, [&](auto&... members) { (ForEachEntity(members, f), ...); });
    }
}

template<class T> ComponentType DescribeComponent() {
    using Stored = typename StorageOf<T>::Type;
    ComponentType type;
    type.Name = TypeName<T>();
    type.Key = KeyOf<T>();
    type.Size = IsTag<T> ? 0 : sizeof(Stored);
    type.IsEnableable = IsEnableable<T>;
    type.IsCleanup = HasKind<T, Cleanup> || HasKind<T, CleanupBuffer> || HasKind<T, CleanupObject>;
    type.IsBuffer = IsBufferElement<T>;
    type.IsObject = IsSharedObject<T>;
    type.IsTrivial = std::is_trivially_copyable_v<Stored>;
    static_assert(alignof(Stored) <= 16);
    if constexpr (!IsTag<T>) {
        if constexpr (std::is_default_constructible_v<Stored>) type.Construct = [](void* to) { new (to) Stored(); };
        type.Move = [](void* to, void* from) { new (to) Stored(std::move(*static_cast<Stored*>(from))); };
        if constexpr (std::is_copy_constructible_v<Stored> &&
                      (!IsBufferElement<T> || std::is_copy_constructible_v<T>)) {
            type.Copy = [](void* to, const void* from) { new (to) Stored(*static_cast<const Stored*>(from)); };
        }
        type.Destroy = [](void* at) { static_cast<Stored*>(at)->~Stored(); };
        if constexpr (!IsSharedObject<T> && HoldsEntities<Stored>()) {
            type.VisitEntities = [](void* at, void* context, EntityVisitor visitor) {
                ForEachEntity(*static_cast<Stored*>(at), [&](Entity& entity) { visitor(context, entity); });
            };
        }
    }
    return type;
}

template<class T> struct Registered { static const ComponentId Id; };
template<class T> const ComponentId Registered<T>::Id = Register(DescribeComponent<T>());

} // namespace Detail

template<class T> using StoredAs = typename Detail::StorageOf<T>::Type;
// Ids are assigned in the order in which types are registered at program start.
template<class T> ComponentId ComponentIdOf() { return Detail::Registered<std::remove_const_t<T>>::Id; }

} // namespace Engine
