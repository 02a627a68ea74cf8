#pragma once
// What the player copies, to paste it elsewhere.

#include <string>

namespace Engine {

void CopyToClipboard(const std::string& text); // nothing without a window

} // namespace Engine
