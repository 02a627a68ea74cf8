#pragma once
// Map of services by the key that each returns. Throws an Error when two have the same key.

#include "Engine/Base/Error.h"

namespace Foundation {

// Duplicate keys are reported when the game starts.
template<class Service>
auto MapByKey(const std::vector<std::shared_ptr<Service>>& services, std::string_view (Service::*key)() const) {
    std::unordered_map<std::string, std::shared_ptr<Service>> map;
    for (auto& service : services) {
        if (!map.emplace((*service.*key)(), service).second) {
            throw Error("Two services are registered for \"{0}\"", (*service.*key)());
        }
    }
    return map;
}

} // namespace Foundation
