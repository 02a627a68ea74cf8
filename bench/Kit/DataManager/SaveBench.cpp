// Longest frame while the game saves.

#include "Engine/Async/Loop.h"
#include "Engine/Async/Observable.h"
#include "Engine/Data/JsonObjects.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Kit/DataManager/RecordSnapshot.h"
#include "Ratio.h"

#include <filesystem>
#include <unistd.h>

namespace Kit {
namespace {

using Watch = std::chrono::steady_clock;
// The clock is steady, so a change of the system time can't distort a measured frame.
double SecondsSince(Watch::time_point begin) { return std::chrono::duration<double>(Watch::now() - begin).count(); }

// Like the items of the game's inventory.
struct Item {
    std::string Id, BlueprintId, Rarity = "Epic";
    int Level = 1, StarLevel = 0;
    bool IsLocked = false;
    Observable<int> Amount = 1;
    OrderedMap<std::string, float> SubStats;
    std::vector<int> Shape;
    std::shared_ptr<std::string> Owner;
    REFLECT(Item, Id, BlueprintId, Rarity, Level, StarLevel, IsLocked, Amount, SubStats, Shape, Owner)
};
struct Inventory {
    std::vector<std::shared_ptr<Item>> Storage;
    REFLECT(Inventory, Storage)
};

// Adds items until there is one for every 260 bytes asked for: 2,000,000 bytes give 7,692 items.
// The divisor is an estimate of an item's size as text. If items get shorter, it has to shrink
// too, or the check of the file size in LongestFrameOfASave aborts.
void Fill(Inventory& inventory, size_t bytes) {
    for (int i = 0; inventory.Storage.size() < bytes / 260; ++i) {
        auto item = std::make_shared<Item>();
        item->Id = "item-" + std::to_string(i * 7919);
        item->BlueprintId = "W_Sword_of_the_north";
        item->SubStats = {{"Damage", i * 0.37f}, {"CriticalStrikeChance", 0.05f}, {"MaxHealth", i * 3.0f}};
        item->Shape = {1, 1, 0, 1};
        item->Owner = std::make_shared<std::string>("Arthur");
        inventory.Storage.push_back(std::move(item));
    }
}

// Saves repeatedly while frames run. Returns the median of the longest frames.
double LongestFrameOfASave() {
    Loop loop;
    std::string folder = std::filesystem::temp_directory_path() / ("save-bench-" + std::to_string(::getpid()));
    auto data = MakeLocalDataServices({folder}, "1.0");
    data->InitializeAsync().Result();
    auto inventory = data->LoadData<Inventory>();
    Fill(*inventory, 2'000'000);
    std::vector<double> longest;
    for (int save = 0; save < 21; ++save) {
        // Each save finds another item changed: the first sets item 0 to level 100, the last sets
        // item 20 to level 120.
        inventory->Storage[save]->Level = 100 + save;
        Task<> saving = data->SaveCurrentProfile();
        double frame = 0;
        while (!saving.IsDone()) {
            // Only Update counts as the frame. The sleep below gives other threads time without
            // adding to the result.
            auto begin = Watch::now();
            loop.Update(0.016f);
            frame = std::max(frame, SecondsSince(begin));
            ::usleep(100); // the rest of the frame
        }
        saving.Result();
        longest.push_back(frame);
    }
    // The limit is meant for 2 MB, so a smaller file would make the result look better than it is.
    if (std::filesystem::file_size(folder + "/default/LD-Inventory.json") < 2'000'000) std::abort();
    // The services go before their folder does, so that they no longer use it when it is deleted.
    data.reset();
    std::filesystem::remove_all(folder);
    // Of 21 values, index 10 is the middle one. A full sort isn't needed, and a single frame
    // disturbed by other load doesn't decide the result.
    std::nth_element(longest.begin(), longest.begin() + 10, longest.end());
    return longest[10];
}

// Turns a time that is already known into work that can be measured again. It keeps the processor
// busy, since a sleep could last noticeably longer than asked.
void Spin(double seconds) {
    for (auto begin = Watch::now(); SecondsSince(begin) < seconds;) {}
}

// The saves run once, during set-up; the measured side only replays their result. A longest frame
// of 3 ms gives a ratio of 1.5, over the limit of 1.
RATIO("Longest frame while 2 MB are saved, against 2 ms", 1, [] {
    double longest = LongestFrameOfASave();
    return Ratio{[=] { Spin(longest); }, [] { Spin(0.002); }};
});

// The snapshot may take at most 15 % of the time of the text: 1.5 ms if writing takes 10 ms.
RATIO("Take the state of a record of 2 MB, against writing it as text", 0.15, [] {
    auto inventory = std::make_shared<Inventory>();
    Fill(*inventory, 2'000'000);
    return Ratio{[=] { Bench::Use(RecordSnapshot(TypeOf<Inventory>(), inventory.get())); },
                 [=] { Bench::Use(JsonText(*inventory)); }};
});

} // namespace
} // namespace Kit
