#pragma once
// Small helpers for containers, numbers and ids.

#include "Engine/Base/Error.h"
#include "Engine/Base/Random.h"
#include <charconv>

namespace Kit {

// Removes the first match; false when there is none.
template<class T, class F> bool RemoveFirst(std::vector<T>& list, F&& fits) {
    auto found = std::find_if(list.begin(), list.end(), fits);
    if (found == list.end()) return false;
    list.erase(found);
    return true;
}

template<class List, class T> bool Contains(const List& list, const T& value) {
    return std::find(std::begin(list), std::end(list), value) != std::end(list);
}

// None unless the whole text is an integer.
inline std::optional<int> ParseInt(std::string_view text) {
    int number = 0;
    auto read = std::from_chars(text.data(), text.data() + text.size(), number);
    return read.ec == std::errc() && read.ptr == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

// Inserts at `index`, or at the end if it is out of range.
template<class T> void TryInsert(std::vector<T>& list, T item, int index) {
    bool inside = index >= 0 && index < static_cast<int>(list.size());
    list.insert(inside ? list.begin() + index : list.end(), std::move(item));
}

template<class List> auto& PickRandom(List& list) {
    if (list.empty()) throw Error("Nothing can be picked from an empty list");
    return Random::Shared().Pick(list);
}

std::string NewGuid(); // a random one each time

std::string ToSnakeCase(std::string_view text); // GameLaunched → game_launched, UWPFamily → u_w_p_family

double MillisecondsSince1970(); // current UTC time

} // namespace Kit
