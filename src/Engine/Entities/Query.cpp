/*
 * Finds the entities that match a set of component terms by combining the bit trees of the
 * columns, 64 entities at a time. The constructor turns the terms into trees whose bits must be
 * set and trees whose bits must not. ForEachWord walks their intersection and serves Any, First,
 * Count and Collect. For Changed terms, Collect passes its result through KeepChanged, which
 * compares it with the matches and the version remembered from the previous run.
 */
#include "Engine/Entities/Query.h"

#include "Engine/Entities/World.h"

namespace Engine {

// Keeps the addresses of columns and trees, so these must stay in place for as long as the query
// lives.
Query::Query(World& world, QueryTerms asked) : world(world), terms(std::move(asked)) {
    auto require = [&](ComponentId id, const BitTree& (Column::*bits)() const) {
        const Column& column = world.ColumnOf(id);
        needed.push_back(&column);
        required.push_back(&(column.*bits)());
        return &column;
    };
    for (ComponentId id : terms.With) require(id, &Column::On);
    for (ComponentId id : terms.Present) require(id, &Column::Present);
    for (ComponentId id : terms.Off) forbidden.push_back(&require(id, &Column::Present)->On());
    // Forbids the On bit, not Present: a component that is switched off counts as absent here.
    for (ComponentId id : terms.Without) forbidden.push_back(&world.ColumnOf(id).On());
    if (!terms.WithDisabled) forbidden.push_back(&world.ColumnOf(ComponentIdOf<DisabledTag>()).Present());
    if (!terms.WithTemplates) forbidden.push_back(&world.ColumnOf(ComponentIdOf<TemplateTag>()).Present());
    for (ComponentId id : terms.Changed) {
        changed.push_back(&world.ColumnOf(id));
        changed.back()->Track();
    }
    // Forbidden bits alone give the walk no upper end and leave no column for the witness, so a
    // query without required terms walks all entities with AliveTag.
    if (needed.empty()) require(ComponentIdOf<AliveTag>(), &Column::Present);
    witness = needed.front();
}

uint64_t Query::Bits(uint32_t word) const {
    uint64_t bits = ~uint64_t(0);
    for (const BitTree* tree : required) bits &= tree->Word(word);
    for (const BitTree* tree : forbidden) bits &= ~tree->Word(word);
    return bits;
}

// Calls f(word, bits) for each word of 64 entities with a match, until f returns false.
template<class F> void Query::ForEachWord(F&& f) const {
    for (const Column* column : needed) {
        if (column->Count() == 0) {
            // Remembering the empty column lets IsIdle answer with one count until that column is
            // filled; then the next walk looks for another.
            witness = column;
            return;
        }
    }
    uint32_t blocks = UINT32_MAX;
    // Past the end of the shortest required tree nothing can match.
    for (const BitTree* tree : required) blocks = std::min(blocks, tree->SummaryCount());
    // Most forbidden components are on no entity at all, so their columns are skipped.
    std::array<const BitTree*, 16> barred;
    size_t bars = 0;
    for (const BitTree* tree : forbidden) {
        if (!tree->Empty() && bars < barred.size()) barred[bars++] = tree;
    }
    // With the array full, further trees may have found no room, so each word is checked again by
    // Bits, which reads all of them.
    const bool all = bars == barred.size();
    for (uint32_t block = 0; block < blocks; ++block) {
        uint64_t summary = ~uint64_t(0);
        for (const BitTree* tree : required) summary &= tree->Summary(block);
        for (; summary; summary &= summary - 1) {
            // A summary bit stands for a word and a block for 64 words: bit 3 of block 1 is word
            // 67, entities 4288 to 4351.
            uint32_t word = block * 64 + std::countr_zero(summary);
            uint64_t bits = ~uint64_t(0);
            for (const BitTree* tree : required) bits &= tree->Word(word);
            for (size_t i = 0; i < bars; ++i) bits &= ~barred[i]->Word(word);
            if (all) bits &= Bits(word);
            // The required trees can all have bits in this word and still share none, so an empty
            // result is normal.
            if (bits && !f(word, bits)) return;
        }
    }
}

bool Query::Any() const {
    bool any = false;
    ForEachWord([&](uint32_t, uint64_t) {
        any = true;
        return false;
    });
    return any;
}

Entity Query::First() const {
    Entity first;
    ForEachWord([&](uint32_t word, uint64_t bits) {
        // The callback never gets empty bits, so the lowest set bit exists. Without a match the
        // result stays NoEntity.
        first = world.EntityAt(word * 64 + std::countr_zero(bits));
        return false;
    });
    return first;
}

size_t Query::Count() const {
    size_t count = 0;
    ForEachWord([&](uint32_t, uint64_t bits) {
        count += std::popcount(bits);
        return true;
    });
    return count;
}

void Query::Collect(std::vector<Match>& matches, uint32_t version) {
    // The caller's list may already hold matches; KeepChanged must touch only those from here on.
    size_t first = matches.size();
    ForEachWord([&](uint32_t word, uint64_t bits) {
        matches.push_back({word, bits});
        return true;
    });
    if (!changed.empty()) KeepChanged(matches, first, version);
}

void Query::KeepChanged(std::vector<Match>& matches, size_t first, uint32_t version) {
    // The full result is needed again below to remember it, while the list is cut down to what
    // changed.
    std::vector<Match>& all = world.Scratch();
    all.assign(matches.begin() + first, matches.end());
    matches.resize(first);
    for (const Match& match : all) {
        uint64_t known = match.Word < visitedBits.size() ? visitedBits[match.Word] : 0;
        // An entity that did not match last time counts as changed: known 0011 and current 0110
        // give 0100. The entity at bit 1 is visited only if a column reports a write.
        uint64_t visit = match.Bits & ~known;
        for (const Column* column : changed) visit |= column->ChangedSince(match.Word, match.Bits, lastVersion);
        if (visit) matches.push_back({match.Word, visit});
    }
    // Old words are cleared before the new ones are written. Otherwise an entity that stopped
    // matching would still be known on its return and be missed.
    for (const Match& old : visited) visitedBits[old.Word] = 0;
    for (const Match& match : all) {
        // Grows to a power of two, so word 8 makes room for 16 and rising indices rarely resize.
        if (match.Word >= visitedBits.size()) visitedBits.resize(std::bit_ceil(size_t(match.Word) + 1));
        visitedBits[match.Word] = match.Bits;
    }
    visited.assign(all.begin(), all.end());
    lastVersion = version;
}

void Query::ForgetVisits() {
    for (const Match& old : visited) visitedBits[old.Word] = 0;
    visited.clear();
}

std::string Query::Describe() const {
    std::string text;
    auto add = [&](std::string_view label, const std::vector<ComponentId>& ids) {
        if (ids.empty()) return;
        text += text.empty() ? "" : ", ";
        text += label;
        for (ComponentId id : ids) text.append(" ").append(ComponentType::Of(id).Name);
    };
    add("with", terms.With);
    add("without", terms.Without);
    add("off", terms.Off);
    add("present", terms.Present);
    add("changed", terms.Changed);
    return text;
}

} // namespace Engine
