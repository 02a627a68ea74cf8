#pragma once
// Deployment settings from assets/GameConfigs/ZelkConfig.json, one object for each settings class.
//
//     {"BlueprintConfig": {"CatalogAddress": "https://…"}}
//
//     auto tables = GetGameConfig<BlueprintConfig>();       // missing members keep their defaults

#include "Engine/Base/Reflect.h"

namespace Kit {

// False when the file has no section for this class. Throws on a mistake in it, unknown members included: a misspelt key
// would leave saves unencrypted.
bool ReadGameConfig(const TypeInfo& type, void* config);
void RefuseOtherSections(std::span<const std::string_view> sections); // throws when the file has any

template<class Config> Config GetGameConfig() {
    Config config;
    ReadGameConfig(TypeOf<Config>(), &config);
    return config;
}

// All settings classes of the program. Throws when the file has a section for none of them.
template<class... Configs> void CheckGameConfig() {
    const std::string_view names[] = {TypeName<Configs>()...};
    RefuseOtherSections(names);
}

} // namespace Kit
