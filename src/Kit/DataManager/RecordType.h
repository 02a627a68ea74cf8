#pragma once
// Type registration of saved records. Any class with a field list can be one; its key is "LD-" and its name. Register
// it in the source file of its manager:
//
//     SAVED_RECORD(UserInventory)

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

// A record can exclude itself from cloud backups: `static constexpr bool BackupExclude = true;`
template<class T> constexpr bool IsInBackup() {
    if constexpr (requires { T::BackupExclude; }) return !T::BackupExclude;
    return true;
}

namespace Detail {
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wnon-template-friend"
template<class T> struct RecordMark { friend const RecordType& SavedRecord(RecordMark); };
#pragma GCC diagnostic pop
template<class T> struct RecordDefinition {
    [[gnu::used]] friend const RecordType& SavedRecord(RecordMark<T>) { return Type; }
    static const RecordType Type;
};
template<class T> const RecordType RecordDefinition<T>::Type{
    TypeName<T>(), &TypeOf<T>, []() -> std::shared_ptr<void> { return std::make_shared<T>(); }, IsInBackup<T>()};
} // namespace Detail

// A missing SAVED_RECORD is a linker error with the record's name. Records in unnamed namespaces need none.
template<class T> const RecordType& RecordTypeOf() {
    if constexpr (IsHiddenType<T>()) (void)sizeof(Detail::RecordDefinition<T>);
    return SavedRecord(Detail::RecordMark<T>());
}
template<class T> const RecordType& DefineRecord() {
    (void)sizeof(Detail::RecordDefinition<T>);
    return RecordTypeOf<T>();
}
#define SAVED_RECORD(Record)                                                                                           \
    [[maybe_unused]] static const Kit::RecordType& SavedAs##Record = Kit::DefineRecord<Record>();

} // namespace Kit
