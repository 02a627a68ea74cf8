#pragma once
// What a new player is shown, and when. `assets/tables/TutorialBlueprint.json` holds the main tutorials, which follow one
// another, and those that wait for a moment of their own. A tutorial is a list of steps, written in the words of tasks
// (Foundation/TaskModule/Steps.h).
//
// The preference "EnableFTUE" switches all of it on or off; as long as nobody has written it, the table's `enableFTUE` counts.

#include "Foundation/TaskModule/Steps.h"

namespace Foundation {

struct TutorialRecord {
    int ID = 0;
    std::string Name, Description; // for those who read the table
    std::vector<TaskEntityData> Tasks;
    REFLECT(TutorialRecord, ID, Name, Description, Tasks)
};
struct TriggeredTutorialRecord : TutorialRecord {
    std::shared_ptr<ITaskRequirementComponentConverter> TaskRequirement; // without one it never begins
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
    static void SetEnableFTUE(bool enable); // is kept at once

    // A world has come to life, and can be shown. It stays on from the first one to the end of the program.
    static inline bool IsGameInited = false;

private:
    void Read(std::string_view json, std::string_view name);
};

} // namespace Foundation
