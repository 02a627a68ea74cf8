#pragma once
// Deployment settings from assets/GameConfigs/ZelkConfig.json, one object for each settings class.
//
//     {"BlueprintConfig": {"source": "Cloud", "CatalogAddress": "https://…"}}
//
//     auto tables = GetGameConfig<BlueprintConfig>();       // missing members keep their defaults

#include "Engine/Base/Reflect.h"

namespace Kit {

// False when the file has no section for this class. Throws on a mistake in it.
bool ReadGameConfig(const TypeInfo& type, void* config);

template<class Config> Config GetGameConfig() {
    Config config;
    ReadGameConfig(TypeOf<Config>(), &config);
    return config;
}

} // namespace Kit
