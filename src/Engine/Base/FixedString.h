#pragma once
// Text of a fixed capacity that lives inside components: ids of abilities, stats and states.
// It compares by bytes. Text that is too long is an error where data is loaded, never a silent cut.

#include "Engine/Base/Error.h"

namespace Engine {

template<size_t Bytes> class FixedString {
public:
    // Two bytes hold the length and one the end mark.
    static constexpr size_t Capacity = Bytes - 3;

    constexpr FixedString() = default;
    constexpr FixedString(const char* text) : FixedString(std::string_view(text)) {}
    FixedString(const std::string& text) : FixedString(std::string_view(text)) {}
    constexpr FixedString(std::string_view text) {
        if (!TryAssign(text)) ThrowTooLong(text);
    }
    template<size_t Other> FixedString(const FixedString<Other>& other) : FixedString(other.View()) {}

    // False, and unchanged, when the text does not fit.
    constexpr bool TryAssign(std::string_view text) {
        if (text.size() > Capacity) return false;
        for (size_t i = 0; i < text.size(); ++i) data[i] = text[i];
        for (size_t i = text.size(); i < length; ++i) data[i] = 0;
        length = static_cast<uint16_t>(text.size());
        return true;
    }

    constexpr std::string_view View() const { return {data, length}; }
    constexpr operator std::string_view() const { return View(); }
    std::string ToString() const { return std::string(View()); }
    constexpr const char* CStr() const { return data; }
    constexpr size_t Size() const { return length; }
    constexpr bool Empty() const { return length == 0; }

    friend constexpr bool operator==(const FixedString& a, const FixedString& b) { return a.View() == b.View(); }
    friend constexpr auto operator<=>(const FixedString& a, const FixedString& b) { return a.View() <=> b.View(); }
    friend constexpr bool operator==(const FixedString& a, std::string_view b) { return a.View() == b; }
    friend constexpr bool operator==(const FixedString& a, const char* b) { return a.View() == b; }
    friend bool operator==(const FixedString& a, const std::string& b) { return a.View() == b; }

private:
    [[noreturn]] static void ThrowTooLong(std::string_view text) {
        throw Error("\"{0}\" is too long: at most {1} bytes fit", text, Capacity);
    }

    uint16_t length = 0;
    char data[Bytes - 2] = {};
};

using FixedString32 = FixedString<32>;
using FixedString64 = FixedString<64>;
using FixedString128 = FixedString<128>;

} // namespace Engine

template<size_t Bytes> struct std::hash<Engine::FixedString<Bytes>> {
    size_t operator()(const Engine::FixedString<Bytes>& text) const {
        return std::hash<std::string_view>()(text.View());
    }
};
