#pragma once
// Tutorial definitions from `assets/tables/TutorialBlueprint.json`: main tutorials, which run in order, and triggered
// ones. Each is a list of task scripts (Foundation/TaskModule/Steps.h).
//
// The preference "EnableFTUE" enables all tutorials; if it isn't set, the table's `enableFTUE` counts.

#include "Foundation/TaskModule/Steps.h"

namespace Foundation {

struct TutorialRecord {
    int ID = 0;
    std::string Name, Description; // for readers of the table only
    std::vector<TaskEntityData> Tasks;
    REFLECT(TutorialRecord, ID, Name, Description, Tasks)
};
struct TriggeredTutorialRecord : TutorialRecord {
    std::shared_ptr<ITaskRequirementComponentConverter> TaskRequirement; // null: the tutorial never starts
    bool IsRepeatable = true;
    REFLECT_DERIVED(TriggeredTutorialRecord, TutorialRecord, TaskRequirement, IsRepeatable)

    bool IsValid() const { return TaskRequirement != nullptr; }
};

class TutorialBlueprint {
public:
    TutorialBlueprint(); // reads the file
    explicit TutorialBlueprint(std::string_view json);

    std::vector<TutorialRecord> TutorialRecords;
    std::vector<TriggeredTutorialRecord> TriggeredTutorialRecords;
    REFLECT(TutorialBlueprint, TutorialRecords, TriggeredTutorialRecords)

    static bool EnableFTUE();
    static void SetEnableFTUE(bool enable); // saved at once

    // True from the first world that has been shown until the program ends.
    static inline bool IsGameInited = false;

private:
    void Read(std::string_view json, std::string_view name);
};

} // namespace Foundation
