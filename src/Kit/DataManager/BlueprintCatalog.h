#pragma once
// Downloadable design tables that replace those of the program. The server has a folder for each version:
//
//     <address>/1.2.0/catalog.json     {"Version": "1.2.0", "File": "tables.zip", "Hash": "9f3a…"}
//     <address>/1.2.0/tables.zip       Enemy.csv, Weapon.csv, …
//
// Downloads are kept on the device and used offline, too. Hash: EncryptionService::Checksum of the archive. The address
// must begin with https://. Errors are logged, and the program's own tables are used.

#include "Engine/Async/Task.h"
#include "Engine/Base/Reflect.h"

namespace Engine {
class INetwork;
class ZipReader;
} // namespace Engine

namespace Kit {

struct BlueprintCatalog {
    std::string Version, File, Hash;
    REFLECT(BlueprintCatalog, Version, File, Hash)
};

// Returns the archive of one version, or null. Waits at most 5 s for a download, or 1 s when an older one is kept; a
// slower download completes in the background and is used at the next start.
Task<std::shared_ptr<ZipReader>> OpenBlueprintCatalog(INetwork& network, std::string address, std::string version,
                                                      std::string folder);

} // namespace Kit
