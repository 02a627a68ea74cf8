#pragma once
// Small map and set for use in components. Linear search over contiguous keys, in insertion order; for some tens of
// entries. Look-ups and changes of existing entries allocate nothing.

#include "Engine/Base/Pool.h"

namespace Foundation {

template<class Key, class Value> class DynamicHashMap {
public:
    using Entry = std::pair<Key, Value>;

    size_t Count() const { return entries.size(); }
    bool IsEmpty() const { return entries.empty(); }
    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

    // Null when the key is absent.
    Value* Find(const Key& key) {
        size_t place = PlaceOf(key);
        return place < keys.size() ? &entries[place].second : nullptr;
    }
    const Value* Find(const Key& key) const { return const_cast<DynamicHashMap*>(this)->Find(key); }
    bool ContainsKey(const Key& key) const { return Find(key) != nullptr; }
    // The default value when the key is absent; nothing is added.
    Value GetOrDefault(const Key& key, const Value& fallback = {}) const {
        const Value* found = Find(key);
        return found ? *found : fallback;
    }

    // Returns false, and changes nothing, when the key exists.
    bool TryAdd(const Key& key, Value value) {
        if (Find(key)) return false;
        keys.push_back(key);
        entries.emplace_back(key, std::move(value));
        return true;
    }
    // Overwrites or adds.
    void Set(const Key& key, Value value) {
        if (Value* found = Find(key)) {
            *found = std::move(value);
        } else {
            TryAdd(key, std::move(value));
        }
    }
    Value& GetOrAddRef(const Key& key, Value fallback = {}) {
        TryAdd(key, std::move(fallback));
        return *Find(key);
    }
    bool Remove(const Key& key) {
        size_t place = PlaceOf(key);
        if (place == keys.size()) return false;
        keys.erase(keys.begin() + place);
        entries.erase(entries.begin() + place);
        return true;
    }
    void Clear() {
        keys.clear();
        entries.clear();
    }

private:
    size_t PlaceOf(const Key& key) const { return std::find(keys.begin(), keys.end(), key) - keys.begin(); }

    std::vector<Key, PoolAllocator<Key>> keys; // separate from the values, because most calls only search the keys
    std::vector<Entry, PoolAllocator<Entry>> entries;
};

template<class T> class DynamicHashSet {
public:
    size_t Count() const { return items.size(); }
    bool IsEmpty() const { return items.empty(); }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    bool Contains(const T& item) const { return std::find(items.begin(), items.end(), item) != items.end(); }
    // Returns false when the key exists.
    bool Add(const T& item) {
        if (Contains(item)) return false;
        items.push_back(item);
        return true;
    }
    bool Remove(const T& item) { return std::erase(items, item) > 0; }
    void Clear() { items.clear(); }

private:
    std::vector<T, PoolAllocator<T>> items;
};

} // namespace Foundation
