#pragma once
// CSV parser and writer for design tables. Cells with commas, quotes or line breaks are quoted.

namespace Engine {

// Reads row by row. Cells are views into the text where possible; they are valid until the next row.
class CsvReader {
public:
    explicit CsvReader(std::string_view text);

    // False at the end. A trailing line break begins no row; an empty line is a row with one empty cell.
    bool NextRow(std::vector<std::string_view>& cells);
    int Row() const { return row; }                 // row number as in a spreadsheet, from 1
    bool HasOpenQuote() const { return openQuote; } // the text ended inside a quoted cell: the last row is incomplete

private:
    const char* ReadQuoted(const char* at, std::string_view& cell);

    const char *next, *end;
    int row = 0;
    bool openQuote = false;
    std::vector<std::unique_ptr<std::string>> unquoted; // storage for cells that contained doubled quotes
    size_t unquotedCount = 0;
};

// A whole table in memory, with access by column name.
class CsvTable {
public:
    // Throws an Error if the text is no table.
    CsvTable(std::string_view text, std::string_view name);

    const std::vector<std::string>& Columns() const { return columns; }
    size_t RowCount() const { return rows.size(); }
    int FindColumn(std::string_view name) const;           // -1 if it doesn't exist
    const std::string& Cell(size_t row, int column) const; // empty if the row is too short
    const std::string& Cell(size_t row, std::string_view column) const { return Cell(row, FindColumn(column)); }

private:
    std::vector<std::string> columns;
    std::vector<std::vector<std::string>> rows;
};

// Detects truncated or foreign tables: returns what is wrong, or an empty text. Exported tables have all cells in every
// row.
std::string FindTableDamage(std::string_view text);

// The cell as written to a file, quoted if necessary.
std::string CsvCell(std::string_view text);

} // namespace Engine
