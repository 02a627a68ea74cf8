#pragma once
// The short name of a class, as text: log lines, screen ids and saved records use it. Works for types that are only declared.

namespace Engine {

namespace Detail {
template<class T> constexpr std::string_view FullTypeName() {
    // "constexpr std::string_view Engine::Detail::FullTypeName() [with T = Game::Hero; std::string_view = …]"
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_prefix(text.find("T = ") + 4);
    int depth = 0;
    size_t end = 0;
    for (; end < text.size(); ++end) {
        char c = text[end];
        if (c == '<' || c == '(' || c == '[' || c == '{') ++depth;
        if (depth == 0 && (c == ';' || c == ']')) break;
        if (c == '>' || c == ')' || c == ']' || c == '}') --depth;
    }
    return text.substr(0, end);
}
} // namespace Detail

// "Game::Hero" → "Hero"; "Game::Damage::Tag" → "Tag"; template arguments stay as they are.
template<class T> constexpr std::string_view TypeName() {
    std::string_view name = Detail::FullTypeName<T>();
    size_t angle = name.find('<');
    size_t colon = name.substr(0, angle).rfind("::");
    return colon == std::string_view::npos ? name : name.substr(colon + 2);
}

// "Game::Damage::Tag", for messages that must tell two classes of one name apart.
template<class T> constexpr std::string_view QualifiedTypeName() { return Detail::FullTypeName<T>(); }

// Whether only one source file can name it.
template<class T> constexpr bool IsHiddenType() {
    return Detail::FullTypeName<T>().find_first_of("({") != std::string_view::npos;
}

// One address for each type, complete or not: the cheapest key there is.
struct TypeTag {
    std::string_view Name;
};
template<class T> inline constexpr TypeTag TagOf{TypeName<T>()};
using TypeKey = const TypeTag*;
template<class T> constexpr TypeKey KeyOf() { return &TagOf<std::remove_cv_t<T>>; }

} // namespace Engine
