#include "Kit/Utilities/InjectionUtils.h"

namespace Kit {

namespace {
std::vector<Container*> current; // the newest last
}

Container* InjectionUtils::FindCurrentContainer() { return current.empty() ? nullptr : current.back(); }

Container& InjectionUtils::GetCurrentContainer() {
    if (Container* found = FindCurrentContainer()) return *found;
    throw Error("A service is asked for before there is a container");
}

CurrentContainer::CurrentContainer(Container& container) : container(&container) { current.push_back(&container); }
// Scenes may be unloaded in any order.
CurrentContainer::~CurrentContainer() { current.erase(std::find(current.begin(), current.end(), container)); }

} // namespace Kit
