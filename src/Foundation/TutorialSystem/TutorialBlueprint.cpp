/*
 * Loads the tutorial definitions from a JSON table and answers whether tutorials are switched on.
 * These are separate paths: both constructors lead to Read, which leaves the lists empty on any
 * error, while EnableFTUE asks the saved preference first and falls back on the table's own value.
 * Once SetEnableFTUE has stored a preference, the table's value no longer counts.
 */
#include "Foundation/TutorialSystem/TutorialBlueprint.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Scene/Assets.h"

namespace Foundation {

static constexpr auto FtueSwitch = "EnableFTUE";

static std::string TutorialFile() { return Assets::FindFile("tables/TutorialBlueprint", {"json"}); }

TutorialBlueprint::TutorialBlueprint() {
    const std::string file = TutorialFile();
    if (file.empty())
        Log::Error("There is no TutorialBlueprint.json: nobody shows a new player the way");
    else
        Read(Assets::ReadText(file), file);
}

TutorialBlueprint::TutorialBlueprint(std::string_view json) { Read(json, "tutorials"); }

// All or nothing: a tutorial with an unknown word might never end, so one mistake disables all tutorials.
void TutorialBlueprint::Read(std::string_view json, std::string_view name) {
    try {
        FromJson(Json::Parse(json, name), *this, {.Strict = true, .Name = name});
    } catch (const std::exception& error) {
        Log::Error("Nobody shows a new player the way: {0}", error.what());
        // FromJson may have filled part of the lists before it threw, so both are emptied.
        TutorialRecords.clear();
        TriggeredTutorialRecords.clear();
    }
}

// Reads only this value, even if the tutorials are invalid.
static bool IsOnInTable() {
    // Evaluated on the first call and kept until the program ends. A missing file means off, but a
    // file without the key means on.
    static const bool isOn = [] {
        const std::string file = TutorialFile();
        if (file.empty()) return false;
        bool enableFTUE = true;
        const Json table = Json::Parse(Assets::ReadText(file), file);
        if (const Json* value = table.Find("enableFTUE")) FromJson(*value, enableFTUE);
        return enableFTUE;
    }();
    return isOn;
}

bool TutorialBlueprint::EnableFTUE() {
    const Preferences& preferences = Preferences::Shared();
    // A stored value other than 1 counts as off.
    return preferences.Has(FtueSwitch) ? preferences.GetInt(FtueSwitch) == 1 : IsOnInTable();
}

void TutorialBlueprint::SetEnableFTUE(bool enable) {
    Preferences::Shared().Set(FtueSwitch, enable ? 1 : 0);
    Preferences::Shared().Flush();
}

} // namespace Foundation
