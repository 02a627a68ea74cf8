#pragma once
// What is known of a kind of saved record. Any class with a field list can be one; its key is "LD-" and its name.

#include "Engine/Base/Reflect.h"

namespace Kit {

struct RecordType {
    RecordType(std::string_view className, TypeGetter fields, std::shared_ptr<void> (*make)(), bool inBackup);
    static const RecordType* Find(std::string_view key); // null for a record that this version does not know

    std::string Key;
    TypeGetter Fields;
    std::shared_ptr<void> (*Make)();
    bool InBackup;
};

// A record that stays on its device says so: `static constexpr bool BackupExclude = true;`
template<class T> constexpr bool IsInBackup() {
    if constexpr (requires { T::BackupExclude; }) return !T::BackupExclude;
    return true;
}

// Every kind that the program saves is known from its start, whether its manager exists yet or not.
template<class T> inline const RecordType RecordTypeOf{
    TypeName<T>(), &TypeOf<T>, []() -> std::shared_ptr<void> { return std::make_shared<T>(); }, IsInBackup<T>()};

} // namespace Kit
