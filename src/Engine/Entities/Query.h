#pragma once
// Which entities a walk goes over. A query is made once and asked in every frame; when nothing can match it says so at
// the cost of reading one number.

#include "Engine/Entities/Column.h"

namespace Engine {

class World;

// 64 neighbouring entities of a walk: the bits of those that matched.
struct Match {
    uint32_t Word = 0;
    uint64_t Bits = 0;
};

struct QueryTerms {
    std::vector<ComponentId> With;    // present and on
    std::vector<ComponentId> Without; // absent or off
    std::vector<ComponentId> Off;     // present but off
    std::vector<ComponentId> Present; // present, on or off
    std::vector<ComponentId> Changed; // written, or newly matching, since this query was last walked
    bool WithDisabled = false, WithTemplates = false;

    bool operator==(const QueryTerms&) const = default;
};

class Query {
public:
    Query(World& world, QueryTerms terms);

    // True when it is certain, at a glance, that nothing matches.
    bool IsIdle() const { return witness->Count() == 0; }
    bool Any() const; // whether an entity matches; changes do not count
    Entity First() const;
    size_t Count() const;
    // The matching ones among 64 entities as they are now; changes do not count.
    uint64_t Bits(uint32_t word) const;
    // Appends what matches now. A query with Changed then counts them as visited at `version`.
    void Collect(std::vector<Match>& matches, uint32_t version);
    // Nothing matched: whoever matches later is new again.
    void ForgetVisits();
    bool HasVisits() const { return !visited.empty(); }

    const QueryTerms& Terms() const { return terms; }
    std::string Describe() const;

private:
    template<class F> void ForEachWord(F&& f) const;
    void KeepChanged(std::vector<Match>& matches, size_t first, uint32_t version);

    World& world;
    QueryTerms terms;
    std::vector<const BitTree*> required, forbidden; // bits that must be set, and that must not
    std::vector<const Column*> needed;               // the columns behind `required`
    std::vector<Column*> changed;
    mutable const Column* witness; // one that was empty when last looked at, if there is any

    uint32_t lastVersion = 0;
    std::vector<Match> visited;
    std::vector<uint64_t> visitedBits;
};

} // namespace Engine
