#pragma once
// An ECS query: which entities a `ForEach` visits. Queries are cached; if a required component exists on no entity, a
// query costs one comparison.

#include "Engine/Entities/Column.h"

namespace Engine {

class World;

// The matching entities among 64 neighbours, as bits.
struct Match {
    uint32_t Word = 0;
    uint64_t Bits = 0;
};

struct QueryTerms {
    std::vector<ComponentId> With;    // present and on
    std::vector<ComponentId> Without; // absent or off
    std::vector<ComponentId> Off;     // present but off
    std::vector<ComponentId> Present; // present, on or off
    std::vector<ComponentId> Changed; // written, or newly matching, since the last run of this query
    bool WithDisabled = false, WithTemplates = false;

    bool operator==(const QueryTerms&) const = default;
};

class Query {
public:
    Query(World& world, QueryTerms terms);

    // Fast check: true if certainly nothing matches.
    bool IsIdle() const { return witness->Count() == 0; }
    bool Any() const; // ignores `Changed`
    Entity First() const;
    size_t Count() const;
    // The matches among 64 entities at this moment; ignores `Changed`.
    uint64_t Bits(uint32_t word) const;
    // Appends all current matches. With `Changed`, they count as visited at `version`.
    void Collect(std::vector<Match>& matches, uint32_t version);
    // For a run without matches: entities that match later count as new.
    void ForgetVisits();
    bool HasVisits() const { return !visited.empty(); }

    const QueryTerms& Terms() const { return terms; }
    std::string Describe() const;

private:
    template<class F> void ForEachWord(F&& f) const;
    void KeepChanged(std::vector<Match>& matches, size_t first, uint32_t version);

    World& world;
    QueryTerms terms;
    std::vector<const BitTree*> required, forbidden; // bits that must be set; bits that must not
    std::vector<const Column*> needed;               // columns of `required`
    std::vector<Column*> changed;
    mutable const Column* witness; // a required column that was empty at the last check, if any

    uint32_t lastVersion = 0;
    std::vector<Match> visited;
    std::vector<uint64_t> visitedBits;
};

} // namespace Engine
