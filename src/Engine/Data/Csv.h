#pragma once
// Tables as designers export them: cells between commas, quoted where they hold commas, quotes or line breaks.

namespace Engine {

// Goes through a text row by row. Cells are views into the text where they can be; they are valid until the next row.
class CsvReader {
public:
    explicit CsvReader(std::string_view text);

    // False at the end. A line break at the end of the text begins no row; an empty line is a row with one empty cell.
    bool NextRow(std::vector<std::string_view>& cells);
    int Row() const { return row; }                 // the number that a spreadsheet shows beside the row, from 1
    bool HasOpenQuote() const { return openQuote; } // the text ended inside a quoted cell: the last row is not whole

private:
    const char* ReadQuoted(const char* at, std::string_view& cell);

    const char *next, *end;
    int row = 0;
    bool openQuote = false;
    std::vector<std::unique_ptr<std::string>> unquoted; // cells that had doubled quotes
    size_t unquotedCount = 0;
};

// A whole table by the names of its columns, for those who need no records.
class CsvTable {
public:
    // Throws an Error when the text is no table.
    CsvTable(std::string_view text, std::string_view name);

    const std::vector<std::string>& Columns() const { return columns; }
    size_t RowCount() const { return rows.size(); }
    int FindColumn(std::string_view name) const;           // -1 when it is not there
    const std::string& Cell(size_t row, int column) const; // empty where a row is too short
    const std::string& Cell(size_t row, std::string_view column) const { return Cell(row, FindColumn(column)); }

private:
    std::vector<std::string> columns;
    std::vector<std::vector<std::string>> rows;
};

// What shows that a text from outside is no table, or only the beginning of one; empty when nothing does. Exported
// tables have all cells in every row.
std::string FindTableDamage(std::string_view text);

// A cell as it has to stand in a file.
std::string CsvCell(std::string_view text);

} // namespace Engine
