#pragma once
// Copies text to the system's clipboard.

#include <string>

namespace Engine {

void CopyToClipboard(const std::string& text); // does nothing without a window

} // namespace Engine
