/*
 * Keeps the list of saved record types, to which each RecordType adds itself on construction, and
 * finds them by key.
 */
#include "Kit/DataManager/RecordType.h"

#include "Engine/Base/Error.h"

namespace Kit {

namespace {
std::vector<const RecordType*>& AllRecordTypes() {
    // A local static, because records register while other source files are initialised, perhaps
    // before a global here would exist.
    static std::vector<const RecordType*> all;
    return all;
}
} // namespace

RecordType::RecordType(std::string_view className, TypeGetter fields, std::shared_ptr<void> (*make)(), bool inBackup)
    : Key("LD-" + std::string(className)), Fields(fields), Make(make), InBackup(inBackup) {
    if (Find(Key)) throw Error("Two saved records are called {0}", className);
    AllRecordTypes().push_back(this);
}

const RecordType* RecordType::Find(std::string_view key) {
    for (const RecordType* type : AllRecordTypes()) {
        if (type->Key == key) return type;
    }
    return nullptr;
}

} // namespace Kit
