#pragma once
// Registration and loading of all design tables. Register a reader (BlueprintReader.h):
//
//     BindBlueprints<EnemyBlueprint, WeaponBlueprint>(container);
//
// Tables are read before the player's data, from assets/tables/<Table>.csv or from a newer, downloaded catalog
// (BlueprintCatalog.h). Mistakes are logged, and correct rows are used; a catalog with a mistake is rejected as a
// whole.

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
    BlueprintSourceType source = BlueprintSourceType::Resource; // ignored: `CatalogAddress` alone decides
    std::string currentBlueprintVersion = "1.0.0"; // of the program's own tables; remote configuration can offer others
    std::string CatalogAddress;                    // server with newer tables, see BlueprintCatalog.h
    std::string CatalogFolder = "Blueprints";      // where downloads are kept on the device
    std::string LocalFolder;                       // a designer's own tables, which replace all others
    REFLECT(BlueprintConfig, source, currentBlueprintVersion, CatalogAddress, CatalogFolder, LocalFolder)
};

template<class... Readers> void BindBlueprints(Container& container) {
    InjectionUtils::BindAll<IGenericBlueprintReader, Readers...>(container);
}

// Text of a table from the program's assets; none when there is no such table.
std::optional<std::string> ReadBuiltInBlueprint(std::string_view table);

class BlueprintService {
public:
    BlueprintService(BlueprintConfig& config, Container& container)
        : config(config), container(container), builtInVersion(config.currentBlueprintVersion) {}

    Task<> LoadAll();                                      // waits only for a download
    const std::string& Version() const { return version; } // of the tables in use
    // One line for each mistake: table, row, column, cell, and what was expected.
    const std::vector<std::string>& Mistakes() const { return mistakes; }
    // CSV of the tables in use that are not the program's, by table name.
    const OrderedMap<std::string, std::string>& NewerTexts() const { return newerTexts; }

private:
    bool ReadAll(const ZipReader* catalog);
    bool HasTables(const ZipReader& catalog, const std::vector<std::shared_ptr<IGenericBlueprintReader>>& readers);

    BlueprintConfig& config;
    Container& container;
    const std::string builtInVersion;
    std::string version = builtInVersion;
    std::vector<std::string> mistakes;
    OrderedMap<std::string, std::string> newerTexts;
    CancelSource lifetime;
};

} // namespace Kit
