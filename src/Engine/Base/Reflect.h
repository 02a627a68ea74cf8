#pragma once
// Reflection: one `REFLECT` list per class serves CSV tables, JSON, templates, saves and analytics.
//
//     struct ResourceRecord {
//         std::string Id, Name;
//         bool HasCap = false;
//         REFLECT(ResourceRecord, Id, Name, HasCap)
//     };
//
// A COMPUTED(IsBusy(), Total()) list beside it names computed members, which are written but never read. A class with a
// method OnRead() gets that call after it was read from a file.
//
// Readers and writers work on the run-time description TypeOf<T>(), so they are compiled once and not for every class.

#include "Engine/Base/TypeName.h"

#include <typeindex>

namespace Engine {

struct TypeInfo;
class ImplementationList;
class Json;
struct DateTime;
struct TimeSpan;
struct Vector2;
struct Vector3;
struct Vector4;
struct Quaternion;
class Name;
struct Color;
struct Rect;
struct Bounds;
using TypeGetter = const TypeInfo& (*)(); // a function, so that a class can contain a list of itself

enum class Shape : uint8_t {
    Opaque, // only the name is known
    Bool,
    Int, // any width, signed or not
    Float,
    Text, // std::string, Name
    Enum,
    Class,  // has Fields; a std::pair is a class with Item1 and Item2
    List,   // std::vector, std::array, sets
    Map,    // keys and values, in the container's order
    Maybe,  // std::optional
    Shared, // std::shared_ptr, perhaps to a derived class
};

struct FieldInfo {
    std::string_view Name;
    uint32_t Offset = 0;
    TypeGetter Type = nullptr;
    // Copies the field from another object. Only set for classes with `static constexpr bool HasCopiedFields = true`:
    // compiling it for every table and save record would double the cost of reflection.
    void (*Assign)(void* to, const void* from) = nullptr;

    void* In(void* object) const { return static_cast<std::byte*>(object) + Offset; }
    const void* In(const void* object) const { return static_cast<const std::byte*>(object) + Offset; }
};

struct EnumName {
    std::string_view Name;
    int64_t Value = 0;
};

// Run-time description of a type. Only the functions that fit its Shape are set.
struct TypeInfo {
    std::string_view Name;
    Engine::Shape Shape = Engine::Shape::Opaque;
    uint32_t Size = 0, Align = 1;
    TypeKey Key = nullptr;

    void (*Construct)(void* at) = nullptr; // null if there is no default constructor
    void (*Destroy)(void* at) = nullptr;

    // Bool, Int, Enum, Float: out-of-range values saturate.
    int64_t (*GetInt)(const void*) = nullptr;
    void (*SetInt)(void*, int64_t) = nullptr;
    double (*GetFloat)(const void*) = nullptr;
    void (*SetFloat)(void*, double) = nullptr;
    bool Unsigned = false;
    std::span<const EnumName> EnumNames;

    // Text
    std::string_view (*GetText)(const void*) = nullptr;
    void (*SetText)(void*, std::string_view) = nullptr;

    // Class: fields, inherited ones first. CsvKey is the column that begins a record.
    std::vector<FieldInfo> Fields;
    std::string_view CsvKey;
    const FieldInfo* FindField(std::string_view name, bool ignoreCase = false) const;

    // List and Map
    using Visitor = void (*)(void* context, const void* key, void* value); // a list's key is null
    TypeGetter KeyType = nullptr, ElementType = nullptr;
    size_t (*Count)(const void*) = nullptr;
    void (*Visit)(void* container, void* context, Visitor) = nullptr;
    void (*Clear)(void*) = nullptr;
    // Moves `value` in; a map takes the key, too. False if a fixed-size list is full, or a set or map has the key.
    bool (*Insert)(void* container, void* key, void* value) = nullptr;

    // Maybe and Shared
    void* (*Target)(const void*) = nullptr; // the value inside, or null
    void* (*Emplace)(void*) = nullptr;      // constructs a default value inside; null for an abstract class
    void (*Reset)(void*) = nullptr;
    ImplementationList& (*Implementations)() = nullptr;           // Shared: classes that "$type" may name
    std::type_index (*DynamicType)(const void* target) = nullptr; // Shared to a polymorphic class
    const std::type_info* StaticType = nullptr;

    // Class: computed members, and the call of OnRead().
    using ComputedVisitor = void (*)(void* context, std::string_view name, const TypeInfo& type, const void* value);
    void (*VisitComputed)(const void* object, void* context, ComputedVisitor) = nullptr;
    void (*OnRead)(void*) = nullptr;

    // Types with a text form everywhere, such as dates. Reading returns false for an invalid text.
    std::string (*ToText)(const void*) = nullptr;
    bool (*FromText)(void*, std::string_view) = nullptr;
    // Custom JSON form; has priority over all others.
    void (*ToJson)(const void*, Json&) = nullptr;
    bool (*FromJson)(void*, const Json&) = nullptr;
};

template<class T> const TypeInfo& TypeOf();

// Calls f(key, value) for each element; a list's key is null.
template<class F> void VisitItems(const TypeInfo& type, void* container, F&& f) {
    type.Visit(container, &f, [](void* context, const void* key, void* value) {
        (*static_cast<std::remove_reference_t<F>*>(context))(key, value);
    });
}
template<class F> void VisitItems(const TypeInfo& type, const void* container, F&& f) {
    VisitItems(type, const_cast<void*>(container),
               [&](const void* key, void* value) { f(key, static_cast<const void*>(value)); });
}

// Owns a value of a type known only at run time. Readers fill it before it moves into a container.
class AnyValue {
public:
    explicit AnyValue(const TypeInfo& type)
        : type(type), memory(IsSmall() ? small : ::operator new(type.Size, std::align_val_t(type.Align))) {
        type.Construct(memory);
    }
    ~AnyValue() {
        type.Destroy(memory);
        if (!IsSmall()) ::operator delete(memory, std::align_val_t(type.Align));
    }
    AnyValue(const AnyValue&) = delete;
    void* Get() const { return memory; }

private:
    bool IsSmall() const { return type.Size <= sizeof(small) && type.Align <= alignof(std::max_align_t); }

    alignas(std::max_align_t) std::byte small[48];
    const TypeInfo& type;
    void* memory;
};

// Concrete classes that data may name in "$type" where a Base is expected.
struct Implementation {
    std::string Name; // "Full.Class.Name, Module"
    TypeGetter Type;
    std::type_index Id;
    void* (*Emplace)(void* sharedPointer); // constructs an object in a std::shared_ptr<Base> and returns its address
    const void* (*Cast)(const void* base); // casts the Base to the concrete object
};

class ImplementationList {
public:
    // Finds by full name, or by class name if it is unique.
    const Implementation* Find(std::string_view name) const;
    const Implementation* Find(std::type_index id) const;
    std::span<const Implementation> All() const { return list; }
    void Add(Implementation implementation); // adding it again does nothing; another class of the same name is an error

private:
    std::vector<Implementation> list;
};

template<class Base> class ImplementationsOf : public ImplementationList {
public:
    template<class Derived> ImplementationsOf& Add(std::string_view name) {
        static_assert(std::is_base_of_v<Base, Derived>);
        ImplementationList::Add({std::string(name), &TypeOf<Derived>, typeid(Derived),
                                 [](void* shared) -> void* {
                                     auto made = std::make_shared<Derived>();
                                     Derived* address = made.get();
                                     *static_cast<std::shared_ptr<Base>*>(shared) = std::move(made);
                                     return address;
                                 },
                                 [](const void* base) -> const void* {
                                     return static_cast<const Derived*>(static_cast<const Base*>(base));
                                 }});
        return *this;
    }
};
template<class Base> ImplementationsOf<Base>& Implementations() {
    static ImplementationsOf<Base> list;
    return list;
}

// ---- Macros

#define REFLECT(Type, ...)                                                                                             \
    using ReflectSelf = Type;                                                                                          \
    static constexpr std::string_view ReflectNames = #__VA_ARGS__;                                                     \
    template<class ReflectVisitor> decltype(auto) ReflectFields(ReflectVisitor&& visitor) {                            \
        return visitor(__VA_ARGS__);                                                                                   \
    }

#define REFLECT_DERIVED(Type, BaseType, ...)                                                                           \
    using ReflectBase = BaseType;                                                                                      \
    REFLECT(Type, __VA_ARGS__)

#define COMPUTED(...)                                                                                                  \
    static constexpr std::string_view ComputedNames = #__VA_ARGS__;                                                    \
    template<class ReflectVisitor> void ComputedValues(ReflectVisitor&& visitor) const { visitor(__VA_ARGS__); }

// At namespace scope, after the enum. Enumerators are named without the enum.
#define REFLECT_ENUM(Type, ...)                                                                                        \
    inline std::span<const Engine::EnumName> ReflectEnum(Type) {                                                       \
        using enum Type;                                                                                               \
        static const std::vector<Engine::EnumName> names =                                                             \
            Engine::Detail::NamesOfEnum<Type>(#__VA_ARGS__, {__VA_ARGS__});                                            \
        return names;                                                                                                  \
    }

namespace Detail {
std::vector<std::string_view> SplitNames(std::string_view names); // "A, B, C" → A, B, C
template<class T> std::vector<EnumName> NamesOfEnum(std::string_view names, std::initializer_list<T> values) {
    std::vector<EnumName> list;
    for (std::string_view name : SplitNames(names)) {
        list.push_back({name, static_cast<int64_t>(values.begin()[list.size()])});
    }
    return list;
}
} // namespace Detail

// A class without its own list uses that of its base.
template<class T>
concept Reflected = requires {
    typename T::ReflectSelf;
};
template<class T>
concept ReflectedEnum = std::is_enum_v<T> && requires(T value) {
    ReflectEnum(value);
};

// Name of an enumerator, or its number if it has none; and the value of either.
std::string EnumText(const TypeInfo& type, int64_t value);
std::optional<int64_t> EnumValue(const TypeInfo& type, std::string_view text);
template<ReflectedEnum T> std::string EnumText(T value) { return EnumText(TypeOf<T>(), static_cast<int64_t>(value)); }

namespace Detail {

template<class T>
concept TextLike = std::is_same_v<T, std::string> || std::is_same_v<T, Name>;
template<class T>
concept MapLike = requires {
    typename T::key_type;
    typename T::mapped_type;
};
template<class T>
concept SetLike = requires {
    typename T::key_type;
}
&&!MapLike<T>;
template<class T>
concept ListLike = requires(T list) {
    typename T::value_type;
    list.begin();
    list.size();
}
&&!MapLike<T> && !SetLike<T>;
template<class T> inline constexpr bool IsOptional = false;
template<class T> inline constexpr bool IsOptional<std::optional<T>> = true;
template<class T> inline constexpr bool IsShared = false;
template<class T> inline constexpr bool IsShared<std::shared_ptr<T>> = true;
template<class T> inline constexpr bool IsPair = false;
template<class A, class B> inline constexpr bool IsPair<std::pair<A, B>> = true;

template<class T> T SaturatedInt(int64_t value) {
    if constexpr (sizeof(T) < 8) {
        return static_cast<T>(std::clamp<int64_t>(value, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    } else {
        return static_cast<T>(value);
    }
}

template<class T> void DescribeNumber(TypeInfo& info) {
    info.GetInt = [](const void* at) { return static_cast<int64_t>(*static_cast<const T*>(at)); };
    info.GetFloat = [](const void* at) { return static_cast<double>(*static_cast<const T*>(at)); };
    if constexpr (std::is_floating_point_v<T>) {
        info.Shape = Shape::Float;
        info.SetInt = [](void* at, int64_t value) { *static_cast<T*>(at) = static_cast<T>(value); };
        info.SetFloat = [](void* at, double value) { *static_cast<T*>(at) = static_cast<T>(value); };
    } else {
        info.Shape = std::is_same_v<T, bool> ? Shape::Bool : Shape::Int;
        info.Unsigned = std::is_unsigned_v<T>;
        info.SetInt = [](void* at, int64_t value) { *static_cast<T*>(at) = SaturatedInt<T>(value); };
        info.SetFloat = [](void* at, double value) {
            int64_t whole = value >= 9.2e18    ? INT64_MAX
                            : value <= -9.2e18 ? INT64_MIN
                            : value == value   ? static_cast<int64_t>(value)
                                               : 0;
            *static_cast<T*>(at) = SaturatedInt<T>(whole);
        };
    }
}

std::string_view NextComputedName(std::string_view& rest); // "IsBusy(), Total()" → IsBusy

// Types described in Reflect.cpp, whose headers aren't included here: dates, vectors, colours.
template<class T> inline constexpr bool IsGroundType = false;
template<> inline constexpr bool IsGroundType<DateTime> = true;
template<> inline constexpr bool IsGroundType<TimeSpan> = true;
template<> inline constexpr bool IsGroundType<Vector2> = true;
template<> inline constexpr bool IsGroundType<Vector3> = true;
template<> inline constexpr bool IsGroundType<Vector4> = true;
template<> inline constexpr bool IsGroundType<Quaternion> = true;
template<> inline constexpr bool IsGroundType<Color> = true;
template<> inline constexpr bool IsGroundType<Rect> = true;
template<> inline constexpr bool IsGroundType<Bounds> = true;
void DescribeGroundType(TypeInfo& info);

void AddFields(TypeInfo& info, std::string_view names, std::initializer_list<FieldInfo> fields);

template<class Owner, class T> constexpr auto AssignerOf() -> void (*)(void*, const void*) {
    if constexpr (requires { Owner::HasCopiedFields; } && std::is_copy_assignable_v<T>) {
        return [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    } else {
        return nullptr;
    }
}

template<class T> void DescribeClass(TypeInfo& info) {
    info.Shape = Shape::Class;
    // Only member addresses are computed from this storage; it never holds an object.
    alignas(T) static std::byte storage[sizeof(T)];
    T& sample = *reinterpret_cast<T*>(storage);
    if constexpr (requires { typename T::ReflectBase; }) {
        if constexpr (!std::is_same_v<typename T::ReflectBase, T>) {
            auto* base = reinterpret_cast<std::byte*>(static_cast<typename T::ReflectBase*>(&sample));
            for (FieldInfo field : TypeOf<typename T::ReflectBase>().Fields) {
                field.Offset += static_cast<uint32_t>(base - storage);
                info.Fields.push_back(field);
            }
        }
    }
    sample.ReflectFields([&](auto&... fields) {
        AddFields(info, T::ReflectNames,
                  {{{},
                    static_cast<uint32_t>(reinterpret_cast<const std::byte*>(&fields) - storage),
                    &TypeOf<std::remove_cvref_t<decltype(fields)>>,
                    AssignerOf<T, std::remove_cvref_t<decltype(fields)>>()}...});
    });
    if constexpr (requires { T::CsvKey; }) info.CsvKey = T::CsvKey;
    if constexpr (requires(T & object) { object.OnRead(); })
        info.OnRead = [](void* at) { static_cast<T*>(at)->OnRead(); };
    if constexpr (requires { T::ComputedNames; }) {
        info.VisitComputed = [](const void* at, void* context, TypeInfo::ComputedVisitor visitor) {
            static_cast<const T*>(at)->ComputedValues([&](const auto&... values) {
                std::string_view rest = T::ComputedNames;
                (visitor(context, NextComputedName(rest), TypeOf<std::remove_cvref_t<decltype(values)>>(), &values),
                 ...);
            });
        };
    }
}

template<class T> void DescribeList(TypeInfo& info) {
    using Element = typename T::value_type;
    info.Shape = Shape::List;
    info.ElementType = &TypeOf<Element>;
    info.Count = [](const void* at) { return static_cast<const T*>(at)->size(); };
    info.Visit = [](void* at, void* context, TypeInfo::Visitor visitor) {
        for (auto&& item : *static_cast<T*>(at)) {
            if constexpr (std::is_same_v<T, std::vector<bool>>) {
                bool copy = item;
                visitor(context, nullptr, &copy);
            } else {
                visitor(context, nullptr, const_cast<Element*>(&item));
            }
        }
    };
    if constexpr (requires(T list) { list.clear(); }) info.Clear = [](void* at) { static_cast<T*>(at)->clear(); };
    if constexpr (SetLike<T>) {
        info.Insert = [](void* at, void*, void* value) {
            return static_cast<T*>(at)->insert(std::move(*static_cast<Element*>(value))).second;
        };
    } else if constexpr (requires(T list, Element e) { list.push_back(std::move(e)); }) {
        info.Insert = [](void* at, void*, void* value) {
            static_cast<T*>(at)->push_back(std::move(*static_cast<Element*>(value)));
            return true;
        };
    }
}

template<class T> void DescribeMap(TypeInfo& info) {
    using Key = typename T::key_type;
    using Value = typename T::mapped_type;
    info.Shape = Shape::Map;
    info.KeyType = &TypeOf<Key>;
    info.ElementType = &TypeOf<Value>;
    info.Count = [](const void* at) { return static_cast<const T*>(at)->size(); };
    info.Visit = [](void* at, void* context, TypeInfo::Visitor visitor) {
        for (auto&& [key, value] : *static_cast<T*>(at)) visitor(context, &key, const_cast<Value*>(&value));
    };
    info.Clear = [](void* at) { static_cast<T*>(at)->clear(); };
    info.Insert = [](void* at, void* key, void* value) {
        return static_cast<T*>(at)
            ->emplace(std::move(*static_cast<Key*>(key)), std::move(*static_cast<Value*>(value)))
            .second;
    };
}

template<class T> void DescribeShared(TypeInfo& info) {
    using Element = typename T::element_type;
    info.Shape = Shape::Shared;
    info.ElementType = &TypeOf<Element>;
    info.Target = [](const void* at) -> void* {
        return const_cast<std::remove_const_t<Element>*>(static_cast<const T*>(at)->get());
    };
    info.Reset = [](void* at) { static_cast<T*>(at)->reset(); };
    if constexpr (std::is_default_constructible_v<Element>) {
        info.Emplace = [](void* at) -> void* {
            *static_cast<T*>(at) = std::make_shared<Element>();
            return const_cast<std::remove_const_t<Element>*>(static_cast<T*>(at)->get());
        };
    }
    if constexpr (std::is_polymorphic_v<Element>) {
        info.Implementations = []() -> ImplementationList& { return Engine::Implementations<Element>(); };
        info.DynamicType = [](const void* target) {
            return std::type_index(typeid(*static_cast<const Element*>(target)));
        };
    }
}

// Describes how to read and write T. Specialise it for a type with a format of its own.
template<class T> struct Describer {
    static void Describe(TypeInfo& info) {
        if constexpr (std::is_arithmetic_v<T>) {
            DescribeNumber<T>(info);
        } else if constexpr (std::is_enum_v<T>) {
            DescribeNumber<std::underlying_type_t<T>>(info);
            info.Shape = Shape::Enum;
            if constexpr (ReflectedEnum<T>) info.EnumNames = ReflectEnum(T{});
        } else if constexpr (IsGroundType<T>) {
            DescribeGroundType(info);
        } else if constexpr (TextLike<T>) {
            info.Shape = Shape::Text;
            info.GetText = [](const void* at) { return std::string_view(*static_cast<const T*>(at)); };
            info.SetText = [](void* at, std::string_view text) { *static_cast<T*>(at) = text; };
        } else if constexpr (Reflected<T>) {
            DescribeClass<T>(info);
        } else if constexpr (IsPair<T>) {
            info.Shape = Shape::Class;
            info.Fields = {{"Item1", offsetof(T, first), &TypeOf<typename T::first_type>},
                           {"Item2", offsetof(T, second), &TypeOf<typename T::second_type>}};
        } else if constexpr (IsOptional<T>) {
            info.Shape = Shape::Maybe;
            info.ElementType = &TypeOf<typename T::value_type>;
            info.Target = [](const void* at) -> void* {
                auto& value = *static_cast<T*>(const_cast<void*>(at));
                return value ? &*value : nullptr;
            };
            info.Emplace = [](void* at) -> void* { return &static_cast<T*>(at)->emplace(); };
            info.Reset = [](void* at) { static_cast<T*>(at)->reset(); };
        } else if constexpr (IsShared<T>) {
            DescribeShared<T>(info);
        } else if constexpr (MapLike<T>) {
            DescribeMap<T>(info);
        } else if constexpr (ListLike<T> || SetLike<T>) {
            DescribeList<T>(info);
        }
    }
};

template<class T> void DescribeType(TypeInfo& info) {
    info.Name = TypeName<T>();
    info.Size = sizeof(T);
    info.Align = alignof(T);
    info.Key = KeyOf<T>();
    info.StaticType = &typeid(T);
    if constexpr (std::is_default_constructible_v<T>) info.Construct = [](void* at) { new (at) T(); };
    if constexpr (std::is_destructible_v<T>) info.Destroy = [](void* at) { static_cast<T*>(at)->~T(); };
    Describer<T>::Describe(info);
}
const TypeInfo& NewTypeInfo(void (*describe)(TypeInfo&)); // lives until the program ends

} // namespace Detail

template<class T> const TypeInfo& TypeOf() {
    static const TypeInfo& info = Detail::NewTypeInfo(&Detail::DescribeType<T>);
    return info;
}

// Instantiated once in Reflect.cpp, since almost every file needs them.
extern template const TypeInfo& TypeOf<bool>();
extern template const TypeInfo& TypeOf<int>();
extern template const TypeInfo& TypeOf<int64_t>();
extern template const TypeInfo& TypeOf<float>();
extern template const TypeInfo& TypeOf<double>();
extern template const TypeInfo& TypeOf<std::string>();
extern template const TypeInfo& TypeOf<std::vector<std::string>>();
extern template const TypeInfo& TypeOf<Name>();
extern template const TypeInfo& TypeOf<DateTime>();
extern template const TypeInfo& TypeOf<Vector2>();
extern template const TypeInfo& TypeOf<Vector3>();
extern template const TypeInfo& TypeOf<Color>();

} // namespace Engine
