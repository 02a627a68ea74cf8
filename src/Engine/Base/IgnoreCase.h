#pragma once
// Case-insensitive comparison of texts (ASCII letters only).

#include <string>
#include <string_view>

namespace Engine {

std::string Lower(std::string_view text);
bool IsSameWord(std::string_view a, std::string_view b); // "Stat" and "stat"

} // namespace Engine
