/*
 * Turns the lookup of the current container into one that throws instead of returning null.
 */
#include "Kit/Utilities/InjectionUtils.h"

namespace Kit {

Container& InjectionUtils::GetCurrentContainer() {
    if (Container* found = FindCurrentContainer()) return *found;
    throw Error("A service is asked for before there is a container");
}

} // namespace Kit
