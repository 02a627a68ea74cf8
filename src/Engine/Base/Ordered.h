/*
 * Elements sit in one vector in order of insertion, and a lookup turns a key into a place in it,
 * with the size as the answer for a missing key. Small containers are scanned; past eight elements
 * an index of hashed slots takes over, which holds places instead of elements. The map and the set
 * share this and differ in how a key is read from an element; new elements enter through Append.
 */
#pragma once
// Insertion-ordered hash map and set. Results of the game depend on the order, so it also survives saving and loading.
// Finding takes constant time; removing shifts the elements behind.

namespace Engine {

namespace Detail {
// Hash for text keys that accepts std::string_view and literals, without a temporary string.
template<class Key> struct KeyHash : std::hash<Key> {};
template<> struct KeyHash<std::string> {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
template<class Key> using Lookup = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, Key>;

// A vector of elements, with a hash index once there are more than a few. Reading changes nothing, so several threads
// may read at once.
template<class Key, class Element, class KeyOf> class OrderedElements {
public:
    using key_type = Key;
    using iterator = typename std::vector<Element>::iterator;
    using const_iterator = typename std::vector<Element>::const_iterator;

    OrderedElements() = default;
    OrderedElements(std::initializer_list<Element> list) {
        for (const Element& element : list) Append(KeyOf()(element), element);
    }

    size_t size() const { return elements.size(); }
    bool empty() const { return elements.empty(); }
    iterator begin() { return elements.begin(); }
    iterator end() { return elements.end(); }
    const_iterator begin() const { return elements.begin(); }
    const_iterator end() const { return elements.end(); }
    const_iterator find(const Lookup<Key>& key) const { return elements.begin() + PlaceOf(key); }
    iterator find(const Lookup<Key>& key) { return elements.begin() + PlaceOf(key); }
    bool contains(const Lookup<Key>& key) const { return PlaceOf(key) != elements.size(); }

    size_t erase(const Lookup<Key>& key) {
        size_t place = PlaceOf(key);
        if (place == elements.size()) return 0;
        erase(elements.begin() + place);
        return 1;
    }
    iterator erase(const_iterator at) {
        // Must come first: Forget reads the key and the old places, which the vector's erase
        // changes. `at` has to point to an element, not to the end.
        if (!slots.empty()) Forget(static_cast<uint32_t>(at - elements.begin()));
        return elements.erase(at);
    }
    void clear() {
        elements.clear();
        slots.clear();
    }
    void reserve(size_t count) { elements.reserve(count); }
    bool operator==(const OrderedElements& other) const { return elements == other.elements; }

protected:
    static constexpr size_t Few = 8;

    size_t PlaceOf(const Lookup<Key>& key) const {
        if (!slots.empty()) return PlaceOf(key, HashOf(key));
        return std::find_if(elements.begin(), elements.end(),
                            [&](const Element& element) { return KeyOf()(element) == key; }) -
               elements.begin();
    }
    // Constructs an element from `parts` unless the key exists.
    template<class... Parts> std::pair<iterator, bool> Append(const Lookup<Key>& key, Parts&&... parts) {
        // The hash is taken before the element is built, because `key` may refer to something in
        // `parts` that emplace_back moves from. The 0 is never stored: without slots, Grow hashes
        // the elements itself.
        uint32_t hash = slots.empty() ? 0 : HashOf(key);
        size_t place = slots.empty() ? PlaceOf(key) : PlaceOf(key, hash);
        if (place != elements.size()) return {elements.begin() + place, false};
        elements.emplace_back(std::forward<Parts>(parts)...);
        // With 32 slots the 16th element still fits; the 17th makes 34 > 32, so Grow doubles the
        // index. The ninth element finds no slots and creates the first 32.
        if (!slots.empty() && elements.size() * 2 <= slots.size()) {
            Put({hash, static_cast<uint32_t>(place + 1)});
        } else if (elements.size() > Few) {
            Grow();
        }
        return {elements.begin() + place, true};
    }

private:
    // Hash index: open addressing with linear probing, at most half full.
    struct Slot {
        uint32_t Hash = 0, Number = 0; // Number: index of the element + 1; 0 marks a free slot
    };

    static uint32_t HashOf(const Lookup<Key>& key) {
        return static_cast<uint32_t>(KeyHash<Key>()(key) * 0x9E3779B97F4A7C15ull >> 32);
    }
    size_t Next(size_t slot) const { return (slot + 1) & (slots.size() - 1); }
    size_t Home(uint32_t hash) const { return hash & (slots.size() - 1); }

    size_t PlaceOf(const Lookup<Key>& key, uint32_t hash) const {
        // Stops at a free slot, so a removal must not leave a gap inside a probe sequence: the
        // keys behind it would seem missing.
        for (size_t i = Home(hash); slots[i].Number; i = Next(i)) {
            if (slots[i].Hash == hash && KeyOf()(elements[slots[i].Number - 1]) == key) return slots[i].Number - 1;
        }
        return elements.size();
    }
    void Put(Slot slot) {
        size_t i = Home(slot.Hash);
        while (slots[i].Number) i = Next(i);
        slots[i] = slot;
    }
    void Grow() {
        std::vector<Slot> before = std::exchange(slots, std::vector<Slot>(std::max<size_t>(slots.size() * 2, Few * 4)));
        for (const Slot& slot : before) {
            if (slot.Number) Put(slot);
        }
        // Old slots carry their hashes, so only the element just appended is still missing from
        // the index. On the first call there are no old slots, and all elements are entered.
        for (size_t place = before.empty() ? 0 : elements.size() - 1; place < elements.size(); ++place) {
            Put({HashOf(KeyOf()(elements[place])), static_cast<uint32_t>(place + 1)});
        }
    }
    // Removes an element from the index: shifts the slots of its probe sequence back, and lowers the indices of all
    // elements behind it.
    void Forget(uint32_t place) {
        size_t hole = Home(HashOf(KeyOf()(elements[place])));
        while (slots[hole].Number != place + 1) hole = Next(hole);
        for (size_t i = Next(hole); slots[i].Number; i = Next(i)) {
            size_t mask = slots.size() - 1;
            // A slot may fill the hole only if its home does not lie behind the hole. With the
            // hole at 5, a slot at 6 with home 5 moves (1 >= 1) and leaves 6 as the new hole,
            // while one with home 6 stays (0 < 1). The mask keeps the distances right across the
            // end of the table.
            if (((i - Home(slots[i].Hash)) & mask) >= ((i - hole) & mask)) slots[std::exchange(hole, i)] = slots[i];
        }
        slots[hole] = {};
        // Erasing place 2 turns number 4 into 3. Free slots hold 0 and are not lowered.
        for (Slot& slot : slots) slot.Number -= slot.Number > place + 1;
    }

    // The key inside an element must not be changed through an iterator once the index exists: its
    // slot would keep the old hash, and lookups could miss the element.
    std::vector<Element> elements;
    std::vector<Slot> slots; // empty while there are few elements
};

struct FirstOf {
    template<class Pair> const auto& operator()(const Pair& pair) const { return pair.first; }
};
struct Itself {
    template<class T> const T& operator()(const T& value) const { return value; }
};
} // namespace Detail

template<class Key, class Value> class OrderedMap
    : public Detail::OrderedElements<Key, std::pair<Key, Value>, Detail::FirstOf> {
public:
    using mapped_type = Value;
    using value_type = std::pair<Key, Value>;
    using Detail::OrderedElements<Key, value_type, Detail::FirstOf>::OrderedElements;

    template<class K, class V> auto emplace(K&& key, V&& value) {
        return this->Append(key, std::forward<K>(key), std::forward<V>(value));
    }
    auto insert(value_type pair) { return this->Append(pair.first, std::move(pair)); }
    // An existing key keeps its position and only its value is replaced. A new one gets a default
    // value first, so Value needs a default constructor.
    template<class V> void insert_or_assign(const Key& key, V&& value) { (*this)[key] = std::forward<V>(value); }
    Value& operator[](const Key& key) {
        size_t place = this->PlaceOf(key);
        // `place` was the size before the append, which is the place of the new element. Value()
        // makes a new number 0.
        if (place == this->size()) this->Append(key, key, Value());
        return (this->begin() + place)->second;
    }
    Value& at(const Detail::Lookup<Key>& key) { return const_cast<Value&>(std::as_const(*this).at(key)); }
    const Value& at(const Detail::Lookup<Key>& key) const {
        auto found = this->find(key);
        if (found == this->end()) throw std::out_of_range("The key is not in the map");
        return found->second;
    }
};

template<class T> class OrderedSet : public Detail::OrderedElements<T, T, Detail::Itself> {
public:
    using value_type = T;
    using Detail::OrderedElements<T, T, Detail::Itself>::OrderedElements;

    auto insert(T value) { return this->Append(value, std::move(value)); }
};

} // namespace Engine
