#pragma once
// Settings for whoever publishes the game, in assets/GameConfigs/ZelkConfig.json: an object for each class of settings.
//
//     {"BlueprintConfig": {"source": "Cloud", "CatalogAddress": "https://…"}}
//
//     auto tables = GetGameConfig<BlueprintConfig>();       // as the class says where the file says nothing

#include "Engine/Base/Reflect.h"

namespace Kit {

// False when the file has nothing for this class. A mistake in it is an Error.
bool ReadGameConfig(const TypeInfo& type, void* config);

template<class Config> Config GetGameConfig() {
    Config config;
    ReadGameConfig(TypeOf<Config>(), &config);
    return config;
}

} // namespace Kit
