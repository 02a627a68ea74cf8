#pragma once
// The design tables, as the game asks for them. A table of records is a class of its own, named after what it holds:
//
//     class EnemyBlueprint : public GenericBlueprintReaderByRow<std::string, EnemyRecord> {
//     public:
//         EnemyBlueprint() : GenericBlueprintReaderByRow("Enemy") {}
//     };
//
//     const EnemyRecord& wolf = enemies.GetDataById("Wolf");
//     for (const auto& [id, enemy] : enemies) { … }         // in the order of the rows
//
// A table of names and values is one object whose members the rows set: GenericBlueprintReaderByCol.

#include "Engine/Base/Error.h"
#include "Engine/Base/Ordered.h"
#include "Engine/Data/CsvRecords.h"

namespace Kit {

class IGenericBlueprintReader {
public:
    explicit IGenericBlueprintReader(std::string_view table) : Table(table) {}
    virtual ~IGenericBlueprintReader() = default;
    // Replaces what was there. Gives the mistakes of the text, one line each; the rest of the table is read.
    virtual std::vector<std::string> DeserializeFromCsv(std::string_view csv) = 0;

    const std::string Table; // "BlueprintData/" + Table + ".csv"
};

template<class Key, class Record> class GenericBlueprintReaderByRow : public IGenericBlueprintReader {
public:
    using IGenericBlueprintReader::IGenericBlueprintReader;

    std::vector<std::string> DeserializeFromCsv(std::string_view csv) override {
        return ReadRecords(csv, Table, records);
    }

    const Record& GetDataById(const Key& id) const {
        const Record* record = TryGetValue(id);
        if (!record) throw Error("Blueprint {0} doesn't contain Id {1}", Table, id);
        return *record;
    }
    const Record* TryGetValue(const Key& id) const { // null when the table does not have it
        auto found = records.find(id);
        return found == records.end() ? nullptr : &found->second;
    }
    bool ContainsKey(const Key& id) const { return records.contains(id); }
    size_t Count() const { return records.size(); }
    auto begin() const { return records.begin(); }
    auto end() const { return records.end(); }

private:
    OrderedMap<Key, Record> records;
};

// `Self` is the derived class; its field list names the rows.
template<class Self> class GenericBlueprintReaderByCol : public IGenericBlueprintReader {
public:
    using IGenericBlueprintReader::IGenericBlueprintReader;
    std::vector<std::string> DeserializeFromCsv(std::string_view csv) override {
        return ReadNamedValues(csv, Table, static_cast<Self&>(*this));
    }
};

} // namespace Kit
