#pragma once
// Typed readers of the design tables (CSV), one class for each table. Declare it in a header and compile its
// implementation in one source file:
//
//     BLUEPRINT(EnemyBlueprint, "Enemy", std::string, EnemyRecord)                 // Units.h
//     BLUEPRINT_READER(EnemyBlueprint)                                             // Units.cpp
//
//     const EnemyRecord& wolf = enemies.GetDataById("Wolf");
//     for (const auto& [id, enemy] : enemies) { … }         // in the order of the rows
//
// A reader with member functions is a class that begins with BLUEPRINT_TABLE:
//
//     class TownBlueprint : public GenericBlueprintReaderByRow<std::string, TownRecord> {
//     public:
//         BLUEPRINT_TABLE(TownBlueprint, "Town")
//         bool IsRestricted(std::string_view townId) const;
//     };
//
// A table of names and values fills the members of one object: GenericBlueprintReaderByCol.

#include "Engine/Base/Error.h"
#include "Engine/Base/Ordered.h"
#include "Engine/Data/CsvRecords.h"

namespace Kit {

class IGenericBlueprintReader {
public:
    explicit IGenericBlueprintReader(std::string_view table) : Table(table) {}
    virtual ~IGenericBlueprintReader() = default;
    // Replaces the content. Returns the mistakes in the text, one line each; correct rows are used.
    virtual std::vector<std::string> DeserializeFromCsv(std::string_view csv) = 0;

    const std::string Table; // the file's name: "Enemy" is assets/tables/Enemy.csv
};

template<class Key, class Record> class GenericBlueprintReaderByRow : public IGenericBlueprintReader {
public:
    explicit GenericBlueprintReaderByRow(std::string_view table)
        : IGenericBlueprintReader(table), records(new OrderedMap<Key, Record>) {}
    ~GenericBlueprintReaderByRow() override { delete records; }
    GenericBlueprintReaderByRow(const GenericBlueprintReaderByRow&) = delete;

    const Record& GetDataById(const Key& id) const {
        const Record* record = TryGetValue(id);
        if (!record) throw Error("Blueprint {0} doesn't contain Id {1}", Table, id);
        return *record;
    }
    const Record* TryGetValue(const Key& id) const { // null without such a row
        auto found = std::as_const(*records).find(id);
        return found == records->end() ? nullptr : &found->second;
    }
    bool ContainsKey(const Key& id) const { return records->contains(id); }
    size_t Count() const { return records->size(); }
    auto begin() const { return std::as_const(*records).begin(); }
    auto end() const { return std::as_const(*records).end(); }

protected:
    using Generic = GenericBlueprintReaderByRow;
    std::vector<std::string> Read(std::string_view csv) { return ReadRecords(csv, Table, *records); }

private:
    OrderedMap<Key, Record>* const
        records; // a pointer, so that headers can name a table without compiling its record type
};

// `Self` is the derived class; the rows are named like its fields.
template<class Self> class GenericBlueprintReaderByCol : public IGenericBlueprintReader {
public:
    using IGenericBlueprintReader::IGenericBlueprintReader;

protected:
    using Generic = GenericBlueprintReaderByCol;
    std::vector<std::string> Read(std::string_view csv) {
        return ReadNamedValues(csv, Table, static_cast<Self&>(*this));
    }
};

#define BLUEPRINT(Reader, Table, Key, Record)                                                                          \
    class Reader : public GenericBlueprintReaderByRow<Key, Record> {                                                   \
    public:                                                                                                            \
        BLUEPRINT_TABLE(Reader, Table)                                                                                 \
    };
#define BLUEPRINT_TABLE(Reader, Name)                                                                                  \
    static constexpr char TableName[] = Name;                                                                          \
    Reader();                                                                                                          \
    ~Reader() override;                                                                                                \
    std::vector<std::string> DeserializeFromCsv(std::string_view csv) override;
#define BLUEPRINT_READER(Reader)                                                                                       \
    Reader::Reader() : Generic(TableName) {}                                                                           \
    Reader::~Reader() = default;                                                                                       \
    std::vector<std::string> Reader::DeserializeFromCsv(std::string_view csv) { return Generic::Read(csv); }

} // namespace Kit
