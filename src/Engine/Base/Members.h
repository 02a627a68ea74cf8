#pragma once
// Compile-time reflection of plain structs, without a field list. The ECS uses it to find the entities that a component
// refers to, so no component has to declare them.

#include "Engine/Base/Reflect.h"

namespace Engine {

namespace Detail {

struct AnyMember {
    size_t place;
    template<class T> operator T() const;
};

template<class T, size_t... I> constexpr bool TakesMembers(std::index_sequence<I...>) {
    return requires { T{AnyMember{I}...}; };
}

template<class T, size_t N = 0> constexpr size_t CountMembers() {
    if constexpr (TakesMembers<T>(std::make_index_sequence<N + 1>())) {
        return CountMembers<T, N + 1>();
    } else {
        return N;
    }
}

} // namespace Detail

// Calls f(member...) with references to all members of a plain struct, also to those missing in its REFLECT list. Other
// classes, and those with a base, are read through their REFLECT lists.
template<class T, class F> constexpr decltype(auto) WithMembers(T& value, F&& f) {
    using Plain = std::remove_const_t<T>;
    if constexpr (requires { requires Reflected<typename Plain::ReflectBase>; }) {
        return WithMembers(static_cast<typename Plain::ReflectBase&>(const_cast<Plain&>(value)),
                           [&](auto&... inherited) -> decltype(auto) {
                               return const_cast<Plain&>(value).ReflectFields(
                                   [&](auto&... own) -> decltype(auto) { return f(inherited..., own...); });
                           });
    } else if constexpr (Reflected<Plain> && !std::is_aggregate_v<Plain>) {
        return const_cast<Plain&>(value).ReflectFields(f);
    } else {
        constexpr size_t count = Detail::CountMembers<Plain>();
        static_assert(count <= 20, "Make this struct of smaller ones: only 20 members can be told apart");
#define MEMBERS(N, ...)                                                                                                \
    else if constexpr (count == N) {                                                                                   \
        auto& [__VA_ARGS__] = value;                                                                                   \
        return f(__VA_ARGS__);                                                                                         \
    }
        if constexpr (count == 0) return f();
        MEMBERS(1, a)
        MEMBERS(2, a, b)
        MEMBERS(3, a, b, c)
        MEMBERS(4, a, b, c, d)
        MEMBERS(5, a, b, c, d, e)
        MEMBERS(6, a, b, c, d, e, g)
        MEMBERS(7, a, b, c, d, e, g, h)
        MEMBERS(8, a, b, c, d, e, g, h, i)
        MEMBERS(9, a, b, c, d, e, g, h, i, j)
        MEMBERS(10, a, b, c, d, e, g, h, i, j, k)
        MEMBERS(11, a, b, c, d, e, g, h, i, j, k, l)
        MEMBERS(12, a, b, c, d, e, g, h, i, j, k, l, m)
        MEMBERS(13, a, b, c, d, e, g, h, i, j, k, l, m, n)
        MEMBERS(14, a, b, c, d, e, g, h, i, j, k, l, m, n, o)
        MEMBERS(15, a, b, c, d, e, g, h, i, j, k, l, m, n, o, p)
        MEMBERS(16, a, b, c, d, e, g, h, i, j, k, l, m, n, o, p, q)
        MEMBERS(17, a, b, c, d, e, g, h, i, j, k, l, m, n, o, p, q, r)
        MEMBERS(18, a, b, c, d, e, g, h, i, j, k, l, m, n, o, p, q, r, s)
        MEMBERS(19, a, b, c, d, e, g, h, i, j, k, l, m, n, o, p, q, r, s, t)
        MEMBERS(20, a, b, c, d, e, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u)
#undef MEMBERS
    }
}

} // namespace Engine
