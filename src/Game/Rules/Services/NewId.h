#pragma once
// Globally unique ids (GUID).

namespace Game {

std::string NewGuid();                                 // "6f9619ff-8b86-4d01-b42d-00cf4fc964ff"
std::string NewItemId(const std::string& blueprintId); // "W_Sword_6f9619ff-…"

} // namespace Game
