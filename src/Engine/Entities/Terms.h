#pragma once
// Query terms: parameters of a ForEach function select components, terms in front of it add conditions:
//
//     ForEach<Without<DeadTag>, Changed<Health>>([&](Entity who, const Health& health, Switch<Burning> burning) { … });
//
// Parameters: Entity · `const T&` to read · `T&` to write · `Buffer<T>&` · `T*` or `const T*`, null if missing ·
// `Switch<T>` for the on/off bit. A component taken by reference must be on, unless Off or Present say otherwise.

#include "Engine/Entities/Query.h"

namespace Engine {

template<class... T> struct With {};    // present and on
template<class... T> struct Without {}; // absent or off
template<class... T> struct Off {};     // present but off
template<class... T> struct Present {}; // present, on or off
template<class... T> struct Changed {}; // written, or newly matching, since this loop last ran
struct IncludeDisabled {};
struct IncludeTemplates {};
// Runs the loop on several threads. Only for functions that access nothing but their own entity.
struct Parallel {};

// The on/off bit of the visited entity's component.
template<class T> class Switch {
public:
    Switch(Column& column, uint32_t index, uint32_t stamp) : column(column), index(index), stamp(stamp) {}
    void On() { Set(true); }
    void Off() { Set(false); }
    void Set(bool on) {
        if (column.Switch(index, on) && column.Tracked()) column.Stamp(index, stamp);
    }
    explicit operator bool() const { return column.IsOn(index); }

private:
    Column& column;
    uint32_t index, stamp;
};

namespace Detail {

template<class V> struct ComponentOfValue { using Type = V; };
template<class T> struct ComponentOfValue<Buffer<T>> { using Type = T; };
template<class T> struct ComponentOfValue<std::shared_ptr<T>> { using Type = T; };

// How ForEach passes a component: buffers as Buffer<T>, shared objects as T.
template<class T> struct SeenAs { using Type = T; };
template<class T>
requires IsBufferElement<T>
struct SeenAs<T> {
    using Type = Buffer<T>;
};

// Adds the conditions of one term to a query.
template<class Term> struct TermReader;
#define TERM(Name)                                                                                                     \
    template<class... T> struct TermReader<Name<T...>> {                                                               \
        static void Read(QueryTerms& terms) { (terms.Name.push_back(ComponentIdOf<T>()), ...); }                       \
    };
TERM(With)
TERM(Without)
TERM(Off)
TERM(Present)
TERM(Changed)
#undef TERM
template<> struct TermReader<IncludeDisabled> {
    static void Read(QueryTerms& terms) { terms.WithDisabled = true; }
};
template<> struct TermReader<IncludeTemplates> {
    static void Read(QueryTerms& terms) { terms.WithTemplates = true; }
};
template<> struct TermReader<Parallel> {
    static void Read(QueryTerms&) {}
};

void Require(QueryTerms& terms, ComponentId id, bool mustBeOn); // unless a term already mentions the component

} // namespace Detail

template<class Value> using ComponentOf = typename Detail::ComponentOfValue<std::remove_cvref_t<Value>>::Type;
template<class T> using Seen = typename Detail::SeenAs<std::remove_const_t<T>>::Type;

} // namespace Engine
