#pragma once
// How the container finds out what a constructor asks for: it offers arguments that turn into whatever is wanted.
// The compiler picks the type, and that type's key finds the object.

#include "Engine/Base/Error.h"
#include "Engine/Base/TypeName.h"

namespace Engine {

class Container;

// A service that is found when it is first used. Two classes that need each other take one of them so.
template<class T> class Lazy {
public:
    explicit Lazy(Container& container) : container(&container) {}
    T& Get() const;
    T& operator*() const { return Get(); }
    T* operator->() const { return &Get(); }

private:
    Container* container;
    mutable T* found = nullptr;
};

namespace Detail {

// The compiled side, in Container.cpp.
void* FindObject(Container& container, TypeKey type, bool optional);
std::shared_ptr<void> FindShared(Container& container, TypeKey type);
std::vector<std::shared_ptr<void>> FindAll(Container& container, TypeKey type);

// One for each form that a parameter may have.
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
        // A list can be bound as a whole, sorted or filtered.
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

// What the caller of Create gives along. Each thing is used once, by the first parameter that it fits.
template<class... Given> struct GivenArguments {
    std::tuple<Given&...> Values;
    std::array<bool, sizeof...(Given) + 1> Used{};

    template<class T> static constexpr bool Has = ((Fits<std::remove_const_t<Given>, T> || Becomes<Given&, T>) || ...);

    template<class T> T* Take(std::shared_ptr<void>& held) {
        T* taken = nullptr;
        auto each = [&]<size_t... I>(auto pick, std::index_sequence<I...>) {
            ((taken || Used[I] || !(taken = pick(std::get<I>(Values))) || (Used[I] = true)), ...);
        };
        constexpr auto all = std::index_sequence_for<Given...>();
        each(
            [&]<class From>(From& from) -> T* {
                if constexpr (!Fits<std::remove_const_t<From>, T>) {
                    return nullptr;
                } else if constexpr (std::is_const_v<From>) {
                    return static_cast<T*>((held = std::make_shared<std::remove_const_t<From>>(from)).get());
                } else {
                    return &from;
                }
            },
            all);
        each(
            [&]<class From>(From& from) -> T* {
                if constexpr (Becomes<From&, T>) return static_cast<T*>((held = std::make_shared<T>(from)).get());
                return nullptr;
            },
            all);
        return taken;
    }
};

// Turns into any parameter of Owner's constructor, but not into an Owner: copying is no way to make a service.
template<class Owner, class Extras> struct Argument {
    Container& container;
    Extras& extras;
    mutable std::shared_ptr<void> held{}; // what is passed by value lives here until the constructor has run

    template<class T>
    requires((IsService<std::remove_const_t<T>> ||
              Extras::template Has<std::remove_const_t<T>>)&&!std::is_same_v<std::remove_const_t<T>, Owner>)
    operator T&() const {
        using Plain = std::remove_const_t<T>;
        if constexpr (Extras::template Has<Plain>) {
            if (Plain* given = extras.template Take<Plain>(held)) return *given;
        }
        if constexpr (!IsService<Plain>) {
            throw Error("{0} takes more values of one type than it was given", TypeName<Owner>());
        } else if constexpr (std::is_reference_v<decltype(Wanted<Plain>::Get(container))>) {
            return Wanted<Plain>::Get(container);
        } else {
            auto value = std::make_shared<Plain>(Wanted<Plain>::Get(container));
            held = value;
            return *value;
        }
    }
};

template<class T, class Extras, size_t... I> constexpr bool TakesArguments(std::index_sequence<I...>) {
    return requires(Container & container, Extras & extras) {
        T{(void(I), Argument<T, Extras>{container, extras})...};
    };
}

// A class's longest constructor is the one that counts; a plain struct of references is filled as far as it must be.
inline constexpr int MostParameters = 20;
template<class T, class Extras, int N> constexpr int CountParameters() {
    constexpr bool plain = std::is_aggregate_v<T>;
    if constexpr (N < 0 || N > MostParameters) {
        return -1;
    } else if constexpr (TakesArguments<T, Extras>(std::make_index_sequence<N>())) {
        return N;
    } else {
        return CountParameters < T, Extras, plain ? N + 1 : N - 1 > ();
    }
}
template<class T, class... Given> inline constexpr int ParameterCount =
    CountParameters<T, GivenArguments<Given...>, std::is_aggregate_v<T> ? int(sizeof...(Given)) : MostParameters>();

template<class T, class... Given> T* Construct(Container& container, Given&... given) {
    constexpr int count = ParameterCount<T, Given...>;
    static_assert(count >= int(sizeof...(Given)), "No constructor takes these arguments and services");
    GivenArguments<Given...> extras{{given...}};
    return [&]<size_t... I>(std::index_sequence<I...>) {
        return new T{(void(I), Argument<T, GivenArguments<Given...>>{container, extras})...};
    }
    (std::make_index_sequence<count>());
}

template<class T, class Class, class... Parameters>
void CallWithServices(Container& container, T& object, void (Class::*method)(Parameters...)) {
    GivenArguments<> none;
    (object.*method)((void(sizeof(std::type_identity<Parameters>)), Argument<T, GivenArguments<>>{container, none})...);
}

} // namespace Detail
} // namespace Engine
