#pragma once
// For designers, while the game is made: takes the design tables over from their online spreadsheet, a sheet for each
// table. Its settings are the file assets/SyncGoogleDriver.json, which names the address from which a sheet is exported
// as CSV: {0} stands for the spreadsheet, {1} for the sheet.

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

    static FeatureSyncCsvWithGoogleDriver Load(); // an Error when there is no such file
    void Save() const;

    // One sheet as CSV; texts of the localisation are fetched so, too.
    Task<std::string> DownloadSheet(INetwork& network, std::string sheet) const;
    // Replaces the files of the tables. What cannot be had, or has mistakes, is logged and left as it is.
    Task<> SyncTables(INetwork& network, std::vector<std::shared_ptr<IGenericBlueprintReader>> tables) const;
};

} // namespace Kit
