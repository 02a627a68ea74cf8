// Saves of every older version load, and save again without changes.
#include "Game/Rules/UserData/Migrations.h"
#include "Game/Rules/UserData/Player.h"

#include "Engine/Base/Log.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace Game {
namespace {

// Runs once for each version in the list at the end. The folder is removed before as well as
// after, so files left by an aborted run can't be loaded by mistake.
struct OldSave : testing::TestWithParam<const char*> {
    OldSave() { std::filesystem::remove_all(config.Folder); }
    ~OldSave() override { std::filesystem::remove_all(config.Folder); }
    // The process id keeps test processes that run side by side out of each other's folders.
    LocalSaveConfig config{testing::TempDir() + "played-save-" + std::to_string(::getpid())};
};

// A save with a former hero id, a bow in the backpack, and a preset item that no longer exists.
void SaveAs(const std::string& version, const LocalSaveConfig& config) {
    Loop loop;
    auto profile = std::make_shared<UserProfile>();
    auto hero = profile->CharactersData["warrior_3"] = std::make_shared<Character>("warrior_3", 12);
    hero->Modifiers = {{.Id = "of_an_older_table", .Level = 2}};
    hero->Backpack.CurrentBackpackSize = hero->Backpack.FinalBackpackSize = {0, 1, 2, 9, 10, 11};
    // Only "bow" is put into storage below. "sold" points to nothing, so one of the two entries
    // must be left after loading.
    hero->Backpack.AllPresets.push_back(
        {"Hunt", {{"bow", {"bow", "W_Bow", ItemRotation::Up, 0}}, {"sold", {"sold", "W_Bow", ItemRotation::Up, 1}}}});
    profile->SelectedCharacterId = "warrior_3";
    auto inventory = std::make_shared<UserInventory>();
    auto bow = inventory->Storage["bow"] = std::make_shared<Item>();
    bow->Id = "bow", bow->BlueprintId = "W_Bow", bow->Rarity = Rarity::Rare, bow->IsEquipped = true;
    bow->CurrentLevel = 7;

    auto old = MakeLocalDataServices(config, version);
    old->InitializeAsync().Result();
    old->SaveData(profile).Forget();
    old->SaveData(inventory).Forget();
    // The two saves above are started without waiting for them. SaveNow and Close come before the
    // return because the test opens the same folder next.
    old->SaveNow();
    old->Close();
}

} // namespace

TEST_P(OldSave, OpensAndPlays) {
    SaveAs(GetParam(), config);
    float health = 0, damage = 0;
    // The first run loads the old save, repairs it and saves it again. The second loads that
    // result and must find the same stats and nothing to repair. Each run makes its own Player, so
    // values can pass between them only through the folder.
    for (int run = 0; run < 2; ++run) {
        Log::Capture log;
        Player player;
        BindSaveMigrations(player.services);
        // The constructor has already bound this member, so the folder has to be set before Load
        // reads from it, and the migrations bound before it too.
        player.saves = config;
        player.Load();
        player.EnterWorld();
        EXPECT_EQ(player.user().GetSelectedCharacterId(), "Malphas");
        EXPECT_EQ(player.user().GetSelectedCharacter()->CurrentLevel, 12);
        EXPECT_EQ(player.user().GetCurrentPreset().size(), 1u);
        EXPECT_TRUE(player.user().IsCharacterUnlocked("Arthur")) << "he is everybody's";
        EXPECT_GT(player.user().GetCurrentHeroPower().Get(), 0);
        // The first run has nothing to compare with; it only fills health and damage.
        if (run == 1) {
            EXPECT_EQ(player.Stat("MaxHealth"), health);
            EXPECT_EQ(player.StatOf("bow", "Damage"), damage);
            EXPECT_FALSE(log.Contains("BackpackRepair")) << "it was repaired for good";
        }
        health = player.Stat("MaxHealth"), damage = player.StatOf("bow", "Damage");
        EXPECT_GT(damage, 0);
        player.services.Resolve<IHandleLocalDataServices>().SaveNow();
    }
}
// SaveAs writes the same data for each of these and changes only the version given to the save
// services.
INSTANTIATE_TEST_SUITE_P(Of, OldSave, testing::Values("0.1.0", "0.2.0", "0.2.2", "0.4.3", "0.4.5", "0.5.0"));

} // namespace Game
