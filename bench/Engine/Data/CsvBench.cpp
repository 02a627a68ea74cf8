// Reading a table of 5 MB into records, compared with counting its cells.

#include "Engine/Base/Format.h"
#include "Engine/Base/Ordered.h"
#include "Engine/Data/CsvRecords.h"
#include "Ratio.h"

namespace Engine {
namespace {

enum class Counter { Slash, Impact, Magic };
REFLECT_ENUM(Counter, Slash, Impact, Magic)

struct Enemy {
    std::string Id, Name;
    int Level = 0;
    float Damage = 0, Speed = 0, Range = 0;
    bool IsBoss = false;
    Counter Weakness = Counter::Slash;
    std::vector<int> Shape;
    int Gold = 0;
    REFLECT(Enemy, Id, Name, Level, Damage, Speed, Range, IsBoss, Weakness, Shape, Gold)
};

// Builds the rows in memory, so that no disk access gets into the measurement.
std::string MakeTable() {
    std::string text = "Id,Name,Level,Damage,Speed,Range,IsBoss,Weakness,Shape,Gold\n";
    // The size is checked before each row, so the text ends with a whole row, slightly above
    // 5,000,000 bytes.
    for (int i = 0; text.size() < 5'000'000; ++i) {
        // Row 7 reads `enemy_7,"Goblin, the 7th",7,2.59,1.25,7,TRUE,Slash,"1,1,0",21`. The commas
        // inside the quotes make the reader handle quoted cells, in a text as well as in a list.
        text += Format("enemy_{0},\"Goblin, the {0}th\",{1},{2:0.##},1.25,{3},{4},{5},\"1,1,0\",{6}\n", i, i % 100,
                       i * 0.37, i % 13, i % 7 ? "FALSE" : "TRUE", i % 2 ? "Slash" : "Magic", i * 3);
    }
    return text;
}

// Counts a cell at each comma or line end outside quotes, so a row of ten columns adds 9 + 1 = 10.
// A doubled quote flips the flag twice and leaves it as it was.
size_t CountCells(std::string_view text) {
    size_t cells = 0;
    bool quoted = false;
    for (char c : text) {
        if (c == '"')
            quoted = !quoted;
        else if (!quoted && (c == ',' || c == '\n'))
            ++cells;
    }
    return cells;
}

RATIO("Read a table of 5 MB into records, against counting its cells", 8, [] {
    auto text = std::make_shared<std::string>(MakeTable());
    auto enemies = std::make_shared<OrderedMap<std::string, Enemy>>();
    return Ratio{[=] {
                     // Anything returned by the reader stops the program, so a read that reports
                     // problems can't pass as a fast one. The same map is filled again in every
                     // run.
                     if (!ReadRecords(*text, "Enemy", *enemies).empty()) std::abort();
                 },
                 [=] { Bench::Use(CountCells(*text)); }};
});

} // namespace
} // namespace Engine
