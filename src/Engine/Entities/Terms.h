#pragma once
// The words of a query. The parameters of a walk ask for components; terms in front of it say everything else:
//
//     ForEach<Without<DeadTag>, Changed<Health>>([&](Entity who, const Health& health, Switch<Burning> burning) { … });
//
// Parameters: Entity · `const T&` to read · `T&` to write · `Buffer<T>&` · `T*` and `const T*`, null when missing ·
// `Switch<T>` for the on/off bit. A component asked for by reference must be on, unless Off or Present say otherwise.

#include "Engine/Entities/Query.h"

namespace Engine {

template<class... T> struct With {};    // present and on
template<class... T> struct Without {}; // absent or off
template<class... T> struct Off {};     // present but off
template<class... T> struct Present {}; // present, on or off
template<class... T> struct Changed {}; // written, or newly matching, since this walk last came by
struct IncludeDisabled {};
struct IncludeTemplates {};
// Spreads the walk over worker threads. Only for one that touches nothing but its own entity.
struct Parallel {};

// The on/off bit of the entity that is being visited.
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

// What a reference to the component looks like: buffers as Buffer<T>, objects as themselves.
template<class T> struct SeenAs { using Type = T; };
template<class T>
requires IsBufferElement<T>
struct SeenAs<T> {
    using Type = Buffer<T>;
};

// Adds what one term asks for.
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

void Require(QueryTerms& terms, ComponentId id, bool mustBeOn); // unless the terms speak of it already

} // namespace Detail

template<class Value> using ComponentOf = typename Detail::ComponentOfValue<std::remove_cvref_t<Value>>::Type;
template<class T> using Seen = typename Detail::SeenAs<std::remove_const_t<T>>::Type;

} // namespace Engine
