/*
 * Replaces the design tables' CSV files by downloaded sheets, one table after another. A sheet's
 * text must pass FindTableDamage and then parse without mistakes in the table's own reader before
 * it overwrites the file in the tables folder.
 */
#include "Kit/DataManager/TableSync.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Csv.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Services/Device.h"

namespace Kit {

namespace {
std::string SettingsFile() { return Assets::Folder() + "/SyncGoogleDriver.json"; }
} // namespace

FeatureSyncCsvWithGoogleDriver FeatureSyncCsvWithGoogleDriver::Load() {
    return ReadJson<FeatureSyncCsvWithGoogleDriver>(ReadFile(SettingsFile()), {.Strict = true, .Name = SettingsFile()});
}

void FeatureSyncCsvWithGoogleDriver::Save() const { WriteFileWhole(SettingsFile(), JsonText(*this, true)); }

Task<std::string> FeatureSyncCsvWithGoogleDriver::DownloadSheet(INetwork& network, std::string sheet) const {
    return network.Download(Format(Address, syncDataInfo.SpreadSheetId, sheet));
}

Task<> FeatureSyncCsvWithGoogleDriver::SyncTables(INetwork& network,
                                                  std::vector<std::shared_ptr<IGenericBlueprintReader>> tables) const {
    for (auto& table : tables) {
        // Caught inside the loop, so that a failed download or a damaged sheet costs only its own
        // table and the next ones are still tried.
        try {
            std::string csv = co_await DownloadSheet(network, table->Table);
            if (std::string damage = FindTableDamage(csv); !damage.empty()) throw Error("it {0}", damage);
            auto mistakes = table->DeserializeFromCsv(csv);
            for (const std::string& mistake : mistakes) Log::Error("{0}", mistake);
            // One mistake is enough to keep the old file; the sheet's text is written exactly as
            // downloaded.
            if (mistakes.empty()) WriteFileWhole(Assets::Folder() + "/tables/" + table->Table + ".csv", csv);
        } catch (const Error& error) { Log::Error("The sheet {0} isn't taken over: {1}", table->Table, error.what()); }
    }
}

} // namespace Kit
