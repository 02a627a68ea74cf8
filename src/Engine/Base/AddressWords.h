#pragma once
// Splits asset addresses into words. Assets without a file get a placeholder: known words choose its shape, a hash of
// the address its colours.

namespace Engine {

// "icons/Goblin_Archer02.png" → "Goblin_Archer02"
std::string_view NameInAddress(std::string_view address);
// "Goblin_Archer02" → "goblin", "archer"
std::vector<std::string> WordsInName(std::string_view name);
// True if one of the words is `known` or contains it. Short words must match as a whole: "force" doesn't mention "orc".
bool Mentions(std::span<const std::string> words, std::string_view known);
// Hash that is the same in every run and on every machine.
uint32_t StableHash(std::string_view text);

} // namespace Engine
