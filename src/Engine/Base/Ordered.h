#pragma once
// Maps and sets that keep the order in which their elements came, in memory and through files: results of the game depend
// on it. Looking up costs what a hash map costs; removing keeps the order of the rest.

namespace Engine {

namespace Detail {
// Text keys can be looked up by any form of text.
template<class Key> struct KeyHash : std::hash<Key> {};
template<> struct KeyHash<std::string> {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
template<class Key> using Lookup = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, Key>;

// Elements in order, with an index from their keys to their places once there are more than a few.
template<class Key, class Element, class KeyOf> class OrderedElements {
public:
    using key_type = Key;
    using iterator = typename std::vector<Element>::iterator;
    using const_iterator = typename std::vector<Element>::const_iterator;

    OrderedElements() = default;
    OrderedElements(std::initializer_list<Element> list) {
        for (const Element& element : list) Append(element);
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
        auto next = elements.erase(at);
        places.clear();
        return next;
    }
    void clear() {
        elements.clear();
        places.clear();
    }
    void reserve(size_t count) { elements.reserve(count); }
    bool operator==(const OrderedElements& other) const { return elements == other.elements; }

protected:
    static constexpr size_t Few = 8;

    size_t PlaceOf(const Lookup<Key>& key) const {
        if (elements.size() <= Few) {
            return std::find_if(elements.begin(), elements.end(), [&](const Element& element) { return KeyOf()(element) == key; }) - elements.begin();
        }
        if (places.empty()) {
            places.reserve(elements.size());
            for (size_t i = 0; i < elements.size(); ++i) places.emplace(KeyOf()(elements[i]), i);
        }
        auto found = places.find(key);
        return found == places.end() ? elements.size() : found->second;
    }
    std::pair<iterator, bool> Append(Element element) {
        size_t place = PlaceOf(KeyOf()(element));
        if (place != elements.size()) return {elements.begin() + place, false};
        if (!places.empty()) places.emplace(KeyOf()(element), place);
        elements.push_back(std::move(element));
        return {elements.begin() + place, true};
    }

private:
    std::vector<Element> elements;
    mutable std::unordered_map<Key, size_t, KeyHash<Key>, std::equal_to<>> places; // made when first needed
};

struct FirstOf {
    template<class Pair> const auto& operator()(const Pair& pair) const { return pair.first; }
};
struct Itself {
    template<class T> const T& operator()(const T& value) const { return value; }
};
} // namespace Detail

template<class Key, class Value> class OrderedMap : public Detail::OrderedElements<Key, std::pair<Key, Value>, Detail::FirstOf> {
public:
    using mapped_type = Value;
    using value_type = std::pair<Key, Value>;
    using Detail::OrderedElements<Key, value_type, Detail::FirstOf>::OrderedElements;

    template<class K, class V> auto emplace(K&& key, V&& value) { return this->Append({std::forward<K>(key), std::forward<V>(value)}); }
    auto insert(value_type pair) { return this->Append(std::move(pair)); }
    template<class V> void insert_or_assign(const Key& key, V&& value) { (*this)[key] = std::forward<V>(value); }
    Value& operator[](const Key& key) {
        size_t place = this->PlaceOf(key);
        if (place == this->size()) this->Append({key, Value()});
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

    auto insert(T value) { return this->Append(std::move(value)); }
};

} // namespace Engine
