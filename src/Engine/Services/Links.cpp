#include "Engine/Services/Links.h"

namespace Engine {

namespace {
std::string first;
}

const std::string& Links::First() { return first; }
void Links::SetFirst(std::string link) { first = std::move(link); }

void Links::Open(const std::string& link) {
    if (link.empty()) return;
    if (!Opened.HasListeners() && first.empty()) first = link; // phones report the first link after the start
    Opened(link);
}

} // namespace Engine
