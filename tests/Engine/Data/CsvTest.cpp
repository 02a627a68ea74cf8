// Design tables: cells, records with nested tables, and error messages.

#include "Engine/Data/Csv.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/Error.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Ordered.h"
#include "Engine/Data/CsvRecords.h"
#include "Engine/Data/JsonObjects.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

enum class Grade { Common, Rare };
REFLECT_ENUM(Grade, Common, Rare)

struct Cost {
    std::string PaymentType;
    int Amount = 0;
    REFLECT(Cost, PaymentType, Amount)
};
struct Bonus {
    float Factor = 1;
    std::vector<Cost> Costs;
    REFLECT(Bonus, Factor, Costs)
};
// Records normally begin at the column of their first field, which here would be Note. CsvKey
// makes StageId begin them instead, so a stage with an empty note still starts a new record.
struct Stage {
    static constexpr std::string_view CsvKey = "StageId";
    std::string Note;
    int StageId = 0;
    Bonus Extra; // read from the same row
    REFLECT(Stage, Note, StageId, Extra)
};
struct Tower {
    std::string Id;
    Vector2 Size;
    OrderedMap<std::string, Stage> Stages;
    REFLECT(Tower, Id, Size, Stages)
};

struct Everything {
    std::string Id;
    int Whole = 7;
    uint8_t Small = 0;
    float Real = 0;
    bool Flag = false;
    Grade Star = Grade::Rare;
    std::vector<short> Shape;
    OrderedMap<std::string, Grade> Map;
    std::pair<std::string, int> Pair;
    std::vector<std::pair<std::string, int>> Pairs;
    Vector3 Place;
    Color Tint;
    DateTime Begin;
    std::optional<DateTime> End;
    REFLECT(Everything, Id, Whole, Small, Real, Flag, Star, Shape, Map, Pair, Pairs, Place, Tint, Begin, End)
};

// Copies every cell into a string, because the vector of views is filled anew by each call of
// NextRow.
std::vector<std::vector<std::string>> Rows(std::string_view text) {
    CsvReader reader(text);
    std::vector<std::string_view> cells;
    std::vector<std::vector<std::string>> rows;
    while (reader.NextRow(cells)) rows.emplace_back(cells.begin(), cells.end());
    return rows;
}

} // namespace

TEST(Csv, SplitsCells) {
    using Table = std::vector<std::vector<std::string>>;
    // The cases fix these rules: a leading byte order mark is dropped, and a blank line is a row
    // with one empty cell. Inside quotes, commas and line breaks belong to the cell and a doubled
    // quote stands for one. A quote in the middle of an unquoted cell is plain text, text after a
    // closing quote joins the cell, and an unclosed quote runs to the end.
    struct {
        std::string text;
        Table rows;
    } cases[] = {
        {"", {}},
        {"a,b\r\nc\n", {{"a", "b"}, {"c"}}},
        {"\xEF\xBB\xBF"
         "a,\n,\n\nb",
         {{"a", ""}, {"", ""}, {""}, {"b"}}},
        {"\"a,b\",\"two\nlines\",\"\"\r\n", {{"a,b", "two\nlines", ""}}},
        {"\"say \"\"hi\"\"\",\"\"\"\",x\"y", {{"say \"hi\"", "\"", "x\"y"}}},
        {"\"a\"b,c", {{"ab", "c"}}},
        {"\"open,\nnever", {{"open,\nnever"}}},
    };
    for (auto& c : cases) EXPECT_EQ(Rows(c.text), c.rows) << c.text;
    // What CsvCell writes must come back as one cell. Without quoting, "a,b" would return as "a".
    for (std::string text : {"plain", "a,b", "a \"b\"\r\nc", "\""}) EXPECT_EQ(Rows(CsvCell(text) + ",x")[0][0], text);
}

// A filled key cell begins a record at its level; the other rows add to the record above. The row
// ",,2,gem" has neither Id nor StageId, so it only appends a second cost to stage 1 of Ice. The
// row with "lost" stands before any Id and is dropped without an error, as are the blank row and
// the column that matches no field. Stage 1 of Fire doesn't clash with stage 1 of Ice, since each
// tower has its own map.
TEST(CsvRecords, RowsBelowARecordFillItsSubTablesToAnyDepth) {
    // The first tower has costs on three rows; its second stage has none. Columns are in random order.
    std::string text = "StageId,Id,Amount,PaymentType,Factor,Size,Note,ForDesignersOnly\n"
                       "9,,1,lost,1,,row before any record,\n"
                       "1,Ice,5,gold,0.5,\"9,8\",first,x\n"
                       ",,2,gem,,,,\n"
                       "02,,,,2,,second,\n"
                       ",,,,,,,\n"
                       "1,Fire,3,gold,1,\"1,1\",,\n"
                       ",,4,gold,,,,\n";
    // The list starts with one empty tower, which is missing from the result: reading replaces the
    // content and doesn't append to it.
    std::vector<Tower> towers{{}};
    EXPECT_EQ(ReadRecords(text, "Tower", towers), std::vector<std::string>());
    // The map key is the text of the cell, "02", while the field StageId holds the number 2.
    EXPECT_EQ(
        JsonText(towers),
        R"([{"Id":"Ice","Size":{"x":9.0,"y":8.0},"Stages":{)"
        R"("1":{"Note":"first","StageId":1,"Extra":{"Factor":0.5,"Costs":[{"PaymentType":"gold","Amount":5},{"PaymentType":"gem","Amount":2}]}},)"
        R"("02":{"Note":"second","StageId":2,"Extra":{"Factor":2.0,"Costs":[]}}}},)"
        R"({"Id":"Fire","Size":{"x":1.0,"y":1.0},"Stages":{)"
        R"("1":{"Note":"","StageId":1,"Extra":{"Factor":1.0,"Costs":[{"PaymentType":"gold","Amount":3},{"PaymentType":"gold","Amount":4}]}}}}])");

    // If the record names no key column, the table does; a map takes its keys from there.
    OrderedMap<int, Cost> costs;
    // The last argument makes Amount begin the records. The second row has no PaymentType and
    // would otherwise start no record; here it becomes the entry with key 6.
    EXPECT_EQ(ReadRecords("PaymentType,Amount\ngold,5\n,6\ngem,7\n", "Cost", costs, "Amount"),
              std::vector<std::string>());
    EXPECT_EQ(
        JsonText(costs),
        R"({"5":{"PaymentType":"gold","Amount":5},"6":{"PaymentType":"","Amount":6},"7":{"PaymentType":"gem","Amount":7}})");
}

// Spaces around list items are ignored, TRUE counts as true, and dates are taken both as
// 2025-01-31 and with the month first, as 1/31/2025. Pairs and maps put a colon between their two
// halves and commas between entries.
TEST(CsvRecords, ReadsEveryKindOfCell) {
    std::string header = "Id,Whole,Small,Real,Flag,Star,Shape,Map,Pair,Pairs,Place,Tint,Begin,End\n";
    std::vector<Everything> list;
    EXPECT_EQ(ReadRecords(
                  header + "a,-3,255,1.5,TRUE,Common,\"1, "
                           "1,0\",\"x:Rare,y:Common\",mine:4,\"a:1,b:2\",\"1,2,3\",#FF0000,2025-01-31,1/31/2025 08:00\n"
                           "b,,,,,,,,,,,,,\n",
                  "All", list),
              std::vector<std::string>());
    ASSERT_EQ(list.size(), 2u);
    EXPECT_EQ(
        JsonText(list[0]),
        R"({"Id":"a","Whole":-3,"Small":255,"Real":1.5,"Flag":true,"Star":"Common","Shape":[1,1,0],)"
        R"("Map":{"x":"Rare","y":"Common"},"Pair":{"Item1":"mine","Item2":4},)"
        R"("Pairs":[{"Item1":"a","Item2":1},{"Item1":"b","Item2":2}],"Place":{"x":1.0,"y":2.0,"z":3.0},)"
        R"("Tint":{"r":1.0,"g":0.0,"b":0.0,"a":1.0},"Begin":"2025-01-31T00:00:00.0000000","End":"2025-01-31T08:00:00.0000000"})");
    // An empty cell in a column that exists sets the number to 0 and doesn't keep the 7 from the
    // class.
    EXPECT_EQ(list[1].Whole, 0);
    EXPECT_FALSE(list[1].End);

    // Each row has one fault, in the named column. Among them are numbers just outside the type
    // (256 and -1 for a uint8_t), "nan", which a float could hold but a table may not, a gap in a
    // list, a key used twice in one map, and two numbers where a Vector3 needs three. Rows that
    // end before the last column are no fault in themselves.
    struct {
        std::string row, column;
    } bad[] = {
        {"a,3x", "Whole"},
        {"a,99999999999", "Whole"},
        {"a,,256", "Small"},
        {"a,,-1", "Small"},
        {"a,,,nan", "Real"},
        {"a,,,,maybe", "Flag"},
        {"a,,,,,Epic", "Star"},
        {"a,,,,,,\"1,,2\"", "Shape"},
        {"a,,,,,,\"1,x\"", "Shape"},
        {"a,,,,,,,\"x:Rare,x:Rare\"", "Map"},
        {"a,,,,,,,,alone", "Pair"},
        {"a,,,,,,,,,,\"1,2\"", "Place"},
        {"a,,,,,,,,,,,red-ish", "Tint"},
        {"a,,,,,,,,,,,,31.31.2025", "Begin"},
    };
    for (auto& c : bad) {
        // The header is row 1, so the faulty record is row 2. It stays in the list with its other
        // cells, and the row for b after it is read as usual. That makes two records and one error
        // each time.
        std::vector<std::string> errors = ReadRecords(header + c.row + "\nb,5\n", "All", list);
        ASSERT_EQ(errors.size(), 1u) << c.row;
        EXPECT_TRUE(errors[0].starts_with("Table \"All\", row 2, column " + c.column + ": expected ")) << errors[0];
        ASSERT_EQ(list.size(), 2u) << "the rest of the table is read";
        EXPECT_EQ(list[1].Whole, 5);
        // A list with one bad item is dropped whole: "1,x" doesn't leave a 1 behind.
        EXPECT_TRUE(list[0].Shape.empty());
    }
}

TEST(CsvRecords, NamesWhatIsWrongWithATable) {
    // The last number is how many records survive. Without the key column of the table nothing can
    // be read, but without the one of a nested table the outer records still are. A missing plain
    // column is reported once. A repeated key adds no entry, so two rows called "a" leave one
    // record. In the last case all three rows count, although each has a fault.
    struct {
        std::string text;
        std::vector<std::string> errors;
        size_t records;
    } cases[] = {
        {"", {"Table \"T\" is empty"}, 0},
        {"Id,Size,Note,StageId,Factor,Amount\na,,,1,,\n",
         {"Table \"T\" has no column PaymentType, which begins the records of Costs"},
         1},
        {"Size\n\"1,2\"\n", {"Table \"T\" has no column Id, which begins the records of the table"}, 0},
        {"Id,StageId,Factor,Amount,PaymentType,Note\na\na\n",
         {"Table \"T\" has no column Size", "Table \"T\", row 3, column Id: the key \"a\" was there before"},
         1},
        {"Id,Size,StageId,Factor,Amount,PaymentType,Note\na,1,2\nb,\"1,2\",1,,,,,\"x\"\nc,\"",
         {"Table \"T\", row 2, column Size: expected a Vector2, found \"1\"",
          "Table \"T\", row 3: the cell \"x\" stands under no column", "Table \"T\", row 4: a quote is never closed"},
         3},
    };
    for (auto& c : cases) {
        OrderedMap<std::string, Tower> towers;
        EXPECT_EQ(ReadRecords(c.text, "T", towers), c.errors);
        EXPECT_EQ(towers.size(), c.records) << c.text;
    }
}

// Here each row sets one field of a single object: the first cell names the field, the second
// holds its value. "Nobody" matches no field and is passed over without an error. Whole is the
// fourth row below the header, hence row 5 in the message.
TEST(CsvRecords, NamesAndValuesSetOneObject) {
    Everything all;
    std::vector<std::string> errors =
        ReadNamedValues("Param,Value\nReal,2.5\nShape,\"1,0\"\nNobody,3\nWhole,x\n", "MiscParam", all);
    EXPECT_EQ(
        errors,
        std::vector<std::string>{
            "Table \"MiscParam\", row 5, column Whole: expected a whole number that isn't too large, found \"x\""});
    EXPECT_EQ(all.Real, 2.5f);
    EXPECT_EQ(all.Shape, (std::vector<short>{1, 0}));
    EXPECT_EQ(all.Whole, 7); // keeps the default of the class
}

TEST(CsvRecords, ConvertersReplaceTheBuiltInWay) {
    // A list cell is split at its commas first and the converter is called for each piece, so
    // "gold,gem" gives two costs. The Costs column is then read as a cell and not as a nested
    // table.
    SetCellConverter<Cost>([](std::string_view cell) { return std::optional(Cost{std::string(cell), 1}); });
    std::vector<Bonus> list;
    EXPECT_TRUE(ReadRecords("Factor,Costs\n2,\"gold,gem\"\n", "Bonus", list).empty());
    // The converter is registered for the type, not for one call. Left in place, it would change
    // how later tests read Cost.
    SetCellConverter<Cost>(nullptr);
    ASSERT_EQ(list.size(), 1u);
    EXPECT_EQ(list[0].Costs.size(), 2u);
}
