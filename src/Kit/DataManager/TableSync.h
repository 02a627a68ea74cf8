#pragma once
// Developers' tool: replaces the design tables by the sheets of an online spreadsheet. Its settings are in
// assets/SyncGoogleDriver.json, with the address that exports a sheet as CSV: {0} is the spreadsheet's id, {1} the
// sheet's name.

#include "Engine/Async/Task.h"
#include "Kit/DataManager/BlueprintReader.h"

namespace Engine {
class INetwork;
}

namespace Kit {

struct SyncDataInfo {
    std::string SpreadSheetId;
    REFLECT(SyncDataInfo, SpreadSheetId)
};

struct FeatureSyncCsvWithGoogleDriver {
    SyncDataInfo syncDataInfo;
    std::string Address;
    REFLECT(FeatureSyncCsvWithGoogleDriver, syncDataInfo, Address)

    static FeatureSyncCsvWithGoogleDriver Load(); // throws when there is no such file
    void Save() const;

    // Downloads one sheet as CSV, also for localised texts.
    Task<std::string> DownloadSheet(INetwork& network, std::string sheet) const;
    // Replaces the tables' files. A sheet that is missing or has mistakes is logged, and its table stays as it is.
    Task<> SyncTables(INetwork& network, std::vector<std::shared_ptr<IGenericBlueprintReader>> tables) const;
};

} // namespace Kit
