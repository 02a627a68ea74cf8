// Fuzz target: CSV parser and records. Cells must survive writing and reading again.

#include "Engine/Base/Clock.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Ordered.h"
#include "Engine/Data/Csv.h"
#include "Engine/Data/CsvRecords.h"

using namespace Engine;

namespace {

struct Cost {
    std::string Pay;
    int Sum = 0;
    REFLECT(Cost, Pay, Sum)
};
struct Stage {
    int No = 0;
    Vector2 Size;
    OrderedMap<std::string, float> Map;
    std::optional<DateTime> End;
    std::vector<Cost> Costs;
    REFLECT(Stage, No, Size, Map, End, Costs)
};
// Three levels of nesting, tower, stage and cost, with lists, maps, a vector and an optional date
// among them, so that one input reaches many kinds of cells.
struct Tower {
    std::string Id;
    std::vector<uint8_t> List;
    OrderedMap<int, Stage> Stages;
    REFLECT(Tower, Id, List, Stages)
};

// Copies the cells, since views would not outlive the reader and the next row reuses the vector.
std::vector<std::vector<std::string>> Rows(std::string_view text) {
    CsvReader reader(text);
    std::vector<std::string_view> cells;
    std::vector<std::vector<std::string>> rows;
    while (reader.NextRow(cells)) rows.emplace_back(cells.begin(), cells.end());
    return rows;
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    std::string text(reinterpret_cast<const char*>(data), size), written;
    std::vector<std::vector<std::string>> rows = Rows(text);
    for (auto& row : rows) {
        // The last cell is recognized by its address, not its text, so equal cells in a row don't
        // end it early.
        for (std::string& cell : row) written += CsvCell(cell) + (&cell == &row.back() ? "\n" : ",");
    }
    // At the start of a text these three bytes are the UTF-8 byte order mark and not data, so such
    // a text is not compared.
    if (!written.starts_with("\xEF\xBB\xBF") && Rows(written) != rows) std::abort();

    OrderedMap<std::string, Tower> towers;
    // With a fixed header the input serves as rows of known columns; in the next call its own
    // first line is the header. The results aren't compared: here only a crash counts.
    ReadRecords("Id,List,No,Size,Map,End,Pay,Sum\n" + text, "Fuzz", towers);
    ReadRecords(text, "Fuzz", towers);
    Stage stage;
    ReadNamedValues(text, "Fuzz", stage);
    return 0;
}
