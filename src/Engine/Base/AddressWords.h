#pragma once
// What an address says about a thing that has no picture yet: its words choose what it looks like, the rest of it
// chooses colours, always the same ones.

namespace Engine {

// "icons/Goblin_Archer02.png" → "Goblin_Archer02"
std::string_view NameInAddress(std::string_view address);
// "Goblin_Archer02" → "goblin", "archer"
std::vector<std::string> WordsInName(std::string_view name);
// Is this one of the words, or part of one? Short words must stand alone: an "orc" is in no "force".
bool Mentions(std::span<const std::string> words, std::string_view known);
// The same number for the same text in every run and on every machine.
uint32_t StableHash(std::string_view text);

} // namespace Engine
