/*
 * Folds letters byte by byte, either into a lowered copy or, in IsSameWord, during the comparison
 * itself, which therefore needs no copies.
 */
#include "Engine/Base/IgnoreCase.h"

#include <algorithm>
#include <cctype>

namespace Engine {

namespace {

char LowerLetter(char letter) { return static_cast<char>(std::tolower(static_cast<unsigned char>(letter))); }

} // namespace

std::string Lower(std::string_view text) {
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), LowerLetter);
    return lower;
}

bool IsSameWord(std::string_view a, std::string_view b) {
    return std::ranges::equal(a, b, {}, LowerLetter, LowerLetter);
}

} // namespace Engine
