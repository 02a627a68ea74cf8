/*
 * Turns the rows of a CSV table into objects described by TypeInfo and collects errors as texts
 * instead of stopping at the first bad cell. ReadRecords takes the first row as the header and
 * offers the others to a RecordReader, which fills one record at a time and hands each row on to
 * the readers of nested tables. They all share one Table with the header, the current row and the
 * errors. A record enters its container only when the next one begins or Finish is called, so
 * Finish must follow the last row. ReadNamedValues needs no records: its rows set members of one
 * existing object.
 */
#include "Engine/Data/CsvRecords.h"

#include "Engine/Base/Error.h"
#include "Engine/Base/Math.h"
#include "Engine/Data/Csv.h"
#include "Engine/Data/CsvCells.h"

namespace Engine {

namespace {

using Cells = std::vector<std::string_view>;

// Column -1, as returned by Table::Find, and rows shorter than the header both give an empty cell.
std::string_view CellAt(const Cells& cells, int column) {
    return column >= 0 && static_cast<size_t>(column) < cells.size() ? cells[column] : std::string_view();
}

bool IsBlank(std::string_view cell) { return cell.find_first_not_of(" \t") == std::string_view::npos; }

// Records are read from several columns; pairs, vectors and colours are classes that fit into one cell.
bool IsRecord(const TypeInfo& type) {
    // A class with a converter also counts as a single cell. Registering one therefore changes
    // which columns a table needs.
    static constexpr TypeKey inOneCell[] = {KeyOf<Vector2>(),    KeyOf<Vector3>(), KeyOf<Vector4>(),
                                            KeyOf<Quaternion>(), KeyOf<Color>(),   KeyOf<Rect>()};
    return type.Shape == Shape::Class &&
           std::find(std::begin(inOneCell), std::end(inOneCell), type.Key) == std::end(inOneCell) &&
           !HasCellConverter(type.Key) && !(type.Fields.size() == 2 && type.Fields[0].Name == "Item1");
}
bool IsSubTable(const TypeInfo& type) {
    // Lists and maps of plain values are no nested tables; they are read from one cell, such as
    // "a,b".
    return (type.Shape == Shape::List || type.Shape == Shape::Map) && !HasCellConverter(type.Key) &&
           IsRecord(type.ElementType());
}

// Calls itself for element types, so a list of floats gives: a list "a,b" with a number in it.
std::string Expectation(const TypeInfo& type) {
    switch (type.Shape) {
    case Shape::Int:
        return type.Unsigned ? "a whole number from 0 that isn't too large" : "a whole number that isn't too large";
    case Shape::Float: return "a number";
    case Shape::Bool: return "true or false";
    case Shape::Text: return "a shorter text";
    case Shape::List: return Format("a list \"a,b\" with {0} in it", Expectation(type.ElementType()));
    case Shape::Map:
        return Format("\"a:1,b:2\", each once, with {0} behind the colon", Expectation(type.ElementType()));
    case Shape::Maybe: return Expectation(type.ElementType());
    case Shape::Enum: {
        std::string text = "one of ";
        // The address tells the first name, which gets no comma before it.
        for (const EnumName& name : type.EnumNames)
            text.append(&name == &type.EnumNames[0] ? "" : ", ").append(name.Name);
        return text;
    }
    default: return Format("a {0}", type.Name);
    }
}

// State of the table that is being read, with its errors.
struct Table {
    static constexpr size_t MostErrors = 100; // a file of another format would give one for each cell

    std::string_view Name;
    std::vector<std::string> Header;
    int Row = 0;
    std::vector<std::string> Errors;
    size_t Unlisted = 0;

    int Find(std::string_view column) const {
        auto found = std::find(Header.begin(), Header.end(), column);
        return found == Header.end() ? -1 : static_cast<int>(found - Header.begin());
    }
    void Report(std::string text) {
        // Once the list is full, reports are only counted, repeated ones included. Before that, a
        // text already listed is dropped, for example when two nested records miss the same
        // column.
        if (Errors.size() >= MostErrors) {
            ++Unlisted;
        } else if (std::find(Errors.begin(), Errors.end(), text) == Errors.end()) {
            Errors.push_back(std::move(text));
        }
    }
    void BadCell(int row, std::string_view column, std::string_view cell, const TypeInfo& type) {
        Report(Format("Table \"{0}\", row {1}, column {2}: expected {3}, found \"{4}\"", Name, row, column,
                      Expectation(type), cell.substr(0, 200)));
    }
    // Call it last and once, since it moves the errors out. The summary bypasses the limit: 130
    // different errors give 100 texts and one that says "30 more errors".
    std::vector<std::string> Close(const CsvReader& reader) {
        if (reader.HasOpenQuote())
            Report(Format("Table \"{0}\", row {1}: a quote is never closed", Name, reader.Row()));
        if (Unlisted) Errors.push_back(Format("Table \"{0}\": {1} more errors", Name, Unlisted));
        return std::move(Errors);
    }
};

// Reads the records of a table or nested table. The current record stays here while rows still add to it; it moves into
// its container when the next one begins.
class RecordReader {
public:
    RecordReader(Table& table, const TypeInfo& container, std::string_view member, std::string_view keyColumn,
                 int depth)
        : table(table), container(container), type(container.ElementType()), current(type) {
        // The constructor builds the readers of nested tables through AddMembers. For a type with
        // a list of itself that would never end, so the ninth level below the table throws.
        if (depth > 8) throw Error("Table \"{0}\": the records of {1} hold themselves", table.Name, member);
        if (container.Shape == Shape::Map) key.emplace(container.KeyType());
        // The type's own key wins over the caller's. The loop below runs only if neither is given
        // and stops at the first member that fits into one cell.
        if (!type.CsvKey.empty()) keyColumn = type.CsvKey;
        for (size_t i = 0; i < type.Fields.size() && keyColumn.empty(); ++i) {
            const TypeInfo& field = type.Fields[i].Type();
            if (!IsRecord(field) && !IsSubTable(field)) keyColumn = type.Fields[i].Name;
        }
        // If the column is missing, keyCell stays -1 and each key looks blank. No record ever
        // begins, and the table gives this one error instead of one for each member.
        keyCell = table.Find(keyColumn);
        keyName = keyColumn;
        if (keyCell >= 0)
            AddMembers(type, 0, depth);
        else
            table.Report(Format("Table \"{0}\" has no column {1}, which begins the records of {2}", table.Name,
                                keyColumn, member));
    }

    void Offer(const Cells& cells, void* into) {
        std::string_view keyText = CellAt(cells, keyCell);
        if (!IsBlank(keyText)) {
            // The previous record must be stored first, because Begin overwrites the key, its row
            // and its text.
            Finish(into);
            Begin(cells, keyText);
        }
        // Drops rows before the first record and rows that belong to a record with an invalid key.
        if (!open) return;
        // The row that begins a record is offered as well, so the first nested record can stand
        // beside its owner. With the rows "a,1" and ",2", both 1 and 2 go to the nested table of
        // "a".
        for (SubTable& sub : subTables) sub.Records->Offer(cells, At(sub.Offset));
    }

    void Finish(void* into) {
        if (!open) return;
        open = false;
        // Nested records go into lists inside the current record, so they must be stored before
        // the hooks look at it and before it is inserted.
        for (SubTable& sub : subTables) sub.Records->Finish(At(sub.Offset));
        for (auto& [offset, hook] : hooks) hook(At(offset));
        if (!container.Insert(into, key ? key->Get() : nullptr, current.Get())) {
            table.Report(Format("Table \"{0}\", row {1}, column {2}: the key \"{3}\" was there before", table.Name,
                                beginRow, keyName, beginKey));
        }
        // Starts the next record from defaults. Otherwise nested lists and members of this one
        // could show up in it.
        type.Destroy(current.Get());
        type.Construct(current.Get());
    }

private:
    struct Column {
        std::string_view Name;
        const TypeInfo* Type;
        // Counted from the start of the outermost record of this reader: a member at 8 in a nested
        // record at 16 has the offset 24.
        uint32_t Offset;
        int Cell;
        CellReader Read;
    };
    struct SubTable {
        uint32_t Offset;
        std::unique_ptr<RecordReader> Records;
    };

    void* At(uint32_t offset) { return static_cast<std::byte*>(current.Get()) + offset; }

    // The members of a nested record are further columns of the same row.
    void AddMembers(const TypeInfo& owner, uint32_t offset, int depth) {
        for (const FieldInfo& field : owner.Fields) {
            const TypeInfo& fieldType = field.Type();
            uint32_t at = offset + field.Offset;
            if (IsSubTable(fieldType)) {
                // No key column is passed on, so a nested table uses the CsvKey of its type or the
                // first plain member.
                subTables.push_back({at, std::make_unique<RecordReader>(table, fieldType, field.Name, "", depth + 1)});
            } else if (IsRecord(fieldType)) {
                // The depth stays the same, since a class can't contain itself by value and this
                // recursion must end.
                AddMembers(fieldType, at, depth);
            } else if (int cell = table.Find(field.Name); cell >= 0) {
                columns.push_back({field.Name, &fieldType, at, cell, CellReaderOf(fieldType)});
            } else {
                table.Report(Format("Table \"{0}\" has no column {1}", table.Name, field.Name));
            }
        }
        // Added after the members, so the hook of an inner record runs before that of its owner,
        // which can rely on it.
        if (owner.OnRead) hooks.push_back({offset, owner.OnRead});
    }

    void Begin(const Cells& cells, std::string_view keyText) {
        // Kept for the message about a repeated key, which Finish reports only after later rows
        // were read. The text is copied because cells are views that the next row invalidates.
        beginRow = table.Row;
        beginKey = keyText;
        if (key && !ReadCell(container.KeyType(), key->Get(), keyText)) {
            // A record without a valid key is skipped with all its rows.
            table.BadCell(table.Row, keyName, keyText, container.KeyType());
            return;
        }
        open = true;
        for (const Column& column : columns) {
            std::string_view cell = CellAt(cells, column.Cell);
            if (column.Read(*column.Type, At(column.Offset), cell)) continue;
            table.BadCell(table.Row, column.Name, cell, *column.Type);
            column.Type->Destroy(At(column.Offset)); // it may be half read
            // Back to the default, so the record stays usable and the remaining columns are still
            // read.
            column.Type->Construct(At(column.Offset));
        }
    }

    Table& table;
    // The type has to be declared before the current record, which is constructed from it: members
    // are initialised in this order.
    const TypeInfo &container, &type;
    std::string keyName, beginKey;
    int keyCell = -1, beginRow = 0;
    std::vector<Column> columns;
    std::vector<SubTable> subTables;
    std::vector<std::pair<uint32_t, void (*)(void*)>> hooks;
    AnyValue current;
    std::optional<AnyValue> key;
    bool open = false;
};

} // namespace

std::vector<std::string> ReadRecords(std::string_view csv, std::string_view name, const TypeInfo& container, void* into,
                                     std::string_view keyColumn) {
    CsvReader reader(csv);
    Table table{.Name = name};
    Cells cells;
    container.Clear(into);
    if (!reader.NextRow(cells)) return {Format("Table \"{0}\" is empty", name)};
    // Copied, because the views in the cells end with the next call of NextRow.
    for (std::string_view cell : cells) table.Header.emplace_back(cell);

    RecordReader records(table, container, "the table", keyColumn, 0);
    while (reader.NextRow(cells)) {
        table.Row = reader.Row();
        // With three columns and a row of five cells, this checks the last two. Blank ones are
        // fine; the first filled one is reported, and the row is read nevertheless.
        for (size_t i = table.Header.size(); i < cells.size(); ++i) {
            if (IsBlank(cells[i])) continue;
            table.Report(Format("Table \"{0}\", row {1}: the cell \"{2}\" stands under no column", name, table.Row,
                                cells[i].substr(0, 200)));
            break;
        }
        records.Offer(cells, into);
    }
    records.Finish(into);
    return table.Close(reader);
}

std::vector<std::string> ReadNamedValues(std::string_view csv, std::string_view name, const TypeInfo& type,
                                         void* object) {
    CsvReader reader(csv);
    Table table{.Name = name};
    Cells cells;
    bool namesSomething = false;
    while (reader.NextRow(cells)) {
        const FieldInfo* field = type.FindField(cells[0]);
        std::string_view cell = CellAt(cells, 1);
        // Also skips a header row, unless its first cell happens to be the name of a member.
        if (!field) continue;
        namesSomething = true;
        const TypeInfo& kind = field->Type();
        if (AnyValue trial(kind); !ReadCell(kind, trial.Get(), cell)) { // keeps the old value if the cell is invalid
            table.BadCell(reader.Row(), field->Name, cell, kind);
            continue;
        }
        // Some readers leave a member as it is for an empty cell, such as those of pairs and
        // vectors. Starting from a new value makes an empty cell mean the default instead of the
        // old content.
        kind.Destroy(field->In(object));
        kind.Construct(field->In(object));
        ReadCell(kind, field->In(object), cell);
    }
    // Row 0 means that not even one row was read.
    if (reader.Row() == 0)
        table.Report(Format("Table \"{0}\" is empty", name));
    else if (!namesSomething)
        table.Report(Format("Table \"{0}\" names no value that the game knows", name));
    return table.Close(reader);
}

} // namespace Engine
