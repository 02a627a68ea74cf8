/*
 * Splits CSV text into rows of cells, keeps whole tables in memory, checks text for damage and
 * quotes single cells for writing. CsvReader walks through the text once; CsvTable copies its
 * rows, while FindTableDamage only counts their cells. Both ask about an open quote after the last
 * row, since the reader notes it and doesn't fail.
 */
#include "Engine/Data/Csv.h"

#include "Engine/Base/Error.h"
#include "Engine/Base/Format.h"

namespace Engine {

CsvReader::CsvReader(std::string_view text) : next(text.data()), end(text.data() + text.size()) {
    if (text.starts_with("\xEF\xBB\xBF")) next += 3;
}

// Cells are views into the text or into the unquoted buffers, which the next call overwrites. An
// empty line gives one empty cell and a comma at the very end an empty last cell, but a final line
// break starts no further row.
bool CsvReader::NextRow(std::vector<std::string_view>& cells) {
    cells.clear();
    unquotedCount = 0;
    if (next == end) return false;
    ++row;
    const char* at = next;
    while (true) {
        if (at != end && *at == '"') {
            at = ReadQuoted(at + 1, cells.emplace_back());
        } else {
            const char* begin = at;
            while (at != end && *at != ',' && *at != '\n' && *at != '\r') ++at;
            cells.emplace_back(begin, at - begin);
        }
        if (at != end && *at == ',') {
            ++at;
            continue;
        }
        if (at != end && *at++ == '\r' && at != end && *at == '\n') ++at;
        next = at;
        return true;
    }
}

// Reads from behind the opening quote to the end of the cell. Text after the closing quote belongs to the cell, too.
const char* CsvReader::ReadQuoted(const char* at, std::string_view& cell) {
    const char* close = static_cast<const char*>(std::memchr(at, '"', end - at));
    if (close && (close + 1 == end || close[1] == ',' || close[1] == '\n' || close[1] == '\r')) {
        cell = {at, static_cast<size_t>(close - at)};
        return close + 1;
    }
    // Buffers are reused from row to row. Each string has its own allocation, so views of earlier
    // cells stay valid when this vector grows.
    if (unquotedCount == unquoted.size()) unquoted.push_back(std::make_unique<std::string>());
    std::string& text = *unquoted[unquotedCount++];
    text.clear();
    // Each pass copies up to a quote. A doubled one stands for one quote and the cell goes on; any
    // other ends the quoted part, so "ab"cd gives abcd.
    while (true) {
        if (!close) {
            openQuote = true;
            text.append(at, end);
            at = end;
            break;
        }
        text.append(at, close);
        at = close + 1;
        if (at != end && *at == '"') {
            text += '"';
            ++at;
        } else {
            while (at != end && *at != ',' && *at != '\n' && *at != '\r') text += *at++;
            break;
        }
        close = static_cast<const char*>(std::memchr(at, '"', end - at));
    }
    cell = text;
    return at;
}

CsvTable::CsvTable(std::string_view text, std::string_view name) {
    CsvReader reader(text);
    std::vector<std::string_view> cells;
    if (!reader.NextRow(cells)) throw Error("Table \"{0}\" is empty", name);
    columns.assign(cells.begin(), cells.end());
    while (reader.NextRow(cells)) rows.emplace_back(cells.begin(), cells.end());
    if (reader.HasOpenQuote()) throw Error("Table \"{0}\", row {1}: a quote is never closed", name, reader.Row());
}

int CsvTable::FindColumn(std::string_view name) const {
    auto found = std::find(columns.begin(), columns.end(), name);
    return found == columns.end() ? -1 : static_cast<int>(found - columns.begin());
}

// A column of -1 from FindColumn, or a row too short for the column, gives an empty string instead
// of an error.
const std::string& CsvTable::Cell(size_t row, int column) const {
    static const std::string none;
    return row < rows.size() && column >= 0 && static_cast<size_t>(column) < rows[row].size() ? rows[row][column]
                                                                                              : none;
}

static bool IsUtf8(std::string_view text) {
    for (size_t at = 0; at < text.size();) {
        auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
        const unsigned first = byte(at);
        if (first < 0x80) {
            ++at;
            continue;
        }
        const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
        // Keeps the payload bits of the first byte. With two more bytes the mask is 0x0F, so E2 82
        // AC gives 0x2, then 0x82, then 0x20AC.
        uint32_t code = first & (0x3F >> more);
        for (int i = 1; i <= more; ++i) {
            if ((byte(at + i) & 0xC0) != 0x80) return false;
            code = code << 6 | (byte(at + i) & 0x3F);
        }
        constexpr uint32_t least[] = {0, 0x80, 0x800, 0x10000};
        if (first < 0xC2 || code < least[more] || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) return false;
        at += more + 1;
    }
    return true;
}

std::string FindTableDamage(std::string_view text) {
    if (!IsUtf8(text)) return "is no UTF-8";
    size_t begin = text.starts_with("\xEF\xBB\xBF") ? 3 : 0;
    begin = std::min(text.find_first_not_of(" \t\r\n", begin), text.size());
    if (text.substr(begin).starts_with('<') || text.substr(begin).starts_with('{')) return "is no table";
    CsvReader reader(text);
    std::vector<std::string_view> cells;
    // Only the width of the final row is kept, because a text that was cut off is short there:
    // under three columns, a final 7,Sw is reported. A blank line counts as complete.
    size_t columns = reader.NextRow(cells) ? cells.size() : 0, last = columns;
    while (reader.NextRow(cells)) last = cells.size() == 1 && cells[0].empty() ? columns : cells.size();
    if (reader.Row() < 2) return "has no rows";
    if (reader.HasOpenQuote() || last < columns) return Format("ends in the middle of row {0}", reader.Row());
    return "";
}

// Doubles inner quotes, which ReadQuoted turns back into one: a"b becomes "a""b".
std::string CsvCell(std::string_view text) {
    if (text.find_first_of(",\"\r\n") == std::string_view::npos) return std::string(text);
    std::string cell = "\"";
    for (char c : text) {
        if (c == '"') cell += '"';
        cell += c;
    }
    return cell + '"';
}

} // namespace Engine
