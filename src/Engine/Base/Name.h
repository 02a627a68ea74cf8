#pragma once
// Interned string: equal texts share one integer id, so components compare and copy names as cheaply as integers. For
// ids of abilities, stats, game states.

#include "Engine/Base/TypeName.h"

namespace Engine {

class Name {
public:
    constexpr Name() = default;
    Name(std::string_view text) : id(Find(text)) {}
    Name(const char* text) : Name(std::string_view(text)) {}
    Name(const std::string& text) : Name(std::string_view(text)) {}

    std::string_view View() const;
    operator std::string_view() const { return View(); }
    std::string ToString() const { return std::string(View()); }
    constexpr bool Empty() const { return id == 0; }
    constexpr uint32_t Id() const { return id; } // differs between runs

    friend constexpr bool operator==(Name a, Name b) { return a.id == b.id; }
    friend bool operator==(Name a, std::string_view b) { return a.View() == b; }
    friend bool operator==(Name a, const char* b) { return a.View() == b; }

private:
    static uint32_t Find(std::string_view text);

    uint32_t id = 0; // 0: the empty text
};

} // namespace Engine

template<> struct std::hash<Engine::Name> {
    size_t operator()(Engine::Name name) const noexcept { return name.Id() * 0x9E3779B97F4A7C15ull >> 16; }
};
