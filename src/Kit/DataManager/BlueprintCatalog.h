#pragma once
// Design tables that are newer than the program. The studio puts them at an address, one folder for each version:
//
//     <address>/1.2.0/catalog.json     {"Version": "1.2.0", "File": "tables.zip", "Hash": "9f3a…"}
//     <address>/1.2.0/tables.zip       Enemy.csv, Weapon.csv, …
//
// What was downloaded is kept on the device and serves without a network from then on. The hash is that of the archive
// (EncryptionService::Checksum), and the address begins with https://. Whatever is wrong with any of it is logged, and
// the tables of the program are used.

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

// The archive of one version: the newest that can be had in a few seconds, or in one when some is kept; or none. A
// download that takes longer goes on and serves from the next start on.
Task<std::shared_ptr<ZipReader>> OpenBlueprintCatalog(INetwork& network, std::string address, std::string version,
                                                      std::string folder);

} // namespace Kit
