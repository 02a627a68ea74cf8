/*
 * Measures how much careful packing gains over careless packing, and whether the gain stays within
 * its target. Ask first opens the cells that the level allows, then lays both packs of the player
 * in the running game, and then reckons them for 60 simulated players with other finds. This order
 * matters, because the simulation empties the inventory and leaves the last simulated player's
 * items in it. The answers are gathered by player level, so chapters asked at the same level share
 * one entry. Judge turns them into medians and shares, and returns whether each judged level meets
 * its target.
 */
#include "Journey/PackTrial.h"

#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/Services/PoolSampler.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Screens/InventoryModule/BackpackService.h"
#include "Kit/Utilities/Extensions.h"

#include <cstdio>
#include <numeric>
#include <set>

using namespace Game;

namespace {

constexpr int Others = 60;
constexpr int Begins = 5;              // the level from which on packing has to matter
constexpr float Least = 40, Most = 60; // per cent by which careful ones are stronger
constexpr float Tolerance = 10;        // chance, and how much he has found
// With 60 answers an item may be in 57 of the best packs, which is exactly 95 per cent; 58 are too
// many.
constexpr float TooOften = 95;         // per cent of the best packs

struct Land {
    int Level; // of whoever comes there
    const char* Things;
};
// Has to stay sorted by level and begin with level 1: DrawKind counts the lands within reach and
// draws from that many at the front. At level 7 these are eight, since two lands share that level.
constexpr Land Lands[] = {{1, "things_meadow"}, {2, "things_wood"},     {3, "things_orchard"},
                          {4, "things_quarry"}, {5, "things_mill"},     {6, "things_marsh"},
                          {7, "things_fair"},   {7, "things_shoulder"}, {8, "things_hedge"}};

// Expects sorted values, at least one. The index is rounded down: of 60 values, share 0.5 takes
// index 29 and share 0.2 index 11.
float At(const std::vector<float>& sorted, float share) {
    return sorted[static_cast<size_t>(share * static_cast<float>(sorted.size() - 1))];
}

} // namespace

int PackTrial::Level() const { return player.Get<UserDataManager>().PlayerLevelValue(); }

float PackTrial::WolfHealth() const {
    const EnemyRecord& wolf = player.Get<EnemyBlueprint>().GetDataById("Wolf");
    const auto& levels = player.Get<EnemyLevelModifierBlueprint>().GetDataById(wolf.LevelModType);
    return wolf.Levels[0].MaxHealth * levels.GetLevelModRecord(Level()).MaxHealth;
}

// Draws an item: half from the general loot pool, half from that of a random land the player has reached.
std::string PackTrial::DrawKind() const {
    const auto known = std::ranges::count_if(Lands, [&](const Land& land) { return land.Level <= Level(); });
    const char* land = Lands[GlobalRandom::Range(0, static_cast<int>(known))].Things;
    // The upper end of Range is exclusive, so this is 0 or 1, and 1 chooses the loot pool.
    return player.Get<PoolSampler>().Sample(GlobalRandom::Range(0, 2) ? "loot" : land).front()->AssetId;
}

void PackTrial::ShowBothPacks() {
    const Packer packer(player);
    Worth careless;
    // Careless comes first, because the careful pass compares itself with what the previous pass
    // has left in careless. The careful pack is the one that stays laid.
    for (bool isCareful : {false, true}) {
        const Packer::Pack pack = isCareful ? packer.Careful() : packer.Careless();
        packer.Lay(pack);
        player.Wait(12); // some gifts come only then
        const Worth reckoned = packer.Reckon(pack), seen = packer.Look();
        std::printf("%s: %.0f damage a second, %.0f health (reckoned %.0f, %.0f)", isCareful ? "careful" : "careless",
                    seen.Damage, seen.Health, reckoned.Damage, reckoned.Health);
        std::printf(", a wolf of his level lasts %.1f s", WolfHealth() / seen.Damage);
        if (isCareful) std::printf(", %+.0f %%", 100 * (seen.Strength() / careless.Strength() - 1));
        std::printf("\n%s", packer.Draw(pack).c_str());
        careless = seen;
    }
}

// Repeats the comparison for other players: same backpack and same fixed rewards, other finds.
void PackTrial::AskOthers(Answers& answers) {
    auto& inventory = player.Get<InventoryManager>();
    auto& user = player.Get<UserDataManager>();
    // These pointers keep the items alive when the inventory is emptied below; they are the model
    // for each simulated player.
    std::vector<std::shared_ptr<Item>> his;
    for (auto& [id, item] : inventory.GetStorageItems()) his.push_back(item);
    std::vector<size_t> improved(his.size());
    std::iota(improved.begin(), improved.end(), 0);
    for (int i = 0; i < Others; ++i) {
        // Fixed seeds from 1 to 60 repeat the same draws in each run, so a changed result comes
        // from changed data or rules.
        GlobalRandom::Seed(static_cast<uint32_t>(i + 1));
        for (auto& [id, placement] : PresetItems(user.GetCurrentPreset())) user.RemoveItemFromBackpack(id);
        inventory.RemoveAll();
        // Shuffles which find gets which level. The levels as such stay the same, so each
        // simulated player has invested as much as he has.
        for (size_t other = his.size(); other > 1; --other)
            std::swap(improved[other - 1], improved[GlobalRandom::Range(0, static_cast<int>(other))]);
        std::vector<std::string> presents; // of the first enemies
        for (auto& present : player.Get<PoolSampler>().Sample("first_shell")) presents.push_back(present->AssetId);
        for (size_t find = 0; find < his.size(); ++find) {
            const Item& like = *his[find];
            // Start items, event rewards and presents keep their kind. Erasing a present uses it
            // up, so a second item of that kind counts as a find and is drawn anew.
            const bool isPresent = like.FromSource == "StartItem" ||
                                   like.FromSource.starts_with(StaticValue::Location::EventPrefix) ||
                                   std::erase(presents, like.BlueprintId);
            const std::string kind = isPresent ? like.BlueprintId : DrawKind();
            // The numbers of player and find keep the ids apart when a kind is drawn twice.
            inventory.AddItemToStorage(Format("{0}_{1}_{2}", kind, i, find), kind, his[improved[find]]->CurrentLevel,
                                       like.InitialLevel, like.Rarity, "", true, true);
        }
        const Packer packer(player);
        const Packer::Pack best = packer.Careful(), careless = packer.Careless();
        const Worth without = packer.Reckon(careless);
        answers.Stronger.push_back(100 * (packer.Reckon(best).Strength() / without.Strength() - 1));
        answers.Lasts.push_back(WolfHealth() / without.Damage);
        std::set<std::string> kinds;
        // The set counts a kind once per player even if the pack holds two of it, which keeps its
        // share at 100 per cent or less.
        for (const std::string& kind : packer.KindsIn(best)) kinds.insert(kind);
        for (const std::string& kind : kinds) ++answers.InBest[kind];
    }
}

// Unlocks as many backpack cells as the level allows, from the middle outwards.
void PackTrial::OpenCells() {
    auto& user = player.Get<UserDataManager>();
    for (int left = player.Get<BackpackService>().GetUnlockableSlotCount(); left > 0; --left) {
        // Fetched anew each time, since the last unlocking has changed the current cells.
        const Backpack& backpack = user.GetBackpack();
        int nearest = -1;
        // Rows have nine cells, and the middle is row 3.6, column 4. Cell 40 (row 4, column 4) is
        // 0.4 away and cell 31 (row 3, column 4) 0.6, so 40 opens first.
        auto far = [](int cell) { return std::abs(cell / 9 - 3.6f) + std::abs(cell % 9 - 4.f); };
        for (int cell : backpack.FinalBackpackSize) {
            if (!Contains(backpack.CurrentBackpackSize, cell) && (nearest < 0 || far(cell) < far(nearest)))
                nearest = cell;
        }
        if (nearest < 0) return;
        user.UnlockCurrentBackpackSlot(nearest);
    }
}

void PackTrial::Ask(const std::string& chapter) {
    OpenCells();
    const auto& pack = player.Get<UserDataManager>().GetBackpack().CurrentBackpackSize;
    std::printf("\nbefore \"%s\", level %d, %zu cells, %zu things\n", chapter.c_str(), Level(), pack.size(),
                player.Get<InventoryManager>().GetStorageItems().size());
    ShowBothPacks();
    AskOthers(levels[Level()]);
    std::fflush(stdout);
}

bool PackTrial::Judge() const {
    bool isWell = true;
    std::printf("\nlevel  careful ones are stronger by (most of them)  a wolf lasts  most often in the best packs\n");
    // Works on copies, so sorting leaves the gathered answers as they are.
    for (auto [level, answers] : levels) {
        std::ranges::sort(answers.Stronger);
        std::ranges::sort(answers.Lasts);
        const float median = At(answers.Stronger, 0.5f);
        std::printf("%5d %10.0f %% (%.0f to %.0f) %28.1f s ", level, median, At(answers.Stronger, 0.2f),
                    At(answers.Stronger, 0.8f), At(answers.Lasts, 0.5f));
        std::vector<std::pair<float, std::string>> often;
        for (auto& [kind, count] : answers.InBest)
            often.emplace_back(100 * static_cast<float>(count) / static_cast<float>(answers.Stronger.size()), kind);
        std::ranges::sort(often, std::greater());
        for (size_t i = 0; i < std::min<size_t>(often.size(), 5); ++i)
            std::printf(" %s %.0f %%", often[i].second.c_str(), often[i].first);
        std::printf("\n");
        // Lower levels are printed but not judged.
        if (level < Begins) continue;
        // The tolerance widens the target of 40 to 60, so a median from 30 to 70 passes.
        if (median < Least - Tolerance || median > Most + Tolerance) {
            std::printf("       they should be stronger by %.0f to %.0f %%\n", Least, Most);
            isWell = false;
        }
        if (often.front().first > TooOften) {
            std::printf("       nobody can do without %s\n", often.front().second.c_str());
            isWell = false;
        }
    }
    return isWell;
}
