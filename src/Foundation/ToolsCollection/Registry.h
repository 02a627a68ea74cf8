#pragma once
// Services that say themselves which key in the data is theirs.

#include "Engine/Base/Error.h"

namespace Foundation {

// Two for one key are a mistake that shows when the game starts.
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
