#include "Engine/Inject/CurrentContainer.h"

namespace Engine {

namespace {
std::vector<Container*> current; // the newest last
uint32_t version = 0;
} // namespace

CurrentContainer::CurrentContainer(Container& container) : container(&container) {
    current.push_back(&container);
    ++version;
}
// Scenes aren't always unloaded in reverse order.
CurrentContainer::~CurrentContainer() {
    current.erase(std::find(current.begin(), current.end(), container));
    ++version;
}

Container* CurrentContainer::Find() { return current.empty() ? nullptr : current.back(); }
uint32_t CurrentContainer::Version() { return version; }

} // namespace Engine
