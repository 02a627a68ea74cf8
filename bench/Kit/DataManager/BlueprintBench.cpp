// Loading of the design tables at the start, and look-ups during play.

#include "Engine/Data/Csv.h"
#include "Engine/Data/Files.h"
#include "Engine/Scene/Assets.h"
#include "Kit/DataManager/Blueprints.h"
#include "Ratio.h"

#include <filesystem>
#include <unistd.h>

namespace Kit {
namespace {

// One level of an enemy. The last five columns of a table fill it, so an enemy with three levels
// takes up three rows.
struct EnemyLevel {
    int Level = 0;
    float Damage = 0, AttackSpeed = 0, MaxHealth = 0;
    int ExpDrop = 0;
    REFLECT(EnemyLevel, Level, Damage, AttackSpeed, MaxHealth, ExpDrop)
};
struct Enemy {
    std::string Id, ModelAssetPath, EnemyType;
    float AgentRadius = 0;
    bool IsBoss = false;
    std::vector<std::string> Traits;
    std::vector<EnemyLevel> Levels;
    REFLECT(Enemy, Id, ModelAssetPath, EnemyType, AgentRadius, IsBoss, Traits, Levels)
};

// In total 64 * 120 = 7,680 enemies of three rows each, which makes 23,040 rows besides the
// headers.
constexpr int Tables = 64, Rows = 120;
// The number chooses the table's name: 7 gives "Enemy7", which has to agree with the file
// tables/Enemy7.csv that WriteTables writes.
struct EnemyBlueprint : GenericBlueprintReaderByRow<std::string, Enemy> {
    explicit EnemyBlueprint(int number) : GenericBlueprintReaderByRow(Format("Enemy{0}", number)) {}
    std::vector<std::string> DeserializeFromCsv(std::string_view csv) override { return Read(csv); }
};

// As many tables as the game has, each with some hundred records and nested rows of levels.
void WriteTables(const std::string& folder) {
    for (int table = 0; table < Tables; ++table) {
        std::string text =
            "Id,ModelAssetPath,EnemyType,AgentRadius,IsBoss,Traits,Level,Damage,AttackSpeed,MaxHealth,ExpDrop\n";
        for (int row = 0; row < Rows; ++row) {
            // The quotes keep "Fast,Small" together as one cell with two traits. Every ninth row
            // is a boss, beginning with row 0. Row 10 gets a damage of 3.7 and a health of 110 at
            // level 1.
            text += Format("enemy_{0},Enemies/Forest/Goblin_{0},Fleshy,0.5,{1},\"Fast,Small\",1,{2},1.25,{3},4\n", row,
                           row % 9 ? "FALSE" : "TRUE", row * 0.37, row * 11);
            // The six empty cells stand for Id to Traits, so these two rows add levels 2 and 3 to
            // the enemy above instead of beginning a new one. For row 10 both have a damage of 7.4
            // and a health of 220.
            text += Format(",,,,,,2,{0},1.5,{1},6\n,,,,,,3,{0},1.75,{1},8\n", row * 0.74, row * 22);
        }
        WriteFileWhole(Format("{0}/tables/Enemy{1}.csv", folder, table), text);
    }
}

// The files have to be on disk and the folder set before anything is loaded. The folder's name is
// ready by then, since member initializers run before the constructor's body.
struct Game {
    Game() {
        WriteTables(folder);
        Assets::SetFolder(folder);
        for (int i = 0; i < Tables; ++i) {
            // The number is captured by value, because the factory may run after the loop variable
            // is gone.
            container.Bind<IGenericBlueprintReader>().FromFactory([i] { return std::make_shared<EnemyBlueprint>(i); });
        }
        container.Bind<BlueprintConfig>();
        container.Bind<BlueprintService>();
    }
    ~Game() { std::filesystem::remove_all(folder); }

    // The process id keeps two runs at the same time from writing to, or deleting, each other's
    // tables.
    std::string folder = std::filesystem::temp_directory_path() / ("tables-bench-" + std::to_string(::getpid()));
    Container container;
};

// Both lambdas share the game, so the folder is deleted only when the last of them is gone.
// Loading may take up to four times as long as the plain reading.
RATIO("Load all design tables, against reading their files and splitting the cells", 4, [] {
    auto game = std::make_shared<Game>();
    return Ratio{[=] {
                     auto& tables = game->container.Resolve<BlueprintService>();
                     tables.LoadAll().Result();
                     // A load with mistakes has not done the whole work, so its time would mean
                     // nothing.
                     if (!tables.Mistakes().empty()) std::abort();
                 },
                 [=] {
                     for (int i = 0; i < Tables; ++i) {
                         // The reference goes through the same 64 files but stops at the cells: no
                         // records are filled.
                         std::string text = ReadFile(Format("{0}/tables/Enemy{1}.csv", game->folder, i));
                         Bench::Use(CsvTable(text, "Enemy").RowCount());
                     }
                 }};
});

RATIO("Look up a record by its id, against std::unordered_map", 1, [] {
    struct State {
        EnemyBlueprint Table{0};
        std::unordered_map<std::string, Enemy> Map;
        std::vector<std::string> Ids;
    };
    auto state = std::make_shared<State>();
    std::string text = "Id\n";
    for (int i = 0; i < 500; ++i) {
        // 7 and 500 have no common factor, so each number from 0 to 499 comes up once, in mixed
        // order: 0, 7, 14, … 497, 4. Both sides later look the ids up in this order.
        state->Ids.push_back("enemy_of_the_forest_" + std::to_string(i * 7 % 500));
        state->Map[state->Ids.back()].Id = state->Ids.back();
        text += state->Ids.back() + "\n";
    }
    state->Table.DeserializeFromCsv(text);
    // A lost or merged row would leave the two sides with different amounts of data.
    if (state->Table.Count() != 500) std::abort();
    return Ratio{[=] {
                     for (auto& id : state->Ids) Bench::Use(&state->Table.GetDataById(id));
                 },
                 [=] {
                     // The result of find needs no check: each of the ids was put into the map
                     // above.
                     for (auto& id : state->Ids) Bench::Use(&state->Map.find(id)->second);
                 }};
});

} // namespace
} // namespace Kit
