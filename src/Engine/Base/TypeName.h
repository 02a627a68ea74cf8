#pragma once
// Class names at compile time, for log lines, screen ids and saves. Works for types that are only declared.

namespace Engine {

namespace Detail {
// "constexpr std::string_view Engine::Detail::TextWithName() [with T = Game::Hero; std::string_view = …]"
template<class T> constexpr std::string_view TextWithName() { return __PRETTY_FUNCTION__; }
inline constexpr size_t BeforeName = TextWithName<int>().find("int");
inline constexpr size_t AroundName = TextWithName<int>().size() - 3;

constexpr std::string_view WithoutPlace(std::string_view name) {
    size_t angle = name.find('<');
    size_t colon = name.substr(0, angle).rfind("::");
    return colon == std::string_view::npos ? name : name.substr(colon + 2);
}
} // namespace Detail

// With namespaces, for messages that must distinguish classes of the same name.
template<class T> constexpr std::string_view QualifiedTypeName() {
    std::string_view text = Detail::TextWithName<T>();
    return text.substr(Detail::BeforeName, text.size() - Detail::AroundName);
}

// One address per type, complete or not: the cheapest type key.
struct TypeTag {
    std::string_view Name;
};
template<class T> inline constexpr TypeTag TagOf{Detail::WithoutPlace(QualifiedTypeName<T>())};
using TypeKey = const TypeTag*;
template<class T> constexpr TypeKey KeyOf() { return &TagOf<std::remove_cv_t<T>>; }

// "Game::Hero" → "Hero"; "Game::Damage::Tag" → "Tag"; template arguments stay as they are.
template<class T> constexpr std::string_view TypeName() { return TagOf<T>.Name; }

// True for types in unnamed namespaces.
template<class T> constexpr bool IsHiddenType() {
    return QualifiedTypeName<T>().find_first_of("({") != std::string_view::npos;
}

} // namespace Engine
