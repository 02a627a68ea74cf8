/*
 * Turns a ForEach call into a cached query and a loop over words of 64 entities. Signature reads
 * the function's parameter types, MakeTerms builds the conditions from terms and parameters, and
 * Visit collects the matching words in the world's shared list. Each parameter has a WalkArgument,
 * which enters a word and is then indexed by bit. VisitWords calls the function and, once the
 * world is disturbed, matches again before each further call. The CommandBuffer templates at the
 * end record functions that run later against the world.
 */
#pragma once
// Implementation of ForEach: passes the components of up to 64 neighbouring entities to the caller's function. Included
// by World.h.

#include "Engine/Entities/Workers.h"
#include "Engine/Entities/World.h"

namespace Engine::Detail {

// True for types too small to hold a pointer. A function that neither captures nor receives pointers can't change the
// world, so its loop skips the checks for changes.
template<class T> inline constexpr bool HoldsNoPointer = alignof(T) < alignof(void*);
// Stays false for Entity, Switch and pointer parameters, so loops with these keep checking for
// changes.
template<class Param> inline constexpr bool GivesNoPointer = false;
template<class Value> inline constexpr bool GivesNoPointer<Value&> =
    HoldsNoPointer<Value> && !IsSharedObject<ComponentOf<Value>>;

// One parameter of the caller's function: its condition for the query, and its value for each entity of a word.
template<class Param> struct WalkArgument;

template<> struct WalkArgument<Entity> {
    static void Ask(QueryTerms&) {}
    WalkArgument(World& world, uint32_t) : world(world) {}
    void Enter(uint32_t word, uint64_t) { base = word * 64; }
    void Add(uint32_t) {}
    Entity operator[](int bit) const { return world.EntityAt(base + bit); }
    World& world;
    uint32_t base = 0;
};

template<class T> struct WalkArgument<Engine::Switch<T>> {
    // Passing false asks for Present instead of With, so entities whose component is off are
    // visited too and can be switched on.
    static void Ask(QueryTerms& terms) { Require(terms, ComponentIdOf<T>(), false); }
    WalkArgument(World& world, uint32_t stamp) : column(world.ColumnFor<T>()), stamp(stamp) {}
    void Enter(uint32_t word, uint64_t) { base = word * 64; }
    void Add(uint32_t) {}
    Engine::Switch<T> operator[](int bit) const { return {column, base + bit, stamp}; }
    Column& column;
    uint32_t stamp, base = 0;
};

// A reference to a component. Its constness decides what counts as written: a `T&` to a tracked
// plain value stamps the matching entities on entering the word, even if the function then changes
// nothing.
template<class Value> struct WalkArgument<Value&> {
    using T = ComponentOf<Value>;
    static_assert(!IsBufferElement<T> || IsBufferType<std::remove_const_t<Value>>,
                  "A walk sees the elements as Buffer<T>&");
    static void Ask(QueryTerms& terms) { Require(terms, ComponentIdOf<T>(), true); }
    WalkArgument(World& world, uint32_t stamp) : column(world.ColumnFor<T>()), stamp(stamp) {}
    void Enter(uint32_t word, uint64_t bits) {
        if constexpr (!IsTag<T>) {
            // Values of one page lie in a row, so this pointer also serves the words that Add
            // appends.
            values = column.WordBegin<StoredAs<T>>(word);
            if constexpr (!std::is_const_v<Value> && !IsSharedObject<T>) {
                if (column.Tracked()) column.StampWord(word, bits, stamp);
            }
        }
    }
    // Also visits the word behind those entered so far.
    void Add(uint32_t word) {
        // Only full words are appended, hence the mask with all bits set.
        if constexpr (!IsTag<T> && !std::is_const_v<Value> && !IsSharedObject<T>) {
            if (column.Tracked()) column.StampWord(word, ~uint64_t(0), stamp);
        }
    }
    Value& operator[](int bit) const {
        if constexpr (IsTag<T>) {
            static T tag;
            return tag;
        } else if constexpr (IsSharedObject<T>) {
            return *values[bit];
        } else {
            return values[bit];
        }
    }
    Column& column;
    uint32_t stamp;
    StoredAs<T>* values = nullptr;
};

// A pointer adds no condition, so entities without the component are visited as well and get null.
template<class Value> struct WalkArgument<Value*> {
    using T = ComponentOf<Value>;
    static void Ask(QueryTerms&) {}
    WalkArgument(World& world, uint32_t stamp) : column(world.ColumnFor<T>()), stamp(stamp) {}
    void Enter(uint32_t word, uint64_t) { base = word * 64; }
    void Add(uint32_t) {}
    Value* operator[](int bit) const {
        uint32_t index = base + bit;
        if (!column.Has(index)) return nullptr;
        // Stamped one by one, since a matching word may contain entities that lack the component.
        if (!std::is_const_v<Value> && column.Tracked()) column.Stamp(index, stamp);
        if constexpr (IsTag<T>) {
            static T tag;
            return &tag;
        } else if constexpr (IsSharedObject<T>) {
            return reinterpret_cast<std::shared_ptr<T>*>(column.At(index))->get();
        } else {
            return reinterpret_cast<Value*>(column.At(index));
        }
    }
    Column& column;
    uint32_t stamp, base = 0;
};

// Parameter types of a lambda or function object.
template<class F> struct Signature : Signature<decltype(&F::operator())> {};
// These strip the class from the type of the call operator and leave the parameter list. A generic
// lambda has no single call operator, so it doesn't fit.
template<class R, class F, class... P> struct Signature<R (F::*)(P...) const> : Signature<R(P...)> {};
template<class R, class F, class... P> struct Signature<R (F::*)(P...)> : Signature<R(P...)> {};
template<class R, class F, class... P> struct Signature<R (F::*)(P...) const noexcept> : Signature<R(P...)> {};

template<class R, class... P> struct Signature<R(P...)> {
    // Terms are read before the parameters are asked, because Require skips a component that With,
    // Present or Off already name. `Off<Burning>` with a `const Burning&` parameter thus visits
    // the entities where it is off.
    template<class... Terms> static QueryTerms MakeTerms() {
        QueryTerms terms;
        (TermReader<Terms>::Read(terms), ...);
        (WalkArgument<P>::Ask(terms), ...);
        return terms;
    }

    // Visits the entities of one word, or of consecutive full words of one page, and returns the number of words
    // visited. If the world changes meanwhile, entities that no longer match are skipped.
    template<class F> static size_t VisitWords(World& world, const Query& query, std::span<const Match> matches,
                                               std::tuple<WalkArgument<P>...>& arguments, F& f) {
        // Copied because a nested loop inside the function can grow the shared list and move it.
        // The span is read only before the first call.
        Match match = matches[0];
        std::apply([&](auto&... argument) { (argument.Enter(match.Word, match.Bits), ...); }, arguments);
        auto call = [&](int place) __attribute__((always_inline)) {
            std::apply(
                [&](auto&... argument) __attribute__((always_inline)) { f(argument[place]...); }, arguments);
        };
        size_t words = 1;
        int base = 0;
        // Full words in a row are walked as one run, which ends at the page border because the
        // value pointer is good for one page. Words 5, 6 and 7, all full and on one page, give 192
        // places.
        if (match.Bits == ~uint64_t(0)) {
            while (words < matches.size() && matches[words].Bits == ~uint64_t(0) &&
                   (match.Word + words) % Column::WordsOfPage != 0 && matches[words].Word == match.Word + words) {
                std::apply([&](auto&... argument) { (argument.Add(matches[words].Word), ...); }, arguments);
                ++words;
            }
            const int end = int(words) * 64;
            int place = 0;
            if constexpr (HoldsNoPointer<F> && (GivesNoPointer<P> && ...)) {
                for (; place < end; ++place) call(place);
            } else {
                do call(place);
                while (++place < end && !world.Disturbed());
            }
            // Stopped at a word border or at the end: the words so far are done, and the caller
            // goes on behind them.
            if (place % 64 == 0) return place / 64;
            // Stopped inside a word. With place = 70, one word is done and bits 6 to 63 of the
            // second are left. base becomes 64, since the arguments still count from the first
            // word, and two words are reported as visited.
            words = place / 64 + 1;
            base = place / 64 * 64;
            match.Word += place / 64;
            match.Bits <<= place % 64;
        } else {
            do {
                call(std::countr_zero(match.Bits));
                match.Bits &= match.Bits - 1;
            } while (match.Bits && !world.Disturbed());
        }
        // The rest of a disturbed word. Intersecting can only drop entities, so those that begin
        // to match now aren't added.
        while (match.Bits && (match.Bits &= query.Bits(match.Word))) {
            call(base + std::countr_zero(match.Bits));
            match.Bits &= match.Bits - 1;
        }
        return words;
    }

    // Takes a cheap function by value, so that its captures can stay in registers.
    template<bool Spread, class F>
    static void Visit(World& world, Query& query, std::conditional_t<std::is_trivially_copyable_v<F>, F, F&> f) {
        // An idle query returns before it uses up a version or touches the list.
        if (query.IsIdle()) {
            if (query.HasVisits()) query.ForgetVisits();
            return;
        }
        std::vector<Match>& matches = world.Matches();
        struct Unwind { // restores the list after nested loops and after errors
            World& world;
            size_t first;
            ~Unwind() { world.EndWalk(first); }
        } unwind{world, world.BeginWalk()};
        // Writes of this loop count as changes for all other queries, but not for itself.
        uint32_t stamp = world.NextVersion();
        query.Collect(matches, stamp);
        // Nested loops append behind this end and cut their part off again, so the range of this
        // loop stays as it is.
        const size_t end = matches.size();
        if constexpr (Spread) {
            if (end - unwind.first >= Workers::WorthSpreading) {
                const Match* first = matches.data() + unwind.first;
                Workers::Shared().Run(end - unwind.first, [&](size_t i) {
                    // Each job has its own arguments, since entering a word changes them. Nothing
                    // is matched again here, so the function must not change which entities match.
                    std::tuple<WalkArgument<P>...> arguments{WalkArgument<P>(world, stamp)...};
                    std::apply([&](auto&... argument) { (argument.Enter(first[i].Word, first[i].Bits), ...); },
                               arguments);
                    for (uint64_t bits = first[i].Bits; bits; bits &= bits - 1) {
                        std::apply([&](auto&... argument) { f(argument[std::countr_zero(bits)]...); }, arguments);
                    }
                });
                return;
            }
        }
        std::tuple<WalkArgument<P>...> arguments{WalkArgument<P>(world, stamp)...};
        for (size_t i = unwind.first; i < end;) {
            // After changes to the world, each word is matched again before it is visited.
            if (world.Disturbed()) {
                Match match = matches[i++];
                if ((match.Bits &= query.Bits(match.Word))) VisitWords(world, query, {&match, 1}, arguments, f);
            } else {
                i += VisitWords(world, query, {&matches[i], end - i}, arguments, f);
            }
        }
    }
};

// Its address identifies the place in the code, which is the key of the query cache.
template<class F, class... Terms> inline constexpr char PlaceOf = 0;

} // namespace Engine::Detail

namespace Engine {

template<class... Terms, class F> void World::ForEach(F&& f) {
    using Function = std::remove_cvref_t<F>;
    using Signature = Detail::Signature<Function>;
    // Each lambda has a type of its own, so each loop gets its own query. MakeTerms runs only when
    // that query is first needed.
    Query& query = QueryFor(&Detail::PlaceOf<Function, Terms...>, &Signature::template MakeTerms<Terms...>);
    Signature::template Visit<(std::is_same_v<Terms, Parallel> || ...), Function>(*this, query, f);
}

template<class... Terms> size_t World::CountOf() {
    // Without a function there are no parameters, and the terms alone decide. The functions below
    // use the same key for the same terms, so they share one query.
    return QueryFor(&Detail::PlaceOf<void, Terms...>, &Detail::Signature<void()>::MakeTerms<Terms...>).Count();
}
template<class... Terms> bool World::Any() {
    return QueryFor(&Detail::PlaceOf<void, Terms...>, &Detail::Signature<void()>::MakeTerms<Terms...>).Any();
}
template<class... Terms> Entity World::SingleOrNone() {
    return SingleOf(QueryFor(&Detail::PlaceOf<void, Terms...>, &Detail::Signature<void()>::MakeTerms<Terms...>), false);
}
template<class... Terms> Entity World::OnlyOne() {
    Query& query = QueryFor(&Detail::PlaceOf<void, Terms...>, &Detail::Signature<void()>::MakeTerms<Terms...>);
    // Several matches give NoEntity here, where SingleOrNone throws.
    return query.Count() == 1 ? query.First() : NoEntity;
}
template<class... Terms> Entity World::Single() {
    return SingleOf(QueryFor(&Detail::PlaceOf<void, Terms...>, &Detail::Signature<void()>::MakeTerms<Terms...>), true);
}

// ---- Functions of CommandBuffer that need World

template<class... Values>
requires(sizeof...(Values) > 0) void CommandBuffer::Add(Entity entity, Values&&... values) {
    using Payload = std::tuple<std::remove_cvref_t<Values>...>;
    // The lambda captures nothing; the values travel in the payload. Held takes them over before
    // `live` is looked at, so this happens whether or not the command is carried out.
    RecordValue<Payload>(
        [](World& world, bool live, Entity who, void* payload) {
            Held<Payload> held(payload);
            if (live) std::apply([&](auto&... value) { world.Add(who, std::move(value)...); }, held.Value);
        },
        entity, std::forward<Values>(values)...);
}

template<class T> Buffer<T>& CommandBuffer::SetBuffer(Entity entity) {
    // The caller fills the returned buffer after recording; its content moves to the entity when
    // the command runs.
    return RecordValue<Buffer<T>>(
        [](World& world, bool live, Entity who, void* payload) {
            Held<Buffer<T>> held(payload);
            if (live) world.Add(who, std::move(held.Value));
        },
        entity);
}

template<class T> void CommandBuffer::EnsureBuffer(Entity entity) {
    Record(
        [](World& world, bool live, Entity who, void*) {
            if (live && world.Exists(who)) world.Ensure<T>(who);
        },
        entity, 0);
}

template<class T> void CommandBuffer::Append(Entity entity, T element) {
    RecordValue<T>(
        [](World& world, bool live, Entity who, void* payload) {
            Held<T> held(payload);
            // Without a buffer to append to, the element is dropped.
            if (Buffer<T>* buffer = live ? world.TryEdit<T>(who) : nullptr) buffer->push_back(std::move(held.Value));
        },
        entity, std::move(element));
}

template<class F> void CommandBuffer::Run(F action) {
    RecordValue<F>(
        [](World& world, bool live, Entity, void* payload) {
            Held<F> held(payload);
            // Runs later than it was recorded, so whatever the action refers to must live until
            // then.
            if (live) held.Value(world);
        },
        NoEntity, std::move(action));
}

} // namespace Engine
