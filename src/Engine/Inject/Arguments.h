#pragma once
// How the container learns what a constructor wants: it passes arguments that convert to any type. The compiler picks
// the type of each parameter, and that type's key finds the object.

#include "Engine/Base/Error.h"
#include "Engine/Base/TypeName.h"

namespace Engine {

class Container;

// Reference to a service that is resolved on first use. Breaks the cycle between two classes that need each other.
template<class T> class Lazy {
public:
    Lazy() = default; // for members of components, which are set in OnConstructed
    explicit Lazy(Container& container) : container(&container) {}
    T& Get() const;
    T& operator*() const { return Get(); }
    T* operator->() const { return &Get(); }

private:
    Container* container = nullptr;
    mutable T* found = nullptr;
};

namespace Detail {

// Compiled part, in Container.cpp.
void* FindObject(Container& container, TypeKey type, bool optional);
std::shared_ptr<void> FindShared(Container& container, TypeKey type);
std::vector<std::shared_ptr<void>> FindAll(Container& container, TypeKey type);

// How to resolve each form of parameter: T&, T*, std::shared_ptr<T>, a list, Lazy<T>.
template<class T> struct Wanted {
    static T& Get(Container& container) { return *static_cast<T*>(FindObject(container, KeyOf<T>(), false)); }
};
template<class T> struct Wanted<T*> {
    static T* Get(Container& container) { return static_cast<T*>(FindObject(container, KeyOf<T>(), true)); }
};
template<class T> struct Wanted<std::shared_ptr<T>> {
    static std::shared_ptr<T> Get(Container& container) {
        return std::static_pointer_cast<T>(FindShared(container, KeyOf<T>()));
    }
};
template<class T> struct Wanted<std::vector<std::shared_ptr<T>>> {
    using List = std::vector<std::shared_ptr<T>>;
    static List Get(Container& container) {
        // A list may also be bound as a whole, for example sorted or filtered.
        if (auto* whole = static_cast<List*>(FindObject(container, KeyOf<List>(), true))) return *whole;
        List list;
        for (auto& object : FindAll(container, KeyOf<T>())) list.push_back(std::static_pointer_cast<T>(object));
        return list;
    }
};
template<class T> struct Wanted<Lazy<T>> {
    static Lazy<T> Get(Container& container) { return Lazy<T>(container); }
};

// Numbers and texts are never services.
template<class T> inline constexpr bool IsService = std::is_class_v<T>;
template<class T> inline constexpr bool IsService<T*> = std::is_class_v<T>;
template<> inline constexpr bool IsService<std::string> = false;
template<> inline constexpr bool IsService<std::string_view> = false;
template<class F> inline constexpr bool IsService<std::function<F>> = false;
template<class T> inline constexpr bool IsSharedPointer = false;
template<class T> inline constexpr bool IsSharedPointer<std::shared_ptr<T>> = true;

template<class From, class To>
concept Fits = std::is_same_v<From, To> ||(std::is_class_v<From>&& std::is_base_of_v<To, From>);
template<class From, class To>
concept Becomes = (!std::is_class_v<To> || !IsService<To> || IsSharedPointer<To>)&&std::is_convertible_v<From, To>;

// One constructor call. Arguments passed by value live here until it has run.
struct Call {
    explicit Call(Container& container) : Services(container) {}
    ~Call();
    void* Keep(std::shared_ptr<void> value);
    template<class T> T& Hold(T value) { return *static_cast<T*>(Keep(std::make_shared<T>(std::move(value)))); }

    Container& Services;
    std::vector<std::shared_ptr<void>> Kept;
};

template<class T> T& Provide(Call& call) {
    if constexpr (std::is_reference_v<decltype(Wanted<T>::Get(call.Services))>) {
        return Wanted<T>::Get(call.Services);
    } else {
        return call.Hold(Wanted<T>::Get(call.Services));
    }
}

// A constructor call with arguments given to Create. Each is used once, for the first parameter that it fits.
template<class... Given> struct CallWith : Call {
    CallWith(Container& container, Given&... given) : Call(container), Values(given...) {}

    std::tuple<Given&...> Values;
    std::array<bool, sizeof...(Given)> Used{};

    template<class T> static constexpr bool Has = ((Fits<std::remove_const_t<Given>, T> || Becomes<Given&, T>) || ...);

    template<class T> T& Take() {
        T* taken = nullptr;
        auto each = [&]<size_t... I>(auto pick, std::index_sequence<I...>) {
            ((taken || Used[I] || !(taken = pick(std::get<I>(Values))) || (Used[I] = true)), ...);
        };
        auto fitting = [&]<class From>(From& from) -> T* {
            if constexpr (!Fits<std::remove_const_t<From>, T>) {
                return nullptr;
            } else if constexpr (std::is_const_v<From>) {
                return &this->Hold(std::remove_const_t<From>(from));
            } else {
                return &from;
            }
        };
        auto becoming = [&]<class From>(From& from) -> T* {
            if constexpr (Becomes<From&, T>) return &this->Hold(T(from));
            return nullptr;
        };
        each(fitting, std::index_sequence_for<Given...>());
        each(becoming, std::index_sequence_for<Given...>());
        if (taken) return *taken;
        if constexpr (IsService<T>) return Provide<T>(*this);
        throw Error("More values of one type are wanted than are given");
    }
};
template<> struct CallWith<> : Call {
    using Call::Call;
    template<class T> static constexpr bool Has = false;
};

// Converts to any parameter type of Owner's constructors except Owner itself, which would select the copy constructor.
template<class Owner, class Source> struct Argument {
    Source& source;

    template<class T, class Plain = std::remove_const_t<T>>
    requires(!std::is_same_v<Plain, Owner> && (IsService<Plain> || Source::template Has<Plain>)) operator T&() const {
        if constexpr (Source::template Has<Plain>) {
            return source.template Take<Plain>();
        } else {
            return Provide<Plain>(source);
        }
    }
};

template<class T, class Source, size_t... I> constexpr bool TakesArguments(std::index_sequence<I...>) {
    return requires(Argument<T, Source> argument) { T{(void(I), argument)...}; };
}

// The constructor with the most parameters is used. A plain struct of references is filled as far as necessary.
inline constexpr int MostParameters = 20;
template<class T, class Source, int Step, int N> constexpr int CountParameters() {
    if constexpr (N < 0 || N > MostParameters) {
        return -1;
    } else if constexpr (TakesArguments<T, Source>(std::make_index_sequence<N>())) {
        return N;
    } else {
        return CountParameters<T, Source, Step, N + Step>();
    }
}
template<class T, class... Given>
inline constexpr int ParameterCount = std::is_aggregate_v<T>
                                          ? CountParameters<T, CallWith<Given...>, 1, int(sizeof...(Given))>()
                                          : CountParameters<T, CallWith<Given...>, -1, MostParameters>();

template<class T, class Source, size_t... I> T* ConstructFrom(Source& source, std::index_sequence<I...>) {
    return new T{(void(I), Argument<T, Source>{source})...};
}
template<class T, class... Given> T* Construct(Container& container, Given&... given) {
    constexpr int count = ParameterCount<T, Given...>;
    static_assert(count >= int(sizeof...(Given)), "No constructor takes these arguments and services");
    CallWith<Given...> source(container, given...);
    return ConstructFrom<T>(source, std::make_index_sequence<count>());
}

template<class T, class Class, class... Parameters>
void CallWithServices(Container& container, T& object, void (Class::*method)(Parameters...)) {
    CallWith<> source(container);
    (object.*method)((void(sizeof(std::type_identity<Parameters>)), Argument<T, CallWith<>>{source})...);
}

} // namespace Detail
} // namespace Engine
