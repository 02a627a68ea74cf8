#pragma once
// All design tables of the game. A table is known to the game by its reader (BlueprintReader.h) and this line:
//
//     BindBlueprints<EnemyBlueprint, WeaponBlueprint>(container);
//
// They are read before the player's data, each from assets/tables/<Table>.csv, or from a newer catalog that was
// downloaded (BlueprintCatalog.h). Mistakes in them are logged, and the rest of the table is used; a catalog is used
// without any mistake, or not at all.

#include "Engine/Async/Task.h"
#include "Kit/DataManager/BlueprintReader.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Engine {
class ZipReader;
}

namespace Kit {

enum class BlueprintSourceType { None, Resource, Addressable, Cloud, GoogleDrive };
REFLECT_ENUM(BlueprintSourceType, None, Resource, Addressable, Cloud, GoogleDrive)

struct BlueprintConfig {
    BlueprintSourceType source = BlueprintSourceType::Resource; // not consulted: a catalog with an address comes first
    std::string currentBlueprintVersion = "1.0.0";
    std::string CatalogAddress;               // where the studio puts newer tables, see BlueprintCatalog.h
    std::string CatalogFolder = "Blueprints"; // where they are kept on the device
    std::string LocalFolder;                  // a designer's own folder: its tables come before all others
    REFLECT(BlueprintConfig, source, currentBlueprintVersion, CatalogAddress, CatalogFolder, LocalFolder)
};

template<class... Readers> void BindBlueprints(Container& container) {
    InjectionUtils::BindAll<IGenericBlueprintReader, Readers...>(container);
}

// The text of a table that came with the program; none when there is no such table.
std::optional<std::string> ReadBuiltInBlueprint(std::string_view table);

class BlueprintService {
public:
    BlueprintService(BlueprintConfig& config, Container& container)
        : config(config), container(container), builtInVersion(config.currentBlueprintVersion) {}

    Task<> LoadAll();                                      // waits only for a download
    const std::string& Version() const { return version; } // of those in use
    // What is wrong with them, one line each: table, row, column, cell, and what was expected.
    const std::vector<std::string>& Mistakes() const { return mistakes; }

private:
    bool ReadAll(const ZipReader* catalog);

    BlueprintConfig& config;
    Container& container;
    const std::string builtInVersion;
    std::string version = builtInVersion;
    std::vector<std::string> mistakes;
    CancelSource lifetime;
};

} // namespace Kit
